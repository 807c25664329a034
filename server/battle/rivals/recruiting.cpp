// A rival's troops are made with the means of his capital, one order at a time.

#include <array>

#include "config/kinds.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/production/bases.hpp"
#include "server/battle/production/forming.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/production/weapons.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/troops/carrying.hpp"

namespace server {
namespace {

constexpr int32_t LARGEST_ARMY = 12;  ///< troops

/// A kind of troop, and its weight in the army.
struct ArmyShare {
  int32_t kind, weight;
};
constexpr ArmyShare ARMY_SHARES[] = {{Kind::STUART, 3}, {Kind::RIFLEMEN, 3}, {Kind::FIELD_GUN, 2}};

/// Aircraft or ships: where they are based, and what he would like best.
struct Support {
  int32_t base, kind, secondChoice;
};
constexpr Support SUPPORTS[] = {{Kind::AIR_BASE, Kind::STUKA, Kind::SPITFIRE},
                                {Kind::NAVAL_BASE, Kind::FLETCHER, Kind::CORVETTE}};

/// Takes the next step toward so many men: their weapons, or the forming. False when he lacks the means.
bool Raise(Commander& rival, const Unit& barracks, int32_t kind, int32_t count, const MapObjId& into = {}) {
  const int32_t missing = count - AmountHeld(barracks, kind);
  if (missing <= 0) return Attempt([&] { OrderTroop(rival, barracks.Id(), kind, count, into); });
  const Unit* arsenal = FindWorks(rival, Kind::ARSENAL);
  if (!arsenal) return false;
  return !QueueOf(*arsenal, QuickFunction::Armament).IsEmpty() ||
         Attempt([&] { OrderWeapons(rival, arsenal->Id(), kind, missing); });
}

/// Sends out those who are full, or can't be filled. True while one of them stays.
bool ServeTroopsIn(Commander& rival, const Unit& barracks) {
  for (const MapObjId& id : barracks.cargo.Copy()) {
    if (id.owner != rival.id) continue;
    const Unit& troop = *rival.battle.Find(id);
    const int32_t missing = troop.kind.maxBuildNum - troop.Count();
    if (IsWorkedOn(troop) || (missing > 0 && Raise(rival, barracks, troop.kind.id, missing, id))) return true;
    Attempt([&] { SendOut(rival, barracks.Id(), {id}); });
  }
  return false;
}

/// Those of which he has fewest for their weight come first.
std::vector<ArmyShare> KindsByNeed(const Commander& rival) {
  std::vector<ArmyShare> shares(std::begin(ARMY_SHARES), std::end(ARMY_SHARES));
  std::ranges::stable_sort(shares, {}, [&](const ArmyShare& share) {
    const auto isOfKind = [&](const Unit* unit) { return unit->kind.id == share.kind && !unit->IsBeaten(); };
    return static_cast<float>(std::ranges::count_if(rival.battle.UnitsOf(rival.id), isOfKind)) / share.weight;
  });
  return shares;
}

/// One troop for so many of the army. False when he needs none, or lacks the means.
bool RecruitSupport(Commander& rival, const Support& support) {
  constexpr int32_t TROOPS_SUPPORTED = 3, MOST = 3;
  const Unit* base = FindWorks(rival, support.base);
  if (!base) return false;
  if (ServeTroopsIn(rival, *base) || !QueueOf(*base, QuickFunction::ArmyForm).IsEmpty()) return true;
  int32_t army = 0, supporting = 0;
  for (const Unit* unit : rival.battle.UnitsOf(rival.id)) {
    army += unit->IsLandTroop() && !unit->IsBeaten();
    supporting += unit->kind.id == support.kind || unit->kind.id == support.secondChoice;
  }
  if (supporting >= std::min(MOST, army / TROOPS_SUPPORTED)) return false;
  return std::ranges::any_of(std::array{support.kind, support.secondChoice}, [&](int32_t kindId) {
    const WeaponInfoBean* kind = rival.battle.FindKind(kindId);
    return kind && Raise(rival, *base, kindId, kind->maxBuildNum);
  });
}

}  // namespace

bool CanAffordTroop(const Commander& rival) {
  return CanPay(*rival.Capital(), {{Good::MONEY, 1200}, {Good::PEOPLE, 200}, {Good::STEEL, 500}, {Good::RUBBER, 25}});
}

void Recruit(Commander& rival) {
  const Unit* barracks = FindWorks(rival, Kind::BARRACKS);
  if (!barracks || ServeTroopsIn(rival, *barracks) || !QueueOf(*barracks, QuickFunction::ArmyForm).IsEmpty()) return;
  if (CountTroops(rival) >= std::min(LARGEST_ARMY, TroopLimit(rival))) return;
  const auto raise = [&](int32_t kindId) {
    const WeaponInfoBean* kind = rival.battle.FindKind(kindId);
    return kind && Raise(rival, *barracks, kindId, kind->maxBuildNum);
  };
  if (std::ranges::any_of(SUPPORTS, [&](const Support& support) { return RecruitSupport(rival, support); })) return;
  if (std::ranges::none_of(KindsByNeed(rival), raise, &ArmyShare::kind)) raise(Kind::MILITIA);  // needs no steel
}

}  // namespace server
