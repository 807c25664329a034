/*
 * Works out the power numbers and texts that the technology windows show, and tells a running
 * battle of a change. A weapon's own power and the power of a technology level are computed apart,
 * and PowerText adds them up.
 */
#include "tech/tree/tech_power.hpp"

#include "app/GameUtils.hpp"
#include "config/combat.hpp"
#include "protocol/ls/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

template <class Row>
float SumOfAttacks(const Row& row) {
  return row.infantryFactor + row.vehicleFactor + row.armorFactor + row.buildFactor + row.shipFactor + row.airFactor +
         row.subFactor;
}

}  // namespace

// Hit points count once, attacks twice and defence four times: 100, attacks of 30 in all and a
// defence of 5 give 100 + 60 + 20 = 180. An unknown weapon has 0.
int32_t PowerOfWeapon(int32_t weaponId) {
  const auto* weapon = ResourceLoader::ConfigSets()._configGameUnit.weapons.Find(weaponId);
  if (!weapon) return 0;
  return static_cast<int32_t>(weapon->hpFactor + 2 * SumOfAttacks(*weapon) +
                              static_cast<float>(4 * weapon->defenceVal));
}

int32_t PowerOfLevel(const path::LobbyTechCost& level) {
  // Each part is cut to a whole number before it is weighted, so attacks of 10.6 in all count as
  // 20 and not 21.
  return 4 * static_cast<int32_t>(level.dfFactor) + static_cast<int32_t>(level.hpFactor) +
         2 * static_cast<int32_t>(SumOfAttacks(level));
}

const path::LobbyTechCost* HighestLevelOf(int32_t weaponId) {
  const path::LobbyTechCost* last = nullptr;
  for (const auto& row : ResourceLoader::ConfigSets()._configLobbyTechCost) {
    // Takes the last matching row without comparing levels, so the table must list a weapon's
    // levels in rising order.
    if (row.weaponId == weaponId) last = &row;
  }
  return last;
}

std::string PowerText(int32_t weaponId, int32_t added) {
  const int32_t power = PowerOfWeapon(weaponId);
  const auto* highest = HighestLevelOf(weaponId);
  // Both numbers include the weapon's own power: 100 with 40 added and 112 at the highest level
  // show 140 and 212.
  return Format("[e0dbad]{0}[-][e7ba31](MAX{1})", UIManager::ChangeNumToFormatText(power + added),
                UIManager::ChangeNumToFormatText(power + (highest ? PowerOfLevel(*highest) : 0)));
}

std::string DefenceIconOf(int32_t weaponId) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  const auto* weapon = tables._configGameUnit.weapons.Find(weaponId);
  // The way goes from weapon to army type to defence type, and a gap at any step ends in an empty
  // name.
  const auto* kind = weapon ? tables._configArmy.armyTypeMap.Find(weapon->armyType) : nullptr;
  const auto* defence = kind ? tables._configTCombatDefenceType.Get(kind->defenceType) : nullptr;
  return defence ? defence->icon.Stored() : "";
}

void NoticeTechChange(int32_t techId) {
  if (GameUtils::IsInBattle()) Tell<ls::protocol::role::NoticeTechChangeReq>({.techId = techId});
}

}  // namespace kx
