// The way to victory: a prize for each stage that a commander's points reach, and the log of how he came by them.

#include <algorithm>

#include "base/text.hpp"
#include "config/rewards.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/prizepool.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/battle/stores/barter.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"

namespace server {

struct WayToVictory {
  // CollectStage writes 1 for each stage collected and asks only whether there is an entry.
  kxio::Map<int32_t, int32_t> collected;  ///< by stage
  kxio::List<int32_t> gains;              ///< the latest victory points, oldest first
  kxio::List<int64_t> gainTimes;          ///< of as many of the last ones, on the battle's clock
};

/// What victory points were earned for.
struct Deed {
  // 0 when it isn't known; the log then shows no time.
  int64_t time = 0;  ///< server time
  kxio::Text words;
};

struct DeedsForVictory {
  // May be shorter than the list of gains, so the two are matched from their ends, by LastOf.
  kxio::List<Deed> latest;  ///< of as many of the last gains on the way to victory
};

namespace {

using namespace kx::ls::protocol::battlearrange;
using namespace kx::ls::protocol::prizepool;
using kx::path::TBattlefieldCampStagePrize;

// Looks at every row, so the table needs no order. With stage 1 at 100 points and stage 2 at 300,
// 250 points give 1. Below the first stage, or without rows for this battlefield, it gives 0.
int32_t StageAt(const Battle& battle, int32_t points) {
  int32_t stage = 0;
  for (const auto& row : battle.world.tables.GetConfig<TBattlefieldCampStagePrize>()) {
    if (row.battleId == battle.prototype && row.needVPoint <= points) stage = std::max(stage, row.stage);
  }
  return stage;
}

// The request has a default so that NoteGain and PayOutStages can build the same reply unasked.
SingleBattleCheckCampStagePrizeRep::Data ListStages(Commander& commander,
                                                    const SingleBattleCheckCampStagePrizeReq::Data& = {}) {
  return {commander.State<WayToVictory>().collected, StageAt(commander.battle, WinPointsOf(commander))};
}

void NoteGain(Commander& commander, int32_t points, const kxio::Text& deed) {
  constexpr size_t LOG_LENGTH = 50;
  auto& [collected, gains, gainTimes] = commander.State<WayToVictory>();
  gains.Add(points);
  gainTimes.Add(commander.battle.Elapsed());
  auto& deeds = commander.State<DeedsForVictory>().latest;
  deeds.Add({commander.battle.world.clock.Now(), deed});
  // Each list is cut by its own length, as they may differ in length. From the 51st entry on,
  // every new one pushes out the oldest.
  if (gains.Size() > LOG_LENGTH) gains.RemoveAt(0);
  if (gainTimes.Size() > LOG_LENGTH) gainTimes.RemoveAt(0);
  if (deeds.Size() > LOG_LENGTH) deeds.RemoveAt(0);
  const auto stages = ListStages(commander);
  // Earn has already added the points, so taking them off gives the stage before this gain. If
  // stage 1 needs 100, a gain of 20 that leads to 110 compares stage 1 with stage 0 and tells the
  // client; a gain within a stage sends nothing.
  if (stages.serverCurStage > StageAt(commander.battle, WinPointsOf(commander) - points)) {
    commander.Send<SingleBattleCheckCampStagePrizeRep>(stages);
  }
}

// Refuses a stage that was collected before, and equally one that his points don't reach or that
// this battlefield doesn't have.
SingleBattleGainCampStagePrizeRep::Data CollectStage(Commander& commander,
                                                     const SingleBattleGainCampStagePrizeReq::Data& ask) {
  Battle& battle = commander.battle;
  auto& collected = commander.State<WayToVictory>().collected;
  if (collected.Contains(ask.stageId)) throw Refusal(CollectedAlready);
  for (const auto& row : battle.world.tables.GetConfig<TBattlefieldCampStagePrize>()) {
    if (row.battleId != battle.prototype || row.stage != ask.stageId || row.needVPoint > WinPointsOf(commander))
      continue;
    // The price is empty, and goods kept in stock go to his capital. Barter may refuse, so the
    // stage is marked as collected only after it: a refused prize can still be collected later.
    Barter(commander, commander.Capital(), {}, ParseGoods(row.rewardGoods));
    collected.Set(row.stage, 1);
    return {};
  }
  throw Refusal(NotEarnedYet);
}

/// Nobody comes back to collect what is left.
void PayOutStages(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    const int32_t reached = StageAt(battle, WinPointsOf(commander));
    // Runs through all stages from 1, including those he collected himself. CollectStage refuses
    // these by throwing, which is why each call goes through ResultOf.
    for (int32_t stage = 1; stage <= reached; ++stage) ResultOf([&] { CollectStage(commander, {stage}); });
    if (reached > 0) commander.Send<SingleBattleCheckCampStagePrizeRep>(ListStages(commander));
  }
}

/// Rows of the table of log layouts.
enum GainLayout : int32_t { OwnPoints = 13, PointsForAlliance };

/// That of a gain in a list that may lack the first ones.
template <class T>
T LastOf(const kxio::List<T>& list, size_t gain, size_t gains) {
  // Aligns the lists by their newest entries. With 50 gains and 48 entries, 2 are missing: gains 0
  // and 1 get an empty value, and gain 2 gets entry 0. The list must not be longer than `gains`,
  // as the subtraction is unsigned.
  const size_t missing = gains - list.Size();
  return gain < missing ? T() : list[gain - missing];
}

/// The newest first.
kxio::List<kx::ls::protocol::login::Log> ListGainsOf(const std::vector<Commander*>& earners, GainLayout layout) {
  // Joins what the separate lists tell of one gain, so that gains of several earners can be sorted
  // together.
  struct Gain {
    int64_t time;
    const Commander* earner;
    int32_t points;
    Deed deed;
  };
  std::vector<Gain> all;
  for (const Commander* earner : earners) {
    const auto& [collected, gains, gainTimes] = earner->State<WayToVictory>();
    const auto& deeds = earner->State<DeedsForVictory>().latest;
    const size_t count = gains.Size();
    // Goes from the newest to the oldest. The test comes before the decrement takes effect in the
    // body, so the unsigned index ends after 0 without wrapping round.
    for (size_t i = count; i-- > 0;)
      all.push_back({LastOf(gainTimes, i, count), earner, gains[i], LastOf(deeds, i, count)});
  }
  // Stable, so gains of one earner at the same time stay newest first. Those whose time is missing
  // count as 0 and sink to the end.
  std::ranges::stable_sort(all, std::greater(), &Gain::time);

  kxio::List<kx::ls::protocol::login::Log> logs;
  for (const auto& [time, earner, points, deed] : all) {
    // Sorting uses the battle's clock, but the time shown comes from the deed's server time.
    const int64_t date = earner->battle.world.clock.DateOf(deed.time);
    logs.Add({.template_ = layout,
              .paramMap = {{"{name}", earner->role.name},
                           {"{points}", "+" + std::to_string(points)},
                           {"{time}", deed.time == 0 ? "" : base::FormatDate(date, "HH:mm")},
                           {"{deed}", deed.words}}});
  }
  return logs;
}

PersonalBattlefieldLogRes::Data ListGains(Commander& commander, const PersonalBattlefieldLogReq::Data& ask) {
  // Asked for the other side, it shows the strongest rival's gains; when there is no rival left,
  // the log is empty.
  Commander* earner = ask.owner ? &commander : StrongestRival(commander);
  if (!earner) return {};
  return {ListGainsOf({earner}, OwnPoints)};
}

// Gains of all members are merged into one list by time, and the layout is the one for alliances.
GangBattlefieldLogRes::Data ListGainsOfGang(Commander& commander, const GangBattlefieldLogReq::Data& ask) {
  return {ListGainsOf(MembersIn(commander.battle, ask.gangId), PointsForAlliance)};
}

const Feature stages = {
    Saved<WayToVictory>("wayToVictory"),
    Saved<DeedsForVictory>("deedsForVictory"),
    When(PointsEarned, NoteGain),
    When(BattleEnds, PayOutStages),
    On<SingleBattleCheckCampStagePrizeReq, SingleBattleCheckCampStagePrizeRep>(ListStages),
    On<SingleBattleGainCampStagePrizeReq, SingleBattleGainCampStagePrizeRep>(CollectStage),
    On<PersonalBattlefieldLogReq, PersonalBattlefieldLogRes>(ListGains),
    On<GangBattlefieldLogReq, GangBattlefieldLogRes>(ListGainsOfGang),
};

}  // namespace
}  // namespace server
