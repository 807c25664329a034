/*
 * Plays through the life of chat groups between the real client and talkers who have none. The
 * talkers post hand-made commands to the client and read what it sends back, so both directions
 * are checked. Most tests let Anna invite the player into one fixed group, then look at the
 * window, the kept messages and the list of channels. Commands take effect with a delay, so a test
 * has to settle before it claims that something did not happen.
 */
#include "app/session/GameLobbyManager.hpp"
#include "chat/groups/ChatGroups.hpp"
#include "engine/data/storage.hpp"
#include "resources/Localization.hpp"
#include "tests/chat/chat.hpp"

namespace kx {
namespace {

constexpr int64_t HER_GROUP = GROUP_CHANNEL_ID + 77;

struct ChatGroupTest : ChatTest {
  // The info is a copy, so the group's id can be put in here whatever the caller passed. `to` is
  // where the command is posted, a role or a channel; `target` is whom it names as its receiver.
  static void Command(server::Talker& from, int64_t to, ChatCmdType type, ChannelInfoBean info, int64_t target) {
    info.channelId = HER_GROUP;
    auto carrier =
        from.Text(ChatCmdMessage{type, ChatChannel::CHAT_CHANNEL_PRIVATE, info}.ToJson(), ChatContentType::Command);
    carrier.toRoleId = target;
    from.Post(to, carrier);
  }
  /// The next one of this kind that she gets.
  ChatCmdMessage Heard(ChatCmdType type) {
    // Whatever is passed over on the way is lost, so a test has to ask for commands in the order
    // they were sent.
    for (;;) {
      const auto command = ChatCmdMessage::FromJson(anna->Hear().message.Stored());
      if (command && command->type == type) return *command;
    }
  }
  /// Until all commands that were sent have come, and their pause is over.
  void Settle() {
    // Her line in the world's room is posted last and serves as a marker: once the count has
    // grown, the commands before it have come too. The count must be taken before she speaks.
    const size_t before = Chat().Kept().GetCurMessageList(LOBBY_CHANNEL_ID).size();
    anna->Say(LOBBY_CHANNEL_ID, "done");
    Wait([&] { return Chat().Kept().GetCurMessageList(LOBBY_CHANNEL_ID).size() > before; });
    Pass(3.2f);
  }
  void JoinHerGroup() {
    Command(*anna, Me(), ChatCmdType::Invite, {.channelName = "Wolves", .manageID = anna->roleId}, Me());
    Settle();
    ASSERT_TRUE(WaitForRoom(HER_GROUP));
  }
  void Name(const std::string& name) {
    Part("GroupName")->Get<TextInput>()->SetText(name);
    Tap(Localization::Get("MsgBox_OK"));
  }
};

TEST_F(ChatGroupTest, IsMadeFilledRenamedAndFoundAgain) {
  const auto boris = Arrive("Annabel");
  ASSERT_TRUE(Enter());
  Tap(Strip());
  Tap("New group");
  Picture("chat_group_name");
  Name("Moderator");
  WaitFor(Localization::Get("CREATE_CHARACTER_NOT_NULL"));
  // Both refusals must leave the field open, for the next name is typed without opening it again.
  Name("");
  WaitFor(Localization::Get("Chat_Change_Name_Tip"));
  Type("Staff");  // the field has the cursor again
  Key("Return");
  WaitFor("Staff(1)");
  const int64_t id = Chat().CurChannelID();

  Tap("Invite");
  Tap(Part("Name"));
  Type("ann");
  Tap("Search");
  WaitFor("Annabel");
  Tap(Part("add"));
  Picture("chat_invite");
  Tap("Invite all");
  // Her invitation lists the player and herself; Annabel comes in with the second tap, and the
  // update that follows has three members.
  EXPECT_EQ((std::vector{Me(), anna->roleId}), Heard(ChatCmdType::Invite).info.members);
  // She has no client to act on the invitation, so she enters the channel by hand to hear what is
  // sent there.
  anna->Join(id);
  Tap(Part("Close"));
  EXPECT_EQ(3u, Heard(ChatCmdType::UpdateInfo).info.members.size());

  Tap("Rename");
  Name("Council");
  EXPECT_EQ("Council", Heard(ChatCmdType::ChangeRoomName).info.channelName);
  Tap("Members");
  Tap("Annabel");
  Picture("chat_members");
  Tap("Remove from group");
  EXPECT_EQ(std::vector{boris->roleId}, Heard(ChatCmdType::KickMember).info.members);
  Tap(Part("Close"));
  anna->Say(id, "Just the two of us [wink]");
  // The face isn't part of the label's text, which therefore ends with the space before it.
  WaitFor("Just the two of us ");
  Picture("chat_group");

  // The client starts anew and has to find the group by what was kept: "Council(2)" is the player
  // and Anna, Annabel having been removed.
  Start();
  ASSERT_TRUE(WaitForLobby() && WaitForRoom(id));
  Settle();
  Tap(Strip());
  TapInWindow("Council(2)");
  WaitFor("Just the two of us ");
  Tap("Members");
  Tap("Leave the group");
  Tap(Localization::Get("MsgBox_OK"));
  // The player made the group and is its manager, so his leaving ends it for the others as well.
  EXPECT_EQ(id, Heard(ChatCmdType::Delete).info.channelId);
  EXPECT_FALSE(Chat().FindChannel(id));
}

TEST_F(ChatGroupTest, DoesNotGetWhatWasWrittenToOthers) {
  ASSERT_TRUE(Enter());
  Tap(Strip());
  Tap(Part("Input"));
  Type("Hello, world");
  JoinHerGroup();
  EXPECT_EQ(LOBBY_CHANNEL_ID, Chat().CurChannelID());
  EXPECT_TRUE(Chat().HasNewMsg(HER_GROUP));
  TapInWindow("Wolves(2)");
  EXPECT_EQ("", Part("Input")->Get<TextInput>()->Text());
  // The world's draft must not follow him into the group: Return on the empty field sends nothing,
  // and the group has no history at the end.
  Key("Return");
  TapInWindow("World");
  EXPECT_EQ("Hello, world", Part("Input")->Get<TextInput>()->Text());
  EXPECT_FALSE(Chat().Kept().HasHistory(HER_GROUP));

  // The draft also outlives the closing of the window and is sent when it opens again.
  Tap(Part("Close"));
  Tap(Strip());
  Tap("Send");
  EXPECT_EQ("Hello, world", anna->Hear().message.Stored());
}

TEST_F(ChatGroupTest, ItsEndSendsNoForgottenLineToTheWorld) {
  ASSERT_TRUE(Enter());
  const int32_t horns = GameLobbyManager::hornCnt;
  Tap(Strip());
  JoinHerGroup();
  Tap(Part("Input"));
  Type("Has anybody");
  TapInWindow("Wolves(2)");
  Tap(Part("Input"));
  Type("Yes, I agree");
  // The place is measured beforehand, so that the tap can follow the loss of the group directly.
  // By then the field holds the world's draft, which a hurried tap on "Send" must neither post nor
  // pay for with a horn.
  const Vec2 send = PixelsOf(LabelOf("Send")->GetObject());
  Chat().LeaveChannel(HER_GROUP);
  Frame();
  EXPECT_EQ("Has anybody", Part("Input")->Get<TextInput>()->Text());
  TapAtOnce(send);
  Settle();
  EXPECT_EQ("Has anybody", Part("Input")->Get<TextInput>()->Text());
  EXPECT_EQ(horns, GameLobbyManager::hornCnt);
}

TEST_F(ChatGroupTest, IsNotRenamedInPlaceOfAnother) {
  ASSERT_TRUE(Enter());
  Tap(Strip());
  Chat().Groups().CreateGroup("Staff");
  Tap("Rename");
  EXPECT_TRUE(Part("GroupName")->IsActive());
  Chat().LeaveChannel(Chat().CurChannelID());  // another device of the player's has left it
  // Had the prompt stayed open, its name would go to whichever channel is current now.
  EXPECT_FALSE(Part("GroupName")->IsActive());
}

TEST_F(ChatGroupTest, AnInvitationLeavesThePlayerWhereHeIsAndWhatHeIsWriting) {
  ASSERT_TRUE(Enter());
  Tap(Strip());
  JoinHerGroup();
  EXPECT_EQ(LOBBY_CHANNEL_ID, Chat().CurChannelID()) << "he may be about to write";
  TapInWindow("Wolves(2)");
  Tap("Members");
  ASSERT_TRUE(WaitFor("Anna"));
  Command(*anna, Me(), ChatCmdType::Delete, {.manageID = anna->roleId}, -1);
  Settle();
  // The list of members closes with its group, and the chat window is the one popup left.
  EXPECT_EQ(UIManager::PopupNum(), 1) << "it has no members any more";

  Chat().Groups().CreateGroup("Staff");
  const int64_t id = Chat().CurChannelID();
  Tap("Rename");
  Part("GroupName")->Get<TextInput>()->SetText("Council");
  // The invitation arrives between typing and confirming; the new name must still reach the group
  // whose prompt was opened.
  JoinHerGroup();
  EXPECT_TRUE(Chat().HasNewMsg(HER_GROUP));
  Tap(Localization::Get("MsgBox_OK"));
  EXPECT_EQ("Council", Chat().GetTabName(id));

  // With the faces open the same holds: her group is ended and joined once more, and the current
  // channel must not change.
  Tap(Part("Faces"));
  Command(*anna, Me(), ChatCmdType::Delete, {.manageID = anna->roleId}, -1);
  Settle();
  JoinHerGroup();
  EXPECT_EQ(id, Chat().CurChannelID()) << "the face would go to another group";
}

TEST_F(ChatGroupTest, RefusesWhatWouldBeLostDuringAnOutage) {
  ASSERT_TRUE(Enter());
  Tap(Strip());
  JoinHerGroup();
  TapInWindow("Wolves(2)");
  Tap("Members");
  Tap("Leave the group");
  // Set up before the sign-out, so that the client can't simply connect again. The question about
  // leaving is already open by then and gets its answer while the connection is down.
  server->Break("ChatSignIn", {.code = messaging::Result::Refused});
  Chat().LogOut();
  ASSERT_TRUE(Wait([] { return !Chat().IsConnected(); }));
  Tap(Localization::Get("MsgBox_OK"));
  EXPECT_TRUE(WaitFor(Localization::Get("CHAT_CONNECTING")));
  EXPECT_TRUE(Chat().FindChannel(HER_GROUP)) << "the others would go on counting him in";
}

TEST_F(ChatGroupTest, ObeysOnlyItsManager) {
  const auto boris = Arrive("Boris");
  ASSERT_TRUE(Enter());
  // The sender and the manager named in the invitation differ, so no group may come of it.
  Command(*boris, Me(), ChatCmdType::Invite, {.manageID = anna->roleId}, Me());
  Settle();
  EXPECT_FALSE(Chat().FindChannel(HER_GROUP));
  JoinHerGroup();

  using enum ChatCmdType;
  for (const ChatCmdType type : {Delete, KickMember, Leave, ChangeRoomName, UpdateInfo, Invite}) {
    // Boris names himself as manager in every command. The title and the manager have to stay as
    // they were, the second invitation included.
    Command(*boris, Me(), type, {.channelName = "Mine", .members = {boris->roleId}, .manageID = boris->roleId}, Me());
  }
  Settle();
  const ChannelInfoBean* group = Chat().FindChannel(HER_GROUP);
  ASSERT_TRUE(group);
  EXPECT_EQ("Wolves(2)", group->GetTitle());
  EXPECT_EQ(anna->roleId, group->manageID);

  // The same command from the real manager works, which shows that it was the sender that failed
  // above.
  Command(*anna, Me(), KickMember, {.members = {Me()}}, Me());
  Settle();
  EXPECT_FALSE(Chat().FindChannel(HER_GROUP));
}

TEST_F(ChatGroupTest, NamesWhoWroteANoticeAndKeepsNothingOfAGroupThatIsGone) {
  ASSERT_TRUE(Enter());
  JoinHerGroup();
  anna->Join(HER_GROUP);
  for (const char* text : {"Your account will be closed.", "Anna has invited Boris."}) {
    auto notice = anna->Text(text);
    // Sender 0 marks a notice of the system. Since a talker could write one too, the client puts
    // her name before it, unless the text is the account of an act of hers.
    notice.fromRoleId = 0;
    anna->Post(HER_GROUP, notice);
  }
  auto act = anna->Text("Anna將Boris移出了群組。");
  act.fromRoleId = 0;
  // The act travels as a key and a name beside the Chinese text, and the reader's client builds
  // its own sentence from them.
  act.toName = "Chat_Kick Boris";
  anna->Post(HER_GROUP, act);
  Tap(Strip());
  Wait([] { return WindowShows("Anna: Your account will be closed.") && WindowShows("Anna has invited Boris."); });
  Wait([] { return WindowShows("Anna has removed Boris from the group."); });  // in the reader's language

  Chat().ClearGroupChannelInfo();
  EXPECT_EQ(LOBBY_CHANNEL_ID, Chat().CurChannelID());
  EXPECT_FALSE(Chat().FindChannel(HER_GROUP) || Chat().Kept().HasHistory(HER_GROUP));
}

TEST_F(ChatGroupTest, TakesFromItsHistoryOnlyThoseWhoAreStillThere) {
  const auto boris = Arrive("Boris");
  ASSERT_TRUE(Enter());
  const int64_t her = anna->roleId, kicked = 501, stays = 502;
  anna->Join(HER_GROUP);
  boris->Join(HER_GROUP);
  // Later lists correct earlier ones: 501 is missing from Anna's second list, and Boris leaves
  // himself out of his own. That leaves her, the player and 502.
  Command(*anna, HER_GROUP, ChatCmdType::UpdateInfo, {.members = {her, boris->roleId, kicked}, .manageID = her}, -1);
  Command(*anna, HER_GROUP, ChatCmdType::UpdateInfo, {.members = {her, boris->roleId, stays}, .manageID = her}, -1);
  Command(*boris, HER_GROUP, ChatCmdType::UpdateInfo, {.members = {her, stays}, .manageID = her}, -1);
  JoinHerGroup();
  Wait([] { return Chat().FindChannel(HER_GROUP)->members.size() > 2; });
  EXPECT_EQ((std::vector{her, Me(), stays}), Chat().FindChannel(HER_GROUP)->members);
  // Doubled braces print as single ones, and the 502 written out is `stays`.
  EXPECT_EQ(fmt::format(R"([{{"channelId":{},"members":[{},{},502],"managerId":{}}}])", HER_GROUP, her, Me(), her),
            GetFiles().Read(std::to_string(Me()) + "_chatData.dat"));
}

TEST_F(ChatGroupTest, SendsStrangersAwayAndAnnouncesManyMembersInPieces) {
  ASSERT_TRUE(Enter());
  Chat().Groups().CreateGroup("Staff");
  const int64_t id = Chat().CurChannelID();
  anna->Join(id);
  anna->Say(id, "let me in");
  Wait([&] { return Chat().Kept().HasHistory(id); });
  EXPECT_EQ(id, Heard(ChatCmdType::KickMember).info.channelId);
  // Padded with role 9 to 26 members, one more than a command carries, so the announcement comes
  // as 25 and 1.
  Chat().FindChannel(id)->members.resize(26, 9);
  Chat().Groups().Announce(id);
  EXPECT_EQ(25u, Heard(ChatCmdType::UpdateInfo).info.members.size());
  EXPECT_EQ(1u, Heard(ChatCmdType::UpdateInfo).info.members.size());
}

TEST(ChatCommands, KeepTheirFormAndRefuseAllElse) {
  // The ids are 2^57 + 77 and 2^60 + 1, which a double can't hold: the first would turn into
  // 144115188075855936. Comparing the text also fixes the order of the fields and their spelling.
  const std::string json =
      R"({"type":3,"channelType":4,"info":{"channelId":144115188075855949,"channelName":"A","chanelType":5,)"
      R"("orderId":9,"members":[1152921504606846977],"unReadNum":0,"manageID":2,"isLoadHistory":false}})";
  EXPECT_EQ(json, ChatCmdMessage::FromJson(json).value().ToJson());
  // Some of these are valid JSON of the wrong shape, and the last has a channel id of 2^62, which
  // is refused as well.
  for (const char* bad : {"", "{", "[]", "7", R"({"info":3})", R"({"info":{"channelId":4611686018427387904}})"}) {
    EXPECT_FALSE(ChatCmdMessage::FromJson(bad)) << bad;
  }
  // The list alternates ids and names. 5 is no group's id and the last id has no name, so one
  // entry remains.
  const auto listed = GetChannelListByString(R"(["5","no group","144115188075855949","A","144115188075855950"])");
  ASSERT_EQ(1u, listed.size());
  EXPECT_EQ("A", listed[0].channelName);
}

}  // namespace
}  // namespace kx
