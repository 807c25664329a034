#pragma once

#include "city/construction/building_texts.hpp"

/// Prices and limits of weapons, from the tables.
namespace kx {

/// In the order of the goods' ids; empty when unlocking is free.
Stocks GetUnlockCost(int32_t weaponId);
/// For each weapon, the level at which an arsenal of this kind can make it.
Map<int32_t, int32_t> GetNeedFactoryLevels(int32_t buildingType);
/// The largest count of one order; 0 when the tables have none.
int32_t GetOrderLimit(int32_t buildingType, int32_t level, int32_t weaponId);

/// The same amounts in the order of the goods' ids.
Stocks SortedByGoods(const Stocks& amounts);

}  // namespace kx
