/*
 * Supplies the fill-up side of `PanelTroopsQueue`: its texts, opening level, queue size, sort
 * order and messages. The base class decides when these are called and keeps the lists; this class
 * holds no state of its own. Orders and cancellations both pass `RequestQueueData` along, which
 * asks for the lists anew.
 */
#include "analytics/Monitor.hpp"
#include "config/production.hpp"
#include "troops/base/PanelTroopsInfo.hpp"
#include "troops/production.hpp"
#include "troops/training/PanelTroopsQueue.hpp"

namespace kx {

using namespace ls::protocol::army::supplyArmy;

/// Brings battered troops back to strength. The weakest are listed first.
class PanelTroopsFillup : public PanelTroopsQueue {
  COMPONENT_CLASS(PanelTroopsFillup);

  ContentType Content() const override { return Fillup; }
  int32_t GetOpenLevel() const override { return Base().OpenFillupLevel(); }
  std::string_view NotOpenKey() const override { return "TROOP_FILL_UP_NOT_OPEN_TIPS"; }
  std::string_view DiamondCostKey() const override { return "TROOP_INFO_FILL_UP_DIAMOND_COST"; }
  int32_t SetMaxQueueCount(const path::ArmyBuildingProduct& product) override { return product.fillupQueue; }

  void SortStockList(List<SupplyBean>& stock) const override {
    // Sorts by `currHp`, and by `weaponId` where that is equal: (40, 7) comes before (40, 9), and
    // both before (55, 1). The stable sort keeps full ties in the order received.
    std::ranges::stable_sort(stock, {},
                             [](const SupplyBean& troop) { return std::pair(troop.currHp, troop.weaponId); });
  }
  // The last argument, the number picked by the player, has no place in this request and is
  // ignored.
  void SendOrder(OrderType type, const List<MapObjId>& troops, int32_t) override {
    Order<SupplyArmyReq, SupplyArmyListRep>(this, {type, troops, Base().Id()}, &Self::RequestQueueData);
  }
  void SendCancelQueueItemReq(const SupplyBean& troop, int32_t index) override {
    // The position goes along with the troop's id, so `index` must be the troop's place in the
    // queue, not in the stock.
    Order<CancelSupplyArmyReq, SupplyArmyListRep>(this, {troop.army, Base().Id(), index}, &Self::RequestQueueData);
    Monitor::CancelFillupTroop(troop.weaponId);
  }
  void ReportOrder(const SupplyBean& troop) const override { Monitor::FillupTroop(troop.weaponId); }
};

COMPONENT(PanelTroopsFillup) { type.Extends<PanelTroopsQueue>(); }

}  // namespace kx
