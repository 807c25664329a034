#pragma once

#include "base/per_world.hpp"

namespace kx {

/// The role's officers. So far it has none.
struct GameLobbyOfficerManager {
  static inline auto& haveNewOfficer = base::PerWorld<bool>();  ///< one that the player hasn't looked at
};

}  // namespace kx
