#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/common.hpp"

namespace kx::lobby::protocol::gang {

/// A member of an alliance.
struct LobbyGangMember {
  static constexpr int32_t eFree = 0;
  static constexpr int32_t ePersonalBattle = 1;
  static constexpr int32_t eGangBattle = 2;
  int64_t id = 0;  ///< the role
  Text name;
  Text head;
  GangDuty duty;
  int32_t level = 0;
  int64_t contributions = 0;
  int32_t state = 0;
  bool isOnline = true;
  int32_t battleScorelevel = 0;
  int32_t tNumber = 0;  ///< the number of its army
  int32_t armyType = 0;
  int32_t armyGrade = 0;
};

/// An alliance in the list of those to join.
struct LobbyGangRank {
  int64_t gangId = 0;
  int32_t rankId = 0;  ///< from 1; negative: not ranked
  Text gangName;
  Text leaderName;
  int32_t gangersNum = 0;
  int32_t gangersMax = 0;
  int32_t applyState = 0;       ///< 1 the asking role has applied
  int32_t applyStrategy = 0;    ///< 1 whoever has the level joins at once, 2 not
  int32_t applyLimitLevel = 0;  ///< battle score level; negative: none asked
  int64_t seqId = 0;            ///< the number that players see
  int64_t createTime = 0;       ///< milliseconds since 1970
  int32_t gangPowers = 0;
  int32_t gangLevel = 0;
  int32_t gangAwardLevel = 0;
  GangFlagBean gangFlagBean;
  int64_t score = 0;
};

/// An application to the player's alliance.
struct LobbyMemberApply {
  int64_t id = 0;  ///< the role that applies
  Text name;
  int64_t time = 0;  ///< milliseconds since 1970
  int32_t battleScoreLevel = 0;
  int32_t level = 0;
  int32_t gameLevel = 0;  ///< place in the ranking; below 1: none
};

/// Asks for everything about an alliance.
struct LobbySelfGangInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 421);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;  ///< 0: the role's own
  };
};

/// An alliance with its members.
struct LobbySelfGangInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 422);
  struct Data {
    int32_t retCode = 0;  ///< 110: the role has no alliance
    int64_t id = 0;
    int64_t seqId = 0;  ///< the number that players see
    Text name;
    int32_t ranking = 0;  ///< below 1: not ranked
    int32_t level = 0;
    int32_t gangLevelCurExp = 0;
    int32_t gangLevelMaxExp = 0;
    Text leaderName;
    int32_t memberCnt = 0;
    int32_t memberLimit = 0;
    Text notice;
    float money = 0;
    int32_t contribute = 0;
    int32_t goods = 0;
    List<LobbyGangMember> memberList;
    int64_t buildTime = 0;  ///< milliseconds since 1970
    int32_t gangTechPoint = 0;
    int32_t strength = 0;
    int32_t gangScore = 0;
    int32_t upLevelGangScore = 0;  ///< points that the next rise takes
    int32_t accountGangScore = 0;  ///< points gathered
    int32_t rewardLevel = 0;
    int32_t rewardLevelCurExp = 0;
    int32_t rewardLevelMaxExp = 0;
    int32_t championNum = 0;
    int32_t senondPlaceNum = 0;
    int32_t thirdPlaceNum = 0;
    int32_t enterBattleCount = 0;
    int32_t disbandCountDown = 0;  ///< seconds; negative: not being disbanded
    bool isSelfAnonymous = true;
    int32_t applyStrategy = 0;  ///< as in LobbyGangRank
    int32_t applyStrategyLevel = 0;
    int32_t winNum = 0;  ///< leagues won
    int32_t top6Num = 0;
    int32_t leagueNum = 0;  ///< leagues joined
    int32_t lastRank = 0;   ///< in the last league; below 1: none
    int32_t historyRank = 0;
    bool myGang = true;
    GangFlagBean gangFlagBean;
    List<Text> extraGangBadge;  ///< badges granted besides the usual ones
    int32_t conquerNum = 0;
    Map<int64_t, int64_t> offLineTimes;  ///< member → when it left, in milliseconds of the server's clock
  };
};

/// Asks for alliances to join.
struct LobbyGangRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 411);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text name;            ///< a search text; empty: recommended ones
    int32_t pageNum = 0;  ///< 0, then that of the last reply
  };
};

/// Alliances to join, and what it takes to found one.
struct LobbyGangRankRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 412);
  struct Data {
    List<LobbyGangRank> gangRanks;
    int32_t createNeedMoney = 0;
    int32_t createNeedLevel = 0;  ///< battle score level
    int32_t pageNum = 0;          ///< to ask for next
  };
};

/// Founds an alliance.
struct LobbyCreateGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 401);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text name;
    Text badgeId;
    int32_t strategy = 0;  ///< applyStrategy of LobbyGangRank
    int32_t strategyLevel = 0;
  };
};

/// The new alliance.
struct LobbyCreateGangRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 402);
  struct Data {
    int32_t retCode = 0;
    int64_t gangId = 0;
    Text gangName;
  };
};

/// Applies to an alliance.
struct LobbyApplyJoinGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 403);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// Whether the application came in.
struct LobbyApplyJoinGangRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 404);
  struct Data {
    int64_t gangId = 0;
    int32_t retCode = 0;
  };
};

/// Asks for the applications to the player's alliance.
struct LobbyGangApprovalInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 423);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The applications to the player's alliance.
struct LobbyGangApprovalInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 424);
  struct Data {
    int32_t retCode = 0;
    int64_t id = 0;
    List<LobbyMemberApply> memberApplys;
  };
};

/// Answers an application.
struct LobbyGangApplyHandleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 405);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    bool isAccept = true;
    int64_t targetId = 0;
    int64_t pushId = 0;  ///< of the push message that told of it; 0: answered in the list
  };
};

/// Whether the answer counts.
struct LobbyGangApplyHandleRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 406);
  struct Data {
    int32_t retCode = 0;
    int64_t roleId = 0;
  };
};

/// Invites a role into the player's alliance. Answered by LobbyRequestRes.
struct LobbyGangInviteReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 519);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t targetRoleId = 0;
  };
};

/// Answers an invitation. Answered by LobbyRequestRes.
struct LobbyHandleGangInviteReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 520);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t id = 0;  ///< of the push message, not the alliance
    bool agree = true;
  };
};

/// Leaves the alliance.
struct LobbyQuitGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 407);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// Whether it was left.
struct LobbyQuitGangRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 408);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Removes a member.
struct LobbyKickGangMemberReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 444);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int64_t targetId = 0;
  };
};

/// Whether the member was removed.
struct LobbyKickGangMemberRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 445);
  struct Data {
    int32_t retCode = 0;
    int64_t roleId = 0;
  };
};

/// Never sent: a chief who is alone disbands his alliance with LobbyQuitGangReq.
struct LobbyDisbandGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 409);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// Whether it was disbanded.
struct LobbyDisbandGangRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 410);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Takes back a disbanding that still counts down. Answered by LobbyRequestRes.
struct CancelDisbandGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 464);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// What members of one duty may do.
struct SinglePrivilegeBean {
  int32_t isOpen = 0;          ///< 1: allowed
  int32_t isconfigurable = 0;  ///< 1: the chief may change it
  Text privilegeDescribe;
  Text privilegeName;
};

/// Privileges under one heading.
struct GroupPrivilegeBean {
  Map<int32_t, SinglePrivilegeBean> usablePrivilege;  ///< by privilege id
  Text groupName;
  Text groupDescribe;
};

/// All that members of one duty may do.
struct JobPrivilegeBean {
  Map<int32_t, GroupPrivilegeBean> groupPrivilege;  ///< in the order shown
};

/// Asks what each duty may do.
struct LobbyGangPrivilegeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 429);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;  ///< left 0: the role's own
  };
};

/// What each duty may do.
struct LobbyGangPrivilegeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 430);
  struct Data {
    int32_t retCode = 0;
    Map<int32_t, JobPrivilegeBean> jobPrivilege;  ///< by duty
  };
};

/// Gives a member another duty; `Chief` hands the alliance over.
struct LobbyChangeMemberDutyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 446);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int64_t targetId = 0;
    GangDuty duty;
  };
};

/// Whether the member got the duty.
struct LobbyChangeMemberDutyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 447);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Changes what members of one duty may do.
struct LobbyChangeDutyPrivilegeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 467);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t targetDuty = 0;
    Map<int32_t, int32_t> targetPrivilege;  ///< all privileges of the duty → 1 allowed, 0 not
  };
};

/// Whether it was changed.
struct LobbyChangeDutyPrivilegeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 468);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Gives a duty its first privileges back.
struct LobbyDefaultDutyPrivilegeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 469);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t targetDuty = 0;
  };
};

/// Whether it got them back.
struct LobbyDefaultDutyPrivilegeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 470);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Something won in an alliance battle, to be shared out.
struct Booty {
  static constexpr int32_t Assigned = 1;
  static constexpr int32_t ToBeAssigned = 2;
  static constexpr int32_t AutoAssigned = 3;
  static constexpr int32_t ToStore = 4;
  int32_t id = 0;
  int32_t num = 0;
  int32_t contribute = 0;
  int32_t applyNum = 0;
  int32_t state = 0;
};

/// All that was won in a battle.
struct BattlefieldBooty {
  Map<int32_t, Booty> bootys;
};

/// A battle of an alliance.
struct GangBattleBean {
  int64_t roomId = 0;  ///< above 0 while there is a room
  int32_t battlefieldPrototypeId = 0;
  int32_t state = 0;  ///< 1 preparing, 2 open, 3 waiting for a match, 4 closed, 5 quit
  int32_t maxMemberCnt = 0;
  int32_t curMemberCnt = 0;
  int64_t startYetTime = 0;      ///< seconds that it has run
  int32_t battleProgess = 0;     ///< percent
  int32_t battleInstanceId = 0;  ///< above 0 once the battle runs
  battle::LobbyBattlecopyBean battleInstanceBean;
  Text bootyKey;
  BattlefieldBooty booty;
  bool hasReinforeReq = false;  ///< reinforcements are asked for
  Text commanderName;
  int32_t isJoinBattle = 0;  ///< -1: the player may not join
};

/// Asks for the open battles of an alliance.
struct LobbyGangBattleInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 473);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t watchType = 0;  ///< 0 for the alliance's list, 2 for the season
    int32_t page = 0;       ///< from 0
  };
};

/// A page of open battles.
struct LobbyGangBattleInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 474);
  struct Data {
    int32_t maxOpenBattleCnt = 0;
    List<GangBattleBean> gangBattleList;
    int32_t nextReinforeceTime = 0;
    int32_t totalSize = 0;  ///< pages
  };
};

/// Asks for the battles that ended in the last 24 hours.
struct LobbyGangOverBattleIn24HoursReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 486);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The battles that ended in the last 24 hours.
struct LobbyGangOverBattleIn24HoursRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 487);
  struct Data {
    List<GangBattleBean> overBattleList;
  };
};

/// A player of an alliance battle.
struct GangBattleMember {
  int32_t ranklistPosition = 0;
  Text avatar;
  Text roleName;
  int32_t position = 0;  ///< duty in the alliance
  int32_t level = 0;
  int32_t battlePoint = 0;
  int32_t battleLevel = 0;
  Text gangName;
};

/// Asks who plays in a battle.
struct LobbyGangBattleMemberReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 475);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t targetRoomId = 0;
    int32_t instanceId = 0;
  };
};

/// Who plays in a battle.
struct LobbyGangBattleMemberRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 476);
  struct Data {
    List<GangBattleMember> gangBattleMembers;
  };
};

/// An alliance that the player's own can challenge.
struct ChallengableGangBean {
  static constexpr int32_t eStateNormal = 0;
  static constexpr int32_t eApplied = 1;
  static constexpr int32_t eBusy = 2;
  int32_t ranklistPosition = 0;
  Text id;  ///< the number that players see
  int64_t gangId = 0;
  Text gangName;
  Text leaderName;
  Text badge;
  int32_t curMemberCnt = 0;
  int32_t maxMemberCnt = 0;
  int32_t power = 0;
  int32_t state = 0;
};

/// Asks for the alliances that can be challenged.
struct LobbyMeetbattleChallengeListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 477);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The alliances that can be challenged.
struct LobbyMeetbattleChallengeListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 478);
  struct Data {
    List<ChallengableGangBean> challengable;
  };
};

/// Challenges an alliance to a battle on a battlefield. Answered by LobbyRequestRes.
struct LobbyMeetbattleChallengeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 479);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t targetGangId = 0;
    int32_t battlefieldProtptypeId = 0;
  };
};

/// Takes up a challenge. Answered by LobbyRequestRes.
struct LobbyMeetbattleAcceptChallengeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 480);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t id = 0;  ///< of the push message that told of it
  };
};

/// Turns a challenge down. Answered by LobbyRequestRes.
struct LobbyMeetbattleRefuseChallengeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 481);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t id = 0;
  };
};

/// Joins a battle, or goes back to the one that the role was in. Also declines.
struct LobbyHandleMeetBattleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 517);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t instanceId = 0;
    bool join = true;
  };
};

/// The battle, to be entered at once.
struct LobbyHandleMeetBattleRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 518);
  struct Data {
    battle::LobbyBattlecopyBean battleDetail;
  };
};

/// Asks for the level of the alliance.
struct GangLevelUpInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 442);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// The level of the alliance.
struct GangLevelUpInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 443);
  struct Data {
    int32_t level = 0;
    int32_t exp = 0;        ///< within the level
    int32_t materials = 0;  ///< that can be donated
  };
};

/// Donates materials, which give the alliance experience.
struct LobbyGangLevelUpReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 417);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t materials = 0;
  };
};

/// Whether they were taken.
struct LobbyGangLevelUpRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 418);
  struct Data {
    int32_t code = 0;
  };
};

/// Asks for the technologies of the alliance.
struct LobbyGangTechInfoTreeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 503);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// The technologies of the alliance.
struct LobbyGangTechInfoTreeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 504);
  struct Data {
    Set<int32_t> studiedTechs;
    common::LobbyGangTechInfoStudyingState studyingTech;
    int32_t techPoints = 0;
    float gangGold = 0;
  };
};

/// Starts or stops the study of a technology.
struct LobbyGangTechInfoOpReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 505);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t opType = 0;  ///< 1 start studying, 2 stop
    int32_t techId = 0;
  };
};

/// It was started or stopped. A refusal is a LobbyRequestRes.
struct LobbyGangTechInfoOpRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 506);
  struct Data {
    int32_t opType = 0;
    int32_t techId = 0;
    int32_t techPoints = 0;
    float gangGold = 0;
  };
};

/// Asks which technologies have an effect, and which of them are in force.
struct LobbyGangTechInfoEffectReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 507);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// The technologies with an effect.
struct LobbyGangTechInfoEffectRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 508);
  struct Data {
    Set<int32_t> studiedEffects;
    Set<int32_t> activeEffects;  ///< at most 5
    Text checkTime;
    float gangGold = 0;
    bool valid = true;  ///< the active ones are in use
  };
};

/// Puts other effects in force.
struct LobbyGangChangeTechInfoEffectReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 509);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    Set<int32_t> activeEffects;  ///< all of them, also those that stay
  };
};

/// They are in force. A refusal is a LobbyRequestRes.
struct LobbyGangChangeTechInfoEffectRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 510);
  struct Data {
    float gangGold = 0;
  };
};

/// A technology of the technology centre.
struct GangTechBean {
  int32_t techId = 0;
  int32_t curlevel = 0;
  int32_t exp = 0;
};

/// A technology to be bought.
struct GangTechInfo {
  int32_t id = 0;
  int32_t level = 0;
  int64_t time = 0;
  int32_t cost = 0;
};

/// Asks for the technology centre.
struct TechCenterInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 431);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// The technology centre.
struct TechCenterInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 432);
  struct Data {
    int32_t materials = 0;
    List<GangTechBean> techlist;
  };
};

/// Asks for the technologies to be bought.
struct BuyGangTechInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 435);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// The technologies bought and to be bought.
struct BuyGangTechInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 436);
  struct Data {
    int32_t buildLevel = 0;
    int64_t contributions = 0;
    int32_t queueLength = 0;
    List<GangTechInfo> ownList;
    List<GangTechInfo> techList;
  };
};

/// Buys a technology.
struct LobbyGangBuyTechReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 454);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t techId = 0;
  };
};

/// Cancels a purchase.
struct LobbyGangCancelTechReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 455);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t techId = 0;
  };
};

/// Donates materials to a technology.
struct LobbyGangTechDonateReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 456);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t materials = 0;
    int32_t techId = 0;
  };
};

/// Whether they were taken.
struct LobbyGangTechDonateRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 457);
  struct Data {
    int32_t code = 0;
  };
};

/// A chest that came from a member of the alliance.
struct RewardChestBean {
  int64_t chestId = 0;
  int32_t goodsId = 0;
  Text playerName;
  int32_t time = 0;  ///< milliseconds left to open it; 0 or less: expired
};

/// Asks for the role's chests.
struct LobbyGangRewardChestsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 498);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The role's chests, expired ones too.
struct LobbyGangRewardChestsRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 499);
  struct Data {
    List<RewardChestBean> rewardChests;
  };
};

/// Opens a chest. The goods come in officer::LobbyExchangeGoodsRep.
struct OpenRewardChestReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 500);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t chestId = 0;  ///< -1: all that have not expired
  };
};

/// What was in a chest; unused.
struct OpenRewardChestRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 501);
  struct Data {
    Map<int32_t, int32_t> goods;
  };
};

/// Throws an expired chest away.
struct RemoveRewardChestReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 502);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t chestId = 0;  ///< -1: all that have expired
  };
};

/// Asks for other goods in the alliance's store; unused.
struct RefreshRandomStoreReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 441);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// Asks for the alliance's awards; unused.
struct LobbyGetAwardGoodsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 491);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// Asks for the weapon technologies of the role itself.
struct LobbyTechInfoTreeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 521);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The weapon technologies of the role.
struct LobbyTechInfoTreeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 522);
  struct Data {
    Map<int32_t, int32_t> techMap;  ///< technology → level; one that is missing is at level 0, locked
    Map<int32_t, float> goodsBag;   ///< goods → amount held
  };
};

/// Goods and their number.
struct GoodBean {
  int32_t id = 0;
  int32_t num = 0;
};

/// Unlocks a technology.
struct LobbyTechInfoUnLockReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 523);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t techId = 0;
  };
};

/// The unlocked technology.
struct LobbyTechInfoUnLockRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 524);
  struct Data {
    int32_t resCode = 0;
    common::LobbyRoleTechBean tech;
    Map<int32_t, GoodBean> needGood;
  };
};

/// Raises a technology by a level, or unlocks it.
struct LobbyTechInfoLevelUpReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 525);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t techId = 0;
  };
};

/// The weapon technologies of the role afterwards.
struct LobbyTechInfoLevelUpRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 526);
  struct Data {
    int32_t resCode = 0;
    Map<int32_t, int32_t> techMap;  ///< all technologies and goods anew, as in LobbyTechInfoTreeRep
    Map<int32_t, float> goodsBag;
  };
};

/// Confirms that a technology is to be unlocked.
struct LobbyTechInfoUnLockConfirmReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 527);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t techId = 0;
  };
};

/// Whether that went well.
struct LobbyTechInfoUnLockConfirmRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 528);
  struct Data {
    int32_t resCode = 0;
    Text status;
  };
};

/// Asks for the role's technology points.
struct LobbysynTechInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 529);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The role's technology points.
struct LobbysynTechInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 530);
  struct Data {
    int32_t max = 0;
    int64_t time = 0;  ///< seconds to the next point
    int32_t techPoint = 0;
  };
};

/// Goods that a city in an alliance battle needs.
struct PBReinforceObj {
  static constexpr int32_t eDefault = 0;
  static constexpr int32_t eApplied = 1;
  static constexpr int32_t eNotApply = 2;
  int32_t id = 0;
  int32_t goodsId = 0;
  Text name;
  int32_t storageNum = 0;
  int32_t needNum = 0;
  int32_t state = 0;
  int64_t leftTime = 0;  ///< seconds, once applied for
};

/// What a city in an alliance battle needs.
struct CityReinforceBean {
  Text name;
  int32_t instanceId = 0;
  List<PBReinforceObj> reinforces;
};

/// Asks what the cities of a battle need.
struct CBReinforceInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 492);
  struct Data {
    Text sessionId;
    int64_t roleId = 0;
    int32_t sceneId = 0;  ///< the battle's instance
  };
};

/// What the cities of a battle need.
struct BCReinforceInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 493);
  struct Data {
    int32_t sceneId = 0;
    int64_t nextReinforceTime = 0;  ///< seconds
    List<CityReinforceBean> applyList;
  };
};

/// Applies for goods. Answered by LobbyRequestRes.
struct CBReinforceApplyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 494);
  struct Data {
    Text sessionId;
    int64_t roleId = 0;
    int32_t sceneId = 0;
    int32_t instanceId = 0;  ///< the city
    int32_t index = 0;       ///< id of the goods' PBReinforceObj; -1: all of the city
  };
};

/// Whether they were applied for; unused.
struct BCReinforceApplyRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 495);
  struct Data {
    int32_t code = 0;
  };
};

/// Takes an application back. Answered by LobbyRequestRes.
struct CBReinforceCancelReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 496);
  struct Data {
    Text sessionId;
    int64_t roleId = 0;
    int32_t sceneId = 0;
    int32_t instanceId = 0;
    int32_t index = 0;
  };
};

/// Whether it was taken back; unused.
struct BCReinforceCancelRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 497);
  struct Data {
    int32_t code = 0;
  };
};

/// Gives the alliance another badge.
struct LobbyChangeBadgeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 437);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text badge;
    int64_t gangId = 0;  ///< left 0: the role's own
  };
};

/// Whether it got the badge.
struct LobbyChangeBadgeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 438);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Changes the announcement of the alliance.
struct LobbyChangeAnnouncementReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 439);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text announcement;
    int64_t gangId = 0;  ///< left 0: the role's own
  };
};

/// Whether it was changed.
struct LobbyChangeAnnouncementRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 440);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Makes the role anonymous in its alliance, or known again. Answered by LobbyRequestRes.
struct LobbySetGangAnonymousReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 511);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t trend = 0;  ///< 1 anonymous, 0 not
  };
};

/// Says who may join the alliance. Answered by LobbyRequestRes.
struct LobbyGangSetApplyStrategy {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 514);
  struct Data {
    Text sessionId;
    int64_t roleId = 0;
    int32_t strategy = 0;  ///< applyStrategy of LobbyGangRank
    int32_t strategyLevel = 0;
  };
};

/// Asks how long a role that left its alliance must wait for the next one.
struct LobbyGangLimitTimeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 531);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// How long the role must wait.
struct LobbyGangLimitTimeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 532);
  struct Data {
    int64_t time = 0;  ///< milliseconds; below 1000: not at all
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::gang
