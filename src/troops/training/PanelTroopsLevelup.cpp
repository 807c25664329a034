/*
 * Supplies the level-up side of `PanelTroopsQueue`, where a highest level limits which troops can
 * enter the queue. That level is read from the base's product row together with the queue size,
 * and stored in the shared `_means`. Sorting here, and the filter and rows elsewhere, then depend
 * on it. Orders carry the picked number as well.
 */
#include "analytics/Monitor.hpp"
#include "config/production.hpp"
#include "troops/TroopRow.hpp"
#include "troops/base/PanelTroopsInfo.hpp"
#include "troops/production.hpp"
#include "troops/training/PanelTroopsQueue.hpp"

namespace kx {

using namespace ls::protocol::army::supplyArmy;

/// Raises troops by a level. Those that can still rise are listed first, the most seasoned at the top.
class PanelTroopsLevelup : public PanelTroopsQueue {
  COMPONENT_CLASS(PanelTroopsLevelup);

  ContentType Content() const override { return Levelup; }
  int32_t GetOpenLevel() const override { return Base().OpenLevelupLevel(); }
  std::string_view NotOpenKey() const override { return "TROOP_INFO_LEVEL_UP_NOT_OPEN_TIPS"; }
  std::string_view DiamondCostKey() const override { return "TROOP_INFO_LEVEL_UP_DIAMOND_COST"; }

  int32_t SetMaxQueueCount(const path::ArmyBuildingProduct& product) override {
    // Must happen before the stock is sorted or its rows are filled, since both compare
    // `armyLevel` with this value. Until the first product row is found it is 1.
    _means.maxLevel = product.armyMaxLevel;
    ShowTroopLevel(*_maxLevelSprite, product.armyMaxLevel);
    return product.levelupQueue;
  }
  void SortStockList(List<SupplyBean>& stock) const override {
    std::ranges::stable_sort(stock, {}, [this](const SupplyBean& troop) {
      // False sorts before true, so troops at the highest level go last, and the minus sign puts
      // higher levels first. With `maxLevel` 5, levels 5, 3 and 4 are listed as 4, 3, 5.
      return std::tuple(troop.armyLevel >= _means.maxLevel, -troop.armyLevel, troop.weaponId);
    });
  }
  void SendOrder(OrderType type, const List<MapObjId>& troops, int32_t num) override {
    Order<UpLevelArmyReq, SupplyArmyListRep>(this, {type, troops, Base().Id(), num}, &Self::RequestQueueData);
  }
  void SendCancelQueueItemReq(const SupplyBean& troop, int32_t index) override {
    Order<CancelUpLevelArmyReq, SupplyArmyListRep>(this, {troop.army, Base().Id(), index}, &Self::RequestQueueData);
    // `armyLevel` is the level the troop has now, so the level reported is the one it was being
    // trained for.
    Monitor::CancelLevelupTroop(troop.weaponId, troop.armyLevel + 1);
  }
  void ReportOrder(const SupplyBean& troop) const override {
    Monitor::LevelupTroop(troop.weaponId, troop.armyLevel + 1);
  }

  Ref<SpriteWidget> _maxLevelSprite;
};

COMPONENT(PanelTroopsLevelup) {
  type.Extends<PanelTroopsQueue>();
  Bind<&Self::_maxLevelSprite>(type);
}

}  // namespace kx
