/*
 * Turns a unit's target or shelled place into shots, losses and deaths, and tells the commanders
 * who see them. Fight is called step by step: it checks the target, opens fire, counts down
 * untilShot and then shoots at one unit or an area. Both kinds of shot go through Hit, which takes
 * strength away, raises UnitHit and hands those left with none to Beat. A unit's target,
 * isShelling and aim say what it fires at, while untilShot outlasts a pause in firing.
 */
#include "server/battle/troops/fighting.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/battle/work/processes.hpp"
#include "server/world.hpp"

namespace server {
namespace {

using namespace kx::client::protocol;
using kx::protocol::common::BattleMapObjInfo;

constexpr double SHOT_PERIOD = 3;     ///< seconds between two shots of a unit
// At a quarter per shot, the table's full attack takes four shots, or 12 seconds.
constexpr float SHOT_SHARE = 0.25f;   ///< of the table's attack that one shot deals
constexpr float WALLS = 5;            ///< buildings stand so many times as much as their hit points say
constexpr int32_t BUILDING_GUNS = 5;  ///< a building fires like a troop of this size
constexpr float BLAST_RADIUS = 24;    ///< of area attacks
constexpr int64_t DYING_TIME = 6000;  ///< milliseconds; clients show a death for five seconds
constexpr int32_t HURT = 2;           ///< the key of the number that clients show

/// `target` is null for one that shells a place.
bool HitsArea(const Unit& unit, const Unit* target) {
  if (!target) return true;
  // Planes are hit singly even by these types, as ShootAtArea passes over aircraft.
  if (target->IsAircraft()) return false;
  const int32_t type = unit.kind.armyType;
  return type == eArmyType::HeavyArtillery || type == eArmyType::WarRocket || type == eArmyType::MediumBomber ||
         type == eArmyType::HeavyBomber;
}

int32_t DamageOf(const Unit& attacker, const Unit& defender) {
  const float attack = attacker.BaseAttack(defender.type.defenceType) * attacker.figures.attack *
                       OfficersEdge(attacker, defender.type.defenceType) *
                       (attacker.IsBuilding() ? BUILDING_GUNS : attacker.Count());
  const float cover =
      defender.IsBuilding() ? WALLS : defender.battle.ground.CoverAt(defender.Place(), defender.type.pathType);
  const float defence = (1 + defender.kind.defenceVal / 100.0f) * defender.figures.defence * cover;
  // An attack of 400 gives 100 a shot; against a building with defenceVal 50 and a defence figure
  // of 1, that is divided by 1.5 * 5 = 7.5 and rounds to 13. Each shot costs at least 1 and at
  // most what is left, so the defender needs some strength for the clamp's bounds to be in order.
  return static_cast<int32_t>(std::clamp<float>(std::round(attack * SHOT_SHARE / defence), 1, defender.Strength()));
}

BattleMapObjInfo Report(const Unit& unit, int32_t loss) {
  const auto& attr = unit.seen.objAttr;
  BattleMapObjInfo info{{}, {attr.curState.value, {}}, attr.speed, attr.curHp, attr.maxHp, unit.Count(), attr.sumHp};
  if (loss > 0) info.attrMap.Add(HURT, loss);
  return info;
}

/// A troop's loss is told in men, since clients reckon the spoils from it.
BattleMapObjInfo Hit(Unit& attacker, Unit& defender) {
  const int32_t damage = DamageOf(attacker, defender), men = defender.Count();
  defender.SetStrength(defender.Strength() - damage);
  // A troop can lose strength but no man; its loss is then 0, and Report leaves out HURT.
  const int32_t loss = defender.IsBuilding() ? damage : men - defender.Count();
  // Raised before Beat, so listeners may meet a defender without strength that isn't marked as
  // beaten yet.
  UnitHit(attacker, defender, loss);
  if (defender.Strength() == 0) Beat(defender, &attacker);
  return Report(defender, loss);
}

/// The time of a message about all of these, which clients take as that of their last change.
int64_t StampAll(std::span<Unit* const> units) {
  int64_t time = 0;
  for (Unit* unit : units) time = std::max(time, unit->Stamp());
  // A second pass, since the latest stamp is known only after the first: stamps 5 and 7 leave both
  // units at 7.
  for (Unit* unit : units) unit->seen.lastUpdateTime = time;
  return time;
}

/// Once to each who sees any of them.
template <class Message>
void TellWitnesses(std::span<Unit* const> units, const typename Message::Data& data) {
  // The list must not be empty, as the battle is taken from its first unit.
  for (auto& [role, commander] : units.front()->battle.commanders) {
    const auto isSeen = [&](const Unit* unit) { return std::ranges::count(unit->viewers, &commander) > 0; };
    if (commander.isOnMap && std::ranges::any_of(units, isSeen)) commander.template Send<Message>(data);
  }
}

void Shoot(Unit& attacker, Unit& defender) {
  Unit* const both[] = {&attacker, &defender};
  const BattleMapObjInfo outcome = Hit(attacker, defender);
  TellWitnesses<MapAttackResult>(both, {Success,
                                        {attacker.Id(), attacker.Place(), defender.Id(), defender.Place()},
                                        Report(attacker, 0),
                                        outcome,
                                        StampAll(both)});
}

void ShootAtArea(Unit& attacker) {
  constexpr float LARGEST_RADIUS = 80;  // of any unit
  // The attacker comes first so that it is stamped and its viewers are told too; the loop over
  // defenders skips it.
  std::vector<Unit*> units = {&attacker};
  // The search is wide enough for the largest unit, then each is measured by its own radius: one
  // of radius 40 is hit up to 64 away. All are gathered before the first hit, so troops that sally
  // out of a base when it is hit escape this shot.
  attacker.battle.ForEachNear(attacker.aim, BLAST_RADIUS + LARGEST_RADIUS, [&](Unit& unit) {
    // The chosen target counts by its id, since MayAttack also admits those who have surrendered.
    const bool isMeant =
        unit.Id() == attacker.target || AreEnemies(attacker.battle, attacker.OwnerId(), unit.OwnerId());
    const bool isUnderIt = IsWithin(attacker.aim, unit.Place(), BLAST_RADIUS + unit.kind.collisionRadius);
    if (isMeant && isUnderIt && !unit.IsAircraft() && CanHarm(attacker, unit)) units.push_back(&unit);
  });
  MapAoeAttackResult::Data result{.attackerId = attacker.Id()};
  for (Unit* defender : std::span(units).subspan(1))
    result.defenderInfoList.Add(defender->Id(), Hit(attacker, *defender));
  result.attackerInfo = Report(attacker, 0);
  result.time = StampAll(units);
  TellWitnesses<MapAoeAttackResult>(units, result);
}

void OpenFire(Unit& unit, Unit* target) {
  constexpr float SHORTEST_AIM = 1, LONGEST_AIM = 2;  // seconds; a line of troops does not fire as one
  Stop(unit);
  UnitOpensFire(unit);
  unit.SetActivity(MapObjState::ATTACK);
  // What remains of the last reload is kept, so stopping and starting again brings no earlier
  // shot: with 2.4 left and an aim of 1.3, it waits 2.4.
  unit.untilShot = std::max<double>(unit.untilShot, unit.battle.world.random.Between(SHORTEST_AIM, LONGEST_AIM));
  if (!unit.IsBuilding()) unit.seen.orientation = {unit.aim.x - unit.Place().x, unit.aim.y - unit.Place().y};
  const EnterAttr& seen = unit.Describe();
  if (HitsArea(unit, target)) {
    unit.Tell<MapStartAoeAttack>({unit.Id(), unit.target, unit.aim, seen.lastUpdateTime, seen.objAttr.curState});
  } else {
    unit.Tell<MapStartAttack>(
        {{unit.Id(), unit.Place(), unit.target, unit.aim}, seen.lastUpdateTime, seen.objAttr.curState});
  }
}

void HoldFire(Unit& unit) {
  // A unit out of reach may be marching after its target, and must not be set to idle.
  if (!unit.Is(MapObjState::ATTACK)) return;
  unit.SetActivity(MapObjState::IDLE);
  unit.NoteChange();
}

// Until then a beaten troop stays in the battle; ruins get no such process.
const Feature fighting = {WhenDone(Process::DYING, [](Unit& unit, const Process&) { unit.battle.Remove(unit); })};

}  // namespace

// Asks nothing about relations or hiding, so an area shot can also hurt hidden enemies.
bool CanHarm(const Unit& attacker, const Unit& defender) {
  return attacker.figures.canAttack && !defender.IsBeaten() && !defender.IsInside() && !defender.figures.isInvincible &&
         attacker.BaseAttack(defender.type.defenceType) > 0 && !FindProcess(defender, Process::SPAWNING);
}

bool IsInReach(const Unit& attacker, const Unit& defender) {
  return IsWithin(attacker.Place(), defender.Place(), ReachOf(attacker, defender));
}

void Shell(Unit& troop, const Vector2D& place) {
  // Has to come first, as it clears isShelling.
  CeaseFire(troop);
  troop.isShelling = true;
  troop.aim = place;
}

void CeaseFire(Unit& unit) {
  unit.target = {};
  unit.isShelling = false;
  HoldFire(unit);
}

void Fight(Unit& unit, double seconds) {
  Unit* target = unit.battle.Find(unit.target);
  if (!unit.isShelling) {
    // Asked in every step, so a target that hides, goes inside or is no longer hostile is dropped
    // at once.
    if (!target || !MayAttack(unit, *target)) {
      CeaseFire(unit);
      return Stop(unit);
    }
    unit.aim = target->Place();
  }
  // The target is kept, so that fire can resume when it is in reach again. A shelled place isn't
  // checked for distance here.
  if (!unit.figures.canAttack || (target && !IsInReach(unit, *target))) return HoldFire(unit);
  if (!unit.Is(MapObjState::ATTACK)) {
    if (target && IsPassingOther(unit)) return;
    OpenFire(unit, target);
  }
  unit.untilShot -= seconds;
  if (unit.untilShot > 0) return;
  // Added, not set, so that the overshoot counts: -0.04 becomes 2.96. One call fires at most one
  // shot.
  unit.untilShot += SHOT_PERIOD;
  if (HitsArea(unit, target)) {
    ShootAtArea(unit);
  } else {
    Shoot(unit, *target);
  }
}

void Beat(Unit& unit, Unit* winner) {
  // Keeps the death from being processed and announced twice.
  if (unit.IsBeaten()) return;
  unit.SetStrength(0);  // those who hear of its dropped orders can tell why
  Halt(unit);
  unit.SetActivity(unit.IsBuilding() ? MapObjState::RUIN : MapObjState::DEAD);
  if (!unit.IsBuilding()) StartProcess(unit, {.kind = Process::DYING, .duration = DYING_TIME});
  unit.NoteChange();
  if (Commander* owner = unit.Owner()) owner->NoteChange();
  // Comes last, so that listeners, such as the one that deals with the cargo, find the unit
  // already dead or in ruins.
  UnitBeaten(unit, winner);
}

bool MayAttack(const Unit& attacker, const Unit& defender) {
  const Relation::Kind relation = RelationOf(attacker.battle, attacker.OwnerId(), defender.OwnerId());
  return (relation == Relation::Enemy || relation == Relation::Surrendered) && !defender.figures.isHidden &&
         CanHarm(attacker, defender);
}

}  // namespace server
