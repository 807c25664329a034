#pragma once

namespace kx {

/// The role's officers. So far it has none.
struct GameLobbyOfficerManager {
  static inline bool haveNewOfficer = false;  ///< one that the player hasn't looked at
};

}  // namespace kx
