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

BattlefieldSurrenderRewardInfoRep::Data TellProspects(Commander& commander,
                                                      const BattlefieldSurrenderRewardInfoReq::Data&) {
  const Earnings earnings = EarningsOf(commander, 0);
  return {.roleRank = RankOf(commander),
          .roleRankTop = static_cast<int32_t>(commander.battle.commanders.size()),
          .gangRank = RankOfGang(commander.battle, GangIdOf(commander.battle, commander.id)),
          .gangRankTop = static_cast<int32_t>(GangsIn(commander.battle).size()),
          .roleScore = WinPointsOf(commander),
          .roleScoreBattleRecord = earnings.honour.ofScore,
          .roleRankBattleRecord = earnings.honour.ofRank,
          .roleScoreGold = earnings.money.ofScore,
          .roleRankGold = earnings.money.ofRank,
          .rewardMap = earnings.Goods(),
          .kickLaveTime = ExileTimeLeft(commander),
          .assess = earnings.grade};
}

const Feature exile = {On<BattlefieldSurrenderRewardInfoReq, BattlefieldSurrenderRewardInfoRep>(TellProspects)};

}  // namespace
}  // namespace server
