#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::army {

/// Founds a city or a stronghold on the picked object.
struct CreateCenterBuildingReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 700);
  struct Data {
    int32_t type = 0;  ///< unit type: 2005 a city, 2006 a stronghold
    MapObjId targetId;
  };
};

/// What one unit of an army type costs.
struct ArmyResBean {
  ArmyType armyType;
  int32_t requireMoney = 0;
  int32_t requirePeople = 0;
  int32_t requireSteel = 0;
};

/// A city as the server describes it.
struct City {
  MapObjId id;
  int32_t type = 0;
  Vector2D pos;
  Text name;
  int32_t money = 0;
  int32_t people = 0;
  int32_t steel = 0;
  int32_t artResId = 0;
  float viewRadius = 0;
  float coliRadius = 0;
  uint8_t aiType = 0;
  Set<ArmyResBean> armyTypes;
  FightAttrs fightAttr;
};

/// How the founding of a city went.
struct CreateCityRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 701);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    City city;
  };
};

/// Asks for one city.
struct ReqCityInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 702);
  struct Data {
    MapObjId id;
  };
};

/// Cities, pushed.
struct SynCityInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 703);
  struct Data {
    Map<MapObjId, City> cities;
  };
};

/// The old way to place a building; unused.
struct CreateBuild {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 704);
  struct Data {
    MapObjId cityId;
    int32_t type = 0;
    Text name;
    Vector2D pos;
  };
};

/// How the placing went.
struct CreateBuildRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 705);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    MapObjId cityId;
    int32_t type = 0;
  };
};

/// Asks for one building; unused.
struct BuildInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 706);
  struct Data {
    MapObjId id;
  };
};

/// One building with the army types it offers.
struct BuildInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 707);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    int32_t type = 0;
    Text name;
    Set<ArmyResBean> armyTypes;
    FightAttrs fightAttr;
  };
};

/// Forms a new troop, or adds units to one in the base.
struct CreateArmy {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 708);
  struct Data {
    MapObjId factoryId;
    int32_t type = 0;  ///< army type
    Text name;         ///< sent empty
    int32_t num = 0;
    MapObjId id;  ///< (0, 0) for a new troop
  };
};

/// Whether the forming was queued.
struct CreateArmyRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 709);
  struct Data {
    int32_t retCode = 0;
    MapObjId factoryId;
    MapObjId id;
    int32_t type = 0;
  };
};

/// Takes an entry out of a base's troop queue.
struct CancelCreateArmy {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 710);
  struct Data {
    MapObjId factoryId;
    int32_t type = 0;   ///< the entry's army type
    int32_t index = 0;  ///< 0 is in production
  };
};

/// Whether the entry is gone.
struct CancelCreateArmyRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 711);
  struct Data {
    int32_t retCode = 0;
    MapObjId factoryId;
  };
};

/// Asks which troops a building can form.
struct BuildListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 712);
  struct Data {
    MapObjId factoryId;
  };
};

/// The production queue of a building. The first entry is in production.
struct QueueInfo {
  MapObjId factoryId;
  int32_t disconnect = 0;    ///< 1: connected, the first entry runs; anything else: it stands still
  int64_t totalTime = 0;     ///< ms until the whole queue is done
  int64_t curTime = 0;       ///< ms left of the first entry
  int64_t curTotalTime = 0;  ///< ms the first entry takes altogether
  List<int32_t> buildList;   ///< army types or goods ids, one an entry
  int32_t maxQueueCount = 0;
  List<float> buildListNum;  ///< how many of each

  /// How many ms the first entry has run.
  int64_t ElapsedTime() const { return curTotalTime > curTime ? curTotalTime - curTime : 0; }
};

/// One army type that a building can form. Costs are for one unit.
struct CreateArmyInfo {
  int32_t type = 0;
  int32_t money = 0;
  int32_t people = 0;
  int32_t goodsId = 0;  ///< the weapon it consumes
  int32_t goodsNum = 0;
  float time = 0;           ///< seconds
  int32_t armyLevel = 0;    ///< the new troop's level
  bool unLock = true;       ///< it can be formed
  int32_t unLockLevel = 0;  ///< the building level that unlocks it
};

/// The troops a building can form, its queue and the means at hand.
struct BuildListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 713);
  struct Data {
    int32_t retCode = 0;
    MapObjId factoryId;
    int32_t factoryLevel = 0;
    QueueInfo queueinfo;
    List<int32_t> queueinfoLevel;  ///< one level an entry of the queue
    List<CreateArmyInfo> buildList;
    int32_t money = 0;
    int32_t people = 0;
    Map<int32_t, int32_t> ress;  ///< goods id → amount
  };
};

/// Asks for the names of troops; unused.
struct ReqArmyGroup {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 714);
  struct Data {
    Set<MapObjId> ids;
  };
};

/// A troop's name and number.
struct NameBean {
  Text name;
  int32_t number = 0;
};

/// The names of troops.
struct ArmyGroupRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 715);
  struct Data {
    Map<MapObjId, NameBean> infos;
  };
};

/// Asks for one troop; unused.
struct ArmyInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 716);
  struct Data {
    MapObjId id;
  };
};

/// One troop.
struct ArmyInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 717);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    ArmyType type;
    Text name;
    Text roleName;
    int32_t number = 0;
    uint8_t aiType = 0;
    bool holdState = true;
    FightAttrs fightAttr;
  };
};

/// Asks whether a troop still exists; unused.
struct CheckArmyExistReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 718);
  struct Data {
    MapObjId id;
  };
};

/// Whether a troop still exists.
struct CheckArmyExistRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 719);
  struct Data {
    MapObjId id;
    bool exit = true;  ///< it exists
  };
};

/// Sends a troop into a troop base.
struct EnterReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 720);
  struct Data {
    MapObjId srcid;
    MapObjId dstid;
  };
};

/// Whether the troop may enter.
struct EnterRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 721);
  struct Data {
    int32_t code = 0;
    MapObjId srcid;
    MapObjId dstid;
  };
};

/// Sends troops out of a base, or expels them.
struct UnloadReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 722);
  struct Data {
    MapObjId depotId;
    List<MapObjId> downList;
    int32_t type = 0;  ///< 1 out onto the map, 2 expelled
  };
};

/// Whether the troops left.
struct UnloadRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 723);
  struct Data {
    int32_t code = 0;
    bool downAll = true;
    List<MapObjId> srcidList;
    MapObjId dstid;
  };
};

/// Asks what a base or carrier holds.
struct StockInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 724);
  struct Data {
    MapObjId mapObjId;
  };
};

/// One troop held in a base or carrier.
struct StockBean {
  MapObjId id;
  Text roleName;
  Text name;
  int32_t number = 0;
  int32_t loads = 0;
  ArmyType type;
  FightAttrs fightAttr;
  int32_t food = 0;
  int32_t maxfood = 0;
  int32_t bullet = 0;
  int32_t maxbullet = 0;
  int32_t fuel = 0;
  int32_t maxfuel = 0;
  int32_t armyLevel = 1;
  int32_t currHp = 0;
  int32_t maxHp = 0;
  int32_t currCapacity = 0;
  int32_t maxCapacity = 0;  ///< below 1: not a carrier
  int32_t curNum = 0;
  int64_t time = 0;  ///< larger ones come first in lists
  bool isNew = false;
  int32_t woundedNum = 0;
};

/// The troops and supplies in a base or carrier.
struct StockInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 725);
  struct Data {
    int32_t code = 0;
    MapObjId mapObjId;
    int32_t curLoad = 0;
    int32_t maxLoad = 0;
    List<StockBean> loadList;        ///< troops of its owner
    List<StockBean> alliesLoadList;  ///< troops of allies
    float peopleFactor = 0;          ///< share of the price that disbanding gives back
    float moneyFactor = 0;           ///< likewise
    float steelFactor = 0;           ///< likewise, of the weapons
    bool autoSortie = true;          ///< its troops sally forth on their own
    bool alliesEnter = true;
    int32_t buildingLevel = 0;
    QueueInfo queueinfo;
    int32_t food = 0;
    int32_t fuel = 0;
    int32_t bullet = 0;
  };
};

/// Has a troop capture a city or building.
struct OccupyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 726);
  struct Data {
    MapObjId srcid;
    MapObjId dstid;
  };
};

/// Whether the capture began.
struct OccupyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 727);
  struct Data {
    int32_t code = 0;
    MapObjId srcid;
    MapObjId dstid;
  };
};

/// Asks for the resources of a city.
struct CityResInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 728);
  struct Data {
    MapObjId cityId;
  };
};

/// The stocks, rates and belongings of a city.
struct CityResInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 729);
  struct Data {
    MapObjId cityId;
    Text name;
    int32_t people = 0;
    int32_t money = 0;
    int32_t res = 0;
    int32_t peopleRate = 0;
    int32_t moneyRate = 0;
    int32_t resRate = 0;
    int32_t food = 0;
    int32_t maxfood = 0;
    int32_t bullet = 0;
    int32_t maxbullet = 0;
    int32_t fuel = 0;
    int32_t maxfuel = 0;
    int32_t maintain = 0;
    int32_t village = 0;
    int32_t stronghold = 0;
    int32_t oilfield = 0;
    int32_t mine = 0;
  };
};

/// Asks for the resources of a village.
struct VillageResInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 730);
  struct Data {
    MapObjId id;
  };
};

/// The stocks and rates of a village.
struct VillageResInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 731);
  struct Data {
    MapObjId id;
    Text name;
    Text cityName;
    int32_t peopleRate = 0;
    int32_t moneyRate = 0;
    int32_t resRate = 0;
    int32_t food = 0;
    int32_t maxfood = 0;
    int32_t bullet = 0;
    int32_t maxbullet = 0;
    int32_t fuel = 0;
    int32_t maxfuel = 0;
    int32_t money = 0;
    int32_t resource = 0;
    int32_t maintain = 0;
  };
};

/// Asks which cities a village can belong to.
struct VillageOwnerInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 732);
  struct Data {
    MapObjId id;
  };
};

/// A city that a village can belong to.
struct OwnerCityInfo {
  MapObjId id;
  Text name;
  int32_t level = 0;
  int32_t distance = 0;
  int32_t affiliated = 0;
};

/// The village's city and the ones it can belong to.
struct VillageOwnerInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 733);
  struct Data {
    MapObjId id;
    MapObjId curCityId;  ///< the owner; compare by value with the listed ones
    List<OwnerCityInfo> cities;
  };
};

/// Gives a village to another city.
struct VillageOwnerChangeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 734);
  struct Data {
    MapObjId id;
    MapObjId oldCityId;  ///< (0, 0) when it has none
    MapObjId newCityId;
  };
};

/// Whether the village changed its city.
struct VillageOwnerChangeRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 735);
  struct Data {
    int32_t code = 0;
  };
};

/// Asks for one troop with its supplies; unused.
struct ArmyStateInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 746);
  struct Data {
    MapObjId id;
  };
};

/// A buff on a troop.
struct ArmyBuffBean {
  int32_t type = 0;
  int32_t curTime = 0;
};

/// One troop with its supplies and buffs.
struct ArmyStateInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 747);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    ArmyType type;
    Text name;
    Text roleName;
    int32_t number = 0;
    uint8_t aiType = 0;
    bool holdState = true;
    FightAttrs fightAttr;
    int32_t food = 0;
    int32_t maxfood = 0;
    int32_t bullet = 0;
    int32_t maxbullet = 0;
    int32_t fuel = 0;
    int32_t maxfuel = 0;
    int32_t money = 0;
    List<ArmyBuffBean> buffList;
  };
};

/// A running process of a map object.
struct Process {
  MapObjState type;
  int32_t curTime = 0;
  int32_t totalTime = 0;
};

/// A running process, pushed.
struct SynProcessRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 760);
  struct Data {
    MapObjId id;
    Process info;
  };
};

/// Cancels a running process of a map object.
struct CancelProcessReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 761);
  struct Data {
    int32_t type = 0;  ///< the process, see ProcessToCancel
    MapObjId id;
  };
};

/// Whether the process was cancelled.
struct CancelProcessRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 762);
  struct Data {
    int32_t code = 0;
    MapObjId id;
  };
};

/// Repairs a building.
struct StartRepairReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 763);
  struct Data {
    MapObjId targetId;
  };
};

/// Whether the repair began.
struct RepairRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 764);
  struct Data {
    int32_t code = 0;
    MapObjId targetId;
  };
};

/// Asks what can be built at a place; unused, see BuildBuildingListReq.
struct CreateBuildingListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 765);
  struct Data {
    Vector2D pos;
  };
};

/// Whether a kind can be built.
struct ToBuildState {
  static constexpr int32_t can = 1;
  static constexpr int32_t cannot = 2;
  static constexpr int32_t locked = 3;  ///< see the conditions

  int32_t value = 0;
};

/// What an unlock condition asks for.
struct UnLockType {
  static constexpr int32_t build = 1;    ///< a building of a level
  static constexpr int32_t science = 2;  ///< a technology of a level
  static constexpr int32_t roleRank = 3;
  static constexpr int32_t armamentLock = 4;  ///< the weapon must be unlocked for a price

  int32_t value = 0;
};

/// One condition for building a kind or reaching a level.
struct UnLockCondition {
  UnLockType type;
  int32_t id = 0;  ///< a unit type for a building, a node of the technology tree for a technology
  int32_t level = 0;
  bool state = true;  ///< it is met
};

/// One kind of building or unit that can be made, with its price.
struct CreateUnitInfo {
  int32_t type = 0;     ///< unit type
  int32_t goodsId = 0;  ///< the product, in manufacture lists
  ToBuildState state;
  int32_t money = 0;
  int32_t people = 0;
  float time = 0;              ///< seconds for one
  Map<int32_t, int32_t> ress;  ///< goods id → amount
  List<UnLockCondition> conditions;
  int32_t currnum = 0;  ///< how many there are
  int32_t maxnum = 0;   ///< how many there may be
  int32_t productNum = 0;
  int32_t blueprintId = 0;
  int32_t blueprintCanUseNum = 0;

  bool IsOffered() const { return state.value == ToBuildState::can && currnum < maxnum; }
};

/// What can be built around a centre building, and the means at hand.
struct BuildingListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 766);
  struct Data {
    Vector2D pos;
    int32_t money = 0;
    int32_t people = 0;
    Map<int32_t, int32_t> ress;  ///< goods id → amount
    List<CreateUnitInfo> createUnitInfoList;
  };
};

/// Places a building on a free slot. The new map object is the only answer.
struct CreateCommonBuildingReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 767);
  struct Data {
    int32_t type = 0;  ///< unit type
    Vector2D pos;      ///< the slot's position, logic units
  };
};

/// Asks what the next level of a building costs.
struct CommonBuildLevelupInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 768);
  struct Data {
    MapObjId id;
  };
};

/// The price of a building's next level and the means at hand.
struct CommonBuildLevelUpInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 769);
  struct Data {
    MapObjId id;
    int32_t level = 0;  ///< now; the upgrade goes one higher
    int32_t maxlevel = 0;
    List<UnLockCondition> conditions;
    int32_t money = 0;
    int32_t people = 0;
    int32_t time = 0;            ///< seconds
    Map<int32_t, int32_t> ress;  ///< goods id → amount
    int32_t currMoney = 0;
    int32_t currPeople = 0;
    Map<int32_t, int32_t> currReses;  ///< goods id → amount
  };
};

/// Raises a building by one level.
struct UpgradeBuildingReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 770);
  struct Data {
    MapObjId targetId;
  };
};

/// Demolishes a building.
struct DestroyBuildingReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 771);
  struct Data {
    MapObjId targetId;
  };
};

/// Asks for an object's details as texts; unused, see CLMapObjInfoReq.
struct MapObjInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 772);
  struct Data {
    MapObjId targetId;
  };
};

/// A labelled text.
struct Property {
  Text key;
  Text value;
};

/// Labelled texts under a title.
struct GroupProperty {
  Text title;
  List<Property> properties;
};

/// An object's details as texts.
struct MapObjInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 773);
  struct Data {
    MapObjId id;
    int32_t type = 0;
    Text name;
    List<GroupProperty> attrs;
  };
};

/// Asks how research stands.
struct TechOverViewReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 774);
  struct Data {};
};

/// How research stands.
struct TechOverViewRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 775);
  struct Data {
    Map<int32_t, int32_t> techPoints;  ///< aspect → points in it
    TechStudyBean techStudyBean;
    TechStudyState curTechStudyState;  ///< an id without a technology: nothing is studied
  };
};

/// Stops the study of a technology.
struct CancelCurTechReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 776);
  struct Data {
    int32_t id = 0;
  };
};

/// Whether the study stopped.
struct CancelCurTechRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 777);
  struct Data {
    int32_t code = 0;
    int32_t id = 0;
  };
};

/// Asks for the tree of one aspect.
struct TechTreeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 778);
  struct Data {
    int32_t firstId = 0;  ///< the aspect
  };
};

/// How far the nodes of a tree are studied.
struct TechTreeRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 779);
  struct Data {
    Map<int32_t, TechStudyState> owedTechTree;  ///< node → state; a missing node is locked
  };
};

/// Studies a technology.
struct StudyTechReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 780);
  struct Data {
    int32_t id = 0;
  };
};

/// Whether the study began.
struct StudyTechRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 781);
  struct Data {
    int32_t code = 0;
    int32_t id = 0;
  };
};

/// Collects the resources at a map object.
struct CollectionResourceReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 782);
  struct Data {
    MapObjId targetId;
  };
};

/// What was collected at one object.
struct ResourceCollectAttr {
  MapObjId targetId;
  int32_t resId = 0;
  int32_t num = 0;
};

/// What was collected, object by object.
struct CollectionResourceRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 783);
  struct Data {
    List<ResourceCollectAttr> listResult;
  };
};

/// Asks whether a node of the tree can be studied.
struct CheckStudyTechReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 785);
  struct Data {
    int32_t secondId = 0;  ///< the node
  };
};

/// A node's state and the means to study it.
struct CheckStudyTechRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 786);
  struct Data {
    TechStudyState curTechStudyState;
    int32_t currMoney = 0;
    int32_t currPeople = 0;
    Map<int32_t, int32_t> currReses;  ///< goods id → amount
    int32_t curYear = 0;
    int32_t curTechers = 0;
  };
};

/// Asks for the blueprints that can be copied; unused.
struct CopyBlueprintViewReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 787);
  struct Data {
    int64_t roleId = 0;
  };
};

/// One blueprint, with the price of a copy and of the weapon built from it.
struct BlueprintInfo {
  int32_t id = 0;
  Text name;
  int32_t currnum = 0;
  int32_t unlockType = 0;
  int32_t copynum = 0;
  Text declaration;
  int32_t blue_costmoney = 0;
  int32_t blue_costTechPeople = 0;
  int32_t blue_costtime = 0;
  int32_t armamentArmyType = 0;
  int32_t armament_costmoney = 0;
  int32_t armament_costpeople = 0;
  Map<int32_t, int32_t> armament_ress;  ///< goods id → amount
  int32_t armament_costtime = 0;
};

/// The blueprints of one army type.
struct BlueClassification {
  int32_t armyType = 0;
  Text armyTypeName;
  List<BlueprintInfo> blueprints;
};

/// The blueprints that can be copied.
struct CopyBlueprintViewRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 788);
  struct Data {
    int32_t money = 0;
    int32_t techPeople = 0;
    Map<int32_t, BlueClassification> classification;  ///< by army type
    QueueInfo queueinfo;
  };
};

/// Copies a blueprint; unused.
struct CopyBlueprintReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 789);
  struct Data {
    int32_t id = 0;
  };
};

/// A queue, pushed.
struct QueueInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 790);
  struct Data {
    QueueInfo info;
  };
};

/// Takes an entry out of a factory's queue.
struct CancelQueueReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 791);
  struct Data {
    MapObjId factoryId;
    GoodsType goodsType;  ///< 1 supplies, 3 weapons
    int32_t type = 0;     ///< the entry's goods id
    int32_t index = 0;    ///< 0 is in production
  };
};

/// Asks what a factory can make.
struct ManufactureInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 792);
  struct Data {
    MapObjId factoryId;
  };
};

/// Until when a technology is free.
struct FreeLimitTechData {
  int64_t endTime = 0;  ///< server clock, ms
};

/// What a factory can make, its queue and the means at hand.
struct ManufactureInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 793);
  struct Data {
    MapObjId factoryId;
    List<CreateUnitInfo> amyList;
    bool amyFlag = true;
    List<CreateUnitInfo> navyList;
    bool navyFlag = true;
    List<CreateUnitInfo> airList;
    bool airFlag = true;
    QueueInfo queueinfo;
    int32_t money = 0;
    int32_t people = 0;
    Map<int32_t, int32_t> ress;                      ///< goods id → amount: resources and finished goods
    Map<int32_t, FreeLimitTechData> freeLimitTechs;  ///< goods id → the end of its free time
  };
};

/// Has a factory make goods.
struct ManufactureReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 794);
  struct Data {
    MapObjId factoryId;
    GoodsType goodsType;  ///< 1 supplies, 3 weapons
    int32_t type = 0;     ///< goods id
    int32_t goodsNum = 0;
  };
};

/// Unlocks a weapon for a factory, against its price.
struct UnlockWeaponReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 795);
  struct Data {
    MapObjId factoryId;
    int32_t weaponId = 0;  ///< goods id
  };
};

/// Whether the weapon is unlocked.
struct UnlockWeaponRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 796);
  struct Data {
    int32_t code = 0;
    MapObjId factoryId;
    int32_t weaponId = 0;  ///< goods id
  };
};

/// Asks for the transport lines of a city.
struct TransportListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 798);
  struct Data {
    MapObjId tradeId;  ///< its trade centre
  };
};

/// One line in a city's list.
struct TransportListItemInfo {
  MapObjId id;
  Text destName;         ///< the other end
  bool single = true;    ///< runs once
  int32_t interval = 0;  ///< hours between two runs
  int32_t leftTime = 0;  ///< seconds
  TransType transType;
  TransStatus status;
};

/// The lines that leave and reach a city.
struct TransportListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 799);
  struct Data {
    int32_t code = 0;
    Text cityName;
    int32_t currTransLines = 0;
    int32_t maxTransLines = 0;
    List<TransportListItemInfo> sendList;
    List<TransportListItemInfo> receiveList;
  };
};

/// Removes a line.
struct TransListItemDelReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 800);
  struct Data {
    MapObjId tradeCenterId;
    MapObjId lineId;
  };
};

/// Asks what a line carries.
struct TransListItemDetailReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 801);
  struct Data {
    MapObjId tradeCenterId;
    MapObjId lineId;
  };
};

/// Goods on an existing line.
struct TransportListItemDetail {
  Text name;
  GoodsType type;
  float unitWeight = 0;
  int32_t totalCount = 0;
  int32_t leftCount = 0;  ///< still to be delivered
};

/// What a line carries.
struct TransportListItemDetailRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 802);
  struct Data {
    int32_t currWeight = 0;
    int32_t totalWeight = 0;
    int32_t rate = 0;  ///< hours between two runs, below 0: runs once
    List<TransportListItemDetail> goodsList;
  };
};

/// Asks for the cities a line can join. Each flag asks for one of the lists.
struct PlayerCityListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 803);
  struct Data {
    bool isMyCity = true;
    bool isGangCity = true;
    bool isAllCity = true;
    bool isAllies = true;
    MapObjId tradeId;  ///< the trade centre it starts from
  };
};

/// A city that a transport line can start from or lead to.
struct PlayerCityListItem {
  Text roleNname;  ///< its owner
  MapObjId cityId;
  Text name;
  bool isTrade = true;  ///< a line can start here
  ArmyType type;
  int32_t cityLevel = 0;
  Text roleIcon;
  bool surrender = true;  ///< the owner has surrendered
  bool capital = true;
};

/// The cities a line can join.
struct PlayerCityListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 804);
  struct Data {
    List<PlayerCityListItem> myCities;
    List<PlayerCityListItem> alliesCities;
    List<PlayerCityListItem> gangCities;
    List<PlayerCityListItem> allCities;
    MapObjId cityId;  ///< the one to offer first
  };
};

/// Goods put on a new line.
struct TransportAddItem {
  int32_t goodsId = 0;
  int32_t num = 0;
};

/// Adds a line. RequestRes answers.
struct TransportLineAddReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 805);
  struct Data {
    MapObjId srcCityId;
    MapObjId destCityId;
    int32_t rate = 0;  ///< hours between two runs, 1 to 72; -1: runs once
    TransPath transPath;
    List<TransportAddItem> goodsList;
  };
};

/// Asks for the figures of a line to be.
struct TransportGetLineInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 806);
  struct Data {
    MapObjId srcCityId;
    MapObjId destCityId;
    bool destValid = true;  ///< destCityId is given
    bool showGoods = true;  ///< ask for the goods at the source too
  };
};

/// Goods at a line's source.
struct TransportGoodsInfo {
  int32_t goodsId = 0;
  int32_t goodsType = 0;  ///< as in GoodsType
  Text goodsName;
  int32_t num = 0;
  float weight = 0;  ///< not used: the goods table has the load factor
};

/// The figures of a line to be. Negative ones are unknown.
struct TransportGetLineInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 807);
  struct Data {
    MapObjId srcCityId;
    MapObjId destCityId;
    int32_t money = 0;
    int32_t currTransLineCount = 0;
    int32_t totalTransLineCount = 0;
    int32_t distence = 0;  ///< seconds of travel
    int32_t weightMax = 0;
    TransPath transPath;
    List<TransportGoodsInfo> goodsList;  ///< empty when not asked for
  };
};

/// Asks for the orders of a market; the order book is unused.
struct TradeOrderListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 808);
  struct Data {
    MapObjId marketId;
    TradeOrderType type;
  };
};

/// An order in a market's book.
struct TradeOrderListItem {
  int32_t id = 0;
  int32_t goodsId = 0;
  float price = 0;
  int32_t number = 0;
  bool canArrive = true;
  RelationType relationship;
  SafeType isSafe;
  int32_t exchangeTime = 0;
  int32_t leftTime = 0;
  Text cityPlayerName;
  Text cityName;
  Text groupName;
  MapObjId marketId;  ///< where it stands
};

/// The orders of a market.
struct TradeOrderListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 809);
  struct Data {
    TradeOrderType type;
    MapObjId marketId;
    Text cityName;
    int32_t money = 0;
    Map<int32_t, int32_t> goodsStack;  ///< goods id → amount
    int32_t transMax = 0;
    int32_t transAvailable = 0;
    List<TradeOrderListItem> tradeOrderListItem;
  };
};

/// Accepts an order.
struct TradeAcceptOrderReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 810);
  struct Data {
    MapObjId marketId;  ///< the player's own
    int32_t id = 0;
    MapObjId orderOwnedMarketId;
  };
};

/// Asks for the player's own orders.
struct MyTradeOrderViewReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 811);
  struct Data {
    MapObjId marketId;
  };
};

/// An order of the player's own.
struct MyTradeOrderInfo {
  int32_t id = 0;
  int32_t goodsId = 0;
  float price = 0;
  int32_t number = 0;
  int32_t exchangeTime = 0;
  int32_t leftTime = 0;
  TradeOrderType type;
  TradingCurbType limit;
};

/// The player's own orders.
struct MyTradeOrderViewRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 812);
  struct Data {
    MapObjId marketId;
    Text cityName;
    int32_t money = 0;
    Map<int32_t, int32_t> goodsStack;  ///< goods id → amount
    int32_t transMax = 0;
    int32_t transAvailable = 0;
    int32_t orderMax = 0;
    List<MyTradeOrderInfo> orders;
  };
};

/// Removes an own order.
struct MyTradeOrderRemoveReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 813);
  struct Data {
    MapObjId marketId;
    int32_t id = 0;
  };
};

/// Asks what an order may hold.
struct AddTradeOrderViewInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 814);
  struct Data {
    MapObjId marketId;
  };
};

/// What an order may hold.
struct AddTradeOrderViewInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 815);
  struct Data {
    MapObjId marketId;
    Text cityName;
    int32_t money = 0;
    Map<int32_t, int32_t> goodsStack;  ///< goods id → amount
    int32_t transMax = 0;
    int32_t transAvailable = 0;
    int32_t orderNum = 0;
    int32_t orderMax = 0;
    Set<int32_t> canTradeGoods;  ///< goods ids
    float tradeFee = 0;
    int32_t transportMaxRadius = 0;
    int32_t transportMaxLoad = 0;
    int32_t maxLevelTransportMaxLoad = 0;
  };
};

/// Places an order.
struct AddTradeOrderReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 816);
  struct Data {
    MapObjId marketId;
    MyTradeOrderInfo orderInfo;
  };
};

/// Asks for a building's details as texts; unused.
struct BuildingCityInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 817);
  struct Data {
    MapObjId targetId;
  };
};

/// A building's details as texts.
struct BuildingCityInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 818);
  struct Data {
    MapObjId targetId;
    MapObjId id;
    int32_t type = 0;
    Text name;
    List<GroupProperty> attrs;
  };
};

/// Asks for the battle's ranks; unused.
struct RankInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 821);
  struct Data {};
};

/// One line of the battle's ranks.
struct Rank {
  int32_t rankId = 0;
  int32_t changeNum = 0;
  Text name;
  Text groupName;
  Text rankName;
  int32_t record = 0;
  int32_t killNum = 0;
  int32_t territoryCredits = 0;
  int32_t roleCredits = 0;
  int32_t resultScore = 0;
  int32_t camp = 0;
};

/// The battle's ranks and the player's own line.
struct RankInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 822);
  struct Data {
    List<Rank> ranks;
    Rank myRank;
  };
};

/// Pacifies a ruined city or rebuilds a ruined building.
struct StartPacifyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 858);
  struct Data {
    MapObjId targetId;
  };
};

/// Starts a special behaviour of a unit: patrol, air drop, bombing and the like.
struct ArmySpecialBehavior {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 880);
  struct Data {
    MapObjId srcid;
    int32_t weaponType = 0;  ///< its unit type
    int32_t behavior = 0;    ///< the state it sets: MapObjState::SpecialBehavior1 or 2
    Vector2D targetPos;      ///< logic units; (0, 0) for one without a target
  };
};

/// Ends a special behaviour of a unit.
struct ArmyCancelSpecialBehavior {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 881);
  struct Data {
    MapObjId srcid;
    int32_t weaponType = 0;  ///< its unit type
    int32_t behavior = 0;    ///< as when it began
  };
};

/// Splits a troop on the map.
struct ClientSplitArmyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 882);
  struct Data {
    MapObjId srcid;
    int32_t num = 0;  ///< units of the new troop
  };
};

/// Splits a troop in a base.
struct QuickBreakUpArmy {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 883);
  struct Data {
    MapObjId factoryId;
    int32_t num = 0;  ///< units of the new troop
    MapObjId id;
  };
};

/// Makes one troop of several in a base.
struct QuickConsolidationArmy {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 884);
  struct Data {
    MapObjId factoryId;
    List<MapObjId> id;
  };
};

/// Has troops board a ship.
struct MultiEnterReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 885);
  struct Data {
    List<MapObjId> srcid;
    MapObjId dstid;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::army
