#pragma once

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"

namespace kx {

/// Tells when a policy has opened that the player doesn't know yet.
struct GameLobbyPolicyManager {
  static inline Event<> OnPolicyUnLock;

  /// The player knows what is open at his level.
  static void OnClickPolicyBtn() {
    static const Preference<int32_t> lastLevel{"TOLVEN_VAR_LAST_LEVEL_{0}"};
    lastLevel.For(GameLobbyManager::EnterBattleData.roleId) = GameLobbyManager::RoleData.level;
  }
};

}  // namespace kx
