// What those who lead an alliance decide: duties and their rights, badge, notice and the rule for joining.

#include "config/alliance.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/log.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/membership.hpp"
#include "server/lobby/alliances/rules.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gang;
using kx::lobby::protocol::log::LobbyLogType;

const auto& RightRows(const World& world) { return world.tables.GetConfig<kx::path::TGangPrivilege>().privileges; }

// For what belongs to the chief alone. It looks at who he is and not at the rights table, so no
// setting of rights can open these actions to another duty.
Alliance& AllianceLedBy(Session& session) {
  Alliance& alliance = OwnAlliance(session.world, session.role);
  if (alliance.Chief().id != session.role.id) throw Refusal(AllianceCode::NoRight);
  return alliance;
}

/// Only duties below one's own can be given or taken. A chief who hands over becomes a plain member.
LobbyChangeMemberDutyRep::Data ChangeDuty(Session& session, const LobbyChangeMemberDutyReq::Data& ask) {
  auto& [world, role] = session;
  const int32_t duty = ask.duty.value;
  const kxio::Text* dutyName = world.tables.GetConfig<kx::path::TGangDuty>().duties.Find(duty);
  if (!dutyName) throw Refusal(AllianceCode::BadSetting);
  // Handing over the lead needs the chief himself; for other duties the right to appoint is
  // enough.
  Alliance& alliance = duty == GangDuty::Chief ? AllianceLedBy(session) : AllianceWith(world, role, Right::Appoint);
  AllianceMember& own = *alliance.FindMember(role.id);
  AllianceMember* member = alliance.FindMember(ask.targetId);
  if (!member) throw Refusal(AllianceCode::NoSuchMember);
  // A lower number is a higher duty. The first test protects equals and superiors, and oneself
  // too, so a chief can't hand over to himself. The second keeps a deputy from making another
  // deputy. It is skipped for a handover, where the new duty equals the chief's own and would
  // always fail.
  if (member->duty <= own.duty || (duty != GangDuty::Chief && duty <= own.duty)) throw Refusal(AllianceCode::Outranked);
  member->duty = duty;
  // Goes together with the line above: the old chief steps down in the same call, so there is
  // never a moment with two chiefs or none between requests.
  if (duty == GangDuty::Chief) own.duty = GangDuty::Member;
  WriteLog(world, alliance, LobbyLogType::GangMemberInfo, "GANG_LOG_APPOINTED",
           {CommanderOf(world, member->id).name.Stored(), dutyName->Stored(), role.name.Stored()});
  return {};
}

// Goes through the whole table of rights once for each group and takes those that belong to it. A
// right whose group isn't in the table of functions isn't shown anywhere.
JobPrivilegeBean DescribeRights(const World& world, const Alliance& alliance, int32_t duty) {
  JobPrivilegeBean job;
  for (const auto& [groupId, group] : world.tables.GetConfig<kx::path::TGangFirstFunction>().functions) {
    GroupPrivilegeBean bean{.groupName = group.name, .groupDescribe = group.description};
    for (const auto& [id, row] : RightRows(world)) {
      if (row.firstFunction != groupId) continue;
      bean.usablePrivilege.Add(id, {.isOpen = HasRight(world, alliance, duty, Right{id}),
                                    .isconfigurable = row.configurable && duty != GangDuty::Chief,
                                    .privilegeDescribe = row.description,
                                    .privilegeName = row.name});
    }
    job.groupPrivilege.Add(groupId, bean);
  }
  return job;
}

LobbyGangPrivilegeRep::Data ListRights(Session& session, const LobbyGangPrivilegeReq::Data&) {
  const Alliance& alliance = OwnAlliance(session.world, session.role);
  LobbyGangPrivilegeRep::Data reply;
  // Counts through the duties, so their values have to stay consecutive from Chief to Member.
  for (int32_t duty = GangDuty::Chief; duty <= GangDuty::Member; ++duty) {
    reply.jobPrivilege.Add(duty, DescribeRights(session.world, alliance, duty));
  }
  return reply;
}

// Keeps the chief, and numbers that aren't duties, out of `rightsByDuty`.
void CheckBelowChief(int32_t duty) {
  if (duty <= GangDuty::Chief || duty > GangDuty::Member) throw Refusal(AllianceCode::BadSetting);
}

/// Clients also name the fixed rights, which stay as they are.
LobbyChangeDutyPrivilegeRep::Data ChangeRights(Session& session, const LobbyChangeDutyPrivilegeReq::Data& ask) {
  Alliance& alliance = AllianceLedBy(session);
  CheckBelowChief(ask.targetDuty);
  // Builds the full set for the duty, because it replaces the old one as a whole. The set is
  // stored after the loop, since HasRight has to see the old rights while it runs.
  kxio::Set<int32_t> granted;
  for (const auto& [id, row] : RightRows(session.world)) {
    // No wish is found for a fixed right or for one that the client left out, and both stay as
    // they are. For the others 1 grants the right and any other value takes it away.
    const int32_t* wish = row.configurable ? ask.targetPrivilege.Find(id) : nullptr;
    if (wish ? *wish == 1 : HasRight(session.world, alliance, ask.targetDuty, Right{id})) granted.Add(id);
  }
  alliance.rightsByDuty.Set(ask.targetDuty, granted);
  return {};
}

LobbyDefaultDutyPrivilegeRep::Data RestoreRights(Session& session, const LobbyDefaultDutyPrivilegeReq::Data& ask) {
  // Drops the duty's own set altogether instead of writing a default one in its place.
  AllianceLedBy(session).rightsByDuty.Remove(ask.targetDuty);
  return {};
}

LobbyChangeBadgeRep::Data ChangeAllianceBadge(Session& session, const LobbyChangeBadgeReq::Data& ask) {
  auto& [world, role] = session;
  Alliance& alliance = AllianceWith(world, role, Right::Settings);
  // Measured by the alliance's present level, whereas a founder's badge is checked for level 0.
  CheckBadge(world, ask.badge, alliance.level);
  alliance.badge = ask.badge;
  WriteLog(world, alliance, LobbyLogType::GangInfo, "GANG_LOG_BADGE", {role.name.Stored()});
  return {};
}

// Rule and honour are checked together before either is set. Applications already filed stay as
// they are, even when the alliance opens to everybody.
Code ChangeJoinRule(Session& session, const LobbyGangSetApplyStrategy::Data& ask) {
  auto& [world, role] = session;
  Alliance& alliance = AllianceWith(world, role, Right::Settings);
  CheckJoinRule(world, ask.strategy, ask.strategyLevel);
  alliance.rule = ask.strategy;
  alliance.leastHonour = ask.strategyLevel;
  WriteLog(world, alliance, LobbyLogType::GangInfo, "GANG_LOG_RULE", {role.name.Stored()});
  return Success;
}

Code ChangeAnonymity(Session& session, const LobbySetGangAnonymousReq::Data& ask) {
  // Each member decides this for himself, so no right is needed. ShareChest reads the flag when it
  // names the giver.
  OwnAlliance(session.world, session.role).FindMember(session.role.id)->isAnonymous = ask.trend == 1;
  return Success;
}

const Feature allianceLeading = {
    On<LobbyChangeMemberDutyReq, LobbyChangeMemberDutyRep>(ChangeDuty),
    On<LobbyGangPrivilegeReq, LobbyGangPrivilegeRep>(ListRights),
    On<LobbyChangeDutyPrivilegeReq, LobbyChangeDutyPrivilegeRep>(ChangeRights),
    On<LobbyDefaultDutyPrivilegeReq, LobbyDefaultDutyPrivilegeRep>(RestoreRights),
    On<LobbyChangeBadgeReq, LobbyChangeBadgeRep>(ChangeAllianceBadge),
    On<LobbyChangeAnnouncementReq, LobbyChangeAnnouncementRep>(ChangeAllianceNotice),
    On<LobbyGangSetApplyStrategy>(ChangeJoinRule),
    On<LobbySetGangAnonymousReq>(ChangeAnonymity),
};

}  // namespace

// The right is checked before the length, so someone without it learns nothing about his text. 150
// characters still pass, 151 are refused, and the old notice then stays.
LobbyChangeAnnouncementRep::Data ChangeAllianceNotice(Session& session, const LobbyChangeAnnouncementReq::Data& ask) {
  constexpr size_t LONGEST = 150;
  auto& [world, role] = session;
  Alliance& alliance = AllianceWith(world, role, Right::Notice);
  if (ask.announcement.Length() > LONGEST) throw Refusal(MailTooLong);
  alliance.notice = ask.announcement;
  WriteLog(world, alliance, LobbyLogType::GangInfo, "GANG_LOG_NOTICE", {role.name.Stored()});
  return {};
}

}  // namespace server
