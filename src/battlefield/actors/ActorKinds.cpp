/*
 * Answers questions about owners, weapons and army types from bare numbers, without needing an
 * actor. It looks them up in the config tables and asks the managers for the player's own ids and
 * for diplomacy. Where a table has no match, the answer is a plain fallback such as false, null or
 * level 1. Level and level name both rest on GetArmyOrganizationByArmyNum, and both dotted forms
 * are read back by ParseDotted.
 */
#include "battlefield/actors/ActorKinds.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

/// The two numbers of "12.5".
template <class Record, class First>
std::optional<Record> ParseDotted(std::string_view text) {
  // "12.5" gives 12 and 5. Without a dot, or when TryParse refuses either part, there is no
  // result.
  const size_t dot = text.find('.');
  if (dot == std::string_view::npos) return {};
  const auto first = TryParse<First>(text.substr(0, dot));
  const auto second = TryParse<int32_t>(text.substr(dot + 1));
  if (!first || !second) return {};
  // Filled by position: the number before the dot goes to the record's first place.
  return Record{*first, *second};
}

}  // namespace

bool ActorKinds::IsMyId(int64_t owner) { return owner == PlayerManager::Instance()->MainPlayer()._id; }

bool ActorKinds::IsMyGangId(int64_t owner) {
  return IsPlayerGangId(owner) && owner == PlayerManager::Instance()->MainPlayer()._ganId;
}

bool ActorKinds::IsMyGangMemberId(int64_t owner, int64_t gangId) {
  // The player himself is no member in this sense, nor is an owner whose relation is Surrender.
  return IsPlayerId(owner) && !IsMyId(owner) && IsMyGangId(gangId) &&
         DiplomacyManager::Instance()->GetDiplomacy(owner, gangId, 0) != DiplomacyType::Surrender;
}

bool ActorKinds::IsMyCampId(int64_t owner) {
  return IsCampId(owner) && MapObjId::Camp(owner) == PlayerManager::Instance()->MainPlayer()._campId;
}

const WeaponInfoBean* ActorKinds::FindWeapon(int32_t weaponType) {
  return ResourceLoader::ConfigSets()._configGameUnit.weapons.Find(weaponType);
}

std::string ActorKinds::DescribeWeapon(const WeaponInfoBean& weapon) {
  return Format("{0}\n{1}", weapon.description, weapon.explain);
}

bool ActorKinds::CanDamageTp(int32_t attackerWeapon, int32_t targetArmy) {
  const path::CombatArmyType* target = ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(targetArmy);
  const WeaponInfoBean* weapon = FindWeapon(attackerWeapon);
  if (!target || !weapon) return false;
  // The order is that of defenceType, which counts from 1: type 3 reads factors[2], the
  // armorFactor. Moving an entry would change who can damage whom.
  const std::array factors = {weapon->infantryFactor, weapon->vehicleFactor, weapon->armorFactor, weapon->buildFactor,
                              weapon->airFactor,      weapon->shipFactor,    weapon->subFactor};
  return In(target->defenceType, 1, factors.size()) && factors[target->defenceType - 1] > 0.001f;
}

bool ActorKinds::IsTroopBuilding(int32_t weaponId) {
  const auto* weapon = ResourceLoader::ConfigSets().GetConfig<path::TCombatWeaponInfo>().Get(weaponId);
  return weapon && weapon->transformType == 1;
}

std::string ActorKinds::GetArmyTypeString(int32_t nArmyType) {
  const WeaponInfoBean* weapon = FindWeapon(nArmyType);
  return weapon ? weapon->name.Get() : "Unknown";
}

const path::ArmyOrganization* ActorKinds::GetArmyOrganizationByArmyNum(int32_t num, int32_t weaponType,
                                                                       int32_t& serverType) {
  const WeaponInfoBean* weapon = FindWeapon(weaponType);
  // Written on every path, with -1 for an unknown weapon, because the callers below pass in a
  // variable without a value.
  serverType = weapon ? weapon->serviceType : -1;
  if (!weapon) return nullptr;
  const path::ArmyOrganization* found = nullptr;
  for (const path::ArmyOrganization& row : ResourceLoader::ConfigSets()._configArmyOriganization) {
    // The last match wins, so a battlefield's rows have to stand by rising min. With maxBuildNum
    // 100 and rows of min 0, 1 and 3, a num of 300 passes 0 and 100 but not 300, and gets the
    // second row. A num of 0 passes none of them. The product is taken in 64 bits, as it may not
    // fit into 32.
    if (row.battlefieldId == GameLobbyManager::CurrentBattlefield() && int64_t{row.min} * weapon->maxBuildNum < num)
      found = &row;
  }
  return found;
}

int32_t ActorKinds::GetLevelByArmyNum(int32_t num, int32_t weaponType) {
  int32_t service;
  const path::ArmyOrganization* row = GetArmyOrganizationByArmyNum(num, weaponType, service);
  return row ? row->armyLevel : 1;
}

std::string ActorKinds::GetLevelNameByArmyNum(int32_t num, int32_t weaponType) {
  int32_t service;
  const path::ArmyOrganization* row = GetArmyOrganizationByArmyNum(num, weaponType, service);
  // Null stands for an unknown weapon as well as for a number below every row.
  if (!row) return {};
  if (service == SERVICE_ARMY) return row->armyWeave;
  if (service == SERVICE_NAVY) return row->navyWeave;
  return service == SERVICE_AIR ? row->airWeave.Get() : "";
}

std::string ActorKinds::MapObjIdToString(const MapObjId& id) { return Format("{0}.{1}", id.owner, id.instance); }

std::optional<MapObjId> ActorKinds::TryParseMapObjId(std::string_view text) {
  // The owner needs 64 bits, the instance 32; this reads what MapObjIdToString writes.
  return ParseDotted<MapObjId, int64_t>(text);
}

std::string ActorKinds::ArmyTypeToString(const ArmyType& type) {
  return Format("{0}.{1}", type.weapType, type.orgaType);
}

std::optional<ArmyType> ActorKinds::TryParseArmyType(std::string_view text) {
  return ParseDotted<ArmyType, int32_t>(text);
}

}  // namespace kx
