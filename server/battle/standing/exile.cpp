// What a commander is told who thinks of giving up, or has lost his last city.

#include "protocol/ls/battlefield.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/ending/rewards.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::battlefield;

/// The record has no place for the VIP bonus, so each part holds its own share of it: they add up to what is paid.
int32_t ScoreWithVip(const Income& income) {
  return income.ofScore + static_cast<int32_t>(int64_t{income.ofScore} * income.vipPercent / 100);
}
int32_t RankWithVip(const Income& income) { return income.Total() - ScoreWithVip(income); }

BattlefieldSurrenderRewardInfoRep::Data TellProspects(Commander& commander,
                                                      const BattlefieldSurrenderRewardInfoReq::Data&) {
  const Earnings earnings = EarningsOnGivingUp(commander);
  return {.roleRank = RankOf(commander),
          .roleRankTop = static_cast<int32_t>(commander.battle.commanders.size()),
          .gangRank = RankOfGang(commander.battle, GangIdOf(commander.battle, commander.id)),
          .gangRankTop = static_cast<int32_t>(GangsIn(commander.battle).size()),
          .roleScore = WinPointsOf(commander),
          .roleScoreBattleRecord = ScoreWithVip(earnings.honour),
          .roleRankBattleRecord = RankWithVip(earnings.honour),
          .roleScoreGold = ScoreWithVip(earnings.money),
          .roleRankGold = RankWithVip(earnings.money),
          .rewardMap = earnings.Goods(),
          .kickLaveTime = ExileTimeLeft(commander),
          .assess = earnings.grade};
}

const Feature exile = {On<BattlefieldSurrenderRewardInfoReq, BattlefieldSurrenderRewardInfoRep>(TellProspects)};

}  // namespace
}  // namespace server
