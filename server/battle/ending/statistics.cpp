/*
 * Keeps for each commander how many centres of each kind and how much of each stock he holds, now
 * and at most, and how many troops he has formed. `TakeStock` samples the holdings at intervals
 * and when a centre changes its owner, so a peak between two samples goes unnoticed. Troops are
 * added up as deeds are reported. Aces are not kept but counted on request.
 */
#include "server/battle/ending/statistics.hpp"

#include "config/kinds.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/lobby/deeds.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

void Hold(Statistics::Holding& holding, double amount) {
  holding.now = Whole(amount);
  holding.most = std::max(holding.most, holding.now);
}

void TakeStockOfAll(Battle& battle) {
  for (auto& [role, commander] : battle.commanders) TakeStock(commander);
}

void TakeStockOfCaptor(Unit& unit, const MapObjId&) {
  // Counts for whoever owns the centre at this moment; another commander's figures wait for the
  // next round.
  if (Commander* owner = unit.IsCentre() ? unit.Owner() : nullptr) TakeStock(*owner);
}

void CountFormed(World& world, Role& role, Deed deed, const DeedDetails& details) {
  // The battle is looked up for trained armies alone. Without a battle, or a commander of this
  // role in it, nothing is counted.
  Battle* battle = deed == Deed::TrainArmy ? world.FindBattle(details.battle) : nullptr;
  if (Commander* commander = battle ? battle->FindCommander(role.id) : nullptr) {
    commander->State<Statistics>().troopsFormed += static_cast<int32_t>(details.amount);
  }
}

const Feature statistics = {
    Saved<Statistics>("statistics"),
    Every(5, TakeStockOfAll),
    When(OwnerChanged, TakeStockOfCaptor),
    When(DeedDone, CountFormed),
};

}  // namespace

void TakeStock(Commander& commander) {
  Statistics& counted = commander.State<Statistics>();
  const std::vector<Unit*> centres = CentresOf(commander);
  for (const int32_t kind : {Kind::CITY, Kind::VILLAGE, Kind::FORTRESS, Kind::RESOURCE_DISTRICT, Kind::PORT}) {
    const auto isOfKind = [&](const Unit* centre) { return centre->kind.id == kind; };
    // Kinds of which he holds none are recorded too, or `now` would keep its old number after the
    // last one is lost.
    Hold(counted.land.GetOrAdd(kind), static_cast<double>(std::ranges::count_if(centres, isOfKind)));
  }
  Hold(counted.stocks.GetOrAdd(Good::MONEY), commander.money);
  for (const int32_t goods : {Good::PEOPLE, Good::STEEL, Good::RARE_METAL, Good::RUBBER, Good::OIL}) {
    double held = 0;
    // Money belongs to the commander, but these goods lie in his cities. They are summed as
    // fractions and made whole once, in `Hold`.
    for (const Unit* centre : centres) held += centre->IsCity() ? AmountHeld(*centre, goods) : 0;
    Hold(counted.stocks.GetOrAdd(goods), held);
  }
}

int32_t CountAces(const Commander& commander) {
  return static_cast<int32_t>(std::ranges::count_if(commander.battle.UnitsOf(commander.id), [](const Unit* unit) {
    return !unit->IsBuilding() && !unit->IsBeaten() && unit->kills >= unit->Count();
  }));
}

}  // namespace server
