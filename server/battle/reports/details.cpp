// What the selection bar and the detail window show of one unit.

#include <fmt/format.h>

#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "config/tech.hpp"
#include "protocol/ls/view.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/commanders/card_levels.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/map/view.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a building that was captured.
struct FormerOwner {
  // RememberOwner writes it at each change of owner, and DescribeBuilding sends it as the previous
  // attribution. It is the name as text, so it stays what it was at that moment.
  kxio::Text name;
};

namespace {

using namespace kx::ls::protocol::view;

/// What a factor adds to a value.
int32_t Bonus(float value, float factor) { return static_cast<int32_t>(std::lround(value * (factor - 1))); }

// A unit that doesn't exist and one that the commander doesn't know of are refused with the same
// code, so the answer doesn't give away that something hidden is there. Both kinds of description
// begin here.
Unit& KnownUnit(const Commander& commander, const MapObjId& id) {
  Unit* unit = commander.battle.Find(id);
  if (!unit || !IsKnownTo(commander, *unit)) throw Refusal(NoSuchThing);
  return *unit;
}

/// 0 for a weapon that has no technology.
int32_t QualityOfCard(const Unit& troop) {
  const auto& tables = troop.battle.world.tables;
  // The way leads from the weapon's kind to its technology, and from that one's item to the card
  // in the goods table. If either row is missing, the quality is 0.
  const auto* tech = tables.GetConfig<kx::path::TLobbyTechInfo>().Get(troop.kind.id);
  const auto* card = tech ? tables.GetConfig<kx::path::TGoods>().Get(tech->itemId) : nullptr;
  return card ? card->quality : 0;
}

ShortcutInfoRes::Data DescribeBriefly(Commander& commander, const ShortcutInfoReq::Data& ask) {
  // A SHARE entry carries an amount and the most it can be, a NUMBER entry just the amount.
  constexpr int32_t NUMBER = 1, SHARE = 2, FULL_MORALE = 100;
  const Unit& unit = KnownUnit(commander, ask.targetId);
  ShortcutInfoRes::Data reply{
      .targetId = unit.Id(), .name = unit.seen.name, .roleName = unit.seen.pName, .gangName = unit.seen.gangName};
  // Buildings answer with their id and names alone; card, orders, morale and supplies below
  // concern troops.
  if (unit.IsBuilding()) return reply;
  if (const auto* card = CardLevelOf(unit)) reply.techLevel = card->level;
  reply.techQuality = QualityOfCard(unit);
  // Orders are shown to the owner alone, or a look at a foreign troop would tell where it is
  // heading. The test for emptiness has to come before First().
  if (unit.OwnerId() == commander.id && !unit.orders.IsEmpty()) {
    reply.flagPoint = unit.orders.First().despos;
    // The flag is sent for whatever order comes first, the target just for an attack.
    if (unit.Does(ExecuteListBean::Attack)) reply.assignedTargetId = unit.orders.First().targetId;
  }
  reply.attrs.Add({PostBoy::Morale, SHARE, std::to_string(unit.seen.objAttr.morale), std::to_string(FULL_MORALE)});
  for (const auto& [key, goods] :
       {std::pair{PostBoy::Food, Good::FOOD}, {PostBoy::Fuel, Good::FUEL}, {PostBoy::Bullet, Good::AMMUNITION}}) {
    const Ration ration = RationOf(unit, goods);
    // The fourth text is how many hours the supply lasts, with two decimals, such as "2.50". It
    // stays empty for a troop that uses none of it.
    reply.attrs.Add({key, SHARE, std::to_string(ration.amount), std::to_string(ration.capacity),
                     ration.use > 0 ? fmt::format("{:.2f}", ration.Hours()) : ""});
  }
  reply.attrs.Add({PostBoy::Kills, NUMBER, std::to_string(unit.kills)});
  return reply;
}

// Fills one triple of fields for each type of defence: the attack now, the most it can be, and
// what factors add to it.
PAttackInfo DescribeAttack(const Unit& unit) {
  // These go to BaseAttack and OfficersEdge as numbers of defence types, so their order matters.
  enum { INFANTRY = 1, VEHICLE, ARMOUR, BUILDING, AIR, SHIP };
  const auto fill = [&](int32_t defenceType, int32_t& now, int32_t& most, int32_t& bonus) {
    // Both fields get the attack of the present count, so the two never differ in the window.
    now = most = Whole(unit.BaseAttack(defenceType) * unit.Count());
    // The unit's factor and the officers' edge multiply before the bonus is taken. With an attack
    // of 200, a factor of 1.1 and an edge of 1.2, it is 200 * 0.32 = 64.
    bonus = Bonus(now, unit.figures.attack * OfficersEdge(unit, defenceType));
  };
  PAttackInfo info;
  fill(INFANTRY, info.curInfantryAttack, info.maxInfantryAttack, info.extInfantryAttack);
  fill(VEHICLE, info.curVehicleAttack, info.maxVehicleAttack, info.extVehicleAttack);
  fill(ARMOUR, info.curArmorAttack, info.maxArmorAttack, info.extArmorAttack);
  fill(BUILDING, info.curBuildingAttack, info.maxBuildingAttack, info.extBuildingAttack);
  fill(AIR, info.curAirAttack, info.maxAirAttack, info.extAirAttack);
  fill(SHIP, info.curShipAttack, info.maxShipAttack, info.extShipAttack);
  return info;
}

PArmedForcesInfo DescribeTroop(const Commander& commander, const Unit& troop) {
  const WeaponInfoBean& kind = troop.kind;
  PArmedForcesInfo info{.officerPrototypeId = troop.seen.objAttr.officerPrototypeId, .curUnits = troop.Count()};
  // The officer is looked up by the role of the troop's owner, so without an owner the officer's
  // id and rank keep their defaults.
  if (info.officerPrototypeId > 0 && troop.Owner()) {
    const auto officer = DescribeOfficer(troop.battle.world, troop.Owner()->role, info.officerPrototypeId);
    info.officerId = officer.officerId;
    info.officerRankId = officer.rank;
  }
  // The size limit depends on the commander; a troop that nobody owns counts as full at its
  // present size.
  info.maxUnits = troop.Owner() ? SizeLimit(*troop.Owner(), kind) : troop.Count();
  info.normalMoveSpeed = kind.moveSpeed;
  // This doesn't go through Bonus, which would round a small gain in speed to a whole number.
  info.extMoveSpeed = kind.moveSpeed * (troop.figures.speed - 1);
  info.normalRange = Whole(kind.attackRange);
  // A range of 150 with a factor of 1.1 shows 15 here, next to the 150 above.
  info.extRange = Bonus(kind.attackRange, troop.figures.range);
  info.normalViewRadius = Whole(kind.viewRadius);
  info.extViewRadius = Bonus(kind.viewRadius, troop.figures.view);

  const Ration food = RationOf(troop, Good::FOOD), fuel = RationOf(troop, Good::FUEL),
               ammunition = RationOf(troop, Good::AMMUNITION);
  info.curCarryFood = food.amount;
  info.maxCarryFood = food.capacity;
  info.curCarryFuel = fuel.amount;
  info.maxCarryFuel = fuel.capacity;
  info.curCarryBullet = ammunition.amount;
  info.maxCarryBullet = ammunition.capacity;
  info.normalCostFood = food.use;
  info.normalCostOil = fuel.use;
  info.normalCostBullet = ammunition.use;
  info.foodTime = food.Hours();
  info.fuelTime = fuel.Hours();
  info.bulletTime = ammunition.Hours();

  info.loads = WeightOf(troop);
  info.maxLoad = CapacityOf(troop);
  // Counts by kind of weapon: two units of one kind with 10 and 5 aboard appear as 15. What the
  // asking commander doesn't know of is left out.
  for (const MapObjId& id : troop.cargo) {
    const Unit& aboard = *troop.battle.Find(id);
    if (IsKnownTo(commander, aboard)) info.carrierInfo.GetOrAdd(aboard.kind.id) += aboard.Count();
  }
  // Follows the filtered list, so it is false for an empty carrier and also when he knows of
  // nothing aboard.
  info.hasCarrierInfo = !info.carrierInfo.IsEmpty();
  info.sumHp = troop.Strength();
  info.woundedNum = troop.seen.objAttr.woundedNum;
  info.killNum = troop.kills;
  return info;
}

PCommonBuildingInfo DescribeBuilding(const Unit& building) {
  const WeaponInfoBean& kind = building.kind;
  const auto& costs = building.battle.world.tables.GetConfig<kx::path::TBuildingCost>();
  // The member pointer picks which time to read. A level without a row in the cost table gives 0,
  // as when there is no further level to upgrade to.
  const auto secondsOf = [&](int32_t level, int32_t kx::path::BuildingCost::*time) {
    const auto* cost = costs.Get(building.battle.prototype, kind.id, level);
    return cost ? cost->*time : 0;
  };
  // For a building at level 2, the build time comes from row 1, the upgrade time from row 3 and
  // the repair time from row 2.
  return {.attributionName = building.seen.pName,
          .attributionNamePrev = building.State<FormerOwner>().name,
          .curDurability = building.Strength(),
          .maxDurability = building.seen.objAttr.maxHp,
          .range = Whole(kind.attackRange),
          .rangeExt = Bonus(kind.attackRange, building.figures.range),
          .viewRadius = Whole(kind.viewRadius),
          .viewRadiusExt = Bonus(kind.viewRadius, building.figures.view),
          .buildTime = secondsOf(1, &kx::path::BuildingCost::costTime),
          .upgradeTime = secondsOf(building.seen.level + 1, &kx::path::BuildingCost::costTime),
          .repairTime = secondsOf(building.seen.level, &kx::path::BuildingCost::rebuildTime)};
}

/// What lies in a city, only friends learn.
PCenterBuildingInfo DescribeCentre(const Commander& commander, const Unit& centre) {
  const kx::path::CityProductRate& rates = RatesOf(centre);
  // This much is told to whoever knows the centre. The owner is tested first, since a centre may
  // have none.
  PCenterBuildingInfo info{.isCapital = centre.Owner() && centre.Owner()->Capital() == &centre,
                           .leadershipCost = rates.costLeaderShip,
                           .populationProduct = Whole(rates.peopleRate),
                           .populationProductExt = Bonus(rates.peopleRate, centre.figures.yield),
                           .moneyProduct = Whole(rates.moneyRate),
                           .moneyProductExt = Bonus(rates.moneyRate, centre.figures.yield),
                           .remainProtectTime = BuffSecondsLeft(centre, PROTECTION)};
  // Others get the reply as it is, with population, money and storage at their defaults.
  if (!AreFriends(commander.battle, commander.id, centre.OwnerId())) return info;
  info.curTotalPopulation = AmountHeld(centre, Good::PEOPLE);
  info.curTotalMoney = AmountHeld(centre, Good::MONEY);
  info.hasStorageInfo = centre.IsCity();
  // The ceiling is that of the centre, the same for all goods in the list.
  for (const auto& [goods, amount] : centre.State<Stock>().goods)
    info.storage.Add({goods, Whole(amount), StorageOf(centre)});
  return info;
}

LCMapObjInfoRes::Data DescribeFully(Commander& commander, const CLMapObjInfoReq::Data& ask) {
  constexpr uint8_t TROOP = 1, BUILDING = 2, CENTRE = 3;
  Unit& unit = KnownUnit(commander, ask.id);
  // A centre is tested for first, because one that is also a building would otherwise be shown as
  // a plain building. The defence bonus is reckoned on 100 plus the defence: 20 with a factor of
  // 1.1 gives 120 * 0.1 = 12.
  LCMapObjInfoRes::Data reply{
      .type = unit.IsCentre()     ? CENTRE
              : unit.IsBuilding() ? BUILDING
                                  : TROOP,
      .name = unit.seen.name,
      .weaponId = unit.kind.id,
      .level = unit.seen.level,
      .maxLevel = unit.kind.maxLevel,
      .buffList = unit.Describe().objAttr.nbuffs,
      .attackInfo = DescribeAttack(unit),
      .defenceInfo = {unit.kind.defenceVal, Bonus(100 + unit.kind.defenceVal, unit.figures.defence)}};
  // The parts are lists that hold one entry or none, and the client gets those that fit the unit.
  if (!unit.IsBuilding()) reply.armedForces.Add(DescribeTroop(commander, unit));
  if (unit.IsBuilding()) reply.commonBuildingInfo.Add(DescribeBuilding(unit));
  if (unit.IsCentre()) reply.centerBuildingInfo.Add(DescribeCentre(commander, unit));
  if (ProductOf(unit)) {
    // The bonus is taken from the unrounded output: 40.4 with a yield of 1.25 adds 10.
    reply.resBuildingInfo.Add(
        {Whole(OutputOf(unit)), Bonus(OutputOf(unit), unit.figures.yield), StoredIn(unit), StoreOf(unit)});
  }
  return reply;
}

// Runs after a change of owner, when the unit itself no longer tells whose it was; hence the name
// comes from the former id. A second capture overwrites the first.
void RememberOwner(Unit& unit, const MapObjId& former) {
  unit.State<FormerOwner>().name = NameOfParty(unit.battle, former.owner);
}

const Feature details = {
    Saved<FormerOwner>("formerOwner"),
    When(OwnerChanged, RememberOwner),
    On<ShortcutInfoReq, ShortcutInfoRes>(DescribeBriefly),
    On<CLMapObjInfoReq, LCMapObjInfoRes>(DescribeFully),
};

}  // namespace
}  // namespace server
