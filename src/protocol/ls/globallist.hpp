#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/login.hpp"

namespace kx::ls::protocol::globallist {

/// Asks for all bookmarks.
struct PointMarkReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2001);
  struct Data {};
};

/// A named bookmark on the map. Ids are unique among the personal ones and among the alliance's.
struct PointMark {
  static constexpr int32_t Friendly = 1;  // labels
  static constexpr int32_t Hostile = 2;
  static constexpr int32_t Other = 3;

  int32_t id = 0;
  Text name;
  int32_t label = 0;  ///< 0: none
  Vector2D pos;       ///< logic units
  Text description;
  bool isGangMark = true;  ///< the alliance shares it
};

/// All bookmarks, personal and shared.
struct PointMarkRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2002);
  struct Data {
    List<PointMark> marks;
  };
};

/// Changes a bookmark.
struct PointMarkReviseReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2003);
  struct Data {
    int32_t id = 0;
    bool isGangMark = true;
    Text name;
    int32_t label = 0;
    Text description;
  };
};

/// The bookmark as it is stored now.
struct PointMarkReviseRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2004);
  struct Data {
    int32_t retCode = 0;
    int32_t id = 0;
    bool isGangMark = true;
    Text name;
    int32_t label = 0;
    Text description;
  };
};

/// Deletes a bookmark.
struct PointMarkDeleteReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2005);
  struct Data {
    int32_t id = 0;
    bool isGangMark = true;
  };
};

/// Whether the bookmark is gone.
struct PointMarkDeleteRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2006);
  struct Data {
    int32_t retCode = 0;
    int32_t id = 0;
    bool isGangMark = true;
  };
};

/// Sets a bookmark.
struct PointMarkAddReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2007);
  struct Data {
    bool isGangMark = true;
    Text name;
    int32_t label = 0;
    Vector2D pos;  ///< logic units
    Text description;
  };
};

/// The new bookmark as it is stored.
struct PointMarkAddRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2008);
  struct Data {
    int32_t retCode = 0;
    int32_t id = 0;
    bool isGangMark = true;
    Text name;
    int32_t label = 0;
    Vector2D pos;  ///< logic units
    Text description;
  };
};

/// Asks for the player's areas.
struct CityListAreaReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2009);
  struct Data {};
};

/// The figure that goes with a building's activity.
struct BuildShowInfo {
  static constexpr int32_t Time = 1;  // types
  static constexpr int32_t Progress = 2;
  static constexpr int32_t Loading = 3;
  static constexpr int32_t Produce = 4;
  static constexpr int32_t Transport = 5;
  static constexpr int32_t Gain = 6;

  int32_t type = 0;
  int32_t value1 = 0;  ///< seconds, a count, or the first of "value1/value2"
  int32_t value2 = 0;
};

/// What a building is doing.
struct BuildState {
  static constexpr int32_t Normal = 1;
  static constexpr int32_t Building = 2;
  static constexpr int32_t Destroying = 3;
  static constexpr int32_t LevelUping = 4;
  static constexpr int32_t Pacifying = 5;
  static constexpr int32_t Abandon = 6;
  static constexpr int32_t Returning = 7;
  static constexpr int32_t Rebuilging = 8;
  static constexpr int32_t RebuildMiracle = 9;
  static constexpr int32_t Produceing = 10;
  static constexpr int32_t Transporting = 11;
  static constexpr int32_t Formationing = 12;
  static constexpr int32_t Supplying = 13;
  static constexpr int32_t Augmenting = 14;
  static constexpr int32_t Repairing = 15;
  static constexpr int32_t WasDestroyed = 16;
  static constexpr int32_t Fighting = 17;

  int32_t state = 0;
  BuildShowInfo show;

  /// The activity's name, as its icon bears it. An unknown one goes by its number.
  std::string Name() const;
};

/// A centre building in the city list.
struct CityListAreaCenter {
  MapObjId id;
  int32_t weapType = 0;  ///< unit type
  Text name;
  int32_t level = 0;
  Vector2D pos;       ///< logic units
  int32_t state = 0;  ///< bits, see MapObjState
  bool isCapital = false;
  BuildState buildState;
  bool isProtected = false;
};

/// An area in the city list.
struct CityListArea {
  static constexpr int32_t City = 1;  // types
  static constexpr int32_t Gang = 2;
  static constexpr int32_t NoOwner = 3;

  int32_t type = 0;
  List<CityListAreaCenter> centers;
};

/// The player's areas.
struct CityListAreaRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2010);
  struct Data {
    List<CityListArea> areas;
  };
};

/// Asks for the annexes of a centre building.
struct CityListAnnexeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2011);
  struct Data {
    MapObjId id;
  };
};

/// A building that belongs to a centre building.
struct AnnexeInfo {
  MapObjId id;
  int32_t weapType = 0;  ///< unit type
  Text name;
  int32_t level = 0;
  Vector2D pos;       ///< logic units
  int32_t state = 0;  ///< bits, see MapObjState
  BuildState buildState;
};

/// The annexes of a centre building.
struct CityListAnnexeRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2012);
  struct Data {
    MapObjId id;
    List<AnnexeInfo> builds;
  };
};

/// Asks for the army groups.
struct ArmyListGroupListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2013);
  struct Data {};
};

/// One of the player's army groups.
struct ArmyGroup {
  static constexpr int32_t NoGroup = 0;
  static constexpr int32_t Group1 = 1;
  static constexpr int32_t Group2 = 2;
  static constexpr int32_t Group3 = 3;
  static constexpr int32_t Group4 = 4;
  static constexpr int32_t Group5 = 5;

  int32_t id = 0;
  int32_t armynum = 0;
};

/// The army groups from 0 to 5, in this order.
struct ArmyListGroupListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2014);
  struct Data {
    List<ArmyGroup> groups;
  };
};

/// Asks for the armies of a group.
struct ArmyListGroupArmyListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2015);
  struct Data {
    int32_t id = 0;  ///< -1: all armies
  };
};

/// The line that goes with an army's activity.
struct ArmyShowInfo {
  static constexpr int32_t Supplying = 1;  // types
  static constexpr int32_t Augmenting = 2;
  static constexpr int32_t BeLoading = 3;  ///< the army is aboard a transport
  static constexpr int32_t LoadingNum = 4;

  int32_t type = 0;
  Text value1;
  bool foodLess = false;
  bool bulletLess = false;
  bool fuelLess = false;
};

/// What an army is doing.
struct ArmyState {
  static constexpr int32_t Supplying = 1;
  static constexpr int32_t Augmenting = 2;
  static constexpr int32_t Loading = 3;
  static constexpr int32_t Move = 14;
  static constexpr int32_t Waiting = 15;
  static constexpr int32_t Fighting = 16;

  int32_t state = 0;
  ArmyShowInfo show;

  /// The activity's name, as its icon bears it. An unknown one goes by its number.
  std::string Name() const;
};

/// An army in a group.
struct GroupArmy {
  MapObjId id;
  int32_t weapType = 0;  ///< unit type
  Text name;
  int32_t level = 0;
  Vector2D pos;         ///< logic units
  int32_t officer = 0;  ///< the officer's row, if there is one
  int32_t state = 0;    ///< bits, see MapObjState
  ArmyState armyState;
  int32_t num = 0;  ///< strength
};

/// The armies of a group.
struct ArmyListGroupArmyListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2016);
  struct Data {
    int32_t id = 0;
    List<GroupArmy> armies;
  };
};

/// Puts an army into a group.
struct ArmyListArmyToGroupReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2017);
  struct Data {
    MapObjId id;
    int32_t group = 0;  ///< 0: out of its group
  };
};

/// Whether the army changed its group.
struct ArmyListArmyToGroupRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2018);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    int32_t group = 0;
  };
};

/// Asks for the areas with the queues of their buildings.
struct BuildCityListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2019);
  struct Data {};
};

/// A queue of a centre building.
struct QueueState {
  int32_t idleNum = 0;  ///< free places
  int32_t state = 0;    ///< 0: the building has such a queue
};

/// A centre building with its queues.
struct CityAreaCenter {
  MapObjId id;
  int32_t weapType = 0;  ///< unit type
  Text name;
  int32_t level = 0;
  Vector2D pos;       ///< logic units
  int32_t state = 0;  ///< bits, see MapObjState
  bool isCapital = false;
  BuildState buildState;
  bool isProtected = false;
  QueueState buildQueue;
  QueueState armamentQueue;
  QueueState armyQueue;
  int32_t isMaxLevel = 0;  ///< 1: cannot be raised further
};

/// An area with its centre buildings.
struct CityList {
  int32_t type = 0;  ///< as in CityListArea
  List<CityAreaCenter> centers;
};

/// The areas with the queues of their buildings.
struct BuildCityListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2020);
  struct Data {
    List<CityList> citys;
  };
};

/// Asks for the buildings of a city.
struct BuildListInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2021);
  struct Data {
    MapObjId id;  ///< its centre building
  };
};

/// The process that a building runs.
struct CurrBuildState {
  int32_t type = 0;       ///< a constant of MapObjState; 0: none
  int64_t tatalTime = 0;  ///< ms
  int64_t restTime = 0;   ///< when it ends: server clock, ms
};

/// A building of a city, with the price of its next level.
struct CurrBuildInfo {
  int32_t id = 0;
  Text name;
  int32_t level = 0;
  int32_t currHp = 0;
  int32_t maxHp = 0;
  int32_t isProduce = 0;  ///< 1: producing
  CurrBuildState currState;
  int32_t weapType = 0;  ///< unit type
  int32_t state = 0;     ///< bits, see MapObjState
  MapObjId mapObjId;
  int32_t campId = 0;
  int64_t gangId = 0;
  Vector2D pos;  ///< logic units
  int32_t money = 0;
  Map<int32_t, int32_t> ress;  ///< goods id → amount
  List<army::UnLockCondition> conditions;
};

/// A postponed building operation.
struct WaitQueueBean {
  int32_t type = 0;      ///< a constant of MapObjState
  int32_t weapType = 0;  ///< unit type
  Vector2D pos;          ///< the slot it keeps, logic units
  MapObjId mapObjId;     ///< the building, unless it is still to be built
};

/// The buildings of a city, what can be built there, and the means at hand.
struct BuildListInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2022);
  struct Data {
    Vector2D pos;
    Map<int32_t, login::ResInfo> ress;  ///< by goods id
    List<army::CreateUnitInfo> createUnitInfoList;
    Map<MapObjId, CurrBuildInfo> currBuildInfoMap;  ///< the centre building too
    List<WaitQueueBean> waitQueue;
    int32_t queueMax = 0;        ///< places in the waiting queue
    int64_t queueEndTime = 0;    ///< until when it is bought: server clock, ms
    int32_t gangIsHasQueue = 0;  ///< 1: the alliance has a waiting queue
    int32_t money = 0;
  };
};

/// Asks for the country's summary.
struct NationalInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2023);
  struct Data {};
};

/// A producing building of the country.
struct OutputBuildingInfo {
  int32_t weapType = 0;  ///< unit type; 2038 is a high-grade farm
  Text key;              ///< its label
  int32_t value = 0;     ///< an hour
  Vector2D pos;          ///< logic units
  MapObjId buildingId;
  int32_t state = 0;  ///< bits, see MapObjState
};

/// The country's summary.
struct NationalInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2024);
  struct Data {
    int32_t areaNum = 0;
    int32_t gangCityNum = 0;
    List<OutputBuildingInfo> outputBuildingList;
  };
};

/// Takes an entry out of a waiting queue.
struct BuildDelQueueReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2025);
  struct Data {
    MapObjId centerBuildingId;
    int32_t type = 0;   ///< the entry's type
    int32_t index = 0;  ///< its place, from 0
  };
};

/// The waiting queue without the entry.
struct BuildDelQueueRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2026);
  struct Data {
    List<WaitQueueBean> waitQueue;
  };
};

/// Asks for all cities with their stocks.
struct CityAndResReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2027);
  struct Data {};
};

/// A city with its stocks.
struct CityBean {
  static constexpr int32_t MyCity = 2005;  // types
  static constexpr int32_t GangCity = 2023;
  static constexpr int32_t eChief = 1;  // duties
  static constexpr int32_t eDeputyChief = 2;
  static constexpr int32_t eMember = 3;

  MapObjId id;
  int32_t type = 0;
  Text name;
  Map<int32_t, login::ResInfo> resMap;  ///< by goods id
  List<int32_t> affiliatedBuilds;
  List<login::TerInfo> terBuildIdSet;
  int32_t level = 0;
  Vector2D pos;                ///< logic units
  int32_t isCapital = 0;       ///< 1: it is
  int32_t isInProtection = 0;  ///< 1: it is
  MapObjId transportId;        ///< its business building; instance 0: none
  int32_t cityState = 1;       ///< 0: it can be neither protected nor made the capital
  int32_t state = 0;           ///< bits, see MapObjState
  int32_t gangMember = 0;      ///< the player's duty in the alliance that owns it
};

/// A building that produces a resource for a city.
struct OutputInfo2 {
  Text key;           ///< its label
  int32_t value = 0;  ///< an hour
  Vector2D pos;       ///< logic units
  MapObjId buildingId;
  int32_t weapType = 0;  ///< unit type
  int32_t state = 0;     ///< bits, see MapObjState
};

/// The buildings that produce one resource.
struct ResOutputInfo2 {
  List<OutputInfo2> outputs;
};

/// What produces a city's resources.
struct CityOutputInfo2 {
  Text name;                            ///< the city's
  Map<int32_t, ResOutputInfo2> resMap;  ///< by goods id
};

/// What happened to the stocks of an alliance's city.
struct GangLogInfo {
  int64_t time = 0;  ///< ms since 1970
  int32_t type = 0;
  int32_t template_ = 0;              ///< number of the text
  List<login::LogProperty> paramMap;  ///< what replaces its {0}, {1}…
};

/// All cities with their stocks, and what produces them.
struct CityAndResRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2028);
  struct Data {
    List<CityBean> cityList;
    Map<MapObjId, CityOutputInfo2> cityOutputs;
    List<GangLogInfo> gangLogList;
  };
};

/// How an operation on a city or building went.
struct InternalAffairsRequestRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2029);
  struct Data {
    int32_t code = 0;
    int32_t type = 0;     ///< number of the text to show
    List<Text> pramList;  ///< what replaces its {0} and {1}
  };
};

/// Centre buildings with news.
struct InternalAffairsRedRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2030);
  struct Data {
    List<MapObjId> centerBuildingIdList;
  };
};

/// Asks whether a business building can be used.
struct CityAndResCheckReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2031);
  struct Data {
    MapObjId buildingId;
  };
};

/// Whether the business building can be used.
struct CityAndResCheckRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2032);
  struct Data {
    int32_t code = 0;  ///< 0: yes; else a row of TCombatResultCode
  };
};

/// Renames a city. RequestRes answers with 557 or 558 for success.
struct BuildingRenamedReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2033);
  struct Data {
    MapObjId buildingId;
    Text name;
  };
};

/// A purchase has arrived.
struct BuySuccessRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 2034);
  struct Data {
    int32_t state = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::globallist
