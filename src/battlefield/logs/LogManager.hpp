#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "protocol/ls/login.hpp"

namespace kx {

/// An event that the battle has noted for the role or its alliance.
using LogEntry = ls::protocol::login::Log;

/// Kinds of entries: the role's, then those of its alliance.
struct LogType {
  static constexpr int32_t RoleAttack = 1, RoleTransport = 2, RoleTrade = 3, RoleSystem = 4;
  static constexpr int32_t GangResource = 5, GangTransport = 6, GangBuild = 7, GangArmy = 8, GangAttack = 9;
  static constexpr int32_t GangMember = 10, GangRelationship = 11, GangSystem = 12;
  static constexpr int32_t CampWinPoint = 13, eGangWinPoint = 14;

  static constexpr bool IsGangLog(int32_t type) { return type > RoleSystem; }
};

/// Keeps the journal of what has happened to the role in its battle. Entries that come one by one wait until a list is
/// made with `isUpdate`, so that rows don't move under the player's finger.
class LogManager : public SceneSingleton<LogManager> {
  COMPONENT_CLASS(LogManager);

 public:
  /// True when an entry has come, false when the player has seen them.
  static inline auto& updateBtLog = PerWorld<Event<bool>>();

  /// A line for each entry whose layout the tables know.
  static std::vector<std::string> GetVectoryPointLog(const List<LogEntry>& logs);

  /// Those that came one by one, the newest first, and then those that the battle began with.
  List<LogEntry> GetLogList(int32_t type, bool isUpdate);
  /// Each id takes one entry away, at most.
  void DeleteLogList(const List<int32_t>& ids, int32_t type);
  void MarkRead(int32_t id, int32_t type);
  /// -1 while there is nothing of the role's that the player has not looked at.
  int32_t GetUnReadNum(int32_t type, bool isUpdate) const;
  void HasRoleNew(bool hasNew) { _hasRoleNew = hasNew; }

 private:
  using SynRoleLog = ls::protocol::login::SynRoleLog;
  using UpdateRoleLog = ls::protocol::login::UpdateRoleLog;

  /// The entries of one type.
  struct Lists {
    std::vector<LogEntry> pending, merged;  ///< came one by one; the newest last
    std::vector<LogEntry> synchronised;
  };

  void Start() override;
  void OnSynRoleLog(const SynRoleLog::Data& all);
  void OnUpdateRoleLog(const UpdateRoleLog::Data& news);

  std::map<int32_t, Lists> _logInfo;  ///< by type
  bool _hasRoleNew = false;
};

}  // namespace kx
