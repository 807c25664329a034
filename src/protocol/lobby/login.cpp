/*
 * Enters the messages for making a role, signing it in and the small lobby services around that in
 * the protocol's rows.
 */
#include "protocol/lobby/login.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::login {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyCreateRoleReq>();
  rows.Add<LobbyCreateRoleRep>();
  rows.Add<LobbyLoginReq>();
  rows.Add<LobbyLoginRep>();
  rows.Add<LobbySynRoleInfoReq>();
  rows.Add<LobbySynRoleInfoRep>();
  rows.Add<DataURLReq>();
  rows.Add<DataURLRep>();
  rows.Add<AllMapVersionReq>();
  rows.Add<AllMapVersionRep>();
  rows.Add<LobbyGuideStepSaveReq>();
  rows.Add<LobbyGuideStepSaveRes>();
  rows.Add<LobbyDailySignReq>();
  rows.Add<LobbyDailySignRes>();
  rows.Add<LobbyRedSignReq>();
  rows.Add<LobbyRedSignRes>();
  rows.Add<LobbyBuyGoldReq>();
  rows.Add<LobbyBuyGoldRes>();
  rows.Add<LobbySelectGoldReq>();
  rows.Add<LobbySelectGoldRes>();
  // The position report has no reply type, so it adds a single row where the requests above add a
  // pair.
  rows.Add<LobbyLBSReq>();
}

}  // namespace kx::lobby::protocol::login
