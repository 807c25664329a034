/*
 * Takes client connections, signs roles in and carries their messages to rooms and to each other.
 * Greet gives a connection a seat, and Hear decodes its frames: a stranger can only sign in
 * through Admit, while the frames of a signed-in user go to the fitting Answer. A post passes
 * Check and then reaches TellRoom, or KeepConversation and TellUser. Announcements are queued in
 * the world's state until Work sends them. Histories, conversations and waiting messages live in
 * world and role state, but seats and joined rooms end with the connection. Seats and state are
 * touched under the desk's lock.
 */
#include "server/messaging/service.hpp"

#include <fmt/format.h>

#include <algorithm>

#include "base/log.hpp"
#include "server/battle/battle.hpp"
#include "server/desk.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/friends.hpp"

namespace server::messaging {
namespace {

constexpr size_t MAX_CONTENT = 8192;       ///< bytes of a message, and of a profile
// 65536 bytes, which leaves room for a message of MAX_CONTENT and the fields around it.
constexpr int32_t FRAME_LIMIT = 64 << 10;  ///< bytes of a request
constexpr int64_t MOST_STRANGERS = 50;     ///< connections that have not signed in; then the oldest has to go
constexpr size_t MAX_ROOMS = 100;          ///< that one user is in
constexpr size_t MAX_HISTORIES = 1000, MAX_CONTACTS = 100, MAX_KEPT = 100, MAX_WAITING = 300;

// Filled by Announce, which has no access to the seats, and emptied by Service::Work.
struct Announcements {
  std::vector<Message> due;
};

// Makes room before adding, so the list never grows past `most`: with 100 kept, the next one
// pushes out the first. `most` has to be at least 1.
void Keep(List<Message>& messages, const Message& message, size_t most) {
  if (messages.Size() >= most) messages.RemoveAt(0);
  messages.Add(message);
}

/// Histories stand in the order of their last use, so that the stalest one goes when there are too many.
List<Message>& Freshen(kxio::Map<int64_t, List<Message>>& histories, int64_t id, size_t most) {
  // Held by value, because the entry is removed next and added again at the end.
  const List<Message> messages = histories.GetOrAdd(id);
  histories.Remove(id);
  // The entry itself is out already, so a known id among 1000 leaves 999 and drops nobody; only a
  // new one costs the stalest its place. The key is copied, since a reference would point into the
  // entry being removed.
  if (histories.Size() >= most) histories.Remove(int64_t(histories.begin()->first));
  return histories.Add(id, messages);
}

List<Message> Latest(const List<Message>* messages, int32_t count) {
  if (!messages) return {};
  // The clamp keeps the start inside the list: asking for 500 of 100 gives all 100, and a negative
  // count gives none.
  return {messages->end() - std::clamp<int64_t>(count, 0, std::ssize(*messages)), messages->end()};
}

}  // namespace

void Announce(World& world, int64_t room, const std::string& text) {
  world.State<Announcements>().due.push_back({.chatType = ChatType::Room,
                                              .recvId = room,
                                              .createTime = world.clock.Now() / 1000,
                                              .content = Octets(kxio::AsBytes(text))});
}

// Members are set up in the order of their declaration, so the secret and the seats exist before
// the listener can bring a connection to Greet.
Service::Service(Desk& desk)
    : _desk(desk),
      _world(desk.world),
      _secret(MakeToken()),
      _listener([this](std::shared_ptr<kxio::Connection> connection) { return Greet(std::move(connection)); }, 0,
                FRAME_LIMIT) {}

// The part behind the @ is what Admit expects back as the secret.
std::string Service::AppId() const { return fmt::format("127.0.0.1:{}@{}", _listener.Port(), _secret); }

void Service::Work() {
  // The queue is emptied as it is taken, so each announcement goes out once.
  for (const Message& message : std::exchange(_world.State<Announcements>().due, {})) TellRoom(message);
}

User& Service::UserOf(int64_t id) const { return _world.GetRole(id).State<User>(); }

int64_t Service::Now() const { return _world.clock.Now() / 1000; }

// Connections.

kxio::Connection::Events Service::Greet(std::shared_ptr<kxio::Connection> connection) {
  std::lock_guard hold(_desk.lock);
  // Numbers aren't reused, so a late frame from a closed connection finds no seat in Hear instead
  // of somebody else's.
  const int32_t number = ++_lastSeat;
  _seats.emplace(number, Seat{std::move(connection)});
  const auto isStranger = [](const auto& seat) { return seat.second.userId == 0; };
  // The newcomer is counted too, so the 51st stranger sets this off. The map is sorted by number,
  // which makes the first stranger found the oldest.
  if (std::ranges::count_if(_seats, isStranger) > MOST_STRANGERS) {
    _seats.erase(std::ranges::find_if(_seats, isStranger));
  }
  return {.onFrame = [this, number](kxio::Frame frame) { Hear(number, frame); },
          .onTrouble =
              [this, number](kxio::Connection::Trouble, const kxio::NetError&) {
                std::lock_guard hold(_desk.lock);
                _seats.erase(number);
              }};
}

template <class... Asks>
bool Service::AnswerAnyOf(Seat& seat, const kxio::Frame& frame) {
  // Stops at the first type whose ID fits, decodes the frame as that type and yields true. If none
  // fits the result is false, and Hear closes the connection.
  return ((frame.id == Asks::ID && (Answer(seat, kxio::Decode<Asks>(frame.body)), true)) || ...);
}

void Service::Hear(int32_t number, const kxio::Frame& frame) {
  std::lock_guard hold(_desk.lock);
  const auto found = _seats.find(number);
  if (found == _seats.end()) return;  // it was closed a moment ago
  Seat& seat = found->second;
  // Turns true only when the frame has been decoded and accepted. An exception on the way leaves
  // it false, and the connection ends.
  bool mayStay = false;
  base::Guard("messaging service", [&] {
    mayStay = seat.userId == 0
                  ? frame.id == SignIn::ID && Admit(seat, kxio::Decode<SignIn>(frame.body))
                  : AnswerAnyOf<Join, Leave, Post, AskConversation, AskRoomHistory, AskContacts, KeepHistory,
                                DeleteHistory, DeleteConversation, AskProfile, Profile, AskForbidden>(seat, frame);
  });
  if (!mayStay) _seats.erase(number);  // what was sent before still gets out
}

bool Service::Admit(Seat& seat, const SignIn& ask) {
  const std::string& token = ask.token.Stored();
  // The secret, the session and the id have to agree. The order matters: the token's role is
  // looked up only once the token is known to be signed in.
  const bool isKnown =
      ask.secret.Stored() == _secret && _world.IsSignedIn(token) && _world.SignedIn(token).id == ask.userId;
  const bool isAdmitted = isKnown && _desk.TroubleWith("ChatSignIn").code == 0;
  seat.Send(SignedIn{isAdmitted ? Result::Success : Result::Refused, ask.userId});
  if (!isAdmitted) return false;
  // One seat for each user: a new sign-in closes the earlier one. This has to come before the next
  // line, or the seat would match and erase itself.
  std::erase_if(_seats, [&](const auto& other) { return other.second.userId == ask.userId; });
  seat.userId = ask.userId;
  // What waited follows the SignedIn reply, in the order it came, and the list is left empty.
  for (const Message& message : std::exchange(UserOf(ask.userId).waiting, {})) seat.Send(Delivery{message});
  return true;
}

// Rooms.

/// Groups are the clients' own matter: whoever knows the number of one may come in.
bool Service::MayJoin(const Seat& seat, int64_t room) const {
  // A room he is already in passes at the limit, because IsIn asks again about joined rooms.
  if (seat.rooms.size() >= MAX_ROOMS && !seat.rooms.contains(room)) return false;
  if (IsAmong(BATTLE_ROOMS, room)) {
    // The room's number carries the battle's: BATTLE_ROOMS + 7 is battle 7. Only its commanders
    // come in.
    Battle* battle = _world.FindBattle(static_cast<int32_t>(room - BATTLE_ROOMS));
    return battle && battle->FindCommander(seat.userId);
  }
  bool isOpen = room == WORLD_ROOM || IsAmong(GROUP_ROOMS, room);
  // Handed over by reference; the room stays closed unless a listener sets the flag.
  if (!isOpen) Knocking(_world, _world.GetRole(seat.userId), room, isOpen);
  return isOpen;
}

/// Who has lost his alliance, or his place in a battle room, is out of its talk, whether his client has left it or not.
bool Service::IsIn(const Seat& seat, int64_t room) const {
  // Only these rooms are checked anew at each use. For the others, having joined is enough until
  // he leaves or disconnects.
  const bool canBeLost = kx::protocol::common::MapObjId::isPlayerGang(room) || IsAmong(LOBBY_ROOMS, room);
  return seat.rooms.contains(room) && (!canBeLost || MayJoin(seat, room));
}

void Service::Answer(Seat& seat, const Join& ask) {
  if (!MayJoin(seat, ask.room)) return seat.Send(Joined{Result::Refused, ask.room});
  seat.rooms.insert(ask.room);
  seat.Send(Joined{Result::Success, ask.room});
}

void Service::Answer(Seat& seat, const Leave& ask) {
  if (seat.rooms.erase(ask.room)) seat.Send(Left{ask.room});
}

void Service::Answer(Seat& seat, const KeepHistory& ask) {
  // Starts a history if there is none, or else moves it to the fresh end. TellRoom records nothing
  // for rooms without an entry.
  if (seat.rooms.contains(ask.room)) Freshen(_world.State<Rooms>().histories, ask.room, MAX_HISTORIES);
}

void Service::Answer(Seat& seat, const AskRoomHistory& ask) {
  if (!IsIn(seat, ask.room)) return seat.Send(RoomHistory{.code = Result::NotInRoom, .room = ask.room});
  // A room that keeps no history gives an empty list and still counts as a success.
  seat.Send(RoomHistory{Result::Success, ask.room, Latest(_world.State<Rooms>().histories.Find(ask.room), ask.count)});
}

// Messages.

int32_t Service::Check(const Seat& seat, const Post& ask) const {
  if (const int32_t trouble = _desk.TroubleWith("ChatPost").code) return trouble;
  if (ask.content.Used().size() > MAX_CONTENT) return Result::TooLarge;
  // A ban names "all" or the receiver's id as text. One whose end has come no longer counts,
  // though it stays stored until AskForbidden clears it.
  for (const Ban& ban : UserOf(seat.userId).bans) {
    const bool isMeant = ban.channel == "all" || ban.channel == std::to_string(ask.recvId);
    if (isMeant && ban.endTime > Now()) return Result::Forbidden;
  }
  if (ask.chatType == ChatType::Room) return IsIn(seat, ask.recvId) ? Result::Success : Result::NotInRoom;
  // The receiver must be known before GetRole is asked for him below. Writing to oneself is
  // answered like writing to nobody.
  const bool isUser = ask.chatType == ChatType::Private && _world.roles.contains(ask.recvId);
  if (!isUser || ask.recvId == seat.userId) return Result::NoSuchUser;
  return HasBlackListed(_world.GetRole(ask.recvId), seat.userId) ? Result::Unwelcome : Result::Success;
}

void Service::Answer(Seat& seat, const Post& ask) {
  const int32_t code = Check(seat, ask);
  // The writer hears the outcome before anybody gets the message.
  seat.Send(PostStatus{ask.requestId, code});
  if (code != Result::Success && code != Result::Unwelcome) return;
  const Message message{.chatType = ask.chatType,
                        .senderId = seat.userId,
                        .senderName = _world.GetRole(seat.userId).name,
                        .recvId = ask.recvId,
                        .createTime = Now(),
                        .content = ask.content};
  if (ask.chatType == ChatType::Room) {
    TellRoom(message);
  } else {
    // Who has blocked the writer still hears how their groups change, but never finds his words.
    if (code == Result::Success) KeepConversation(message);
    TellUser(message);
  }
  // Reached by unwelcome messages too, so they count towards the deed; other refusals have
  // returned above.
  Count(_world, _world.GetRole(seat.userId), Deed::LobbyChat);
}

void Service::TellRoom(const Message& message) {
  // Freshen would add a missing history, so without this test each room that is written to would
  // begin to keep one.
  if (auto& histories = _world.State<Rooms>().histories; histories.Contains(message.recvId)) {
    Keep(Freshen(histories, message.recvId, MAX_HISTORIES), message, MAX_KEPT);
  }
  for (const auto& [number, seat] : _seats) {
    // The sender is skipped, as his PostStatus has told him. IsIn keeps out those who have lost
    // their place since joining.
    if (seat.userId != message.senderId && IsIn(seat, message.recvId)) seat.Send(Delivery{message});
  }
}

void Service::KeepConversation(const Message& message) {
  // Each side has its own copy, filed under the other's id, so one can delete the conversation
  // without touching the other's.
  Keep(Freshen(UserOf(message.senderId).conversations, message.recvId, MAX_CONTACTS), message, MAX_KEPT);
  Keep(Freshen(UserOf(message.recvId).conversations, message.senderId, MAX_CONTACTS), message, MAX_KEPT);
}

void Service::TellUser(const Message& message) {
  const auto present =
      std::ranges::find_if(_seats, [&](const auto& seat) { return seat.second.userId == message.recvId; });
  // Admit leaves a user one seat at most, so the first match is the only one. Without a seat the
  // message waits for his next sign-in.
  if (present == _seats.end()) return Keep(UserOf(message.recvId).waiting, message, MAX_WAITING);
  present->second.Send(Delivery{message});
}

// What a user keeps.

void Service::Answer(Seat& seat, const AskContacts&) {
  Contacts contacts;
  for (const auto& [other, messages] : UserOf(seat.userId).conversations) contacts.users.Add(other);
  seat.Send(contacts);
}

void Service::Answer(Seat& seat, const AskConversation& ask) {
  seat.Send(Conversation{ask.target, Latest(UserOf(seat.userId).conversations.Find(ask.target), ask.count)});
}

void Service::Answer(Seat& seat, const DeleteHistory& ask) {
  auto& conversations = UserOf(seat.userId).conversations;
  for (auto& [other, messages] : conversations) {
    // `before` is in the unit of Service::Now; a message from exactly that moment stays.
    messages.RemoveIf([&](const Message& message) { return message.createTime < ask.before; });
  }
  // Emptied conversations go too, or AskContacts would go on listing them. This waits until the
  // loop is over, as it changes the map being walked.
  conversations.RemoveIf([](const auto& conversation) { return conversation.second.IsEmpty(); });
}

void Service::Answer(Seat& seat, const DeleteConversation& ask) {
  UserOf(seat.userId).conversations.Remove(ask.target);
}

void Service::Answer(Seat& seat, const AskProfile&) { seat.Send(UserOf(seat.userId).profile); }

void Service::Answer(Seat& seat, const Profile& profile) {
  // The limit is for both texts together: 5000 and 4000 bytes are too much. The old profile then
  // stays, and no answer is sent.
  if (profile.nickname.Stored().size() + profile.extra.Stored().size() > MAX_CONTENT) return;
  UserOf(seat.userId).profile = profile;
}

void Service::Answer(Seat& seat, const AskForbidden&) {
  List<Ban>& bans = UserOf(seat.userId).bans;
  // Drops the bans that Check ignores already, so the client sees only those in force.
  bans.RemoveIf([&](const Ban& ban) { return ban.endTime <= Now(); });
  seat.Send(Forbidden{bans});
}

}  // namespace server::messaging
