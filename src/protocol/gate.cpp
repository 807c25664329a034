/*
 * Adds the gate's messages, numbered 99 to 104 under service 1, to the caller's protocol rows.
 */
#include "protocol/gate.hpp"

#include "net/registry.hpp"

namespace kx::gate::protocol::gate {

void Register(ProtocolRows& rows) {
  rows.Add<Challenge>();
  rows.Add<ErrorInfo>();
  rows.Add<Response>();
  rows.Add<KeepAlive>();
  rows.Add<KickBattleFromLobbyReq>();
  rows.Add<KickBattleFromLobbyRes>();
}

}  // namespace kx::gate::protocol::gate
