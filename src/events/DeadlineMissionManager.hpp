#pragma once

#include "app/session/GameLobbyManager.hpp"
#include "base/per_world.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

enum class DeadlineMissionMsgType {
  GetInfos,
  GetSevenDayInfos,
  UpdateInfo,
  UpdateSevenDayInfo,
  UpdateRed,          ///< `lobbyActiveCanGetReward`
  UpdateSevenIcon,    ///< `GetHasSevendayActive`
  UpdateSevenDayRed,  ///< `sevenDayCanGet`
};

/// Activities that end some day, and those of a new player's first seven days.
struct DeadlineMissionManager {
  static inline auto& lobbyActiveCanGetReward = base::PerWorld<bool>();
  static inline auto& sevenDayCanGet = base::PerWorld<bool>();
  static inline auto& UpdateFunc = base::PerWorld<Event<DeadlineMissionMsgType>>();

  /// Whether the first seven days aren't over.
  static bool GetHasSevendayActive() {
    return GameLobbyManager::ServerTime() < GameLobbyManager::RoleData.sevenActivityEndTime;
  }
  static void OpenSevenDayActive() { OpenPopup("panelSevenDayActive"); }
};

}  // namespace kx
