#pragma once

#include "app/session/GameLobbyManager.hpp"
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
  static inline bool lobbyActiveCanGetReward = false;
  static inline bool sevenDayCanGet = false;
  static inline Event<DeadlineMissionMsgType> UpdateFunc;

  /// Whether the first seven days aren't over.
  static bool GetHasSevendayActive() {
    return GameLobbyManager::ServerTime() < GameLobbyManager::RoleData.sevenActivityEndTime;
  }
  static void OpenSevenDayActive() { OpenPopup("panelSevenDayActive"); }
};

}  // namespace kx
