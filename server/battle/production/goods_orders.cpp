// Weapons and supplies are ordered and cancelled by the same requests. The answer is the building's new state.

#include "server/battle/production/depots.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/production/weapons.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::CancelQueueReq;
using kx::ls::protocol::army::ManufactureReq;

constexpr int32_t SUPPLY_GOODS = 1;  ///< a `GoodsType`

void OrderGoods(Commander& commander, const ManufactureReq::Data& ask) {
  if (ask.goodsType.value == SUPPLY_GOODS) {
    OrderSupplies(commander, ask.factoryId, ask.type, ask.goodsNum);
    TellDepot(commander, ask.factoryId);
  } else {
    OrderWeapons(commander, ask.factoryId, ask.type, ask.goodsNum);
    TellArsenal(commander, ask.factoryId);
  }
}

/// He is told of the queue also when it wasn't as he thought.
void CancelGoods(Commander& commander, const CancelQueueReq::Data& ask) {
  const bool isDepot = ask.goodsType.value == SUPPLY_GOODS;
  Unit& works = OwnWorks(commander, ask.factoryId);
  commander.Try(CancelQueueReq::PROTOCOL_TYPE, [&] {
    CancelOrder(commander, works, isDepot ? QuickFunction::Supplies : QuickFunction::Armament, ask.index, ask.type);
  });
  (isDepot ? TellDepot : TellArsenal)(commander, ask.factoryId);
}

const Feature goodsOrders = {
    On<ManufactureReq>(OrderGoods),
    On<CancelQueueReq>(CancelGoods),
};

}  // namespace
}  // namespace server
