/*
 * Ends a battle once, places commanders and alliances, and keeps and sends a report to each
 * commander. CheckForEnd looks every second whether all are out or the points are reached, and
 * Battle::End gives the win to the citadel's holder, if there is one; both lead to EndBattle. That
 * sets all ranks first, since results and earnings depend on them, and gathers in an Ending what
 * is the same for everybody. Report then has DescribeEnd fill two records per commander, one to
 * keep and one to send. HasWon reads the kept one.
 */
#include "server/battle/ending/ending.hpp"

#include "config/battlefield.hpp"
#include "protocol/ls/battlefield.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/rewards.hpp"
#include "server/battle/ending/statistics.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/rooms/alliance_battles.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"

namespace server {
namespace {

using kx::ls::protocol::battlefield::NotifyBattlefieldClose;

/// What is the same for all who took part.
struct Ending {
  EndCause cause;
  kxio::List<kxio::Text> names;
  std::vector<Alliance*> gangs;        ///< by their places: the winner's first
  const Alliance* champion = nullptr;  ///< null where the winner has none
};

/// The place that is worth most, where single commanders fight a long battle; null elsewhere.
const Unit* FindCitadel(const Battle& battle) {
  // Battles of alliances and those with mission goals open have no citadel, so their time can't
  // end with a holder as the winner.
  if (IsForAlliances(battle.rules) || battle.setup.missiongoalisOpen != 0) return nullptr;
  const auto& sites = battle.ground.Sites();
  const auto best = std::ranges::max_element(sites, {}, &Site::points);
  const Unit* citadel = nullptr;
  // When even the best site is worth 0 points, no place stands out. Among equals max_element takes
  // the first.
  if (best == sites.end() || best->points == 0) return nullptr;
  battle.ForEachUnit([&](const Unit& unit) {
    if (unit.IsCentre() && unit.territory == best->territory) citadel = &unit;
  });
  return citadel;
}

/// From 1; 0 for none.
int32_t PlaceOfGang(const Ending& ending, const Alliance* alliance) {
  const auto found = std::ranges::find(ending.gangs, alliance);
  return found == ending.gangs.end() ? 0 : static_cast<int32_t>(found - ending.gangs.begin()) + 1;
}

void DescribeGangAtEnd(Battle& battle, const Ending& ending, const Alliance& alliance, auto& detail) {
  const int32_t points = WinPointsOfGang(battle, alliance.id);
  detail = {.gangName = alliance.name,
            .gangBadgeId = alliance.badge,
            .rank = PlaceOfGang(ending, &alliance),
            .gainVPoint = points,
            .targetVPoint = battle.rules.vPoint,
            .gangFlag = FlagOf(battle.world, alliance),
            .gangScore = points};
}

/// The upper half wins. Place 0 is that of who has none.
int32_t ResultOfPlace(int32_t place, size_t places) {
  if (place == 1) return BattleReport::CHAMPION;
  // Of 5 places, the first is champion, the second wins (4 is at most 5) and the third loses (6 is
  // more). The comparison is made by std::cmp_less_equal because place is signed and places isn't.
  return place > 0 && std::cmp_less_equal(place * 2, places) ? BattleReport::WIN : BattleReport::DEFEAT;
}

/// Where alliances race, all members share their place. Elsewhere the champion's alliance has won with him.
int32_t ResultOf(const Commander& commander, const Ending& ending) {
  const Battle& battle = commander.battle;
  // Asked first, so that giving up is a defeat even when his alliance comes out on top.
  if (commander.hasGivenUp || ending.cause == EndCause::Empty) return BattleReport::DEFEAT;
  // Newcomers win by finishing the training; their rank doesn't matter.
  if (IsForNewcomers(battle)) return ending.cause == EndCause::Training ? BattleReport::WIN : BattleReport::DEFEAT;
  if (IsForAlliances(battle.rules)) return ResultOfPlace(PlaceOfGang(ending, GangOf(commander)), ending.gangs.size());
  const int32_t own = ResultOfPlace(commander.rank, battle.commanders.size());
  const std::vector<Commander*> comrades = MembersIn(commander.battle, GangIdOf(battle, commander.id));
  // Reads the ranks of his comrades, so all of them must be set before the first report. It lifts
  // a defeat to a win and leaves better results as they are.
  return own == BattleReport::DEFEAT && std::ranges::count(comrades, 1, &Commander::rank) > 0 ? BattleReport::WIN : own;
}

void DescribeIncome(const Income& income, auto& bean) {
  bean.rankIncome = income.ofRank;
  bean.scoreIncome = income.ofScore;
  bean.vipPercent = income.vipPercent;
  bean.vipAddition = income.OfVip();
  bean.totalIncome = income.Total();
  bean.gangRankPercent = income.gangPercent;
  bean.gangRankAddition = income.gangPercent > 0 ? income.OfGang() : -1;  // -1 for none
}

/// -1 stands for what it doesn't earn.
void DescribeGangIncome(const Commander& commander, auto& result) {
  for (auto* bean : {&result.gangIncome.money, &result.gangIncome.exp, &result.gangIncome.battleScore}) {
    // Filled in before the return below, so that a commander without a rewarded alliance keeps -1
    // throughout. With one, cityNumAddition still stays at -1.
    bean->rankIncome = bean->totalIncome = bean->cityNumAddition = bean->cityNum = -1;
  }
  const Alliance* alliance = GangOf(commander);
  if (!alliance || !IsGangRewarded(commander.battle, *alliance)) return;
  // Needs gangRank, which DescribeEnd sets before it calls this.
  const GangEarnings earnings = GangEarningsOf(commander.battle, result.gangRank);
  const int32_t cities = CountCitiesOfGang(commander.battle, alliance->id);
  for (const auto& [bean, amount] : {std::pair(&result.gangIncome.money, earnings.gold),
                                     {&result.gangIncome.exp, earnings.exp},
                                     {&result.gangIncome.battleScore, earnings.score}}) {
    bean->rankIncome = bean->totalIncome = amount;
    bean->cityNum = cities;
  }
  result.goldCup = earnings.goldCups;
  result.silverCup = earnings.silverCups;
  result.copperCup = earnings.copperCups;
}

/// The battle and the lobby tell the same in two records.
template <class Result>
Result DescribeEnd(const Commander& commander, const Ending& ending, const RoleInfo& info) {
  const Battle& battle = commander.battle;
  Result result{.id = battle.id,
                .originalType = battle.prototype,
                .duration = static_cast<int32_t>(battle.Elapsed() / 1000),
                .progress = 1,
                .closeCauseId = std::to_string(static_cast<int32_t>(ending.cause)),
                .parames = ending.names,
                .level = info.level,
                .kill = commander.kills,
                .personalRank = commander.rank,
                .aceForces = CountAces(commander),
                .lost = commander.losses,
                .produce = commander.State<Statistics>().troopsFormed,
                .privateScore = WinPointsOf(commander),
                .result = ResultOf(commander, ending)};
  for (const auto& [kind, held] : commander.State<Statistics>().land) result.builds.Add(kind, {held.most, held.now});
  for (const auto& [goods, held] : commander.State<Statistics>().stocks) {
    result.resources.Add(goods, {held.most, held.now});
  }

  result.gangRankSize = static_cast<int32_t>(ending.gangs.size());
  if (ending.champion) {
    DescribeGangAtEnd(commander.battle, ending, *ending.champion, result.otherGangVPointDetail);
  }
  // Without an alliance gangRank keeps its default. It has to be known before the earnings below,
  // which take it into account.
  if (const Alliance* own = GangOf(commander)) {
    result.gangRank = PlaceOfGang(ending, own);
    DescribeGangAtEnd(commander.battle, ending, *own, result.selfGangVPointDetail);
  }

  // Depends on the result worked out above. Newcomers who fail are paid as rank 0, whatever their
  // real rank; giving up is looked at first and has earnings of its own.
  const bool hasFailed = IsForNewcomers(battle) && result.result == BattleReport::DEFEAT;
  const Earnings earnings = commander.hasGivenUp ? EarningsOnGivingUp(commander)
                            : hasFailed          ? EarningsOf(commander, 0)
                                                 : EarningsOf(commander, commander.rank, result.gangRank);
  result.reward.grade = earnings.grade;
  result.reward.goods = earnings.Goods();
  DescribeIncome(earnings.money, result.privateIncome.money);
  DescribeIncome(earnings.experience, result.privateIncome.exp);
  DescribeIncome(earnings.honour, result.privateIncome.battleScore);
  DescribeGangIncome(commander, result);
  return result;
}

void Report(Commander& commander, const Ending& ending) {
  // Comes before the records are made, since DescribeEnd copies land and stocks from the
  // Statistics.
  TakeStock(commander);
  RoleInfo info;
  RoleDescribed(commander, info);
  auto& told = commander.State<BattleReport>().told;
  told = DescribeEnd<decltype(BattleReport::told)>(commander, ending, info);
  // These four are set in the kept record alone; the message sent below goes without them.
  told.armyNum = info.curArmyNum;
  told.armyNumLimit = info.maxArmyNum;
  told.leaderShip = info.curLeaderPower;
  told.leaderShipLimit = info.maxLeaderPower;
  // An empty reward isn't offered for collection.
  commander.hasReward = !told.reward.goods.IsEmpty();
  commander.NoteChange();
  commander.TellChanges();  // his client takes troops and leadership from what it knows
  commander.Send<NotifyBattlefieldClose>(DescribeEnd<NotifyBattlefieldClose::Data>(commander, ending, info));
}

/// Without areas there is no new start.
bool IsOut(const Commander& commander) {
  // Where areas are on, a commander without a capital still counts as in the battle.
  return commander.hasGivenUp || (!commander.battle.rules.areaSwitch && !commander.Capital());
}

void CheckForEnd(Battle& battle) {
  // std::ranges::all_of is true for an empty range, so without this a battle that nobody has
  // joined yet would end at once.
  if (battle.commanders.empty()) return;
  if (std::ranges::all_of(battle.commanders, [](const auto& entry) { return IsOut(entry.second); })) {
    return EndBattle(battle, EndCause::Empty, nullptr);
  }
  Commander* leader = FirstInRace(battle);
  // A goal of 0 means that there is none. Without the first test, a leader with 0 points would
  // reach it.
  if (battle.rules.vPoint > 0 && RacePointsOf(*leader) >= battle.rules.vPoint) {
    EndBattle(battle, EndCause::Points, leader);
  }
}

std::string EndNow(Commander& commander, Arguments&) {
  // Takes the same way as Battle::End elsewhere, so a holder of the citadel wins here, too.
  commander.battle.End();
  return "the time is up";
}

const Feature ending = {
    Saved<BattleReport>("battleReport"),
    When(SecondPasses, CheckForEnd),
    Command("end", "", EndNow),
};

}  // namespace

void EndBattle(Battle& battle, EndCause cause, Commander* winner) {
  // The first cause counts. Later calls change neither ranks nor reports, and no reward is given
  // twice.
  if (battle.IsOver()) return;
  battle.endTime = battle.world.clock.Now();
  const bool isOfAlliances = IsForAlliances(battle.rules);
  std::vector<Commander*> ranking = Ranking(battle);
  // Moves the winner to the front and keeps the order of the rest: A, B, C with C as the winner
  // becomes C, A, B. Without a winner nobody matches and the ranking stays. Where alliances race,
  // commanders keep their own order and the alliances are moved below.
  if (!isOfAlliances) std::ranges::stable_partition(ranking, [&](const Commander* each) { return each == winner; });
  // Places run from 1 without gaps or ties, so exactly one commander has rank 1.
  for (size_t i = 0; i < ranking.size(); ++i) ranking[i]->rank = static_cast<int32_t>(i) + 1;

  Ending ending{.cause = cause, .gangs = GangsIn(battle)};
  // A winner without an alliance matches none of them, and their order stays.
  if (winner) std::ranges::stable_partition(ending.gangs, [&](Alliance* each) { return each == GangOf(*winner); });
  if (isOfAlliances && !ending.gangs.empty()) {
    ending.champion = ending.gangs.front();
    ending.names.Add(ending.champion->name);
  } else if (!ranking.empty()) {
    // Null when the first has no alliance; the reports then leave out the champion's details.
    ending.champion = GangOf(*ranking.front());
    ending.names.Add(ranking.front()->role.name);
  }
  // The citadel's name follows the winner's, so the order in names matters to the text that uses
  // them.
  if (const Unit* citadel = cause == EndCause::Citadel ? FindCitadel(battle) : nullptr) {
    ending.names.Add(citadel->seen.name);
  }
  // Raised before the reports, so that what its listeners still pay or change is in place when
  // they are written. BattleEnds comes after them, when HasWon can be asked.
  BattleCloses(battle);
  for (Commander* commander : ranking) Report(*commander, ending);
  BattleEnds(battle);
}

bool HasWon(const Commander& commander) {
  // Has a meaning once Report has filled in the record.
  const int32_t result = commander.State<BattleReport>().told.result;
  return result == BattleReport::CHAMPION || result == BattleReport::WIN;
}

void Battle::End() {
  const Unit* citadel = FindCitadel(*this);
  // An alliance's centre has no single owner to win, so its leader in this battle stands for it. A
  // citadel without an owner gives null, and the battle ends by time.
  Commander* holder = !citadel                 ? nullptr
                      : IsGangCentre(*citadel) ? LeaderIn(*this, citadel->OwnerId())
                                               : citadel->Owner();
  // A holder who has given up doesn't win. The battle then ends by time, and the plain ranking
  // decides.
  if (holder && !holder->hasGivenUp) return EndBattle(*this, EndCause::Citadel, holder);
  EndBattle(*this, EndCause::Time, nullptr);
}

}  // namespace server
