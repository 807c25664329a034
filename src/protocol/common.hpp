#pragma once

#include "net/record.hpp"

/// What the messages of several services share.
namespace kx::protocol::common {

/// One object of a battle map: a troop, ship, aircraft, city or building.
struct MapObjId {
  int64_t owner = 0;     ///< whose it is; the top four bits tell what kind of party that is
  int32_t instance = 0;  ///< its number among the owner's objects

  // The kinds of parties. Alliance ids have them too.
  static constexpr int32_t ROLE = 0;
  static constexpr int32_t NPC = 1;
  static constexpr int32_t GANG = 2;
  static constexpr int32_t GANG_2 = 3;
  static constexpr int32_t FACTION_NPC = 4;
  static constexpr int32_t FACTION_GANG = 5;
  static constexpr int32_t CAMP = 7;

  static int32_t Kind(int64_t owner) { return static_cast<int32_t>(static_cast<uint64_t>(owner) >> 60); }
  /// The number of the camp that an owner of this kind is.
  static int32_t Camp(int64_t owner) { return static_cast<int32_t>(owner & 15); }

  bool isNpc() const { return isNpc(owner); }
  static bool isNpc(int64_t owner) { return Kind(owner) == NPC; }
  /// An alliance owns it, of players or of a faction.
  bool isGang() const { return isGang(owner); }
  static bool isGang(int64_t owner) { return isPlayerGang(owner) || Kind(owner) == FACTION_GANG; }
  static bool isPlayerGang(int64_t owner) { return Kind(owner) == GANG || Kind(owner) == GANG_2; }

  friend bool operator==(const MapObjId&, const MapObjId&) = default;
};

/// One running battlefield map.
struct MapId {
  int32_t mapType = 0;
  int32_t instance = 0;
};

/// A point or an extent on the ground of a battle map, in logic units: x and z of the scene.
struct Vector2D {
  float x = 0;
  float y = 0;
};

/// The part of the map that the camera shows.
struct ViewParam {
  Vector2D target;      ///< what the camera looks at
  float distance = 0;   ///< from the camera to its target, in scene units
  Vector2D bottomLeft;  ///< of the rectangle on view
  Vector2D viewSize;
};

/// How far a timed process has come.
struct ProcessState {
  int32_t curTime = 0;  ///< seconds gone when this was sent
  int32_t totalTime = 0;
};

/// What a map object is doing.
struct MapObjState {
  int32_t value = 0;                     ///< bit n is set while the state with number n holds
  Map<int32_t, ProcessState> processes;  ///< by the number of the state that each of them carries out

  static constexpr int32_t IDLE = 0;
  static constexpr int32_t MOVE = 1;
  static constexpr int32_t ATTACK = 2;
  static constexpr int32_t DEAD = 3;
  static constexpr int32_t RUIN = 4;
  static constexpr int32_t Buiding = 5;
  static constexpr int32_t BuildingArmy = 6;
  static constexpr int32_t Loading = 7;
  static constexpr int32_t UnLoading = 8;
  static constexpr int32_t Garrisoning = 9;
  static constexpr int32_t Occupying = 10;
  static constexpr int32_t Repairing = 11;
  static constexpr int32_t Supplying = 12;
  static constexpr int32_t Transporting = 13;
  static constexpr int32_t Leveluping = 14;
  static constexpr int32_t Destroying = 15;
  static constexpr int32_t RebuildingToCity = 16;
  static constexpr int32_t RebuildingToDistrict = 17;
  static constexpr int32_t Pacifying = 18;
  static constexpr int32_t MiracleRebuilding = 19;
  static constexpr int32_t Executing = 20;  ///< an order of its execute queue
  static constexpr int32_t SpecialBehavior1 = 21;
  static constexpr int32_t SpecialBehavior2 = 22;
  static constexpr int32_t Executing2 = 23;
  static constexpr int32_t STATE_Idle = 24;
  static constexpr int32_t STATE_MoveTo = 25;
  static constexpr int32_t STATE_AttackTo = 26;
  static constexpr int32_t STATE_Garrison = 27;
  static constexpr int32_t STATE_Patrol = 28;
  static constexpr int32_t STATE_RESERVE1 = 29;
  static constexpr int32_t STATE_RESERVE2 = 30;
  static constexpr int32_t STATE_RESERVE3 = 31;
  // These have no bit; they only name processes.
  static constexpr int32_t STATE_SPLIT = 32;
  static constexpr int32_t STATE_MERGE = 33;
  static constexpr int32_t STATE_DISSOLVE = 34;

  bool Has(int32_t state) const { return Has(value, state); }
  static bool Has(int32_t value, int32_t state) { return static_cast<uint32_t>(value) >> (state & 31) & 1; }
};

/// A buff in force.
struct PNBuff {
  int32_t id = 0;
  int32_t buffId = 0;  ///< its row in the buff table
  int64_t starttime = 0;
  int64_t lifetime = 0;  ///< seconds left; -1 lasts without a countdown
  int32_t layer = 0;     ///< how many are stacked
  int32_t varType = 0;
  float varValue = 0;

  bool ProtectsCity() const { return buffId == 2; }
  bool MakesInvincible() const { return buffId == 2 || buffId == 4; }
};

/// What a map object is made of.
struct MapObjAttr {
  float speed = 0;  ///< with every effect applied
  float range = 0;  ///< how far it shoots
  float viewRadius = 0;
  float coliRadius = 0;
  float awareRadius = 0;  ///< within it the object looks for enemies
  int32_t weaType = 0;    ///< its row in the weapon table
  int32_t orgType = 0;
  MapObjState curState;
  int32_t curHp = 0;
  int32_t maxHp = 0;
  int32_t morale = 0;
  List<int32_t> buffs;  ///< effects in force: 1 can't attack, 2 can't move
  List<PNBuff> nbuffs;
  int32_t officerPrototypeId = 0;  ///< the officer in command, 0 or less for none
  int32_t sumHp = 0;               ///< a building's strength
  int32_t extState = 0;            ///< 1 while the object is being deployed
  int64_t extTime = 0;             ///< milliseconds that this takes
  int64_t extStartTime = 0;        ///< milliseconds of it gone when this was sent
  int32_t woundedNum = 0;

  bool CanAttack() const { return !buffs.Contains(1); }
  bool CanMove() const { return !buffs.Contains(2); }
  /// Seconds for which nothing harms the object; -1 when it can be harmed.
  int64_t InvincibleTime() const;
};

/// MapObjAttr as the saves of the tutorial battle keep it.
struct MapObjAttrOld {
  float speed = 0;
  float range = 0;
  float viewRadius = 0;
  float coliRadius = 0;
  float awareRadius = 0;
  int32_t weaType = 0;
  int32_t orgType = 0;
  MapObjState curState;
  int32_t curHp = 0;
  int32_t maxHp = 0;
  int32_t morale = 0;
  List<int32_t> buffs;
  List<PNBuff> nbuffs;
  int32_t officerPrototypeId = 0;
  int32_t sumHp = 0;
  int32_t extState = 0;
  int64_t extTime = 0;
  int64_t extStartTime = 0;
};

/// The fighting strength of a troop, of stock or of a city.
struct FightAttrs {
  int32_t weaponId = 0;
  int64_t officer = 0;  ///< see OfficerId
  List<Text> combatRecords;
  int32_t armyType = 0;
  int32_t serviceType = 0;
  int32_t bodyType = 0;
  int32_t curUnits = 0;
  int32_t maxUnits = 0;
  int32_t curLoads = 0;
  int32_t maxLoads = 0;
  List<int64_t> captures;
  float curHp = 0;
  float maxHp = 0;
  int32_t morale = 0;
  int32_t addMorale = 0;
  float power = 0;
  Map<int32_t, float> attackMap;
  float attackRange = 0;
  float attackTime = 0;
  bool isAoe = true;  ///< hits an area
  float aoeRadius = 0;
  int32_t defenceType = 0;
  int32_t defenceVal = 0;
  int32_t pathType = 0;
  float speed = 0;
  float foodRate = 0;
  float bulletRate = 0;
  float fuelRate = 0;
  int32_t woundNum = 0;
  float woundRate = 0;
  int32_t woundRecovery = 0;

  int32_t OfficerId() const { return static_cast<int32_t>(officer); }
};

/// Who attacks whom.
struct FightObjAttr {
  MapObjId attackerId;
  Vector2D attackerPos;
  MapObjId defenderId;
  Vector2D defenderPos;
  int32_t attackType = 0;
};

/// What an attack left of an object.
struct BattleMapObjInfo {
  Map<int32_t, int32_t> attrMap;  ///< key 2: the damage taken
  MapObjState curState;
  float speed = 0;
  int32_t curHp = 0;
  int32_t maxHp = 0;
  int32_t curNum = 0;  ///< units of a troop
  int32_t sumHp = 0;
};

/// An officer in a list.
struct OfficerInfo {
  int32_t id = 0;  ///< row of the officer table
  int32_t level = 0;
  int32_t exp = 0;  ///< gained on this level
  bool use = true;
};

/// What a transport line is for.
struct TransType {
  uint8_t value = 0;  ///< 1 own, 2 to allies, 3 trade, 4 donation, 5 assignment, 6 alliance
};

struct TransStatus {
  uint8_t value = 0;  ///< 1 on its way, 2 preparing, 3 waiting
};

/// Rank of an alliance member.
struct GangDuty {
  uint8_t value = 0;

  static constexpr int32_t Chief = 1;
  static constexpr int32_t DeputyChief = 2;
  static constexpr int32_t Official = 3;
  static constexpr int32_t Elite = 4;
  static constexpr int32_t Member = 5;
};

struct RelationType {
  uint8_t value = 0;
};

struct SafeType {
  uint8_t value = 0;
};

struct TradeOrderType {
  uint8_t value = 0;
};

struct TradingCurbType {
  uint8_t value = 0;
};

struct TransPath {
  uint8_t value = 0;
};

/// Kind of goods in production and transport.
struct GoodsType {
  int32_t value = 0;  ///< 1 supplies, 3 manufactured weapons
};

/// Type of a unit.
struct ArmyType {
  int32_t weapType = 0;  ///< row of the weapon table
  int32_t orgaType = 0;
};

/// A kind of battle that the lobby offers.
struct LobbyBattleType {
  Text desc;
  int32_t type = 0;
};

/// An alliance's flag.
struct GangFlagBean {
  Text gangIcon;           ///< badge picture; empty or "nobadge" for none
  int32_t scoreLevel = 0;  ///< shown as stars
  int32_t flagLevel = 0;   ///< selects the cloth

  bool HasBadge() const { return !gangIcon.IsEmpty() && gangIcon.Stored() != "nobadge"; }
};

/// A chat message.
struct RecvMessageBean {
  uint8_t channel = 0;
  int64_t fromRoleId = 0;
  Text fromName;
  int32_t fromLevel = 0;
  int32_t fromBattleId = 0;  ///< -1 for a sender outside battles
  Map<int32_t, int32_t> fromMedals;
  Text fromGangName;
  int64_t fromGangId = 0;
  Text fromGangBadge;
  int32_t fromGangFlagLevel = 0;
  int64_t toRoleId = 0;
  Text toName;
  Text message;
  Text fromHead;
  int64_t createTime = 0;  ///< milliseconds since 1970
  int32_t msgType = 0;     ///< 1 text, 2 a place on a map, 3 from the system, 4 a command that is never shown
  int64_t roomId = -1;     ///< 0 in the alliance's channel
  Text toGangName;
  int32_t fromCampId = -1;    ///< 1 marks an own message that the service has yet to accept
  int32_t fromRoleType = -1;  ///< 1 for a game master
  Vector2D pos;               ///< the sender's capital
};

/// A player as chat groups and ally lists show him.
struct SendBirdSearchRoleBean {
  int64_t roleId = 0;
  Text roleName;
  Text roleHead;
  int64_t gangId = 0;
  Text gangName;
  GangFlagBean gangFlagBean;
};

/// An entry of the lobby's message centre.
struct LobbyPushInfo {
  int64_t id = 0;
  int32_t type = 0;  ///< row of the push switch table
  int64_t time = 0;  ///< milliseconds since 1970
  bool isNew = true;
  Vector2D pos;
  Text paramObj;  ///< a JSON object: who, to whom, which battle
  Text content;
  int32_t battleId = 0;  ///< below 1 for none
};

/// The age that research has reached.
struct TechStudyBean {
  int32_t curYear = 0;
  int32_t nextYear = 0;
  float curProgress = 0;
  int32_t timeLeft = 0;  ///< seconds to the next age
  int32_t peopleUsed = 0;
  int32_t peopleNeed = 0;
  int32_t consumeMoney = 0;
  float efficiency = 0;  ///< 1 is 100 %
};

/// How far the research of one technology is.
struct TechStudyState {
  int32_t id = 0;
  /// 0 known, 1 in research, 2 known to the last level, 3 unknown, 4 and 5 unknown while another one is in research
  int32_t state = 0;
  int32_t timeLeft = 0;  ///< seconds
  int32_t startTime = 0;
  int32_t studyingId = 0;  ///< the one in research instead
  int32_t timeCost = 0;    ///< seconds for the level
};

/// A reply with nothing to tell. Four services use it, each under its own id.
struct HttpNoResponse {
  static constexpr int32_t PROTOCOL_TYPE = Id(15, 9999);
  struct Data {
    Text message;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::protocol::common

namespace kx {
using namespace protocol::common;
}

/// The battle looks objects up all the time.
template <>
struct base::KeyOf<kx::protocol::common::MapObjId> {
  using View = const kx::protocol::common::MapObjId&;

  static uint32_t Hash(View id) {
    return Hasher().Add(static_cast<uint64_t>(id.owner)).Add(static_cast<uint64_t>(id.instance)).Get();
  }
  static bool Equal(View a, View b) { return a == b; }
};
