#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::login {

// Maps by resource are keyed by goods: 1 money, 2 people, 3 steel, 5 rubber, 8 oil.
// A building is named by the `instance` of its MapObjId.

/// Where the role is. Comes after the battle login.
struct SynRoleView {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 301);
  struct Data {
    int64_t roleId = 0;
    MapId mapId;
    ViewParam view;
  };
};

/// Shows the battlefield for the first time. The server answers with the objects in view.
struct EnterWorld {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 302);
  struct Data {
    ViewParam view;
  };
};

/// Unused.
struct Logout {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 303);
  struct Data {};
};

/// A district of a city.
struct TerInfo {
  int32_t centerBuildingId = 0;
  List<int32_t> affiliatedBuilds;

  bool Has(int32_t building) const { return building == centerBuildingId || affiliatedBuilds.Contains(building); }
};

/// A city's stock of one resource.
struct ResInfo {
  int32_t num = 0;
  int32_t rate = 0;  ///< growth
  int32_t max = 0;   ///< what the city can store
};

/// A city of the role.
struct CityInfo {
  MapObjId id;
  int32_t type = 0;
  Text name;
  Map<int32_t, ResInfo> resMap;    ///< by resource
  List<int32_t> affiliatedBuilds;  ///< what belongs to the city itself
  List<TerInfo> terBuildIdSet;     ///< the districts
  int32_t level = 0;

  /// Whether the building stands in the city or in one of its districts.
  bool Has(int32_t building) const {
    return affiliatedBuilds.Contains(building) ||
           std::ranges::any_of(terBuildIdSet, [=](const TerInfo& district) { return district.Has(building); });
  }
};

/// The role's state of one policy.
struct PolicyInfo {
  int64_t lastUseTime = 0;
  int32_t level = 0;
  int64_t endTime = 0;  ///< server clock, in milliseconds; 0 or less for no end

  bool IsOver(int64_t serverTime) const { return endTime > 0 && endTime < serverTime; }
};

/// Who the role is on this battlefield and what it owns.
struct SynRoleInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 304);
  struct Data {
    int64_t roleId = 0;
    Text roleName;
    int32_t level = 0;
    Text rank;              ///< a title
    int32_t curXp = 0;      ///< within the level
    int32_t maxXp = 0;      ///< completes the level
    int32_t capitalId = 0;  ///< the capital's instance; 0 or less for none
    Text capitalName;
    int32_t money = 0;
    int32_t moneyRate = 0;
    int32_t diamond = 0;
    int32_t crystal = 0;
    bool haveTers = true;  ///< holds territory
    int32_t curArmyNum = 0;
    int32_t maxArmyNum = 0;
    int32_t curLeaderPower = 0;
    int32_t maxLeaderPower = 0;
    int64_t totalPrize = 0;  ///< of the prize pool
    List<CityInfo> cities;
    int32_t vip = 0;                       ///< VIP level
    Map<int32_t, PolicyInfo> policyInfos;  ///< by policy id
    int32_t currPolicyPoint = 0;
    int32_t maxPolicyPoint = 0;
    int32_t campId = 0;
  };
};

/// Fills a placeholder of a log's text.
struct LogProperty {
  Text key;    ///< the placeholder
  Text value;  ///< a text or text key, or several of them joined by "|"
};

/// An event that the battlefield noted for a role or an alliance.
struct Log {
  int32_t id = 0;
  Text time;  ///< as people read it
  Text title;
  bool isRead = true;
  int32_t template_ = 0;       ///< row of the log template table
  List<LogProperty> paramMap;  ///< the first two are the place on the map

  static constexpr int32_t Transport = 1;
  static constexpr int32_t Trade = 2;
  static constexpr int32_t Battle = 3;
  static constexpr int32_t System = 4;
};

/// The events of one kind.
struct LogList {
  int32_t type = 0;  ///< a role's kinds are 1 to 4, an alliance's lie above
  Text typeName;
  List<Log> logs;

  static constexpr int32_t Transport = 1;
  static constexpr int32_t Trade = 2;
  static constexpr int32_t Battle = 3;
  static constexpr int32_t System = 4;
};

/// All logs of the role.
struct SynRoleLog {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 305);
  struct Data {
    int64_t roleId = 0;
    Map<int32_t, LogList> logListMap;  ///< by kind
  };
};

/// One more log.
struct UpdateRoleLog {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 306);
  struct Data {
    int64_t roleId = 0;
    int32_t type = 0;
    Log log;
  };
};

/// Marks a log as read.
struct ReadRoleLog {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 307);
  struct Data {
    int64_t roleId = 0;
    int32_t id = 0;
  };
};

/// Deletes logs of the role.
struct DelRoleLogReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 308);
  struct Data {
    List<int32_t> ids;
  };
};

/// What was deleted.
struct DelRoleLogRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 309);
  struct Data {
    List<int32_t> ids;
  };
};

/// Asks for the alliance's logs of one kind.
struct GangLogListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 310);
  struct Data {
    int64_t gangId = 0;
    int32_t type = 0;
  };
};

/// The alliance's logs of one kind.
struct GangLogListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 311);
  struct Data {
    int64_t gangId = 0;
    int32_t type = 0;
    List<Log> logs;
  };
};

/// Deletes logs of the alliance.
struct DelGangRoleLogReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 312);
  struct Data {
    int64_t gangId = 0;
    List<int32_t> ids;
  };
};

/// What was deleted.
struct DelGangRoleLogRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 313);
  struct Data {
    List<int32_t> ids;
  };
};

/// A source of income or expense.
struct OutputInfo {
  Text key;           ///< its name
  int32_t value = 0;  ///< below 0 for an expense
  Vector2D pos;       ///< where it stands
};

/// Where a city's income of one resource comes from.
struct ResOutputInfo {
  List<OutputInfo> outputs;
};

/// Where a city's income comes from.
struct CityOutputInfo {
  Text name;
  Map<int32_t, ResOutputInfo> resMap;  ///< by resource
};

/// Asks where the role's income comes from.
struct RoleDetailInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 314);
  struct Data {};
};

/// Where the role's income comes from.
struct RoleDetailInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 315);
  struct Data {
    int64_t roleId = 0;
    List<OutputInfo> moneyOutput;              ///< of the whole country
    Map<int32_t, CityOutputInfo> cityOutputs;  ///< by the city's instance
  };
};

/// Unused.
struct ClientInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 316);
  struct Data {
    Text deviceId;
    Text deviceName;
    Text networkType;
    Text osName;
    Text osVersion;
    Text clientVersion;
  };
};

/// Asks where the map data of a battlefield lies. Sent from the lobby, before the battle scene loads.
struct MapDataURLReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 318);
  struct Data {
    int32_t battlefieldId = 0;  ///< row of the battlefield table
  };
};

/// The root address of the map data; its last segment is the data's version.
struct MapDataURLRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 319);
  struct Data {
    Text urlPrefix;
  };
};

/// New amounts of what the role owns.
struct SynRoleInfoDynamic {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 320);
  struct Data {
    Map<int32_t, int32_t> infos;  ///< by the keys below; what is missing stays

    static constexpr int32_t DIAMOND = 1;
    static constexpr int32_t GOLD = 2;
    static constexpr int32_t MONEY = 3;  ///< of the battlefield
    static constexpr int32_t CRYSTAL = 4;
    static constexpr int32_t VIP = 5;
  };
};

/// Asks what the role's troop limit is made of.
struct TroopsMaxLimitReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 321);
  struct Data {};
};

/// A city's part in the troop limit.
struct TroopsCityInfo {
  Text name;
  int32_t weaponType = 0;  ///< the city's army type
  int32_t level = 0;
  Vector2D position;  ///< logic units
};

/// What the role's troop limit is made of.
struct TroopsMaxLimitRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 322);
  struct Data {
    int32_t totalArmy = 0;
    int32_t level = 0;       ///< the role's battle level
    int32_t levelValue = 0;  ///< troops for the level
    int32_t cityNum = 0;
    int32_t cityValue = 0;  ///< troops for the cities
    int32_t step = 0;       ///< troops for each city that has reached `limitLevel`
    int32_t limitLevel = 0;
    List<TroopsCityInfo> cityList;
  };
};

/// Asks about the study of leadership.
struct LeaderMaxLimitReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 323);
  struct Data {};
};

/// A city that can give resources to the study of leadership.
struct StudyCityInfo {
  MapObjId id;
  Text name;
  bool isCapital = true;
  int32_t level = 0;
  float steel = 0;
  float rubber = 0;
  float oil = 0;
  float totalResource = 0;  ///< what it can hold
  float currentResource = 0;
};

/// The state of the study, and the experience that a unit of each resource gives.
struct LeaderMaxLimitRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 324);
  struct Data {
    float fortuneScale = 0;
    float steelScale = 0;
    float rubberScale = 0;
    float oilScale = 0;
    int32_t totalLeader = 0;
    int32_t battleLeader = 0;  ///< leadership for the battle level
    int32_t studyLeader = 0;   ///< the study's level
    int32_t exp = 0;           ///< within that level
    int32_t battleLevel = 0;
    double fortune = 0;  ///< money that the role can give
    List<StudyCityInfo> studyCityList;
  };
};

/// Spends resources on the study of leadership.
struct StudyLeaderReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 325);
  struct Data {
    MapObjId id;        ///< the city that gives all but the money; owner and instance 0 for none
    float fortune = 0;  ///< money
    float steel = 0;
    float rubber = 0;
    float oil = 0;
  };
};

/// The state of the study after that.
struct StudyLeaderRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 326);
  struct Data {
    int32_t totalLeader = 0;
    int32_t battleLeader = 0;  ///< leadership for the battle level
    int32_t studyLeader = 0;   ///< the study's level
    int32_t exp = 0;           ///< within that level
    int32_t battleLevel = 0;
    double fortune = 0;       ///< money left
    StudyCityInfo studyCity;  ///< the city that gave
  };
};

/// Asks which daily events of the battlefield wait for the player.
struct LogicRedSignReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 327);
  struct Data {};
};

/// Which do.
struct LogicRedSignRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 328);
  struct Data {
    Map<int32_t, bool> sign;  ///< 0 check-in, 1 the day's result, 2 battle package
  };
};

/// Tells the battle that the role learned something in the lobby.
struct LogicSyncReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 329);
  struct Data {
    int32_t type = 0;  ///< 0 a policy, 1 a technology
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::login
