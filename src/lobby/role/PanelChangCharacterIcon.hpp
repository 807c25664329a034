#pragma once

#include <array>

#include "app/Callback.hpp"
#include "lobby/role/HeadRow.hpp"
#include "protocol/lobby/role.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

/// Chooses the portrait that stands for the role: one of its own, or that of an officer.
class PanelChangCharacterIcon : public Component {
  COMPONENT_CLASS(PanelChangCharacterIcon);

 public:
  /// `selectIcon` is the present one. `callback` gets the new one when the lobby has it.
  void Init(const std::string& selectIcon, int32_t achievePoint, Callback<const std::string&> callback);

 private:
  using Heads = std::vector<HeadRow::Head>;
  using LobbyRoleOfficerHeadListRep = lobby::protocol::role::LobbyRoleOfficerHeadListRep;
  enum Tab { Own, Officers };

  void Start() override;
  void OnHeads(const LobbyRoleOfficerHeadListRep::Data& reply);
  Heads OwnHeads(const LobbyRoleOfficerHeadListRep::Data& reply) const;
  static Heads OfficerHeads(const LobbyRoleOfficerHeadListRep::Data& reply);
  void OnToggleCatalog(int tab);
  void OnFinished();
  void OnSave();
  void OnClose();

  Ref<TabStrip> _tabs;
  Ref<HeadRow> _content;
  Ref<Label> _lbName, _lbNum, _lbAchievement, _tip;
  Ref<Object> _lbTip;  ///< in place of officers
  Ref<Button> _btSave;

  std::string _selectIcon;
  int32_t _achievement = 0;
  Callback<const std::string&> _callback;
  std::array<Heads, 2> _heads;         ///< by tab
  std::array<size_t, 2> _chosen = {};  ///< by tab
};

}  // namespace kx
