/*
 * Enters the requests and replies about cup rankings, past tournaments and sign-up in the protocol
 * rows.
 */
#include "protocol/lobby/tournament.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::tournament {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyTournamentListReq>();
  rows.Add<LobbyTournamentListRep>();
  rows.Add<LobbySignupTournamentReq>();
  rows.Add<LobbySignupTournamentRep>();
  rows.Add<TournamentGangScoreRankInfoReq>();
  rows.Add<TournamentGangScoreRankInfoRep>();
  rows.Add<TournamentHistoryInfoReq>();
  rows.Add<TournamentHistoryInfoRep>();
  rows.Add<TournamentLastRankReq>();
  rows.Add<TournamentLastRankRep>();
  // Last because the rows follow the PROTOCOL_TYPE numbers, here 1911 and 1912, not the header's
  // order.
  rows.Add<LobbyLeagueMatchHistoryRankReq>();
  rows.Add<LobbyLeagueMatchHistoryRankRep>();
}

}  // namespace kx::lobby::protocol::tournament
