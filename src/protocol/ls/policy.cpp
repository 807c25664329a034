/*
 * Gives each policy message of the header its row, keyed by types rather than by values, so a new
 * message struct has no row until a line is added here.
 */
#include "protocol/ls/policy.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::policy {

void Register(ProtocolRows& rows) {
  rows.Add<ApplyPolicyReq>();
  rows.Add<ResetPolicyInfoReq>();
  rows.Add<ResetPolicyInfoRep>();
  rows.Add<ResetPolicyReq>();
  // A cast starts with this pair, though ApplyPolicyReq has the lower number.
  rows.Add<CheckPolicyUsabilityReq>();
  rows.Add<CheckPolicyUsabilityRep>();
  rows.Add<NotifyCurrPolicyPoint>();
  rows.Add<UpdatePolicyMapReq>();
  rows.Add<UpdatePolicyMapRep>();
  rows.Add<CheckPolicyItemReq>();
  rows.Add<CheckPolicyItemRep>();
  rows.Add<ReceivePolicyReq>();
  rows.Add<ReceivePolicyRep>();
}

}  // namespace kx::ls::protocol::policy
