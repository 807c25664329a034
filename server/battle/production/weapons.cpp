/*
 * Builds the catalogue of an arsenal, unlocks and orders weapons from it, and puts finished ones
 * into the stock. ListWeapons is at the centre: UnlockWeapon and OrderWeapons look their weapon up
 * there through FindOffer, so what is not in the catalogue can't be bought, and price, time and
 * conditions are those that TellArsenal shows. A weapon with a lock has to be unlocked before an
 * order for it is accepted. Orders wait in the Armament queue until EntryDone calls
 * DeliverWeapons. An arsenal without an owner belongs to an alliance, and its city then holds the
 * unlocked weapons.
 */
#include "server/battle/production/weapons.hpp"

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "config/tech.hpp"
#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/technology.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/policies/effects.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/research/research.hpp"
#include "server/handlers.hpp"
#include "server/lobby/cards/cards.hpp"
#include "server/lobby/deeds.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a commander, or of an alliance's city, whose stock has paid for them.
struct UnlockedWeapons {
  kxio::Set<int32_t> weapons;
};

namespace {

using namespace kx::ls::protocol::army;
using kx::path::TWeaponBuildingProduct;
using kx::path::TWeaponProductCost;

// Refuses a building without a row in the table, so whoever describes weapons or counts places
// needs a real arsenal.
const kx::path::WeaponBuildingProduct& ArsenalOutput(const Unit& arsenal) {
  const auto* output = FindOutput<TWeaponBuildingProduct>(arsenal);
  if (!output) throw Refusal(NotPossible);
  return *output;
}

int32_t ArsenalPlaces(const Unit& arsenal) { return ArsenalOutput(arsenal).buildQueue + ExtraPlaces(arsenal); }

// What a commander unlocks holds in all arsenals that he owns. In an alliance's arsenal it is kept
// by the city, so what one member has unlocked is open to the others there.
kxio::Set<int32_t>& UnlockedAt(const Unit& arsenal) {
  if (Commander* owner = arsenal.Owner()) return owner->State<UnlockedWeapons>().weapons;
  return CityOf(arsenal)->State<UnlockedWeapons>().weapons;
}

/// Null when there is nothing to unlock, or no longer.
const kx::path::WeaponLockCost* FindLock(const Unit& arsenal, int32_t weapon) {
  const auto* lock = arsenal.battle.world.tables.GetConfig<kx::path::TWeaponLockCost>().Get(weapon);
  return lock && !lock->defaultUnLock && !UnlockedAt(arsenal).Contains(weapon) ? lock : nullptr;
}

CreateUnitInfo DescribeWeapon(const Commander& commander, const Unit& arsenal, const WeaponInfoBean& kind,
                              const kx::path::WeaponProductCost& cost, int32_t level) {
  // A higher pace shortens the time: a factor of 0.9 at a pace of 1.5 gives 0.6.
  const float timeFactor = ArsenalTimeFactor(commander) / PaceOfArsenals(commander);
  CreateUnitInfo info{.type = kind.id,
                      .goodsId = cost.goodsId,
                      .money = Whole(cost.costMoney),
                      .people = Whole(cost.costPeople),
                      .time = SecondsForOne(kind, cost.costTime, ArsenalOutput(arsenal).costTime * timeFactor),
                      .currnum = AmountHeld(arsenal, cost.goodsId)};
  // The table has four places for materials. Those with an amount of 0 are unused and stay out of
  // the price.
  for (const auto& [goods, amount] : {std::pair{cost.resId1, cost.num1},
                                      {cost.resId2, cost.num2},
                                      {cost.resId3, cost.num3},
                                      {cost.resId4, cost.num4}}) {
    if (amount > 0) info.ress.Set(goods, amount);
  }
  // The level is the one at which the weapon was found in ListWeapons, which can lie above the
  // arsenal's own. The condition then stands as unmet and the weapon is shown as locked.
  info.conditions = {{{UnLockType::build}, arsenal.kind.id, level, arsenal.seen.level >= level},
                     {{UnLockType::science}, cost.tech, 1, HasBlueprint(commander, kind.id)}};
  // Added only while the lock is there, and then always as unmet. Once UnlockWeapon has paid, the
  // condition is gone from the next catalogue.
  if (FindLock(arsenal, kind.id)) info.conditions.Add({{UnLockType::armamentLock}, kind.id, 0, false});
  info.state.value = AreMet(info.conditions) ? ToBuildState::can : ToBuildState::locked;
  return info;
}

// Searches by goods, while the tables are read by kind. Callers use one number for both, so a
// weapon's goods and its kind must share their id.
CreateUnitInfo FindOffer(const Commander& commander, const Unit& arsenal, int32_t weapon) {
  for (const CreateUnitInfo& offer : ListWeapons(commander, arsenal)) {
    if (offer.goodsId == weapon) return offer;
  }
  throw Refusal(NoSuchThing);
}

void DeliverWeapons(Unit& arsenal, const Process& entry) {
  Receive(arsenal, {{entry.subject, entry.count}});
  // Weapons from a commander's own arsenal count among his deeds. Those from an alliance's arsenal
  // have no single maker and go into the alliance's log instead.
  if (Commander* owner = arsenal.Owner())
    return Count(arsenal.battle.world, owner->role, Deed::MakeArmament,
                 {entry.count, entry.subject, arsenal.battle.id});
  if (const WeaponInfoBean* kind = arsenal.battle.FindKind(entry.subject))
    WriteGangLog(CentreOf(arsenal), LogKind::GangArmed,
                 {{"weapon", kind->name}, {"city", CentreOf(arsenal).seen.name}, {"count", entry.count}});
}

UnlockWeaponRes::Data AnswerUnlock(Commander& commander, const UnlockWeaponReq::Data& ask) {
  return {ResultOf([&] { UnlockWeapon(commander, ask.factoryId, ask.weaponId); }), ask.factoryId, ask.weaponId};
}

const Feature weapons = {
    Saved<UnlockedWeapons>("unlockedWeapons"),
    On<ManufactureInfoReq>(
        [](Commander& commander, const ManufactureInfoReq::Data& ask) { TellArsenal(commander, ask.factoryId); }),
    On<UnlockWeaponReq, UnlockWeaponRes>(AnswerUnlock),
    When(EntryDone, QuickFunction::Armament, DeliverWeapons),
};

}  // namespace

std::vector<CreateUnitInfo> ListWeapons(const Commander& commander, const Unit& arsenal) {
  const Battle& battle = arsenal.battle;
  std::vector<CreateUnitInfo> offers;
  const auto offer = [&](int32_t weapon, int32_t level) {
    const WeaponInfoBean* kind = battle.FindKind(weapon);
    const auto* cost = battle.world.tables.GetConfig<TWeaponProductCost>().Get(weapon);
    // The first offer of a weapon stays. As levels are read upwards and the alliance's weapons
    // come last, that is the lowest level of the building that names it.
    if (!kind || !cost || std::ranges::count(offers, weapon, &CreateUnitInfo::type) > 0) return;
    offers.push_back(DescribeWeapon(commander, arsenal, *kind, *cost, level));
  };
  // Goes on past the arsenal's own level, so that later weapons are shown too. It ends at the
  // first level without a row, so levels in the table must have no gap.
  for (int32_t level = 1; const BuildingCost* stage = FindCost(battle, arsenal.kind.id, level); ++level) {
    for (const int32_t weapon : base::ParseNumbers(stage->unLock.Stored(), ",")) offer(weapon, level);
  }
  // Must stand before the alliance's weapons, since DescribeWeapon calls ArsenalOutput, which
  // refuses a building that has no row.
  if (offers.empty()) return offers;  // it is no arsenal
  for (const AllianceWeapon& shared : AllianceWeaponsOf(commander)) offer(shared.weapon, shared.arsenalLevel);
  return offers;
}

void UnlockWeapon(Commander& commander, const MapObjId& arsenalId, int32_t weapon) {
  Unit& arsenal = OwnWorks(commander, arsenalId);
  // A weapon outside the catalogue is refused by FindOffer first. No lock after that means that it
  // is unlocked or never needed it. The arsenal's level and the blueprint are not asked for until
  // the order.
  const auto* lock = FindLock(arsenal, FindOffer(commander, arsenal, weapon).goodsId);
  if (!lock) throw Refusal(UnlockedAlready);
  Amounts price = {{Good::MONEY, lock->costMoney}};
  for (const auto& [goods, amount] :
       {std::pair{lock->resId1, lock->num1}, {lock->resId2, lock->num2}, {lock->resId3, lock->num3}}) {
    if (goods > 0) price.Set(goods, amount);
  }
  // Paid before the weapon is added, so a refused payment leaves it locked.
  Pay(arsenal, price);
  UnlockedAt(arsenal).Add(weapon);
  NoteGangExpense(commander, arsenal, GangExpense::Weapons, price);
}

void OrderWeapons(Commander& commander, const MapObjId& arsenalId, int32_t weapon, int32_t count) {
  Unit& arsenal = OwnWorks(commander, arsenalId);
  const CreateUnitInfo offer = FindOffer(commander, arsenal, weapon);
  if (!AreMet(offer.conditions)) throw Refusal(WeaponLocked);
  // The row exists, because ListWeapons leaves out weapons without one and FindOffer would have
  // refused.
  const int32_t rate = commander.battle.world.tables.GetConfig<TWeaponProductCost>().Get(weapon)->productRate;
  // The limit is divided by the rate: 100 at a rate of 5 allows at most 20. A rate of 0 counts as
  // 1, which avoids a division by zero.
  if (count < 1 || count > ArsenalOutput(arsenal).limit / std::max(1, rate)) throw Refusal(BadOrderSize);

  Amounts price = offer.ress.Copy();
  price.Set(Good::MONEY, offer.money);
  price.Set(Good::PEOPLE, offer.people);
  // Rounded once for the whole order, so that errors don't add up: 3 weapons of 2.3 s take 6.9 s,
  // which becomes 7 s or 7000 ms.
  const auto seconds = static_cast<int64_t>(offer.time * static_cast<float>(count) + 0.5f);
  PlaceOrder(arsenal, {QuickFunction::Armament, seconds * 1000, PriceOfMany(price, count), weapon, count},
             ArsenalPlaces(arsenal));
  // Noted after PlaceOrder, so a refused order leaves no expense behind.
  NoteGangExpense(commander, arsenal, GangExpense::Weapons, PriceOfMany(price, count));
}

void TellArsenal(const Commander& commander, const MapObjId& arsenalId) {
  using Service = kx::path::CombatServicesType;
  const Unit& arsenal = WorksToSee(commander, arsenalId);
  ManufactureInfoRes::Data info{.factoryId = arsenalId,
                                .queueinfo = DescribeQueue(arsenal, QuickFunction::Armament, ArsenalPlaces(arsenal)),
                                .money = AmountHeld(arsenal, Good::MONEY),
                                .people = AmountHeld(arsenal, Good::PEOPLE),
                                .ress = MaterialsHeld(arsenal)};
  for (const CreateUnitInfo& offer : ListWeapons(commander, arsenal)) {
    // ListWeapons has left out what has no kind, so this finds one. Whatever is neither army nor
    // air goes into the navy's list.
    const int32_t service = commander.battle.FindKind(offer.type)->serviceType;
    (service == Service::eArmy ? info.amyList : service == Service::eAir ? info.airList : info.navyList).Add(offer);
    // Weapons in stock join the materials in `ress`, and those of which there are none are left
    // out.
    if (offer.currnum > 0) info.ress.Set(offer.goodsId, offer.currnum);
  }
  const World& world = commander.battle.world;
  const CardOffers offers = OffersFor(world, commander.role, CardKind::Tech);
  for (const auto& [weapon, period] : offers.free) {
    // A card that is free for a time is told only to those who don't own it at any level.
    if (OwnedLevel(world, commander.role, CardKind::Tech, weapon) == 0)
      info.freeLimitTechs.Set(weapon, {period.endTime});
  }
  commander.Send<ManufactureInfoRes>(info);
}

// One of three is enough: the weapon has no row among the lobby's cards, he has a card that is
// usable, or his alliance shares the weapon.
bool HasBlueprint(const Commander& commander, int32_t weapon) {
  const World& world = commander.battle.world;
  return !world.tables.GetConfig<kx::path::TLobbyTechInfo>().Get(weapon) ||
         UsableLevel(world, commander.role, CardKind::Tech, weapon) > 0 ||
         std::ranges::count(AllianceWeaponsOf(commander), weapon, &AllianceWeapon::weapon) > 0;
}

}  // namespace server
