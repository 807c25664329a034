#pragma once

#include "app/kx.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/ls/role.hpp"

namespace kx {

/// The root of the lobby, and the state of the session, which lasts across scenes.
class GameLobbyManager : public SceneSingleton<GameLobbyManager> {
  COMPONENT_CLASS(GameLobbyManager);

 public:
  using Role = lobby::protocol::login::LobbyLoginRep::Data;
  using Entry = ls::protocol::role::EnterBattleFromLobbyReq::Data;

  static inline Role RoleData;          ///< the player's role, as the lobby told it
  static inline Entry EnterBattleData;  ///< what signs the role in to a battle
  static inline std::string SessionId;  ///< goes into every request to the lobby
  static bool IsLogined() { return !SessionId.empty(); }
  static inline bool IsTeachBattle = false;  ///< the tutorial's battle

  /// What is new, by the keys of `RemindKey`.
  static inline Map<int32_t, bool> RemindMap;

  // The server's clock.
  static inline int32_t ServerTimeOffsetHours = 0;  ///< for dates that the player reads
  /// Sets it to a moment in milliseconds since 1970.
  static void SetServerTime(int64_t milliseconds);
  static int64_t ServerTime();
  /// The date on the server's wall clock, and in UTC.
  static int64_t ServerDateTimeNow();
  static int64_t ServerDateUTCTime();

 private:
  static inline int64_t _loginTime = -1;
  static inline double _timeSyncServer = 0;  ///< when it was told
};

}  // namespace kx
