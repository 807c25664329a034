#pragma once

#include "net/record.hpp"

namespace kx::gate::protocol::gate {

/// What a battle server tells of itself.
struct ServerAttr {
  int32_t flags = 0;
  int32_t load = 0;
  Map<int32_t, int32_t> extra;
};

/// Greets a new connection. The battle scene answers with its login, EnterBattleFromLobbyReq.
struct Challenge {
  static constexpr int32_t PROTOCOL_TYPE = Id(1, 99);
  struct Data {
    Text nonce;  ///< the client leaves it and the rest unread
    int32_t version = 0;
    ServerAttr serverattr;
  };
};

/// Unused.
struct ErrorInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(1, 100);
  struct Data {
    int32_t errcode = 0;
    Text info;
  };
};

/// Unused.
struct Response {
  static constexpr int32_t PROTOCOL_TYPE = Id(1, 101);
  struct Data {
    Text identity;
    Text response;
  };
};

/// Keeps the connection busy.
struct KeepAlive {
  static constexpr int32_t PROTOCOL_TYPE = Id(1, 102);
  struct Data {
    int64_t time = 0;
  };
};

/// Takes the role out of a battle copy that it is still in.
struct KickBattleFromLobbyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(1, 103);
  struct Data {
    int64_t roleId = 0;
    int32_t sceneId = 0;  ///< the copy
  };
};

/// The role is out.
struct KickBattleFromLobbyRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(1, 104);
  struct Data {
    int32_t code = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::gate::protocol::gate
