#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::gametest {

/// A command that a tester types, for the lobby to carry out.
struct LobbyTestCommand {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 701);
  struct Data {
    Text sessionId;
    int64_t roleId = 0;
    Text command;
  };
};

/// What the command said.
struct LobbyTestCommandRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 702);
  struct Data {
    Text content;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::gametest
