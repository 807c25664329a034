#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::client::protocol {

// Positions are in logic units.

/// Moves a troop along a path that the player has drawn.
struct MoveTo {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 100);
  struct Data {
    MapObjId id;
    List<Vector2D> toList;  ///< way points
  };
};

/// A troop sets out.
struct MoveBroadcast {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 101);
  struct Data {
    MapObjId id;
    Vector2D curPos;
    List<Vector2D> toList;  ///< way points
  };
};

/// Unused.
struct StopMove {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 102);
  struct Data {
    MapObjId id;
  };
};

/// A map object as the client sees it.
struct EnterAttr {
  MapObjId id;
  Text pName;        ///< the owner's name
  int32_t rank = 0;  ///< the owner's
  Text name;
  int64_t gangId = 0;  ///< the owner's alliance
  Text gangName;
  Text gangIcon;  ///< badge picture; empty for none
  int32_t level = 0;
  Vector2D curpos;
  bool curposOnRoad = true;
  MapObjAttr objAttr;
  int64_t lastUpdateTime = 0;  ///< server time of the last change
  List<Vector2D> destList;     ///< way points of the present movement
  List<bool> destListOnRoad;   ///< for each way point, whether it lies on a road
  Vector2D orientation;        ///< where it faces
  int32_t campId = 0;
  int32_t curNum = 0;  ///< units of a troop
  Text dropShow;       ///< goods that a troop of the computer leaves behind: "12|7"
  int32_t belong = 0;  ///< the territory of a city
};

/// EnterAttr as the saves of the tutorial battle keep it.
struct EnterAttrOld {
  MapObjId id;
  Text pName;
  int32_t rank = 0;
  Text name;
  int64_t gangId = 0;
  Text gangName;
  Text gangIcon;
  int32_t level = 0;
  Vector2D curpos;
  bool curposOnRoad = true;
  MapObjAttrOld objAttr;
  int64_t lastUpdateTime = 0;
  List<Vector2D> destList;
  List<bool> destListOnRoad;
  Vector2D orientation;
  int32_t campId = 0;
  int32_t curNum = 0;
};

/// Objects that came into view or have changed.
struct MoveToEnter {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 103);
  struct Data {
    List<EnterAttr> enterList;
    List<FightObjAttr> fightObjList;  ///< who of them attacks whom
  };
};

/// MoveToEnter as the saves of the tutorial battle keep it. Never sent.
struct MoveToEnterOld {
  static constexpr int32_t PROTOCOL_TYPE = MoveToEnter::PROTOCOL_TYPE;
  struct Data {
    List<EnterAttrOld> enterList;
    List<FightObjAttr> fightObjList;
  };
};

/// Objects that left the view.
struct MoveToLeave {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 104);
  struct Data {
    List<MapObjId> leaveList;
  };
};

/// An object has changed.
struct NotifyChange {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 105);
  struct Data {
    EnterAttr mapObj;  ///< all of it
    Map<int32_t, float> changed;
  };
};

/// Tells which part of the map the camera shows.
struct ChangeViewSet {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 106);
  struct Data {
    MapId mapId;
    ViewParam view;
  };
};

/// What that part shows and the last one did not.
struct ChangeViewRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 107);
  struct Data {
    int32_t retCode = 0;
    MapId mapId;
    ViewParam view;
    List<EnterAttr> enterList;  ///< to add or update
    List<FightObjAttr> fightObjList;
    List<MapObjId> leaveList;     ///< to remove first
    List<Vector2D> leavePositin;  ///< where they are
  };
};

/// A troop has stopped.
struct MoveStopBroadcast {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 108);
  struct Data {
    MapObjId id;
    Vector2D curpos;
  };
};

/// Sends a troop to a point.
struct MoveFindPathReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 109);
  struct Data {
    MapObjId id;
    MapId mapId;
    Vector2D curpos;
    Vector2D despos;
    int32_t type = 0;  ///< 0 move, 1 strategic move
  };
};

/// Whether there is a way.
struct MoveFindPathRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 110);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    MapId mapId;
    Vector2D curpos;
    Vector2D despos;
    List<Vector2D> pathList;
  };
};

/// Unused.
struct MapObjAiTypeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 111);
  struct Data {
    MapObjId id;
    int32_t newType = 0;
  };
};

/// Unused.
struct MapObjAiTypeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 112);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    int32_t newType = 0;
  };
};

/// Sends a unit to a point to hold it.
struct MapObjHoldReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 113);
  struct Data {
    MapObjId id;
    Vector2D dest;
  };
};

/// Whether it will.
struct MapObjHoldRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 114);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    bool newState = true;
    Vector2D dest;
  };
};

/// Orders an attack.
struct AttackToReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 115);
  struct Data {
    MapObjId id;
    MapId mapId;
    Vector2D dest;
    int32_t type = 0;  ///< 0 toward `dest`, 1 assault toward `dest`, 2 on `targetId`
    MapObjId targetId;
  };
};

/// Whether the unit will attack.
struct AttackToRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 116);
  struct Data {
    int32_t retCode = 0;
    MapObjId id;
    MapId mapId;
    Vector2D dest;
    List<Vector2D> pathList;
    MapObjId assignedTargetId;
  };
};

/// Objects that are gone for good.
struct DelMapObject {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 117);
  struct Data {
    List<MapObjId> leaveList;
  };
};

/// A city of a role.
struct CityAttr {
  MapObjId id;
  int32_t type = 0;
  Vector2D pos;
  Text name;
  int32_t flag = 0;  ///< 1 offers the player to protect it
  List<PNBuff> nbuffs;
};

/// All cities of a role.
struct SynCityList {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 118);
  struct Data {
    int64_t roleId = 0;
    List<CityAttr> cities;
    bool born = true;  ///< the role was placed on this battlefield before
  };
};

/// Unused.
struct TestPosCommand {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 199);
  struct Data {
    Text commands;
  };
};

/// Unused.
struct StartAttack {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 201);
  struct Data {
    MapObjId attackerId;
    MapObjId defenderId;
  };
};

/// An attack failed.
struct MapFightErrorResult {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 202);
  struct Data {
    MapObjId attackerId;
    MapObjId defenderId;
    int32_t retCode = 0;  ///< why
  };
};

/// An object starts to attack another.
struct MapStartAttack {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 203);
  struct Data {
    FightObjAttr fightAttrObj;
    int64_t time = 0;
    MapObjState curState;  ///< the attacker's
  };
};

/// What a hit did.
struct MapAttackResult {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 204);
  struct Data {
    int32_t retCode = 0;
    FightObjAttr fightAttrObj;
    BattleMapObjInfo attackerInfo;
    BattleMapObjInfo defenderInfo;
    int64_t time = 0;  ///< server time in milliseconds
  };
};

/// Ends an attack.
struct StopAttack {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 205);
  struct Data {
    MapObjId attackerId;
  };
};

/// Unused.
struct StartAoeAttack {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 206);
  struct Data {
    MapObjId attackerId;
    Vector2D targetPos;
  };
};

/// Unused.
struct MapAoeFightErrorResult {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 207);
  struct Data {
    MapObjId attackerId;
    Vector2D targetPos;
    int32_t retCode = 0;
  };
};

/// An object starts to attack an area.
struct MapStartAoeAttack {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 208);
  struct Data {
    MapObjId attackerId;
    MapObjId defenderId;  ///< what it aims at
    Vector2D targetPos;   ///< the middle of the area
    int64_t time = 0;
    MapObjState curState;  ///< the attacker's
  };
};

/// What a hit on an area did.
struct MapAoeAttackResult {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 209);
  struct Data {
    MapObjId attackerId;
    BattleMapObjInfo attackerInfo;
    Map<MapObjId, BattleMapObjInfo> defenderInfoList;  ///< all that were hit
    int64_t time = 0;                                  ///< server time in milliseconds
  };
};

/// Unused.
struct UnloadToReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 210);
  struct Data {
    MapObjId id;
    Vector2D dest;
  };
};

/// Whether a unit unloads.
struct UnloadToRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 211);
  struct Data {
    int32_t code = 0;
    MapObjId id;
    Vector2D dest;
  };
};

/// Unused.
struct OccupyPosRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 212);
  struct Data {
    MapObjId dstid;
    MapObjId newid;
    Text pName;
    int32_t number = 0;
  };
};

/// Who owns the territories.
struct SynTerritoryInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 213);
  struct Data {
    Map<int32_t, int64_t> ters;   ///< territory → owner
    Map<int64_t, int64_t> gangs;  ///< owner → alliance
    Map<int64_t, int32_t> camps;  ///< owner → camp
  };
};

/// A territory has a new owner.
struct TerritoryChanged {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 214);
  struct Data {
    int32_t id = 0;
    int64_t oldOwnerId = 0;
    int64_t newOwnerId = 0;
    int64_t newOwnerGangId = 0;
    int32_t newOwnerCampId = 0;
  };
};

/// Unused.
struct AIPathDisReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 215);
  struct Data {
    MapObjId startId;
    MapObjId endId;
  };
};

/// Unused.
struct AIPathDisRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 216);
  struct Data {
    int32_t code = 0;
    MapObjId startId;
    MapObjId endId;
    float dis = 0;
  };
};

/// Unused.
struct NotifyStateChange {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 217);
  struct Data {
    MapObjId id;
    MapObjState type;
    int32_t curTime = 0;
    int32_t totalTime = 0;
  };
};

/// A role has changed its alliance.
struct NotifyRoleGangChange {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 218);
  struct Data {
    int64_t roleId = 0;
    int64_t gangId = 0;
    Text gangName;
    Text gangIcon;
  };
};

/// Unused.
struct PCOfficerUseSkill {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 219);
  struct Data {
    MapObjId objid;
    int32_t officerPrototypeId = 0;
    int32_t officerEnhance = 0;
    int32_t officerSkillId = 0;
    List<MapObjId> targets;
  };
};

/// Unused.
struct ProgressReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 220);
  struct Data {
    MapObjId id;
  };
};

/// Unused.
struct ProgressRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 221);
  struct Data {
    MapObjId id;
    Map<int32_t, ProcessState> processes;
  };
};

/// Asks for the states of objects out of view.
struct MapObjectsStateReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 223);
  struct Data {
    List<MapObjId> mapobjects;
  };
};

/// Their state words.
struct MapObjectsStateRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 224);
  struct Data {
    Map<MapObjId, int32_t> mapobjectStates;
  };
};

/// Unused.
struct CenotaphProductRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 225);
  struct Data {
    MapObjId id;
  };
};

/// A buff has begun to act.
struct NotifyBuffActive {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 226);
  struct Data {
    MapObjId objId;
    int32_t buffId = 0;
  };
};

/// Merges troops into one of them.
struct MergeObjectReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 227);
  struct Data {
    List<MapObjId> choosedObjectsList;
    MapObjId mergeObjId;
  };
};

/// Whether they merge.
struct MergeObjectRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 228);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Dissolves troops.
struct DissolveObjectReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 229);
  struct Data {
    List<MapObjId> choosedObjectsList;
  };
};

/// Whether they dissolve.
struct DissolveObjectRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 230);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Shows a policy's effect on objects.
struct PolicyShowEffectRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 231);
  struct Data {
    List<MapObjId> targetId;
    int32_t policyId = 0;
    int32_t policyLevel = 0;
  };
};

/// An object found by a search.
struct SimpleMapObject {
  MapObjId id;
  Vector2D pos;
  int32_t level = 0;
};

/// Searches for objects around a point.
struct GetCircleMapObjectsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 232);
  struct Data {
    Vector2D center;
    int32_t relationType = 0;  ///< of their owners to the player
    int32_t weaponType = 0;
  };
};

/// What was found.
struct GetCircleMapObjectsRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 233);
  struct Data {
    int32_t code = 0;
    List<SimpleMapObject> toList;
  };
};

/// An army has reached what it was to occupy.
struct MoveToTargetThenActionStateOfOccupy {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 234);
  struct Data {
    int32_t reqType = 0;  ///< the request's id
    int32_t weapType = 0;
    int32_t armyNum = 0;
    Text armyName;
    int32_t ret = 0;
  };
};

/// An order in a unit's execute queue.
struct ExecuteListBean {
  int32_t eventType = 0;  ///< the command's id
  MapId moveMapId;
  Vector2D curpos;  ///< where the order before it ends
  Vector2D despos;
  int32_t moveType = 0;     ///< 0 to `despos`, 2 after `targetId`
  MapObjId targetId;        ///< owner and instance 0 for none
  List<Vector2D> pathList;  ///< way points

  // Commands that can be queued.
  static constexpr int32_t Move = 2;
  static constexpr int32_t Enter = 3;  ///< ends the queue
  static constexpr int32_t Attack = 8;
  static constexpr int32_t Hold = 9;  ///< ends the queue
  static constexpr int32_t Capture = 10;

  bool EndsQueue() const { return eventType == Enter || eventType == Hold; }
};

/// A unit's execute queue. The first order is the one at work.
struct ExecuteListBeans {
  MapObjId id;
  List<ExecuteListBean> queueList;
};

/// Puts an order at the end of a unit's queue.
struct AddExecuteListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 235);
  struct Data {
    int32_t eventType = 0;  ///< the command's id
    MapObjId id;
    MapId moveMapId;
    Vector2D curpos;  ///< where the order before it ends
    Vector2D despos;
    int32_t moveType = 0;  ///< 0 to `despos`, 2 after `targetId`
    MapObjId targetId;
    int64_t roleId = 0;
  };
};

/// A unit's queue, whole, whenever it has changed.
struct AddExecuteListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 236);
  struct Data {
    MapObjId id;
    int32_t type = 0;
    List<ExecuteListBean> eventList;
  };
};

/// Asks for the queues of all units.
struct QueryAllEventListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 237);
  struct Data {
    int64_t roleId = 0;
  };
};

/// The queues, one for each unit.
struct QueryAllEventListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(12, 238);
  struct Data {
    List<ExecuteListBeans> eventLists;
    int32_t eventNum = 0;  ///< places that the player has in a queue
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::client::protocol
