/*
 * Works out what a rank, the victory points and the prize pool bring in money, experience and
 * honour, and answers the clients who ask for it during a battle. Amounts are computed from the
 * battle's present state at each call and are not stored, so a preview may change from one request
 * to the next. The pool and its phases give the prize of a rank, which joins the fixed share from
 * the table row; `EarningsOf` then adds the share for points and the percentages. Where a rank has
 * no row, each caller of `FindShare` chooses its own substitute.
 */
#include "server/battle/ending/rewards.hpp"

#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "config/rewards.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/prizepool.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/handlers.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/goods.hpp"

namespace server {
namespace {

using kx::ls::protocol::battlefield::CheckBattlefieldRankRewardRep;
using kx::ls::protocol::battlefield::CheckBattlefieldRankRewardReq;
using kx::ls::protocol::battlefield::CheckMyFutureIncomeRep;
using kx::ls::protocol::battlefield::CheckMyFutureIncomeReq;
using kx::ls::protocol::battlefield::Reward;
using kx::ls::protocol::prizepool::PhaseInfo;
using kx::ls::protocol::prizepool::PrizePoolInfoReq;
using kx::ls::protocol::prizepool::PrizePoolInfoRes;
using Share = kx::path::BattlefieldPrizePoorDistributionl;

/// For the ranks that have no row.
constexpr Share CONSOLATION{.battleScore = 5, .winPrivateMoneyIncome = 50, .winPrivateExpIncome = 50};

// The same rows serve commanders by rank and alliances by place. Null where there is no row, which
// callers must expect.
const Share* FindShare(const Battle& battle, int32_t rank) {
  return battle.world.tables.GetConfig<kx::path::TBattlefieldPrizePoorDistributionl>().Get(battle.prototype, rank);
}

// The prize pool, which battles between alliances have: one gold for so many victory points of anybody.

int64_t PoolOf(const Battle& battle) {
  // The division drops the rest: 2509 points make a pool of 250.
  constexpr int32_t POINTS_FOR_ONE = 10;
  if (!IsForAlliances(battle.rules)) return 0;
  int64_t points = 0;
  for (const auto& [role, commander] : battle.commanders) points += WinPointsOf(commander);
  return points / POINTS_FOR_ONE;
}

// The thresholds grow with the square of the index, the additions in step with it: 200, 800 and
// 1800 for the first three phases, which add 100, 200 and 300 to the prizes.
std::vector<PhaseInfo> PhasesOf(int64_t pool) {
  constexpr int32_t PHASES = 10;
  std::vector<PhaseInfo> phases;
  for (int32_t index = 1; index <= PHASES; ++index) {
    PhaseInfo phase{
        .index = index, .max = 200 * index * index, .addTotalPrize = 100 * index, .addGangBase = 50 * index};
    // A phase begins where the one before it ends, so this has to be read before the new phase is
    // pushed.
    phase.state = phase.StateAt(pool, phases.empty() ? 0 : phases.back().max);
    phases.push_back(phase);
  }
  return phases;
}

int32_t PrizeOf(const Battle& battle, int32_t rank) {
  const Share* share = FindShare(battle, rank);
  const int64_t pool = PoolOf(battle);
  int64_t prizes = pool;
  // Each phase that is done adds its own sum. With the first two done, a pool of 900 grows to
  // 1200, and a `memberScale` of 10 makes 120 of that.
  for (const PhaseInfo& phase : PhasesOf(pool)) prizes += phase.state == PhaseInfo::Done ? phase.addTotalPrize : 0;
  return share ? static_cast<int32_t>(prizes * share->memberScale / 100) : 0;
}

PrizePoolInfoRes::Data TellPrizePool(Commander& commander, const PrizePoolInfoReq::Data&) {
  const int32_t rank = RankOf(commander);
  // `totalPrize` is the bare pool, while the personal prizes also contain what finished phases
  // add.
  PrizePoolInfoRes::Data reply{
      .totalPrize = PoolOf(commander.battle), .personalRank = rank, .personalPrize = PrizeOf(commander.battle, rank)};
  const int64_t gangId = GangIdOf(commander.battle, commander.id);
  reply.gangRank = RankOfGang(commander.battle, gangId);
  for (const Commander* member : MembersIn(commander.battle, gangId))
    reply.gangTotalPrize += PrizeOf(commander.battle, RankOf(*member));
  for (const PhaseInfo& phase : PhasesOf(reply.totalPrize)) reply.phases.Add(phase.index, phase);
  return reply;
}

int32_t GradeOf(int32_t rank) {
  constexpr int32_t OF_BEST_RANKS[] = {Reward::S, Reward::A, Reward::B, Reward::C, Reward::C};
  // Ranks 1 to 3 get S, A and B, 4 and 5 get C, and later ones D. Testing for less than 1 first
  // keeps the index from going below the array.
  return rank < 1 ? Reward::E : rank <= std::ssize(OF_BEST_RANKS) ? OF_BEST_RANKS[rank - 1] : Reward::D;
}

Earnings EarningsOfRank(const Battle& battle, int32_t rank) {
  const Share* row = FindShare(battle, rank);
  // Without a row the fixed consolation applies, and `PrizeOf` gives 0, so such a rank gets 50
  // money, 50 experience and 5 honour.
  const Share& share = row ? *row : CONSOLATION;
  return {.money = {share.winPrivateMoneyIncome + PrizeOf(battle, rank)},
          .experience = {share.winPrivateExpIncome},
          .honour = {share.battleScore},
          .grade = GradeOf(rank)};
}

CheckBattlefieldRankRewardRep::Data TellRankRewards(Commander& commander, const CheckBattlefieldRankRewardReq::Data&) {
  const Battle& battle = commander.battle;
  CheckBattlefieldRankRewardRep::Data reply;
  int32_t rank = 1;
  // Stops at the first rank without a row, so the rows must run from 1 without gaps to be listed.
  for (; FindShare(battle, rank); ++rank) reply.rewardList.Add({rank, rank, EarningsOfRank(battle, rank).Goods()});
  // The ranks that are left share one entry. With rows for 1 to 10 and a limit of 30 it covers 11
  // to 30.
  if (rank <= battle.rules.playerLimit) {
    reply.rewardList.Add({rank, battle.rules.playerLimit, EarningsOfRank(battle, rank).Goods()});
  }
  return reply;
}

CheckMyFutureIncomeRep::Data TellFutureIncome(Commander& commander, const CheckMyFutureIncomeReq::Data&) {
  const int32_t place = RankOfGang(commander.battle, GangIdOf(commander.battle, commander.id));
  return {EarningsOf(commander, RankOf(commander), place).Goods()};
}

const Feature rewards = {
    When(RoleDescribed, [](const Commander& commander, RoleInfo& info) { info.totalPrize = PoolOf(commander.battle); }),
    On<CheckBattlefieldRankRewardReq, CheckBattlefieldRankRewardRep>(TellRankRewards),
    On<CheckMyFutureIncomeReq, CheckMyFutureIncomeRep>(TellFutureIncome),
    On<PrizePoolInfoReq, PrizePoolInfoRes>(TellPrizePool),
};

}  // namespace

Amounts Earnings::Goods() const {
  Amounts goods;
  if (money.Total() > 0) goods.Add(Good::GOLD, money.Total());
  if (experience.Total() > 0) goods.Add(Good::EXPERIENCE, experience.Total());
  return goods;
}

Earnings EarningsOf(const Commander& commander, int32_t rank, int32_t gangPlace) {
  // For all the points that win the battlefield.
  constexpr int64_t MONEY = 500, EXPERIENCE = 200, HONOUR = 100;
  constexpr int32_t USUAL_GOAL = 1000;
  const int32_t goal = commander.battle.rules.vPoint > 0 ? commander.battle.rules.vPoint : USUAL_GOAL;
  // Points beyond the goal earn nothing more. With a goal of 1000, 400 points bring 200 money, 80
  // experience and 40 honour.
  const int32_t points = std::min(WinPointsOf(commander), goal);
  Earnings earnings = EarningsOfRank(commander.battle, rank);
  earnings.money.ofScore = static_cast<int32_t>(MONEY * points / goal);
  earnings.experience.ofScore = static_cast<int32_t>(EXPERIENCE * points / goal);
  earnings.honour.ofScore = static_cast<int32_t>(HONOUR * points / goal);
  const Share* ofGang = FindShare(commander.battle, gangPlace);
  for (Income* income : {&earnings.money, &earnings.experience, &earnings.honour}) {
    // Both percentages are taken of rank and score together, and neither of the other: at 10 and
    // 20, a base of 250 gains 25 and 50.
    income->vipPercent = PrivilegesOf(commander).closePlus;
    income->gangPercent = ofGang ? ofGang->rankPrivateAddition : 0;
  }
  return earnings;
}

Earnings EarningsOnGivingUp(const Commander& commander) {
  Earnings earnings = EarningsOf(commander, 0);
  // `Income` works out its bonuses when asked, so they shrink with the rank's share. The grade
  // stays that of rank 0.
  if (commander.kills == 0) earnings.money.ofRank = earnings.experience.ofRank = earnings.honour.ofRank = 0;
  return earnings;
}

GangEarnings GangEarningsOf(const Battle& battle, int32_t place) {
  constexpr int32_t GOLD_PER_SHARE = 50;
  const Share* share = FindShare(battle, place);
  if (!share) return {};
  // The values must keep the order of the fields in `GangEarnings`. A `gangScale` of 4 makes 200
  // gold.
  return {share->battleScore, share->gangScale * GOLD_PER_SHARE,
          share->gangExp,     share->techPoint,
          share->cupGoldCnt,  share->cupSilverCnt,
          share->cupCopperCnt};
}

bool IsForNewcomers(const Battle& battle) { return battle.setup.missiongoalisOpen == 1; }

}  // namespace server
