// Battles that last for days rank their commanders at midnight. The day's reward waits until the next one.

#include "server/battle/ending/day_results.hpp"

#include "config/DayRewardBand.hpp"
#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "config/rewards.hpp"
#include "protocol/ls/battlefield.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/ending/rewards.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/battle/stores/barter.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a commander, at the last midnight.
struct DayResult {
  int32_t rank = 0;  ///< 0 before his first one
  // Above 0 when he has climbed.
  int32_t rankChange = 0;
  int32_t points = 0;
  int32_t pointsChange = 0;
  bool hasReward = false;
};

namespace {

using kx::ls::protocol::battlefield::BattlefieldDayRewardReceiveReq;
using kx::ls::protocol::battlefield::BattlefieldDayRewardReceiveRes;
using kx::ls::protocol::battlefield::BattlefiledDayRewardReq;
using kx::ls::protocol::battlefield::BattlefiledDayRewardRes;
using kx::path::DayRewardBand;

Amounts DayRewardOf(const Commander& commander) {
  const Battle& battle = commander.battle;
  Amounts goods;
  const auto& table = battle.world.tables.GetConfig<kx::path::TBattlefieldDayReward>();
  for (const DayRewardBand& band : DayRewardBand::AllOf(table, battle.prototype)) {
    // Goes by the rank of the last midnight, not by how he stands now. The first band that holds
    // it decides; when none does, the reward is empty.
    if (!band.Holds(commander.State<DayResult>().rank)) continue;
    for (const auto& [id, count] : band.Rewards(PrivilegesOf(commander).closePlus)) goods.GetOrAdd(id) += count;
    break;
  }
  return goods;
}

/// Before his first midnight he is told how he stands now.
BattlefiledDayRewardRes::Data TellDayResult(Commander& commander, const BattlefiledDayRewardReq::Data& = {}) {
  const DayResult& day = commander.State<DayResult>();
  // Rank 0 marks that no midnight has passed for him, so there are no changes or goods to tell.
  if (day.rank == 0) return {.rank = RankOf(commander), .integral = WinPointsOf(commander)};
  // The goods aren't saved but worked out again here and in CollectDayReward. Privileges gained
  // between midnight and collecting therefore count.
  const Amounts goods = DayRewardOf(commander);
  return {.rank = day.rank,
          .rankChange = day.rankChange,
          .integral = day.points,
          .integralChange = day.pointsChange,
          .diamond = CountIn(goods, Good::DIAMONDS),
          .crystal = CountIn(goods, Good::CRYSTALS),
          .gold = CountIn(goods, Good::GOLD),
          .exp = CountIn(goods, Good::BATTLE_EXPERIENCE),
          .state = !day.hasReward};
}

void CloseDay(World& world) {
  for (const auto& [id, battle] : world.battles) {
    if (battle->IsOver() || !battle->setup.dayReward) continue;
    int32_t rank = 0;
    for (Commander* commander : Ranking(*battle)) {
      DayResult& day = commander->State<DayResult>();
      const int32_t points = WinPointsOf(*commander);
      ++rank;
      // The right side is read in full before the old result is overwritten. From rank 5 to 2 the
      // change is 3; on the first day it is 0, while all his points count as gained. A reward not
      // collected by now is replaced by the new one. Those who gave up keep a place but get no
      // reward.
      day = {rank, day.rank > 0 ? day.rank - rank : 0, points, points - day.points, !commander->hasGivenUp};
      // Sent after the assignment, since TellDayResult reads the stored result.
      commander->Send<BattlefiledDayRewardRes>(TellDayResult(*commander));
    }
  }
}

BattlefieldDayRewardReceiveRes::Data CollectDayReward(Commander& commander,
                                                      const BattlefieldDayRewardReceiveReq::Data&) {
  DayResult& day = commander.State<DayResult>();
  // With a rank but no reward he is told that it was collected; without a rank there has been none
  // yet.
  if (!day.hasReward) throw Refusal(day.rank > 0 ? RewardCollected : NoReward);
  Amounts goods = DayRewardOf(commander);
  const int32_t experience = CountIn(goods, Good::BATTLE_EXPERIENCE);
  // Experience is listed among the goods but isn't kept in a stock. It is taken out before the
  // barter and given separately, or it would be handed over as goods as well.
  goods.Remove(Good::BATTLE_EXPERIENCE);
  Barter(commander, commander.Capital(), {}, goods);
  GainExperience(commander, experience);
  // Cleared last: if the barter refuses, the reward stays and can be asked for again.
  day.hasReward = false;
  return {};
}

/// Nobody comes back to collect it.
void PayLastDay(Battle& battle) {
  // EndBattle raises BattleCloses before it writes the reports, so what is paid here comes ahead
  // of them.
  for (auto& [id, commander] : battle.commanders) {
    if (HasDayReward(commander)) ResultOf([&] { CollectDayReward(commander, {}); });
  }
}

const Feature dayResults = {
    Saved<DayResult>("dayResult"),
    When(WorldDayBegins, CloseDay),
    When(BattleCloses, PayLastDay),
    On<BattlefiledDayRewardReq, BattlefiledDayRewardRes>(TellDayResult),
    On<BattlefieldDayRewardReceiveReq, BattlefieldDayRewardReceiveRes>(CollectDayReward),
};

}  // namespace

bool HasDayReward(const Commander& commander) { return commander.State<DayResult>().hasReward; }

}  // namespace server
