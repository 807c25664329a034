#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::log {

/// A value for a placeholder in the template of an entry.
struct LobbyLogProperty {
  Text key;
  Text value;
};

/// An entry in the log of an alliance.
struct LobbyLog {
  int32_t id = 0;
  Text time;
  Text title;
  bool isRead = true;
  int32_t template_ = 0;  ///< lays out the entry's details
  Text subhead;
  List<LobbyLogProperty> paramMap;
};

/// Kinds of entries. 0 asks for all.
enum LobbyLogType { GangMemberInfo = 1, GangInfo, GangWarehouseIn, GangWarehouseOut };

/// Asks for the log of an alliance.
struct LobbyGangLogListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 601);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t type = 0;
  };
};

/// The log of an alliance.
struct LobbyGangLogListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 602);
  struct Data {
    int64_t gangId = 0;
    int32_t type = 0;
    List<LobbyLog> logs;
  };
};

/// Deletes entries.
struct LobbyGangDelLogReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 603);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    List<int32_t> ids;
  };
};

/// The entries that are gone.
struct LobbyGangDelLogRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 604);
  struct Data {
    List<int32_t> ids;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::log
