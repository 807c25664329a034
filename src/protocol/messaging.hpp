#pragma once

#include "net/record.hpp"

/// What clients and the messaging service say to each other, in frames on a socket of their own. The service is none of
/// the game's servers: it knows users and rooms by their numbers and carries bytes between them without reading them.
/// The hub and its registry never see these messages.
namespace kx::protocol::messaging {

using kxio::List;
using kxio::Octets;
using kxio::Text;

constexpr int32_t Number(int32_t number) { return kxio::Id(30, number); }

/// The rooms that the game gives a meaning: add a number to all but the first.
constexpr int64_t WORLD_ROOM = int64_t(1) << 62, BATTLE_ROOMS = int64_t(1) << 59, LOBBY_ROOMS = int64_t(1) << 58,
                  GROUP_ROOMS = int64_t(1) << 57;
constexpr bool IsAmong(int64_t rooms, int64_t room) { return room >> 32 == rooms >> 32; }

struct Result {
  static constexpr int32_t Success = 0, Unreachable = 1, Refused = 2, NotInRoom = 3, NoSuchUser = 4, TooLarge = 5,
                           Forbidden = 6, AlreadySignedIn = 7;
  /// It was delivered, but to a user who has blocked the sender: his client shows him nothing of it.
  static constexpr int32_t Unwelcome = 8;
};

struct ChatType {
  static constexpr int32_t Private = 1, Room = 2;
};

/// All but the content is the service's own word.
struct Message {
  int32_t chatType = 0;
  int64_t senderId = 0;  ///< 0: the service itself, and the content is a plain text in UTF-8
  Text senderName;
  bool isFromMaster = false;
  int64_t recvId = 0;      ///< a user or a room
  int64_t createTime = 0;  ///< seconds since 1970
  Octets content;
};

// Requests. Any before a successful `SignIn` ends the connection.

struct SignIn {
  static constexpr int32_t ID = Number(1);
  Text secret;  ///< the application's
  int32_t zone = 0;
  int64_t userId = 0;
  Text word;   ///< the same in every copy of a build, so it proves nothing about the user
  Text token;  ///< his session in the lobby
};
struct Join {
  static constexpr int32_t ID = Number(2);
  int64_t room = 0;
};
struct Leave {
  static constexpr int32_t ID = Number(3);
  int64_t room = 0;
};
/// The sender doesn't get his own message back. A user who is away gets it when he signs in.
struct Post {
  static constexpr int32_t ID = Number(4);
  int64_t requestId = 0;
  int32_t chatType = 0;
  int64_t recvId = 0;
  Octets content;
};
struct AskConversation {
  static constexpr int32_t ID = Number(5);
  int64_t target = 0;
  int32_t count = 0;
};
struct AskRoomHistory {
  static constexpr int32_t ID = Number(6);
  int64_t room = 0;
  int32_t count = 0;
};
struct AskContacts {
  static constexpr int32_t ID = Number(7);
};
/// From now on the room's messages are kept. Not answered.
struct KeepHistory {
  static constexpr int32_t ID = Number(8);
  int64_t room = 0;
};
/// The user's own copies of his conversations, as far as they are older. Not answered.
struct DeleteHistory {
  static constexpr int32_t ID = Number(9);
  int64_t before = 0;  ///< seconds since 1970
};
/// The user's own copy. Not answered.
struct DeleteConversation {
  static constexpr int32_t ID = Number(10);
  int64_t target = 0;
};
struct AskProfile {
  static constexpr int32_t ID = Number(11);
};
struct AskForbidden {
  static constexpr int32_t ID = Number(12);
};

/// The answer to `AskProfile`. A user who sends it replaces his own, and gets no answer.
struct Profile {
  static constexpr int32_t ID = Number(50);
  Text nickname;
  Text extra;
};

// Answers and news.

struct SignedIn {
  static constexpr int32_t ID = Number(101);
  int32_t code = 0;
  int64_t userId = 0;
};
struct Joined {
  static constexpr int32_t ID = Number(102);
  int32_t code = 0;
  int64_t room = 0;
};
struct Left {
  static constexpr int32_t ID = Number(103);
  int64_t room = 0;
};
struct PostStatus {
  static constexpr int32_t ID = Number(104);
  int64_t requestId = 0;
  int32_t code = 0;
};
/// The latest messages of both sides, oldest first.
struct Conversation {
  static constexpr int32_t ID = Number(105);
  int64_t target = 0;
  List<Message> messages;
};
struct RoomHistory {
  static constexpr int32_t ID = Number(106);
  int32_t code = 0;
  int64_t room = 0;
  List<Message> messages;  ///< oldest first
};
struct Contacts {
  static constexpr int32_t ID = Number(107);
  List<int64_t> users;
};
struct Ban {
  Text channel;         ///< a room's number, or "all"
  int64_t endTime = 0;  ///< seconds since 1970
};
/// Where the user may not speak.
struct Forbidden {
  static constexpr int32_t ID = Number(108);
  List<Ban> bans;
};
struct Delivery {
  static constexpr int32_t ID = Number(109);
  Message message;
};

}  // namespace kx::protocol::messaging
