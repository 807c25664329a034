// The lists of the war news: commanders by points, by land and by kills.

#include "server/battle/standing/rank_lists.hpp"

#include "config/kinds.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"

namespace server {

/// The places that commanders had when ranks were last written down, by role.
struct FormerRanks {
  // Each map is keyed by role id and holds places counted from 1. A role without an entry is shown
  // as new by ListMembers.
  kxio::Map<int64_t, int32_t> byPoints, byLand, byKills;
};

namespace {

using namespace kx::ls::protocol::battlearrange;
using Member = LogicMemnberRankInfo;

// Adds to the counts in `member`, so these must start at zero, as DescribeMember leaves them.
void CountBuildings(const Commander& commander, Member& member) {
  for (const Unit* unit : commander.battle.UnitsOf(commander.id)) {
    member.build += unit->IsBuilding();
    if (!unit->IsCentre()) continue;
    // The conditional yields the field itself, so the increment lands on just one of the four. Any
    // centre that is no city, village or resource district counts as military.
    ++(unit->IsCity()                             ? member.cityNum
       : unit->kind.id == Kind::VILLAGE           ? member.villageNum
       : unit->kind.id == Kind::RESOURCE_DISTRICT ? member.resNum
                                                  : member.militaryNum);
  }
}

// Leaves rank and rankChange alone: they depend on the list, so ListMembers fills them in after
// sorting.
Member DescribeMember(const Commander& commander) {
  const Role& role = commander.role;
  const Score score = ScoreOf(commander);
  const Alliance* alliance = GangOf(commander);
  Member member{.roleId = role.id,
                .roleIcon = role.headId,
                .name = role.name,
                .battleLevel = LevelReached(commander),
                .battleScore = score.building,
                .fightScore = score.fighting,
                .totalScore = score.Total(),
                .kill = commander.kills,
                .dead = commander.losses,
                .isQuit = commander.hasGivenUp,
                .position = PositionOf(commander),
                .gangName = alliance ? alliance->name : kxio::Text(),
                .gangId = alliance ? alliance->id : NO_ALLIANCE,
                .camp = commander.camp,
                .isOnline = commander.link != nullptr,
                .tNumber = role.armyNumber,
                .armyType = role.armyType,
                .armyGrade = role.armyGrade};
  CountBuildings(commander, member);
  return member;
}

/// One way to put commanders in order: by a pair of figures, the larger first.
struct RankList {
  // The second figure decides only when the first ones are equal.
  std::pair<int32_t, int32_t> (*figures)(const Member&);
  // Names the map of FormerRanks that goes with this order, so that one ListMembers can serve all
  // three lists.
  kxio::Map<int64_t, int32_t> FormerRanks::*former;
};

// The second figure is constant, so equals keep the order that they had in Ranking.
constexpr RankList BY_POINTS = {[](const Member& m) { return std::pair(m.totalScore, 0); }, &FormerRanks::byPoints};
// Losses are negated so that fewer of them rank higher: 10 kills and 3 dead give (10, -3), ahead
// of (10, -5).
constexpr RankList BY_KILLS = {[](const Member& m) { return std::pair(m.kill, -m.dead); }, &FormerRanks::byKills};
// Other centres only break ties: two cities and nothing else are ahead of one city with nine
// districts.
constexpr RankList BY_LAND = {
    [](const Member& m) { return std::pair(m.cityNum, m.villageNum + m.resNum + m.militaryNum); },
    &FormerRanks::byLand};

kxio::List<Member> ListMembers(Battle& battle, const RankList& list) {
  constexpr int32_t NEW = 2;
  kxio::List<Member> members;
  for (const Commander* commander : Ranking(battle)) members.Add(DescribeMember(*commander));
  // True is greater than false, so those still in the battle come before those who quit, whatever
  // their figures. The sort must be stable: equals then stay as Ranking put them, by points and
  // then by the lower role id.
  std::ranges::stable_sort(members, std::greater(),
                           [&](const Member& member) { return std::pair(!member.isQuit, list.figures(member)); });
  int32_t rank = 0;
  for (Member& member : members) {
    member.rank = ++rank;
    const int32_t* former = (battle.State<FormerRanks>().*list.former).Find(member.roleId);
    // Gives 1 for a rise, -1 for a fall and 0 for the same place. From 5 to 3 it is (5 > 3) - (5 <
    // 3) = 1.
    member.rankChange = former ? (*former > rank) - (*former < rank) : NEW;
  }
  return members;
}

void WriteDownRanks(Battle& battle) {
  constexpr int64_t PERIOD = 5 * 60;  // seconds
  // Called every second, it goes on only in second 1, 301, 601 and so on. Between those moments
  // changes of rank are measured against the same former places.
  if (battle.Elapsed() / 1000 % PERIOD != 1) return;
  for (const RankList& list : {BY_POINTS, BY_LAND, BY_KILLS}) {
    auto& former = battle.State<FormerRanks>().*list.former;
    for (const Member& member : ListMembers(battle, list)) former.Set(member.roleId, member.rank);
  }
}

// The handler keeps a reference to `list` and is called long after this returns, so only a
// RankList with static lifetime may be passed, such as the constants above.
template <class Req, class Rep>
Addition OnList(const RankList& list) {
  return On<Req, Rep>([&list](Commander& commander, const typename Req::Data&) {
    return typename Rep::Data{.allMemberList = ListMembers(commander.battle, list)};
  });
}

const Feature rankLists = {
    Saved<FormerRanks>("formerRanks"),
    When(SecondPasses, WriteDownRanks),
    OnList<LogicAllMemberRankReq, LogicAllMemberRankRep>(BY_POINTS),
    OnList<LogicAllMemberCityRankReq, LogicAllMemberCityRankRep>(BY_LAND),
    OnList<LogicAllMemberBattleRankReq, LogicAllMemberBattleRankRep>(BY_KILLS),
};

}  // namespace

kxio::List<Member> CommandersByPoints(Battle& battle) { return ListMembers(battle, BY_POINTS); }

}  // namespace server
