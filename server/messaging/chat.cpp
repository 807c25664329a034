// The lobby's share in the chat: the way to the messaging service, horns, mutes, and finding people to talk to.

#include "server/messaging/chat.hpp"

#include "base/text.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/chat.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/friends.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/pushes.hpp"
#include "server/messaging/service.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"

namespace server {

// Set by MuteInChat and read by TellMute. With `until` at 0 there is no mute; one that has run out
// stays stored but is reported as none.
struct ChatMute {
  int32_t type = 0;     ///< as `disableChatType`
  int64_t until = 0;    ///< server time
  bool isNews = false;  ///< the client has yet to ask for it
};

namespace {

using namespace kx::lobby::protocol::chat;
using kx::lobby::protocol::role::LobbySelectDisableChatRep;
using kx::lobby::protocol::role::LobbySelectDisableChatReq;

constexpr int32_t FIRST_HORNS = 20;
constexpr size_t MAX_FOUND = 30;  ///< by a name

// A goods table without horns means no gift, instead of a grant of goods that the tables don't
// know.
void GiveFirstHorns(World& world, Role& role) {
  if (world.tables.GetConfig<kx::path::TGoods>().Get(Good::HORN)) Grant(world, role, {{Good::HORN, FIRST_HORNS}});
}

// The horn is spent before the rest is counted, so the reply holds what is left.
LobbyReduceMyHornRep::Data UseHorn(Session& session, const LobbyReduceMyHornReq::Data&) {
  Spend(session.world, session.role, {{Good::HORN, 1}});
  return {.hornCnt = Owned(session.role, Good::HORN)};
}

LobbySelectDisableChatRep::Data TellMute(Session& session, const LobbySelectDisableChatReq::Data&) {
  ChatMute& mute = session.role.State<ChatMute>();
  // Cleared before the time is looked at, so the red point goes out even if the mute has run out
  // by now.
  mute.isNews = false;
  const int64_t left = mute.until - session.world.clock.Now();
  // Goes out as time left, not as an end time: `until` 90000 at clock 30000 gives 60000. At 0 or
  // less the reply keeps its defaults.
  if (left <= 0) return {};
  return {.disableChatType = mute.type, .disableChatTime = left};
}

LobbyGetRoleBaseInfoByNameRep::Data FindByName(Session& session, const LobbyGetRoleBaseInfoByNameReq::Data& ask) {
  Role* found = session.world.FindRole(ask.roleName.Stored());
  if (!found) throw Refusal(NoRole);
  // The flag tells whether the found role has blacklisted the asker, not the other way round.
  LobbyGetRoleBaseInfoByNameRep::Data reply{.targetRoleId = found->id,
                                            .isInBlackList = HasBlackListed(*found, session.role.id)};
  // Without an alliance the gang fields keep their defaults.
  if (const Alliance* alliance = AllianceOf(session.world, *found)) {
    reply.targetRoleGangBadge = alliance->badge;
    reply.targetRoleGangFlagLevel = FlagOf(session.world, *alliance).flagLevel;
    reply.targetRoleGangName = alliance->name;
    reply.targetRoleGangId = alliance->id;
  }
  return reply;
}

LobbySendBirdSearchRoleRep::Data SearchRoles(Session& session, const LobbySendBirdSearchRoleReq::Data& ask) {
  // Trimmed and in lower case, as the names are compared. An empty part has to be ruled out below,
  // since it would be found in every name.
  const std::string part = base::ToLower(base::Trim(ask.keyName.Stored()));
  LobbySendBirdSearchRoleRep::Data reply;
  for (const auto& [id, role] : session.world.roles) {
    // Three ways into the reply: by name, by a listed id, or as a friend when friends are asked
    // for. Only the first stops at MAX_FOUND, and it counts what the other two have added so far.
    // Each role is visited once, so one that fits in several ways is still added once.
    const bool isNamed = !part.empty() && reply.singleRole.Size() < MAX_FOUND &&
                         base::ToLower(role.name.Stored()).find(part) != std::string::npos;
    if (isNamed || ask.roleIds.Contains(id) || (ask.isFriend && FriendsOf(session.role).Contains(id))) {
      reply.singleRole.Add(id, DescribeFound(session.world, role));
    }
  }
  return reply;
}

/// Groups are their members' clients' own matter, and who invites tells the other's client himself. An invitation that
/// came as a push all the same is spent.
LobbySendBirdHandleInviteRep::Data AnswerGroupInvitation(Session& session,
                                                         const LobbySendBirdHandleInviteReq::Data& ask) {
  TakePush(session.role, ask.id, PushMsgType::SendBirdInviteIntoGroup);
  return {};
}

// For testers.

std::string MuteInChat(Session& session, Arguments& words) {
  // Words are taken in order, the place and then the duration. A wrong place throws before the
  // state is touched.
  const std::string where = words.Word();
  if (where != "public" && where != "all") throw Arguments::Misfit();
  // "all" is stored as type 2 and "public" as 1. The last value lights the red point until the
  // client asks.
  session.role.State<ChatMute>() = {where == "all" ? 2 : 1, session.world.clock.Now() + words.Duration(), true};
  return "muted";
}

std::string BanFromChat(Session& session, Arguments& words) {
  // Replaces whatever bans there were. The end is divided by 1000 because the messaging service
  // compares it with its own clock, which is the world's divided by 1000. The channel "all"
  // matches every receiver there.
  session.role.State<messaging::User>().bans = {{"all", (session.world.clock.Now() + words.Duration()) / 1000}};
  return "the messaging service takes no message of yours";
}

std::string AnnounceInChat(Session& session, Arguments& words) {
  // This only queues the text; it goes out the next time the messaging service works.
  messaging::Announce(session.world, messaging::WORLD_ROOM, words.Rest());
  return "announced";
}

// The states of the messaging service, `User` and `Rooms`, are registered here as well, beside the
// mute.
const Feature chat = {
    Saved<ChatMute>("chatMute"),
    Saved<messaging::User>("chat"),
    Saved<messaging::Rooms>("chatRooms"),
    When(RoleCreated, GiveFirstHorns),
    When(SigningIn,
         [](Session& session, LobbyLoginRep::Data& reply) { reply.addressChatServer = session.world.addresses.chat; }),
    RedPoint(RemindKey::ChatMute, [](Session& session) { return session.role.State<ChatMute>().isNews; }),
    On<LobbyReduceMyHornReq, LobbyReduceMyHornRep>(UseHorn),
    On<LobbySelectDisableChatReq, LobbySelectDisableChatRep>(TellMute),
    On<LobbyGetRoleBaseInfoByNameReq, LobbyGetRoleBaseInfoByNameRep>(FindByName),
    On<LobbySendBirdSearchRoleReq, LobbySendBirdSearchRoleRep>(SearchRoles),
    On<LobbySendBirdHandleInviteReq, LobbySendBirdHandleInviteRep>(AnswerGroupInvitation),
    Command("mute", "public|all 90s|15m", MuteInChat),
    Command("ban", "90s|15m", BanFromChat),
    Command("announce", "TEXT", AnnounceInChat),
};

}  // namespace

// Fills an entry for SearchRoles and for the list of allies. A role without an alliance has to be
// answered first, because the flag is looked up through the alliance; its alliance fields keep
// their defaults.
kx::protocol::common::SendBirdSearchRoleBean DescribeFound(const World& world, const Role& role) {
  const Alliance* alliance = AllianceOf(world, role);
  if (!alliance) return {.roleId = role.id, .roleName = role.name, .roleHead = role.headId};
  return {role.id, role.name, role.headId, alliance->id, alliance->name, FlagOf(world, *alliance)};
}

}  // namespace server
