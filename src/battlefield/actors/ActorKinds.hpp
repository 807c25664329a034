#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "battlefield/map/Common.hpp"
#include "protocol/common.hpp"

namespace kx {

namespace path {
struct ArmyOrganization;
}
namespace resouce::tech {
struct WeaponInfoBean;
}
using resouce::tech::WeaponInfoBean;

/// What can be said of a map object by its army type, its weapon type or its owner alone. `Actor` offers all of it
/// under its own name: `Actor::IsTroopTp(pick._armyType)`.
class ActorKinds {
 public:
  // Army types. The ranges share their ends: 300 is a troop, a ship and a centre, 400 a centre and a sub-building.
  static constexpr int32_t CITY = 301, MIRACLE = 308;
  static bool IsTroopTp(int32_t armyType) { return In(armyType, Common::ACTOR_TROOP_START, Common::ACTOR_TROOP_END); }
  static bool IsArmyTp(int32_t armyType) {
    return In(armyType, Common::ACTOR_TROOP_ARMY_START, Common::ACTOR_TROOP_ARMY_END);
  }
  static bool IsAirTp(int32_t armyType) {
    return In(armyType, Common::ACTOR_TROOP_AIR_START, Common::ACTOR_TROOP_AIR_END);
  }
  static bool IsTransportAirTp(int32_t armyType) { return armyType == 102 || armyType == 109; }
  static bool IsNavyTp(int32_t armyType) {
    return In(armyType, Common::ACTOR_TROOP_NAVY_START, Common::ACTOR_TROOP_NAVY_END);
  }
  static bool IsBuildingTp(int32_t armyType) {
    return In(armyType, Common::ACTOR_BUILD_START, Common::ACTOR_BUILD_END);
  }
  static bool IsCenterBuildingTp(int32_t armyType) {
    return In(armyType, Common::ACTOR_BUILD_CB_START, Common::ACTOR_BUILD_CB_END);
  }
  static bool IsSubBuildingTp(int32_t armyType) {
    return In(armyType, Common::ACTOR_BUILD_SUB_START, Common::ACTOR_BUILD_SUB_END);
  }
  static bool IsCity(int32_t armyType) { return armyType == CITY; }
  static bool IsMiracleTp(int32_t armyType) { return armyType == MIRACLE; }

  // Owners.
  static bool IsPlayerId(int64_t owner) { return MapObjId::Kind(owner) == MapObjId::ROLE; }
  static bool IsPlayerGangId(int64_t owner) { return MapObjId::isPlayerGang(owner); }
  static bool IsCampId(int64_t owner) { return MapObjId::Kind(owner) == MapObjId::CAMP; }
  static bool IsMyId(int64_t owner);
  static bool IsMyGangId(int64_t owner);
  /// Another role of the player's alliance, unless it has surrendered.
  static bool IsMyGangMemberId(int64_t owner, int64_t gangId);
  static bool IsMyCampId(int64_t owner);

  static bool MatchState(int32_t actorState, int32_t match) { return MapObjState::Has(actorState, match); }

  // Weapons.
  static constexpr int32_t SERVICE_ARMY = 1, SERVICE_NAVY = 2, SERVICE_AIR = 3;
  /// Null when the table has no such row.
  static const WeaponInfoBean* FindWeapon(int32_t weaponType);
  /// What it is for, and a word about it.
  static std::string DescribeWeapon(const WeaponInfoBean& weapon);
  static bool CanDamageTp(int32_t attackerWeapon, int32_t targetArmy);
  /// A building that is also a troop's base.
  static bool IsTroopBuilding(int32_t weaponId);
  /// The name of the weapon with this id, or "Unknown".
  static std::string GetArmyTypeString(int32_t nArmyType);

  // The size of a formation in the running battle.
  /// Null when the troop is too small for any, and for an unknown weapon, whose `serverType` (its service) is -1.
  static const path::ArmyOrganization* GetArmyOrganizationByArmyNum(int32_t num, int32_t weaponType,
                                                                    int32_t& serverType);
  static int32_t GetLevelByArmyNum(int32_t num, int32_t weaponType);
  /// "Battalion", "Squadron"…; empty when there is none.
  static std::string GetLevelNameByArmyNum(int32_t num, int32_t weaponType);

  // As texts: "12.5".
  static std::string MapObjIdToString(const MapObjId& id);
  static std::optional<MapObjId> TryParseMapObjId(std::string_view text);
  static std::string ArmyTypeToString(const ArmyType& type);
  static std::optional<ArmyType> TryParseArmyType(std::string_view text);

 private:
  static bool In(int32_t value, int32_t first, int32_t last) { return value >= first && value <= last; }
};

}  // namespace kx
