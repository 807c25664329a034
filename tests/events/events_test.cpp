// Events, announcements and rank lists of the lobby, through the whole client.

#include "tests/events/events.hpp"

#include "config/kinds.hpp"
#include "engine/device/device.hpp"
#include "events/DeadlineMissionManager.hpp"
#include "events/check_in/PanelDailyCheckIn_Item.hpp"
#include "events/gifts/GiftBagPage.hpp"
#include "events/gifts/PanelEventsGiftStore.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "protocol/lobby/ranklist.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/codes.hpp"
#include "server/lobby/goods.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "store/gifts/PanelGiftStoreItemDetail.hpp"
#include "store/gifts/gift_bags.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "tests/app/client.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/server/player.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using lobby::protocol::battle::LobbyVersionNoticeRes;
using lobby::protocol::ranklist::LobbyGangRanklistRep;
using testing::ElementsAre;

struct EventsTest : WithEvents<ClientTest> {
  void SetUp() override {
    // A failed ASSERT in SetUp keeps the test's body from running, so the tests can rely on being
    // in the lobby.
    OneTime::PassMidnight();
    ASSERT_TRUE(EnterLobby());
  }

  // Opens the window when it isn't there yet and otherwise switches tabs within it, so tests can
  // call this several times in a row. Settle then waits for the page's requests.
  void OpenTab(const std::string& caption) {
    if (!PanelEvents::Instance()) Tap("Events");
    Tap(caption);
    Settle();
  }
  // Days count from 1 here but items from 0. The events window must be open.
  static Ref<Object> Day(size_t day) {
    return &PanelEvents::Instance()->GetObject().AllBelow<PanelDailyCheckIn_Item>().at(day - 1)->GetObject();
  }
  // Reads the mark on the home screen's own button, which also works while the events window lies
  // above it.
  static bool HomeShowsRed() {
    return PanelGameLobby::Instance()->GetObject().FindDeep("1_btGift")->FindDeep("pad")->IsActiveSelf();
  }
  /// A first purchase with money brings a VIP level, which is told once the goods were taken.
  void CloseVipWindow() {
    // The window comes some time after the purchase, hence the long wait. If it fails, the helper
    // returns before it removes a popup that might be another one.
    ASSERT_TRUE(WaitLong([] { return UIManager::TopPopup()->name.starts_with("panelVipLevelUp"); }));
    UIManager::RemovePopupPanel();
  }
  /// Looks at every tab.
  void ReadAll() {
    OpenTab("Check-in");
    for (const auto& tab : UIManager::TopPopup()->AllBelow<EventTab>()) {
      Tap(&tab->GetObject());
      Settle();
    }
  }
};

TEST_F(EventsTest, ShowSalesThatAreToldAfterTheWindowHasOpened) {
  // Without known sales the window opens with no such tab. The request is sent with the window
  // already open, so the tab has to be added to it.
  TechAndPolicyManager::Clear();
  OpenTab("Check-in");
  EXPECT_FALSE(Shows("Card sale"));
  TechAndPolicyManager::SendGetSaleOrFreeLimitInfos(SaleOrFreeLimiteMsgType::All, false);
  EXPECT_TRUE(WaitFor("Card sale"));
}

TEST_F(EventsTest, CheckInOnceADay) {
  // Looking at the tabs first takes away the red points that go by being seen. What is still red
  // afterwards is red because a check-in is due.
  ReadAll();
  OpenTab("Check-in");
  EXPECT_TRUE(IsRed("Check-in") && HomeShowsRed());
  EXPECT_TRUE(Shows("Tap the golden day to check in. Days with a VIP level bring more from that level on."));
  Picture("check_in");
  Tap(Day(2));
  EXPECT_TRUE(WaitFor("Food")) << "only the day that is due checks in";
  // A tap near the edge of the screen puts away what day 2 showed, so that it doesn't cover day 1.
  Tap(Vec2{5, 400});

  Tap(Day(1));
  EXPECT_THAT(TakeReceived(), ElementsAre(ShowInfo{Good::GOLD, 100}));
  EXPECT_FALSE(IsRed("Check-in") || HomeShowsRed());
  // A second tap on the same day must not pay: gold stays at 10'100, the 10'000 from before plus
  // 100 for day 1, and no window opens above the events.
  Tap(Day(2));
  Settle();
  EXPECT_EQ(Owned(Good::GOLD), 10'100);
  EXPECT_EQ(UIManager::PopupNum(), 1);
  EXPECT_TRUE(Shows("You have checked in today. Days with a VIP level bring more from that level on."));
  Picture("checked_in");

  // The client starts anew on the same day, with the check-in already done, and the home screen
  // must stay without a red point.
  Start();
  ASSERT_TRUE(WaitForLobby());
  OpenTab("Check-in");
  EXPECT_FALSE(HomeShowsRed()) << "what was seen is remembered";
}

// As a member, newcomer is built before SetUp signs in and lives until the test is over.
struct BeginnersEventsTest : EventsTest {
  Newcomer newcomer;
};

TEST_F(BeginnersEventsTest, OpenByThemselvesOnceADayLater) {
  EXPECT_FALSE(PanelEvents::Instance());
  LobbyGuideManager::Instance()->SetGuideStep(0xFFFF);
  int goneOn = 0;
  // The callback tells when the events are done with. It must wait while the window is open, so
  // goneOn is still 0 below.
  UIManager::ShowEvents({nullptr, [&] { ++goneOn; }});
  PanelEvents::SendLobbyVersionNoticeReq(false);  // as after each sign-in; this reply comes first
  ASSERT_TRUE(WaitFor("Days checked in"));
  EXPECT_TRUE(Shows("For newcomers"));
  // One announcement makes one tab, even if more than one reply has brought it.
  EXPECT_EQ(std::ranges::count(ShownTexts(), "Welcome, commander"), 1);
  EXPECT_EQ(goneOn, 0);
  CloseWindow();
  UIManager::ShowEvents({nullptr, [&] { ++goneOn; }});
  // Closing the window made the first call. The second ShowEvents on the same day opens nothing
  // and calls back at once, which makes two.
  EXPECT_EQ(goneOn, 2);
  EXPECT_FALSE(PanelEvents::Instance());
}

TEST_F(EventsTest, AnnouncementsAreReadAndPayOnce) {
  std::string visited;
  // Takes the place of the real browser, so the test can read the address that the link opens.
  World::Current().Service<Device>().browser = [&](const std::string& url) { visited = url; };
  OpenTab("About this server");
  // The tab that was opened counts as read, while the other announcement keeps its red point until
  // it is looked at.
  EXPECT_FALSE(IsRed("About this server") || Shows("Collect"));
  EXPECT_TRUE(IsRed("Welcome, commander"));
  Tap(UIManager::TopPopup()->FindDeep("right")->FindDeep("Text"));
  EXPECT_THAT(visited, testing::EndsWith("/pages/news.html"));
  Picture("announcement_link");

  OpenTab("Welcome, commander");
  EXPECT_FALSE(IsRed("Welcome, commander"));
  Picture("announcement");
  // A refusal must leave the button usable: the same "Collect" is tapped again once the empty
  // trouble has lifted the first.
  server->Break("LobbyCollectVersionNoticeReq", {.code = server::OfferIsOver});
  Tap("Collect");
  ASSERT_TRUE(WaitFor("That is no longer on offer."));
  server->Break("LobbyCollectVersionNoticeReq", {});
  Tap("Collect");
  ASSERT_TRUE(Wait([] { return GameLobbyManager::RoleData.gem == 520; }));
  EXPECT_EQ(GameLobbyManager::hornCnt, 22);
  // In the open page the button stays but is disabled; after the window is opened again it is
  // gone.
  EXPECT_FALSE(LabelOf("Collect")->GetObject().Above<Button>()->IsEnabled());
  CloseWindow();
  OpenTab("Welcome, commander");
  EXPECT_FALSE(Shows("Collect"));
}

TEST_F(EventsTest, HornsFromALostAnswerAreCountedOnce) {
  OpenTab("Welcome, commander");
  // The request reaches the server, which pays, but its answer is lost. The client sees a timeout
  // and has to learn of the goods in another way.
  server->Break("LobbyCollectVersionNoticeReq", {.loss = server::Trouble::Loss::Answer});
  Tap("Collect");
  ASSERT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
  Tap("OK");
  ASSERT_TRUE(Wait([] { return GameLobbyManager::RoleData.gem == 520; }));
  // Leaves time for a late update that could add the horns again. The total must be 22, the same
  // as in the test above, where the answer arrived.
  Pass(3);
  EXPECT_EQ(GameLobbyManager::hornCnt, 22);
}

TEST_F(EventsTest, TheListOfAnnouncementsShowsTheLatestReply) {
  Tap("Mail");
  Tap(Localization::Get("MESSAGES_ANNOUNCEMENTS"));
  ASSERT_TRUE(WaitFor("About this server"));
  Picture("announcements");
  Tap("Collect");
  Settle();
  // Going to the other announcement and back draws the page anew, which must remember that the
  // goods were taken.
  Tap("About this server");
  Tap("Welcome, commander");
  EXPECT_FALSE(Shows("Collect"));

  // Five of every good in the tables make the longest possible row of kinds beside the button.
  Map<int32_t, int32_t> allGoods;
  for (const path::Goods& goods : ResourceLoader::ConfigSets().GetConfig<path::TGoods>()) allGoods.Set(goods.id, 5);
  // The reply replaces the whole list instead of adding to it. The text of "New", which has the
  // later effectiveTime, shows without a tap.
  Hear<LobbyVersionNoticeRes>(
      {.versionNotices = {{1, {.id = 1, .title = "Old", .content = "then", .effectiveTime = 1}},
                          {2, {.id = 2, .title = "New", .content = "now", .effectiveTime = 2, .appendix = allGoods}}}});
  EXPECT_TRUE(Shows("Old") && Shows("now") && !Shows("About this server"));
  Frame(2);
  EXPECT_TRUE(CanTap("Collect")) << "however many goods lie beside it";
  // An empty reply has to clear the list as well, and not be taken for no news.
  Hear<LobbyVersionNoticeRes>({});
  EXPECT_TRUE(Shows("There are no announcements.") && !Shows("Old"));
}

TEST_F(EventsTest, TasksAreClaimedAndTheirRedPointsComeAndGo) {
  OpenTab("Spring offensive");
  EXPECT_FALSE(IsRed("Spring offensive") || Shows("Claim"));
  EXPECT_TRUE(Shows("Join battles  (0/1)") && Shows("No time limit"));
  CloseWindow();
  // The battle is played on the server alone; the client hears of it later, so the test waits
  // until both flags are up, one for the activities and one for the seven days.
  OnRole([](server::World& world, server::Role& role) { world.Match(role, 101); });
  ASSERT_TRUE(WaitLong(
      [] { return DeadlineMissionManager::lobbyActiveCanGetReward && DeadlineMissionManager::sevenDayCanGet; }));

  OpenTab("Spring offensive");
  // Unlike an announcement, this tab stays red while it is being looked at, until its reward is
  // claimed.
  EXPECT_TRUE(IsRed("Spring offensive"));
  Picture("activity");
  Tap("Claim");
  EXPECT_THAT(TakeReceived(), ElementsAre(ShowInfo{Good::GOLD, 200}, ShowInfo{Good::ORDERS_1, 1}));
  EXPECT_TRUE(Shows("Claimed"));
  EXPECT_FALSE(IsRed("Spring offensive") || DeadlineMissionManager::lobbyActiveCanGetReward);

  OpenTab("First week");
  Picture("first_week");
  // This button leads out of the events into the window of the seven days, so the events window
  // must be gone.
  Tap("Daily tasks");
  ASSERT_TRUE(WaitFor("Baptism of fire"));
  EXPECT_FALSE(PanelEvents::Instance());
  EXPECT_TRUE(IsRed("Day 1"));
  Picture("seven_days");
  Tap("Claim");
  EXPECT_THAT(TakeReceived(), ElementsAre(ShowInfo{Good::GOLD, 300}, ShowInfo{Good::CRYSTALS, 20}));
  EXPECT_FALSE(IsRed("Day 1") || DeadlineMissionManager::sevenDayCanGet);
  // The two claims add up: 10'000 + 200 + 300 = 10'500.
  EXPECT_EQ(Owned(Good::GOLD), 10'500);

  Tap("Rules");
  EXPECT_TRUE(Shows("How the seven days work") && !Shows("Claimed"));
  Picture("seven_days_rules");
  // A later day can be looked at beforehand, but its tasks are marked as not open.
  Tap("Day 4");
  EXPECT_TRUE(Shows("Fresh reserves") && Shows("Not open") && Shows("Join battles  (0/1)"));
}

TEST_F(EventsTest, PastDaysAreLeftOutAndAfterTheWeekTheButton) {
  // Two days on, it is day 3: day 2 has passed and loses its tab, while day 7 is still to come.
  // The client starts again to sign in at the new time.
  server->Visit([](server::World& world) { world.Skip(2 * server::DAY); });
  Start();
  ASSERT_TRUE(WaitForLobby());
  Tap("Seven days");
  ASSERT_TRUE(WaitFor("The bridgehead"));
  EXPECT_TRUE(Shows("Day 7") && !Shows("Day 2"));

  // With the two days from before this makes seven, so it is the eighth day. The tab of the first
  // week is still there, but the ways into the daily tasks are gone.
  server->Visit([](server::World& world) { world.Skip(5 * server::DAY); });
  Start();
  ASSERT_TRUE(WaitForLobby());
  OpenTab("First week");
  EXPECT_TRUE(Shows("Missed"));
  EXPECT_FALSE(Shows("Seven days") || Shows("Daily tasks"));
}

TEST_F(EventsTest, AGroupOfGiftBagsIsBoughtUpAndItsTabGoes) {
  // Takes the other two bags off sale in the client's tables before the window opens, so that
  // buying bag 1 uses up the group.
  for (const int32_t other : {2, 3})
    ResourceLoader::ConfigSets().GetConfig<path::TLobbyGiftbag>().GetToEdit(other)->status = -1;
  OpenTab("Check-in");
  OpenTab("For newcomers");
  EXPECT_FALSE(IsRed("For newcomers"));
  Picture("gift_bags");
  Tap("CNY 0.99");
  EXPECT_THAT(TakeReceived(), testing::Contains(ShowInfo{Good::DIAMONDS, 60}));
  // The 60 diamonds of the bag come on top of the 500 from before.
  EXPECT_EQ(Owned(Good::DIAMONDS), 560);
  CloseVipWindow();
  Settle();
  // With nothing left to buy the tab itself disappears, and the window must fall back to another
  // page without showing the old one.
  EXPECT_FALSE(Shows("For newcomers") || Shows("CNY 0.99"));
  OpenTab("Check-in");
  EXPECT_TRUE(Shows("Days checked in")) << "tabs keep their own pages";
}

TEST_F(EventsTest, ABagThatComesWithAPurchaseShowsItsOwnGoodsAlone) {
  OpenTab("For veterans");
  for (int purchase = 0; purchase < 2; ++purchase) {  // the other bag takes the VIP level that the first one brings
    Tap(UIManager::TopPopup()->FindDeep("btn_buy"));
    TakeReceived();
    CloseVipWindow();
    Settle();
  }
  Tap(UIManager::TopPopup()->FindDeep("btn_nextPage"));
  Pass(1);
  Picture("gift_bag_after_another");
  const auto pages = UIManager::TopPopup()->AllBelow<GiftBagPage>();
  ASSERT_EQ(pages.size(), 2u);
  // The count is exact because goods left over from the bag shown before would add to the five.
  EXPECT_EQ(pages[1]->GetObject().AllBelow<PanelPart_Reward>().size(), 5u);
}

TEST_F(EventsTest, ASingleBagStaysWhenItIsBoughtUp) {
  OpenTab("For newcomers");  // brings the products
  CloseWindow();
  int refreshes = 0;
  // The product is dereferenced at once, so it has to have arrived already, which is why the tab
  // was opened first.
  PanelEventsGiftStore::OpenSingle({}, *GetGemItemBeanByLobbyGiftbagId(1), {nullptr, [&] { ++refreshes; }});
  ASSERT_TRUE(WaitFor("Purchases left: 1/1"));
  Picture("gift_bag");
  Tap("First company");
  // The last button of the detail window is the one that buys.
  Tap(&World::Current().First<PanelGiftStoreItemDetail>()->GetObject().AllBelow<Button>().back()->GetObject());
  TakeReceived();
  CloseVipWindow();
  ASSERT_TRUE(WaitFor("Purchases left: 0/1"));
  EXPECT_EQ(std::ranges::count(ShownTexts(), Localization::Get("PayStore_Bought")), 2) << "in its details, too";
  EXPECT_EQ(refreshes, 3) << "as it opened, when the bag was sold, and once the lobby told what is left";
  // One call closes the details and one the bag. Being bought up has closed neither.
  CloseWindow();
  CloseWindow();
  EXPECT_EQ(UIManager::PopupNum(), 0);
}

TEST_F(EventsTest, RankListsShowThePlayerAmongTheOthers) {
  server->Visit([](server::World& world) {
    // The scores run from 100 to 14'400. The player's 11'000 falls between the 10'000 of rival 10
    // and the 12'100 of rival 11, which makes third place.
    for (int32_t i = 1; i <= 12; ++i) {
      server::Role& rival = world.AddRole(world.AddAccount(), "[ff0000]Rival" + std::to_string(i));
      rival.battleScore = 100 * i * i;
      rival.level = i;
    }
  });
  OnRole([](server::World&, server::Role& role) { role.battleScore = 11'000; });
  Tap("Ranks");
  ASSERT_TRUE(WaitFor("14400"));
  const std::string name = GameLobbyManager::RoleData.roleName;
  EXPECT_EQ(std::ranges::count(ShownTexts(UIManager::TopPopup()), name), 2) << "in the list, and below it";
  // A smaller y is higher on the screen, so the better score must stand above the player's.
  EXPECT_LT(PixelsOf(LabelOf("12100")->GetObject()).y, PixelsOf(LabelOf("11000")->GetObject()).y);
  Picture("ranks");
  Tap("14400");
  EXPECT_TRUE(WaitFor(Localization::Get("POPUP_MENU_MAIL")));
  EXPECT_FALSE(Shows(Localization::Get("ROLE_INFO_LB5")));
  Tap(Vec2{5, 400});

  Tap("Alliances");
  ASSERT_TRUE(WaitFor("You aren't in an alliance."));
  Picture("ranks_without_own_alliance");
  // Sets the membership in the client alone. The position -1 below then means that the player's
  // alliance has no place in the list, which differs from having no alliance.
  GameLobbyManager::EnterBattleData.gangId = 7;
  LobbyGangRanklistRep::Data gangs{.selfGangRankPosition = -1};
  // The keys are the ranks and arrive out of order. The list must sort by them and show 5 as it
  // is, though ranks 2 to 4 are missing.
  gangs.gangRankListMap = {{5, {.gangName = "Fifth", .curMemberCnt = 3, .maxMemberCnt = 50}},
                           {1, {.gangName = "First"}}};
  Hear<LobbyGangRanklistRep>(gangs);
  Frame(2);
  EXPECT_TRUE(Shows("Not in the list yet.") && Shows("3/50") && Shows("5") && !Shows("Join an alliance"));
  EXPECT_LT(PixelsOf(LabelOf("First")->GetObject()).y, PixelsOf(LabelOf("Fifth")->GetObject()).y);
  Picture("ranks_alliances");
}

}  // namespace
}  // namespace kx
