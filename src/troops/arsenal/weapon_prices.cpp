/*
 * Derives unlock prices, required arsenal levels and order limits from the config tables anew on
 * each call. A missing row gives an empty price, ends the scan of levels or makes the limit 0, and
 * isn't reported as an error.
 */
#include "troops/arsenal/weapon_prices.hpp"

#include <map>

#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "config/production.hpp"
#include "resources/ResourceLoader.hpp"
#include "troops/production.hpp"

namespace kx {

Stocks GetUnlockCost(int32_t weaponId) {
  const auto* lock = ResourceLoader::ConfigSets().GetConfig<path::TWeaponLockCost>().Get(weaponId);
  if (!lock) return {};
  Stocks price = StocksOf(std::max(0, lock->costMoney), 0, {});
  for (const auto& [goods, amount] :
       {std::pair{lock->resId1, lock->num1}, {lock->resId2, lock->num2}, {lock->resId3, lock->num3}}) {
    if (goods > 0) price.Set(goods, amount);
  }
  return SortedByGoods(price);
}

Map<int32_t, int32_t> GetNeedFactoryLevels(int32_t buildingType) {
  const auto& costs = ResourceLoader::ConfigSets().GetConfig<path::TBuildingCost>();
  Map<int32_t, int32_t> levels;
  // Levels are read upwards from 1 until the first one without a row, so the table must have no
  // gaps.
  for (int32_t level = 1; const auto* cost = costs.Get(GameLobbyManager::CurrentBattlefield(), buildingType, level);
       ++level) {
    // A list "101,102" in the row of level 3 gives both weapons the level 3.
    for (const int32_t weapon : ParseNumbers<int32_t>(cost->unLock.Stored(), ",", 0)) levels.Set(weapon, level);
  }
  return levels;
}

int32_t GetOrderLimit(int32_t buildingType, int32_t level, int32_t weaponId) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  const auto* output =
      tables.GetConfig<path::TWeaponBuildingProduct>().Get(GameLobbyManager::CurrentBattlefield(), buildingType, level);
  const auto* cost = tables.GetConfig<path::TWeaponProductCost>().Get(weaponId);
  // A limit of 100 at a `productRate` of 8 allows 12 weapons, rounded down. A rate below 1 counts
  // as 1, which avoids dividing by zero.
  return output && cost ? output->limit / std::max(1, cost->productRate) : 0;
}

Stocks SortedByGoods(const Stocks& amounts) {
  // `std::map` walks its keys in ascending order, which is what sorts the goods.
  std::map<int32_t, int32_t> byGoods;
  for (const auto& [goods, amount] : amounts) byGoods[goods] = amount;
  Stocks sorted;
  for (const auto& [goods, amount] : byGoods) sorted.Set(goods, amount);
  return sorted;
}

}  // namespace kx
