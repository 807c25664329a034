#pragma once

#include "app/kx.hpp"
#include "config/store.hpp"
#include "engine/ui.hpp"

namespace kx {

/// What the player's VIP level brings.
const path::VipLevel& VipPrivileges();

/// The mark beside a limit that the player's VIP level raises: the piece `VipBonus`.
class VipBonus : public Component {
  COMPONENT_CLASS(VipBonus);

 public:
  /// Stays away below 1, and where VIP levels are hidden.
  void Show(int32_t bonus);

 private:
  Ref<Label> _level, _bonus;
};

}  // namespace kx
