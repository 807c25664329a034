#pragma once

#include "net/record.hpp"

namespace kx::ls::protocol::gametest {

/// A tester's command.
struct TestCommand {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 401);
  struct Data {
    Text command;
  };
};

/// What came of it.
struct TestCommandRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 402);
  struct Data {
    Text content;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::gametest
