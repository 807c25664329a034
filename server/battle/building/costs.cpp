/*
 * Turns rows of building costs into prices, conditions and offers for a centre. ListBuildable
 * picks the level 1 rows of the battle's prototype that pass HasPlaceAt, and DescribeKind fills in
 * an offer from MaterialsOf and ConditionsOf. PriceOf adds money and people to the materials for
 * whoever has to pay. Results are worked out anew at each call and the units are read only, so an
 * offer is no more than a view of that moment.
 */
#include "server/battle/building/costs.hpp"

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "config/tech.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/research/research.hpp"
#include "server/world.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::ToBuildState;
using kx::ls::protocol::army::UnLockType;

bool HasBuilding(const Unit& centre, int32_t kind, int32_t level) {
  std::vector<Unit*> buildings = BuildingsAt(centre);
  if (Unit* city = HomeOf(centre)) buildings.push_back(city);
  return std::ranges::any_of(buildings, [&](const Unit* building) {
    // A building that is still under construction already has a level, but fulfils no condition
    // until it is done.
    return building->kind.id == kind && building->seen.level >= level && !building->Is(MapObjState::Buiding);
  });
}

bool HasPlaceAt(const BuildingCost& cost, const Unit& centre) {
  // The column is a list such as "3,7", which admits centres of kinds 3 and 7.
  if (std::ranges::count(base::ParseNumbers(cost.centerBuildingIds.Stored(), ","), centre.kind.id) == 0) return false;
  // Kinds without a product need no deposit.
  return !ProductOf(cost.buildingId) || DepositAt(centre, cost.buildingId) > 0;
}

CreateUnitInfo DescribeKind(const BuildingCost& cost, const Unit& centre) {
  CreateUnitInfo info{.type = cost.buildingId,
                      .money = Whole(cost.costMoney),
                      .people = Whole(cost.costPeople),
                      .time = static_cast<float>(cost.costTime),
                      .ress = MaterialsOf(cost),
                      .conditions = ConditionsOf(cost, centre),
                      .maxnum = cost.number};
  // Counts annexes on the map but not waiting orders, which Construct adds through ListPlanned.
  for (const Unit* annex : AnnexesOf(centre)) info.currnum += annex->kind.id == info.type;
  // Unmet conditions come first: a ruined centre that also lacks one shows locked, not cannot.
  info.state.value = !AreMet(info.conditions)               ? ToBuildState::locked
                     : centre.IsBeaten() || !CityOf(centre) ? ToBuildState::cannot
                                                            : ToBuildState::can;
  return info;
}

}  // namespace

const BuildingCost* FindCost(const Battle& battle, int32_t kind, int32_t level) {
  return battle.world.tables.GetConfig<kx::path::TBuildingCost>().Get(battle.prototype, kind, level);
}

const BuildingCost* FindNextLevel(const Unit& building) {
  const int32_t level = building.seen.level + 1;
  // At level 5 of 5 it would ask for 6, and gives null without a lookup.
  return level <= building.kind.maxLevel ? FindCost(building.battle, building.kind.id, level) : nullptr;
}

Amounts MaterialsOf(const BuildingCost& cost) {
  Amounts materials;
  const int32_t goods[] = {cost.resIdKey1, cost.resIdKey2, cost.resIdKey3, cost.resIdKey4, cost.resIdKey5};
  const int32_t amounts[] = {cost.numValue1, cost.numValue2, cost.numValue3, cost.numValue4, cost.numValue5};
  for (size_t i = 0; i < std::size(goods); ++i) {
    // A goods id of 0 marks an unused column; its amount is ignored.
    if (goods[i] != 0) materials.Set(goods[i], amounts[i]);
  }
  return materials;
}

Amounts PriceOf(const BuildingCost& cost) {
  Amounts price = MaterialsOf(cost);
  // Added rather than set, so that an amount already listed among the materials under the same id
  // isn't lost.
  price.GetOrAdd(Good::MONEY) += Whole(cost.costMoney);
  price.GetOrAdd(Good::PEOPLE) += Whole(cost.costPeople);
  return price;
}

Amounts MaterialsHeld(const Unit& building) {
  Amounts held;
  for (const int32_t goods : Good::MATERIALS) held.Set(goods, AmountHeld(building, goods));
  return held;
}

kxio::List<UnLockCondition> ConditionsOf(const BuildingCost& cost, const Unit& centre) {
  const std::vector<int32_t> kinds = base::ParseNumbers(cost.premissBuildingIds.Stored(), ",");
  const std::vector<int32_t> levels = base::ParseNumbers(cost.premissBuildingLevels.Stored(), ",");
  kxio::List<UnLockCondition> conditions;
  // Kinds and levels belong together by position, and the shorter list decides: kinds "3,7" with
  // levels "2" give a single condition, kind 3 at level 2.
  for (size_t i = 0; i < std::min(kinds.size(), levels.size()); ++i) {
    conditions.Add({{UnLockType::build}, kinds[i], levels[i], HasBuilding(centre, kinds[i], levels[i])});
  }
  // A techId that isn't in the table adds no condition. Where there is one, a centre without an
  // owner can't meet it.
  if (const auto* tech = centre.battle.world.tables._configTech.techInfos.Find(cost.techId)) {
    const bool isKnown = centre.Owner() && HasStudied(*centre.Owner(), tech->id);
    conditions.Add({{UnLockType::science}, tech->secondType, tech->level, isKnown});
  }
  return conditions;
}

// An empty list is met.
bool AreMet(const kxio::List<UnLockCondition>& conditions) {
  return std::ranges::all_of(conditions, &UnLockCondition::state);
}

kxio::List<CreateUnitInfo> ListBuildable(const Unit& centre) {
  kxio::List<CreateUnitInfo> kinds;
  for (const BuildingCost& cost : centre.battle.world.tables.GetConfig<kx::path::TBuildingCost>()) {
    if (cost.battlefieldId != centre.battle.prototype || cost.level != 1) continue;
    if (HasPlaceAt(cost, centre)) kinds.Add(DescribeKind(cost, centre));
  }
  return kinds;
}

}  // namespace server
