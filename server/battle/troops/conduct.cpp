// What every unit does in a step: it walks, fights, follows its order, and once a second looks out for enemies.

#include "server/battle/battle.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/gathering.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/troops/orders.hpp"

namespace server {
namespace {

/// A troop follows an enemy this many times as far from its post as it sees.
constexpr float LEASH = 2;

/// Whether it fights something that it was not told to.
bool IsDiverted(const Unit& unit) {
  return unit.HasTarget() && (unit.orders.IsEmpty() || unit.orders.First().targetId != unit.target);
}

bool StaysPut(const Unit& unit) {
  return unit.kind.moveSpeed <= 0 || unit.figures.isRooted || unit.Does(ExecuteListBean::Hold) ||
         unit.Does(ExecuteListBean::Enter);
}

/// Whether it may pick a target by itself.
bool IsOnWatch(const Unit& unit) {
  if (unit.kind.attackRange <= 0 || unit.figures.holdsFire || unit.isShelling) return false;
  if (unit.IsBuilding()) return !unit.Is(MapObjState::Buiding);
  if (!unit.processes.IsEmpty()) return false;
  return unit.orders.IsEmpty() || AwaitsShip(unit) || (FightsOnWay(unit) && unit.orders.First().targetId == MapObjId());
}

/// Who is protected loses that by an attack on another commander's buildings, so his troops wait for the order.
bool Spares(const Unit& unit, const Unit& other) {
  return other.IsBuilding() && other.Owner() && unit.Owner() && !unit.Does(ExecuteListBean::Attack) &&
         IsProtected(*unit.Owner());
}

/// The nearest troop, or else the nearest building.
const Unit* FindEnemy(const Unit& unit) {
  const float radius = StaysPut(unit) ? unit.seen.objAttr.range : unit.seen.objAttr.awareRadius;
  const Unit* best = nullptr;
  float bestDistance = INFINITY;
  unit.battle.ForEachNear(unit.Place(), radius, [&](const Unit& other) {
    if (other.OwnerId() == unit.OwnerId()) return;
    const float distance = SquaredDistance(unit.Place(), other.Place()) + (other.IsBuilding() ? radius * radius : 0);
    if (distance >= bestDistance || other.figures.isHidden || !CanHarm(unit, other)) return;
    if (!AreEnemies(unit.battle, unit.OwnerId(), other.OwnerId()) || Spares(unit, other)) return;
    best = &other;
    bestDistance = distance;
  });
  return best;
}

/// Sends it after an enemy, by the straight line only: nobody searches a way that he was not told to take.
bool Chase(Unit& troop, const Unit& enemy) {
  const Vector2D& anchor = troop.orders.IsEmpty() ? troop.post : troop.Place();
  if (StaysPut(troop) || !IsWithin(anchor, enemy.Place(), troop.seen.objAttr.awareRadius * LEASH)) return false;
  const float reach = ReachOf(troop, enemy);
  const kxio::List<Vector2D>& way = troop.seen.destList;
  if (troop.target == enemy.Id() && !way.IsEmpty() && IsWithin(way.Last(), enemy.Place(), reach)) return true;
  const Vector2D stand = FindFiringPlace(troop, troop.Place(), enemy.Place(), reach);
  if (!troop.battle.ground.IsClear(troop.Place(), stand, troop.type.pathType)) return false;
  March(troop, {&stand, 1});
  return true;
}

/// Whether it can fire at the enemy, if need be after some steps.
bool TakesOn(Unit& unit, const Unit& enemy) {
  const bool isInReach = IsInReach(unit, enemy);
  return (isInReach && !IsPassingOther(unit)) || Chase(unit, enemy) || isInReach;
}

void ReturnToPost(Unit& troop) {
  constexpr float NEAR_ENOUGH = 16;
  if (troop.Is(MapObjState::MOVE) || StaysPut(troop) || IsWithin(troop.Place(), troop.post, NEAR_ENOUGH)) return;
  troop.post = FindRoom(troop, troop.post);
  const std::vector<Vector2D> way = FindWay(troop, troop.Place(), troop.post);
  if (way.empty()) {
    troop.post = troop.Place();
  } else {
    March(troop, way);
  }
}

void KeepWatch(Unit& unit) {
  const Unit* enemy = FindEnemy(unit);
  if (!enemy && unit.HasTarget()) enemy = unit.battle.Find(unit.target);
  if (enemy && TakesOn(unit, *enemy)) {
    unit.target = enemy->Id();
  } else if (unit.HasTarget()) {
    CeaseFire(unit);
    Stop(unit);
  } else if (unit.orders.IsEmpty()) {
    ReturnToPost(unit);
  }
}

/// Whether it has been told to attack a building.
bool IsStorming(const Unit& troop) {
  if (!troop.Does(ExecuteListBean::Attack) || !troop.processes.IsEmpty()) return false;
  const Unit* aim = troop.battle.Find(troop.orders.First().targetId);
  return aim && aim->IsBuilding();
}

/// Whether it is a plane that this troop would hardly scratch with its machine guns.
bool IsForFlak(const Unit& troop, const Unit& enemy) {
  return enemy.IsAircraft() && troop.IsLandTroop() && troop.kind.airFactor < troop.kind.buildFactor;
}

/// The nearest troop that fires at this one's side, in reach or a few steps from it. Who still waits for others to join
/// him goes as far as he has to, and fires at planes above him when there is nobody else.
const Unit* FindShooter(const Unit& troop) {
  constexpr float STEPS = 40;
  const bool isWaiting = AwaitsComrades(troop, *troop.battle.Find(troop.orders.First().targetId));
  const float radius = isWaiting ? troop.seen.objAttr.awareRadius * LEASH : troop.seen.objAttr.range + STEPS;
  const Unit* best = nullptr;
  float bestDistance = INFINITY;
  troop.battle.ForEachNear(troop.Place(), radius, [&](const Unit& other) {
    if (other.IsBuilding() || !other.Is(MapObjState::ATTACK) || other.target.owner != troop.OwnerId()) return;
    const bool isForFlak = IsForFlak(troop, other);
    if (isForFlak && !(isWaiting && IsInReach(troop, other))) return;
    const float distance = SquaredDistance(troop.Place(), other.Place()) + (isForFlak ? radius * radius : 0);
    if (distance >= bestDistance || !MayAttack(troop, other)) return;
    best = &other;
    bestDistance = distance;
  });
  return best;
}

/// Who storms a building deals first with the troops that fire at his side, and then goes on with it.
void CoverStorm(Unit& troop) {
  const Unit* opponent = IsDiverted(troop) ? troop.battle.Find(troop.target) : nullptr;
  const bool isEngaged = opponent && MayAttack(troop, *opponent) && IsInReach(troop, *opponent);
  if (isEngaged && !IsForFlak(troop, *opponent)) return;
  const Unit* shooter = troop.figures.holdsFire ? nullptr : FindShooter(troop);
  if (isEngaged && shooter && IsForFlak(troop, *shooter)) return;
  if (shooter && TakesOn(troop, *shooter)) {
    CeaseFire(troop);
    troop.target = shooter->Id();
  } else if (IsDiverted(troop)) {
    CeaseFire(troop);
    Stop(troop);
  }
}

void Act(Unit& unit, double seconds, bool thinks) {
  if (unit.Is(MapObjState::MOVE)) Walk(unit, seconds);
  if (thinks && !unit.IsInside() && IsStorming(unit)) CoverStorm(unit);
  if (thinks && unit.HasTarget() && unit.Does(ExecuteListBean::Enter) && !AwaitsShip(unit)) CeaseFire(unit);
  if (unit.HasTarget() || unit.isShelling) Fight(unit, seconds);
  if (unit.Is(MapObjState::ATTACK)) return;
  if (!unit.orders.IsEmpty() && !IsDiverted(unit) && (thinks || !unit.Is(MapObjState::MOVE))) Proceed(unit);
  if (thinks && !unit.IsInside() && IsOnWatch(unit)) KeepWatch(unit);
}

void StepUnits(Battle& battle, double seconds) {
  const int64_t now = battle.Elapsed(), before = std::llround((battle.seconds - seconds) * 1000);
  battle.ForEachUnit([&](Unit& unit) {
    if (unit.IsBeaten() || unit.IsInside()) return;
    // Each has its own moment of the second, so that no step bears them all.
    const int64_t moment = unit.Id().instance * int64_t(617) % 1000;
    Act(unit, seconds, (now + moment) / 1000 != (before + moment) / 1000);
  });
}

/// Who is shot at from beyond his sight turns on the attacker, and leaves a building alone for it.
void StrikeBack(Unit& attacker, Unit& defender, int32_t) {
  if (defender.Strength() == 0 || !IsOnWatch(defender) || !MayAttack(defender, attacker)) return;
  const Unit* busyWith = defender.battle.Find(defender.target);
  if (busyWith && (!busyWith->IsBuilding() || attacker.IsBuilding())) return;
  if (!IsInReach(defender, attacker) && !Chase(defender, attacker)) return;
  CeaseFire(defender);
  defender.target = attacker.Id();
}

/// The computer's guards also help where they don't see the attacker, since nobody sends them.
void CallGuards(Unit& attacker, Unit& defender, int32_t) {
  constexpr float GROUNDS = 200;
  if (!defender.IsBuilding() || defender.Owner()) return;
  defender.battle.ForEachNear(defender.Place(), GROUNDS, [&](Unit& guard) {
    const bool isFree = !guard.IsBuilding() && !guard.HasTarget() && guard.OwnerId() == defender.OwnerId();
    if (isFree) StrikeBack(attacker, guard, 0);
  });
}

const Feature conduct = {
    When(BattleSteps, StepUnits),
    When(UnitHit, StrikeBack),
    When(UnitHit, CallGuards),
};

}  // namespace
}  // namespace server
