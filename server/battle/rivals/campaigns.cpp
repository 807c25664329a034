// A rival leads all his land troops as one army. It rests, picks the nearest place that it can take, gathers before it
// and storms it; whenever enemies stand at a place of his own, it turns on those first.

#include "config/kinds.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/map/distances.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a rival. Times are on the battle's clock.
struct Campaign {
  static constexpr int32_t RESTING = 0, GATHERING = 1, STORMING = 2;

  int32_t phase = RESTING;
  int64_t phaseEnd = 0;  ///< at the latest
  MapObjId objective;    ///< a centre
  Vector2D camp;         ///< where the army rests or gathers
  int32_t firstPower = 0;
  bool lacksTargets = false;
  kxio::Map<int32_t, int64_t> shunned;  ///< territories that he has failed to reach or take, and until when
};

namespace {

using Army = std::vector<Unit*>;

constexpr float RALLY_DISTANCE = 330, CAMP_RADIUS = 110, CAMP_SPACING = 44;
constexpr int64_t SHORTEST_REST = 2 * MINUTE, LONGEST_REST = 5 * MINUTE, LONGEST_PHASE = 12 * MINUTE;
constexpr int64_t LESSON_PACE = 3;  ///< so much longer they rest while players learn
constexpr int64_t SECOND_LOOK = 20 * SECOND, AFTER_DEFEAT = 15 * MINUTE, WITHOUT_WAY = 120 * MINUTE;
constexpr float BREAKING_POINT = 0.4f;  ///< the share of its power at which the army gives up

Army ArmyOf(const Commander& rival) {
  Army army = rival.battle.UnitsOf(rival.id);
  std::erase_if(army, [](const Unit* unit) {
    return !unit->IsLandTroop() || unit->IsBeaten() || unit->IsInside() || unit->Does(ExecuteListBean::Enter);
  });
  return army;
}

/// It fights whom it meets on the way.
bool Advance(Unit& troop, const Vector2D& place) {
  return Attempt([&] { GiveOrder(troop, {.eventType = ExecuteListBean::Attack, .despos = place}); });
}

Vector2D PostIn(const Vector2D& camp, int32_t index, const Unit& troop) {
  return troop.battle.ground.NearestOpen(PlaceInCrowd(camp, index, CAMP_SPACING), troop.type.pathType);
}

/// Sends the idle ones there. True when all who can get there have arrived.
bool Assemble(const Army& army, const Vector2D& camp) {
  bool isComplete = true;
  for (int32_t index = 0; Unit * troop : army) {
    const Vector2D post = PostIn(camp, index++, *troop);
    if (IsWithin(troop->Place(), camp, CAMP_RADIUS) || IsWithin(troop->Place(), post, CAMP_SPACING)) continue;
    if (!IsIdle(*troop) || Advance(*troop, post)) isComplete = false;
  }
  return isComplete;
}

void EnterPhase(Commander& rival, int32_t phase, int64_t duration) {
  Campaign& campaign = rival.State<Campaign>();
  campaign.phase = phase;
  campaign.phaseEnd = rival.battle.Elapsed() + duration;
}

void RestAt(Commander& rival, const Unit& centre) {
  constexpr float OUTSIDE = 130;  // beyond the plots
  const Vector2D& place = centre.Place();
  Vector2D& camp = rival.State<Campaign>().camp;
  const float distance = Distance(place, camp);
  camp = distance > OUTSIDE ? Between(place, camp, OUTSIDE / distance) : Vector2D{place.x - OUTSIDE, place.y};
  const int64_t rest = rival.battle.world.random.Whole(SHORTEST_REST, LONGEST_REST);
  EnterPhase(rival, Campaign::RESTING, IsLesson(rival.battle) ? rest * LESSON_PACE : rest);
}

void Shun(Commander& rival, const Unit& centre, int64_t duration) {
  rival.State<Campaign>().shunned.Set(centre.territory, rival.battle.Elapsed() + duration);
}

bool IsShunned(const Commander& rival, const Unit& centre) {
  const int64_t* end = rival.State<Campaign>().shunned.Find(centre.territory);
  return end && *end > rival.battle.Elapsed();
}

/// The army marches off without a fight: who stood where it is would go on firing.
void Withdraw(Commander& rival, const Army& army) {
  const Vector2D& camp = rival.State<Campaign>().camp;
  RestAt(rival, *std::ranges::min(CentresOf(rival), {}, [&](const Unit* own) { return Distance(own->Place(), camp); }));
  for (int32_t index = 0; Unit * troop : army) {
    const ExecuteListBean retreat{.eventType = ExecuteListBean::Move, .despos = PostIn(camp, index++, *troop)};
    if (!Attempt([&] { GiveOrder(*troop, retreat); })) Halt(*troop);
  }
}

// Defence.

/// Cities come first, and are defended against any odds. False when no place needs the army.
bool Defend(Commander& rival, const Army& army) {
  std::vector<Unit*> centres = CentresOf(rival);
  std::ranges::stable_partition(centres, &Unit::IsCity);
  for (const Unit* centre : centres) {
    const std::vector<Unit*> intruders = IntrudersAt(rival, *centre);
    if (intruders.empty() || IsShunned(rival, *centre)) continue;
    if (!centre->IsCity() && PowerOfAll(intruders) > PowerOfAll(army)) continue;
    for (Unit* troop : army) {
      const bool isComing =
          !troop->orders.IsEmpty() && IsWithin(troop->orders.First().despos, centre->Place(), SURROUNDINGS);
      if (troop->HasTarget() || isComing || Advance(*troop, intruders.front()->Place())) continue;
      Shun(rival, *centre, MINUTE);  // they stand beyond the water
      break;
    }
    RestAt(rival, *centre);
    return true;
  }
  return false;
}

// Choosing where to go.

/// The first part of a battle, in which commanders' cities are left alone.
bool IsOpening(const Battle& battle) {
  constexpr int64_t SHORTEST = 35 * MINUTE, PARTS = 24;
  return battle.Elapsed() < std::max(SHORTEST, (battle.Elapsed() + battle.LeftTime()) / PARTS);
}

bool MayTake(const Commander& rival, const Unit& centre) {
  const Relation::Kind relation = RelationOf(rival.battle, rival.id, centre.OwnerId());
  const Commander* holder = centre.Owner();
  if (holder && centre.IsCity() && (IsNewcomer(*holder) || IsOpening(rival.battle))) return false;
  return (relation == Relation::Enemy || relation == Relation::Surrendered) && !centre.figures.isInvincible;
}

/// What lies nearer to a newcomer than to the rival is left to the newcomer. His outposts beyond that aren't safe.
bool IsLeftToNewcomer(const Commander& rival, const Unit& centre) {
  return std::ranges::any_of(rival.battle.commanders, [&](const auto& entry) {
    const Commander& other = entry.second;
    const Vector2D& home = other.Capital() ? other.Capital()->Place() : other.view.target;
    return IsNewcomer(other) && Distance(home, centre.Place()) < Distance(rival.Capital()->Place(), centre.Place());
  });
}

/// Once the opening is over, what players hold seems so much nearer than it is.
float LureOf(const Unit& centre) {
  constexpr float LURE_OF_PLAYERS = 2.5f;
  return centre.Owner() && !IsRival(*centre.Owner()) && !IsOpening(centre.battle) ? LURE_OF_PLAYERS : 1;
}

const Unit* ChooseObjective(const Commander& rival, const Army& army) {
  constexpr size_t CONSIDERED = 8;  // the nearest
  const Vector2D& camp = rival.State<Campaign>().camp;
  const auto remoteness = [&](const Unit* centre) {
    return (Distance(centre->Place(), camp) + Distance(centre->Place(), rival.Capital()->Place())) / LureOf(*centre);
  };
  std::vector<const Unit*> centres = PlacesToTake(rival);
  std::erase_if(centres, [&](const Unit* centre) { return IsShunned(rival, *centre); });
  std::ranges::stable_sort(centres, {}, remoteness);
  centres.resize(std::min(centres.size(), CONSIDERED));
  const int32_t power = PowerOfAll(army), leadership = LeadershipLeft(rival);
  for (const Unit* centre : centres) {
    if (LeadershipCost(*centre) <= leadership && ResistanceAt(rival, *centre) * ODDS < power) return centre;
  }
  return nullptr;
}

/// The place on a way that is so far from its end, or its beginning.
Vector2D PlaceBeforeEnd(const Vector2D& start, std::span<const Vector2D> way, float distance) {
  for (size_t i = way.size(); i-- > 0;) {
    const Vector2D& before = i > 0 ? way[i - 1] : start;
    const float leg = Distance(way[i], before);
    if (leg > distance) return Between(way[i], before, distance / leg);
    distance -= leg;
  }
  return start;
}

void SetOut(Commander& rival, const Army& army) {
  Campaign& campaign = rival.State<Campaign>();
  const Unit* centre = ChooseObjective(rival, army);
  campaign.lacksTargets = !centre;
  if (!centre) return EnterPhase(rival, Campaign::RESTING, SECOND_LOOK);
  const Unit& leader = *army.front();
  const Vector2D gate = rival.battle.ground.NearestOpen(centre->Place(), leader.type.pathType);
  const std::vector<Vector2D> way = FindWay(leader, leader.Place(), gate);
  if (way.empty() || !IsWithin(way.back(), centre->Place(), CAMP_RADIUS)) return Shun(rival, *centre, WITHOUT_WAY);
  campaign.objective = centre->Id();
  campaign.camp = PlaceBeforeEnd(leader.Place(), way, RALLY_DISTANCE);
  campaign.firstPower = PowerOfAll(army);
  EnterPhase(rival, Campaign::GATHERING, LONGEST_PHASE);
}

// The phases.

/// Troops that have lost half of their men go home to be filled up.
void Rest(Commander& rival, Army army) {
  if (const Unit* barracks = FindWorks(rival, Kind::BARRACKS); barracks && CanAffordTroop(rival)) {
    std::erase_if(army, [&](Unit* troop) {
      return troop->Count() * 2 < troop->kind.maxBuildNum && IsIdle(*troop) &&
             Attempt([&] { GiveOrder(*troop, {.eventType = ExecuteListBean::Enter, .targetId = barracks->Id()}); });
    });
  }
  Assemble(army, rival.State<Campaign>().camp);
  if (!army.empty() && rival.battle.Elapsed() >= rival.State<Campaign>().phaseEnd) SetOut(rival, army);
}

/// Troops before buildings, and of each the nearest.
bool AttackOneOf(Unit& troop, std::vector<Unit*> defenders) {
  std::erase_if(defenders,
                [&](const Unit* unit) { return unit->IsAircraft() || unit->IsShip() || !MayAttack(troop, *unit); });
  if (defenders.empty()) return false;
  const Unit* target = std::ranges::min(defenders, {}, [&](const Unit* unit) {
    return std::pair(unit->IsBuilding(), SquaredDistance(unit->Place(), troop.Place()));
  });
  return Attempt([&] { GiveOrder(troop, {.eventType = ExecuteListBean::Attack, .targetId = target->Id()}); });
}

void Storm(Commander& rival, const Army& army, const Unit& centre) {
  std::vector<Unit*> defenders = EnemiesAround(rival, centre);
  std::erase_if(defenders, [](const Unit* unit) { return unit->IsBuilding(); });
  const std::vector<Unit*> buildings = BuildingsAt(centre);
  defenders.insert(defenders.end(), buildings.begin(), buildings.end());
  bool isCapturing = std::ranges::any_of(army, [](const Unit* troop) { return troop->Does(ExecuteListBean::Capture); });
  for (Unit* troop : army) {
    if (!IsIdle(*troop) || AttackOneOf(*troop, defenders) || isCapturing) continue;
    isCapturing = Attempt([&] { GiveOrder(*troop, {.eventType = ExecuteListBean::Capture, .targetId = centre.Id()}); });
  }
}

/// The army rests at what it has taken.
void NoteConquest(Unit& unit, const MapObjId& former) {
  Commander* owner = unit.Owner();
  if (!owner || !IsRival(*owner) || owner->State<Campaign>().objective != former) return;
  owner->State<Campaign>().shunned.Remove(unit.territory);
  RestAt(*owner, unit);
}

const Feature campaigns = {
    Saved<Campaign>("campaign"),
    When(OwnerChanged, NoteConquest),
};

}  // namespace

void LeadArmy(Commander& rival) {
  Campaign& campaign = rival.State<Campaign>();
  if (campaign.phaseEnd == 0) RestAt(rival, *rival.Capital());
  const Army army = ArmyOf(rival);
  if (army.empty() || Defend(rival, army)) return;
  if (campaign.phase == Campaign::RESTING) return Rest(rival, army);

  const Unit* centre = rival.battle.Find(campaign.objective);
  if (!centre || !MayTake(rival, *centre)) return Withdraw(rival, army);
  const bool isLate = rival.battle.Elapsed() >= campaign.phaseEnd;
  if (PowerOfAll(army) < campaign.firstPower * BREAKING_POINT || (isLate && campaign.phase == Campaign::STORMING)) {
    Shun(rival, *centre, AFTER_DEFEAT);
    return Withdraw(rival, army);
  }
  if (campaign.phase == Campaign::STORMING) return Storm(rival, army, *centre);
  if (Assemble(army, campaign.camp) || isLate) EnterPhase(rival, Campaign::STORMING, LONGEST_PHASE);
}

const Unit* FindFight(const Commander& rival) {
  for (const Unit* centre : CentresOf(rival)) {
    if (!IntrudersAt(rival, *centre).empty()) return centre;
  }
  const Campaign& campaign = rival.State<Campaign>();
  return campaign.phase == Campaign::STORMING ? rival.battle.Find(campaign.objective) : nullptr;
}

std::vector<const Unit*> PlacesToTake(const Commander& rival) {
  std::vector<const Unit*> centres;
  rival.battle.ForEachUnit([&](const Unit& unit) {
    if (unit.IsCentre() && MayTake(rival, unit) && !IsLeftToNewcomer(rival, unit)) centres.push_back(&unit);
  });
  return centres;
}

std::vector<Unit*> EnemiesAround(const Commander& rival, const Unit& centre) {
  std::vector<Unit*> enemies;
  rival.battle.ForEachNear(centre.Place(), SURROUNDINGS, [&](Unit& unit) {
    if (!unit.IsBeaten() && !unit.figures.isHidden && AreEnemies(rival.battle, rival.id, unit.OwnerId())) {
      enemies.push_back(&unit);
    }
  });
  return enemies;
}

int32_t ResistanceAt(const Commander& rival, const Unit& centre) {
  const Commander* holder = centre.IsCity() ? centre.Owner() : nullptr;
  return std::max(PowerOfAll(EnemiesAround(rival, centre)), holder ? PowerOf(*holder) : 0);
}

std::vector<Unit*> IntrudersAt(const Commander& rival, const Unit& centre) {
  std::vector<Unit*> intruders = EnemiesAround(rival, centre);
  std::erase_if(intruders, [](const Unit* unit) { return !unit->IsLandTroop(); });
  return intruders;
}

bool LacksTargets(const Commander& rival) { return rival.State<Campaign>().lacksTargets; }

}  // namespace server
