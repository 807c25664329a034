/*
 * Adds the drill requests and their replies, numbered 1851 to 1860, to the caller's rows.
 */
#include "protocol/lobby/drill.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::drill {

// DrillInfo has no PROTOCOL_TYPE and travels inside LobbyDrillInfoRes, so it gets no row.
void Register(ProtocolRows& rows) {
  rows.Add<LobbyDrillInfoReq>();
  rows.Add<LobbyDrillInfoRes>();
  rows.Add<LobbyDrillOfficerListReq>();
  rows.Add<LobbyDrillOfficerListRes>();
  rows.Add<LobbyDrillStartReq>();
  rows.Add<LobbyDrillStartRes>();
  rows.Add<LobbyDrillRewardReq>();
  rows.Add<LobbyDrillRewardRes>();
  rows.Add<LobbyDrillSetOfficerReq>();
  rows.Add<LobbyDrillSetOfficerRes>();
}

}  // namespace kx::lobby::protocol::drill
