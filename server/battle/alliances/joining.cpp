// Into an alliance and out of it from the battlefield. The rules and rights are the lobby's.

#include "protocol/ls/gang.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/occasions.hpp"
#include "server/lobby/alliances/membership.hpp"
#include "server/lobby/alliances/rules.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::gang;
using GangsToJoin = kxio::List<LogicGangRecommendBean>;

/// When the latest application was made that a commander's client knows to wait for him; 0 for none.
struct ToldApplications {
  // A time rather than a flag, so that a further application can be told from those already
  // announced.
  int64_t latest = 0;
};

/// The origin for who has no capital.
Vector2D SeatOf(const Commander* commander) {
  // Takes null as well, for an applicant or leader who isn't in the battle.
  const Unit* capital = commander ? commander->Capital() : nullptr;
  return capital ? capital->Place() : Vector2D();
}

LogicGangRecommendBean DescribeGangToJoin(const Commander& asker, const Alliance& alliance) {
  Battle& battle = asker.battle;
  // Not null as long as the alliance comes from GangsIn, which lists only those with a member in
  // the battle. ListGangsToJoin keeps to that.
  const Commander* leader = LeaderIn(battle, alliance.id);
  // Two head counts go out: `memberNum` for the members in this battle and `lobbyMemberNum` for
  // the whole roster. Both are set against the same limit.
  return {.gangId = alliance.id,
          .gangName = alliance.name,
          .rank = RankOfGang(battle, alliance.id),
          .gangLeadername = leader->role.name,
          .memberNum = static_cast<int32_t>(MembersIn(battle, alliance.id).size()),
          .memberLimit = MemberLimit(alliance),
          .applyState = alliance.applications.Contains(asker.id),
          .seqId = alliance.number,
          .varPoint = WinPointsOfGang(battle, alliance.id),
          .condition = alliance.leastHonour,
          .pos = SeatOf(leader),
          .applyStrategy = alliance.rule,
          .gangFlagBean = FlagOf(battle.world, alliance),
          .gangLevel = alliance.level,
          .score = alliance.score,
          .lobbyMemberNum = static_cast<int32_t>(alliance.members.Size()),
          .lobbyMemberTop = MemberLimit(alliance)};
}

template <class Test>
GangsToJoin ListGangsToJoin(const Commander& asker, Test test) {
  GangsToJoin list;
  // Goes through the alliances in the order of their ranks and leaves out those without a member
  // in the battle, so a search by name doesn't find them either.
  for (const Alliance* alliance : GangsIn(asker.battle)) {
    if (test(*alliance)) list.Add(DescribeGangToJoin(asker, *alliance));
  }
  return list;
}

/// A battle has no more of them than one page holds.
GangRecommendRes::Data RecommendGangs(Commander& commander, const GangRecommendReq::Data&) {
  return {
      ListGangsToJoin(commander, [](const Alliance& each) { return std::ssize(each.members) < MemberLimit(each); })};
}

PlayerApplyGangsRes::Data ListGangsAppliedTo(Commander& commander, const PlayerApplyGangsReq::Data&) {
  return {ListGangsToJoin(commander, [&](const Alliance& each) { return each.applications.Contains(commander.id); })};
}

BattlefieldAllGangsRes::Data SearchGangs(Commander& commander, const BattlefieldAllGangsReq::Data& ask) {
  return {ListGangsToJoin(commander, [&](const Alliance& each) { return IsFoundBy(each, ask.gangName); })};
}

BattleFieldCreateGangInfoRes::Data TellFoundingTerms(Commander& commander, const BattleFieldCreateGangInfoReq::Data&) {
  return {FOUNDING_HONOUR, FOUNDING_PRICE, commander.role.gem};
}

LogicPlayerCreateGangRes::Data FoundGangInBattle(Commander& commander, const LogicPlayerCreateGangReq::Data& ask) {
  // The session stands for the commander in the lobby, whose functions then handle him as if he
  // had asked there.
  Session session{commander.battle.world, commander.role};
  const auto founded = AnswerFounding(
      session,
      {.name = ask.name, .badgeId = ask.badgeId, .strategy = ask.strategy, .strategyLevel = ask.strategyLevel});
  // Without this the founder would have no alliance in the battle until the next second, though
  // his reply already names it.
  FollowAlliances(commander.battle);
  return {founded.gangId};
}

// Applications.

void TellOfApplications(Commander& commander) {
  Session session{commander.battle.world, commander.role};
  int64_t latest = 0;
  // HasApplicationsToAnswer also guards the dereference below: whoever has applications to answer
  // has an alliance. For everybody else `latest` stays 0.
  if (commander.isOnMap && HasApplicationsToAnswer(session)) {
    for (const auto& [id, time] : AllianceOf(session.world, session.role)->applications)
      latest = std::max(latest, time);
  }
  const int64_t former = std::exchange(commander.State<ToldApplications>().latest, latest);
  // With 100 told, a new application at 160 lights the mark again. Once none is left, 0 against
  // 160 puts it out. If only the one from 160 goes and that from 100 stays, nothing is sent and
  // the mark stays lit.
  if (latest > former || (latest == 0 && former > 0)) commander.Send<LogicJoinGangApply>({latest > 0});
}

void TellAllOfApplications(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) TellOfApplications(commander);
}

/// Who is taken at once gets the approval in place of the receipt.
void ApplyInBattle(Commander& commander, const BattlefieldJoinGangApplyReq::Data& ask) {
  Session session{commander.battle.world, commander.role};
  try {
    ApplyToAlliance(session, {.gangId = ask.gangId});
  } catch (const Refusal& refusal) {
    // The refusal's code travels in the reply itself, and nothing has changed that would need
    // following.
    return commander.Send<BattlefieldJoinGangApplyRes>({refusal.code});
  }
  // Has to come before GangOf, which would otherwise still say that he has no alliance even if the
  // lobby took him at once.
  FollowAlliances(commander.battle);
  if (GangOf(commander)) return commander.Send<BattlefiedlApproveGangRes>({ask.gangId});
  commander.Send<BattlefieldJoinGangApplyRes>({});
}

GangApprovalInfoRes::Data ListApplicantsInBattle(Commander& commander, const GangApprovalInfoReq::Data&) {
  const Alliance& alliance = OwnGang(commander);
  GangApprovalInfoRes::Data reply{.id = alliance.id};
  for (const auto& [id, time] : alliance.applications) {
    // Applicants may come from outside the battle, so the name and level are the lobby's. What
    // only a battle knows is 0 or the origin for them.
    const Role& role = CommanderOf(commander.battle.world, id);
    const Commander* here = commander.battle.FindCommander(id);
    reply.memberApplys.Add({id, role.name, time, role.level, here ? LevelReached(*here) : 0, SeatOf(here)});
  }
  return reply;
}

BattlefiedlApproveGangRes::Data ApproveInBattle(Commander& commander, const BattlefieldApproveGangReq::Data& ask) {
  Session session{commander.battle.world, commander.role};
  // Read first, so that a commander without an alliance is refused before the application is
  // touched.
  const int64_t gangId = OwnGang(commander).id;
  // Any other code turns the applicant down.
  const bool isAccepted = ask.operationCode == 1;
  AnswerApplication(session, {.isAccept = isAccepted, .targetId = ask.targetId});
  FollowAlliances(commander.battle);
  // His client puts the mark out with the last one on its list, which lacks those who have applied since.
  if (HasApplicationsToAnswer(session)) commander.State<ToldApplications>() = {};
  const Commander* applicant = commander.battle.FindCommander(ask.targetId);
  // Only an applicant who was accepted and is in this battle is told from here; the asker gets the
  // id in either case.
  if (applicant && isAccepted) applicant->Send<BattlefiedlApproveGangRes>({gangId});
  return {gangId};
}

/// The guest answers through the lobby.
BattlefieldGanginviteRes::Data InviteInBattle(Commander& commander, const BattlefieldGanginviteReq::Data& ask) {
  Session session{commander.battle.world, commander.role};
  // Nobody changes alliance by an invitation, so there is nothing to follow yet.
  return {InviteToAlliance(session, {.targetRoleId = ask.targetRoleId})};
}

UpdateGangInfoRep::Data LookUpGang(Commander& commander, const UpdateGangInfoReq::Data&) {
  // Brings the battle in step first, so that the client gets the alliance the lobby has for him
  // now.
  FollowAlliances(commander.battle);
  return {GangIdOf(commander.battle, commander.id)};
}

// Going.

BattlefieldQuitGangRes::Data QuitInBattle(Commander& commander, const BattlefieldQuitGangReq::Data&) {
  Session session{commander.battle.world, commander.role};
  QuitAlliance(session, {});
  // Runs what leaving means in the battle at once: the log, the redrawn units, and the parting
  // from former allies.
  FollowAlliances(commander.battle);
  return {};
}

BattlefieldKickOffGangRes::Data DismissInBattle(Commander& commander, const BattlefieldKickOffGangReq::Data& ask) {
  Session session{commander.battle.world, commander.role};
  DismissMember(session, {.targetId = ask.targetRoleId});
  // Goes through the whole battle, not just the asker, since the one whose alliance has changed is
  // the dismissed member.
  FollowAlliances(commander.battle);
  return {};
}

// MapShown sets the told time back to 0, so a client that has just got its map hears of waiting
// applications with the next second, even if it was told before.
const Feature joiningInBattle = {
    On<GangRecommendReq, GangRecommendRes>(RecommendGangs),
    On<PlayerApplyGangsReq, PlayerApplyGangsRes>(ListGangsAppliedTo),
    On<BattlefieldAllGangsReq, BattlefieldAllGangsRes>(SearchGangs),
    On<BattleFieldCreateGangInfoReq, BattleFieldCreateGangInfoRes>(TellFoundingTerms),
    On<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>(FoundGangInBattle),
    On<BattlefieldJoinGangApplyReq>(ApplyInBattle),
    On<GangApprovalInfoReq, GangApprovalInfoRes>(ListApplicantsInBattle),
    On<BattlefieldApproveGangReq, BattlefiedlApproveGangRes>(ApproveInBattle),
    On<BattlefieldGanginviteReq, BattlefieldGanginviteRes>(InviteInBattle),
    On<UpdateGangInfoReq, UpdateGangInfoRep>(LookUpGang),
    On<BattlefieldQuitGangReq, BattlefieldQuitGangRes>(QuitInBattle),
    On<BattlefieldKickOffGangReq, BattlefieldKickOffGangRes>(DismissInBattle),
    When(MapShown, [](Commander& commander) { commander.State<ToldApplications>() = {}; }),
    When(SecondPasses, TellAllOfApplications),
};

}  // namespace
}  // namespace server
