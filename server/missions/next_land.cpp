#include "server/missions/next_land.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/rivals/staff.hpp"

namespace server {
namespace {

using Army = std::vector<Unit*>;

struct Prospect {
  const Unit* centre;
  Vector2D start;  ///< of the way there
  float distance = 0;
  float needed = 0;               ///< the power that takes it
  Army army;                      ///< that would go there: the nearest, or all where those are too weak
  bool isTooDear = false;         ///< for the leadership that he has left
  bool isWeakForNearest = false;  ///< for the idle troops that stand together nearest to it
  bool isWeak = false;            ///< for all idle troops that can walk there
  bool isWeakByShip = false;      ///< for all who can go aboard, while no idle troops can walk there; and not too dear
};

int32_t OnFoot(const Battle& battle) {
  return battle.world.tables._configArmy.armyTypeMap.At(eArmyType::Infantry).pathType;
}

Army ArmyOf(const Commander& commander) {
  Army army = commander.battle.UnitsOf(commander.id);
  std::erase_if(army, [](const Unit* unit) { return !unit->IsLandTroop() || unit->IsBeaten() || unit->IsInside(); });
  return army;
}

/// Also those who are aboard ships.
Army WholeArmyOf(const Commander& commander) {
  Army army = commander.battle.UnitsOf(commander.id);
  std::erase_if(army, [](const Unit* unit) { return !unit->IsLandTroop(); });
  return army;
}

/// Those who wait aboard ships for a shore, or are about to board one, which may still be on its way to them.
Army PassengersOf(const Commander& commander) {
  const Battle& battle = commander.battle;
  Army army = battle.UnitsOf(commander.id);
  std::erase_if(army, [&](const Unit* unit) {
    const Unit* ship = battle.Find(unit->IsInside()                     ? unit->carrier
                                   : unit->Does(ExecuteListBean::Enter) ? unit->orders.First().targetId
                                                                        : MapObjId());
    return !unit->IsLandTroop() || unit->IsBeaten() || !ship || !ship->IsShip() || (unit->IsInside() && !IsIdle(*ship));
  });
  return army;
}

bool IsInRuins(const Unit& centre) { return std::ranges::all_of(BuildingsAt(centre), &Unit::IsBeaten); }

/// Now, or once its troops have done what they were told before. Ruins can only be captured.
bool IsBeingTaken(const Unit& centre, const Army& army) {
  constexpr float SURROUNDINGS = 150;  // where its guards and other buildings stand
  const bool isInRuins = IsInRuins(centre);
  return std::ranges::any_of(army, [&](const Unit* troop) {
    return std::ranges::any_of(troop->orders, [&](const ExecuteListBean& order) {
      const bool isAttack = order.eventType == ExecuteListBean::Attack && !isInRuins;
      return (isAttack || order.eventType == ExecuteListBean::Capture) &&
             IsWithin(order.despos, centre.Place(), SURROUNDINGS);
    });
  });
}

/// Whether it will be his in a moment. A button that sends others on would take the captor along.
bool IsAlmostTaken(const Unit& centre, const Army& army) {
  constexpr float CLOSE = 200;
  return std::ranges::any_of(army, [&](const Unit* troop) {
    return troop->Does(ExecuteListBean::Capture) && troop->orders.First().targetId == centre.Id() &&
           IsWithin(troop->Place(), centre.Place(), CLOSE);
  });
}

/// Also the land of those who have given up, whose troops fight no more.
bool MayBeTaken(const Commander& commander, const Unit& centre) {
  const Relation::Kind relation = RelationOf(commander.battle, commander.id, centre.OwnerId());
  return (relation == Relation::Enemy || relation == Relation::Surrendered) && !centre.figures.isInvincible;
}

bool IsRivals(const Commander& commander, const Unit& centre) {
  return centre.Owner() && centre.OwnerId() != commander.id && !centre.Owner()->hasGivenUp;
}

/// For a rival's land not less than the staff advises, which would warn him of it at once.
float PowerNeededFor(const Commander& commander, const Unit& centre) {
  const float power = static_cast<float>(ResistanceAt(commander, centre)) * ODDS;
  return IsRivals(commander, centre) ? std::max(power, PowerToTake(commander, centre)) : power;
}

/// What its owner may have raised in addition when an army gets there. Ruins have no defenders to wait for.
float PowerToCome(const Commander& commander, const Unit& centre, float distance) {
  return IsRivals(commander, centre) && !IsInRuins(centre)
             ? static_cast<float>(PowerRaisedMeanwhile(*centre.Owner(), distance))
             : 0;
}

/// Troops that are still to be formed set out from the capital.
Prospect Assess(const Commander& commander, const Army& allIdle, const Army& passengers, const Unit& centre) {
  // So much farther he goes for land that no commander will want back, and so much less for what others may take first.
  constexpr float FOR_PEACE = 2, FOR_RUINS = 0.25f;
  constexpr float TOGETHER = 300;  // on one screen, where a button selects them all
  const Ground& ground = commander.battle.ground;
  Army idle = allIdle;
  std::erase_if(idle, [&](const Unit* troop) {
    return ground.AreApart(troop->Place(), centre.Place(), OnFoot(commander.battle));
  });
  const auto distance = [&](const Unit* unit) { return Distance(unit->Place(), centre.Place()); };
  const Unit* first = idle.empty() ? commander.Capital() : std::ranges::min(idle, {}, distance);
  const float needed = PowerNeededFor(commander, centre);
  const float toCome = PowerToCome(commander, centre, distance(first));
  const auto canBeTakenBy = [&](const Army& army) { return needed + toCome < StormingPowerOf(army); };
  const bool isTooDear = LeadershipCost(centre) > LeadershipLeft(commander);
  Army afloat = allIdle;
  afloat.insert(afloat.end(), passengers.begin(), passengers.end());
  Army nearest = idle;
  std::erase_if(nearest, [&](const Unit* troop) { return !IsWithin(troop->Place(), first->Place(), TOGETHER); });
  return {.centre = &centre,
          .start = first->Place(),
          .distance = distance(first) * (centre.IsBeaten() ? FOR_RUINS
                                         : centre.Owner()  ? FOR_PEACE
                                                           : 1),
          .needed = needed,
          .army = canBeTakenBy(nearest) ? nearest : idle,
          .isTooDear = isTooDear,
          .isWeakForNearest = canBeTakenBy(nearest),
          .isWeak = canBeTakenBy(idle),
          .isWeakByShip = !isTooDear && idle.empty() && canBeTakenBy(afloat)};
}

/// One of his ships that take troops across the water; null when he has none.
const Unit* FindTransport(const Commander& commander) {
  const auto units = commander.battle.UnitsOf(commander.id);
  const auto found = std::ranges::find_if(
      units, [](const Unit* unit) { return unit->kind.armyType == eArmyType::TransportShip && !unit->IsBeaten(); });
  return found == units.end() ? nullptr : *found;
}

float DistanceToLeg(const Vector2D& place, const Vector2D& from, const Vector2D& to) {
  const float square = SquaredDistance(from, to);
  if (square == 0) return Distance(place, from);
  const float share = ((place.x - from.x) * (to.x - from.x) + (place.y - from.y) * (to.y - from.y)) / square;
  return Distance(place, Between(from, to, std::clamp(share, 0.0f, 1.0f)));
}

/// Whether those who would go there pass none that is too strong for them. Commanders' armies camp around their land,
/// and come out against whoever gets near it.
bool IsWayOpen(Ground& ground, int32_t onFoot, const Prospect& aim, const std::vector<Prospect>& all) {
  constexpr float BERTH = 200, BERTH_OF_ARMIES = 400;
  Vector2D from = ground.NearestOpen(aim.start, onFoot);
  const std::vector<Vector2D> way = ground.FindWay(from, ground.NearestOpen(aim.centre->Place(), onFoot), onFoot);
  for (const Vector2D& to : way) {
    for (const Prospect& other : all) {
      const Vector2D& place = other.centre->Place();
      const float berth = other.centre->Owner() ? BERTH_OF_ARMIES : BERTH;
      const bool isPassed = other.centre != aim.centre && !IsWithin(place, aim.start, berth);
      const bool isStrong = other.needed >= StormingPowerOf(aim.army);
      if (isPassed && isStrong && DistanceToLeg(place, from, to) < berth) return false;
    }
    from = to;
  }
  return !way.empty();
}

}  // namespace

bool IsWithinMeans(const Commander& commander, const Unit& centre) {
  constexpr float SOON = 1.5f;  // so many times what he has now
  if (!IsRivals(commander, centre)) return true;
  const Army army = WholeArmyOf(commander);  // they may be on their way there by sea
  const float needed = IsInRuins(centre) ? PowerToTake(commander, centre) : PowerNeededFor(commander, centre);
  return needed < StormingPowerOf(army) * SOON;
}

bool CanTake(const Commander& commander, const Unit& centre) {
  const Army army = WholeArmyOf(commander);
  if (!IsRivals(commander, centre) || IsInRuins(centre) || IsBeingTaken(centre, army))
    return IsWithinMeans(commander, centre);
  const float distance = Distance(commander.Capital()->Place(), centre.Place());
  return PowerNeededFor(commander, centre) + PowerToCome(commander, centre, distance) < StormingPowerOf(army);
}

const Unit* FindNextLand(const Commander& commander) {
  Battle& battle = commander.battle;
  const Army army = ArmyOf(commander);
  const Army passengers = PassengersOf(commander);
  Army idle = army;
  std::erase_if(idle, [](const Unit* troop) { return !IsIdle(*troop); });
  std::vector<Prospect> prospects;
  const Unit *underAttack = nullptr, *almostTaken = nullptr;
  battle.ForEachUnit([&](const Unit& unit) {
    if (!unit.IsCentre() || !MayBeTaken(commander, unit)) return;
    if (IsBeingTaken(unit, army)) {
      if (IsWithinMeans(commander, unit)) underAttack = &unit;
      if (IsAlmostTaken(unit, army)) almostTaken = &unit;
    } else if (!unit.Is(MapObjState::Pacifying)) {  // its new owner is about to have it in order
      prospects.push_back(Assess(commander, idle, passengers, unit));
    }
  });
  if (almostTaken) return almostTaken;
  const auto isWithinReach = [&](const Prospect& prospect) {
    return IsWithinMeans(commander, *prospect.centre) && IsWayOpen(battle.ground, OnFoot(battle), prospect, prospects);
  };

  const bool shouldCross = FindTransport(commander) && std::ranges::any_of(prospects, &Prospect::isWeakByShip);
  const bool areAllAboard = !passengers.empty() && std::ranges::all_of(passengers, &Unit::IsInside);
  if (shouldCross && areAllAboard) return nullptr;  // they wait for him
  std::vector<Prospect> sorted = prospects;
  std::ranges::sort(sorted, {}, [](const Prospect& each) { return std::pair(!each.isWeakForNearest, each.distance); });
  for (const Prospect& prospect : sorted) {
    if (prospect.isWeak && !prospect.isTooDear && isWithinReach(prospect)) return prospect.centre;
  }
  if (underAttack && (!shouldCross || passengers.empty())) return underAttack;
  const bool hasLeadership = std::ranges::any_of(prospects, std::not_fn(&Prospect::isTooDear));
  if (!hasLeadership && !sorted.empty()) return sorted.front().centre;  // clients tell him
  if (shouldCross) return nullptr;
  std::ranges::sort(sorted, {},
                    [](const Prospect& each) { return std::tuple(each.isTooDear, each.needed, each.distance); });
  const auto weakest = std::ranges::find_if(sorted, [&](const Prospect& prospect) {  // clients see how strong it is
    return !prospect.centre->Owner() && isWithinReach(prospect);
  });
  return weakest == sorted.end() ? nullptr : weakest->centre;
}

const Unit* FindLandOverseas(const Commander& commander) {
  const Battle& battle = commander.battle;
  const Unit *ship = FindTransport(commander), *capital = commander.Capital();
  if (!ship || !capital) return nullptr;
  Army army = PassengersOf(commander);
  if (army.empty()) {
    army = ArmyOf(commander);
    std::erase_if(army, [](const Unit* troop) { return !IsIdle(*troop); });
  }
  std::vector<std::tuple<bool, bool, float, const Unit*>> land;
  battle.ForEachUnit([&](const Unit& unit) {
    const bool isFar = unit.IsCentre() && battle.ground.AreApart(capital->Place(), unit.Place(), OnFoot(battle));
    if (!isFar || !MayBeTaken(commander, unit) || !IsWithinMeans(commander, unit)) return;
    if (LeadershipCost(unit) > LeadershipLeft(commander)) return;
    const float distance = Distance(ship->Place(), unit.Place());
    const float needed = PowerNeededFor(commander, unit) + PowerToCome(commander, unit, distance);
    const bool isTooStrong = needed >= StormingPowerOf(army);
    const Site* site = battle.ground.FindSite(unit.territory);
    const bool isPrize = site && site->points > 0;  // earns more than others of its kind
    land.emplace_back(isTooStrong, !isPrize, distance, &unit);
  });
  return land.empty() ? nullptr : std::get<const Unit*>(std::ranges::min(land));
}

}  // namespace server
