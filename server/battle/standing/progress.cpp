// What the strips of a battle's screen show: the race for victory, the player's rank, and how many are left.

#include "config/battlefield.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/ending/vote.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/handlers.hpp"
#include "server/lobby/battles.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::battlearrange;
using kx::ls::protocol::battlefield::UpdateBattlefieldSimpleInfo;

/// What a commander's client was told last.
struct ToldStanding {
  BattlefieldVictoryProgressRes::Data race;
  std::pair<int32_t, int32_t> ranks;  ///< his and his alliance's
  std::pair<int32_t, int32_t> left;   ///< commanders and alliances
};

LogicRankRep::Data DescribeRank(const Commander& commander) {
  const Battle& battle = commander.battle;
  return {.roleRank = RankOf(commander),
          .gangRank = RankOfGang(commander.battle, GangIdOf(battle, commander.id)),
          .startTime = battle.StartTime(),
          .leftTime = TimeToEnd(battle)};
}

/// One of the two sides that a strip shows.
struct RaceSide {
  int64_t id = 0;  ///< an alliance's, or the number of a camp
  kxio::Text name, badge;
  int32_t rank = 0, points = 0;
};

kxio::Text BadgeOfCamp(int32_t camp) { return "camp" + std::to_string(camp); }

RaceSide SideOf(const Commander& commander, int32_t camp) {
  return {camp, commander.role.name, BadgeOfCamp(camp), RankOf(commander), WinPointsOf(commander)};
}

RaceSide SideOf(Battle& battle, const Alliance& alliance) {
  return {alliance.id, alliance.name, alliance.badge, RankOfGang(battle, alliance.id),
          WinPointsOfGang(battle, alliance.id)};
}

std::vector<Alliance*> GangsStillIn(Battle& battle) {
  std::vector<Alliance*> gangs = GangsIn(battle);
  std::erase_if(gangs, [&](const Alliance* gang) { return LeaderIn(battle, gang->id)->hasGivenUp; });
  return gangs;
}

/// The best alliance but his that still fights; null when there is none.
const Alliance* StrongestRivalGang(const Commander& commander) {
  for (const Alliance* alliance : GangsStillIn(commander.battle)) {
    if (alliance != GangOf(commander)) return alliance;
  }
  return nullptr;
}

/// His own side, and the best of the others. Who has no alliance where they race is a side by himself.
std::pair<RaceSide, RaceSide> SidesFor(const Commander& commander) {
  constexpr int32_t OWN_CAMP = 1, OTHER_CAMP = 2;
  Battle& battle = commander.battle;
  const bool isOfAlliances = IsForAlliances(battle.rules);
  const Alliance* alliance = isOfAlliances ? GangOf(commander) : nullptr;
  const RaceSide own = alliance ? SideOf(battle, *alliance) : SideOf(commander, OWN_CAMP);
  if (isOfAlliances) {
    if (const Alliance* rival = StrongestRivalGang(commander)) return {own, SideOf(battle, *rival)};
  } else if (const Commander* rival = StrongestRival(commander)) {
    return {own, SideOf(*rival, OTHER_CAMP)};
  }
  return {own, {OTHER_CAMP, NameOfParty(battle, RAIDERS), BadgeOfCamp(OTHER_CAMP), own.rank + 1, 0}};
}

/// Where everybody fights for himself, his own side is the first camp and his rival's the second.
BattlefieldVictoryProgressRes::Data DescribeRace(const Commander& commander) {
  const Battle& battle = commander.battle;
  const auto [own, rival] = SidesFor(commander);
  return {.leftTime = TimeToEnd(battle) / MINUTE * MINUTE,  // strips show no less
          .ownerName = own.name,
          .enemyName = rival.name,
          .ownerId = own.id,
          .enemyId = rival.id,
          .ownerBadge = own.badge,
          .enemyBadge = rival.badge,
          .ownerRank = own.rank,
          .enemyRank = rival.rank,
          .ownerWinPoint = own.points,
          .enemyWinPoint = rival.points,
          .needWinPoint = battle.rules.vPoint};
}

void TellStanding(Commander& commander) {
  ToldStanding& told = commander.State<ToldStanding>();
  if (const auto race = DescribeRace(commander); !kxio::Equals(race, told.race)) {
    if (race.needWinPoint > 0) commander.Send<BattlefieldVictoryProgressRes>(race);
    told.race = race;
  }
  const auto rank = DescribeRank(commander);
  const std::pair ranks(rank.roleRank, rank.gangRank);
  if (std::exchange(told.ranks, ranks) != ranks) commander.Send<LogicRankRep>(rank);
  const auto isIn = [](const auto& entry) { return !entry.second.hasGivenUp; };
  const auto left = static_cast<int32_t>(std::ranges::count_if(commander.battle.commanders, isIn));
  const std::pair counts(left, static_cast<int32_t>(GangsStillIn(commander.battle).size()));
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
  return {commander.battle.rules.vPoint, commander.battle.rules.timeLimit * MINUTE};
}

const Feature progress = {
    When(CommanderEnters, TellStandingAnew),
    When(SecondPasses, TellStandings),
    On<LogicRankReq, LogicRankRep>(GiveRank),
    On<BattlefiledVictoryConditionsReq, BattlefiledVictoryConditionsRes>(GiveConditions),
};

}  // namespace
}  // namespace server
