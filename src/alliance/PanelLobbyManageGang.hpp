#pragma once

#include "base/per_world.hpp"

namespace kx {

/// The window of the role's own alliance.
struct PanelLobbyManageGang {
  static inline auto& IsOpened = base::PerWorld<bool>();
};

}  // namespace kx
