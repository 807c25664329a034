// What the strips of a battle's screen show: the race for victory, the player's rank, and how many are left.

#include "config/battlefield.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::battlearrange;
using kx::ls::protocol::battlefield::UpdateBattlefieldSimpleInfo;

/// What a commander's client was told last.
struct ToldStanding {
  BattlefieldVictoryProgressRes::Data race;
  int32_t gangRank = 0;
  std::pair<int32_t, int32_t> left;  ///< commanders and alliances
};

LogicRankRep::Data DescribeRank(const Commander& commander) {
  const Battle& battle = commander.battle;
  return {.roleRank = RankOf(commander),
          .gangRank = RankOfGang(commander.battle, GangIdOf(battle, commander.id)),
          .startTime = battle.StartTime(),
          .leftTime = battle.LeftTime()};
}

/// Everybody fights for himself, so his own side is the first camp and his rival's the second.
BattlefieldVictoryProgressRes::Data DescribeRace(const Commander& commander) {
  constexpr int64_t MINUTE = 60'000;  // strips show no less
  Battle& battle = commander.battle;
  const Commander* rival = StrongestRival(commander);
  return {.leftTime = battle.LeftTime() / MINUTE * MINUTE,
          .ownerName = commander.role.name,
          .enemyName = NameOfParty(battle, rival ? rival->id : RAIDERS),
          .ownerId = 1,
          .enemyId = 2,
          .ownerBadge = "camp1",
          .enemyBadge = "camp2",
          .ownerRank = RankOf(commander),
          .enemyRank = rival ? RankOf(*rival) : RankOf(commander) + 1,
          .ownerWinPoint = WinPointsOf(commander),
          .enemyWinPoint = rival ? WinPointsOf(*rival) : 0,
          .needWinPoint = battle.rules.vPoint};
}

void TellStanding(Commander& commander) {
  ToldStanding& told = commander.State<ToldStanding>();
  if (const auto race = DescribeRace(commander); !kxio::Equals(race, told.race)) {
    if (race.needWinPoint > 0) commander.Send<BattlefieldVictoryProgressRes>(race);
    const bool hasMoved = told.race.ownerRank != 0 && told.race.ownerRank != race.ownerRank;
    if (hasMoved) commander.Send<LogicRankRep>(DescribeRank(commander));
    told.race = race;
  }
  const int32_t gangRank = RankOfGang(commander.battle, GangIdOf(commander.battle, commander.id));
  if (std::exchange(told.gangRank, gangRank) != gangRank) commander.Send<LogicRankRep>(DescribeRank(commander));
  const auto isIn = [](const auto& entry) { return !entry.second.hasGivenUp; };
  const auto left = static_cast<int32_t>(std::ranges::count_if(commander.battle.commanders, isIn));
  const std::pair counts(left, static_cast<int32_t>(GangsIn(commander.battle).size()));
  if (std::exchange(told.left, counts) != counts) commander.Send<UpdateBattlefieldSimpleInfo>({left, counts.second});
}

void TellStandingAnew(Commander& commander) {
  commander.State<ToldStanding>() = {};
  TellStanding(commander);
}

void TellStandings(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    if (commander.link) TellStanding(commander);
  }
}

LogicRankRep::Data GiveRank(Commander& commander, const LogicRankReq::Data&) { return DescribeRank(commander); }

BattlefiledVictoryConditionsRes::Data GiveConditions(Commander& commander,
                                                     const BattlefiledVictoryConditionsReq::Data&) {
  return {commander.battle.rules.vPoint, commander.battle.rules.timeLimit * int64_t(60'000)};
}

const Feature progress = {
    When(CommanderEnters, TellStandingAnew),
    When(SecondPasses, TellStandings),
    On<LogicRankReq, LogicRankRep>(GiveRank),
    On<BattlefiledVictoryConditionsReq, BattlefiledVictoryConditionsRes>(GiveConditions),
};

}  // namespace
}  // namespace server
