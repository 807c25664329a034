/*
 * Numbers the kinds of push messages and describes the parameters that come with one. The number
 * says what happened, and PushParams names the roles, alliances, room or battle concerned. Both
 * sides of the connection must agree on the numbers, so a kind keeps its value for good.
 */
#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::push {

/// The kinds of push messages: `LobbyPushInfo::type`, and the rows of the push switch table.
enum class PushMsgType : int32_t {
  None = 0,
  PromoteToRoomLeader = 1,
  BattleUpdated = 2,
  CenterBuildingDestroyed = 3,
  DeclaredWar = 4,
  ReinforceApply = 5,
  AllocateWarAwards = 6,
  GangProduceFinished = 7,
  AgreeWar = 8,
  GangGift = 9,
  CanEnterBattle = 10,
  BeChallenged = 11,
  JoinChallengedBattle = 12,
  GangBattleOpened = 13,
  BeInvitedToRoom = 14,
  FriendRequest = 15,
  GangRequest = 16,
  GangAddPoint = 17,
  GangUpdatePoint = 18,
  GangDeletePoint = 19,
  RefuseFriend = 20,
  RefuseGang = 21,
  RefuseChallenged = 22,
  AgreeFriend = 23,
  AgreeGang = 24,
  BattleKickOff = 25,
  RoomKickOff = 26,
  BuildUnderAttack = 27,
  GangBuildUnderAttack = 28,
  ArmyUnderAttack = 29,
  EnemyEnterTerritory = 30,
  EnemyEnterGangTerritory = 31,
  BuildComplete = 32,
  BuildLevelUp = 33,
  GangBuildComplete = 34,
  GangBuildLevelUp = 35,
  ArmsComplete = 36,
  TransportComplete = 37,
  TransportReceive = 38,
  TransportFailed = 39,
  MiracleRefresh = 40,
  RebuildGangCityComplete = 41,
  RebuildGangRelicComplete = 42,
  CitySupplyDown = 43,
  ArmySupplyDown = 44,
  PlayerOwnNoneCity = 45,
  ReinforceTime = 46,
  GangKickOff = 47,
  GangDissolve = 48,
  ReceiveSpoils = 49,
  BattleClose = 50,
  GangStoreRefresh = 51,
  BattleDipAllianceReq = 52,
  BattleDipNeutralityReq = 53,
  GangMemberPrivateChat = 54,
  GangMail = 55,
  SpecialBossAppear = 56,
  PlayerGetSpecialReward = 57,
  TowardWinMoveOn = 58,
  CleanOutSoon = 59,
  PersonalDiplomaticRequest = 60,
  PersonalRelationWar = 61,
  AgreePersonalRelation = 62,
  RefusePersonalRelation = 63,
  PersonalRelationMiddle = 64,
  // The numbering has gaps: 65 to 67, 70, 71, 75 to 77 and 79 to 81 have no name. A cast from
  // int32_t can still yield such a value, so a switch over the kinds has to cope with it.
  SendBirdInviteIntoGroup = 68,
  AymyDismiss = 69,
  ApplyForGang = 72,
  AgreeApplyForGang = 73,
  RejectApplyForGang = 74,
  TransportReach = 78,
  CityLose = 82,
  CityBuildIsComplete = 83,
  ArmyTroopIsComplete = 84,
  WeaponProduceIsComplete = 85,
  SupplyProduceIsComplete = 86,
  GangWeaponProduceIsComplete = 87,
  GangCityBuildIsComplete = 88,
  // One past the last kind, 88, and not a kind itself. A new kind at the end has to move it up.
  End = 89,
};

/// What a push message is about. It travels as a JSON object in `LobbyPushInfo::paramObj`, where members may be absent.
struct PushParams {
  static constexpr int32_t WAR = 1, ALLIANCE = 2, NEUTRALITY = 3;  ///< personal relations

  int64_t fromRoleId = 0;
  int64_t toRoleId = 0;
  int64_t fromGangId = 0;
  int64_t toGangId = 0;
  Text fromRoleName;
  Text toRoleName;
  Text fromGangName;
  Text toGangName;
  int32_t battlePrototypeId = 0;
  int64_t roomId = 0;
  int64_t battleInstanceId = 0;
  // WAR, ALLIANCE or NEUTRALITY. The initial 0 is none of them, so a message without a relation
  // can be told apart.
  int32_t personalRelationType = 0;
  int64_t relationReqToken = 0;
};

}  // namespace kx::lobby::protocol::push
