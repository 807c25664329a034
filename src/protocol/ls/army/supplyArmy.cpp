/*
 * Adds each message type of a base's troop queues, disbanding and troop list to the table the
 * caller passes in, one row per type.
 */
#include "protocol/ls/army/supplyArmy.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::army::supplyArmy {

void Register(ProtocolRows& rows) {
  rows.Add<SupplyArmyListReq>();
  rows.Add<SupplyArmyListRep>();
  rows.Add<SupplyArmyReq>();
  rows.Add<SupplyArmyRep>();
  rows.Add<CancelSupplyArmyReq>();
  rows.Add<CancelSupplyArmyRep>();
  rows.Add<UpLevelArmyReq>();
  rows.Add<UpLevelArmyRep>();
  rows.Add<CancelUpLevelArmyReq>();
  rows.Add<CancelUpLevelArmyRep>();
  rows.Add<ArmyCostReq>();
  rows.Add<ArmyCostRep>();
  rows.Add<ArmyQuickCostReq>();
  rows.Add<ArmyQuickCostRep>();
  // The only request here with no reply type of its own, so ids stop alternating: 1815 and 1816
  // are both requests.
  rows.Add<SeveranceArmyReq>();
  rows.Add<ClientArmyListReq>();
  rows.Add<ClientArmyListRep>();
}

}  // namespace kx::ls::protocol::army::supplyArmy
