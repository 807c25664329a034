#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::battlefield {

/// What the player earned.
struct Reward {
  int32_t grade = 0;  ///< one of those below
  int32_t lobbyMoney = 0;
  int32_t lobbyRenown = 0;
  int32_t gangExp = 0;
  int32_t techPoint = 0;
  Map<int32_t, int32_t> goods;  ///< goods → count

  static constexpr int32_t S = 6;
  static constexpr int32_t A = 1;
  static constexpr int32_t B = 2;
  static constexpr int32_t C = 3;
  static constexpr int32_t D = 4;
  static constexpr int32_t E = 5;
};

/// A figure of the statistics.
struct BattlefieldRecordInfo {
  int32_t total = 0;
  int32_t curr = 0;  ///< at the end
};

/// How an alliance stood.
struct GangVPointDetail {
  Text gangName;  ///< empty for no alliance
  Text gangBadgeId;
  int32_t rank = 0;
  int32_t gainVPoint = 0;
  int32_t targetVPoint = 0;
  GangFlagBean gangFlag;
  int32_t gangScore = 0;
};

/// The player's income of one kind. -1 stands for none.
struct PrivateIncomeBean {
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

/// The player's incomes.
struct PrivateIncomeBlock {
  PrivateIncomeBean money;
  PrivateIncomeBean exp;
  PrivateIncomeBean battleScore;
};

/// The alliance's income of one kind. -1 stands for none.
struct GangIncomeBean {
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

/// The alliance's incomes.
struct GangIncomeBlock {
  GangIncomeBean money;
  GangIncomeBean exp;
  GangIncomeBean battleScore;
};

/// The battle is over, and this is how it ended for the player.
struct NotifyBattlefieldClose {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1501);
  struct Data {
    int32_t id = 0;            ///< the battlefield's number
    int32_t originalType = 0;  ///< row of the battlefield table
    int32_t duration = 0;      ///< seconds
    float progress = 0;
    Text closeCauseId;  ///< row of the table of endings, whose text `parames` fill
    List<Text> parames;
    int32_t mapSize = 0;
    int32_t level = 0;
    int32_t kill = 0;
    int32_t personalRank = 0;
    int32_t gangRank = 0;
    int32_t aceForces = 0;
    Reward reward;
    int32_t lost = 0;
    int32_t produce = 0;
    /// 2001 villages, 2002 resource points, 2004 forces, 2005 cities, 2020 ports
    Map<int32_t, BattlefieldRecordInfo> builds;
    Map<int32_t, BattlefieldRecordInfo> resources;  ///< by goods
    int32_t privateScore = 0;
    int32_t result = 0;  ///< 1 champion, 2 win, 3 defeat, else over without a placing
    GangVPointDetail selfGangVPointDetail;
    GangVPointDetail otherGangVPointDetail;  ///< the champion
    PrivateIncomeBlock privateIncome;
    GangIncomeBlock gangIncome;
    int32_t copperCup = 0;
    int32_t silverCup = 0;
    int32_t goldCup = 0;
    int32_t gangRankSize = 0;  ///< how many alliances were ranked
  };
};

/// Leaves the battle.
struct QuitBattlefieldReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1502);
  struct Data {
    int32_t quitType = 0;  ///< 0 the player wants to, 1 there is no place for him
  };
};

/// Whether he may. The wait counts before the code.
struct QuitBattlefieldRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1503);
  struct Data {
    int32_t retCode = 0;
    int32_t needTime = 0;  ///< seconds to wait first
  };
};

/// Asks for the day's result.
struct BattlefiledDayRewardReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1504);
  struct Data {};
};

/// How the day went for the player.
struct BattlefiledDayRewardRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1505);
  struct Data {
    int64_t data = 0;
    int32_t rank = 0;  ///< below 1 for none
    int32_t rankChange = 0;
    int32_t integral = 0;  ///< score
    int32_t integralChange = 0;
    int32_t diamond = 0;
    int32_t crystal = 0;
    int32_t gold = 0;
    int32_t exp = 0;
    bool state = true;  ///< nothing left to collect
  };
};

/// Collects its reward.
struct BattlefieldDayRewardReceiveReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1506);
  struct Data {};
};

/// Whether it was paid.
struct BattlefieldDayRewardReceiveRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1507);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Asks how the vote on victory stands.
struct DeclareWinInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1508);
  struct Data {};
};

/// How the vote on victory stands. Times are in milliseconds from now.
struct DeclareWinInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1509);
  struct Data {
    int64_t firstGangId = 0;  ///< the alliance that may declare; 0 or less for none
    Text firstGangName;
    GangFlagBean firstGangFlag;
    int64_t canDeclareTimeRemain = 0;  ///< until it may
    int32_t voteState = 0;             ///< 0 while no vote runs
    int32_t totalVoterCnt = 0;         ///< voices in all
    int32_t yesVoterCnt = 0;
    int32_t noVoterCnt = 0;
    int32_t myVoterCnt = 0;           ///< the player's voices
    int32_t selfVoteState = 0;        ///< 0 not yet, 1 yes, 2 no
    int64_t nextRefreshTime = 0;      ///< until the counts change
    Map<int32_t, int32_t> layoutMap;  ///< territory → 1 yes, 2 no
    int32_t winNeedPercent = 0;       ///< of yes; decides the vote
    int64_t battleTime = 0;           ///< until the battle ends
    int64_t voteExtendTime = 0;       ///< added by the vote
    int32_t selfRank = 0;
    int32_t selfGangRank = 0;
    int32_t selfCityCnt = 0;
    int32_t voteType = 0;  ///< as in the battlefield table
    int32_t score = 0;
    int32_t canVoteByLessPeople = 0;

    /// The part of all voices that `count` is, in percent with one decimal.
    float Percent(int32_t count) const { return static_cast<float>(count * 1000LL / std::max(totalVoterCnt, 1)) / 10; }
  };
};

/// Declares victory, which opens the vote.
struct DeclareWinReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1510);
  struct Data {};
};

/// Whether the vote is open.
struct DeclareWinRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1511);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Votes.
struct DeclareWinVoteReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1512);
  struct Data {
    int32_t voteType = 0;    ///< 1 yes, 2 no
    int64_t voteGangId = 0;  ///< the alliance that declared
  };
};

/// Whether the vote counts.
struct DeclareWinVoteRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1513);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Unused.
struct DeclareWinVoteLayoutReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1514);
  struct Data {};
};

/// Unused.
struct DeclareWinVoteLayoutRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1515);
  struct Data {
    Map<int32_t, int32_t> layoutMap;
  };
};

/// News of the vote.
struct NotifyCanDeclareWin {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1516);
  struct Data {
    int32_t notifyType = 0;  ///< 1 `gangId` may declare victory, 2 a vote runs, 3 the ranks have changed
    int64_t gangId = 0;
  };
};

/// Asks what the player can do about the vote.
struct CheckMyVoteBoxStateReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1517);
  struct Data {};
};

/// What the player can do about it.
struct CheckMyVoteBoxStateRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1518);
  struct Data {
    int32_t myVoteBoxState = 0;  ///< 0 nothing, 1 declare, 2 vote, 3 has voted
  };
};

/// Asks what the battle would bring if it ended now.
struct CheckMyFutureIncomeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1519);
  struct Data {
    int32_t forceCalc = 0;  ///< always 0
  };
};

/// What it would bring.
struct CheckMyFutureIncomeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1520);
  struct Data {
    Map<int32_t, int32_t> rewardMap;  ///< goods → count
  };
};

/// What the ranks `min` to `max` earn.
struct BattlefieldRankRewardInfo {
  int32_t min = 0;
  int32_t max = 0;
  Map<int32_t, int32_t> rewardMap;  ///< goods → count
};

/// Asks what each rank earns.
struct CheckBattlefieldRankRewardReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1521);
  struct Data {};
};

/// What each rank earns.
struct CheckBattlefieldRankRewardRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1522);
  struct Data {
    List<BattlefieldRankRewardInfo> rewardList;
  };
};

/// How many are still in the battle.
struct UpdateBattlefieldSimpleInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1523);
  struct Data {
    int32_t playerNum = 0;
    int32_t gangNum = 0;
  };
};

/// Asks how the beaten player stands.
struct BattlefieldSurrenderRewardInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1524);
  struct Data {};
};

/// How he stands and what he has earned.
struct BattlefieldSurrenderRewardInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1525);
  struct Data {
    int32_t roleRank = 0;  ///< below 1 for none
    int32_t roleRankTop = 0;
    int32_t gangRank = 0;  ///< below 1 for none
    int32_t gangRankTop = 0;
    int32_t roleScore = 0;
    int32_t roleScoreBattleRecord = 0;  ///< what the score adds to the battle record, and so on
    int32_t gangRankBattleRecord = 0;
    int32_t roleRankBattleRecord = 0;
    int32_t roleScoreGold = 0;  ///< the same in gold
    int32_t gangRankGold = 0;
    int32_t roleRankGold = 0;
    Map<int32_t, int32_t> rewardMap;  ///< goods → count
    int64_t kickLaveTime = 0;         ///< milliseconds until he has to leave; 0 or less: he may stay
    int32_t assess = 0;               ///< grade, as in Reward
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::battlefield
