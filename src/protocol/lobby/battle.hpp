#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::lobby::protocol::battle {

// A battle copy is one run of a battlefield; its prototype is a row of the battlefield table, whose `memberType` makes
// it a personal battle (1) or an alliance battle (2).

/// A battle that the role may start or join.
struct LobbyBattles {
  Text name;
  int32_t battleId = 0;          ///< the prototype
  int64_t roomId = 0;            ///< a room that the role may join; 0 or less for none
  int32_t battleInstanceId = 0;  ///< a running alliance battle that the role may join; 0 or less for none
  bool canEnter = true;
  List<Text> whyCantEnter;  ///< what is missing; each may name a sprite in brackets and ends with a value
  int32_t passStar = 0;     ///< the grade reached; 0 for none
  int32_t roomCurMemberCnt = 0;
  int32_t roomMaxMemberCnt = 0;
  int32_t order = 0;
  int32_t cupType = 0;        ///< cup level of the role's alliance; below 1 for none
  Text curFirstRankGangName;  ///< who leads the season; empty or "--" for nobody
  Text extLeague;
  Text extLeagueDes;
};

/// Asks for the battles on offer.
struct ChooseBattleTypeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 201);
  struct Data {
    int32_t type = 0;  ///< 1 personal, 2 alliance
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The battles on offer.
struct ChooseBattleTypeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 202);
  struct Data {
    List<LobbyBattles> battleList;
    int32_t selfGangLeagueMatchLevel = 0;
  };
};

/// A battle copy as one role sees it.
struct LobbyBattlecopyBean {
  int32_t id = 0;        ///< the copy
  int32_t battleId = 0;  ///< the prototype
  Text ip;
  Text port;                  ///< a number as text
  int32_t joinBattleNum = 0;  ///< players in it
  bool joinable = false;
  int32_t state = 0;
  float progress = 0;  ///< 1 is the end
  int64_t startTime = 0;
  int32_t elapsed = 0;           ///< seconds since the start
  int64_t inQueueTime = 0;       ///< seconds that the role has waited
  int64_t averageQueueTime = 0;  ///< seconds to wait; in state `Matched` the time left to enter
  int64_t roomId = 0;            ///< 0 or less for a role that waits alone

  // States.
  static constexpr int32_t Matched = 1;
  static constexpr int32_t Running = 2;
  static constexpr int32_t InRoom = 3;
  static constexpr int32_t InQueue = 4;
  static constexpr int32_t Ended = 5;       ///< the reward waits
  static constexpr int32_t LeftRoom = 6;    ///< set by the client alone
  static constexpr int32_t LeftQueue = -1;  ///< set by the client alone
};

/// Asks for the running copies of a prototype.
struct ShowBattlecopyListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 203);
  struct Data {
    int32_t battleId = 0;  ///< the prototype
    Text sessionId;
  };
};

/// The running copies.
struct ShowBattlecopyListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 204);
  struct Data {
    List<LobbyBattlecopyBean> battlecopyList;
  };
};

/// Asks for the copies that the role is in or waits for.
struct RoleDoingBattlecopyListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 205);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The role's copies, and the state of the alliance season. Times are server times in milliseconds.
struct RoleDoingBattlecopyListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 206);
  struct Data {
    List<LobbyBattlecopyBean> battlecopyList;
    int64_t endRegisterTime = 0;  ///< when the rooms of the season close
    int64_t startNextRoundTime = 0;
    int64_t serverCurTime = 0;
    int32_t curRound = 0;
    int32_t state = 0;      ///< 0 locks the battles of the season
    bool hasReward = true;  ///< a season reward waits
    int64_t startFightTime = 0;
  };
};

/// Enters a running copy.
struct EnterBattlecopyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 207);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t id = 0;  ///< the copy
  };
};

/// Where the copy runs.
struct EnterBattlecopyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 208);
  struct Data {
    int32_t errCode = 0;
    int32_t id = 0;  ///< the copy
    Text addr;       ///< "host:port"
    Text token;
    int32_t battleId = 0;  ///< the prototype
  };
};

/// A battle that the role took part in.
struct BattlefieldHistoryCard {
  int32_t id = 0;        ///< the copy
  int32_t modelId = 0;   ///< the prototype
  int32_t stopTime = 0;  ///< seconds since 1970
  bool state = true;     ///< the reward was collected
  int32_t currState = 0;

  static constexpr int32_t NotEnd = 0;
  static constexpr int32_t End = 1;
};

/// Asks for the role's battles.
struct LobbyBattlefieldHistoryReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 209);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The role's battles.
struct LobbyBattlefieldHistoryRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 210);
  struct Data {
    List<BattlefieldHistoryCard> battlefields;
  };
};

/// What the role earned.
struct LobbyReward {
  int32_t grade = 0;  ///< 1 A to 5 E, 6 S
  int32_t lobbyMoney = 0;
  int32_t lobbyRenown = 0;
  int32_t gangExp = 0;
  int32_t techPoint = 0;
  Map<int32_t, int32_t> goods;  ///< goods → count
  bool state = true;            ///< was collected
};

/// A figure of the statistics.
struct LobbyRecordInfo {
  int32_t total = 0;
  int32_t curr = 0;  ///< at the end
};

/// How an alliance stood.
struct LobbyGangVPointDetail {
  Text gangName;  ///< empty for no alliance
  Text gangBadgeId;
  int32_t rank = 0;
  int32_t gainVPoint = 0;
  int32_t targetVPoint = 0;
  GangFlagBean gangFlag;
  int32_t gangScore = 0;
};

/// A role's income of one kind. -1 stands for none.
struct LobbyPrivateIncomeBean {
  int32_t gangRankIncome = 0;
  int32_t gangWinLoseAddition = 0;
  int32_t gangWinLoseIncome = 0;
  int32_t campWinAddition = 0;
  int32_t campWinIncome = 0;
  int32_t rankIncome = 0;
  int32_t scoreIncome = 0;
  int32_t totalIncome = 0;
  int32_t vipAddition = 0;
  int32_t gangRankAddition = 0;
  int32_t vipPercent = 0;
  int32_t gangRankPercent = 0;
};

/// A role's incomes.
struct LobbyPrivateIncomeBlock {
  LobbyPrivateIncomeBean money;
  LobbyPrivateIncomeBean exp;
  LobbyPrivateIncomeBean battleScore;
};

/// An alliance's income of one kind. -1 stands for none.
struct LobbyGangIncomeBean {
  int32_t gangWinLoseAddition = 0;
  int32_t gangWinLoseIncome = 0;
  int32_t rankIncome = 0;
  int32_t totalIncome = 0;
  int32_t gangRankAddition = 0;
  int32_t gangRankPercent = 0;
  int32_t cityNumAddition = 0;
  int32_t cityNumPercent = 0;
  int32_t cityNum = 0;
};

/// An alliance's incomes.
struct LobbyGangIncomeBlock {
  LobbyGangIncomeBean money;
  LobbyGangIncomeBean exp;
  LobbyGangIncomeBean battleScore;
};

/// Asks how a battle ended.
struct LobbyBattlefieldHistoryDetailReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 211);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t id = 0;  ///< the copy
  };
};

/// How a battle ended for the role: what NotifyBattlefieldClose tells in the battle, and a little more.
struct LobbyBattlefieldHistoryDetailRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 212);
  struct Data {
    int32_t id = 0;            ///< the copy
    int32_t originalType = 0;  ///< the prototype
    int32_t duration = 0;      ///< seconds
    float progress = 0;
    Text closeCauseId;  ///< row of the table of endings, whose text `parames` fill
    List<Text> parames;
    int32_t mapSize = 0;
    int32_t level = 0;
    int32_t armyNum = 0;  ///< troops at the end
    int32_t armyNumLimit = 0;
    int32_t leaderShip = 0;  ///< in use
    int32_t leaderShipLimit = 0;
    int32_t kill = 0;
    int32_t personalRank = 0;  ///< below 1 for none
    int32_t gangRank = 0;
    int32_t aceForces = 0;
    LobbyReward reward;
    int32_t lost = 0;
    int32_t produce = 0;
    /// 2001 villages, 2002 resource points, 2004 forces, 2005 cities, 2020 ports
    Map<int32_t, LobbyRecordInfo> builds;
    Map<int32_t, LobbyRecordInfo> resources;  ///< by goods
    int32_t privateScore = 0;
    int32_t result = 0;  ///< 1 champion, 2 win, 3 defeat, else over without a placing
    LobbyGangVPointDetail selfGangVPointDetail;
    LobbyGangVPointDetail otherGangVPointDetail;  ///< the champion
    LobbyPrivateIncomeBlock privateIncome;
    LobbyGangIncomeBlock gangIncome;
    int32_t copperCup = 0;
    int32_t silverCup = 0;
    int32_t goldCup = 0;
    int32_t gangRankSize = 0;  ///< how many alliances were ranked
  };
};

/// Opens a room, in which roles gather for a battle.
struct LobbyCreateRoomReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 213);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t roomType = 0;  ///< 1 personal, 2 alliance
    int32_t battlePrototypeId = 0;
  };
};

/// The new room.
struct LobbyCreateRoomRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 214);
  struct Data {
    int32_t retCode = 0;
    int32_t roomType = 0;
    int64_t roomId = 0;
  };
};

/// Leaves a room. Answered by LobbyRequestRes, like all requests below without an answer of their own.
struct LobbyLeaveRoomReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 215);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t roomId = 0;
    int32_t roomType = 0;
    int32_t battlePrototypeId = 0;
  };
};

/// Invites a friend into the room.
struct LobbyRoomInviteReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 216);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t targetRoleId = 0;
    int64_t roomId = 0;
    int32_t battlePrototypeId = 0;
  };
};

/// Hands the lead of the room over.
struct LobbyRoomChangeLeaderReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 217);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t roomId = 0;
    int64_t targetRoleId = 0;
    int32_t battlePrototypeId = 0;
  };
};

/// Joins a room that the server chooses.
struct LobbyJoinRoomReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 218);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battlePrototypeId = 0;
  };
};

/// The joined room.
struct LobbyJoinRoomRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 250);
  struct Data {
    int64_t roomId = 0;
    int32_t resultCode = 0;
    int32_t battlePrototypeId = 0;
    int32_t roomType = 0;
  };
};

/// A role in a room.
struct RoomMemberBean {
  int64_t roleId = 0;
  Text name;
  int32_t level = 0;
  Text gangName;
  Text avatar;  ///< sprite of the head
};

/// Asks who is in the room.
struct LobbyRoomInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 219);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t roomId = 0;
  };
};

/// Who is in the room.
struct LobbyRoomInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 220);
  struct Data {
    int32_t maxMemberCnt = 0;
    int64_t leaderId = 0;
    int32_t battlePrototypeId = 0;
    List<RoomMemberBean> members;
    Text roomChatUrl;
  };
};

/// Queues the room's members together.
struct LobbyRoomIntoQueue {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 221);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t roomId = 0;
    int32_t battlePrototypeId = 0;
  };
};

/// Takes the room's members into a running copy.
struct LobbyRoomIntoBattleInstance {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 222);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t roomId = 0;
    int32_t instanceId = 0;
  };
};

/// Sends a member out of the room.
struct LobbyKickRoomReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 223);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t roomId = 0;
    int64_t targetRoleId = 0;
    int32_t battlePrototypeId = 0;
  };
};

/// Queues the role alone.
struct LobbySingleRoleIntoQueue {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 224);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battlefieldPrototypeId = 0;
  };
};

/// Takes the role out of the queue.
struct LobbyRoleCancelQueueReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 225);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battlefieldPrototypeId = 0;
  };
};

/// Unused.
struct LobbyInitDoingBattleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 226);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battlefieldPrototypeId = 0;
    int32_t instanceId = 0;
  };
};

/// Collects the reward of a battle.
struct LobbyCollectBattlefiledRewardReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 227);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t instanceId = 0;
    int32_t battlefieldPrototypeId = 0;
  };
};

/// Whether the reward was paid.
struct LobbyCollectBattlefiledRewardRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 228);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Takes the room out of the queue.
struct LobbyRoomCancelQueueReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 229);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t roomId = 0;
    int32_t battlePrototypeId = 0;  ///< sent as 0
  };
};

/// Enters a battle against the computer. Unused.
struct LobbyRoleIntoPveReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 231);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battlePrototypeId = 0;
  };
};

/// The copy to enter.
struct LobbyRoleIntoPveRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 232);
  struct Data {
    LobbyBattlecopyBean battleDetail;
  };
};

/// Asks what the role takes into a battle. Unused.
struct LobbyPolicyAndOfficerCntReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 233);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t instanceId = 0;
  };
};

/// What the role takes into the battle, and how much it may.
struct LobbyPolicyAndOfficerCntRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 234);
  struct Data {
    int32_t curPolicyCnt = 0;
    int32_t maxPolicyCnt = 0;
    int32_t curOfficerCnt = 0;
    int32_t maxOfficerCnt = 0;
  };
};

/// Unused.
struct LobbyCheckBattleIsNewestReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 235);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t instanceId = 0;
  };
};

/// Unused.
struct LobbyCheckBattleIsNewestRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 236);
  struct Data {
    bool isNewest = true;
  };
};

/// Asks for the alliance league's season.
struct LobbyGetSeasonAndRoundReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 237);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The season and how the role's alliance stands in it. Times are server times in milliseconds.
struct LobbyGetSeasonAndRoundRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 238);
  struct Data {
    int32_t season = 0;
    int32_t curRound = 0;  ///< from 1
    int32_t maxRound = 0;
    int32_t curRoundType = 0;       ///< 1 has a label of its own
    int32_t finalBattleRound = -1;  ///< -1 for none
    int64_t startRoundTime = 0;
    int64_t endRegisterTime = 0;
    int64_t endRoundTime = 0;
    int64_t serverCurTime = 0;
    int32_t gangScore = 0;
    int32_t cupGoldCnt = 0;
    int32_t cupSilverCnt = 0;
    int32_t cupCopperCnt = 0;
    int32_t gangMatchRank = 0;  ///< 0 for none, below 0 for no battle yet
  };
};

/// Unused.
struct LobbyAnimationStarupReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 239);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// Unused.
struct LobbyAnimationStarupRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 240);
  struct Data {
    GangFlagBean falg;
    Text gangName;
  };
};

/// Asks how the season ended for the role's alliance.
struct LobbyAnimationMatchOverReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 241);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// How the season ended.
struct LobbyAnimationMatchOverRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 242);
  struct Data {
    GangFlagBean falg;
    Text gangName;
    int32_t season = 0;
    int32_t rank = 0;
    int32_t gold = 0;
    int32_t diamond = 0;
    int32_t medal = 0;  ///< row of the medal table; below 1 for none
    int32_t ret = 0;
    int32_t battleId = 0;  ///< the prototype
  };
};

/// Collects the season's reward.
struct LobbyGainLeagueMatchRewardReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 243);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t season = 0;
  };
};

/// The reward was paid.
struct LobbyGainLeagueMatchRewardRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 244);
  struct Data {
    int32_t result = 0;
  };
};

/// An announcement, perhaps with goods.
struct VersionNotice {
  int64_t id = 0;
  int32_t sceneId = 0;
  Text title;    ///< "title|n": n from 0 to 3 selects the tab's mark
  Text content;  ///< may hold one link
  bool bubble = true;
  int64_t effectiveTime = 0;  ///< when it starts to apply
  float activeTime = 0;
  int64_t sendTime = 0;
  Map<int32_t, int32_t> appendix;  ///< goods → count
  int32_t order = 0;               ///< its place among the tabs
};

/// Asks for the announcements.
struct LobbyVersionNoticeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 245);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text language;
  };
};

/// The announcements.
struct LobbyVersionNoticeRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 246);
  struct Data {
    int32_t ret = 0;
    Map<int64_t, VersionNotice> versionNotices;  ///< by id
  };
};

/// Takes the goods of an announcement.
struct LobbyCollectVersionNoticeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 247);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t id = 0;  ///< the announcement
    int32_t sceneId = 0;
  };
};

/// Whether the goods were paid.
struct LobbyCollectVersionNoticeRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 248);
  struct Data {
    int32_t ret = 0;
    int64_t id = 0;
  };
};

/// Redeems a gift code. Unused.
struct LB2LBUseCdKeyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 249);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Text cdKey;
    Text roleName;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::battle
