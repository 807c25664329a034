// The home screen of the lobby, through the whole client.

#include "alliance/PanelLobbyManageGang.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "engine/device/device.hpp"
#include "lobby/LobbyLinks.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "lobby/battle/PanelBattleListItem.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "protocol/lobby/common.hpp"
#include "resources/Localization.hpp"
#include "server/world.hpp"
#include "store/PanelGiftCode.hpp"
#include "tests/app/client.hpp"
#include "tests/server/player.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using lobby::protocol::common::RemindKey;
using lobby::protocol::login::LobbySynRoleInfoRep;
using testing::HasSubstr;

// Each test begins in the lobby of a freshly started server. Replies can reach the client in two
// ways: `Hear` hands one to the socket code directly, while changes made through `server->Visit`
// arrive only when the server sends them, so those need a wait.
struct HomeTest : ClientTest {
  void SetUp() override {
    StartServer(server::Options{}.settings);
    ASSERT_TRUE(EnterLobby());
    // Pages are recorded instead of opened. Only the last address is kept.
    World::Current().Service<Device>().browser = [this](const std::string& url) { visited = url; };
    Settle();
  }
  // Windows and drawers move over several frames, so a look or a tap right after the press could
  // meet them halfway.
  void Settle() { Frame(15); }

  void TapAt(Vec2 pixels) {
    Tap(pixels);
    Settle();
  }

  // The instance is looked up again at each call, so no test holds on to an old home screen.
  static Ref<Object> Home() { return &PanelGameLobby::Instance()->GetObject(); }
  /// The tables put a number before the names of some buttons.
  static Ref<Object> Find(const std::string& name) {
    // A short name is matched by its ending first: "btMail" would find "1_btMail". A name that no
    // button ends with, such as "Strip" if it has no number, is searched for among all objects
    // below the screen. The result can be empty, which is why a caller may assert it before
    // tapping.
    for (const auto& button : Home()->AllBelow<Button>(true)) {
      if (button->GetObject().name.ends_with("_" + name)) return &button->GetObject();
    }
    return Home()->FindDeep(name);
  }
  /// The template of the popup that is open; empty without one.
  static std::string Popup() {
    // Clones carry a suffix, so "panelMessages(Clone)" is cut to "panelMessages". A name without a
    // bracket stays whole, because `find` then gives `npos` and `substr` takes everything.
    for (const auto& panel : UIManager::Instance()->_anchorCenter->Children()) {
      if (UIManager::PopupAround(*panel)) return panel->name.substr(0, panel->name.find('('));
    }
    return {};
  }
  /// Makes the lobby say something about the role.
  void Hear(const LobbySynRoleInfoRep::Data& reply) {
    // The reply goes in as if it had come over the network. The server's own world doesn't change,
    // so client and server may disagree afterwards.
    SocketWorker::ProcessProtocol(kxio::Encode(reply).Used(), LobbySynRoleInfoRep::PROTOCOL_TYPE);
    Settle();
  }

  // The address last handed to the browser; empty until a page is opened.
  std::string visited;
};

TEST_F(HomeTest, EveryButtonLeadsSomewhere) {
  LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step4);  // beginners aren't offered an alliance
  // The notice button is shown only while the lobby reminds of a message, so the reminder has to
  // be set before the button can be tried.
  server->Visit(
      [](server::World& world) { world.reminders[world.roles.begin()->first][RemindKey::MessageNotice] = true; });
  ASSERT_TRUE(WaitLong([] { return Find("6_messageNotice")->IsActiveSelf(); }));
  Settle();
  const std::pair<const char*, const char*> cases[] = {{"1_btMission", "panelDayMissions"},
                                                       {"2_btOfficer", "PanelOfficer"},
                                                       {"3_btTech", "PanelTechAndPolicy"},
                                                       {"4_btPolicy", "PanelTechAndPolicy"},
                                                       {"5_btGang", "panelJoinGangMessageBox"},
                                                       {"6_btBag", "panelBaggage"},
                                                       {"7_btGameStore", "PanelGameStore"},
                                                       {"8_btAchievement", "panelAchievements"},
                                                       {"9_btLobbyRank", "PanelLobbyRank"},
                                                       {"1_btMail", "panelMessages"},
                                                       {"3_btHistory", "panelBattlefieldHistory"},
                                                       {"1_btGift", "PanelEvents"},
                                                       {"2_btReward", "PanelEvents"},
                                                       {"sevendays", "panelSevenDayActive"},
                                                       {"5_btGiftCode", "panelGiftCode"},
                                                       {"6_messageNotice", "panelMessages"},
                                                       {"roleHead", "PanelCharacterInfo"},
                                                       {"roleMedals", "PanelCharacterInfo"},
                                                       {"1_btVip", "PanelCharacterInfo"},
                                                       {"Money", "panelExchangeGold"},
                                                       {"Diamonds", "PanelGameStore"},
                                                       {"Strip", "panelNewChat"}};
  // The windows are opened one after another on the same screen, so each has to be closed before
  // the next button can be reached.
  for (const auto& [button, panel] : cases) {
    ASSERT_TRUE(Find(button)) << button;
    Tap(Find(button));
    // Some windows open only when an answer has come; asking for the popup earlier could find
    // none.
    ASSERT_TRUE(Wait([] { return !UIManager::IsWaiting(); })) << button;
    // Case is ignored because the templates aren't spelled alike: "PanelEvents" in this table is
    // "panelEvents" in the test of the notice.
    EXPECT_TRUE(EqualsIgnoringCase(Popup(), panel)) << button << " opens " << Popup();
    while (UIManager::Popuping()) UIManager::RemovePopupPanel();
    Frame();
  }
}

// The first tab is filled normally, then the answer for the second is lost. The old list must
// vanish even though nothing can replace it yet, and agreeing to the box must fetch the right one.
TEST_F(HomeTest, ATabWhoseListIsLostShowsNoOtherAndFillsLater) {
  Tap(Find("8_btAchievement"));
  ASSERT_TRUE(WaitFor("Brick by brick (1/3)"));
  server->Break("LobbyAchievementCategorizedReq", {.loss = server::Trouble::Loss::Answer});
  Tap(Localization::Get("ACHIEVEMENT_GANG_TAB"));
  ASSERT_TRUE(WaitFor(Localization::Get("MESSAGEBOX_YES")));
  EXPECT_FALSE(Shows("Brick by brick (1/3)"));
  // Empty options end the trouble, so the request that is repeated by the next tap gets its
  // answer.
  server->Break("LobbyAchievementCategorizedReq", {});
  Tap(Localization::Get("MESSAGEBOX_YES"));
  EXPECT_TRUE(WaitFor("Side by side (1/3)"));
}

TEST_F(HomeTest, TellsOfAHigherVipLevelAndOfMorePaid) {
  // The columns are VIP level, amount paid and whether a box is expected. The first 5 passes
  // silently, and so does the same 5 again. Going from 5 to 9 is told, and so is level 0 to 1
  // although the amount stays at 9.
  const std::tuple<int32_t, int32_t, bool> replies[] = {{0, 5, false}, {0, 5, false}, {0, 9, true}, {1, 9, true}};
  for (const auto& [vip, paid, isTold] : replies) {
    Hear({.level = 1, .vip = vip, .costPrice = paid});
    EXPECT_EQ(isTold, UIManager::Popuping()) << vip << " " << paid;
    // The amount is taken over whether or not the player is told; the next row is compared with
    // it.
    EXPECT_EQ(paid, GameLobbyManager::costPrice);
    while (UIManager::Popuping()) UIManager::RemovePopupPanel();
  }
}

TEST_F(HomeTest, ShowsTheRoleAsTheLobbyHasIt) {
  EXPECT_TRUE(Shows(GameLobbyManager::RoleData.roleName.Get()));
  Hear({.gem = 1234, .money = 5678, .crystal = 1000, .level = 3, .vip = 2, .curExp = 50, .maxExp = 200});
  for (const char* text : {"1234", "5678", "1000", "50/200"}) EXPECT_TRUE(Shows(text)) << text;
  // A reply with a nonzero `retCode` is a refusal, so its 9 must not replace the 1234 from before.
  Hear({.retCode = 7, .gem = 9});
  EXPECT_TRUE(Shows("1234")) << "what was refused changes nothing";
}

TEST_F(HomeTest, ShowsANameAsItWasWritten) {
  // These names could be mistaken for something other than plain text. If the bracket in the
  // second were read as a colour, the label would say just "System", which the second half of the
  // check rules out.
  for (const char* name : {"##OK", "[ff0000]System", R"(@@{"mainKey":"##OK"})"}) {
    GameLobbyManager::ChangeRoleName(name);
    EXPECT_TRUE(Shows(name) && !Shows("System")) << name;
  }
}

TEST_F(HomeTest, WindowsAndDrawersKeepTouchesFromTheLobby) {
  Tap("Gift code");
  Wait([] { return !UIManager::IsWaiting(); });
  const auto text = LabelOf(Localization::Get("GiftCode_Share"));
  // The label itself does nothing when pressed. What matters is that the touch ends at the window
  // and doesn't go through to the battle card below, which would bring up "Back to headquarters".
  Tap(&text->GetObject());
  Settle();
  EXPECT_FALSE(Shows("Back to headquarters")) << "the card behind it was pressed";
  UIManager::RemovePopupPanel();

  // The position is taken before the drawer opens, and pressed as a bare point afterwards. If the
  // drawer let the touch through, the history window would open.
  const Vec2 history = PixelsOf(*Find("3_btHistory"));
  Tap(Find("2_btFriends"));
  Settle();
  TapAt(history);
  EXPECT_EQ(Popup(), "");
}

// The size is set in the constructor because it runs before `SetUp`, where the client enters the
// lobby. Setting it later would leave the screen laid out for the usual size.
struct NarrowHomeTest : HomeTest {
  NarrowHomeTest() { width = 1024, height = 768; }
};

TEST_F(NarrowHomeTest, CardsAndTheWayBackLeaveItsButtonsFree) {
  server->Visit(
      [](server::World& world) { world.reminders[world.roles.begin()->first][RemindKey::MessageNotice] = true; });
  ASSERT_TRUE(WaitLong([] { return Find("6_messageNotice")->IsActiveSelf(); }));
  // The two kinds of cards are laid out separately, so every button is tried with each of them.
  for (const int32_t type : {PanelGameLobbyReturnBtn::GangBattle, PanelGameLobbyReturnBtn::RoleBattle}) {
    PanelGameLobbyReturnBtn::Instance()->LoacationCardMenu(type);
    Pass(1);
    Picture("home_narrow" + std::to_string(type));
    for (const auto& button : Home()->AllBelow<Button>())
      EXPECT_TRUE(CanTap(&button->GetObject())) << type << " " << button->GetObject().name;
  }

  GameLobbyManager::RoleData.gangId = 1;  // rooms are for members of alliances
  Tap("Choose a battle");
  ASSERT_TRUE(WaitFor("Open a room"));
  Settle();
  Picture("home_narrow_battles");
  // Both rectangles are measured relative to the same object; otherwise their x values couldn't be
  // compared. The right edge of the way back must lie strictly left of the room button, so even
  // touching edges fail.
  const Object& screen = *UIManager::Instance()->_anchorCenter;
  const Rect back = *BoundsOf(*UIManager::Instance()->GetObject().FindDeep("btReturn"), screen, false);
  const Rect room = *BoundsOf(*UIManager::Instance()->GetObject().FindDeep("btRoom"), screen, false);
  EXPECT_LT(back.x + back.width, room.x);
}

TEST_F(HomeTest, ShowsNoBattleThatTheLobbyHasNotOffered) {
  WaitFor("Choose a battle");
  // The server goes away only after the lobby is shown, so the battle screen opens with no one to
  // fill its list. It must then be empty rather than hold placeholder entries.
  server = nullptr;
  Tap("Choose a battle");
  WaitFor("Back to headquarters");
  Picture("battles_without_a_server");
  EXPECT_FALSE(World::Current().First<PanelBattleListItem>());
}

TEST_F(HomeTest, TellsWhenTheRolesAllianceChanges) {
  // No `gangId` is given, so it is 0 and equals what the client already had. Only a change of that
  // number opens a box.
  Hear({.state = 1});
  EXPECT_EQ(Popup(), "") << "it has none, as before";
  EXPECT_TRUE(Shows("Join one!"));
  Hear({.state = 1, .gangId = 5, .gangName = "Otters"});
  EXPECT_FALSE(Shows("Join one!"));
  EXPECT_TRUE(Find("5_btGang")->IsActive());
  // Alliance 5 exists only in the reply fed to the client. The server has no such alliance to
  // describe, so its answer is withheld and the window has to open without it.
  server->Break("LobbySelfGangInfoReq", {.isSilent = true});
  Tap("OK");
  EXPECT_TRUE(Wait(&PanelLobbyManageGang::IsOpened));
  UIManager::RemovePopupPanel();
  // The alliance number falls from 5 back to 0, which is told as a loss of membership.
  Hear({.state = 1});
  EXPECT_THAT(WaitForBox(), HasSubstr("You are no longer a member"));
}

TEST_F(HomeTest, OpensTheAllianceOnceTheLobbyHasAnswered) {
  LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step4);  // beginners aren't offered an alliance
  // The handler is called directly, and the popup is checked before another frame runs: the window
  // may not open until the answer is there. A later reply about the role must not open it again.
  PanelGameLobby::OnGang();
  EXPECT_EQ(Popup(), "");
  ASSERT_TRUE(Wait([] { return Popup() == "panelJoinGangMessageBox"; }));
  UIManager::RemovePopupPanel();
  Hear({});
  EXPECT_EQ(Popup(), "") << "only once";
}

TEST_F(HomeTest, RedPointsFollowTheLobby) {
  // Several reasons can share a button: mail and battle history both mark "1_btMail". Achievements
  // are marked on "9_btMore", the button that opens the menu.
  const std::pair<int32_t, const char*> cases[] = {{RemindKey::Gang, "5_btGang"},
                                                   {RemindKey::GangApproval, "5_btGang"},
                                                   {RemindKey::Officer, "2_btOfficer"},
                                                   {RemindKey::Bag, "6_btBag"},
                                                   {RemindKey::Mail, "1_btMail"},
                                                   {RemindKey::BattleHistory, "1_btMail"},
                                                   {RemindKey::MissionReward, "1_btMission"},
                                                   {RemindKey::DailyReward, "2_btReward"},
                                                   {RemindKey::Tech, "3_btTech"},
                                                   {RemindKey::Policy, "4_btPolicy"},
                                                   {RemindKey::Achievement, "9_btMore"}};
  for (const auto& [key, button] : cases) {
    for (const bool isOn : {true, false}) {
      // The map holds a single key, so no other reason can light the same button. Each key is
      // switched on and then off, since a point that never goes out would be just as wrong.
      Map<int32_t, bool> map;
      map.Set(key, isOn);
      GameLobbyManager::OnRemindMapChange(map);
      EXPECT_EQ(Find(button)->Find("pad")->IsActiveSelf(), isOn) << key;
    }
  }
  // One of two reasons is enough, whatever their order.
  Map<int32_t, bool> map;
  map.Set(RemindKey::GangApproval, true);
  // If each key simply set the point in turn, this false one could put out what the approval had
  // lit.
  map.Set(RemindKey::Gang, false);
  GameLobbyManager::OnRemindMapChange(map);
  EXPECT_TRUE(Find("5_btGang")->Find("pad")->IsActiveSelf());
}

TEST_F(HomeTest, ANoticeStaysAwayOnceItWasRead) {
  // The part before the bar is what appears on the home screen and can be pressed.
  server->Visit([](server::World& world) { world.versionNotice = "Back at noon|more of it"; });
  ASSERT_TRUE(WaitLong([] { return Shows("Back at noon"); }));
  Tap("Back at noon");
  EXPECT_EQ(Popup(), "panelEvents");
  const double since = World::Current().GameTime();
  // The notice stays set on the server, so it must stay hidden because it was read, not because
  // the lobby stopped sending it.
  EXPECT_TRUE(WaitLong([&] { return World::Current().GameTime() - since > 15; })) << "the lobby has said it again";
  EXPECT_FALSE(Shows("Back at noon"));
}

TEST_F(HomeTest, TheMenuSlidesInAndOut) {
  const auto button = Find("9_btMore");
  // The menu is looked up by its full path each time it is asked for.
  const auto menu = [] {
    return World::Current().FindShown("UI Root (2D)/UI Camera/AnchorRight/panelOptionAndOther(Clone)");
  };
  // The comparison is exact, so it holds only when the slide has ended. Hence the `Settle` before
  // each look.
  const auto isIn = [&] { return menu()->Position().x == -200; };
  Tap(button);
  Settle();
  EXPECT_TRUE(isIn());
  EXPECT_TRUE(Shows("Version V1.0.0 HD"));
  TapAt({1180, 640});
  EXPECT_TRUE(isIn()) << "a press on it";
  TapAt({500, 100});
  EXPECT_FALSE(isIn()) << "a press beside it";

  const std::pair<const char*, const char*> pages[] = {
      {"Questions", "/pages/help.html"}, {"Headlines", "/pages/news.html#latest"}, {"Our page", "/pages/news.html"}};
  for (const auto& [entry, page] : pages) {
    // Without this the third entry could pass on the address left by the second, since
    // "/pages/news.html#latest" contains "/pages/news.html".
    visited.clear();
    Tap(button);
    Settle();
    Tap(entry);
    Settle();
    EXPECT_THAT(visited, HasSubstr(page)) << entry;
    EXPECT_FALSE(isIn()) << entry;
  }
}

TEST_F(HomeTest, RemindsToBindTheAccount) {
  EXPECT_FALSE(Shows("Account"));
  server->Visit([](server::World& world) {
    // The assignment replaces all reminders of the role with these two. Each must show in its own
    // way: one as the account button, the other as a message.
    world.reminders[world.roles.begin()->first] = {{RemindKey::BindAccount, true}, {RemindKey::NoNewBattle, true}};
  });
  GameLobbyManager::ToggleSyncPool(true);
  EXPECT_TRUE(WaitFor("Account"));
  EXPECT_TRUE(WaitFor("No new battle can begin right now. Please try again later."));
  Picture("home_account");
}

TEST_F(HomeTest, ShowsRewardedDiamondsAtOnce) {
  // The second player is needed for his role number, from which the gift code below is made.
  server::Player other{*server};
  other.SignIn("D@other");
  ASSERT_TRUE(Wait(&LobbyLinks::HasReward));
  LobbyLinks::OpenSocialPage(*PanelGameLobby::Instance());
  EXPECT_TRUE(WaitFor("550"));
  Tap(Find("5_btGiftCode"));
  ASSERT_TRUE(Wait([] { return CanTap("Redeem"); }));
  // For a role number of 12 the code would be "IRON-12". Redeeming it takes the amount shown from
  // 550 to 600, without the player leaving the lobby.
  World::Current().First<PanelGiftCode>()->GetObject().Below<TextInput>()->SetText("IRON-" +
                                                                                   std::to_string(other.roleId));
  Tap("Redeem");
  EXPECT_TRUE(WaitFor("600"));
}

}  // namespace
}  // namespace kx
