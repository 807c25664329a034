#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/role.hpp"

namespace kx {

/// A role's head, name, rank and experience. It stands on the piece `RoleCard`.
class RoleCard : public Component {
  COMPONENT_CLASS(RoleCard);

 public:
  void Show(const lobby::protocol::role::LobbyRoleInfoRep::Data& role);

 private:
  Ref<TextureWidget> _head;
  Ref<SpriteWidget> _levelIcon;
  Ref<Label> _name, _level, _exp;
  Ref<Slider> _process;
};

}  // namespace kx
