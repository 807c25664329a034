/*
 * Plays a shopper through the client against a server whose state the test can change directly. A
 * typical test enters the lobby, opens a store tab by its caption, taps a card and a button, and
 * takes the goods with Receive, which also closes their window so that the store can be tapped
 * again. ExpectWealth then compares diamonds and gold on the server and on the screen, starting
 * from 500 and 10,000. Troubles set with server->Break stay with the named request until it is
 * replaced or Mend is called. The last test needs neither client nor server and checks only the
 * price arithmetic.
 */
#include "config/goods.hpp"
#include "config/random_price.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "server/codes.hpp"
#include "store/baggage/PanelBaggage.hpp"
#include "store/goods/GoodsFacts.hpp"
#include "store/goods/offers.hpp"
#include "tests/server/player.hpp"
#include "tests/store/store.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

const std::string KIT_NAME = "Recruit's kit";  // 60 diamonds, three a day

TEST_F(StoreTest, SellsLimitedGoodsThatAreUsedAndSoldFromTheBag) {
  ASSERT_TRUE(EnterLobby());
  // The bag is emptied on the server before the store opens, so the depot shows its empty notice
  // and later holds nothing but the kits bought here.
  OnRole([](server::World&, server::Role& role) { role.State<server::Bag>().stacks = {}; });
  OpenStore("My depot");
  EXPECT_TRUE(WaitFor(Localization::Get("BAGGAGE_EMPTY")));
  Picture("store_bag_empty");
  Tap("Goods");
  Settle();
  Picture("store_goods");
  TapPrice(KIT_NAME);
  Tap("Max");
  // Max picks the whole daily allowance: 3 kits at 60 diamonds are 180, which leaves 500 - 180 =
  // 320 below.
  EXPECT_TRUE(Shows("180"));
  Picture("store_buy_box");
  Tap("Buy");
  EXPECT_EQ(Receive(), (Entries{{Good::RECRUIT_KIT, 3}}));
  ExpectWealth(320, 10'000);
  EXPECT_TRUE(Shows("Sold out"));

  Tap("My depot");
  Settle();
  Tap(KIT_NAME);
  Tap(OnTop("btn_add"));
  Picture("store_bag_item");
  Tap("Use");
  // The order in which the contents are listed doesn't matter. The gold and diamonds among them
  // lift 320 to 420 and 10,000 to 11,000.
  EXPECT_THAT(Receive(), testing::UnorderedElementsAre(ShowInfo{Good::GOLD, 1000}, ShowInfo{Good::DIAMONDS, 100},
                                                       ShowInfo{15402, 4}));
  ExpectWealth(420, 11'000);
  Tap("Max");
  Tap("Sell");
  EXPECT_EQ(Receive(), (Entries{{Good::GOLD, 400}}));
  ExpectWealth(420, 11'400);
  // Max has sold all that was left after the use, so the kit's card has to go from the bag as
  // well.
  EXPECT_FALSE(Shows(KIT_NAME));
  Picture("store_bag");
}

TEST_F(StoreTest, ListsItsGoodsAgainAfterTwoLostAnswers) {
  ASSERT_TRUE(EnterLobby());
  OpenStore("Goods");
  for (const char* request : {"LobbyPurchaseItemReq", "LobbyShopListReq"})
    server->Break(request, {.loss = server::Trouble::Loss::Answer});
  TapPrice(KIT_NAME);
  Tap("Buy");
  // One box comes for the purchase and one for the list that is asked for again after it, as both
  // answers are lost.
  for (int box = 0; box < 2; ++box) {
    ASSERT_TRUE(WaitFor(Localization::Get("ConnectError_WaitingTimeOut")));
    Tap(Localization::Get("MESSAGEBOX_YES"));
  }
  // The store doesn't know its goods now, so it may show neither the old card nor the claim that
  // nothing is on sale.
  EXPECT_FALSE(Shows(KIT_NAME) || Shows("Nothing is on sale at the moment."));
  // An empty trouble replaces the loss, so the next request for the list is answered and the kit
  // returns without another tap.
  server->Break("LobbyShopListReq", {});
  EXPECT_TRUE(WaitFor(KIT_NAME));
}

TEST_F(StoreTest, TakesGoldForWhatCostsGoldAndNothingForARefusal) {
  ASSERT_TRUE(EnterLobby());
  OpenStore("Goods");
  NextPage();
  server->Break("LobbySynRoleInfoReq", {.isSilent = true});  // the client reckons by itself
  TapPrice("Veteran's kit");
  Tap("Buy");
  // The entries don't matter here, but the window has to be closed before the next card can be
  // tapped.
  Receive();
  // The kit costs 2,500 gold and no diamonds. With the role's refresh silenced, the 7,500 on the
  // screen can't have come from that answer.
  ExpectWealth(500, 7500);

  // The refusal comes from the server after the client has sent the purchase, so this shows that
  // nothing is deducted ahead of the answer.
  server->Break("LobbyPurchaseItemReq", {.code = 1051});
  TapPrice("Veteran's kit");
  Tap("Buy");
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(1051)));
  ExpectWealth(500, 7500);
}

TEST_F(StoreTest, ShowsWhatOthersHaveBoughtUpMeanwhile) {
  OneTime::PassMidnight();
  ASSERT_TRUE(EnterLobby());
  // The store is opened before the other player buys, so this client still offers goods that are
  // gone by the time it asks for them.
  OpenStore("Goods");
  server::Player other(*server);
  other.SignIn("D@2");
  // The other player gets enough diamonds for all 20 units, since a purchase refused for want of
  // money would leave the goods on sale.
  server->Visit([&](server::World& world) { world.GetRole(other.roleId).gem = 4000; });
  other.Ask<lobby::protocol::shop::LobbyPurchaseItemReq, lobby::protocol::shop::LobbyPurchaseItemRep>(
      {.sessionId = other.role.sessionId, .itemId = Good::TRUCE_72, .purchaseCnt = 20});
  TapPrice("Truce, 3 days");
  Tap("Buy");
  EXPECT_TRUE(WaitFor("Sold out"));
  ExpectWealth(500, 10'000);
}

TEST_F(StoreTest, LeadsWhoIsTooPoorToTheDiamonds) {
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World&, server::Role& role) { role.gem = 10; });
  // The role was changed on the server only, so the client has to fetch its diamonds before the
  // store compares them with the price.
  GameUtils::SynPlayerGem();
  OpenStore("Goods");
  Tap(KIT_NAME);
  // The price is marked red because 10 diamonds don't cover 60.
  EXPECT_TRUE(Shows("[ff0000]60"));
  Picture("store_detail");
  Tap("Buy");
  ASSERT_TRUE(WaitFor(Localization::Get("PayStore_Tip_LackGem")));
  Tap("OK");
  EXPECT_TRUE(WaitFor("Pile of diamonds"));
  // The way to the diamonds has to lead to a single store panel, not stack a second one over the
  // first.
  EXPECT_EQ(UIManager::Instance()->GetObject().AllBelow<PanelGameStore>().size(), 1u);
  EXPECT_FALSE(Shows(Localization::Get("BAGGAGE_DETAIL_TITLE"))) << "nothing is left of the former one";
  ExpectWealth(10, 10'000);
}

TEST_F(StoreTest, RaisesRandomPricesUntilSoldOutAndDrawsAnew) {
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World& world, server::Role& role) {
    // Sets the clock ten minutes before eight o'clock of the next day, when new goods are drawn.
    // At 13:00 the jump is 11 hours to midnight plus 8 hours less 10 minutes, which ends at 7:50.
    world.clock.Jump(world.clock.StartOf(world.clock.Today() + 1) - world.clock.Now() + 8 * server::HOUR - 600'000);
    role.money = 100'000;
  });
  GameUtils::SynPlayerGem();
  OpenStore("Black market");
  Picture("store_random");
  // The second shelf takes gold, at the list price for two, half as much again for three, and double for five.
  const auto shelf = [] { return Ref<Object>(&UIManager::TopPopup()->AllBelow<StoreCard>()[1]->GetObject()); };
  // Read before anything is bought, because the price on the card rises with the purchases and the
  // sums below count in list prices.
  const int32_t listPrice = std::stoi(shelf()->FindDeep("lbl_price")->Get<Label>()->Text());
  Tap(shelf());
  Tap(OnTop("btn_add"));
  Tap("Buy");
  Receive();
  ExpectWealth(500, 100'000 - 2 * listPrice);
  // Two units are sold, so the card already shows the price of the third.
  EXPECT_THAT(ShownTexts(shelf()), testing::Contains(std::to_string(listPrice * 3 / 2)));
  Tap(shelf());
  Tap("Max");
  Picture("store_random_detail");
  Tap("Buy");
  EXPECT_EQ(Receive().at(0).num, 8);
  // Max took the other eight of ten units: 3 at one and a half and 5 at double make 4.5 + 10 list
  // prices. With the first two that is 16.5, written as 33 / 2 to stay in whole numbers.
  ExpectWealth(500, 100'000 - listPrice * 33 / 2);
  Tap(shelf());
  EXPECT_TRUE(WaitFor(Localization::Get("Lobby_Random_Store_Tip4")));
  Picture("store_random_sold_out");

  // The ten minutes kept back at the start go by, so the draw falls due and fresh goods replace
  // the sold out ones.
  OnRole([](server::World& world, server::Role&) { world.clock.Jump(600'000); });
  EXPECT_TRUE(WaitLong([] { return !Shows("Sold out"); }));
}

TEST_F(StoreTest, SellsNoRandomGoodsAfterTheirTimeAndAsksForEachDraw) {
  ASSERT_TRUE(EnterLobby());
  constexpr int64_t LEFT = 20 * server::SECOND;
  OnRole([](server::World& world, server::Role&) {
    world.clock.Jump(world.clock.StartOf(world.clock.Today() + 1) - world.clock.Now() + 8 * server::HOUR - LEFT);
  });
  // As long before the next draw as the client believes to be before this one.
  const auto skipDraw = [this] {
    // The jump is LEFT short of eight hours because the client's countdown still runs those 20
    // seconds before it asks. Together they make eight hours, so the next round begins with 20
    // seconds left again.
    OnRole([](server::World& world, server::Role&) { world.clock.Jump(8 * server::HOUR - LEFT); });
  };
  OpenStore("Black market");
  const auto isOver = [time = OnTop("time")->Get<Label>()] {
    return time->Text() == UtilityTools::TimeParseToHmOrMs(0);
  };
  std::atomic<int> draws = 0;
  // The callback only counts. It returns an empty trouble, so no request is disturbed, and it is
  // set after the store has opened so that the first list isn't counted.
  server->BreakByChance([&](const std::string& request) -> server::Trouble {
    draws += request == "LobbyRandomShopListReq";
    return {};
  });
  for (int draw = 1; draw <= 4; ++draw) {
    skipDraw();
    ASSERT_TRUE(WaitLong([&] { return draws == draw; }));
  }
  WaitForOffers();

  // About 5 of the 20 seconds remain, so the purchase below is still unanswered when the countdown
  // ends.
  Pass(15);
  server->Break("LobbyBuyRandomShopItemReq", {.isSilent = true});
  Tap(&UIManager::TopPopup()->AllBelow<StoreCard>()[1]->GetObject());
  Tap("Buy");
  skipDraw();
  ASSERT_TRUE(WaitLong(isOver));
  // Sixty more frames give a list that comes too early the time to show itself.
  Wait([frames = 0]() mutable { return ++frames > 60; });
  EXPECT_FALSE(UIManager::TopPopup()->Below<StoreCard>()) << "a purchase on its way would get the new goods";
  EXPECT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
  Key("Return");
  WaitForOffers();

  // This time the list itself gets lost: the shelves were cleared at the end of the countdown and
  // have to stay empty rather than show the old goods.
  skipDraw();
  server->Break("LobbyRandomShopListReq", {.loss = server::Trouble::Loss::Answer});
  ASSERT_TRUE(WaitLong(isOver));
  EXPECT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
  Key("Return");
  EXPECT_TRUE(Shows(Localization::Get("PayCode_Products")));
  EXPECT_FALSE(UIManager::TopPopup()->Below<StoreCard>());
  Picture("store_random_empty");
}

TEST_F(StoreTest, SellsNothingAtAnOldPriceAfterALostAnswer) {
  ASSERT_TRUE(EnterLobby());
  OpenStore("Black market");
  // Looks the card up on each call, so it also finds the one that is shown after the list has been
  // loaded again.
  const auto shelf = [] { return Ref<Object>(&UIManager::TopPopup()->AllBelow<StoreCard>()[1]->GetObject()); };
  const int32_t listPrice = std::stoi(shelf()->FindDeep("lbl_price")->Get<Label>()->Text());
  Tap(shelf());
  Tap(OnTop("btn_add"));
  server->Break("LobbyBuyRandomShopItemReq", {.isCut = true});  // it has sold them
  Tap("Buy");
  EXPECT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
  Key("Return");
  WaitForOffers();
  EXPECT_THAT(ShownTexts(shelf()), testing::Contains(std::to_string(listPrice * 3 / 2)));
  // The units were paid for although no answer came, and the reloaded card above shows the price
  // of the third unit.
  ExpectWealth(500, 10'000 - 2 * listPrice);

  server->Mend();
  Tap(shelf());
  server->Break("LobbyRandomShopListReq", {.isCut = true});  // so the price of the next one doesn't come
  Tap("Buy");
  Receive();
  // The purchase went through but the new price is unknown, so the shelves are emptied instead of
  // offering goods at the old one.
  EXPECT_FALSE(UIManager::TopPopup()->Below<StoreCard>());
}

TEST_F(StoreTest, ExchangesGoldUntilTheAllowanceEndsAndSellsVipBags) {
  OneTime::PassMidnight();
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World&, server::Role& role) { role.vip = 1; });
  // The VIP level was changed on the server only; signing in anew lets the client learn of it.
  Start();
  ASSERT_TRUE(WaitForLobby());
  Tap(Named("Money"));
  for (const char* left : {"4 / 4", "3 / 4", "2 / 4", "1 / 4"}) {
    ASSERT_TRUE(WaitFor(left));
    Pass(0.6f);  // the next price has to be seen first
    Picture("store_gold");
    // The delay keeps the request open while the button is checked below.
    server->Break("LobbyBuyGoldReq", {.delay = std::chrono::milliseconds(100)});
    const Vec2 button = PixelsOf(LabelOf("Exchange")->GetObject());
    // Two fingers press the same button at once, which must exchange only once: the counter goes
    // down by one in each round.
    for (const int finger : {1, 2}) Down(button, finger);
    for (const int finger : {1, 2}) Up(button, finger);
    // An error that belongs to another request mustn't free the button while the exchange is still
    // under way.
    ErrCodeManager::ShowServerError(1051);  // of something else
    EXPECT_FALSE(CanTap(&LabelOf("Exchange")->GetObject())) << "twice at the price of one";
  }
  ASSERT_TRUE(WaitFor("0 / 4"));
  const int32_t gold = Owned(Good::GOLD);
  EXPECT_GE(gold, 15'500);
  // Four exchanges have cost 110 of the 500 diamonds.
  ExpectWealth(390, gold);

  Tap("VIP privileges");
  ASSERT_TRUE(WaitFor("VIP 1 special bag"));
  Pass(1);
  Picture("store_vip");
  const auto buyButton = [](const char* bag) { return LabelOf(bag)->GetObject().Parent(2)->FindDeep("btBuy"); };
  Tap(buyButton("VIP 1 special bag"));
  // Waits for the client's own count too: 390 - 30 = 360.
  EXPECT_TRUE(Wait([] { return World::Current().First<PanelGoodsResultShow>() && GameUtils::GemNum() == 360; }));
  EXPECT_EQ(Receive(), (Entries{{Good::GOLD, 1000}, {Good::ORDERS_1, 1}}));
  ExpectWealth(360, gold + 1000);
  EXPECT_FALSE(buyButton("VIP 1 special bag")->Get<Button>()->IsEnabled());
  Tap(OnTop("Vip")->FindDeep("right"));
  Pass(1);
  EXPECT_FALSE(buyButton("VIP 2 daily bag")->Get<Button>()->IsEnabled());
  Tap("Get diamonds");
  EXPECT_TRUE(WaitFor("Pile of diamonds"));
}

TEST_F(StoreTest, KeepsTheCardOfAVipBagThatWasRefused) {
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World&, server::Role& role) { role.vip = 2; });
  Start();
  ASSERT_TRUE(WaitForLobby());
  CharacterInfoManger::ShowOwnRole("Vip");
  ASSERT_TRUE(WaitFor("VIP 2 special bag"));
  Tap(OnTop("Cards")->Parent()->Find("left"));
  Pass(1);
  // The place is measured once and tapped twice, so the second tap would miss if the refusal had
  // removed or moved the card.
  const Vec2 buy = PixelsOf(*LabelOf("VIP 1 special bag")->GetObject().Parent(2)->FindDeep("btBuy"));
  server->Break("LobbyBuyVipBagReq", {.code = server::Busy});
  Tap(buy);
  Pass(1);
  server->Mend();
  Tap(buy);
  // The bag costs 30 diamonds, and the refused attempt has cost none: 500 - 30 = 470.
  EXPECT_TRUE(Wait([] { return GameUtils::GemNum() == 470; }));
}

TEST_F(StoreTest, FitsANarrowScreenInChinese) {
  // These have to be set before EnterLobby, which brings up the client with them.
  width = 1024, height = 768, language = "tc";
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  NextPage();
  Picture("store_tc_diamonds");
  for (const char* tab : {"Gift", "Random", "All"}) {
    Tap(Localization::Get(std::string("GameStore_Tab_") + tab));
    WaitForOffers();
    EXPECT_TRUE(CanTap(UIManager::TopPopup()->Below<StoreCard>()->GetObject().FindDeep("btn_buy"))) << tab;
    Picture(std::string("store_tc_") + tab);
  }
}

TEST_F(StoreTest, ShowsManyGoodsTenAtATime) {
  ASSERT_TRUE(EnterLobby());
  Entries goods(22, {Good::RECRUIT_KIT, 2});
  // One officer and 22 kits make 23 entries, shown as 10, 10 and 3.
  goods.insert(goods.begin(), {101, 1, InfoType::Officer});
  int calls = 0;
  PanelGoodsResultShow::ShowMulteGetGoods(goods, {nullptr, [&] { ++calls; }});
  for (const size_t count : {10u, 10u, 3u}) {
    // The callback has to wait for the last window, so it is checked before each one is closed.
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(Receive("store_received_" + std::to_string(count)).size(), count);
  }
  EXPECT_EQ(calls, 1);
  // The number 0x1000007 is taken apart into the id 7 and the kind Medal. Goods come before the
  // currencies.
  EXPECT_EQ(PanelGoodsResultShow::EntriesOf({.diamond = 5, .crystal = 2, .goods = {{0x1000007, 1}}}),
            (Entries{{7, 1, InfoType::Medal}, {Good::DIAMONDS, 5}, {Good::CRYSTALS, 2}}));

  using Stats = std::vector<GoodsFacts::Stat>;
  // Less oil is a gain as well, so -1 gets the same colour as the higher speed.
  EXPECT_EQ(GoodsFacts::StatsOf(*GoodsManager::GetGoods(9102)),
            (Stats{{"ACTOR_DETAIL_MOVE_SPEED", "[18d80e]+0.5"}, {"ACTOR_DETAIL_COST_OIL", "[18d80e]-1"}}));
  const PanelBaggage::Contents bag{{{Good::GOLD, 5}, {Good::RECRUIT_KIT, 1}, {9102, 1}}, {5, 1, 3}};
  EXPECT_EQ(PanelBaggage::TabsOf(bag), (std::vector{0, 5}));
  EXPECT_EQ(PanelBaggage::ItemsOf(bag, 0).size(), 2u);
}

TEST(RandomPrice, StepsUpWithTheUnitsBought) {
  // Steps are parted by # and hold first unit, last unit and rate in ten-thousandths: units 1 to 2
  // at the list price, 3 to 5 at 150%, 6 to 9 at 200%.
  const char* steps = "1|2|10000#3|5|15000#6|9|20000";
  // Each case has the units bought before, the units wanted, and the expected total with the price
  // of the last unit. After 8 units, the ninth costs 200 and the next two lie beyond the steps at
  // 100 each, so the result is 400 and 100.
  const std::tuple<int32_t, int32_t, SteppedPrice> cases[] = {
      {0, 1, {100, 100}}, {2, 1, {150, 150}}, {2, 3, {450, 150}}, {5, 2, {400, 200}}, {8, 3, {400, 100}}};
  for (const auto& [bought, count, price] : cases) {
    EXPECT_EQ(GetOriginaPrice(100, bought, count, steps), price) << bought << " and " << count;
  }
  // 148.5 is rounded up.
  EXPECT_EQ(GetDiscountPrice(99, 15000), 149);
  // The total is wider than 32 bits, since two units at this price exceed an int32_t.
  EXPECT_EQ(GetOriginaPrice(2'000'000'000, 0, 2, steps).total, 4'000'000'000);
  // A step without a rate can't be used and gives an empty price.
  EXPECT_EQ(GetOriginaPrice(100, 0, 1, "1|2"), SteppedPrice());
}

}  // namespace
}  // namespace kx
