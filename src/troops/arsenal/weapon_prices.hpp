#pragma once

#include "city/construction/building_texts.hpp"

/// What the tables say of making weapons.
namespace kx {

/// In the order of the goods' ids; empty when there is nothing to pay.
Stocks GetUnlockCost(int32_t weaponId);
/// The level of such an arsenal that brings each weapon.
Map<int32_t, int32_t> GetNeedFactoryLevels(int32_t buildingType);
/// The most that one order may ask for; 0 where the tables don't tell.
int32_t GetOrderLimit(int32_t buildingType, int32_t level, int32_t weaponId);

/// The same amounts in the order of the goods' ids.
Stocks SortedByGoods(const Stocks& amounts);

}  // namespace kx
