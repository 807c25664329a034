/*
 * Registers the tester's command and the text that comes back for it.
 */
#include "protocol/ls/gametest.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::gametest {

void Register(ProtocolRows& rows) {
  rows.Add<TestCommand>();
  rows.Add<TestCommandRes>();
}

}  // namespace kx::ls::protocol::gametest
