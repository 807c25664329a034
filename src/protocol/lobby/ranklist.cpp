/*
 * Enters the role and alliance ranking messages, ids 1401 to 1404, into the caller's table.
 */
#include "protocol/lobby/ranklist.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::ranklist {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyRoleRanklistReq>();
  rows.Add<LobbyRoleRanklistRep>();
  rows.Add<LobbyGangRanklistReq>();
  rows.Add<LobbyGangRanklistRep>();
}

}  // namespace kx::lobby::protocol::ranklist
