#pragma once

#include "app/kx.hpp"
#include "base/delegate.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/ls/role.hpp"

namespace kx {

/// The root of the lobby, and the state of the session, which lasts across scenes.
class GameLobbyManager : public SceneSingleton<GameLobbyManager> {
  COMPONENT_CLASS(GameLobbyManager);

 public:
  using Role = lobby::protocol::login::LobbyLoginRep::Data;
  using Entry = ls::protocol::role::EnterBattleFromLobbyReq::Data;

  // The session.
  static inline Role RoleData;          ///< the player's role, as the lobby told it
  static inline Entry EnterBattleData;  ///< what signs the role in to a battle; names the user and the role
  static inline std::string SessionId;  ///< goes into every request to the lobby
  static bool IsLogined() { return !SessionId.empty(); }
  static inline std::string MonitorSessionId;  ///< the same for requests that come before there is a session
  static inline bool IsFirstLogin = false;     ///< the role was made in this session
  static inline bool IsTeachBattle = false;    ///< the tutorial's battle
  static inline double costPrice = 0;          ///< paid so far, towards the next VIP level

  // Parts of the role that many ask for.
  static inline Text& Avater = RoleData.headId;  ///< the picture of its head
  static inline Map<int32_t, int32_t>& ActiveMedalId = RoleData.activeMedals;
  static inline const bool& IsCheckServer = RoleData.isCheckServer;
  static inline const bool& isGM = RoleData.isGM;
  static inline int32_t& hornCnt = RoleData.hornCnt;
  static bool IsHideVip() { return RoleData.IsHideVip(); }
  /// Gives it another name everywhere.
  static void ChangeRoleName(const std::string& name);

  // What the next lobby begins with.
  static inline bool BackFromeBattle = false;      ///< the role is known, and signs in again at once
  static inline bool IsBackFromLobby = false;      ///< out of a battle that goes on: it isn't joined anew
  static inline bool IsChangeAccountLogin = false;  ///< the player wants another account
  static inline bool ShowDebugServers = false;     ///< no gateway told which server to take

  // What is new.
  static inline Map<int32_t, bool> RemindMap;  ///< by the keys of `RemindKey`
  static inline Event<const Map<int32_t, bool>&> OnRemindMapChange;
  static inline Event<> OnChangeRoleName;
  static inline Event<bool> OnRefreashRoom;  ///< true when the lobby says so, false when the player's battles are known anew
  static inline Event<int32_t, int32_t> OnRoomNumChange;  ///< players in the room, and how many fit in

  // The server's clock.
  static inline int32_t& ServerTimeOffsetHours = RoleData.serverTimeOffsetHours;  ///< for dates that the player reads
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
