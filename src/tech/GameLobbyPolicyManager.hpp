#pragma once

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/per_world.hpp"

namespace kx {

/// Tells when a policy has opened that the player doesn't know yet.
struct GameLobbyPolicyManager {
  static inline auto& OnPolicyUnLock = base::PerWorld<Event<>>();

  /// The player knows what is open at his level.
  static void OnClickPolicyBtn() {
    static const Preference<int32_t> lastLevel{"TOLVEN_VAR_LAST_LEVEL_{0}"};
    lastLevel.For(GameLobbyManager::EnterBattleData.roleId) = GameLobbyManager::RoleData.level;
  }
};

}  // namespace kx
