/*
 * Registers the messages that carry an object's details and renders one troop attribute as display
 * text.
 */
#include "protocol/ls/view.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::view {

std::string PostBoy::DisplayText() const {
  switch (type) {
    case 1:
      return value1.Get();
    case 2:
      return value1.Get() + "/" + value2.Get();
    // Type 0, which a fresh PostBoy has, ends here too, so value3 is shown even when empty.
    default:
      return value3.Get();
  }
}

void Register(ProtocolRows& rows) {
  rows.Add<ShortcutInfoReq>();
  rows.Add<ShortcutInfoRes>();
  rows.Add<SupplyProductListReq>();
  rows.Add<SupplyProductListRes>();
  rows.Add<CLMapObjInfoReq>();
  rows.Add<LCMapObjInfoRes>();
  rows.Add<ProtectSystemInfoReq>();
  rows.Add<ProtectSystemInfoRep>();
  rows.Add<ProtectSystemBuyReq>();
}

}  // namespace kx::ls::protocol::view
