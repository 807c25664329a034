/*
 * Enters the shop and daily gift messages, ids 1801 to 1808, into the caller's table, each request
 * followed by its reply.
 */
#include "protocol/lobby/pay.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::pay {

void Register(ProtocolRows& rows) {
  rows.Add<GetGemShopReq>();
  rows.Add<GetGemShopRep>();
  rows.Add<NotifyServerAddGemReq>();
  rows.Add<NotifyServerAddGemRep>();
  rows.Add<GetDailyBoonUIReq>();
  rows.Add<GetDailyBoonUIRep>();
  rows.Add<GainDailyBoonReq>();
  rows.Add<GainDailyBoonRep>();
}

}  // namespace kx::lobby::protocol::pay
