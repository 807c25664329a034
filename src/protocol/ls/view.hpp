#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::view {

// Three prefixes run through these records: cur is the amount now and max its limit, normal a base value, and ext
// (also as an ending) the signed bonus on top of either.

/// Asks for what the selection bar shows of an object.
struct ShortcutInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 852);
  struct Data {
    MapObjId targetId;
  };
};

/// One attribute of a troop, as texts.
struct PostBoy {
  static constexpr int32_t Morale = 2;  // keys
  static constexpr int32_t Food = 3;
  static constexpr int32_t Fuel = 4;
  static constexpr int32_t Bullet = 5;
  static constexpr int32_t Kills = 24;

  int32_t key = 0;
  int32_t type = 0;  ///< 1 shows value1, 2 "value1/value2", others value3
  Text value1;       ///< the amount
  Text value2;       ///< its maximum
  Text value3;       ///< hours that a supply lasts, or empty

  std::string DisplayText() const;
};

/// What the selection bar shows of an object.
struct ShortcutInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 853);
  struct Data {
    MapObjId targetId;
    MapObjId assignedTargetId;  ///< what the troop is ordered to attack; (0, 0): nothing
    Text name;
    List<PostBoy> attrs;    ///< troops only
    int32_t plusLevel = 0;  ///< of the officer
    Vector2D flagPoint;     ///< where the tutorial plants its flag, logic units
    int32_t flagType = 0;
    Text roleName;
    Text gangName;
    int32_t techLevel = 1;  ///< of the unit type; hidden below 1, like the quality
    int32_t techQuality = 0;
  };
};

/// Asks what a supply factory can make.
struct SupplyProductListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 856);
  struct Data {
    MapObjId id;
  };
};

/// A kind of supplies that a factory can make.
struct SupplyProductItem {
  int32_t goodsId = 0;    ///< 101 food, 102 fuel, 103 ammunition
  float costTime = 0;     ///< minutes for one
  int32_t costMoney = 0;  ///< how many one money makes
  int32_t num = 0;
};

/// The queue of a supply factory. Times are seconds.
struct SupplyQueueInfo {
  MapObjId factoryId;
  int32_t totalTime = 0;     ///< left for the whole queue
  int32_t curTime = 0;       ///< left for the first entry
  int32_t curTotalTime = 0;  ///< the first entry altogether
  List<int32_t> buildList;   ///< goods ids
  List<int32_t> numList;     ///< how many of each
};

/// What a supply factory can make, its queue and the means at hand.
struct SupplyProductListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 857);
  struct Data {
    MapObjId id;
    List<SupplyProductItem> itemList;
    int32_t money = 0;
    int32_t food = 0;
    int32_t bullet = 0;
    int32_t fuel = 0;
    SupplyQueueInfo queueinfo;
  };
};

/// Asks for all details of an object.
struct CLMapObjInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 872);
  struct Data {
    MapObjId id;
  };
};

/// The attack values against each kind of target.
struct PAttackInfo {
  int32_t curInfantryAttack = 0;
  int32_t maxInfantryAttack = 0;
  int32_t extInfantryAttack = 0;
  int32_t curVehicleAttack = 0;
  int32_t maxVehicleAttack = 0;
  int32_t extVehicleAttack = 0;
  int32_t curArmorAttack = 0;
  int32_t maxArmorAttack = 0;
  int32_t extArmorAttack = 0;
  int32_t curBuildingAttack = 0;
  int32_t maxBuildingAttack = 0;
  int32_t extBuildingAttack = 0;
  int32_t curShipAttack = 0;
  int32_t maxShipAttack = 0;
  int32_t extShipAttack = 0;
  int32_t curAirAttack = 0;
  int32_t maxAirAttack = 0;
  int32_t extAirAttack = 0;
};

/// The defence value and its bonus.
struct PDefenceInfo {
  int32_t normalDefense = 0;
  int32_t extDefense = 0;
};

/// What only a troop has.
struct PArmedForcesInfo {
  int32_t officerId = 0;           ///< the instance of its MapObjId, whose owner is the role
  int32_t officerPrototypeId = 0;  ///< the officer's row; below 1: none
  int32_t officerRankId = 0;
  int32_t officerEnhanceLevel = 0;
  int32_t curUnits = 0;
  int32_t maxUnits = 0;
  int32_t extUnits = 0;
  float normalMoveSpeed = 0;
  float extMoveSpeed = 0;
  int32_t normalRange = 0;
  int32_t extRange = 0;
  int32_t normalViewRadius = 0;
  int32_t extViewRadius = 0;
  int32_t normalBuildTime = 0;
  int32_t extBuildTime = 0;
  int32_t normalRepairTime = 0;
  int32_t extRepairTime = 0;
  int32_t curCarryFood = 0;
  int32_t maxCarryFood = 0;
  int32_t extCarryFood = 0;
  int32_t curCarryFuel = 0;
  int32_t maxCarryFuel = 0;
  int32_t extCarryFuel = 0;
  int32_t curCarryBullet = 0;
  int32_t maxCarryBullet = 0;
  int32_t extCarryBullet = 0;
  int32_t normalCostFood = 0;  ///< an hour
  int32_t extCostFood = 0;
  int32_t normalCostOil = 0;  ///< an hour
  int32_t extCostOil = 0;
  int32_t normalCostBullet = 0;  ///< an hour
  int32_t extCostBullet = 0;
  float foodTime = 0;    ///< hours that it lasts
  float bulletTime = 0;  ///< likewise
  float fuelTime = 0;    ///< likewise
  bool hasCarrierInfo = false;
  Map<int32_t, int32_t> carrierInfo;  ///< unit type → units carried
  bool hasStorageInfo = false;
  Map<int32_t, int32_t> storage;  ///< goods id → amount
  int32_t loads = 0;              ///< its own weight when carried
  int32_t maxLoad = 0;            ///< what it can carry
  int32_t sumHp = 0;
  int32_t woundedNum = 0;
  int32_t killNum = 0;
  int32_t extMaxLoad = 0;
};

/// What every building has. Times are seconds.
struct PCommonBuildingInfo {
  Text attributionName;      ///< the owner
  Text attributionNamePrev;  ///< the owner before
  int32_t curDurability = 0;
  int32_t maxDurability = 0;
  int32_t extDurability = 0;
  int32_t range = 0;
  int32_t rangeExt = 0;
  int32_t viewRadius = 0;
  int32_t viewRadiusExt = 0;
  int32_t buildTime = 0;
  int32_t buildTimeExt = 0;
  int32_t upgradeTime = 0;
  int32_t upgradeTimeExt = 0;
  int32_t repairTime = 0;
  int32_t repairTimeExt = 0;
};

/// Goods in a store.
struct PStorageItem {
  int32_t goodsId = 0;
  int32_t curNum = 0;
  int32_t maxNum = 0;  ///< -1: no limit
};

/// What only a centre building or city has. Products and costs are for an hour.
struct PCenterBuildingInfo {
  bool isCapital = false;
  int32_t leadershipCost = 0;
  int32_t populationProduct = 0;
  int32_t populationProductExt = 0;
  int32_t moneyProduct = 0;
  int32_t moneyProductExt = 0;
  int32_t curTotalPopulation = 0;
  int32_t curTotalMoney = 0;
  int32_t buildingMaintainCost = 0;
  int32_t buildingMaintainCostExt = 0;
  int32_t storageMaintainCost = 0;
  int32_t storageMaintainCostExt = 0;
  int32_t victory = 0;
  int32_t victoryLimit = 0;
  float victoryProduct = 0;
  bool hasStorageInfo = false;
  List<PStorageItem> storage;
  int64_t remainProtectTime = 0;  ///< seconds
};

/// What only a production building has.
struct PExtProduceBuildingInfo {
  int32_t product = 0;  ///< an hour
  int32_t productExt = 0;
  int32_t curStore = 0;
  int32_t maxStore = 0;
  int32_t extStore = 0;
};

/// All details of an object. The lists hold at most one record, by the kind of object.
struct LCMapObjInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 873);

  static constexpr uint8_t Army = 1;  // types
  static constexpr uint8_t Building = 2;
  static constexpr uint8_t CenterBuilding = 3;

  struct Data {
    uint8_t type = 0;
    Text name;
    int32_t weaponId = 0;  ///< unit type
    int32_t level = 0;
    int32_t maxLevel = 0;
    List<PNBuff> buffList;
    PAttackInfo attackInfo;
    PDefenceInfo defenceInfo;
    List<PArmedForcesInfo> armedForces;             ///< of a troop
    List<PCommonBuildingInfo> commonBuildingInfo;   ///< of any building
    List<PCenterBuildingInfo> centerBuildingInfo;   ///< of a centre building
    List<PExtProduceBuildingInfo> resBuildingInfo;  ///< of a production building
  };
};

/// Asks how a city is protected.
struct ProtectSystemInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 925);
  struct Data {
    int32_t sceneId = 0;  ///< the battle
    MapObjId id;
  };
};

/// An item that protects a city.
struct ProtectItemInfo {
  int32_t goodsId = 0;
  int32_t num = 0;    ///< in stock
  int32_t curCd = 0;  ///< seconds until it can be used again
  int32_t maxCd = 0;  ///< seconds
};

/// How a city is protected, and what could protect it.
struct ProtectSystemInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 926);
  struct Data {
    int32_t sceneId = 0;
    MapObjId id;
    int64_t remainTime = 0;  ///< seconds; 0: unprotected
    List<ProtectItemInfo> itemList;
    int32_t retCode = 0;
    int32_t diamond = 0;
    Map<int32_t, int32_t> freeNumMap;  ///< goods id → free uses left
  };
};

/// Protects a city with an item.
struct ProtectSystemBuyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 927);
  struct Data {
    int32_t sceneId = 0;  ///< the battle
    MapObjId id;
    bool isNeedBuy = true;  ///< buy it with diamonds; else it is in stock or free
    int32_t goodsId = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::view
