/*
 * Checks the messaging service through Talkers, each a player with a connection of his own for
 * messages. Connecting needs the role together with its session, and joining a room comes before
 * speaking in it. What is said is then looked for either as a delivery or in the histories that
 * the server keeps.
 */
#include "protocol/lobby/social.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/server/talker.hpp"

namespace server {
namespace {

namespace wire = kx::protocol::messaging;
using wire::Result;

TEST(MessagingService, AdmitsOnlyARoleWithItsOwnSession) {
  PracticeServer server;
  Talker anna(server, "Anna"), boris(server, "Boris");
  // His own valid session does not open the role of another.
  EXPECT_EQ(Result::Refused, boris.Connect(anna.roleId, boris.role.sessionId.Stored()));
  EXPECT_EQ(Result::Refused, boris.Connect(boris.roleId, ""));
  EXPECT_EQ(Result::Success, boris.Connect());
  server.EndSessions();
  EXPECT_EQ(Result::Refused, anna.Connect());
}

TEST(MessagingService, KeepsOutsidersOutOfRooms) {
  PracticeServer server;
  Talker anna(server, "Anna"), boris(server, "Boris");
  anna.Connect();
  boris.Connect();
  // The room of a battle has the id of the battle counted on from BATTLE_ROOMS. Anna is in that
  // battle and Boris is not.
  const int64_t battle = wire::BATTLE_ROOMS + anna.QueueForFirstBattle().id;
  EXPECT_EQ(Result::Success, anna.Join(battle));
  EXPECT_EQ(Result::Success, anna.Say(battle, "at dawn"));
  EXPECT_EQ(Result::Refused, boris.Join(battle));
  EXPECT_EQ(Result::NotInRoom, boris.Say(battle, "hello"));
  boris.Send(wire::AskRoomHistory{battle, 20});
  // The outsider gets an empty history rather than no answer, although Anna's line is in the room.
  EXPECT_TRUE(boris.Next<wire::RoomHistory>().messages.IsEmpty());
  EXPECT_EQ(Result::TooLarge, anna.Say(battle, std::string(5000, 'a')));
}

TEST(MessagingService, KeepsNothingThatABlockedPlayerWrites) {
  using namespace kx::lobby::protocol::social;
  PracticeServer server;
  Talker anna(server, "Anna"), boris(server, "Boris");
  anna.Connect();
  boris.Connect();
  boris.Say(anna.roleId, "hello");
  anna.Ask<LobbyAddBlackReq, LobbyFriendRes>({.sessionId = anna.role.sessionId, .targetName = "Boris"});
  EXPECT_EQ(Result::Unwelcome, boris.Say(anna.roleId, "answer me"));
  // The block is lifted before the conversation is read, so the single message shows that "answer
  // me" was never kept, not that it was merely hidden.
  anna.Ask<LobbyRemoveFriendReq, LobbyFriendRes>({.sessionId = anna.role.sessionId, .targetId = boris.roleId});
  anna.Send(wire::AskConversation{boris.roleId, 100});
  EXPECT_EQ(1u, anna.Next<wire::Conversation>().messages.Size());
}

TEST(MessagingService, KeepsMessagesForTheAbsentAndHistoriesAcrossARestart) {
  const engine::TempFolder disk;
  const Options options{.memory = disk / "memory"};
  {
    PracticeServer server(options);
    Talker anna(server, "Anna"), boris(server, "Boris");
    anna.Connect();
    anna.Join(wire::WORLD_ROOM);
    // The lines are numbered 0 to 149. Of these the last hundred are kept, 50 to 149, even when
    // 1000 are asked for.
    for (int i = 0; i < 150; ++i) anna.Say(wire::WORLD_ROOM, std::to_string(i));
    anna.Say(boris.roleId, "where are you?");
  }
  PracticeServer server(options);
  Talker boris(server, "Boris");
  boris.Connect();
  EXPECT_EQ("where are you?", boris.Hear().message.Stored());
  // Connecting a second time must not bring the waiting message again.
  boris.Connect();
  boris.Join(wire::WORLD_ROOM);
  EXPECT_FALSE(boris.Take<wire::Delivery>()) << "it is handed over once";
  boris.Send(wire::AskRoomHistory{wire::WORLD_ROOM, 1000});
  const auto history = boris.Next<wire::RoomHistory>().messages;
  ASSERT_EQ(100u, history.Size());
  EXPECT_EQ("149", kxio::Decode<Talker::Bean>(history.Last().content.Used()).message.Stored());
  EXPECT_EQ("Anna", history.Last().senderName.Stored());
}

}  // namespace
}  // namespace server
