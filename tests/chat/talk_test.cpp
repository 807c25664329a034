/*
 * Plays whole conversations between the client under test and Anna, a scripted talker on the same
 * test server. The player acts through taps and typing in the real windows, Anna posts and hears
 * through the messaging service, and server visits change or read the world behind both. What
 * arrives is checked in the kept message lists, on the screen and at Anna's end. As messages
 * travel while frames run, a test waits for an effect before it checks it, and calls CatchUp
 * before it claims that something did not arrive.
 */
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/hud/marks/PanelMarkPoints.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/window/PanelNewChat_Msg.hpp"
#include "friends/FriendsManager.hpp"
#include "protocol/lobby/social.hpp"
#include "resources/Localization.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/messaging/service.hpp"
#include "server/testers.hpp"
#include "tests/battlefield/hud/hud.hpp"
#include "tests/chat/chat.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/UIScrollView.hpp"

namespace kx {
namespace {

struct ChatTalk : ChatTest {
  // Runs a command line as if the player had entered it, in a session made for his role just for
  // this visit to the world.
  void Order(const std::string& line) {
    server->Visit([&](server::World& world) {
      server::Session session{world, world.GetRole(Me())};
      server::Obey(session, line);
    });
  }
  static const ChatMessages& Said(int64_t channel) { return Chat().Kept().GetCurMessageList(channel); }
  /// Until all that Anna has sent so far has been dealt with.
  void CatchUp() {
    // The number makes each mark new, so a mark from an earlier call cannot end the wait too soon.
    // The method relies on messages of one sender arriving in the order in which they were sent:
    // once the mark is in the lobby's list, whatever came before it has been handled.
    const std::string mark = "mark" + std::to_string(++_marks);
    anna->Say(LOBBY_CHANNEL_ID, mark);
    Wait(
        [&] { return std::ranges::any_of(Said(LOBBY_CHANNEL_ID), [&](auto& said) { return said->message == mark; }); });
  }
  int _marks = 0;
};

TEST_F(ChatTalk, ReachesTheWorldForAHornAndALatecomerReadsIt) {
  auto first = anna->Text("Who joins me at Gannet Strait? [cool] I got [m:1] there, and there is room for more");
  first.fromMedals = {{0, 1}, {1, 2}};
  first.fromGangName = "Wolves";
  // Posted before the player enters and dated 5 * 60'000 ms back, the message reaches him as
  // history. It must read as five minutes old and must not mark the channel as having news.
  first.createTime -= 5 * 60'000;
  anna->Post(LOBBY_CHANNEL_ID, first);
  ASSERT_TRUE(Enter());
  WaitFor("Anna");
  EXPECT_FALSE(Chat().ChannelHasNew());
  Tap(Strip());
  WaitFor("5m ago");
  const std::string medal = EmbedGood{EmbedGoodType::Medal, 1}.ToShowString();
  TapInWindow(medal);
  // Compares just the 16 characters of the prefab's name, so a suffix such as "(Clone)" does not
  // matter.
  EXPECT_EQ("panelMedalDetail", UIManager::TopPopup()->name.substr(0, 16));
  Tap(Part("Close"));

  const int32_t horns = GameLobbyManager::hornCnt;
  Tap(Part("Faces"));
  Picture("chat_faces");
  Tap(Part("24"));
  // The chosen face is already in the input, and these words are added behind it. The face word
  // goes out with dots between its letters.
  Write(" count me in");
  EXPECT_EQ("[t.h.u.m.b.s.u.p] count me in", anna->Hear().message.Stored());
  int32_t left = horns;
  // The server's count is the one that decides. Once it has gone down by one, the client's own
  // count must agree with it.
  Wait([&] {
    server->Visit([&](server::World& world) { left = server::Owned(world.GetRole(Me()), Good::HORN); });
    return left == horns - 1;
  });
  EXPECT_EQ(left, GameLobbyManager::hornCnt);
  Order("announce The season ends on [ffcc00]Sunday[-].");
  WaitFor("The season ends on Sunday.");
  Picture("chat_world");

  // The first goes out and costs the second horn. The next comes too soon and is refused, which
  // costs nothing and leaves "again" in the input.
  Write("again");
  Write("again");
  WaitFor(Localization::Get("CHAT_SEND_INTERVAL_ERR"));
  Wait([&] { return GameLobbyManager::hornCnt == horns - 2; });
  // With no horn left on the client, sending is refused as well. The "!" was added to the "again"
  // still standing there, which gives "again!".
  GameLobbyManager::hornCnt = 0;
  Write("!");
  WaitFor(Localization::GetErrMsg(212));
  EXPECT_EQ("again!", Part("Input")->Get<TextInput>()->Text());
  Tap(Part("Close"));
  WaitFor("You");
  Picture("chat_strip");
  EXPECT_TRUE(CanTap("Anna"));
  Tap(Strip()->FindDeep("Fold"));
  Picture("chat_strip_folded");
  EXPECT_FALSE(CanTap("Anna"));
}

TEST_F(ChatTalk, KeepsTheOrderOfWritingThatRunsFromTheRight) {
  anna->Say(LOBBY_CHANNEL_ID, "שלום [ff0000]עולם[-] טוב [cool] (abc)");
  std::string report = "דוח";
  // Forty names with numbers are too long for one line, so the report has to be broken into
  // several. The count of lines at the end makes sure that this happened.
  for (int i = 1; i <= 40; ++i) report += " Smith " + std::to_string(i);
  anna->Say(LOBBY_CHANNEL_ID, report);
  anna->Say(LOBBY_CHANNEL_ID, "Meet [cool] עולם there");
  ASSERT_TRUE(Enter());
  Tap(Strip());
  const std::string mark = "\u200f";  // which gives each piece the direction of the whole
  ASSERT_TRUE(Wait([&] { return WindowShows(mark + "עולם"); }));
  Picture("chat_from_the_right");
  const std::string words[] = {"שלום ", "עולם", " טוב ", " (abc)"};
  // Starts at the largest float so that the first word passes. From then on each piece must stand
  // further left than the one before it, which is the reading order of Hebrew.
  float last = std::numeric_limits<float>::max();
  for (const std::string& word : words) {
    const auto label = LabelOf(mark + word);
    ASSERT_TRUE(label) << word;
    EXPECT_LT(PixelsOf(label->GetObject()).x, last) << word;
    last = PixelsOf(label->GetObject()).x;
  }
  // "Meet" comes first and sets the direction, so the Hebrew piece after the face carries the mark
  // for left to right.
  EXPECT_TRUE(LabelOf("\u200e עולם there")) << "this message runs from the left";
  int lines = 0;
  for (const std::string& text : ShownTexts(&Chat().PanelChat->GetObject())) {
    if (text.find("Smith") == text.npos) continue;
    ++lines;
    EXPECT_TRUE(text.starts_with(mark)) << text;
    // The names and their numbers run forward, also where a line begins with a number.
    const TextLayout layout(text, Style::GetText("text"));
    // Compares the caret at the first letter of a name or digit with the caret at the last
    // character. The first must be further left, although the line as a whole runs from the right.
    EXPECT_LT(layout.CaretAt(text.find_first_of("S0123456789")).x, layout.CaretAt(text.size() - 1).x) << text;
  }
  EXPECT_GT(lines, 1);
}

TEST_F(ChatTalk, SendsAMedalAsItsTagAndNoAdvertisement) {
  ASSERT_TRUE(Enter());
  Chat().PopChatPanel()->InitForMedal(2);
  Picture("chat_empty");
  Tap("Send");
  EXPECT_EQ("[m:2]", anna->Hear().message.Stored());
  Write("/dl secret");
  // Anna hears the replacement for the advertisement next. Had "/dl secret" been sent as a
  // message, it would have reached her before this one.
  Write("gold at www.example.com");
  EXPECT_EQ(Localization::Get("ReplaceAD"), anna->Hear().message.Stored());
}

TEST_F(ChatTalk, GoesPrivateAndEndsWithTheBlackList) {
  ASSERT_TRUE(Enter());
  anna->Say(LOBBY_CHANNEL_ID, "anybody?");
  Tap(Strip());
  TapInWindow("anybody?");
  Picture("chat_menu");
  Tap("Private chat");
  Write("here");
  EXPECT_EQ(anna->roleId, anna->Hear().toRoleId);
  // Leaves the private tab, so that what Anna writes there next counts as unread instead of being
  // read at once.
  TapInWindow("World");
  anna->Say(Me(), "psst");
  Wait([] { return Chat().ChannelHasNew(); });
  Frame(2);
  EXPECT_TRUE(Part("2")->FindDeep("Unread")->IsActive());
  Picture("chat_unread");
  Tap(Part("2"));
  EXPECT_FALSE(Chat().ChannelHasNew());
  Frame(2);
  EXPECT_TRUE(Chat().PanelChat->GetObject().Below<UIScrollView>()->IsAtTop()) << "no row is cut by the buttons";

  TapInWindow("psst");
  Tap("Block");
  Tap(Localization::Get("MsgBox_OK"));
  Wait([&] { return FriendsManager::IsInBlack(anna->roleId); });
  anna->Say(Me(), "pssst");
  // Without this the count below could be right merely because "pssst" was still on its way. The
  // two messages kept are "here" and "psst".
  CatchUp();
  EXPECT_EQ(2u, Said(anna->roleId).size());
  Write("go away");
  WaitFor(Localization::GetErrMsg(225));

  // Taken before the restart, because Anna writes to this id before the client is back in the
  // lobby.
  const int64_t me = Me();
  Start();
  anna->Say(me, "still there?");
  ASSERT_TRUE(WaitForLobby() && WaitForRoom(LOBBY_CHANNEL_ID));
  // The black list has to be there again before the check. After CatchUp, a missing channel shows
  // that her message was dropped and not just late.
  Wait([&] { return FriendsManager::IsInBlack(anna->roleId); });
  CatchUp();
  EXPECT_FALSE(Chat().FindChannel(anna->roleId));
}

TEST_F(ChatTalk, WaitsUnreadForWhoIsAway) {
  ASSERT_TRUE(Enter());
  const int64_t me = Me();
  // The id is given as -1, so Anna has to be found by her name. The channel takes her role id when
  // the answer is there, which is why the next line waits for it.
  ChatManager::ChatPrivate("Anna", -1);
  Wait([&] { return Chat().CurChannelID() == anna->roleId; });
  Write("good night");
  anna->Hear();
  Launch();
  // Until the service has seen him go, it hands messages to his connection.
  for (bool isKept = false; !isKept;) {
    anna->Say(me, "good morning");
    server->Visit(
        [&](server::World& world) { isKept = !world.GetRole(me).State<server::messaging::User>().waiting.IsEmpty(); });
  }

  Start();
  ASSERT_TRUE(WaitForLobby());
  // The player's own "good night" must come back from the history and stand before what Anna wrote
  // while he was away.
  Wait([&] { return Chat().Kept().HasHistory(anna->roleId) && Said(anna->roleId).front()->message == "good night"; });
  EXPECT_TRUE(Chat().HasNewMsg(anna->roleId));
  Tap(Strip());
  TapInWindow("Anna");
  Tap("End conversation");
  Tap(Localization::Get("MsgBox_OK"));
  EXPECT_EQ(LOBBY_CHANNEL_ID, Chat().CurChannelID());
  EXPECT_FALSE(Chat().FindChannel(anna->roleId));
}

TEST_F(ChatTalk, TellsWhoIsMuted) {
  ASSERT_TRUE(Enter());
  Order("mute public 15m");
  Tap(Strip());
  using lobby::protocol::common::RemindKey;
  // Both changes are awaited in this order. Waiting for the flag to be off alone would succeed at
  // once, before the mute had even reached the client.
  WaitLong([] { return RemindKey::IsOn(GameLobbyManager::RemindMap, RemindKey::ChatMute); });
  WaitLong([] { return !RemindKey::IsOn(GameLobbyManager::RemindMap, RemindKey::ChatMute); });
  Write("hello");
  WaitFor(Localization::Get("Chat_Mute"));
  Chat().StartPrivateMessage(anna->roleId, "Anna");
  Write("hello");
  EXPECT_EQ(anna->roleId, anna->Hear().toRoleId);

  // Lets the whole mute run out: 15 * 60 is 900 seconds, the "15m" of the order above.
  OneTime::Sleep(15 * 60);
  Frame(2);
  TapInWindow("World");
  Write("!");
  // The "hello" refused in World was kept while he talked to Anna in private, and "!" was added to
  // it.
  EXPECT_EQ("hello!", anna->Hear().message.Stored());
}

TEST_F(ChatTalk, SaysThatAPlayerWhoHasBlockedTheWriterReadsNothing) {
  ASSERT_TRUE(Enter());
  using namespace lobby::protocol::social;
  // Anna blocks the player by a request of her own, so his client learns of it from the refusal of
  // his message.
  anna->Ask<LobbyAddBlackReq, LobbyFriendRes>(
      {.sessionId = anna->role.sessionId, .targetName = GameLobbyManager::RoleData.roleName});
  ChatManager::ChatPrivate("Anna", anna->roleId);
  Write("why?");
  WaitFor(Localization::GetErrMsg(221));
  // For the player's own messages fromCampId holds the state of sending. A refusal by the black
  // list leaves it at Sending instead of Confirmed.
  EXPECT_EQ(SendState::Sending, Said(anna->roleId).back()->fromCampId);
}

TEST_F(ChatTalk, OffersToSendAgainWhatTheServiceRefused) {
  ASSERT_TRUE(Enter());
  const int32_t horns = GameLobbyManager::hornCnt;
  server->Break("ChatPost", {.code = messaging::Result::Refused});
  Tap(Strip());
  Write("lost");
  Wait([&] { return Logged().find("Chat message not sent") != std::string::npos; });
  // Moves the client's idea of server time on by 3,630 seconds, an hour and half a minute, so the
  // message is an old one when it is sent again.
  GameLobbyManager::SetServerTime(GameLobbyManager::ServerTime() + 3'630'000);
  server->Mend();
  Tap(Localization::Get("CHAT_STATE_FAILED"));
  // Neither the refused message nor the tap on its failure mark has cost a horn. The question has
  // to be confirmed before anything is sent.
  EXPECT_EQ(horns, GameLobbyManager::hornCnt);
  Tap(Localization::Get("MsgBox_OK"));
  EXPECT_EQ("lost", anna->Hear().message.Stored());
  Wait([] { return Said(LOBBY_CHANNEL_ID).back()->fromCampId == SendState::Confirmed; });
  // Sending again confirms the entry that is already in the list and adds no second one.
  EXPECT_EQ(1u, Said(LOBBY_CHANNEL_ID).size());
}

TEST_F(ChatTalk, ComesBackByItselfAfterAnOutage) {
  ASSERT_TRUE(Enter());
  server->Break("ChatSignIn", {.code = messaging::Result::Refused});
  // The sign-in is broken before the connection is dropped, so that the attempt to come back is
  // sure to fail.
  Chat().LogOut();
  Wait([&] { return Logged().find("Chat sign-in failed") != std::string::npos; });
  Chat().PopChatPanel();
  Frame(3);
  EXPECT_FALSE(UIManager::IsWaiting()) << "he may read, and do other things";
  Tap(Part("Close"));
  server->Mend();
  anna->Say(Me(), "are you there?");
  // Gives the client 31 seconds to try again by itself. Nothing in the window asks it to, and
  // Anna's message from before then must still arrive.
  Pass(31);
  Wait([&] { return Chat().HasNewMsg(anna->roleId); });
  EXPECT_TRUE(Chat().ChannelHasNew());
}

TEST_F(ChatTalk, ComesBackIntoItsRoomsAfterALostConnection) {
  ASSERT_TRUE(Enter());
  Chat().LogOut();
  anna->Say(LOBBY_CHANNEL_ID, "missed");
  WaitFor("missed");
  CatchUp();
  // These are "missed" and the mark of CatchUp. Coming back into the room must neither lose the
  // first nor bring it twice.
  EXPECT_EQ(2u, Said(LOBBY_CHANNEL_ID).size());
}

TEST_F(ChatTalk, LetsNobodyPoseAsAnotherOrAsTheGame) {
  ASSERT_TRUE(Enter());
  Tap(Strip());
  // Zero and the player's own id are both false senders for a message that comes from Anna.
  for (const int64_t claimed : {int64_t(0), Me()}) {
    auto forged = anna->Text("forged");
    forged.fromRoleId = claimed;
    anna->Post(LOBBY_CHANNEL_ID, forged);
  }
  anna->Post(LOBBY_CHANNEL_ID, anna->Text("forged", ChatContentType::System));
  // These bytes are no message at all, so they go out as a bare Post. Its status is awaited before
  // the next one is sent.
  anna->Send(messaging::Post{1, messaging::ChatType::Room, LOBBY_CHANNEL_ID, kxio::Octets(kxio::AsBytes("junk"))});
  anna->Next<messaging::PostStatus>();
  anna->Post(LOBBY_CHANNEL_ID, anna->Text("1,x", ChatContentType::Position));
  anna->Post(LOBBY_CHANNEL_ID, anna->Text("{", ChatContentType::Command));
  // This message is allowed, but not what it claims of its sender: neither the name "System" nor a
  // "GM" sign may appear. The line break is shown as a space, and the colour tag still works.
  auto vain = anna->Text("##CHAT_SEND\n[ff0000]red");
  vain.fromName = "System";
  vain.fromRoleType = 1;
  vain.fromHead = "../x";
  vain.createTime = std::numeric_limits<int64_t>::max();
  anna->Post(LOBBY_CHANNEL_ID, vain);
  CatchUp();
  Frame(2);
  // Eight things were sent, counting the mark of CatchUp. Three are kept, the vain message and the
  // mark among them.
  EXPECT_EQ(3u, Said(LOBBY_CHANNEL_ID).size());
  EXPECT_TRUE(Shows(Verbatim("##CHAT_SEND ")));
  ASSERT_TRUE(Shows("red"));
  EXPECT_EQ(Rgb(0xff0000), LabelOf("red")->GetColor());
  EXPECT_FALSE(Shows("System") || Shows("GM") || Shows("forged"));
}

TEST_F(ChatTalk, LetsNoMessageFromTheFutureSilenceThoseAfterIt) {
  ASSERT_TRUE(Enter());
  auto early = anna->Text("first");
  early.createTime += 50'000;
  anna->Post(LOBBY_CHANNEL_ID, early);
  WaitFor("first");
  // The message claims to be 50 seconds ahead. If that time were taken as seen, one at 25 seconds
  // ahead would be old. It has to count as news, so the claim must not be believed in full.
  EXPECT_TRUE(Chat().Kept().IsNews(LOBBY_CHANNEL_ID, early.createTime - 25'000));
}

TEST_F(ChatTalk, KeepsTheOrderOfASenderWhoseClockRunsAhead) {
  ASSERT_TRUE(Enter());
  int64_t now = 0;
  server->Visit([&](server::World& world) { now = world.clock.Now(); });
  // Both times lie ahead of the server's clock, by one and by nine seconds. However they are
  // corrected, "second" must stay behind "first".
  for (const auto& [words, ahead] : {std::pair{"first", 1000}, {"second", 9000}}) {
    auto message = anna->Text(words);
    message.createTime = now + ahead;
    anna->Post(LOBBY_CHANNEL_ID, message);
  }
  Wait([&] { return Said(LOBBY_CHANNEL_ID).size() == 2; });
  EXPECT_EQ("second", Said(LOBBY_CHANNEL_ID).back()->message.Stored());
}

TEST_F(ChatTalk, RemembersWhatWasSentAndTakesLinksIntoItsInput) {
  ASSERT_TRUE(Enter());
  const auto window = Chat().PopChatPanel();
  window->InitForSharePosition(1250, 700);
  Frame(2);
  const auto input = Part("Input")->Get<TextInput>();
  // The place is given in the units of the world and written in hundreds without the rest: 1250
  // and 700 become 12,7.
  EXPECT_EQ(fmt::format("[Battle{}:12,7]", GameLobbyManager::EnterBattleData.id), input->Text());
  EXPECT_EQ("", PanelNewChat::GetHistoryUp());
  input->SetText("a");
  window->OnGoodClick();
  Tap("Send");
  EXPECT_EQ("a ", anna->Hear().message.Stored());
  Write("b");
  // Going up leads from the newest text to the oldest and then stays there. Going down stops at
  // "b" in the same way. The history holds "aUnknown" for what went out as "a ".
  for (const char* text : {"b", "aUnknown", "aUnknown"}) EXPECT_EQ(text, PanelNewChat::GetHistoryUp());
  for (const char* text : {"b", "b"}) EXPECT_EQ(text, PanelNewChat::GetHistoryDown());

  window->Run(window->ShowTips());
  WaitFor(Localization::Get("CHAT_TIMEOUT"));
  Pass(2.1f);
  EXPECT_FALSE(Shows(Localization::Get("CHAT_TIMEOUT")));
}

TEST_F(ChatTalk, ReadsTextsThatDescribeChannels) {
  ASSERT_TRUE(Enter());
  using enum ChatChannel;
  // The form with # names the channel's kind, then its title if it has one, then its id. Otherwise
  // the kind is found from a word within the text, and a number at its end may be the id: 44 for
  // the battle's gang, but 0 for "Lobby3". Unknown text gives an empty descriptor.
  const std::pair<const char*, ChannelDescriptor> cases[] = {
      {"x#CHAT_CHANNEL_SMALL_GROUP#Staff#12", {CHAT_CHANNEL_SMALL_GROUP, "Staff", 12}},
      {"x#CHAT_CHANNEL_LOBBY#5", {CHAT_CHANNEL_LOBBY, "World", 5}},
      {"Lobby3", {CHAT_CHANNEL_LOBBY, "World", 0}},
      {"s1GangBattle44", {CHAT_CHANNEL_GANG2, Localization::Get("CHAT_CHANNEL_GANG2"), 44}},
      {"Gangs", {CHAT_CHANNEL_GANG, Localization::Get("CHAT_CHANNEL_GANG"), 0}},
      {"x#y#z", {}},
      {"", {}}};
  for (const auto& [text, meant] : cases) EXPECT_EQ(meant, GetChatChannelByName(text)) << text;
  EXPECT_EQ(LOBBY_CHANNEL_ID, Chat().CheckIsInPrivateChannel("World"));
  EXPECT_EQ(-1, Chat().CheckIsInPrivateChannel("Anna"));
}

TEST_F(ChatTalk, StaysSmallAndQuickInAFlood) {
  ASSERT_TRUE(Enter());
  Tap(Strip());
  constexpr int A_FRAME = 34, FRAMES = 150;  // a thousand a second
  double spent = 0;
  for (int frame = 0; frame < FRAMES; ++frame) {
    for (int i = 0; i < A_FRAME; ++i) anna->Say(LOBBY_CHANNEL_ID, fmt::format("flood {} [grin] number {}", frame, i));
    // Measures the frame alone, without the time that Anna takes to send. The mean is recorded and
    // not checked, as it depends on the machine.
    const auto before = std::chrono::steady_clock::now();
    Frame();
    spent += std::chrono::duration<double>(std::chrono::steady_clock::now() - before).count();
  }
  RecordProperty("millisecondsAFrame", std::to_string(spent / FRAMES * 1000));
  CatchUp();
  Frame(2);
  EXPECT_TRUE(WindowShows("mark1"));
  // The flood is 34 * 150 = 5100 messages. The log, the rows of the list and the row objects must
  // each stay within a fixed bound however many arrive.
  EXPECT_LE(Said(LOBBY_CHANNEL_ID).size(), ChatLog::MOST_KEPT);
  const Object& window = Chat().PanelChat->GetObject();
  EXPECT_LE(window.Below<UIScrollView>()->DataList().size(), 2 * ChatLog::MOST_KEPT);
  EXPECT_LT(window.AllBelow<PanelNewChat_Msg>(true).size(), 20u);
}

TEST_F(ChatTalk, SharesAPlaceThatMovesTheCamera) {
  ASSERT_TRUE(EnterBattle());
  const auto& entry = GameLobbyManager::EnterBattleData;
  const int64_t channel = BATTLE_CHANNEL_ID + entry.id;
  ASSERT_TRUE(WaitForRoom(channel));
  EXPECT_TRUE(Wait([&] { return channel == Chat().CurChannelID(); }));
  // Anna has to be in the battle before she joins its channel. A result of 0 means that the
  // channel took her.
  OnServer([&](server::Commander& me) { me.battle.Join(me.battle.world.GetRole(anna->roleId)); });
  ASSERT_EQ(0, anna->Join(channel));

  Tap("Tap to talk");
  Tap(Part("More"));
  Picture("chat_more");
  Tap("Share the place in view");
  const auto shared = ChatPlace::Parse(anna->Hear().message.Stored());
  ASSERT_TRUE(shared);
  const Vec3 here = Eye().TargetLogicPos();
  // A shared place is counted in hundreds of world units, cut to whole numbers, so the camera's
  // target is converted in the same way.
  EXPECT_EQ((ChatPlace{entry.id, GANNET_STRAIT, int(here.x / 100), int(here.z / 100)}), *shared);

  const ChatPlace there{entry.id, GANNET_STRAIT, 20, 22};
  auto answer = anna->Text(fmt::format("{},{},20,22", entry.id, GANNET_STRAIT), ChatContentType::Position);
  // Deliberately another place than the text names. The camera must go to 20,22 from the text,
  // which is 2000 and 2200 in the world, and not to these values.
  answer.pos = {2500, 1200};
  anna->Post(channel, answer);
  Wait([&] { return WindowShows(there.ToShowString()); });
  Picture("chat_place");
  TapInWindow(there.ToShowString());
  EXPECT_FALSE(Chat().PanelChat);
  Wait([] { return std::abs(Eye().TargetLogicPos().x - 2000) < 1 && std::abs(Eye().TargetLogicPos().z - 2200) < 1; });
  Pass(2);
  std::string speech = "Hold the port!";
  while (speech.size() < 200) speech += " Hold the port!";
  anna->Say(channel, speech);
  Wait([&] { return Chat().Kept().GetLatestMsg(channel)->message == speech; });
  Pass(2);
  Picture("chat_ticker");
  // The speech has at least 200 characters, more than the strip can show. What is drawn of it must
  // end within the strip's right edge.
  const Rect strip = Strip()->Get<Widget>()->Box(), said = *BoundsOf(*Strip(), *Strip());
  EXPECT_LE(said.x + said.width, strip.x + strip.width);
}

TEST_F(ChatTalk, SharesABookmarkWithTheBattle) {
  ASSERT_TRUE(EnterBattle());
  const int32_t battle = GameLobbyManager::EnterBattleData.id;
  ASSERT_TRUE(WaitForRoom(BATTLE_CHANNEL_ID + battle));
  OnServer([&](server::Commander& me) { me.battle.Join(me.battle.world.GetRole(anna->roleId)); });
  ASSERT_EQ(0, anna->Join(BATTLE_CHANNEL_ID + battle));
  // With the lobby as the current channel, sharing has to find the battle's channel by itself.
  Chat().SetCurChannelID(LOBBY_CHANNEL_ID);

  Tap("Marks");
  Pass(1);
  // The mark lies at 2050,2299, which is shared as 20,22. A tap on the link therefore leads to
  // 2000,2200, the corner of that square and not the mark itself.
  Push<ls::protocol::globallist::PointMarkRes>({.marks = {{1, "Ford", 1, {2050, 2299}, "", false}}});
  Tap(HudTest::Beside("Ford", "option"));
  Tap(Localization::Get("MARK_POINT_DETAIL_SHARE"));
  Key("Escape");
  ASSERT_TRUE(UIManager::Popuping()) << "only the question is gone";
  Tap(Localization::Get("MARK_POINT_DETAIL_SHARE"));
  Tap("With my camp");
  WaitFor("Join an alliance first.");
  Tap(Localization::Get("MARK_POINT_DETAIL_SHARE_TO_BATTLE"));
  const ChatPlace ford{battle, GANNET_STRAIT, 20, 22};
  EXPECT_EQ(ford, ChatPlace::Parse(anna->Hear().message.Stored()));
  TapInWindow(ford.ToShowString());
  Wait([] { return (Eye().TargetLogicPos() - Vec3{2000, 0, 2200}).Length() < 1; });

  // An alliance that is in the battle has one channel for here and for the lobby.
  int64_t otters = 0;
  OnServer([&](server::Commander& me) {
    server::Alliance& alliance = server::FoundAlliance(me.battle.world, me.role, "Otters", "gang_Badge_1002");
    server::AddMember(me.battle.world, alliance, me.battle.world.GetRole(anna->roleId));
    // Tells the battle of the new alliance and its members. The client gets the alliance's channel
    // as a result, which is awaited before Anna joins it.
    server::FollowAlliances(me.battle);
    otters = alliance.id;
  });
  ASSERT_TRUE(Wait([&] { return Chat().CheckChannelType(ChatChannel::CHAT_CHANNEL_GANG, otters); }));
  ASSERT_EQ(0, anna->Join(otters));
  Tap(HudTest::Beside("Ford", "option"));
  Tap(Localization::Get("MARK_POINT_DETAIL_SHARE"));
  Tap("With my camp");
  EXPECT_EQ(ford, ChatPlace::Parse(anna->Hear().message.Stored()));
  ASSERT_TRUE(Wait([] { return WindowShows("Alliance"); }));
  EXPECT_FALSE(WindowShows("Battle alliance"));
}

TEST_F(ChatTalk, LeadsFromANoticeToTheCityThatItNames) {
  ASSERT_TRUE(EnterBattle());
  const int64_t channel = BATTLE_CHANNEL_ID + GameLobbyManager::EnterBattleData.id;
  ASSERT_TRUE(WaitForRoom(channel));
  ASSERT_TRUE(Wait([&] { return channel == Chat().CurChannelID(); }));
  // Written in the hundreds that places are shared in, so that the numbers in the notice lead back
  // to the capital.
  const std::string notice = fmt::format("Raiders at {},{}!", int(Capital().x / 100), int(Capital().z / 100));
  server->Visit([&](server::World& world) { server::messaging::Announce(world, channel, notice); });
  Tap(Strip());
  Wait([&] { return WindowShows(notice); });
  const Vec2 row = PixelsOf(Chat().PanelChat->GetObject().Below<PanelNewChat_Msg>()->GetObject());
  Tap(row);
  Tap("Look there");
  Wait([] {
    const PickInfo* pick = Selector::Instance()->ActiveSelection();
    return pick && pick->_id && PlayerManager::Instance()->IsCapital(*pick->_id);
  });
  Frame(2);
  Picture("chat_above_bar");
  // Selecting the capital brings up the command bar at the strip's place, so the strip has to move
  // to stay within reach. It must be so again after the selection is cleared.
  EXPECT_TRUE(CanTap(Strip())) << "above the command bar";
  Selector::Instance()->ClearSelection();
  Pass(1);
  EXPECT_TRUE(CanTap(Strip()));
  Picture("chat_ground");
}

TEST_F(ChatTalk, CopiesAMessageAtALongPress) {
  ASSERT_TRUE(Enter());
  anna->Say(LOBBY_CHANNEL_ID, "IRON-7");
  Tap(Strip());
  Wait([] { return WindowShows("IRON-7"); });
  const std::string notice = "Raiders at 3,4!";
  server->Visit([&](server::World& world) { server::messaging::Announce(world, LOBBY_CHANNEL_ID, notice); });
  Wait([&] { return WindowShows(notice); });
  Pass(0.2f);  // the window comes up
  // The notice is the last row and is held first. A long press must not also count as a tap, which
  // would offer "Look there".
  Hold(PixelsOf(Chat().PanelChat->GetObject().AllBelow<PanelNewChat_Msg>().back()->GetObject()), 1.5f);
  EXPECT_FALSE(Shows("Look there"));
  // Anna's message is held last, so it is her text and not the notice that Ctrl+V brings into the
  // input.
  Hold(PixelsOf(Chat().PanelChat->GetObject().Below<PanelNewChat_Msg>()->GetObject()), 1.5f);
  EXPECT_FALSE(Shows("Private chat"));
  Tap(Part("Input"));
  Key("Left Ctrl+V");
  EXPECT_EQ("IRON-7", Part("Input")->Get<TextInput>()->Text());
}

TEST_F(ChatTalk, StandsWithinARoom) {
  ASSERT_TRUE(Enter());
  const auto room = OpenPopup("panelRoomChat");
  const auto window = room->Get<PanelNewChat>();
  window->_parent = room;
  // The channel to go back to when the room closes, as the end of the test checks.
  window->savedChannel = LOBBY_CHANNEL_ID;
  Chat().RoomID = 7;
  const int64_t channel = Chat().AddChannel(Chat().JoinRoomChannel(7), ChatChannel::CHAT_CHANNEL_ROOM, -1).channelId;
  window->SetCurChatChannelId(channel);
  Write("ready");
  EXPECT_EQ(channel, Said(channel).at(0)->roomId);

  // Whatever else the player is told or reads, here he talks to the room.
  Tap(Part("Input"));
  // Typed but not sent. The draft has to survive a message in the room and a private talk in a
  // window above it, and then go out to the room.
  Type("attack at dawn");
  anna->Post(channel, anna->Text("hi"));
  ChatManager::ChatPrivate("Anna", anna->roleId);
  Write("psst");
  EXPECT_EQ("psst", anna->Hear().message.Stored());
  Tap(Part("Close"));
  EXPECT_EQ(channel, Chat().CurChannelID());
  Tap("Send");
  EXPECT_EQ("attack at dawn", Said(channel).back()->message.Stored());
  ClosePopup(window);
  Frame(2);
  EXPECT_EQ(LOBBY_CHANNEL_ID, Chat().CurChannelID());
  EXPECT_EQ(-1, Chat().RoomID);
}

TEST_F(ChatTalk, ReachesWhoseTabThePlayerSeesWhoeverWritesMeanwhile) {
  const auto boris = Arrive("Boris");
  ASSERT_TRUE(Enter());
  for (server::Talker* other : {&*anna, &*boris}) {
    other->Say(Me(), "hi");
    Wait([&] { return Chat().HasNewMsg(other->roleId); });
  }
  Tap(Strip());
  Wait([] { return WindowShows("Boris"); });
  // The place of the tab is noted before Anna writes again. If her message moved the tabs about,
  // the tap at the old place would reach the wrong person.
  const Vec2 tab = PixelsOf(LabelOf("Boris")->GetObject());
  anna->Say(Me(), "are you there?");
  Wait([&] { return Said(anna->roleId).size() == 2; });
  Frame(2);
  Tap(tab);
  Write("for you alone");
  EXPECT_EQ("for you alone", boris->Hear().message.Stored());
}

TEST_F(ChatTalk, TurnsThePagesOfManyTabs) {
  language = "tc";
  width = 1024, height = 768;
  ASSERT_TRUE(Enter());
  // Made-up ids from 101 to 115 above Anna's own keep these friends apart from her and give enough
  // tabs for three pages.
  for (int i = 1; i <= 15; ++i) Chat().StartPrivateMessage(anna->roleId + 100 + i, "Friend" + std::to_string(i));
  Chat().SetCurChannelID(LOBBY_CHANNEL_ID);
  anna->Say(LOBBY_CHANNEL_ID,
            "今晚八點一起進攻海峽北岸的港口，請大家準備好戰艦和轟炸機，不要遲到，我們在老地方集合[wink][beers]");
  Wait([] { return !Said(LOBBY_CHANNEL_ID).empty(); });
  Picture("chat_strip_tc");
  Tap(Strip());
  WaitFor("1/3");
  anna->Say(Me(), "hi");  // her tab comes below all others
  EXPECT_TRUE(Wait([&] { return Part("Down")->Find("Unread")->IsActive(); }));
  EXPECT_FALSE(Part("Up")->Find("Unread")->IsActive());
  Picture("chat_tc");
  // Two taps lead from page 1 to page 3. The third checks that the pages end there and do not
  // start over.
  for (int i = 0; i < 3; ++i) Tap(Part("Down")), Pass(1);
  Picture("chat_tabs_turned");
  EXPECT_TRUE(Shows("3/3") && CanTap("Friend15") && !CanTap("Friend14"));
}

}  // namespace
}  // namespace kx
