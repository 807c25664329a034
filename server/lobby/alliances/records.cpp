// What players see of alliances: their records, the list of those to join, their logs, and each role's own.

#include <algorithm>

#include "config/alliance.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/log.hpp"
#include "protocol/lobby/social.hpp"
#include "server/battle/battle.hpp"
#include "server/lobby/alliances/rules.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/honour.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/poll.hpp"
#include "server/messaging/service.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gang;
using namespace kx::lobby::protocol::log;
using kx::lobby::protocol::social::LobbyGangMemberListReq;
using kx::lobby::protocol::social::LobbyGangMemberListRes;

// The battle of kind 2 is asked about first, so a role that fights in both kinds at once is shown
// as being in the gang's battle. Only one who is in neither is free.
int32_t ActivityOf(World& world, int64_t roleId) {
  const Role& role = CommanderOf(world, roleId);
  if (IsFighting(world, role, 2)) return LobbyGangMember::eGangBattle;
  return IsFighting(world, role, 1) ? LobbyGangMember::ePersonalBattle : LobbyGangMember::eFree;
}

// Joins two records of one player: duty and contribution come from the membership, everything else
// from the role. The member's id has to belong to a role that CommanderOf can give.
LobbyGangMember DescribeMember(World& world, const AllianceMember& member) {
  const Role& role = CommanderOf(world, member.id);
  return {.id = role.id,
          .name = role.name,
          .head = role.headId,
          .duty = {static_cast<uint8_t>(member.duty)},
          .level = role.level,
          .contributions = member.contribution,
          .state = ActivityOf(world, role.id),
          .isOnline = IsPresent(world, role),
          .battleScorelevel = HonourOf(world, role).BattleScoreLevel(),
          .tNumber = role.armyNumber,
          .armyType = role.armyType,
          .armyGrade = role.armyGrade};
}

/// At the top, the score itself.
int32_t ScoreOfNextLevel(const World& world, int32_t score) {
  // The first row above the score is taken, so the rows must rise. With rows at 0, 100 and 300, a
  // score of 100 gives 300, because an equal row is passed over, and a score of 300 gives 300
  // back.
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyGangBattlescoreLevel>()) {
    if (row.battlescore > score) return row.battlescore;
  }
  return score;
}

void DescribeHonours(const AllianceHonours& honours, LobbySelfGangInfoRep::Data& record) {
  record.championNum = honours.firsts;
  record.senondPlaceNum = honours.seconds;
  record.thirdPlaceNum = honours.thirds;
  record.enterBattleCount = honours.battles;
  record.conquerNum = honours.conquests;
  record.winNum = honours.leaguesWon;
  record.top6Num = honours.leaguesInTopSix;
  record.leagueNum = honours.leagues;
  record.lastRank = honours.lastPlace;
  record.historyRank = honours.bestPlace;
}

// An id of 0 asks for the role's own alliance, and any other id for that one, whether or not the
// asker belongs to it. An outsider gets the same record with an empty notice, myGang false and no
// times of absence.
LobbySelfGangInfoRep::Data DescribeAlliance(Session& session, const LobbySelfGangInfoReq::Data& ask) {
  auto& [world, role] = session;
  Alliance& alliance = ask.gangId == 0 ? OwnAlliance(world, role) : GetAlliance(world, ask.gangId);
  const AllianceMember* own = alliance.FindMember(role.id);
  // The place is found by the alliance's address in this list, counted from 1: index 0 is rank 1.
  const auto ranked = RankedAlliances(world);
  // This means something only when a disband time is set. The countdown is -1 without one, and a
  // time already past is raised to 0, so that it can't be mistaken for -1. Parts of a second are
  // dropped.
  const int64_t left = alliance.disbandTime - world.clock.Now();
  LobbySelfGangInfoRep::Data record{
      .id = alliance.id,
      .seqId = alliance.number,
      .name = alliance.name,
      .ranking = static_cast<int32_t>(std::ranges::find(ranked, &alliance) - ranked.begin()) + 1,
      .level = alliance.level,
      .gangLevelCurExp = alliance.exp,
      .gangLevelMaxExp = ExpOfAllianceLevel(world, alliance.level),
      .leaderName = CommanderOf(world, alliance.Chief().id).name,
      .memberCnt = static_cast<int32_t>(alliance.members.Size()),
      .memberLimit = MemberLimit(alliance),
      .notice = own ? alliance.notice : kxio::Text(),
      .buildTime = alliance.foundTime,
      .strength = StrengthOf(world, alliance),
      .upLevelGangScore = ScoreOfNextLevel(world, alliance.score),
      .accountGangScore = alliance.score,
      .rewardLevel = AwardLevelOf(world, alliance),
      .disbandCountDown = alliance.disbandTime ? static_cast<int32_t>(std::max<int64_t>(left, 0) / SECOND) : -1,
      .isSelfAnonymous = own && own->isAnonymous,
      .applyStrategy = alliance.rule,
      .applyStrategyLevel = alliance.leastHonour,
      .myGang = own != nullptr,
      .gangFlagBean = FlagOf(world, alliance)};
  DescribeHonours(alliance.honours, record);
  for (const AllianceMember& member : alliance.members) {
    record.memberList.Add(DescribeMember(world, member));
    // This role is the listed member and hides the asker's of the same name, which isn't needed
    // any more at this point.
    const Role& role = CommanderOf(world, member.id);
    // Only a fellow member learns when the absent were last seen. The times are keyed by role id,
    // so sorting the member list afterwards doesn't upset them.
    if (own && !IsPresent(world, role)) record.offLineTimes.Add(member.id, LastSeen(role));
  }
  // Lower duty numbers come first, and within a duty the larger contribution, which is why it is
  // negated. Duty 2 with 500, duty 1 with 10 and duty 2 with 900 become 1/10, 2/900, 2/500. Equals
  // keep the order of the alliance's own list.
  std::ranges::stable_sort(record.memberList, {},
                           [](auto& member) { return std::pair(member.duty.value, -member.contributions); });
  return record;
}

/// Without a search every page also holds those that the role has applied to.
LobbyGangRankRep::Data ListAlliances(Session& session, const LobbyGangRankReq::Data& ask) {
  constexpr int32_t PAGE = 30;
  auto& [world, role] = session;
  const auto ranked = RankedAlliances(world);
  // Rounds up: 61 alliances make (61 + 29) / 30 = 3 pages, numbered 0 to 2. A page number outside
  // these falls back to page 0, and the reply names the next page, or 0 after the last.
  const auto pages = static_cast<int32_t>(ranked.size() + PAGE - 1) / PAGE;
  const int32_t page = ask.pageNum > 0 && ask.pageNum < pages ? ask.pageNum : 0;
  LobbyGangRankRep::Data reply{.createNeedMoney = FOUNDING_PRICE,
                               .createNeedLevel = FOUNDING_HONOUR,
                               .pageNum = page + 1 < pages ? page + 1 : 0};
  int32_t place = 0;
  for (const Alliance* alliance : ranked) {
    // The page is worked out from the place before it is raised, and the rank sent is the place
    // after. The 30th alliance has 29 / 30 = 0, so it is on page 0 with rank 30; the 31st opens
    // page 1.
    const bool isOnPage = place++ / PAGE == page, hasApplied = alliance->applications.Contains(role.id);
    // A search goes through all alliances and ignores both the page and the role's applications.
    const bool isListed = ask.name.IsEmpty() ? isOnPage || hasApplied : IsFoundBy(*alliance, ask.name);
    // Alliances that are disbanding are left out only after they have been counted, so the others
    // keep the rank that DescribeAlliance gives them. A page can therefore hold fewer than 30.
    if (alliance->disbandTime || !isListed) continue;
    reply.gangRanks.Add({.gangId = alliance->id,
                         .rankId = place,
                         .gangName = alliance->name,
                         .leaderName = CommanderOf(world, alliance->Chief().id).name,
                         .gangersNum = static_cast<int32_t>(alliance->members.Size()),
                         .gangersMax = MemberLimit(*alliance),
                         .applyState = hasApplied,
                         .applyStrategy = alliance->rule,
                         .applyLimitLevel = alliance->leastHonour,
                         .seqId = alliance->number,
                         .createTime = alliance->foundTime,
                         .gangPowers = StrengthOf(world, *alliance),
                         .gangLevel = alliance->level,
                         .gangAwardLevel = AwardLevelOf(world, *alliance),
                         .gangFlagBean = FlagOf(world, *alliance),
                         .score = alliance->score});
  }
  return reply;
}

/// The other players, to write to or to invite.
LobbyGangMemberListRes::Data ListFellowMembers(Session& session, const LobbyGangMemberListReq::Data&) {
  Alliance* alliance = AllianceOf(session.world, session.role);
  // A role without an alliance gets an empty list and no refusal.
  if (!alliance) return {};
  LobbyGangMemberListRes::Data reply{.gangName = alliance->name};
  for (const Role* player : PlayersOf(session.world, *alliance)) {
    if (player == &session.role) continue;
    // The duty is read without a check for null, so each role that PlayersOf returns must be a
    // member of this alliance.
    reply.members.Add({player->id, player->name, player->headId, IsPresent(session.world, *player),
                       alliance->FindMember(player->id)->duty});
  }
  return reply;
}

/// The newest first.
LobbyGangLogListRep::Data ListAllianceLog(Session& session, const LobbyGangLogListReq::Data& ask) {
  constexpr int32_t ALL_TYPES = 0, TEMPLATE = 20;
  const Alliance& alliance = OwnAlliance(session.world, session.role);
  LobbyGangLogListRep::Data reply{.gangId = alliance.id, .type = ask.type};
  for (const AllianceLogEntry& entry : alliance.log) {
    // Type 0 lets every entry through; any other type must match exactly.
    if (ask.type != ALL_TYPES && ask.type != entry.type) continue;
    // The entry's text goes out twice, as the subhead and as the value that stands for "{text}" in
    // the template.
    reply.logs.Add({.id = entry.id,
                    .time = base::FormatDate(session.world.clock.DateOf(entry.time), "yyyy-MM-dd HH:mm"),
                    .title = entry.title,
                    .template_ = TEMPLATE,
                    .subhead = entry.text,
                    .paramMap = {{.key = "{text}", .value = entry.text}}});
  }
  // Entries are gathered in the order of the log, which has the oldest first.
  std::ranges::reverse(reply.logs);
  return reply;
}

// The alliance is reached through AllianceWith, which is given the right to clear the log, before
// anything is removed.
LobbyGangDelLogRep::Data DeleteFromAllianceLog(Session& session, const LobbyGangDelLogReq::Data& ask) {
  AllianceWith(session.world, session.role, Right::ClearLog).log.RemoveIf([&](const AllianceLogEntry& entry) {
    return std::ranges::find(ask.ids, entry.id) != ask.ids.end();
  });
  // All the ids asked for are sent back, including those that the log didn't hold.
  return {ask.ids};
}

void TellAllianceAtSignIn(Session& session, LobbyLoginRep::Data& reply) {
  // The sign-in reply already tells the current alliance, so the mark is cleared and
  // TellAllianceAgain won't report the same change as new.
  session.role.State<Membership>().isNews = false;
  reply.contribution = Owned(session.role, Good::CONTRIBUTION);
  if (const Alliance* alliance = AllianceOf(session.world, session.role)) {
    reply.gangId = alliance->id;
    reply.gangName = alliance->name;
    reply.badgeId = alliance->badge;
  }
}

void TellAllianceAgain(Session& session, LobbySynRoleInfoRep::Data& reply) {
  // Reads the mark and clears it in one step, so a change is reported as news once. The alliance
  // itself is told every time, news or not.
  reply.state = std::exchange(session.role.State<Membership>().isNews, false);
  reply.contribution = Owned(session.role, Good::CONTRIBUTION);
  if (const Alliance* alliance = AllianceOf(session.world, session.role)) {
    reply.gangId = alliance->id;
    reply.gangName = alliance->name;
    reply.gangBadge = alliance->badge;
  }
}

// The role is the one whose profile is shown, which need not be the session's. Without an alliance
// the fields stay as they were.
void TellAllianceInProfile(Session& session, const Role& role, LobbyRoleInfoRep::Data& profile) {
  if (const Alliance* alliance = AllianceOf(session.world, role)) {
    profile.gangName = alliance->name;
    profile.gangLevel = alliance->level;
  }
}

// An alliance's room bears the alliance's id. The flag is only ever raised here and never lowered,
// so a room that another listener has opened stays open.
void OpenAllianceRoom(World& world, Role& role, int64_t room, bool& isOpen) {
  if (const Alliance* alliance = AllianceOf(world, role); alliance && alliance->id == room) isOpen = true;
}

// The functions above are hidden in an unnamed namespace, so a new answer or listener has to be
// listed here to be reached.
const Feature allianceRecords = {
    On<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(DescribeAlliance),
    On<LobbyGangRankReq, LobbyGangRankRep>(ListAlliances),
    On<LobbyGangMemberListReq, LobbyGangMemberListRes>(ListFellowMembers),
    On<LobbyGangLogListReq, LobbyGangLogListRep>(ListAllianceLog),
    On<LobbyGangDelLogReq, LobbyGangDelLogRep>(DeleteFromAllianceLog),
    When(SigningIn, TellAllianceAtSignIn),
    When(RoleInfoAsked, TellAllianceAgain),
    When(ProfileAsked, TellAllianceInProfile),
    When(messaging::Knocking, OpenAllianceRoom),
};

}  // namespace
}  // namespace server
