/*
 * Adds the tester's command and its reply to the caller's protocol rows.
 */
#include "protocol/lobby/gametest.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::gametest {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyTestCommand>();
  rows.Add<LobbyTestCommandRes>();
}

}  // namespace kx::lobby::protocol::gametest
