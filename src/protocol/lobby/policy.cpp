/*
 * Enters the five request and reply pairs for policy cards, ids 301 to 310, into the caller's
 * table in order of id, the pairs marked unused included.
 */
#include "protocol/lobby/policy.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::policy {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyLearnPolicyReq>();
  rows.Add<LobbyLearnPolicyRep>();
  rows.Add<LobbyShowPolicyTreeReq>();
  rows.Add<LobbyShowPolicyTreeRep>();
  rows.Add<LobbyResetPolicyReq>();
  rows.Add<LobbyResetPolicyRep>();
  rows.Add<LobbySaveActivePolicyReq>();
  rows.Add<LobbySaveActivePolicyRep>();
  rows.Add<LobbyShowChoosePolicyReq>();
  rows.Add<LobbyShowChoosePolicyRep>();
}

}  // namespace kx::lobby::protocol::policy
