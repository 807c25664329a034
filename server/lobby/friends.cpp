// Friends, who have both agreed, and black lists, for which nobody is asked.

#include "server/lobby/friends.hpp"

#include "config/store.hpp"
#include "protocol/lobby/social.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/poll.hpp"
#include "server/lobby/pushes.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"
#include "server/words.hpp"

namespace server {

// Friendship stands in the sets of both roles, and both must change together; a black list
// concerns its owner alone. No id is in both sets of one role: Befriend takes it off the black
// list, and PutOnBlackList ends the friendship.
struct Contacts {
  kxio::Set<int64_t> friends;
  kxio::Set<int64_t> blackList;
};

namespace {

using namespace kx::lobby::protocol::social;

constexpr size_t MOST_CONTACTS = 100;  // on each list; VIP levels have room for more friends

LobbyFriendResume DescribeContact(World& world, const Role& role) {
  // The last login goes out in seconds, while the role keeps it in milliseconds. Without an
  // alliance, the fields about it keep their defaults.
  LobbyFriendResume contact{.roleId = role.id,
                            .name = role.name,
                            .head = role.headId,
                            .lastLoginTime = role.lastLoginTime / SECOND,
                            .online = IsPresent(world, role)};
  if (const Alliance* alliance = AllianceOf(world, role)) {
    contact.gangId = alliance->id;
    contact.gangName = alliance->name;
  }
  return contact;
}

/// Those who are online first.
kxio::List<LobbyFriendResume> DescribeContacts(World& world, const kxio::Set<int64_t>& ids) {
  kxio::List<LobbyFriendResume> players;
  for (const int64_t id : ids) players.Add(DescribeContact(world, world.GetRole(id)));
  // Stable, so that within those online and those offline the order of the set remains.
  std::ranges::stable_partition(players, &LobbyFriendResume::online);
  return players;
}

LobbyFriendRes::Data TellContactChange(World& world, int32_t flag, const Role& other) {
  return {.flag = flag, .friendResume = {{other.id, DescribeContact(world, other)}}};
}

// Goes through the members of all ranked alliances, so FindPlayer asks it only when no role has
// the name, to choose the right refusal.
bool IsNameOfComputer(World& world, const std::string& name) {
  return std::ranges::any_of(RankedAlliances(world), [&](const Alliance* alliance) {
    return std::ranges::any_of(alliance->members, [&](const AllianceMember& member) {
      return IsComputer(member.id) && CommanderOf(world, member.id).name == name;
    });
  });
}

Role& FindOtherPlayer(Session& session, const std::string& name) {
  Role& other = FindPlayer(session.world, name);
  if (&other == &session.role) throw Refusal(NotOneself);
  return other;
}

// The lambda keeps a copy of the id rather than a reference to the role, so it may outlive the
// argument.
auto IsFriendRequestOf(const Role& asker) {
  return [id = asker.id](const KeptPush& push) {
    return push.Type() == PushMsgType::FriendRequest && push.params.fromRoleId == id;
  };
}

// In both directions, because each may have asked the other. A request left behind could still be
// agreed to after the two are friends, or after one has black-listed the other.
void DropFriendRequests(Role& one, Role& other) {
  one.State<Pushes>().kept.RemoveIf(IsFriendRequestOf(other));
  other.State<Pushes>().kept.RemoveIf(IsFriendRequestOf(one));
}

// The words are a key for a text into which the sender's name is put. Both ids travel along, and
// IsFriendRequestOf finds a request again by the sender's.
void PushAboutFriendship(World& world, const Role& from, Role& to, PushMsgType type, std::string_view words) {
  SendPush(world, to,
           {.type = type,
            .content = Words(words, from.name),
            .params = {.fromRoleId = from.id, .toRoleId = to.id, .fromRoleName = from.name, .toRoleName = to.name}});
}

void CheckRoomForFriend(const World& world, Role& role) {
  const int32_t bonus = world.tables.GetConfig<kx::path::TVipLevel>().Privileges(role.vip).friendsPlusNum;
  // With a bonus of 20 the limit is 120: a role with 119 friends passes, one with 120 is refused.
  if (FriendsOf(role).Size() >= MOST_CONTACTS + bonus) throw Refusal(TooManyContacts);
}

void Befriend(Role& one, Role& other) {
  // Each role gets the other's id. The black lists need clearing too: somebody may have
  // black-listed a player and then asked him for friendship, as AskForFriendship looks only at the
  // other's list.
  for (const auto& [role, id] : {std::pair{&one, other.id}, std::pair{&other, one.id}}) {
    role->State<Contacts>().blackList.Remove(id);
    role->State<Contacts>().friends.Add(id);
  }
  DropFriendRequests(one, other);
}

void EndFriendship(Role& one, Role& other) {
  one.State<Contacts>().friends.Remove(other.id);
  other.State<Contacts>().friends.Remove(one.id);
}

LobbyFriendListRes::Data ListContacts(Session& session, const LobbyFriendListReq::Data&) {
  const Contacts& contacts = session.role.State<Contacts>();
  return {DescribeContacts(session.world, contacts.friends), DescribeContacts(session.world, contacts.blackList)};
}

// The order of the checks decides which answer is given when several apply. Only the asker's room
// is looked at here; the other's matters when he agrees.
Code AskForFriendship(Session& session, const LobbyAddFriendByPushReq::Data& ask) {
  auto& [world, role] = session;
  Role& other = FindOtherPlayer(session, ask.targetRoleName.Stored());
  if (FriendsOf(role).Contains(other.id)) return AlreadyFriends;
  if (HasBlackListed(other, role.id)) return Unwelcome;
  // One request at a time: as long as the last one is kept unanswered, another isn't sent. After a
  // refusal he can ask again.
  if (std::ranges::any_of(other.State<Pushes>().kept, IsFriendRequestOf(role))) return AlreadyAsked;
  CheckRoomForFriend(world, role);
  PushAboutFriendship(world, role, other, PushMsgType::FriendRequest, "PUSH_FRIEND_REQUEST");
  return FriendAsked;
}

/// The one who asked learns of it by a push, and sees his new friend when he next asks for his lists.
LobbyFriendRes::Data AnswerFriendRequest(Session& session, const LobbyHandleAddFriendReq::Data& ask) {
  auto& [world, role] = session;
  // The asker is read from the kept push; the client names the push and not the person.
  Role& asker = world.GetRole(TakePush(role, ask.id, PushMsgType::FriendRequest).fromRoleId);
  if (!ask.agree) {
    PushAboutFriendship(world, role, asker, PushMsgType::RefuseFriend, "PUSH_FRIEND_REFUSED");
    return {};
  }
  // A request that can't be granted is spent all the same: the client has taken it off its list.
  CheckRoomForFriend(world, role);
  // His list may have filled up since he asked. Both are checked before Befriend, so that a
  // refusal leaves neither with half a friendship.
  CheckRoomForFriend(world, asker);
  Befriend(role, asker);
  PushAboutFriendship(world, role, asker, PushMsgType::AgreeFriend, "PUSH_FRIEND_AGREED");
  return TellContactChange(world, LobbyFriendRes::BEFRIENDED, asker);
}

LobbyFriendRes::Data PutOnBlackList(Session& session, const LobbyAddBlackReq::Data& ask) {
  Role& other = FindOtherPlayer(session, ask.targetName.Stored());
  auto& blackList = session.role.State<Contacts>().blackList;
  // VIP levels give no more room here, unlike among friends.
  if (blackList.Size() >= MOST_CONTACTS) throw Refusal(TooManyContacts);
  blackList.Add(other.id);
  // This also takes the role off the other's list of friends. No push tells him so.
  EndFriendship(session.role, other);
  DropFriendRequests(session.role, other);
  return TellContactChange(session.world, LobbyFriendRes::BLACK_LISTED, other);
}

// Serves both lists with one request, whichever holds the other. His own black list stays as it
// is, even if this role is on it.
LobbyFriendRes::Data RemoveContact(Session& session, const LobbyRemoveFriendReq::Data& ask) {
  Role& other = session.world.GetRole(ask.targetId);
  session.role.State<Contacts>().blackList.Remove(other.id);
  EndFriendship(session.role, other);
  return TellContactChange(session.world, LobbyFriendRes::REMOVED, other);
}

// Goes straight to Befriend: nobody is asked, the limits aren't checked, and black lists on either
// side are overruled.
std::string BefriendTester(Session& session, Arguments& words) {
  Role& other = FindOtherPlayer(session, words.Rest());
  Befriend(session.role, other);
  return other.name.Stored() + " is a friend now";
}

const Feature friendship = {
    Saved<Contacts>("contacts"),
    On<LobbyFriendListReq, LobbyFriendListRes>(ListContacts),
    On<LobbyAddFriendByPushReq>(AskForFriendship),
    On<LobbyHandleAddFriendReq, LobbyFriendRes>(AnswerFriendRequest),
    On<LobbyAddBlackReq, LobbyFriendRes>(PutOnBlackList),
    On<LobbyRemoveFriendReq, LobbyFriendRes>(RemoveContact),
    Command("befriend", "NAME", BefriendTester),
};

}  // namespace

// Returns a role or throws, so callers need no check for null. For the name of a computer member
// the refusal is the same as from a player who has black-listed the asker, not that there is no
// such player.
Role& FindPlayer(World& world, const std::string& name) {
  if (Role* player = world.FindRole(name)) return *player;
  throw Refusal(IsNameOfComputer(world, name) ? Unwelcome : NoSuchPlayer);
}

// A reference to the set itself, not a copy: it changes with Befriend and EndFriendship, so
// neither may be called for this role while looping over it.
const kxio::Set<int64_t>& FriendsOf(Role& role) { return role.State<Contacts>().friends; }
bool HasBlackListed(Role& role, int64_t otherId) { return role.State<Contacts>().blackList.Contains(otherId); }

}  // namespace server
