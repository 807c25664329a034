/*
 * Adds the messages about bound accounts to the caller's rows: five requests, each followed by its
 * reply with the next higher number, from 1950 to 1959 under service 20.
 */
#include "protocol/lobby/accountBind.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::accountBind {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyAccountBindInfoReq>();
  rows.Add<LobbyAccountBindInfoRep>();
  rows.Add<LobbyAccountBindReq>();
  rows.Add<LobbyAccountBindRep>();
  rows.Add<LobbySelectAccountInfoReq>();
  rows.Add<LobbySelectAccountInfoRep>();
  rows.Add<LobbyCommunityAppBindGameReq>();
  rows.Add<LobbyCommunityAppBindGameRep>();
  rows.Add<LobbyBrakmorBindGameReq>();
  rows.Add<LobbyBrakmorBindGameRep>();
}

}  // namespace kx::lobby::protocol::accountBind
