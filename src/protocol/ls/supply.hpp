#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::supply {

/// Asks which troops a city can supply. GangSupplyListRes answers for one of an alliance.
struct SupplyListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1101);
  struct Data {
    MapObjId id;
  };
};

/// A troop's supplies, strength and officer.
struct ArmySupplyBean {
  MapObjId id;
  int32_t weaponType = 0;  ///< unit type
  Text name;
  Text roleName;
  int32_t food = 0;
  int32_t maxfood = 0;
  int32_t bullet = 0;
  int32_t maxbullet = 0;
  int32_t fuel = 0;
  int32_t maxfuel = 0;
  int32_t armyLevel = 1;
  int32_t officerType = 0;  ///< 0: none
  int32_t num = 0;          ///< healthy units
  int32_t woundedNum = 0;

  /// One of its supplies is below a fifth of what it can carry.
  bool IsShort() const { return food < maxfood * 0.2 || bullet < maxbullet * 0.2 || fuel < maxfuel * 0.2; }
};

/// A city's stores and the troops it can supply.
struct SupplyListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1102);
  struct Data {
    MapObjId id;
    int32_t food = 0;
    int32_t bullet = 0;
    int32_t fuel = 0;
    bool aliesAutoSwitch = true;  ///< it supplies allies by itself too
    List<ArmySupplyBean> myList;
    List<ArmySupplyBean> alliesList;
  };
};

/// Sets both switches of a city's supply.
struct SupplySwitchReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1103);
  struct Data {
    MapObjId id;
    bool autotoggle = true;     ///< supply allies by itself
    bool airdropToggle = true;  ///< air drops supply allies too
  };
};

/// The switches as they stand.
struct SupplySwitchRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1104);
  struct Data {
    MapObjId id;
    bool autotoggle = true;
    bool airdropToggle = true;
  };
};

/// Supplies troops from a city. RequestRes answers.
struct MultiSupplyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1105);
  struct Data {
    MapObjId srcId;
    List<MapObjId> armyList;
  };
};

/// Supplies a ship; unused.
struct ShipSupplyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1106);
  struct Data {
    MapObjId id;
  };
};

/// Whether the ship is supplied.
struct ShipSupplyRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1107);
  struct Data {
    int32_t code = 0;
  };
};

/// The stores of an alliance's city and the troops it can supply.
struct GangSupplyListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1108);
  struct Data {
    MapObjId id;
    int32_t food = 0;
    int32_t bullet = 0;
    int32_t fuel = 0;
    bool aliesAutoSwitch = true;  ///< it supplies allies by itself too
    bool airDropSwitch = true;    ///< its air drops supply allies too
    List<ArmySupplyBean> myList;
    List<ArmySupplyBean> alliesList;
  };
};

/// Drops supplies from one city over another.
struct StartSpecialSupplyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1109);
  struct Data {
    bool aliesToggle = true;  ///< for allies' troops there too
    MapObjId srcId;
    MapObjId dstId;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::supply
