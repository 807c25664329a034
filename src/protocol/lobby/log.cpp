/*
 * Enters the requests and replies for listing and deleting an alliance's log entries in the
 * protocol's rows.
 */
#include "protocol/lobby/log.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::log {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyGangLogListReq>();
  rows.Add<LobbyGangLogListRep>();
  rows.Add<LobbyGangDelLogReq>();
  rows.Add<LobbyGangDelLogRep>();
}

}  // namespace kx::lobby::protocol::log
