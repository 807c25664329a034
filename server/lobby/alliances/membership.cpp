// Into an alliance and out of it: founding, applying, inviting, leaving, dismissing and disbanding.

#include "server/lobby/alliances/membership.hpp"

#include <algorithm>

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/log.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/lobby/alliances/computers.hpp"
#include "server/lobby/alliances/rules.hpp"
#include "server/lobby/friends.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/honour.hpp"
#include "server/lobby/names.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/pushes.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"
#include "server/words.hpp"

namespace server {

/// Of a role: the alliance that it was in last, which may take it back at once.
struct FormerAlliance {
  // Set by CoolDown and not cleared when the waiting time ends. It is 0 for a role that hasn't
  // left or been dismissed yet.
  int64_t id = 0;
};

namespace {

using namespace kx::lobby::protocol::gang;
using kx::lobby::protocol::log::LobbyLogType;

constexpr int64_t COOL_DOWN = 10 * MINUTE;           ///< for who has left or was dismissed
constexpr int64_t DISBANDING_TIME = 30 * MINUTE;     ///< in which the chief can take it back
constexpr int64_t COMPUTERS_PATIENCE = 20 * SECOND;  ///< until a computer chief accepts an application

/// A chief who disbands his alliance has left it in battles already, and waits for its end.
int64_t CoolDownOf(World& world, Role& role) {
  const Alliance* own = AllianceOf(world, role);
  // An alliance that isn't disbanding has `disbandTime` 0, which gives a negative difference and
  // so 0. For a plain member this means no cool-down; CheckFreeToJoin stops him by his membership
  // instead.
  if (own) return std::max<int64_t>(own->disbandTime - world.clock.Now(), 0);
  return world.clock.TimeLeft(role.State<Membership>().mayJoinAt, COOL_DOWN);
}

/// Who has left can't answer them any more.
void WithdrawApplicationsFrom(Role& role) {
  // Removes the questions he was asked as a judge of applicants. The applications themselves stay
  // with the alliance for the others who may answer.
  role.State<Pushes>().kept.RemoveIf([](const KeptPush& push) { return push.Type() == PushMsgType::ApplyForGang; });
}

/// For as long he is still his former allies' ally in battles. An alliance at war with them would end that at once.
void CoolDown(const World& world, Role& role, const Alliance& former) {
  // Call it after RemoveMember: while he is still a member, CoolDownOf looks at the alliance and
  // not at `mayJoinAt`.
  WithdrawApplicationsFrom(role);
  role.State<Membership>().mayJoinAt = world.clock.Now() + COOL_DOWN;
  role.State<FormerAlliance>().id = former.id;
}

/// His former alliance may, so that a dismissal by mistake doesn't end in war.
bool MayInvite(World& world, const Alliance& alliance, Role& guest) {
  return CoolDownOf(world, guest) < SECOND || guest.State<FormerAlliance>().id == alliance.id;
}

void CheckFreeToJoin(World& world, Role& role) {
  // Less than a second counts as over, here as in MayInvite. The chief of a disbanding alliance is
  // told that he has to wait, and other members that they belong to one already.
  if (CoolDownOf(world, role) >= SECOND) throw Refusal(AllianceCode::CoolingDown);
  if (AllianceOf(world, role)) throw Refusal(AllianceCode::AlreadyMember);
}

bool IsFull(const Alliance& alliance) { return std::ssize(alliance.members) >= MemberLimit(alliance); }

// An alliance that is disbanding takes nobody, whatever room it has. So the chief who was alone
// when he began stays alone until the end.
void CheckRoomForMember(const Alliance& alliance) {
  if (alliance.disbandTime) throw Refusal(AllianceCode::Disbanding);
  if (IsFull(alliance)) throw Refusal(AllianceCode::Full);
}

/// The text has the name of `from` at "{0}" and the alliance's at "{1}".
void PushAboutAlliance(World& world, const Alliance& alliance, const Role& from, Role& to, PushMsgType type,
                       std::string_view words) {
  // Computers have no use for a push, so callers may pass any commander as `to`.
  if (IsComputer(to.id)) return;
  SendPush(world, to,
           {.type = type,
            .content = Words(words, from.name, alliance.name),
            .params = {.fromRoleId = from.id,
                       .toRoleId = to.id,
                       .fromGangId = alliance.id,
                       .fromRoleName = from.name,
                       .toRoleName = to.name,
                       .fromGangName = alliance.name}});
}

// `role` must be a member of this very alliance, as his entry is used without a check. Callers
// take him from PlayersOf or pass his own alliance.
bool MayApprove(World& world, Alliance& alliance, const Role& role) {
  return HasRight(world, alliance, alliance.FindMember(role.id)->duty, Right::Approve);
}

// Founding and applying.

void FileApplication(World& world, Alliance& alliance, const Role& applicant) {
  // The time is what LetComputersApprove measures its patience from.
  alliance.applications.Set(applicant.id, world.clock.Now());
  for (Role* player : PlayersOf(world, alliance)) {
    // Asks those who may approve at this moment. Who gets the right later still finds the
    // applicant in the list, but has no push about him.
    if (!MayApprove(world, alliance, *player)) continue;
    PushAboutAlliance(world, alliance, applicant, *player, PushMsgType::ApplyForGang, "GANG_PUSH_APPLIED");
  }
}

LobbyGangApprovalInfoRep::Data ListApplications(Session& session, const LobbyGangApprovalInfoReq::Data&) {
  World& world = session.world;
  const Alliance& alliance = OwnAlliance(world, session.role);
  LobbyGangApprovalInfoRep::Data reply{.id = alliance.id};
  for (const auto& [id, time] : alliance.applications) {
    const Role& role = CommanderOf(world, id);
    // Counts the players with a strictly higher score, so equals share a place: 900, 700 and 700
    // are 1, 2 and 2. Computers and those without a score get 0 instead of a place.
    const auto better =
        std::ranges::count_if(world.roles, [&](auto& each) { return each.second.battleScore > role.battleScore; });
    const int32_t place = role.battleScore > 0 && !IsComputer(id) ? static_cast<int32_t>(better) + 1 : 0;
    reply.memberApplys.Add({id, role.name, time, HonourOf(world, role).BattleScoreLevel(), role.level, place});
  }
  return reply;
}

// The common end of an application, whether a player or a computer chief decides. It doesn't look
// at the room itself, so callers have to do that before they accept.
void DecideApplication(World& world, Alliance& alliance, const Role& judge, Role& applicant, bool isAccepted) {
  alliance.applications.Remove(applicant.id);
  // Several members may have been asked. Once one has answered, the question goes from the others'
  // lists too, so that nobody answers it twice.
  for (Role* player : PlayersOf(world, alliance)) {
    player->State<Pushes>().kept.RemoveIf([&](const KeptPush& push) {
      return push.Type() == PushMsgType::ApplyForGang && push.params.fromRoleId == applicant.id;
    });
  }
  if (!isAccepted) {
    return PushAboutAlliance(world, alliance, judge, applicant, PushMsgType::RejectApplyForGang, "GANG_PUSH_REJECTED");
  }
  AddMember(world, alliance, applicant);
  // Marks the change as news because it came about through someone else. ApplyToAlliance doesn't
  // do so when an open alliance takes him at his own request.
  applicant.State<Membership>().isNews = true;
  PushAboutAlliance(world, alliance, judge, applicant, PushMsgType::AgreeApplyForGang, "GANG_PUSH_ACCEPTED");
}

/// Nobody finds a question that can't be answered any more: about him with other alliances, or of theirs with him.
void WithdrawOtherQuestions(World& world, Alliance&, Role& member) {
  // The question may lie with any player, so the whole world is searched. An application has the
  // new member as its sender, an invitation has him as its receiver, and other kinds of push stay.
  for (auto& [id, role] : world.roles) {
    role.State<Pushes>().kept.RemoveIf([&](const KeptPush& push) {
      return push.Type() == PushMsgType::ApplyForGang  ? push.params.fromRoleId == member.id
             : push.Type() == PushMsgType::GangRequest ? push.params.toRoleId == member.id
                                                       : false;
    });
  }
}

// Invitations.

Code AnswerAllianceInvitation(Session& session, const LobbyHandleGangInviteReq::Data& ask) {
  auto& [world, role] = session;
  const PushParams invitation = TakePush(role, ask.id, PushMsgType::GangRequest);
  // The alliance is the one named in the invitation, not the one the host belongs to now, as he
  // may have moved on since.
  Alliance& alliance = GetAlliance(world, invitation.fromGangId);
  Role& host = world.GetRole(invitation.fromRoleId);
  // Declining comes before the checks, so it works even for someone who couldn't join.
  if (!ask.agree) {
    PushAboutAlliance(world, alliance, role, host, PushMsgType::RefuseGang, "GANG_PUSH_DECLINED");
    return Success;
  }
  // Not CheckFreeToJoin, which would also stop a former member whom his old alliance wants back.
  // The state may have changed since the invitation was sent, so it is checked again here.
  if (!MayInvite(world, alliance, role)) throw Refusal(AllianceCode::CoolingDown);
  if (AllianceOf(world, role)) throw Refusal(AllianceCode::AlreadyMember);
  CheckRoomForMember(alliance);
  AddMember(world, alliance, role);
  role.State<Membership>().isNews = true;
  PushAboutAlliance(world, alliance, role, host, PushMsgType::AgreeGang, "GANG_PUSH_FOLLOWED");
  return Success;
}

// Going.

Code CancelDisbanding(Session& session, const CancelDisbandGangReq::Data&) {
  Alliance& alliance = OwnAlliance(session.world, session.role);
  if (alliance.Chief().id != session.role.id) throw Refusal(AllianceCode::NoRight);
  // 0 means that no end is set. The applications that QuitAlliance dropped don't come back.
  alliance.disbandTime = 0;
  return Success;
}

LobbyGangLimitTimeRep::Data TellCoolDown(Session& session, const LobbyGangLimitTimeReq::Data&) {
  return {CoolDownOf(session.world, session.role)};
}

// What time does.

void LetComputersApprove(World& world) {
  for (Alliance* alliance : FoundedAlliances(world)) {
    const int64_t chief = alliance->Chief().id;
    // Covers alliances led by a computer or by a rival role; those of other chiefs wait for a
    // person to decide.
    if (alliance->applications.IsEmpty() || !(IsComputer(chief) || IsRivalRole(CommanderOf(world, chief)))) continue;
    // A copy and not a reference, since DecideApplication removes this entry from the map. One
    // application per alliance is handled at a time, and the next has its turn on a later call.
    const auto [applicant, time] = *alliance->applications.begin();
    if (world.clock.TimeLeft(time + COMPUTERS_PATIENCE, COMPUTERS_PATIENCE) > 0) continue;
    // A full alliance rejects the applicant instead of leaving him to wait.
    DecideApplication(world, *alliance, CommanderOf(world, chief), CommanderOf(world, applicant), !IsFull(*alliance));
  }
}

/// One at a time: dissolving moves the others.
void FinishDisbanding(World& world) {
  for (Alliance* alliance : FoundedAlliances(world)) {
    if (!alliance->disbandTime || alliance->disbandTime > world.clock.Now()) continue;
    // Members are told before the alliance goes, while it can still be asked for its players and
    // its name. Nobody else has a part in this, so each is the sender of his own push.
    for (Role* player : PlayersOf(world, *alliance)) {
      player->State<Membership>().isNews = true;
      PushAboutAlliance(world, *alliance, *player, *player, PushMsgType::GangDissolve, "GANG_PUSH_DISSOLVED");
    }
    return Dissolve(world, *alliance);
  }
}

std::string SendApplicants(Session& session, Arguments& words) {
  auto& [world, role] = session;
  Alliance& alliance = OwnAlliance(world, role);
  int32_t wanted = words.Number();
  // Begins above the numbers that the first alliances use, and stops where the range of computers
  // ends, even if fewer than wanted were found. Those who belong to an alliance or have applied
  // already are passed over. The rule for joining isn't looked at.
  for (int32_t number = FREE_COMPUTERS; wanted > 0 && IsComputer(ComputerId(number)); ++number) {
    const Role& computer = CommanderOf(world, ComputerId(number));
    if (AllianceOf(world, computer) || alliance.applications.Contains(computer.id)) continue;
    FileApplication(world, alliance, computer);
    --wanted;
  }
  return "they have applied";
}

const Feature allianceMembership = {
    Saved<FormerAlliance>("formerAlliance"),
    On<LobbyCreateGangReq, LobbyCreateGangRep>(AnswerFounding),
    On<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>(ApplyToAlliance),
    On<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>(ListApplications),
    On<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>(AnswerApplication),
    On<LobbyGangInviteReq>(InviteToAlliance),
    On<LobbyHandleGangInviteReq>(AnswerAllianceInvitation),
    On<LobbyQuitGangReq, LobbyQuitGangRep>(QuitAlliance),
    On<CancelDisbandGangReq>(CancelDisbanding),
    On<LobbyKickGangMemberReq, LobbyKickGangMemberRep>(DismissMember),
    On<LobbyGangLimitTimeReq, LobbyGangLimitTimeRep>(TellCoolDown),
    RedPoint(RemindKey::GangApproval, HasApplicationsToAnswer),
    When(MemberJoined, WithdrawOtherQuestions),
    When(TimePasses, LetComputersApprove),
    When(TimePasses, FinishDisbanding),
    Command("applicants", "COUNT", SendApplicants),
};

}  // namespace

LobbyCreateGangRep::Data AnswerFounding(Session& session, const LobbyCreateGangReq::Data& ask) {
  constexpr int WIDEST_NAME = 16;
  auto& [world, role] = session;
  // The checks run from here to the comparison of names, and the diamonds are taken after them, so
  // a refusal on any of these grounds costs nothing.
  CheckFreeToJoin(world, role);
  CheckLetters(ask.name.Stored(), WIDEST_NAME);
  CheckBadge(world, ask.badgeId, 0);
  CheckJoinRule(world, ask.strategy, ask.strategyLevel);
  if (HonourOf(world, role).BattleScoreLevel() < FOUNDING_HONOUR) throw Refusal(AllianceCode::HonourTooLow);
  for (const Alliance* other : RankedAlliances(world)) {
    // Capitals make no difference: with "SeaWolves" in the world, "seawolves" is taken.
    if (base::EqualsIgnoringCase(other->name.Stored(), ask.name.Stored())) throw Refusal(AllianceCode::NameTaken);
  }
  Spend(world, role, {{Good::DIAMONDS, FOUNDING_PRICE}});
  Alliance& alliance = FoundAlliance(world, role, ask.name, ask.badgeId);
  alliance.rule = ask.strategy;
  alliance.leastHonour = ask.strategyLevel;
  return {.gangId = alliance.id, .gangName = alliance.name};
}

LobbyApplyJoinGangRep::Data ApplyToAlliance(Session& session, const LobbyApplyJoinGangReq::Data& ask) {
  auto& [world, role] = session;
  Alliance& alliance = GetAlliance(world, ask.gangId);
  CheckFreeToJoin(world, role);
  CheckRoomForMember(alliance);
  // Applies to open alliances as well, before the rule is looked at.
  if (HonourOf(world, role).BattleScoreLevel() < alliance.leastHonour) throw Refusal(AllianceCode::HonourTooLow);
  if (alliance.rule == Alliance::OPEN) {
    AddMember(world, alliance, role);
  } else {
    // One application for each alliance. Filing it again would start its time anew and ask the
    // judges twice.
    if (alliance.applications.Contains(role.id)) throw Refusal(AllianceCode::AlreadyApplied);
    FileApplication(world, alliance, role);
  }
  return {.gangId = alliance.id};
}

bool HasApplicationsToAnswer(Session& session) {
  Alliance* alliance = AllianceOf(session.world, session.role);
  // The order matters: MayApprove needs a member, so the alliance has to be there first.
  return alliance && !alliance->applications.IsEmpty() && MayApprove(session.world, *alliance, session.role);
}

LobbyGangApplyHandleRep::Data AnswerApplication(Session& session, const LobbyGangApplyHandleReq::Data& ask) {
  auto& [world, role] = session;
  const Alliance* own = AllianceOf(world, role);
  // Has to come before the push is removed. If there is no room, the refusal leaves the question
  // in place, and he can accept once somebody has gone. A rejection needs no room.
  if (own && own->applications.Contains(ask.targetId) && ask.isAccept) CheckRoomForMember(*own);
  // Where it isn't a matter of room, he can't answer this question any more.
  role.State<Pushes>().kept.RemoveIf([&](const KeptPush& push) { return push.id == ask.pushId; });
  Alliance& alliance = AllianceWith(world, role, Right::Approve);
  if (!alliance.applications.Contains(ask.targetId)) throw Refusal(AllianceCode::NoApplication);
  DecideApplication(world, alliance, role, CommanderOf(world, ask.targetId), ask.isAccept);
  return {.roleId = ask.targetId};
}

Code InviteToAlliance(Session& session, const LobbyGangInviteReq::Data& ask) {
  auto& [world, role] = session;
  const Alliance& alliance = AllianceWith(world, role, Right::Invite);
  Role& guest = CommanderOf(world, ask.targetRoleId);
  // Computers can't be invited, and get the same answer as those who belong to an alliance.
  if (IsComputer(guest.id) || AllianceOf(world, guest)) throw Refusal(AllianceCode::OtherIsMember);
  if (HasBlackListed(guest, role.id)) return Unwelcome;
  if (!MayInvite(world, alliance, guest)) throw Refusal(AllianceCode::OtherCoolsDown);
  CheckRoomForMember(alliance);
  // Compares the alliance and not the host, so a guest has one open invitation from an alliance,
  // no matter how many of its members try.
  const auto isSame = [&](const KeptPush& push) {
    return push.Type() == PushMsgType::GangRequest && push.params.fromGangId == alliance.id;
  };
  if (std::ranges::any_of(guest.State<Pushes>().kept, isSame)) throw Refusal(AllianceCode::AlreadyInvited);
  PushAboutAlliance(world, alliance, role, guest, PushMsgType::GangRequest, "GANG_PUSH_INVITED");
  return Success;
}

LobbyQuitGangRep::Data QuitAlliance(Session& session, const LobbyQuitGangReq::Data&) {
  auto& [world, role] = session;
  Alliance& alliance = OwnAlliance(world, role);
  // Anybody but the chief leaves at once. The log entry comes first, and the cool-down after he
  // has been removed.
  if (alliance.Chief().id != role.id) {
    WriteLog(world, alliance, LobbyLogType::GangMemberInfo, "GANG_LOG_LEFT", {role.name.Stored()});
    RemoveMember(world, alliance, role);
    CoolDown(world, role, alliance);
    return {};
  }
  // A chief with members has to hand over through ChangeDuty first, and can then leave as a plain
  // member.
  if (alliance.members.Size() > 1) throw Refusal(AllianceCode::ChiefMustStay);
  if (alliance.disbandTime) throw Refusal(AllianceCode::Disbanding);
  // The alliance lives on with its chief until FinishDisbanding finds the time reached. Until then
  // CancelDisbanding can take it back.
  alliance.disbandTime = world.clock.Now() + DISBANDING_TIME;
  // Nobody can be taken in any more, so the open applications go, together with the chief's
  // questions about them.
  alliance.applications = {};
  WithdrawApplicationsFrom(role);
  return {};
}

LobbyKickGangMemberRep::Data DismissMember(Session& session, const LobbyKickGangMemberReq::Data& ask) {
  auto& [world, role] = session;
  Alliance& alliance = AllianceWith(world, role, Right::Dismiss);
  const AllianceMember* member = alliance.FindMember(ask.targetId);
  if (!member) throw Refusal(AllianceCode::NoSuchMember);
  // A lower number is a higher duty, so equals are protected as well. It also keeps anyone from
  // dismissing himself, and with that the chief from being removed this way.
  if (member->duty <= alliance.FindMember(role.id)->duty) throw Refusal(AllianceCode::Outranked);
  Role& other = CommanderOf(world, ask.targetId);
  WriteLog(world, alliance, LobbyLogType::GangMemberInfo, "GANG_LOG_DISMISSED",
           {other.name.Stored(), role.name.Stored()});
  // `member` points into the list that this call changes, so from here on the code uses `other`
  // instead.
  RemoveMember(world, alliance, other);
  CoolDown(world, other, alliance);
  other.State<Membership>().isNews = true;
  PushAboutAlliance(world, alliance, role, other, PushMsgType::GangKickOff, "GANG_PUSH_DISMISSED");
  return {.roleId = other.id};
}

}  // namespace server
