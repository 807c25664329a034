#pragma once

#include "config/table.hpp"

namespace kx::path {

struct BuildingCostKey {
  int32_t battlefieldId = 0, buildingId = 0, level = 0;
};

/// A level of a building on one battlefield.
struct BuildingCost {
  int32_t battlefieldId = 0;
  int32_t buildingId = 0;  ///< its weapon id
  int32_t level = 0;
  int32_t modellevel = 0;  ///< which of its models
  int32_t costTime = 0;    ///< seconds
  float costMoney = 0;
  float costPeople = 0;
  /// Up to five goods and their counts; id 0: none.
  int32_t resIdKey1 = 0, numValue1 = 0, resIdKey2 = 0, numValue2 = 0, resIdKey3 = 0, numValue3 = 0, resIdKey4 = 0,
          numValue4 = 0, resIdKey5 = 0, numValue5 = 0;
  Text centerBuildingIds;
  Text centerBuildingLevels;
  Text premissBuildingIds;
  Text premissBuildingLevels;
  int32_t techId = 0;
  float maintainFee = 0;
  float desHp = 0;
  Text description;  ///< of this level
  Text levelUpRequirement;
  Text levelUpResult;  ///< "attribute|now|then#..."
  Text curResult;
  Text unLock;  ///< weapons or goods that this level brings: "id,id"
  int32_t score = 0;
  int32_t roleLevel = 1;
  float viewRadius = 0;
  float hpFactor = 0;
  float infantryFactor = 0;
  float vehicleFactor = 0;
  float armorFactor = 0;
  float buildFactor = 0;
  float airFactor = 0;
  float shipFactor = 0;
  float attackRange = 0;
  float defenceVal = 0;
  int32_t drop = 0;
  int32_t number = 0;
  int32_t portion = 0;
  int32_t winPoint = 0;
  float winPointProduct = 0;
  int32_t resMax = 0;
  int32_t rebuildTime = 0;  ///< seconds
  int32_t rebuildCost = 0;  ///< money
  int32_t dropId = 0;       ///< a `DropBean`, shown when it is hit
  Text rebuildResCost;      ///< "goods,count;goods,count"
  Text initCitySource;
  Text showName;
  int32_t buildDestroyTime = 0;

  BuildingCostKey key() const { return {battlefieldId, buildingId, level}; }
};
struct TBuildingCost : Table<BuildingCost> {};

struct CityProductRateKey {
  int32_t battlefieldId = 0, buildingId = 0, level = 0;
};

/// What a building yields and takes on one battlefield.
struct CityProductRate {
  int32_t battlefieldId = 0;
  int32_t buildingId = 0;  ///< its weapon id
  int32_t level = 0;
  float moneyRate = 0;
  float peopleRate = 0;
  int32_t costLeaderShip = 0;  ///< leadership that it takes
  int32_t territoryCredits = 0;
  int32_t scoreRate = 0;
  Text curEffect = "0";

  CityProductRateKey key() const { return {battlefieldId, buildingId, level}; }
};
struct TCityProductRate : Table<CityProductRate> {};

struct ArmyBuildingProductKey {
  int32_t battlefieldId = 0, buildingId = 0, level = 0;
};

/// How a building forms troops, by its level.
struct ArmyBuildingProduct {
  int32_t battlefieldId = 0;
  int32_t buildingId = 0;  ///< weapon id or army type of the building: readers ask by either
  int32_t level = 0;
  float costTime = 0;  ///< factor on the unit's own time
  float costMoney = 0;
  float costPeople = 0;
  float costNum = 0;
  /// Places for forming, filling up and training; 0: not yet open.
  int32_t buildQueue = 0, fillupQueue = 0, levelupQueue = 0;
  int32_t armyMaxLevel = 0;  ///< that troops can be trained to
  int32_t limit = 0;         ///< divided by the unit's `productRate`: the most that one order may ask for

  ArmyBuildingProductKey key() const { return {battlefieldId, buildingId, level}; }
};
struct TArmyBuildingProduct : Table<ArmyBuildingProduct> {};

/// What one unit costs.
struct ArmyProductCost {
  int32_t weaponId = 0;
  int32_t costTime = 0;
  float costMoney = 0;
  float costPeople = 0;
  int32_t goodsId = 0;  ///< taken from the stock
  int32_t num = 0;
  int32_t productRate = 0;

  int32_t key() const { return weaponId; }
};
struct TArmyProductCost : Table<ArmyProductCost> {};

struct ArmyOrganizationKey {
  int32_t battlefieldId = 0, armyLevel = 0;
};

/// The names and sizes of formations on one battlefield.
struct ArmyOrganization {
  int32_t battlefieldId = 0;
  int32_t armyLevel = 0;                ///< see `RoleLevel::establishment`
  Text armyWeave, navyWeave, airWeave;  ///< name of the formation, for each branch
  float lessLevel = 0;
  float moreLevel = 0;
  int32_t min = 0, max = 0;  ///< units in it, times the unit's `maxBuildNum`

  ArmyOrganizationKey key() const { return {battlefieldId, armyLevel}; }
};
struct TArmyOrganization : Table<ArmyOrganization> {};

/// A title of honour.
struct ArmyDesignation {
  int32_t id = 0;
  Text name = "0";
};
struct TArmyDesignation : Table<ArmyDesignation> {};

/// What making a weapon costs.
struct WeaponProductCost {
  int32_t goodsId = 0;  ///< the weapon
  int32_t num = 0;
  int32_t costTime = 0;                 ///< minutes
  float costMoney = 0, costPeople = 0;  ///< for each
  /// Up to five goods and their counts, for each.
  int32_t resId1 = 0, num1 = 0, resId2 = 0, num2 = 0, resId3 = 0, num3 = 0, resId4 = 0, num4 = 0, resId5 = 0, num5 = 0;
  int32_t blueprintId = 0;
  int32_t productRate = 0;  ///< see `WeaponBuildingProduct::limit`
  int32_t tech = 0;         ///< a `TechSecondType`

  int32_t key() const { return goodsId; }
};
struct TWeaponProductCost : Table<WeaponProductCost> {};

struct WeaponBuildingProductKey {
  int32_t battlefieldId = 0, buildingId = 0, level = 0;
};

/// How a building makes weapons, by its level.
struct WeaponBuildingProduct {
  int32_t battlefieldId = 0;
  int32_t buildingId = 0;  ///< weapon id or army type of the building: readers ask by either
  int32_t level = 0;
  float costTime = 0;
  float costMoney = 0;
  float costPeople = 0;
  float costRes = 0;
  float num = 0;
  int32_t buildQueue = 0;
  int32_t limit = 0;  ///< divided by the weapon's `productRate`: the most that one order may ask for

  WeaponBuildingProductKey key() const { return {battlefieldId, buildingId, level}; }
};
struct TWeaponBuildingProduct : Table<WeaponBuildingProduct> {};

/// What unlocking a weapon costs.
struct WeaponLockCost {
  int32_t goodsId = 0;  ///< the weapon
  int32_t costMoney = 0;
  int32_t resId1 = 0, num1 = 0, resId2 = 0, num2 = 0, resId3 = 0, num3 = 0;  ///< up to three goods and their counts
  bool defaultUnLock = false;

  int32_t key() const { return goodsId; }
};
struct TWeaponLockCost : Table<WeaponLockCost> {};

struct SupplyProductKey {
  int32_t battlefieldId = 0, buildingId = 0, level = 0, supplyId = 0;
};

/// What making supplies costs in a building, by its level.
struct SupplyProduct {
  int32_t battlefieldId = 0;
  int32_t buildingId = 0;  ///< weapon id or army type of the building: readers ask by either
  int32_t level = 0;
  int32_t supplyId = 0;    ///< the goods made
  int32_t outputRate = 0;  ///< the most that one order may ask for
  int32_t costTime = 0;
  float costMoney = 0;  ///< how many one money buys
  float costPeople = 0;
  /// Up to five goods and their counts.
  int32_t resId1 = 0, num1 = 0, resId2 = 0, num2 = 0, resId3 = 0, num3 = 0, resId4 = 0, num4 = 0, resId5 = 0, num5 = 0;
  int32_t queue = 0;  ///< places in the queue

  SupplyProductKey key() const { return {battlefieldId, buildingId, level, supplyId}; }
};
struct TSupplyProduct : Table<SupplyProduct> {};

}  // namespace kx::path
