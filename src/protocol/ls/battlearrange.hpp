#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"
#include "protocol/ls/login.hpp"

namespace kx::ls::protocol::battlearrange {

// Relations between alliances: 1 hostile, 2 allied, 3 neutral.

/// A role in a rank list or among an alliance's members. Which figures are filled depends on the list.
struct LogicMemnberRankInfo {
  int64_t roleId = 0;
  Text roleIcon;  ///< sprite of the head
  int32_t rank = 0;
  Text name;
  int32_t battleLevel = 0;
  int32_t battleScore = 0;
  int32_t gangScore = 0;
  int32_t fightScore = 0;
  int32_t totalScore = 0;
  int32_t kill = 0;
  int32_t dead = 0;
  int64_t rewardGold = 0;
  bool isQuit = true;        ///< has left the battlefield
  int32_t position = 0;      ///< 1 leader, 2 adviser, 3 soldier
  int32_t rankChange = 0;    ///< -1 down, 0 as before, 1 up, any other for a new entry
  int32_t relationType = 0;  ///< to the player
  Text gangName;
  int64_t gangId = 0;  ///< below 0 for no alliance
  int32_t camp = 0;
  int32_t resultScore = 0;
  int32_t build = 0;
  int32_t cityNum = 0;
  bool isOnline = true;
  int32_t villageNum = 0;
  int32_t resNum = 0;
  int32_t militaryNum = 0;
  int32_t tNumber = 0;    ///< stands before the army's type and grade
  int32_t armyType = 0;   ///< row of the lobby's army types
  int32_t armyGrade = 0;  ///< row of the lobby's army grades
};

/// Asks for an alliance and its members.
struct LogicGangMembersReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5101);
  struct Data {
    int64_t gangId = 0;  ///< 0 for the player's own
  };
};

/// An alliance and its members.
struct LogicGangMembersRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5102);
  struct Data {
    int32_t retCode = 0;
    Text gangIcon;  ///< badge picture
    Text gangLeaderName;
    Text gangLeaderIcon;     ///< sprite of the head
    int32_t levelExp = 0;    ///< within the level
    int32_t levelMax = 0;    ///< completes the level
    int32_t techPoints = 0;  ///< victory points
    int32_t lobbyGangMembers = 0;
    int32_t lobbyGangMembersTop = 0;
    int32_t gangMembers = 0;
    int32_t gangMembersTop = 0;
    int32_t lobbyGangMoney = 0;
    int64_t seqId = 0;  ///< the number that players see
    Text gangName;
    int32_t gangLevel = 0;
    Text announcement;
    List<LogicMemnberRankInfo> gangMemberList;
    int64_t buildTime = 0;  ///< milliseconds since 1970
    int32_t strength = 0;
    int32_t gangScore = 0;
    int32_t gangScoreLevevl = 0;
    int32_t ranking = 0;                 ///< below 0 for none
    Text campName;                       ///< empty for none
    bool myGang = true;                  ///< the player's own
    Map<int64_t, int64_t> offLineTimes;  ///< role → server time in milliseconds at which it went
  };
};

/// Asks for the commanders' ranks.
struct LogicAllMemberRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5103);
  struct Data {};
};

/// The commanders' ranks.
struct LogicAllMemberRankRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5104);
  struct Data {
    bool isOld = true;
    List<LogicMemnberRankInfo> allMemberList;
  };
};

/// An alliance in the rank list.
struct LogicGangRankInfo {
  int64_t gangId = 0;
  int32_t rank = 0;
  int32_t relationType = 0;  ///< to the player's alliance
  Text name;
  Text leader;
  int32_t level = 0;
  int64_t score = 0;
  int32_t flag = 0;  ///< victory points
  int64_t rewardGold = 0;
  int32_t rankChange = 0;  ///< as in LogicMemnberRankInfo
  int32_t camp = 0;
  int32_t resultScore = 0;
  GangFlagBean gangFlagBean;
  int32_t battleNum = 0;  ///< members on this battlefield
  int32_t battleMax = 0;
  int32_t cityNum = 0;
  int32_t lobbyMemberNum = 0;
  int32_t lobbyMemberTop = 0;
};

/// Asks for the alliances' ranks.
struct LogicGangRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5105);
  struct Data {};
};

/// The alliances' ranks.
struct LogicGangRankRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5106);
  struct Data {
    List<LogicGangRankInfo> gangRankInfoList;
  };
};

/// Another alliance and how it stands to the player's.
struct LogicDipSituation {
  int64_t gangId = 0;
  int32_t rank = 0;
  int32_t relationType = 0;
  Text gangIcon;  ///< badge picture
  Text name;
  Text leader;
  int32_t limitNum = 0;  ///< places for members
  int32_t num = 0;       ///< members
};

/// A diplomatic request, or the answer to one.
struct ForeignApplyBean {
  int32_t id = 0;
  int64_t gangId = 0;
  Text name;
  int32_t relationType = 0;  ///< the one asked for
  int32_t originalType = 0;  ///< the one before
  int32_t type = 0;          ///< 1 waits for an answer, 2 is an answer
  bool read = true;
  bool handle = true;
  int64_t time = 0;    ///< milliseconds since 1970
  int64_t delay = 0;   ///< milliseconds until a hostility takes effect
  bool result = true;  ///< of an answer: accepted
};

/// Asks how the alliances stand to the player's.
struct LogicDipSituationReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5107);
  struct Data {};
};

/// How they stand.
struct LogicDipSituationRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5108);
  struct Data {
    bool right = true;  ///< the player may change relations and answer requests
    List<LogicDipSituation> dipSituationList;
    List<ForeignApplyBean> foreignApplyList;
  };
};

/// Names a ForeignApplyBean.
struct LogicDipRelationDelReadBean {
  int32_t id = 0;
  int32_t type = 0;
  int64_t gangId = 0;
};

/// Removes requests that were dealt with.
struct LogicDipRelationDel {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5109);
  struct Data {
    int64_t gangId = 0;  ///< the player's alliance
    List<LogicDipRelationDelReadBean> delList;
  };
};

/// Marks requests as read. Unused.
struct LogicDipRelationRead {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5110);
  struct Data {
    int64_t gangId = 0;
    List<LogicDipRelationDelReadBean> redList;
  };
};

/// Asks another alliance for a new relation.
struct LogicDipRelationChangeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5111);
  struct Data {
    int64_t selfGangId = 0;
    int64_t gangId = 0;
    int32_t relationType = 0;
  };
};

/// Answers another alliance's request.
struct LogicDipRelationChangeConfirmReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5112);
  struct Data {
    int64_t selfGangId = 0;
    int64_t gangId = 0;
    int32_t relationType = 0;
    bool result = true;  ///< accepted
  };
};

/// Whether requests wait.
struct LogicDipHaveNew {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5113);
  struct Data {
    bool haveNew = true;
  };
};

/// Unused.
struct StartTeachBattleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5114);
  struct Data {};
};

/// The tutorial battle has begun. The client makes it itself.
struct StartTeachBattleRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5115);
  struct Data {
    int32_t retCode = 0;
  };
};

/// How the player's side and its strongest enemy stand.
struct BattlefieldVictoryProgressRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5116);
  struct Data {
    int64_t leftTime = 0;  ///< milliseconds
    Text ownerName;
    Text enemyName;
    int64_t ownerId = 0;  ///< an alliance, or a camp's number
    int64_t enemyId = 0;  ///< likewise
    Text ownerBadge;
    Text enemyBadge;
    int32_t ownerRank = 0;
    int32_t enemyRank = 0;
    int32_t ownerWinPoint = 0;
    int32_t enemyWinPoint = 0;
    int32_t needWinPoint = 0;  ///< points that win
  };
};

/// Asks what wins the battle.
struct BattlefiledVictoryConditionsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5117);
  struct Data {};
};

/// What wins the battle.
struct BattlefiledVictoryConditionsRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5118);
  struct Data {
    int32_t needWinPoint = 0;    ///< points that win
    int64_t battlefileTime = 0;  ///< milliseconds left
  };
};

/// Asks who brought or cost a side victory points.
struct PersonalBattlefieldLogReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5119);
  struct Data {
    bool owner = true;  ///< the player's side, not the enemy's
  };
};

/// The log of that side.
struct PersonalBattlefieldLogRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5120);
  struct Data {
    List<login::Log> logs;
  };
};

/// Asks the same of an alliance.
struct GangBattlefieldLogReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5121);
  struct Data {
    int64_t gangId = 0;
  };
};

/// The log of that alliance.
struct GangBattlefieldLogRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5122);
  struct Data {
    List<login::Log> logs;
  };
};

/// Asks for the fighters' ranks.
struct LogicAllMemberBattleRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5123);
  struct Data {};
};

/// The fighters' ranks.
struct LogicAllMemberBattleRankRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5124);
  struct Data {
    List<LogicMemnberRankInfo> allMemberList;
  };
};

/// Asks how the player stands in the battle.
struct LogicRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5125);
  struct Data {};
};

/// How the player stands.
struct LogicRankRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5126);
  struct Data {
    int32_t roleRank = 0;   ///< 0 for none
    int32_t gangRank = 0;   ///< 0 for none
    int64_t startTime = 0;  ///< milliseconds since 1970; 0 while unknown
    int64_t leftTime = 0;   ///< milliseconds
  };
};

/// Whether the request for a new relation was taken.
struct LogicDipRelationChangeRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5127);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Asks for the ranks by cities.
struct LogicAllMemberCityRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5128);
  struct Data {};
};

/// The ranks by cities.
struct LogicAllMemberCityRankRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5129);
  struct Data {
    List<LogicMemnberRankInfo> allMemberList;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::battlearrange
