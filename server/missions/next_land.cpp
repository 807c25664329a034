#include "server/missions/next_land.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/rivals/staff.hpp"

namespace server {
namespace {

using Army = std::vector<Unit*>;

Army FreeTroopsOf(const Commander& commander) {
  Army army = commander.battle.UnitsOf(commander.id);
  std::erase_if(army, [](const Unit* unit) {
    return !unit->IsLandTroop() || unit->IsBeaten() || unit->IsInside() || !IsIdle(*unit);
  });
  return army;
}

bool CanWalk(const Unit& from, const Unit& to) {
  constexpr int32_t ON_FOOT = 1;
  return !from.battle.ground.AreApart(from.Place(), to.Place(), ON_FOOT);
}

/// Those of them who would go there: one selects whoever stands together, where most do and near the place. Clients
/// look there, too.
Army PartyFor(const Unit& centre, Army army) {
  constexpr float TOGETHER = 300;
  std::erase_if(army, [&](const Unit* troop) { return !CanWalk(*troop, centre); });
  if (army.empty()) return army;
  const auto isBeside = [](const Unit* one) {
    return [one](const Unit* other) { return IsWithin(one->Place(), other->Place(), TOGETHER); };
  };
  const Unit* middle = std::ranges::max(army, {}, [&](const Unit* troop) {
    return static_cast<float>(std::ranges::count_if(army, isBeside(troop))) / Distance(troop->Place(), centre.Place());
  });
  std::erase_if(army, std::not_fn(isBeside(middle)));
  return army;
}

/// Also the land of those who have given up, whose troops fight no more.
bool MayBeTaken(const Commander& commander, const Unit& centre) {
  const Relation::Kind relation = RelationOf(commander.battle, commander.id, centre.OwnerId());
  return (relation == Relation::Enemy || relation == Relation::Surrendered) && !centre.figures.isInvincible;
}

/// What troops have to count for there. A commander's army comes to the aid of his land.
float PowerNeededFor(const Commander& commander, const Unit& centre) {
  if (centre.Owner() && !centre.Owner()->hasGivenUp) return ODDS * PowerToTake(commander, centre);
  return ODDS * static_cast<float>(PowerOfAll(EnemiesAround(commander, centre)));
}

}  // namespace

const Unit* FindNextLand(const Commander& commander, const std::function<bool(const Unit& centre)>& isWanted) {
  const Army free = FreeTroopsOf(commander);
  using Ranked = std::tuple<float, float, const Unit*>;
  std::vector<Ranked> takeable, unheld;
  commander.battle.ForEachUnit([&](const Unit& centre) {
    if (!centre.IsCentre() || !isWanted(centre) || !MayBeTaken(commander, centre)) return;
    const Army party = PartyFor(centre, free);
    const Unit& start = party.empty() ? *commander.Capital() : *party.front();
    if (!CanWalk(start, centre)) return;
    const float distance = Distance(start.Place(), centre.Place()), needed = PowerNeededFor(commander, centre);
    const bool canTake = needed < StormingPowerOf(party) && LeadershipCost(centre) <= LeadershipLeft(commander);
    if (canTake) takeable.emplace_back(distance, needed, &centre);
    if (!centre.Owner()) unheld.emplace_back(needed, distance, &centre);
  });
  const std::vector<Ranked>& land = takeable.empty() ? unheld : takeable;
  return land.empty() ? nullptr : std::get<const Unit*>(std::ranges::min(land));
}

}  // namespace server
