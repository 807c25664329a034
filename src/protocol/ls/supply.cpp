/*
 * Puts the messages about city supply into the caller's protocol table; MultiSupplyReq and
 * StartSpecialSupplyReq have no reply type of their own beside them.
 */
#include "protocol/ls/supply.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::supply {

void Register(ProtocolRows& rows) {
  rows.Add<SupplyListReq>();
  rows.Add<SupplyListRes>();
  rows.Add<SupplySwitchReq>();
  rows.Add<SupplySwitchRes>();
  rows.Add<MultiSupplyReq>();
  rows.Add<ShipSupplyReq>();
  rows.Add<ShipSupplyRes>();
  rows.Add<GangSupplyListRes>();
  rows.Add<StartSpecialSupplyReq>();
}

}  // namespace kx::ls::protocol::supply
