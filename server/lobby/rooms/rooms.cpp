/*
 * Runs the rooms in which roles gather before a battle. A room lives in the saved `BattleRooms`
 * from `OpenRoom` until its last player leaves or `SendRoomInto` hands its members to a battle.
 * Its leader either queues it, for `MatchRooms` to pick up as time passes, or sends it straight
 * into a battle of his choice. An alliance pays when its room opens and gets the gold back only if
 * the room closes without a battle. Clients hear of changes through two marks, `unaware` for the
 * members and `rolesWithNewBattles` for the list of battles.
 */
#include "server/lobby/rooms/rooms.hpp"

#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "protocol/lobby/push.hpp"
#include "protocol/messaging.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/friends.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/rooms/alliance_battles.hpp"
#include "server/messaging/service.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

// `lastId` only ever grows, so an id isn't given out twice, and a room in `departed` can't be
// mistaken for one that is still open. The first id is 1, which leaves 0 free to mean no room.
struct BattleRooms {
  kxio::Map<int64_t, BattleRoom> byId;
  int64_t lastId = 0;
  kxio::List<BattleRoom> departed;  ///< the latest that went into battle
  kxio::Set<int64_t> unaware;       ///< roles whose clients have yet to hear that their room has changed
};

namespace {

using namespace kx::lobby::protocol::battle;
using kx::lobby::protocol::push::LobbyPushReplyReq;

/// The call into a room that a role follows with its next request to join, which names the battlefield alone.
struct FollowedCall {
  int32_t prototype = 0;
  int64_t roomId = 0;
};

// Gives the first room in the order of `byId` that passes, as a pointer into the map: it must not
// be used once that room has been removed.
template <class Test>
BattleRoom* FindRoom(World& world, const Test& test) {
  for (auto&& [id, room] : world.State<BattleRooms>().byId) {
    if (test(room)) return &room;
  }
  return nullptr;
}

int32_t KindOfRoom(const World& world, const BattleRoom& room) {
  return OfferedBattlefield(world, room.prototype).memberType;
}

// Tells a room that is gone from one that the role isn't in, so that the client learns which it
// was. Handlers that take a room id from a client go through here or through `LedRoom`.
BattleRoom& OwnRoom(Session& session, int64_t roomId) {
  BattleRoom* room = session.world.State<BattleRooms>().byId.Find(roomId);
  if (!room) throw Refusal(RoomCode::Closed);
  if (!room->members.Contains(session.role.id)) throw Refusal(RoomCode::NotInRoom);
  return *room;
}

/// One of the latest rooms that went into battle, if the role was in it; else null.
const BattleRoom* FindDeparted(const Session& session, int64_t roomId) {
  const auto& departed = session.world.State<BattleRooms>().departed;
  const BattleRoom* gone = std::ranges::find(departed, roomId, &BattleRoom::id);
  return gone != departed.end() && gone->members.Contains(session.role.id) ? gone : nullptr;
}

BattleRoom& LedRoom(Session& session, int64_t roomId) {
  BattleRoom& room = OwnRoom(session, roomId);
  if (room.leaderId != session.role.id) throw Refusal(RoomCode::NotLeader);
  return room;
}

// For what a leader does to somebody else: he can neither kick himself nor hand the lead to
// himself.
Role& OtherMember(World& world, const BattleRoom& room, int64_t roleId) {
  if (roleId == room.leaderId || !room.members.Contains(roleId)) throw Refusal(RoomCode::NoSuchMember);
  return world.GetRole(roleId);
}

bool IsInAlliance(const World& world, const Role& role, int64_t allianceId) {
  const Alliance* own = AllianceOf(world, role);
  return own && own->id == allianceId;
}

/// The one that the role is in comes first, then one that it was invited to. Only one of them is meant with a `roomId`.
BattleRoom* RoomOpenTo(World& world, const Role& role, int32_t prototype, int64_t roomId = 0) {
  // Adds the battlefield and, unless `roomId` is 0, the one room to each of the tests below. Every
  // test is a search of its own, which gives them their order of preference.
  const auto find = [&](const auto& test) {
    return FindRoom(world, [&](const BattleRoom& room) {
      return room.prototype == prototype && (!roomId || room.id == roomId) && test(room);
    });
  };
  if (auto* own = find([&](auto& room) { return room.members.Contains(role.id); })) return own;
  // An invitation counts only in rooms that don't belong to an alliance. Into the others,
  // membership is the way.
  if (auto* host = find([&](auto& room) { return !room.allianceId && room.invited.Contains(role.id); })) return host;
  const Alliance* alliance = AllianceOf(world, role);
  if (!alliance) return nullptr;
  // Goes by the leader's alliance and not by the room's `allianceId`. Comrades of the leader can
  // therefore come uninvited into a room for an ordinary battlefield too.
  return find([&](auto& room) { return IsInAlliance(world, world.GetRole(room.leaderId), alliance->id); });
}

void CheckIsFree(World& world, const Role& role, const BattlefieldLegacy& battlefield) {
  CheckHonour(world, role, battlefield);
  CheckNotInRoom(world, role, battlefield.memberType);
  // The queue of single roles matters only for ordinary battlefields; somebody waiting in it may
  // still enter a room of his alliance.
  const bool isQueued = !IsForAlliances(battlefield) && world.queue.contains(role.id);
  if (isQueued || IsFighting(world, role, battlefield.memberType)) throw Refusal(RoomCode::Busy);
}

/// Each member of an alliance may have its room before him, with a button to join it.
void TellAlliance(World& world, const BattleRoom& room) {
  const Alliance* alliance = room.allianceId ? FindAlliance(world, room.allianceId) : nullptr;
  if (!alliance) return;
  for (const Role* player : PlayersOf(world, *alliance)) world.rolesWithNewBattles.insert(player->id);
}

/// The list of a role's battles tells whether its room is queued; the client asks for the room after each.
void TellOfQueue(World& world, const BattleRoom& room) {
  world.rolesWithNewBattles.insert(room.members.begin(), room.members.end());
  TellAlliance(world, room);
}

void TellOfMembers(World& world, const BattleRoom& room) {
  // The mark stays until the role's next poll, where `TellOfChangedRoom` takes it away.
  for (const int64_t id : room.members) world.State<BattleRooms>().unaware.Add(id);
}

// The words always get the sender's name and then the battlefield's, so each key used with this
// needs places for these two in that order.
Push AboutRoom(World& world, const BattleRoom& room, PushMsgType type, const char* key, const Role& from) {
  return {
      .type = type,
      .content = Words(key, from.name, OfferedBattlefield(world, room.prototype).name),
      .params = {
          .fromRoleId = from.id, .fromRoleName = from.name, .battlePrototypeId = room.prototype, .roomId = room.id}};
}

// Coming and going.

LobbyCreateRoomRep::Data OpenRoom(Session& session, const LobbyCreateRoomReq::Data& ask) {
  auto& [world, role] = session;
  const BattlefieldLegacy& battlefield = OfferedBattlefield(world, ask.battlePrototypeId);
  // Only a battlefield for alliances asks for the right to open battles. Null means an ordinary
  // room, which costs nothing and is announced to nobody.
  Alliance* alliance = IsForAlliances(battlefield) ? &AllianceWith(world, role, Right::OpenBattle) : nullptr;
  CheckIsFree(world, role, battlefield);
  if (alliance) {
    // The last of the checks. The gold is taken only after all of them, since a refusal wouldn't
    // bring it back.
    CheckMayOpen(world, *alliance, battlefield);
    alliance->gold -= OpeningCost(world, battlefield.id);
  }
  BattleRooms& rooms = world.State<BattleRooms>();
  const BattleRoom room{.id = ++rooms.lastId,
                        .prototype = battlefield.id,
                        .allianceId = alliance ? alliance->id : 0,
                        .leaderId = role.id,
                        .members = {role.id},
                        .openTime = world.clock.Now()};
  rooms.byId.Add(room.id, room);
  for (Role* player : alliance ? PlayersOf(world, *alliance) : std::vector<Role*>()) {
    if (player == &role) continue;
    SendPush(world, *player, AboutRoom(world, room, PushMsgType::GangBattleOpened, "PUSH_ROOM_OPENED", role));
  }
  return {.roomType = battlefield.memberType, .roomId = room.id};
}

bool IsCallToRoom(const KeptPush& push) {
  return push.Type() == PushMsgType::GangBattleOpened || push.Type() == PushMsgType::BeInvitedToRoom;
}

/// Who has come needs no call any more. One that stayed would keep others from inviting him when he has gone again.
void DropCallsInto(Role& role, int64_t roomId) {
  role.State<Pushes>().kept.RemoveIf(
      [&](const KeptPush& push) { return IsCallToRoom(push) && push.params.roomId == roomId; });
}

/// A call that was accepted stands until he is in: the room may be full, or he busy.
void AnswerCallToRoom(Session& session, const LobbyPushReplyReq::Data& ask) {
  auto& [world, role] = session;
  auto& kept = role.State<Pushes>().kept;
  // Answers to other kinds of pushes arrive here as well and are passed over without a refusal.
  const KeptPush* call = std::ranges::find(kept, ask.id, &KeptPush::id);
  if (call == kept.end() || !IsCallToRoom(*call)) return;
  const auto& room = call->params;
  // Agreeing only notes the room; `JoinRoom` does the rest. This has to come before the removal
  // below, because `room` refers into the push itself.
  if (ask.agree) role.State<FollowedCall>() = {room.battlePrototypeId, room.roomId};
  // A declined call goes, and so does one into a room that has closed. Otherwise it stays until
  // `DropCallsInto` removes it on joining.
  if (!ask.agree || !world.State<BattleRooms>().byId.Contains(room.roomId)) kept.RemoveAt(call - kept.begin());
}

LobbyJoinRoomRep::Data JoinRoom(Session& session, const LobbyJoinRoomReq::Data& ask) {
  auto& [world, role] = session;
  const BattlefieldLegacy& battlefield = OfferedBattlefield(world, ask.battlePrototypeId);
  // A call is followed once: it is cleared whatever comes of this request. After a call into room
  // 12 on battlefield 7, a request for battlefield 9 looks for any open room there, and the call
  // is forgotten.
  const auto [calledTo, roomId] = std::exchange(role.State<FollowedCall>(), {});
  BattleRoom* room = RoomOpenTo(world, role, battlefield.id, calledTo == battlefield.id ? roomId : 0);
  if (!room) throw Refusal(RoomCode::Closed);
  // Somebody who is already in gets the same reply without any checks, so asking again changes
  // nothing.
  if (!room->members.Contains(role.id)) {
    CheckIsFree(world, role, battlefield);
    if (room->queueTime) throw Refusal(RoomCode::Queued);
    if (std::ssize(room->members) >= RoomSizeOf(world, room->prototype).most) throw Refusal(RoomCode::Full);
    // Marked before he is added, so that only those already there are told. The newcomer has the
    // reply.
    TellOfMembers(world, *room);
    TellAlliance(world, *room);
    room->members.Add(role.id);
    // An invitation is used up by coming in. To return after leaving, he needs another one, unless
    // he is in the leader's alliance.
    room->invited.Remove(role.id);
    DropCallsInto(role, room->id);
  }
  return {.roomId = room->id, .battlePrototypeId = room->prototype, .roomType = battlefield.memberType};
}

void PassLead(World& world, BattleRoom& room, Role& heir) {
  // Sets the new leader and yields the old one's id in one step; the push names the former leader
  // as its sender. Only the heir hears of it from here.
  const Role& former = world.GetRole(std::exchange(room.leaderId, heir.id));
  SendPush(world, heir, AboutRoom(world, room, PushMsgType::PromoteToRoomLeader, "PUSH_ROOM_LEAD", former));
}

/// Computer commanders don't stay among themselves.
const int64_t* FirstPlayerIn(World& world, const BattleRoom& room) {
  // The pointer goes into the room's own members and holds only until they change.
  const auto* found =
      std::ranges::find_if_not(room.members, [&](int64_t id) { return IsRivalRole(world.GetRole(id)); });
  return found == room.members.end() ? nullptr : found;
}

/// A queued room gathers again. The last one to go closes it, and an alliance gets back what it paid.
void TakeOutOfRoom(World& world, BattleRoom& room, int64_t roleId) {
  // Must come before the removal: it marks those in the room, and the one who leaves has to hear
  // of it as well.
  TellOfQueue(world, room);
  room.queueTime = 0;
  room.members.Remove(roleId);
  const int64_t* heir = FirstPlayerIn(world, room);
  // A room with nobody but computers left counts as empty. The refund is skipped when the alliance
  // no longer exists.
  if (!heir) {
    if (Alliance* alliance = room.allianceId ? FindAlliance(world, room.allianceId) : nullptr) {
      alliance->gold += OpeningCost(world, room.prototype);
    }
    // The id is copied because the key would otherwise lie inside the entry being removed. The
    // caller's `room` is invalid from here on, so nothing may touch it after this function.
    world.State<BattleRooms>().byId.Remove(int64_t{room.id});
  } else if (room.leaderId == roleId) {
    PassLead(world, room, world.GetRole(*heir));
  }
}

Code LeaveRoom(Session& session, const LobbyLeaveRoomReq::Data& ask) {
  TakeOutOfRoom(session.world, OwnRoom(session, ask.roomId), session.role.id);
  return Success;
}

void LeaveRoomWithAlliance(World& world, Alliance& alliance, Role& role) {
  // Only rooms of the alliance itself are left this way. A role that leaves its alliance stays in
  // the ordinary rooms it had joined.
  BattleRoom* room = FindRoom(
      world, [&](const BattleRoom& each) { return each.allianceId == alliance.id && each.members.Contains(role.id); });
  if (room) TakeOutOfRoom(world, *room, role.id);
}

Code KickOutOfRoom(Session& session, const LobbyKickRoomReq::Data& ask) {
  auto& [world, role] = session;
  BattleRoom& room = LedRoom(session, ask.roomId);
  Role& target = OtherMember(world, room, ask.targetRoleId);
  SendPush(world, target, AboutRoom(world, room, PushMsgType::RoomKickOff, "PUSH_ROOM_KICKED", role));
  // Like any departure, this also takes a queued room out of the queue.
  TakeOutOfRoom(world, room, target.id);
  return Success;
}

Code ChangeRoomLeader(Session& session, const LobbyRoomChangeLeaderReq::Data& ask) {
  BattleRoom& room = LedRoom(session, ask.roomId);
  PassLead(session.world, room, OtherMember(session.world, room, ask.targetRoleId));
  // `PassLead` sends a push to the heir alone, so the others have to be marked here.
  TellOfMembers(session.world, room);
  return Success;
}

// Looks at the guest's pushes and not at `invited`, which keeps his id even after he has declined.
// That way he can be asked again once the earlier call is gone, but not twice at the same time.
bool IsAskedIntoRoom(Role& role, int64_t roomId) {
  return std::ranges::any_of(role.State<Pushes>().kept, [&](const KeptPush& push) {
    return push.Type() == PushMsgType::BeInvitedToRoom && push.params.roomId == roomId;
  });
}

Code InviteIntoRoom(Session& session, const LobbyRoomInviteReq::Data& ask) {
  auto& [world, role] = session;
  // Any member may invite, not just the leader.
  BattleRoom& room = OwnRoom(session, ask.roomId);
  if (IsComputer(ask.targetRoleId)) throw Refusal(RoomCode::OtherIsComputer);
  Role& guest = world.GetRole(ask.targetRoleId);
  if (room.members.Contains(guest.id)) throw Refusal(RoomCode::OtherIsIn);
  // A room of an alliance is for its members; into an ordinary one, a role can bring only its own
  // friends.
  const bool isKnown =
      room.allianceId ? IsInAlliance(world, guest, room.allianceId) : FriendsOf(role).Contains(guest.id);
  if (!isKnown) throw Refusal(RoomCode::OtherIsStranger);
  if (IsAskedIntoRoom(guest, room.id)) throw Refusal(RoomCode::AlreadyInvited);
  room.invited.Add(guest.id);
  SendPush(world, guest, AboutRoom(world, room, PushMsgType::BeInvitedToRoom, "PUSH_ROOM_INVITED", role));
  return Success;
}

// Into battle.

void CheckIsReady(const World& world, const BattleRoom& room) {
  if (std::ssize(room.members) < RoomSizeOf(world, room.prototype).least) throw Refusal(RoomCode::TooFew);
}

// A room goes in whole or not at all. With a limit of 10 players and 8 commanders there, a room of
// 2 fits and one of 3 doesn't. There must also be a start for each member, and the battle must
// have room for each by id.
bool TakesRoom(Battle& battle, const BattleRoom& room) {
  return battle.prototype == room.prototype && !IsDuel(battle) &&
         std::ssize(battle.commanders) + std::ssize(room.members) <= battle.rules.playerLimit &&
         StartsToSpare(battle) >= std::ssize(room.members) &&
         std::ranges::all_of(room.members, [&](int64_t id) { return battle.HasRoomFor(id); });
}

/// The room is gone afterwards.
void SendRoomInto(Battle& battle, const BattleRoom& room) {
  World& world = battle.world;
  BattleRooms& rooms = world.State<BattleRooms>();
  // The gold was already taken when the room opened, so here it is only entered in the log.
  if (Alliance* alliance = room.allianceId ? FindAlliance(world, room.allianceId) : nullptr) {
    const kxio::Text& leader = world.GetRole(room.leaderId).name;
    AddSide(battle, alliance->id, leader);
    WriteOpeningCost(battle, *alliance, leader);
  }
  for (const int64_t id : room.members) {
    battle.Admit(world.GetRole(id));
    // News of a change in the room is pointless now that the role is in battle.
    rooms.unaware.Remove(id);
  }
  // Has to happen while the room still exists, for its members are read from it.
  TellOfQueue(world, room);
  constexpr size_t MOST_DEPARTED = 20;
  // One room is added at a time, so the size can't jump past the limit: the 21st pushes out the
  // oldest.
  if (rooms.departed.Size() == MOST_DEPARTED) rooms.departed.RemoveAt(0);
  // Stored before the removal, because `room` may refer to the very entry that goes in the next
  // line.
  rooms.departed.Add(room);
  rooms.byId.Remove(int64_t{room.id});
}

Code QueueRoom(Session& session, const LobbyRoomIntoQueue::Data& ask) {
  BattleRoom& room = LedRoom(session, ask.roomId);
  if (room.queueTime) throw Refusal(RoomCode::Queued);
  CheckIsReady(session.world, room);
  // The time also marks the room as queued; 0 would mean that it still gathers.
  room.queueTime = session.world.clock.Now();
  TellOfQueue(session.world, room);
  return Success;
}

Code UnqueueRoom(Session& session, const LobbyRoomCancelQueueReq::Data& ask) {
  // The room may have been matched just before this request came in. The leader then hears that it
  // is no longer queued instead of that it is closed.
  if (FindDeparted(session, ask.roomId)) return NotQueued;
  BattleRoom& room = LedRoom(session, ask.roomId);
  room.queueTime = 0;
  TellOfQueue(session.world, room);
  return Success;
}

Code SendRoomIntoChosen(Session& session, const LobbyRoomIntoBattleInstance::Data& ask) {
  // Whether the room is queued makes no difference here: the leader may cut the wait short by
  // choosing a battle himself.
  const BattleRoom& room = LedRoom(session, ask.roomId);
  CheckIsReady(session.world, room);
  Battle* battle = session.world.FindBattle(ask.instanceId);
  if (!battle || !TakesRoom(*battle, room)) return NotJoinable;
  SendRoomInto(*battle, room);
  return Success;
}

void MatchRooms(World& world) {
  const auto isDue = [&](const BattleRoom& room) {
    // The test for 0 comes first, since a room that isn't queued would otherwise look long
    // overdue.
    return room.queueTime && world.clock.Now() >= room.queueTime + World::QUEUE_TIME;
  };
  // Searches from the start after each room, because `SendRoomInto` removes it from the map that
  // is being searched. That removal is also what brings the loop to its end.
  while (const BattleRoom* room = FindRoom(world, isDue)) {
    const auto running =
        std::ranges::find_if(world.battles, [&](auto& each) { return TakesRoom(*each.second, *room); });
    // A new battle begins only if no present one takes the room. Rooms that fall due together can
    // meet this way: the second may be sent into the battle begun for the first.
    SendRoomInto(running == world.battles.end() ? world.BeginBattle(room->prototype) : *running->second, *room);
  }
}

// What clients are told.

LobbyRoomInfoRep::Data DescribeRoom(Session& session, const LobbyRoomInfoReq::Data& ask) {
  World& world = session.world;
  // A client that hasn't heard of its battle yet keeps the room open, and is led into the battle from there.
  const BattleRoom* gone = FindDeparted(session, ask.roomId);
  const BattleRoom& room = gone ? *gone : OwnRoom(session, ask.roomId);
  LobbyRoomInfoRep::Data reply{.maxMemberCnt = RoomSizeOf(world, room.prototype).most,
                               .leaderId = room.leaderId,
                               .battlePrototypeId = room.prototype};
  for (const int64_t id : room.members) {
    const Role& member = world.GetRole(id);
    const Alliance* alliance = AllianceOf(world, member);
    reply.members.Add({id, member.name, member.level, alliance ? alliance->name : kxio::Text(), member.headId});
  }
  return reply;
}

void OfferRoom(Session& session, const BattlefieldLegacy& battlefield, LobbyBattles& offer) {
  // The same search that `JoinRoom` makes when no call is being followed, so the room shown is the
  // one that a plain request to join leads to.
  const BattleRoom* room = RoomOpenTo(session.world, session.role, battlefield.id);
  if (!room) return;
  offer.roomId = room->id;
  offer.roomCurMemberCnt = static_cast<int32_t>(room->members.Size());
  offer.roomMaxMemberCnt = RoomSizeOf(session.world, battlefield.id).most;
}

void ListOwnRooms(Session& session, RoleDoingBattlecopyListRep::Data& reply) {
  for (const auto& [id, room] : session.world.State<BattleRooms>().byId) {
    if (!room.members.Contains(session.role.id)) continue;
    LobbyBattlecopyBean& copy =
        reply.battlecopyList.Add({.battleId = room.prototype, .state = LobbyBattlecopyBean::InRoom, .roomId = id});
    if (!room.queueTime) continue;
    copy.state = LobbyBattlecopyBean::InQueue;
    // Counts the second that has just begun, so a room that was queued this moment shows 1 and not
    // 0.
    copy.inQueueTime = (session.world.clock.Now() - room.queueTime) / SECOND + 1;
    // The fixed time after which `MatchRooms` acts, not an average of measured waits.
    copy.averageQueueTime = World::QUEUE_TIME / SECOND;
  }
}

void TellOfChangedRoom(Session& session, LobbySynPoolRep::Data& news) {
  // Taking the mark away tells at the same time whether it was there, so each role hears of a
  // change once, however many came together.
  if (session.world.State<BattleRooms>().unaware.Remove(session.role.id)) ++news.isRefreshRoom;
}

void OpenRoomTalk(World& world, Role& role, int64_t channel, bool& isOpen) {
  // A room's channel number is `LOBBY_ROOMS` plus the room's id; room 12 talks on `LOBBY_ROOMS` +
  // 12.
  const BattleRoom* room = world.State<BattleRooms>().byId.Find(channel - kx::protocol::messaging::LOBBY_ROOMS);
  // Only ever opens the channel. When the role isn't in such a room, the answer that others have
  // given stays as it was.
  if (room && room->members.Contains(role.id)) isOpen = true;
}

const Feature battleRooms = {
    Saved<BattleRooms>("rooms"),
    On<LobbyCreateRoomReq, LobbyCreateRoomRep>(OpenRoom),
    On<LobbyPushReplyReq>(AnswerCallToRoom),
    On<LobbyJoinRoomReq, LobbyJoinRoomRep>(JoinRoom),
    On<LobbyRoomInfoReq, LobbyRoomInfoRep>(DescribeRoom),
    On<LobbyLeaveRoomReq>(LeaveRoom),
    On<LobbyKickRoomReq>(KickOutOfRoom),
    On<LobbyRoomChangeLeaderReq>(ChangeRoomLeader),
    On<LobbyRoomInviteReq>(InviteIntoRoom),
    On<LobbyRoomIntoQueue>(QueueRoom),
    On<LobbyRoomCancelQueueReq>(UnqueueRoom),
    On<LobbyRoomIntoBattleInstance>(SendRoomIntoChosen),
    When(TimePasses, MatchRooms),
    When(MemberLeft, LeaveRoomWithAlliance),
    When(BattleOffered, OfferRoom),
    When(OwnCopiesListed, ListOwnRooms),
    When(Polled, TellOfChangedRoom),
    When(messaging::Knocking, OpenRoomTalk),
};

}  // namespace

// Goes by the alliance that paid for the room, unlike `RoomOpenTo`. The pointers lead into the
// state and shouldn't be kept past the opening or closing of a room.
std::vector<BattleRoom*> RoomsOfAlliance(World& world, int64_t allianceId) {
  std::vector<BattleRoom*> rooms;
  for (auto&& [id, room] : world.State<BattleRooms>().byId) {
    if (room.allianceId == allianceId) rooms.push_back(&room);
  }
  return rooms;
}

// The limit is one room for each kind of battlefield, so a role can be in two rooms at once if
// their kinds differ.
void CheckNotInRoom(World& world, const Role& role, int32_t memberType) {
  const auto holdsRole = [&](const BattleRoom& room) {
    return room.members.Contains(role.id) && KindOfRoom(world, room) == memberType;
  };
  if (FindRoom(world, holdsRole)) throw Refusal(RoomCode::Busy);
}

RoomSize RoomSizeOf(const World& world, int32_t prototype) {
  // The text holds the least and the most: "3,5" gives 3 and 5, while a single "4" is both.
  // Without any numbers, the defaults of `RoomSize` apply.
  const auto numbers = base::ParseNumbers(OfferedBattlefield(world, prototype).player.Stored(), ",");
  return numbers.empty() ? RoomSize() : RoomSize{numbers.front(), numbers.back()};
}

}  // namespace server
