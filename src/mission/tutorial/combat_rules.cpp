/*
 * Decides which object may fire at which and works out what a round of shots costs. CanFireAt and
 * CheckCanFindEnemy both go through CheckAttakRange and differ in the radius and in the states
 * they accept. Hit takes the result of DamageOf from the defender's `sumHp` and derives `curNum`
 * from what is left, which is what IsBeaten reads. Nothing is kept between calls: the records
 * passed in hold all the state.
 */
#include "mission/tutorial/combat_rules.hpp"

#include "base/numbers.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "mission/tutorial/tutorial_cast.hpp"

namespace kx::tutorial {
namespace {

bool IsBuildingRow(const WeaponInfoBean& weapon) { return weapon.armyType > 300; }

// A case that finds no rating falls through to the last line, where gun towers pass against any
// target, and other weapons against buildings if they have a `buildFactor`. The army case returns
// at once when there is a rating, so army type 8 against army type 1 is refused for good.
bool CanHarm(const WeaponInfoBean& weapon, const WeaponInfoBean& target) {
  constexpr int32_t INFANTRY = 1, ANTI_TANK_GUN = 8;
  switch (target.serviceType) {
    case ActorKinds::SERVICE_AIR:
      if (weapon.assessAtkAir >= 1 && weapon.id != Kind::STUKA) return true;
      break;
    case ActorKinds::SERVICE_NAVY:
      if (weapon.assessAtkNavy >= 1) return true;
      break;
    case ActorKinds::SERVICE_ARMY:
      if (weapon.assessAtkArmy >= 1) return target.armyType != INFANTRY || weapon.armyType != ANTI_TANK_GUN;
      break;
    default:
      break;
  }
  return weapon.id == Kind::GUN_TOWER || (IsBuildingRow(target) && weapon.buildFactor > 0);
}

// The negated less-than puts a target exactly at the radius, or at a NaN distance, out of range.
bool CheckAttakRange(const EnterAttr& attr, const EnterAttr& enemy, float distance) {
  const int32_t state = enemy.objAttr.curState.value;
  if (attr.id.owner == enemy.id.owner || attr.gangId == enemy.gangId) return false;
  if (state == word::DYING || state == word::RUIN || !(Distance(attr.curpos, enemy.curpos) < distance)) return false;
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(attr.objAttr.weaType);
  const WeaponInfoBean* target = ActorKinds::FindWeapon(enemy.objAttr.weaType);
  return weapon && target && CanHarm(*weapon, *target);
}

int32_t DamageOf(const EnterAttr& attacker, const EnterAttr& defender) {
  constexpr int32_t TO_OWN_BUILDINGS = 10;
  const WeaponInfoBean& weapon = *ActorKinds::FindWeapon(attacker.objAttr.weaType);
  // A building's count falls to 0 with its first scratch, but its guns still fire.
  const int32_t units = IsBuildingRow(weapon) ? 1 : attacker.curNum;
  if (!IsBuildingRow(*ActorKinds::FindWeapon(defender.objAttr.weaType))) {
    // Factors 6 and 3 with 10 units give 9 * 10 / 3 = 30.
    return ToInt((weapon.armorFactor + weapon.airFactor) * static_cast<float>(units) / 3);
  }
  // The factor loses its fraction before it is multiplied: 12.7 with 5 units gives 12 * 5 / 30 =
  // 2.
  return defender.id.owner == PLAYER ? TO_OWN_BUILDINGS : ToInt(std::trunc(weapon.buildFactor) * double(units) / 30);
}

}  // namespace

bool IsBeaten(const EnterAttr& attr) {
  return attr.objAttr.sumHp < 1 || (attr.curNum == 0 && !IsBuildingType(attr.objAttr.weaType));
}

bool CanFireAt(const EnterAttr& attr, const EnterAttr& enemy) {
  return attr.objAttr.curState.value != word::BUILDING && CheckAttakRange(attr, enemy, attr.objAttr.range);
}

bool CheckCanFindEnemy(const EnterAttr& attr, const EnterAttr& enemy) {
  if (!attr.objAttr.curState.Has(MapObjState::IDLE) || IsBuildingType(attr.objAttr.weaType)) return false;
  // The range check has to stay in front: it passes only if the weapon's row exists, and the
  // dereference after it relies on that.
  return CheckAttakRange(attr, enemy, attr.objAttr.awareRadius) &&
         ActorKinds::FindWeapon(attr.objAttr.weaType)->serviceType != ActorKinds::SERVICE_NAVY;
}

bool Splashes(int32_t armyType) {
  // These are compared with army types, so a weapon's id must not be passed.
  constexpr int32_t _aoeWeaponIds[] = {202, 11, 104, 203, 14, 10};
  return std::ranges::count(_aoeWeaponIds, armyType) > 0;
}

// The target itself is at distance 0 and passes, and sides aren't compared.
bool IsInSplash(const EnterAttr& target, const EnterAttr& bystander) {
  constexpr float AROUND_ENEMY_BUILDINGS = 100, AROUND_OTHERS = 30;
  const bool isWide = target.id.owner == ENEMY && IsBuildingType(target.objAttr.weaType);
  return Distance(target.curpos, bystander.curpos) < (isWide ? AROUND_ENEMY_BUILDINGS : AROUND_OTHERS);
}

bool SetsUp(int32_t armyType) {
  constexpr int32_t GUNS[] = {11, 10, 14, 8};
  return std::ranges::count(GUNS, armyType) > 0;
}

// With 10 units of 100, a damage of 250 leaves `sumHp` 750 and 7 units, so 3 is returned; the odd
// 50 counts in the next round. `curHp` is the divisor and must not be 0.
int32_t Hit(const EnterAttr& attacker, EnterAttr& defender) {
  MapObjAttr& strength = defender.objAttr;
  const bool isNeeded = defender.id == OWN_CENTRE || defender.id == FACTORY;  // without them, no mission can be done
  strength.sumHp = std::max(isNeeded ? 1 : 0, strength.sumHp - DamageOf(attacker, defender));
  const int32_t before = std::exchange(defender.curNum, idiv(strength.sumHp, strength.curHp));
  // A troop left with 60 of the 100 that one unit needs is gone, whereas a building stands until
  // its `sumHp` is used up.
  if (defender.curNum == 0 && !IsBuildingType(strength.weaType)) strength.sumHp = 0;
  return before - defender.curNum;
}

int32_t CutDown(EnterAttr& troop, float share) {
  const int32_t before = std::exchange(troop.curNum, ToInt(share * static_cast<float>(troop.curNum)));
  // The remaining units are whole again: 8 units of 100 with 850 in all, cut to 0.5, become 4 with
  // 400.
  troop.objAttr.sumHp = troop.curNum * troop.objAttr.curHp;
  return before - troop.curNum;
}

}  // namespace kx::tutorial
