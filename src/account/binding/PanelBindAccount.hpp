#pragma once

#include "app/Callback.hpp"
#include "lobby/role/RoleCard.hpp"
#include "protocol/lobby/accountBind.hpp"

namespace kx {

/// Shows the role that an outside account has already, and lets the player go over to it.
class PanelBindAccount : public Component {
  COMPONENT_CLASS(PanelBindAccount);

 public:
  /// With `isCover` the player chooses, and `callback` learns whether he goes over. Otherwise he only looks.
  void Init(bool isCover, const lobby::protocol::accountBind::BindAccount& account, Callback<bool> callback);

 private:
  void OnSwitch() { Answer(true); }
  void OnStay() { Answer(false); }
  void Answer(bool switches);

  Ref<RoleCard> _card;
  Ref<Object> _bt1, _bt2, _bt3;
  Callback<bool> _callback;
};

}  // namespace kx
