/*
 * Turns a server reply, or a weapon's table row, into the blocks of the detail pages. The helpers
 * build lists of rows by topic; the SetData methods join these lists and pass them to
 * GenerateOneTypeInfo, whose blocks stand two by two in the order of the calls. Each of these
 * methods asks BeginFilling first, so a page keeps the figures of its first call. Records that a
 * reply may lack are read through FirstOf or behind a check for an empty list.
 */
#include "battlefield/detail/figure_pages.hpp"

#include "base/format.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "resources/ResourceLoader.hpp"
#include "troops/PanelTroopMain.hpp"

namespace kx {

namespace {

using Figures = std::vector<ItemInfo>;
using ls::protocol::view::PAttackInfo;
using ls::protocol::view::PCenterBuildingInfo;
using ls::protocol::view::PDefenceInfo;

// Appends to its own copy of the first list, so a named list such as base stays unchanged when it
// is used in a sum.
Figures operator+(Figures first, const Figures& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

/// A number that is "--" when it is 0.
template <class Number>
ItemInfo Amount(std::string_view key, Number value, Number extra = 0) {
  // Number is deduced from both arguments, so value and extra must have the same type. Both pass
  // through float, which holds whole numbers exactly up to 16,777,216.
  return Figure(key).SetSpecialAttr(static_cast<float>(value), static_cast<float>(extra));
}

// Each row takes the current, the greatest and the extra attack, in that order. It is separate
// from AttackOnAll because the page of a common building lists these five rows alone.
Figures AttackOnTroops(const PAttackInfo& a) {
  return {
      Figure("ACTOR_DETAIL_INFANTRY_ATTACK")
          .SetAttackInfo(a.curInfantryAttack, a.maxInfantryAttack, a.extInfantryAttack),
      Figure("ACTOR_DETAIL_VEHICLE_ATTACK").SetAttackInfo(a.curVehicleAttack, a.maxVehicleAttack, a.extVehicleAttack),
      Figure("ACTOR_DETAIL_ARMOR_ATTACK").SetAttackInfo(a.curArmorAttack, a.maxArmorAttack, a.extArmorAttack),
      Figure("ACTOR_DETAIL_SHIP_ATTACK").SetAttackInfo(a.curShipAttack, a.maxShipAttack, a.extShipAttack),
      Figure("ACTOR_DETAIL_AIR_ATTACK").SetAttackInfo(a.curAirAttack, a.maxAirAttack, a.extAirAttack)};
}

// Adds two rows to the five on troops. The first of them is a fixed "--" with no figure of the
// reply behind it; the second is the attack on buildings.
Figures AttackOnAll(const PAttackInfo& a) {
  return AttackOnTroops(a) + Figures{Figure("OFFIER_DETAIL_SUB").Set("--"),
                                     Figure("ACTOR_DETAIL_BUILDING_ATTACK")
                                         .SetAttackInfo(a.curBuildingAttack, a.maxBuildingAttack, a.extBuildingAttack)};
}

// Puts the table's factors into the form of a server record, so that AttackOnAll serves both
// sources. Current and greatest are made equal, and the extras are not set. The casts cut off
// fractions: 12.7 would become 12.
PAttackInfo AttackOfOneUnit(const WeaponInfoBean& weapon) {
  PAttackInfo a;
  a.curInfantryAttack = a.maxInfantryAttack = static_cast<int32_t>(weapon.infantryFactor);
  a.curVehicleAttack = a.maxVehicleAttack = static_cast<int32_t>(weapon.vehicleFactor);
  a.curArmorAttack = a.maxArmorAttack = static_cast<int32_t>(weapon.armorFactor);
  a.curBuildingAttack = a.maxBuildingAttack = static_cast<int32_t>(weapon.buildFactor);
  a.curShipAttack = a.maxShipAttack = static_cast<int32_t>(weapon.shipFactor);
  a.curAirAttack = a.maxAirAttack = static_cast<int32_t>(weapon.airFactor);
  return a;
}

// The type is looked up in the tables by weapon, while the value comes from the record. For an
// unknown weapon the type is therefore empty and the value still shown.
Figures Defence(int32_t weaponId, const PDefenceInfo& defence) {
  return {Figure("ACTOR_DETAIL_DEFENSE_TYPE").Set(PanelActorDetail_Info::GetDefenseTypeDesc(weaponId)),
          Figure("ACTOR_DETAIL_DEFENSE_VALUE").Set(defence.normalDefense).SetExtInfo(defence.extDefense)};
}

// The level is taken from the reply itself, but durability and view from the common building
// record. The pages for centres and gold mines use this too, so they need that record as well as
// their own.
Figures Standing(const ObjectDetail& data) {
  const auto building = FirstOf(data.commonBuildingInfo);
  return {Figure("ACTOR_DETAIL_LEVEL").SetOutOf(data.level, data.maxLevel),
          Figure("ACTOR_DETAIL_DURABILITY")
              .SetOutOf(building.curDurability, building.maxDurability)
              .SetExtInfo(building.extDurability),
          Figure("ACTOR_DETAIL_VIEW").Set(building.viewRadius).SetExtInfo(building.viewRadiusExt)};
}

// Kept apart from Standing because the gold mine page shows no work times, and the common building
// page puts its range between the two.
Figures WorkTimes(const ObjectDetail& data) {
  const auto building = FirstOf(data.commonBuildingInfo);
  return {Figure("ACTOR_DETAIL_BUILD_TIME").SetTime(building.buildTime).SetExtTimeInfo(building.buildTimeExt),
          Figure("ACTOR_DETAIL_UPGRADE_TIME").SetTime(building.upgradeTime).SetExtTimeInfo(building.upgradeTimeExt),
          Figure("ACTOR_DETAIL_REPAIR_TIME").SetTime(building.repairTime).SetExtTimeInfo(building.repairTimeExt)};
}

// Reads the centre record, also for the gold mine page, which shares this row.
ItemInfo BuildingUpkeep(const PCenterBuildingInfo& centre) {
  return Figure("ACTOR_DETAIL_COST_FOR_BUILDING")
      .SetPerHour(centre.buildingMaintainCost)
      .SetExtInfo(centre.buildingMaintainCostExt);
}

// An unknown weapon gives an empty string, and GenerateOneTypeInfo then hides the text above the
// rows.
std::string PurposeOf(int32_t weaponId) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponId);
  return weapon ? weapon->description.Get() : "";
}

/// For as many as a new troop has; 0 when the table doesn't tell.
int32_t MinutesToMake(int32_t weaponId, bool weaponProduct) {
  // Being generic, the lambda lets one null check serve the rows of both tables.
  const auto minutes = [](const auto* cost) { return cost ? cost->costTime : 0; };
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  return weaponProduct ? minutes(tables._configWeaponProductCost.Get(weaponId))
                       : minutes(tables._configArmyProductCost.Get(weaponId));
}

}  // namespace

// The pages bind no parts of their own. They rely on the base class for the scroll area, the table
// and the templates that AddBlock copies, so Extends must name it for each of them.
COMPONENT(PanelActorDetail_BaseArmyInfo) { type.Extends<PanelActorDetail_Info>(); }
COMPONENT(PanelActorDetail_CommonBuildingInfo) { type.Extends<PanelActorDetail_Info>(); }
COMPONENT(PanelActorDetail_CenterBuildingBaseInfo) { type.Extends<PanelActorDetail_Info>(); }
COMPONENT(PanelActorDetail_GoldMineInfo) { type.Extends<PanelActorDetail_Info>(); }

// Fills the page from a troop's record in four blocks, which make two full pairs. The weaponId
// passed in is used only for the size limit in the last block; the defence type goes by
// data.weaponId.
void PanelActorDetail_BaseArmyInfo::SetData(const ObjectDetail& data, int32_t weaponId) {
  if (!BeginFilling()) return;
  const auto t = FirstOf(data.armedForces);
  const Figures base = {Figure("ACTOR_DETAIL_UNITS").Set(t.sumHp),
                        Amount("ACTOR_DETAIL_MOVE_SPEED", t.normalMoveSpeed, t.extMoveSpeed),
                        Amount("ACTOR_DETAIL_RANGE", t.normalRange, t.extRange),
                        Amount("ACTOR_DETAIL_VIEW", t.normalViewRadius, t.extViewRadius)};
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_BASE", base + Defence(data.weaponId, data.defenceInfo));
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_ATTACK", AttackOnAll(data.attackInfo));
  // The first three rows give what is carried as current, greatest and extra. The other three give
  // the use of the same supplies, with the time for each taken from the reply and not worked out
  // here.
  GenerateOneTypeInfo(
      "ACTOR_DETAIL_INFO_SUPPLY",
      {Figure("ACTOR_DETAIL_CARRY_FOOD").SetSpecialAttr(t.curCarryFood, t.maxCarryFood, t.extCarryFood),
       Figure("ACTOR_DETAIL_CARRY_OIL").SetSpecialAttr(t.curCarryFuel, t.maxCarryFuel, t.extCarryFuel),
       Figure("ACTOR_DETAIL_CARRY_BULLET").SetSpecialAttr(t.curCarryBullet, t.maxCarryBullet, t.extCarryBullet),
       Figure("ACTOR_DETAIL_COST_FOOD").SetCostAttr(t.normalCostFood, t.extCostFood, t.foodTime),
       Figure("ACTOR_DETAIL_COST_OIL").SetCostAttr(t.normalCostOil, t.extCostOil, t.fuelTime),
       Figure("ACTOR_DETAIL_COST_BULLET").SetCostAttr(t.normalCostBullet, t.extCostBullet, t.bulletTime)});
  GenerateOneTypeInfo(
      "ACTOR_DETAIL_INFO_OTHERS",
      {Amount("ACTOR_DETAIL_INFO_WEIGHT", t.loads), Amount("ACTOR_DETAIL_INFO_LOAD_WEIGHT", t.maxLoad, t.extMaxLoad),
       Amount("ACTOR_DETAIL_INFO_WOUND_NUM", t.woundedNum), Amount("ACTOR_DETAIL_INFO_KILL_NUM", t.killNum),
       Amount("ACTOR_DETAIL_INFO_LIMITE_NUM", PanelTroopMain::GetMaxBuildTroopValue(weaponId))});
}

// Shows the same four topics as SetData, but for one weapon by its table row. Both methods share
// BeginFilling, so whichever is called first decides what the page holds.
void PanelActorDetail_BaseArmyInfo::SetData_Single(const WeaponInfoBean& w, bool weaponProduct) {
  if (!BeginFilling()) return;
  // With no troop to ask, the load counts as full: a most of 50 is passed as 50 out of 50, with no
  // extra.
  const auto load = [](std::string_view key, int32_t most) { return Figure(key).SetSpecialAttr(most, most, 0); };
  // Works out how long a full load lasts: 120 at 30 per hour gives 4. A use of 0 gives 0 and
  // avoids the division. The rate shown is cut to a whole number but the division uses the exact
  // one, so 10 at 2.5 per hour shows 2 and still lasts 4.
  const auto use = [](std::string_view key, float perHour, int32_t most) {
    return Figure(key).SetCostAttr(static_cast<int32_t>(perHour), 0,
                                   perHour > 0 ? static_cast<float>(most) / perHour : 0);
  };
  const Figures base = {Figure("ACTOR_DETAIL_UNITS").Set(Format("{0}", w.hpFactor)),
                        Amount("ACTOR_DETAIL_MOVE_SPEED", w.moveSpeed), Amount("ACTOR_DETAIL_RANGE", w.attackRange),
                        Amount("ACTOR_DETAIL_VIEW", w.viewRadius)};
  // The braces hand the defence value to PDefenceInfo by position and not by name, so the order of
  // its members matters here.
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_BASE", base + Defence(w.id, {w.defenceVal}));
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_ATTACK", AttackOnAll(AttackOfOneUnit(w)));
  GenerateOneTypeInfo(
      "ACTOR_DETAIL_INFO_SUPPLY",
      {load("ACTOR_DETAIL_CARRY_FOOD", w.maxFood), load("ACTOR_DETAIL_CARRY_OIL", w.maxFuel),
       load("ACTOR_DETAIL_CARRY_BULLET", w.maxBullet), use("ACTOR_DETAIL_COST_FOOD", w.foodFactor, w.maxFood),
       use("ACTOR_DETAIL_COST_OIL", w.fuelFactor, w.maxFuel),
       use("ACTOR_DETAIL_COST_BULLET", w.bulletFactor, w.maxBullet)});
  // The making time is in minutes and is multiplied by 60 for SetTime, so 5 becomes 300. Repair
  // time and wounded are constants here and are not read from a table.
  GenerateOneTypeInfo(
      "ACTOR_DETAIL_INFO_OTHERS",
      {Amount("ACTOR_DETAIL_INFO_WEIGHT", w.bodyType), Amount("ACTOR_DETAIL_INFO_LOAD_WEIGHT", w.loadFactor),
       Figure("ACTOR_DETAIL_BUILD_TIME").SetTime(MinutesToMake(w.id, weaponProduct) * 60),
       Figure("ACTOR_DETAIL_REPAIR_TIME").SetTime(0), Amount("ACTOR_DETAIL_INFO_WOUND_NUM", 0)});
}

// Makes four blocks in every case, so base and attack share the first pair, and function and
// defence the second.
void PanelActorDetail_CommonBuildingInfo::SetData(const ObjectDetail& data) {
  if (!BeginFilling()) return;
  const auto building = FirstOf(data.commonBuildingInfo);
  // A list of one row, since the operator joins lists only; this way the range can stand between
  // Standing and WorkTimes.
  const Figures range = {Figure("ACTOR_DETAIL_RANGE").Set(building.range).SetExtInfo(building.rangeExt)};
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_BASE", Standing(data) + range + WorkTimes(data));
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_ATTACK", AttackOnTroops(data.attackInfo));
  // Stays empty for a building without a production record. Its block is added all the same and
  // then holds only the description, which keeps the defence block in its place.
  Figures output;
  if (!data.resBuildingInfo.IsEmpty()) {
    const auto& works = data.resBuildingInfo[0];
    output = {Figure("ACTOR_DETAIL_PRODUCT").SetPerHour(works.product).SetExtInfo(works.productExt),
              Figure("ACTOR_DETAIL_STORE").SetOutOf(works.curStore, works.maxStore).SetExtInfo(works.extStore)};
  }
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_FUNC2", output, PurposeOf(data.weaponId));
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_DEFENSE", Defence(data.weaponId, data.defenceInfo));
}

// Unlike the page of a common building, this one has no range row and no attack block, so the
// function block stands beside the base block.
void PanelActorDetail_CenterBuildingBaseInfo::SetData(const ObjectDetail& data) {
  if (!BeginFilling()) return;
  const auto c = FirstOf(data.centerBuildingInfo);
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_BASE", Standing(data) + WorkTimes(data));
  // These rows come from the centre record alone. The two products are given per hour with their
  // extras, the two totals as plain amounts.
  GenerateOneTypeInfo(
      "ACTOR_DETAIL_INFO_FUNC2",
      {Figure("ACTOR_DETAIL_PRODUCT_POPULATION").SetPerHour(c.populationProduct).SetExtInfo(c.populationProductExt),
       Figure("ACTOR_DETAIL_PRODUCT_MONEY").SetPerHour(c.moneyProduct).SetExtInfo(c.moneyProductExt),
       Figure("ACTOR_DETAIL_TOTAL_POPULATION").Set(c.curTotalPopulation),
       Figure("ACTOR_DETAIL_TOTAL_MONEY").Set(c.curTotalMoney)});
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_DEFENSE", Defence(data.weaponId, data.defenceInfo));
  if (c.buildingMaintainCostExt == 0 || c.storageMaintainCostExt == 0) return;
  GenerateOneTypeInfo(
      "ACTOR_DETAIL_INFO_COST",
      {BuildingUpkeep(c),
       Figure("ACTOR_DETAIL_COST_FOR_STORAGE").SetPerHour(c.storageMaintainCost).SetExtInfo(c.storageMaintainCostExt)});
}

void PanelActorDetail_GoldMineInfo::SetData(const ObjectDetail& data) {
  if (!BeginFilling()) return;
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_BASE", Standing(data));
  // The empty list means that this block has no rows, only the weapon's description.
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_FUNC2", {}, PurposeOf(data.weaponId));
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_DEFENSE", Defence(data.weaponId, data.defenceInfo));
  // Completes the second pair. Without a centre record the upkeep is read from an empty one, so
  // the row is still there.
  GenerateOneTypeInfo("ACTOR_DETAIL_INFO_COST", {BuildingUpkeep(FirstOf(data.centerBuildingInfo))});
}

}  // namespace kx
