/*
 * Takes orders for supplies, delivers them when their time is up and describes a depot to its
 * commander. An order is checked against the depot's table row, priced, and put in the Supplies
 * queue by PlaceOrder. When the entry is done, DeliverSupplies adds the goods to the stock and
 * counts the deed. Both OrderSupplies and TellDepot reach the depot through OwnWorks, which first
 * completes what is due.
 */
#include "server/battle/production/depots.hpp"

#include "config/kinds.hpp"
#include "protocol/ls/view.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/production/lines.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"

namespace server {
namespace {

using kx::ls::protocol::view::SupplyProductListReq;
using kx::ls::protocol::view::SupplyProductListRes;
using kx::path::SupplyProduct;
using kx::path::TSupplyProduct;

/// The table tells the seconds for a hundred.
float MinutesForOne(const SupplyProduct& product) { return static_cast<float>(product.costTime) / 100 / 60; }

void DeliverSupplies(Unit& depot, const Process& entry) {
  Receive(depot, {{entry.subject, entry.count}});
  Count(depot.battle.world, depot.Owner()->role, Deed::MakeSupply, {entry.count, entry.subject, depot.battle.id});
}

const Feature depots = {
    On<SupplyProductListReq>(
        [](Commander& commander, const SupplyProductListReq::Data& ask) { TellDepot(commander, ask.id); }),
    When(EntryDone, QuickFunction::Supplies, DeliverSupplies),
};

}  // namespace

void OrderSupplies(Commander& commander, const MapObjId& depotId, int32_t goods, int32_t count) {
  Unit& depot = OwnWorks(commander, depotId);
  const SupplyProduct* product = FindOutput<TSupplyProduct>(depot, goods);
  // `costMoney` is how many goods one unit of money buys, and it divides below, so less than one
  // is refused.
  if (!product || product->costMoney < 1) throw Refusal(NotPossible);
  if (count < 1 || count > product->outputRate) throw Refusal(BadOrderSize);
  // Rounds up, so that a started portion is paid in full: at 10 goods for one, 25 cost 24 / 10 + 1
  // = 3, and so do 30.
  const int32_t price = (count - 1) / Whole(product->costMoney) + 1;
  // With a `costTime` of 120, an order of 50 takes 0.02 * 50 * 60 = 60 seconds.
  const int64_t seconds = std::llrint(MinutesForOne(*product) * static_cast<float>(count) * 60);
  PlaceOrder(depot, {QuickFunction::Supplies, seconds * 1000, {{Good::MONEY, price}}, goods, count},
             product->queue + ExtraPlaces(depot));
}

void TellDepot(const Commander& commander, const MapObjId& depotId) {
  const Unit& depot = OwnWorks(commander, depotId);
  SupplyProductListRes::Data info{.id = depotId,
                                  .money = AmountHeld(depot, Good::MONEY),
                                  .food = AmountHeld(depot, Good::FOOD),
                                  .bullet = AmountHeld(depot, Good::AMMUNITION),
                                  .fuel = AmountHeld(depot, Good::FUEL)};
  for (const int32_t goods : Good::SUPPLIES) {
    if (const SupplyProduct* product = FindOutput<TSupplyProduct>(depot, goods)) {
      info.itemList.Add({goods, MinutesForOne(*product), Whole(product->costMoney), AmountHeld(depot, goods)});
    }
  }
  // No number of places is passed, since the message built from this doesn't carry one.
  const auto queue = DescribeQueue(depot, QuickFunction::Supplies, 0);
  info.queueinfo = {depotId, SecondsUp(queue.totalTime), SecondsUp(queue.curTime), SecondsUp(queue.curTotalTime),
                    queue.buildList};
  for (const float count : queue.buildListNum) info.queueinfo.numList.Add(Whole(count));
  commander.Send<SupplyProductListRes>(info);
}

}  // namespace server
