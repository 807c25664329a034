#include "server/missions/next_land.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/troops/marching.hpp"

namespace server {
namespace {

using Army = std::vector<Unit*>;
constexpr int32_t ON_FOOT = 1;

Army FreeTroopsOf(const Commander& commander) {
  Army army = commander.battle.UnitsOf(commander.id);
  std::erase_if(army, [](const Unit* unit) {
    return !unit->IsLandTroop() || unit->IsBeaten() || unit->IsInside() || !IsIdle(*unit);
  });
  return army;
}

bool CanWalk(const Unit& from, const Unit& to) {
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

/// What it takes to pass a commander's land, whose army comes out against whoever gets near it.
struct Obstacle {
  Vector2D place;
  float power = 0;
};

std::vector<Obstacle> FindObstacles(const Commander& commander) {
  std::vector<Obstacle> obstacles;
  commander.battle.ForEachUnit([&](const Unit& centre) {
    const bool isHeld = centre.IsCentre() && centre.Owner() && !centre.Owner()->hasGivenUp;
    if (isHeld && AreEnemies(commander.battle, commander.id, centre.OwnerId()))
      obstacles.push_back({centre.Place(), PowerToTake(commander, centre)});
  });
  return obstacles;
}

/// Whether they pass none on their way that is too strong for them. What they stand beside already doesn't count.
bool IsWayOpen(const Army& party, const Unit& centre, const std::vector<Obstacle>& obstacles) {
  constexpr float BERTH = 400;
  Ground& ground = centre.battle.ground;
  const Vector2D start = party.front()->Place(), end = ground.NearestOpen(centre.Place(), ON_FOOT);
  const float power = StormingPowerOf(party);
  std::vector<kx::path::Peril> perils;
  for (const Obstacle& obstacle : obstacles) {
    const Vector2D& place = obstacle.place;
    const bool isPassed = !IsWithin(place, start, BERTH) && !IsWithin(place, centre.Place(), 0);
    if (isPassed && obstacle.power >= power) perils.push_back({{place.x, place.y}, BERTH});
  }
  return perils.empty() || CountPerils(perils, start, FindWay(*party.front(), start, end)) == 0;
}

}  // namespace

const Unit* FindNextLand(const Commander& commander, const std::function<bool(const Unit& centre)>& isWanted) {
  struct Prospect {
    std::pair<float, float> rank;
    const Unit* centre;
    Army party;
  };
  const Army free = FreeTroopsOf(commander);
  std::vector<Prospect> takeable, unheld;
  commander.battle.ForEachUnit([&](const Unit& centre) {
    if (!centre.IsCentre() || !isWanted(centre) || !MayBeTaken(commander, centre)) return;
    const Army party = PartyFor(centre, free);
    const Unit& start = party.empty() ? *commander.Capital() : *party.front();
    if (!CanWalk(start, centre)) return;
    const float distance = Distance(start.Place(), centre.Place()), needed = PowerNeededFor(commander, centre);
    const bool canTake = needed < StormingPowerOf(party) && LeadershipCost(centre) <= LeadershipLeft(commander);
    if (canTake) takeable.push_back({{distance, needed}, &centre, party});
    if (!centre.Owner()) unheld.push_back({{needed, distance}, &centre, party});
  });
  const std::vector<Obstacle> obstacles = FindObstacles(commander);
  for (std::vector<Prospect>* land : {&takeable, &unheld}) {
    std::ranges::sort(*land, {}, &Prospect::rank);
    const auto isReached = [&](const Prospect& each) {
      return each.party.empty() || IsWayOpen(each.party, *each.centre, obstacles);
    };
    if (const auto found = std::ranges::find_if(*land, isReached); found != land->end()) return found->centre;
  }
  return nullptr;
}

}  // namespace server
