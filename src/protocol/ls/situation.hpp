#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::situation {

// A territory is named by the code of its KeyPoint: column, row and kind of its centre in one number.

/// Who holds a territory: how the owner stands to the player and what kind of city is there. One byte has both.
struct TerritoryOwner {
  static constexpr int32_t TYPE_ARMY = 0;  // relations
  static constexpr int32_t TYPE_FRIEND = 1;
  static constexpr int32_t TYPE_MYSELF = 2;
  static constexpr int32_t TYPE_NATURE = 3;
  static constexpr int32_t TYPE_HOSTILENPC = 4;
  static constexpr int32_t TYPE_FRIENDNPC = 5;
  static constexpr int32_t TYPE_FRIENDARMYGROUP = 6;
  static constexpr int32_t TYPE_SYRRENDERS = 7;
  static constexpr int32_t TYPE_NEWBIE_SYRRENDERS = 8;

  static constexpr int32_t CITI_TYPE_NORMAL = 0;  // cities
  static constexpr int32_t CITY_TYPE_CAPITAL = 1;
  static constexpr int32_t CITY_TYPE_GANG = 2;
  static constexpr int32_t CITY_TYPE_MONUMENT = 3;
  static constexpr int32_t CITY_TYPE_MIRACLE = 4;
  static constexpr int32_t CITY_TYPE_SURRENDERS = 5;
  static constexpr int32_t CITY_TYPE_NEWBIE_SURRENDERS = 8;

  int32_t relation = 0;
  int32_t city = 0;

  static constexpr TerritoryOwner Of(uint8_t code) { return {code >> 4, code & 0x0F}; }
  constexpr uint8_t Code() const { return static_cast<uint8_t>(relation << 4 | city); }
};

/// Asks who holds the territories.
struct SituationDiagramReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5301);
  struct Data {};
};

/// A unit that carries victory points or gold.
struct WinPointUnitInfo {
  Text name;
  int32_t weapType = 0;  ///< unit type
  int32_t winPoint = 0;
  Text belong;
  Vector2D pos;  ///< logic units
};

/// Who holds the territories. One without an entry has no owner.
struct SituationDiagramRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5302);
  struct Data {
    Map<int32_t, uint8_t> cities;  ///< territory → see TerritoryOwner
    Map<MapObjId, WinPointUnitInfo> winPointUnits;
    Map<MapObjId, WinPointUnitInfo> goldUnits;
  };
};

/// Asks for the owner of one territory.
struct CityBelongInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5303);
  struct Data {
    int32_t terId = 0;
  };
};

/// The owner of one territory.
struct CityBelongInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5304);
  struct Data {
    int32_t terId = 0;
    Text cityName;
    Text roleName;
    Text gangName;
    int32_t curPlayerVoteVnt = 0;  ///< its votes in the running vote
  };
};

/// Asks how far the battle is; unused.
struct BattlefieldProgressReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5305);
  struct Data {};
};

/// How far the battle is.
struct BattlefieldProgressRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5306);
  struct Data {
    float progress = 0;
  };
};

/// Asks how long the battle lasts; unused.
struct BattlefieldInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5307);
  struct Data {};
};

/// How long the battle lasts.
struct BattlefieldInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5308);
  struct Data {
    int64_t restTime = 0;
    int32_t playerNum = 0;
    Text cue;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::situation
