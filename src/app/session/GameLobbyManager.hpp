#pragma once

#include "app/kx.hpp"
#include "app/session/BattlefieldQueries.hpp"
#include "app/session/LobbyBattles.hpp"
#include "base/delegate.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/ls/role.hpp"

namespace kx {

/// The root of the lobby: brings the player from the server's address to a signed-in role, and asks the lobby for news
/// as long as he stays. The state of the session lasts across scenes.
class GameLobbyManager : public SceneSingleton<GameLobbyManager>, public BattlefieldQueries, public LobbyBattles {
  COMPONENT_CLASS(GameLobbyManager);

 public:
  using Role = lobby::protocol::login::LobbyLoginRep::Data;
  using Entry = ls::protocol::role::EnterBattleFromLobbyReq::Data;

  // The session.
  static inline auto& RoleData = PerWorld<Role>();  ///< the player's role, as the lobby told it
  static inline auto& EnterBattleData =
      PerWorld<Entry>();  ///< signs the role in to a battle; holds the ids of user and role
  static inline auto& SessionId = PerWorld<std::string>();  ///< goes into every request to the lobby
  static bool IsLogined() { return !SessionId.empty(); }
  static inline auto& MonitorSessionId =
      PerWorld<std::string>();                           ///< the same for requests that come before there is a session
  static inline auto& IsFirstLogin = PerWorld<bool>();   ///< the role was made in this session
  static inline auto& IsTeachBattle = PerWorld<bool>();  ///< the tutorial's battle
  static inline auto& costPrice = PerWorld<double>();    ///< paid so far, towards the next VIP level

  // Parts of the role that many ask for.
  static inline Text& Avater = RoleData.headId;  ///< the picture of its head
  static inline Map<int32_t, int32_t>& ActiveMedalId = RoleData.activeMedals;
  static inline const bool& IsCheckServer = RoleData.isCheckServer;
  static inline const bool& isGM = RoleData.isGM;
  static inline int32_t& hornCnt = RoleData.hornCnt;
  static bool IsHideVip() { return RoleData.IsHideVip(); }
  /// Gives it another name everywhere.
  static void ChangeRoleName(const std::string& name);

  // How the next start of the lobby goes.
  static inline auto& BackFromeBattle = PerWorld<bool>();       ///< the role is known, and signs in again at once
  static inline auto& IsBackFromLobby = PerWorld<bool>();       ///< out of a battle that goes on: don't rejoin it
  static inline auto& IsChangeAccountLogin = PerWorld<bool>();  ///< the player wants another account
  static inline auto& ShowDebugServers = PerWorld<bool>();      ///< the lobby's server is chosen by hand
  /// Whether developers sign in by name and password.
  static bool ShowDebugLogin();

  // The road to the lobby, in its order. Each step leads to the next one by the server's answer.
  static void RequestDataUrl(const std::string& hostIp, int32_t port);
  void RequestCreateRole();
  void RequestLogin(int64_t roleId);
  /// Keeps the player waiting for a step. When no answer comes, the client starts anew with the text of this key.
  static void WaitFor(const char* code);
  static inline auto& OnEnterLobby = PerWorld<Event<>>();  ///< the lobby's screens are there
  static bool IsOpen() { return Instance() && Instance()->_isOpen; }
  /// Starts the client anew and tells why: by a server's result, or by the key of a text.
  static void ReLoginForError(int32_t errCode);
  static void ReLoginForError(const std::string& code);

  // What is new.
  static inline auto& RemindMap = PerWorld<Map<int32_t, bool>>();  ///< by the keys of `RemindKey`
  static inline auto& OnRemindMapChange = PerWorld<Event<const Map<int32_t, bool>&>>();
  static inline auto& OnChangeRoleName = PerWorld<Event<>>();
  static inline auto& OnBattlesChange = PerWorld<Event<>>();  ///< those of the role
  /// The role's room may have changed: true when the lobby has said so, false when its list of battles has come.
  static inline auto& OnRefreashRoom = PerWorld<Event<bool>>();
  static inline auto& OnRoomNumChange =
      PerWorld<Event<int32_t, int32_t>>();  ///< players in the room, and how many fit in
  static inline auto& OnVersionNotice =
      PerWorld<Event<const std::string&>>();  ///< a line for the home screen; none when it is empty
  static inline auto& OnNewAnnouncement = PerWorld<Event<>>();
  /// The player has read the line, and sees no other for a while.
  static void CloseNotice();
  static bool MayShowNotice();
  static inline auto& IsShowBindAccount = PerWorld<bool>();  ///< the player is reminded to bind his account

  /// Asks for the role's present figures. The screens that show them listen for the answer.
  static void RequestSynRoleInfo();
  /// Starts to ask the lobby for news from time to time, or stops it, as while a battle is loaded.
  static void ToggleSyncPool(bool isOn);

  // The server's clock.
  static inline int32_t& ServerTimeOffsetHours = RoleData.serverTimeOffsetHours;  ///< for dates that the player reads
  /// Sets it to a moment in milliseconds since 1970.
  static void SetServerTime(int64_t milliseconds);
  static int64_t ServerTime();
  /// The date on the server's wall clock, and in UTC.
  static int64_t ServerDateTimeNow();
  static int64_t ServerDateUTCTime();

 private:
  using DataURLRep = lobby::protocol::login::DataURLRep;
  using LobbyCreateRoleRep = lobby::protocol::login::LobbyCreateRoleRep;
  using LobbyLoginRep = lobby::protocol::login::LobbyLoginRep;
  using LobbyRequestRes = lobby::protocol::common::LobbyRequestRes;
  using LobbySynPoolRep = lobby::protocol::common::LobbySynPoolRep;

  void Wake() override;
  void Start() override;
  void Gone() override { BackFromeBattle = false; }
  void OnPause(bool isPaused);
  void OnQuit();

  void OnDataUrlRep(const DataURLRep::Data& reply);
  Task SignIn();
  void OnLobbyCreateRoleRep(const LobbyCreateRoleRep::Data& reply);
  void OnLobbyLoginRep(const LobbyLoginRep::Data& reply);
  void OnLobbyRequestRes(const LobbyRequestRes::Data& result);
  void BeginFirstBattle(bool isNamed);
  void AfterLobbyLogin();

  Task LobbySyncPoolData();
  void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
  void TellNotice(const LobbySynPoolRep::Data& reply);

  Task _lobbySyncPool;
  bool _isOpen = false;
  int _nRetrySynPool = 0;  ///< polls in a row that had no answer
  int64_t _announcementTime = 0;
  static inline auto& _closeNoticeTime = PerWorld<double>(-300);  ///< game time

  static inline auto& _loginTime = PerWorld<int64_t>(-1);
  static inline auto& _timeSyncServer = PerWorld<double>();  ///< real time at which `_loginTime` was set
};

}  // namespace kx
