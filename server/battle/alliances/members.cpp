// What a battle tells of its alliances and their members; positions and the notice.

#include "protocol/ls/gang.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/ending/rewards.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/rank_lists.hpp"
#include "server/lobby/alliances/membership.hpp"
#include "server/lobby/alliances/rules.hpp"
#include "server/lobby/poll.hpp"

namespace server {

/// The alliances' notices, as their members in the battle know them.
struct ToldNotices {
  // No entry means that FollowNotices hasn't met the alliance yet, and it doesn't take the first
  // notice it sees for news.
  std::map<int64_t, kxio::Text> byGang;
};

namespace {

using namespace kx::ls::protocol::battlearrange;
using namespace kx::ls::protocol::gang;

LogicGangMembersRep::Data DescribeGangInBattle(Commander& asker, const LogicGangMembersReq::Data& ask = {}) {
  Battle& battle = asker.battle;
  World& world = battle.world;
  // An id of 0 asks for one's own alliance and is refused without one. TellGangRecord relies on
  // that when it leaves the request out.
  const Alliance& alliance = ask.gangId == 0 ? OwnGang(asker) : GetAlliance(world, ask.gangId);
  const Commander* leader = LeaderIn(battle, alliance.id);
  // An alliance that nobody plays for in this battle has no leader here, so its chief in the lobby
  // stands in.
  const Role& head = leader ? leader->role : CommanderOf(world, alliance.Chief().id);
  const int32_t rank = RankOfGang(battle, alliance.id);
  // Decides what is for members only: the notice, and when absent members were last seen.
  const bool isOwn = GangOf(asker) == &alliance;
  LogicGangMembersRep::Data reply{.gangIcon = alliance.badge,
                                  .gangLeaderName = head.name,
                                  .gangLeaderIcon = head.headId,
                                  .levelExp = alliance.exp,
                                  .levelMax = ExpOfAllianceLevel(world, alliance.level),
                                  .techPoints = WinPointsOfGang(battle, alliance.id),
                                  .lobbyGangMembers = static_cast<int32_t>(alliance.members.Size()),
                                  .lobbyGangMembersTop = MemberLimit(alliance),
                                  .gangMembersTop = MemberLimit(alliance),
                                  .lobbyGangMoney = alliance.gold,
                                  .seqId = alliance.number,
                                  .gangName = alliance.name,
                                  .gangLevel = alliance.level,
                                  .announcement = isOwn ? alliance.notice : kxio::Text(),
                                  .buildTime = alliance.foundTime,
                                  .strength = StrengthOf(world, alliance),
                                  .gangScore = alliance.score,
                                  .gangScoreLevevl = FlagOf(world, alliance).scoreLevel,
                                  .ranking = rank > 0 ? rank : -1,
                                  .myGang = isOwn};
  for (LogicMemnberRankInfo& member : CommandersByPoints(battle)) {
    if (member.gangId != alliance.id) continue;
    const Commander& commander = *battle.FindCommander(member.roleId);
    // Must come before the rank is replaced below, since the earnings go by the place in the whole
    // battle and by that of the alliance.
    member.rewardGold =
        (member.isQuit ? EarningsOnGivingUp(commander) : EarningsOf(commander, member.rank, rank)).money.Total();
    // From the place in the battle to that in the alliance: its members who are third and fifth
    // become 1 and 2. The counter ends as the number of members.
    member.rank = ++reply.gangMembers;
    reply.gangMemberList.Add(member);
    // Computer players and those who are present have no entry.
    if (isOwn && !IsComputer(member.roleId) && !IsPresent(world, commander.role))
      reply.offLineTimes.Add(member.roleId, LastSeen(commander.role));
  }
  return reply;
}

LogicGangRankRep::Data RankGangsInBattle(Commander& asker, const LogicGangRankReq::Data&) {
  Battle& battle = asker.battle;
  LogicGangRankRep::Data reply;
  // GangsIn has already sorted them, so the rank is just the length of the list so far plus one.
  for (const Alliance* alliance : GangsIn(battle)) {
    const int32_t points = WinPointsOfGang(battle, alliance->id);
    reply.gangRankInfoList.Add({.gangId = alliance->id,
                                .rank = static_cast<int32_t>(reply.gangRankInfoList.Size()) + 1,
                                .relationType = RelationOf(battle, asker.id, alliance->id),
                                .name = alliance->name,
                                .leader = CommanderOf(battle.world, alliance->Chief().id).name,
                                .level = alliance->level,
                                .score = points,
                                .flag = points,
                                .gangFlagBean = FlagOf(battle.world, *alliance),
                                .battleNum = static_cast<int32_t>(MembersIn(battle, alliance->id).size()),
                                .battleMax = MemberLimit(*alliance),
                                .cityNum = CountCitiesOfGang(battle, alliance->id),
                                .lobbyMemberNum = static_cast<int32_t>(alliance->members.Size()),
                                .lobbyMemberTop = MemberLimit(*alliance)});
  }
  return reply;
}

/// The battle's leader appoints, and so does who may appoint in the lobby and stands above him there.
void AppointInBattle(Commander& commander, const ChangeGangMemberDuty::Data& ask) {
  Battle& battle = commander.battle;
  Alliance& alliance = OwnGang(commander);
  Commander* member = battle.FindCommander(ask.targetId);
  const int32_t position = ask.duty.value;
  // Comparing the addresses is enough to tell whether both belong to the same alliance. One who
  // has given up can't be appointed.
  if (!member || GangOf(*member) != &alliance || member->hasGivenUp) throw Refusal(GangCode::NotInBattle);
  if (position < Position::Leader || position > Position::Soldier) throw Refusal(NotPossible);
  // Not null, as the asker himself is a member in this battle.
  const Commander* leader = LeaderIn(battle, alliance.id);
  if (leader != &commander) {
    AllianceWith(battle.world, commander.role, Right::Appoint);
    // A lower number is the higher duty. Against a leader with duty 3 an asker with 3 is refused,
    // and one with 2 passes.
    if (alliance.FindMember(commander.id)->duty >= alliance.FindMember(leader->id)->duty)
      throw Refusal(AllianceCode::Outranked);
  }
  // A leader can't just step down, as the alliance would be without an appointed one. He goes by
  // appointing another, and SetPosition then makes him an adviser.
  if (member == leader && position != Position::Leader) throw Refusal(GangCode::NeedsCommander);
  SetPosition(*member, position);
  TellGangRecord(battle, alliance.id);
}

Code WriteNoticeInBattle(Commander& commander, const SetGangAfficheReq::Data& ask) {
  Session session{commander.battle.world, commander.role};
  // Comes first, so that a refusal leaves the told notice as it was and sends nothing.
  ChangeAllianceNotice(session, {.announcement = ask.content});
  const int64_t gangId = GangIdOf(commander.battle, commander.id);
  // Noted as told, so that FollowNotices doesn't find the same text a second later and send the
  // record again.
  commander.battle.State<ToldNotices>().byGang[gangId] = ask.content;
  TellGangRecord(commander.battle, gangId);
  return Success;
}

/// Members also write it in the lobby.
void FollowNotices(Battle& battle) {
  auto& told = battle.State<ToldNotices>().byGang;
  for (const Alliance* alliance : GangsIn(battle)) {
    const auto known = told.find(alliance->id);
    // Compared before the next line overwrites the entry, after which both would be equal. The
    // first pass only takes note: without an entry nothing is sent.
    const bool isNews = known != told.end() && !(known->second == alliance->notice);
    told[alliance->id] = alliance->notice;
    if (isNews) TellGangRecord(battle, alliance->id);
  }
}

const Feature membersInBattle = {
    On<LogicGangMembersReq, LogicGangMembersRep>(DescribeGangInBattle),
    On<LogicGangRankReq, LogicGangRankRep>(RankGangsInBattle),
    On<ChangeGangMemberDuty>(AppointInBattle),
    On<SetGangAfficheReq>(WriteNoticeInBattle),
    When(SecondPasses, FollowNotices),
};

}  // namespace

void TellGangRecord(Battle& battle, int64_t gangId) {
  // Finds nobody for NO_ALLIANCE, so FollowAlliances may pass that too. Members without a link are
  // skipped before their record is put together.
  for (Commander* member : MembersIn(battle, gangId)) {
    if (member->link) member->Send<LogicGangMembersRep>(DescribeGangInBattle(*member));
  }
}

}  // namespace server
