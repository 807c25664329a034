#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "lobby/PanelGameLobbyHornor.hpp"
#include "lobby/role/RoleCard.hpp"
#include "protocol/auth.hpp"

namespace kx {

/// The page of the role's window about an account of the game's own: what is bound to it, and the way to another one.
class PanelBindOfficialAccountOption : public Component {
  COMPONENT_CLASS(PanelBindOfficialAccountOption);

 public:
  void UpdateView(const lobby::protocol::role::LobbyRoleInfoRep::Data& roleData);

 private:
  void Wake() override;
  void ShowBindState();
  void OnLobbyBind(const protocol::auth::PhoneBindRep::Data& reply);
  void OnMailBindClicked();
  void OnPhoneBindClicked();
  void OnChangeAccountClicked();

  Ref<Object> _NotBindObj, _BindedObj;
  Ref<Object> _BindedMailNotBind, _BindedPhoneNotBind;  ///< the buttons
  Ref<Label> _BindedMailLabel, _BindedPhoneLabel, _NameLabel, _userID;
  Ref<RoleCard> _card;
  Ref<PanelGameLobbyHornor> _hornor;
  bool _isInit = false;
};

}  // namespace kx
