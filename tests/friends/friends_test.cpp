/*
 * Plays friendship from both sides: the player acts through the client's windows, while Monty, a
 * second role, sends requests to the same server and reads its answers. Requests, acceptance,
 * blocking and removal go through the server, so the tests compare what both sides see afterwards.
 * Other tests push lists and changes straight into the client to fix their content and order.
 * Where the server's own answer could replace a pushed list, it is silenced first.
 */
#include <gmock/gmock.h>

#include "friends/FriendsManager.hpp"
#include "friends/PanelFriendsSelect.hpp"
#include "friends/PanelFriendsToSelect.hpp"
#include "mail/MailManager.hpp"
#include "mail/PanelMessages.hpp"
#include "protocol/lobby/push.hpp"
#include "tests/mail/social.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::push;
using namespace lobby::protocol::social;
using lobby::protocol::common::LobbyRequestRes;
using testing::ElementsAre;

struct FriendsTest : SocialTest {
  // Gives the server's code, which tells whether the request was passed on, was already waiting or
  // is unwelcome because of a block.
  int32_t MontyAsksForFriendship() {
    return MontyAsks<LobbyAddFriendByPushReq, LobbyRequestRes>({.targetRoleName = MyName()}).ret;
  }
  List<LobbyFriendResume> FriendsOfMonty() { return MontyAsks<LobbyFriendListReq, LobbyFriendListRes>({}).friendsList; }
  // The first "Add" belongs to the group with this object name and opens the input; the second
  // confirms what was typed.
  void Add(const std::string& group, const std::string& name) {
    Tap(Named(group)->FindDeep("Add"));
    Type(name);
    Tap("Add");
  }
  static std::vector<std::string> Names(const List<LobbyFriendResume>& players) {
    std::vector<std::string> names;
    for (const auto& player : players) names.push_back(player.name.Stored());
    return names;
  }
  // Reports a change for one player as the lobby would. With a retCode other than 0 the change was
  // refused and must not be applied.
  static void Change(int32_t flag, const LobbyFriendResume& player, int32_t retCode = 0) {
    Push<LobbyFriendRes>({retCode, flag, {{player.roleId, player}}});
  }
};

TEST_F(FriendsTest, AreAcceptedAndSeenOnlineAndLaterAway) {
  EXPECT_EQ(MontyAsksForFriendship(), server::FriendAsked);
  EXPECT_EQ(MontyAsksForFriendship(), server::AlreadyAsked);
  WaitForNews();
  ASSERT_TRUE(WaitFor("Monty would like to be your friend."));
  Pass(1);
  Picture("friends_banner");
  PanelMessages::Open()->SelectTab(PanelMessages::Tab::PushMsg);
  WaitFor("Accept");
  // The acceptance never reaches the server, and the answer that would tell what is still waiting
  // is lost too. Until one gets through, the client can't know the outcome, so it must not offer
  // the button again.
  server->Break("LobbyHandleAddFriendReq", {.loss = server::Trouble::Loss::Request});
  server->Break("LobbyPushInfoReq", {.loss = server::Trouble::Loss::Answer});
  Tap("Accept");
  Pass(15);
  EXPECT_FALSE(Shows("Accept"));
  server->Mend();
  // Once answers arrive again, the server still has the request, so the button has to come back.
  ASSERT_TRUE(WaitFor("Accept")) << "he neither has a friend nor can answer";
  Tap("Accept");
  ASSERT_TRUE(Wait([] { return FriendsManager::IsInFriendList("Monty"); }));
  Tap(Named("Close"));
  // The friendship holds on both sides: Monty's own list has the player, too.
  EXPECT_TRUE(FriendsOfMonty().First().online);

  Tap("Friends");
  // The first number counts friends who are online, the second all of them.
  ASSERT_TRUE(WaitFor("[1/1]"));
  EXPECT_TRUE(Shows("Online"));
  Tap(Named("Close"));
  server->Visit([&](server::World& world) {
    world.EndSession(monty->roleId);
    // The server keeps this time in milliseconds. 150 minutes are two and a half hours, and the
    // window shows the whole ones: 2.
    world.GetRole(monty->roleId).lastLoginTime -= 150 * 60'000;
  });
  Tap("Friends");
  ASSERT_TRUE(WaitFor("[0/1]"));
  EXPECT_TRUE(Shows("Offline") && Shows("2" + Localization::Get("Friends_Offline_Hours")));

  Tap("Monty");
  Tap("Remove");
  Tap("OK");
  EXPECT_TRUE(WaitFor("[0/0]"));
}

TEST_F(FriendsTest, AreAskedByNameAndMayEndOnTheBlackList) {
  Tap("Friends");
  ASSERT_TRUE(WaitFor(Localization::Get("FRIENDS_NONE")));
  Add("Friends_Group_Friend", "Nobody");
  ASSERT_TRUE(WaitFor("There is no commander of this name."));
  Add("Friends_Group_Friend", "Monty");
  ASSERT_TRUE(WaitFor("Your friend request is on its way."));
  Picture("friends_none");
  const int64_t request = MontyAsks<LobbyPushInfoReq, LobbyPushInfoRep>({}).lobbyPushInfoList.First().id;
  EXPECT_EQ((MontyAsks<LobbyHandleAddFriendReq, LobbyFriendRes>({.id = request}).retCode), 0);
  // Accepting uses the request up, so the same id is refused the second time.
  EXPECT_EQ((MontyAsks<LobbyHandleAddFriendReq, LobbyFriendRes>({.id = request}).retCode), server::NoPush);
  WaitForNews();
  ASSERT_TRUE(WaitFor("Monty is your friend now."));
  ASSERT_TRUE(WaitFor("[1/1]"));

  Tap("Monty");
  Tap("Block");
  Tap("OK");
  ASSERT_TRUE(WaitFor("[1]"));
  // Blocking ends the friendship for the other side as well, and Monty can't ask again while it
  // lasts.
  EXPECT_TRUE(FriendsOfMonty().IsEmpty());
  EXPECT_EQ(MontyAsksForFriendship(), server::Unwelcome);

  // Adding someone who is blocked asks first. After "Cancel" he must still be on the black list,
  // where the next steps find him.
  Add("Friends_Group_Friend", "Monty");
  Tap("Cancel");
  Tap("Blocked");
  Tap("Monty");
  EXPECT_FALSE(Shows("Write a mail"));
  Tap("Remove");
  Tap("OK");
  ASSERT_TRUE(WaitFor("[0]"));
  // Taking him off the black list doesn't make him a friend again, but he may ask once more.
  EXPECT_EQ(MontyAsksForFriendship(), server::FriendAsked);
}

TEST_F(FriendsTest, WhomThePlayerBlocksStaysBlockedWhenAnOlderListComesLate) {
  FriendsManager::RequestAddFriend("Monty");
  ASSERT_TRUE(WaitFor("Your friend request is on its way."));
  const int64_t request = MontyAsks<LobbyPushInfoReq, LobbyPushInfoRep>({}).lobbyPushInfoList.First().id;
  EXPECT_EQ((MontyAsks<LobbyHandleAddFriendReq, LobbyFriendRes>({.id = request}).retCode), 0);
  Tap("Friends");
  ASSERT_TRUE(WaitFor("[1/1]"));
  // Holds back the answer to a list request, so that it arrives after the block although it was
  // asked for before. Taking it over would turn Monty back into a friend.
  const uint32_t list = AskSlowly<LobbyFriendListReq>("LobbyFriendListReq");
  Tap("Monty");
  Tap("Block");
  Tap("OK");
  ASSERT_TRUE(WaitFor("[1]"));
  ASSERT_TRUE(WaitForAnswerTo(list));
  EXPECT_TRUE(FriendsManager::IsInBlack("Monty"));
  EXPECT_FALSE(FriendsManager::IsInFriendList("Monty"));
}

TEST_F(FriendsTest, FollowTheChangesThatTheLobbyReports) {
  const LobbyFriendResume ann{.roleId = 1, .name = "Ann"}, bob{.roleId = 2, .name = "Bob", .online = false};
  // Starts with Cy as a friend and both others blocked. Befriending has to move Ann and Bob from
  // one list to the other, not just copy them.
  Push<LobbyFriendListRes>({.friendsList = {{.roleId = 3, .name = "Cy"}}, .blackList = {ann, bob}});
  Change(LobbyFriendRes::BEFRIENDED, ann);
  Change(LobbyFriendRes::BEFRIENDED, bob);
  // A second report about the same role updates Bob's entry and must not add another.
  Change(LobbyFriendRes::BEFRIENDED, {.roleId = 2, .name = "Bob", .lastLoginTime = 5, .online = false});
  Change(LobbyFriendRes::BLACK_LISTED, ann, server::TooManyContacts);
  // Ann stands before Cy though she was added later, and Bob comes last because he is offline. The
  // refused block has left Ann where she was.
  EXPECT_THAT(Names(FriendsManager::FriendList()), ElementsAre("Ann", "Cy", "Bob"));
  EXPECT_TRUE(FriendsManager::BlackList().IsEmpty());
  EXPECT_EQ(FriendsManager::GetOnlineCount(), 2);
  // Names are compared with their case.
  EXPECT_FALSE(FriendsManager::IsInFriendList("ann"));
  EXPECT_TRUE(WaitFor("There is no room left on the list."));
}

TEST_F(FriendsTest, WereHereJustNowWhenTheDevicesClockIsSlow) {
  Tap("Friends");
  WaitFor("[0/0]");
  // Here the time is in seconds. It lies an hour ahead of the device's clock, so the time since
  // then is -3600 seconds, which must show as 0 minutes.
  const int64_t soon = ToUnixMilliseconds(Clock::UtcNow()) / 1000 + 3600;
  Push<LobbyFriendListRes>({.friendsList = {{.roleId = 3, .name = "Cy", .lastLoginTime = soon, .online = false}}});
  EXPECT_TRUE(WaitFor("0" + Localization::Get("Friends_Offline_minutes")));
}

TEST_F(FriendsTest, AreShownAsTheyWroteTheirNames) {
  Tap("Friends");
  WaitFor("[0/0]");
  // Both the name and the alliance hold characters that could be read as markup. They have to
  // appear as they were written, tag included.
  List<LobbyFriendResume> many = {{.roleId = 1, .name = "##OK", .head = "role_icon_2", .gangName = "[ff0000]Staff"}};
  // Friends 4 to 11 are offline for i * i * 1500 seconds, from 6 hours 40 minutes up to a little
  // over 50 hours, which gives the picture a spread of times. Those with an odd number have an
  // alliance.
  for (int i = 2; i < 12; ++i) {
    many.Add({i, fmt::format("Commander{}", i), fmt::format("role_icon_{}", i), 0, i % 2 ? "Desert Rats" : "",
              ToUnixMilliseconds(Clock::UtcNow()) / 1000 - i * i * 1500, i < 4});
  }
  Push<LobbyFriendListRes>({.friendsList = many});
  Tap("##OK");
  EXPECT_TRUE(Shows("<[ff0000]Staff>"));
  EXPECT_TRUE(Shows("Private chat"));
  EXPECT_FALSE(Shows("Invite to alliance"));
  Picture("friends_many");
  // Escape closes the menu of the one friend and leaves the list below it open.
  Key("Escape");
  EXPECT_FALSE(Shows("Private chat"));
  EXPECT_TRUE(Shows("Commander2"));
}

TEST_F(FriendsTest, ArePickedForAMail) {
  // The server stays silent on this request, so its own empty list can't replace the pushed one.
  server->Break("LobbyFriendListReq", {.isSilent = true});
  Push<LobbyFriendListRes>({.friendsList = {{.roleId = 1, .name = "Ann", .head = "role_icon_2"}}});
  MailManager::SendPersonalMail();
  Tap(Named("Pick"));
  ASSERT_TRUE(WaitFor("Ann"));
  Frame(10);
  Picture("friends_picker");
  Tap("Ann");
  EXPECT_EQ(Named("Receiver")->Get<TextInput>()->Text(), "Ann");
}

TEST_F(FriendsTest, MembersOfTheAllianceArePicked) {
  server->Break("LobbyGangMemberListReq", {.isSilent = true});
  // The members come in the wrong order on purpose: the list must sort by duty, with 1 above 3.
  const LobbyGangMemberListRes::Data alliance = {
      "Rats", {{.roleId = 7, .name = "Third", .duty = 3}, {.roleId = 8, .name = "First", .duty = 1}}};
  int64_t id = 0;
  PanelFriendsToSelect::Open()->SetData({nullptr, [&](auto&, int64_t picked) { id = picked; }},
                                        PanelFriendsToSelect::Show_Gang);
  // The members arrive after the window has opened, so it has to fill itself when they come.
  Push<LobbyGangMemberListRes>(alliance);
  Tap("Third");
  EXPECT_EQ(id, 7);
  EXPECT_FALSE(UIManager::Popuping());

  std::string name;
  // This picker is a flat panel and no popup, so the test keeps its own reference to it.
  const auto flat = UIManager::AddFlatPanel(UIManager::Instance()->_anchorRight, "Panels", "panelFriendsSelect");
  UIManager::SetDepth(flat, 14);
  flat->Get<PanelFriendsSelect>()->SetData({nullptr, [&](const std::string& picked) { name = picked; }});
  Frame(2);
  Push<LobbyGangMemberListRes>(alliance);
  // Finds the header beside the panel's last button, which opens the group of the alliance.
  Tap(flat->AllBelow<Button>().back()->GetObject().Parent()->Find("Header"));
  Frame(10);
  EXPECT_LT(PixelsOf(LabelOf("First")->GetObject()).y, PixelsOf(LabelOf("Third")->GetObject()).y);
  Tap("First");
  EXPECT_EQ(name, "First");
  // The reference turns false once its object is destroyed: picking a name closes the panel.
  EXPECT_FALSE(flat);
}

}  // namespace
}  // namespace kx
