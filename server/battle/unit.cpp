/*
 * Keeps what clients see of a unit in step with its strength, level, states and the modifiers that
 * other features count. Strength is a sum of hit points from which the head count follows. Refresh
 * starts from the kind's base values each time, so modifiers don't pile up. NoteChange marks the
 * unit and stirs the battle; SetActivity and SetStrength leave calling it to their callers.
 * Describe fills in what depends on the moment, then stamps the result.
 */
#include "server/battle/unit.hpp"

#include <algorithm>
#include <cmath>

#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/world.hpp"

namespace server {

// What each level adds to a building, as shares of the first. The texts of "tbuilding_cost" tell the same.
constexpr float STRENGTH_PER_LEVEL = 0.35f, ATTACK_PER_LEVEL = 0.25f;

static const kx::path::CombatArmyType& ArmyTypeOf(const World& world, const WeaponInfoBean& kind) {
  // Static because a reference to it is returned.
  static const kx::path::CombatArmyType UNKNOWN;
  const auto* type = world.tables.GetConfig<kx::path::TCombatArmyType>().armyTypeMap.Find(kind.armyType);
  return type ? *type : UNKNOWN;
}

Unit::Unit(Battle& battle, const WeaponInfoBean& kind)
    : battle(battle), kind(kind), type(ArmyTypeOf(battle.world, kind)) {}

Commander* Unit::Owner() const { return battle.FindCommander(OwnerId()); }

void Unit::SetActivity(int32_t state) {
  // Covers all bits up to RUIN, of which one is set at a time. Higher bits are independent flags
  // and stay.
  constexpr int32_t ACTIVITIES = (2 << MapObjState::RUIN) - 1;
  int32_t& bits = seen.objAttr.curState.value;
  bits = (bits & ~ACTIVITIES) | 1 << state;
}

void Unit::SetState(int32_t state, bool holds) {
  if (Is(state) == holds) return;
  seen.objAttr.curState.value ^= 1 << state;
  NoteChange();
}

float Unit::BaseAttack(int32_t defenceType) const {
  const float factors[] = {kind.infantryFactor, kind.vehicleFactor, kind.armorFactor, kind.buildFactor,
                           kind.airFactor,      kind.shipFactor,    kind.subFactor};
  // Defence types count from 1; for others the attack is 0.
  if (defenceType < 1 || defenceType > std::ssize(factors)) return 0;
  return factors[defenceType - 1] * (IsBuilding() ? 1 + ATTACK_PER_LEVEL * (seen.level - 1) : 1);
}

void Unit::SetStrength(int32_t strength) {
  auto& attr = seen.objAttr;
  attr.sumHp = strength;
  // Rounded up, so a hurt man still counts: 250 points at 100 each are 3 men, with 83 shown for
  // each.
  seen.curNum = IsBuilding() ? 1 : (strength + attr.maxHp - 1) / attr.maxHp;
  attr.curHp = seen.curNum > 0 ? strength / seen.curNum : 0;
}

void Unit::SetLevel(int32_t level) {
  auto& attr = seen.objAttr;
  // Taken before the maximum changes, so a building keeps its damage: 700 of 1000 becomes 1050 of
  // 1350.
  const int32_t damage = attr.maxHp - attr.sumHp;
  seen.level = level;
  attr.maxHp = std::max(1, static_cast<int32_t>(kind.hpFactor));
  if (IsBuilding()) {
    // What a level adds is rounded to tens: a factor of 1234 gives 430, not 431.9.
    attr.maxHp += static_cast<int32_t>(std::lround(kind.hpFactor * STRENGTH_PER_LEVEL / 10)) * 10 * (level - 1);
    if (!IsBeaten()) SetStrength(std::max(1, attr.maxHp - damage));
  }
  NoteChange();
}

void Unit::Refresh() {
  constexpr int32_t CANNOT_ATTACK = 1;
  figures = {};
  FiguresCounted(*this, figures);
  auto& attr = seen.objAttr;
  const float going = battle.ground.SpeedAt(Place(), type.pathType);
  // Ground without a positive speed counts as 1, or the unit would stand still there.
  attr.speed = kind.moveSpeed * figures.speed * (going > 0 ? going : 1);
  attr.range = kind.attackRange * figures.range;
  attr.viewRadius = kind.viewRadius * figures.view;
  attr.awareRadius = std::max(attr.viewRadius, attr.range);
  attr.buffs = figures.canAttack ? kxio::List<int32_t>() : kxio::List<int32_t>{CANNOT_ATTACK};
  NoteChange();
}

void Unit::NoteChange() {
  _hasChanged = true;
  battle.Stir(*this);
}

const EnterAttr& Unit::Describe() {
  constexpr float FOR_MARCHERS = 1.5f;  // they have gone on by the time that a finger comes down
  auto& attr = seen.objAttr;
  attr.coliRadius = kind.collisionRadius * (Is(MapObjState::MOVE) ? FOR_MARCHERS : 1);
  attr.curState.processes.Clear();
  attr.extState = 0;
  for (const Process& process : processes) {
    const int64_t gone = battle.Elapsed() - process.begin;
    // Spawning is told in fields of its own and dying not at all; the rest go into the list in
    // seconds.
    if (process.kind == Process::SPAWNING) {
      attr.extState = 1;
      attr.extTime = process.duration;
      attr.extStartTime = gone;
    } else if (process.kind != Process::DYING) {
      attr.curState.processes.Set(process.kind, {int32_t(gone / SECOND), SecondsUp(process.duration)});
    }
  }
  seen.curposOnRoad = battle.ground.IsRoad(Place());
  seen.destListOnRoad.Clear();
  for (const Vector2D& place : seen.destList) seen.destListOnRoad.Add(battle.ground.IsRoad(place));
  UnitDescribed(*this, seen);
  Stamp();
  return seen;
}

// Rises with every call, even within one millisecond or when the clock steps back.
int64_t Unit::Stamp() { return seen.lastUpdateTime = std::max(seen.lastUpdateTime + 1, battle.world.clock.Now()); }

}  // namespace server
