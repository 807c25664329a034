/*
 * Buys things in the client's store while a server in the same process plays the pay centre and
 * the lobby, and checks that a payment is credited and celebrated once. A purchase asks for an
 * order, lets a store take the money, has the receipt checked and learns of the credit from that
 * answer or from the lobby's poll. Break spoils one of these routes, and Mend restores them. After
 * a tap on a price the tests usually put away the window of goods, then the VIP news, and compare
 * the wealth with the 500 diamonds and 10,000 gold of the start.
 */
#include "account/store/StoreSdk.hpp"
#include "app/CommonConfig.hpp"
#include "app/session/SocketWorker.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/lobby/store/pay_centre.hpp"
#include "server/lobby/store/products.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "store/pay/PayChannels.hpp"
#include "store/pay/PayManager.hpp"
#include "store/vip/PanelVipLevelUp.hpp"
#include "tests/store/store.hpp"

namespace kx {
namespace {

using namespace payCenter::protocol;
using testing::Contains;

const std::string PILE = "Pile of diamonds";  // 300, and as many again the first time

/// Notes the orders, and leaves the rest to the test.
struct SlowStore : StoreSdk {
  explicit SlowStore(std::vector<std::string>& orders) : orders(orders) {}
  void Login() override { Answer("onLoginSuccess", {{"userId", "7"}, {"userToken", "token"}}); }
  // Returns without an answer, so the purchase stays open until the test reports a cancellation or
  // a payment itself.
  void Pay(const std::string&, const std::string& orderId, const std::string&, const std::string&) override {
    orders.push_back(orderId);
  }
  std::vector<std::string>& orders;
};

struct PayTest : StoreTest {
  std::vector<std::string> orders;  ///< that a store was asked to take the money for

  // The channel and the store are set after Start, which begins a new client, and before the lobby
  // is awaited, as signing in already goes through them. The official build is led through its own
  // buttons; with another channel SlowStore answers the login by itself.
  bool EnterWith(const std::string& storeChannel) {
    Start();
    CommonConfig::Instance().Set("storeChannel", storeChannel);
    if (storeChannel == "quorvantis") {
      for (const char* button : {"I accept", "As a guest"}) Tap(button);
    } else {
      World::Current().Service<PlatformStore>().sdk = std::make_unique<SlowStore>(orders);
    }
    return WaitForLobby();
  }
  /// As the store's own program tells the pay centre.
  void PayInStore(const std::string& order) {
    // The check is called directly on the server, so a broken PayReceipt route does not stop it,
    // and the client has to hear of the credit from the lobby.
    OnRole([&](server::World& world, server::Role& role) {
      const server::PayForm form(PayTransactionValidateReq{order, ""}.ToJson());
      server::CheckReceipt(world, form, std::to_string(role.id));
    });
  }
  /// Waits until the store shows these VIP points, and puts away the window that comes with them.
  void ReachVipPoints(const std::string& points) {
    EXPECT_TRUE(WaitFor(points));
    if (!isLevelRead) Tap("Continue");
  }
  /// Puts away the window of what was bought, after which the answer about the products is lost.
  void LoseWhatIsLeft() {
    server->Break("GetGemShopReq", {.loss = server::Trouble::Loss::Answer});
    Tap("OK");
    EXPECT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
    Tap("OK");
  }
  /// Until the lobby has told all its credits, and the client has asked once more.
  void HearPolls() {
    // Passing time makes the polls due, and the frames let their answers come in: the lambda keeps
    // its own count and ends each wait at its 21st call.
    for (int poll = 0; poll < 3; ++poll) {
      Pass(5);
      Wait([frames = 0]() mutable { return ++frames > 20; });
    }
  }
};

TEST_F(PayTest, BringsTheFirstBonusOnceAndRaisesTheVipLevel) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  EXPECT_TRUE(Shows(Localization::Get("Pay_NoMoneyMoves")));
  Picture("store_diamonds");
  TapPrice(PILE);
  // 300 and the first bonus of 300. The next purchase brings 300 + 20, so the balance goes from
  // 500 to 1100 and then to 1420.
  EXPECT_EQ(Receive("store_received"), (Entries{{Good::DIAMONDS, 600}}));
  ReachVipPoints("300/980");
  EXPECT_TRUE(Shows("VIP 2"));
  HearPolls();
  EXPECT_FALSE(Shows("Received")) << "the poll tells of the same credit";
  ExpectWealth(1100, 10'000);

  TapPrice(PILE);
  EXPECT_EQ(Receive(), (Entries{{Good::DIAMONDS, 320}}));
  ReachVipPoints("600/980");
  ExpectWealth(1420, 10'000);
}

TEST_F(PayTest, AsksForTheWayToPayInTheOfficialBuild) {
  ASSERT_TRUE(EnterWith("quorvantis"));
  OpenStore();
  TapPrice(PILE);
  Tap(OnTop("Close"));
  EXPECT_FALSE(UIManager::IsWaiting());
  TapPrice(PILE);
  Tap("WeChat Pay");
  Tap("Another way");
  Tap("Alipay");
  EXPECT_TRUE(Shows("4.99"));
  Picture("store_pay_select");
  Tap("Pay with Alipay");
  EXPECT_EQ(Receive(), (Entries{{Good::DIAMONDS, 600}}));
  ExpectWealth(1100, 10'000);
}

TEST_F(PayTest, WaitsForTheCreditOfItsOwnItemWhileAStoreTakesTheMoney) {
  ASSERT_TRUE(EnterWith("ucstore"));
  OpenStore();
  TapPrice("Handful of diamonds");
  ASSERT_TRUE(Wait([&] { return orders.size() == 1; }));
  // The receipt of an earlier start stays unanswered, so it is still pending when the store
  // cancels the new order.
  server->Break("PayReceipt", {.isSilent = true});
  PayManager::Instance()->RequestValidateTransaction({"of an earlier start", "receipt"}, "");
  PayManager::Instance()->PayChannelCallback("13:orderId: " + orders[0]);
  EXPECT_TRUE(WaitFor(Localization::Get("PayCode_Error_userCanceled")));
  EXPECT_FALSE(UIManager::IsWaiting());
  ExpectWealth(500, 10'000);

  TapPrice(PILE);
  ASSERT_TRUE(Wait([&] { return orders.size() == 2; }));
  // The cancelled order is paid late. Its credit must not end the wait for the second order,
  // though the lobby tells of it.
  PayInStore(orders[0]);  // after all
  HearPolls();
  EXPECT_FALSE(Shows("Received"));
  EXPECT_TRUE(UIManager::IsWaiting());
  PayInStore(orders[1]);
  Pass(5);
  ASSERT_TRUE(WaitFor("Received"));
  ReachVipPoints("60/300");
  EXPECT_EQ(Receive(), (Entries{{Good::DIAMONDS, 600}}));
  // 500 + 600 for the pile + 120 for the handful, which was credited without a window of its own.
  ExpectWealth(1220, 10'000);
}

TEST_F(PayTest, CreditsNothingAndSaysSoWhenThePayCentreFails) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  const std::tuple<const char*, server::Trouble, const char*> cases[] = {
      {"PayOrder", {.isCut = true}, "PayCode_Error_requestOrder_www"},
      {"PayOrder", {.code = -2}, "PayCode_Error_requestOrder_tooOften"},
      {"PayReceipt", {.code = -1}, "PayCode_Error_validateFailure"}};
  for (const auto& [route, trouble, key] : cases) {
    server->Break(route, trouble);
    TapPrice(PILE);
    EXPECT_TRUE(WaitFor(Localization::Get(key)));
    Settle();
    EXPECT_FALSE(UIManager::IsWaiting() || ResourceLoader::IsForceNoPause) << key;
    ExpectWealth(500, 10'000);
    server->Mend();
  }
}

TEST_F(PayTest, CelebratesACreditThatOnlyTheLobbyTellsOf) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  int32_t diamonds = 500;
  // Cut off or silent, the receipt brings the client no confirmation, but the money is credited
  // all the same. The poll has to start the celebration, with 600 the first time and 320 the
  // second.
  for (const server::Trouble& trouble : {server::Trouble{.isCut = true}, server::Trouble{.isSilent = true}}) {
    server->Break("PayReceipt", trouble);
    TapPrice(PILE);
    const Entries entries = Receive();
    ASSERT_EQ(entries.size(), 1u);
    diamonds += entries[0].num;
    ReachVipPoints(diamonds < 1200 ? "300/980" : "600/980");
    ExpectWealth(diamonds, 10'000);
  }
  EXPECT_EQ(diamonds, 500 + 600 + 320);
  EXPECT_THAT(Logged(), testing::Not(testing::HasSubstr("OnPayFinished:Error")));
  // If a purchase were still kept as unconfirmed, the new start would check it and, with its
  // request lost, report the failure.
  server->Break("PayReceipt", {.loss = server::Trouble::Loss::Request});
  Start();
  ASSERT_TRUE(WaitForLobby());
  Pass(17);
  EXPECT_FALSE(Shows(Localization::Get("PayCode_Error_validateFailure_www"))) << "there is nothing left to check";
}

/// Whether the lobby names the order that it has credited, or only its item.
TEST_F(PayTest, CelebratesEachCreditOnceWhileAnEarlierPurchaseIsUnconfirmed) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  // The request is lost on its way, so the server credits nothing. That leaves the first bonus for
  // the next purchase, which gets 600.
  server->Break("PayReceipt", {.loss = server::Trouble::Loss::Request});
  TapPrice(PILE);
  ASSERT_TRUE(WaitLong([] { return Shows(Localization::Get("PayCode_Error_validateFailure_www")); }));
  server->Mend();
  TapPrice(PILE);
  EXPECT_EQ(Receive(), (Entries{{Good::DIAMONDS, 600}}));
  ReachVipPoints("300/980");
  HearPolls();
  EXPECT_FALSE(Shows("Received"));

  server->Break("LobbySynPoolReq", {.isSilent = true});
  TapPrice(PILE);
  EXPECT_EQ(Receive(), (Entries{{Good::DIAMONDS, 320}}));
  const auto tellOfCredit = [] {
    using lobby::protocol::common::LobbySynPoolRep;
    // Names just the item, so the client cannot tell which purchase is meant. The first such news
    // counts for the one just celebrated, the second for the one still unconfirmed.
    const LobbySynPoolRep::Data news{.teachHost = "Paid", .sessionId = GameLobbyManager::SessionId, .payItemId = 2};
    SocketWorker::ProcessProtocol(kxio::Encode(news).Used(), LobbySynPoolRep::PROTOCOL_TYPE);
  };
  tellOfCredit();
  Frame(5);
  EXPECT_FALSE(Shows("Received"));
  tellOfCredit();  // of the first purchase
  Receive();
}

TEST_F(PayTest, PaysNoOrderThatIsAnsweredAfterItWasGivenUp) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  // The client gives up before these 20 seconds are over, so the answer arrives for an order
  // nobody waits for. It must not be paid: 500 + 600 is the result of the second tap alone.
  server->Break("PayOrder", {.delay = std::chrono::seconds(20)});
  TapPrice(PILE);
  Pass(14);
  EXPECT_TRUE(WaitFor(Localization::Get("PayCode_Error_requestOrder_www")));
  server->Mend();
  TapPrice(PILE);
  EXPECT_EQ(Receive(), (Entries{{Good::DIAMONDS, 600}}));
  ReachVipPoints("300/980");
  Pass(20);  // by now it has been answered
  HearPolls();
  ExpectWealth(1100, 10'000);
}

TEST_F(PayTest, LearnsANewPriceWhenAnOrderAtTheOldOneIsRefused) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  OnRole([](server::World& world, server::Role&) {
    world.tables.GetConfig<path::TPayPrototype>().GetToEdit(2)->price = 5.99;
  });
  // The refusal makes the client ask for the products again, and losing that answer keeps the new
  // price from it until the mending.
  server->Break("GetGemShopReq", {.loss = server::Trouble::Loss::Answer});
  TapPrice(PILE);
  EXPECT_TRUE(WaitFor(Localization::Get("PayCode_Error_requestOrder_param")));
  EXPECT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
  Tap("OK");
  HearPolls();
  EXPECT_FALSE(Shows(PILE)) << "it is offered at the old price";
  server->Mend();
  ASSERT_TRUE(WaitFor("CNY 5.99"));
  TapPrice(PILE);
  EXPECT_EQ(Receive(), (Entries{{Good::DIAMONDS, 600}}));
}

TEST_F(PayTest, DeliversOnceAtTheNextStartWhatWasPaidAsTheClientDied) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  server->Break("PayReceipt", {.code = -1, .isSilent = true});  // it never arrives
  TapPrice(PILE);
  // The order must have been answered before the restart, and the frames after it give the client
  // time to send its receipt.
  ASSERT_TRUE(Wait([&] { return Logged().find("Order Res") != std::string::npos; }));
  Wait([frames = 0]() mutable { return ++frames > 30; });
  EXPECT_EQ(Owned(Good::DIAMONDS), 500);
  // The first start delivers, the second must find nothing left to deliver. Mend comes before
  // Start so that the kept receipt gets through.
  for (int start = 0; start < 2; ++start) {
    server->Mend();
    Start();
    ASSERT_TRUE(WaitForLobby());
    Wait([] { return GameUtils::GemNum() == 1100; });
    ExpectWealth(1100, 10'000);
  }
}

TEST_F(PayTest, FillsEachPageThatWasOpenedDuringAnOutage) {
  ASSERT_TRUE(EnterLobby());
  // Each page loses its own answer. After the mending the open page must fill without another tap,
  // and the other one when it is chosen.
  server->Break("GetGemShopReq", {.loss = server::Trouble::Loss::Answer});
  Tap(Named("Diamonds"));
  EXPECT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
  Tap("OK");
  Tap("Gift bags");
  EXPECT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
  Tap("OK");
  server->Mend();
  EXPECT_TRUE(WaitFor("First company"));
  Tap("Diamonds");
  EXPECT_TRUE(WaitFor(PILE));
  Settle();
  Picture("store_after_outage");
}

TEST_F(PayTest, SellsAGiftBagAsShownAndOnlyAsOftenAsAllowed) {
  ASSERT_TRUE(EnterLobby());
  OpenStore("Gift bags");
  Picture("store_gifts");
  EXPECT_TRUE(Shows("Welcome to the front"));
  EXPECT_FALSE(Shows("Marshal's arsenal")) << "another bag comes first";
  TapPrice("First company");
  const Entries bag = Receive("store_gift_received");
  EXPECT_EQ(bag, (Entries{{Good::DIAMONDS, 60}, {Good::GOLD, 1000}, {15406, 5}, {Good::ORDERS_1, 3}}));
  ReachVipPoints("60/300");
  ExpectWealth(560, 11'000);
  EXPECT_EQ(Owned(15406), 5);
  EXPECT_FALSE(Shows("First company"));

  TapPrice("Quartermaster's reserve");
  Receive();
  ReachVipPoints("660/980");
  Tap(OnTop("Close"));
  OpenStore("Gift bags");
  EXPECT_TRUE(Shows("Marshal's arsenal"));
}

TEST_F(PayTest, OffersNoBagAgainBeforeItIsKnownWhatIsLeft) {
  ASSERT_TRUE(EnterLobby());
  OpenStore("Gift bags");
  TapPrice("First company");
  ASSERT_TRUE(WaitFor("Received"));
  ReachVipPoints("60/300");
  // The client now does not know how many purchases are left, so it has to hide the bag rather
  // than offer it again.
  LoseWhatIsLeft();
  Pass(1);
  EXPECT_FALSE(Shows("First company"));
  server->Mend();

  const std::string fromItsOwnWindow = "Armoured spearhead";
  Tap(fromItsOwnWindow);
  ASSERT_TRUE(WaitFor("Purchases left: 1/1"));
  Tap(OnTop("btn_buy"));
  ASSERT_TRUE(WaitFor("Received"));
  ReachVipPoints("360/980");
  LoseWhatIsLeft();
  Tap(OnTop("Close"));
  EXPECT_TRUE(Shows("Welcome to the front"));
  EXPECT_FALSE(Shows(fromItsOwnWindow));
}

TEST_F(PayTest, SellsAGiftBagFromItsOwnWindowAndDropsItFromTheStoreBehind) {
  ASSERT_TRUE(EnterLobby());
  OpenStore("Gift bags");
  Tap("First company");
  ASSERT_TRUE(WaitFor("Purchases left: 1/1"));
  Settle();
  std::vector<bool> areCards;
  for (const auto& reward : UIManager::TopPopup()->AllBelow<PanelPart_Reward>()) {
    // The mark is read per reward in the order found, so the expected list also fixes the order of
    // the rewards.
    areCards.push_back(reward->GetObject().FindDeep("CardMark")->Get<SpriteWidget>()->IsEnabled());
  }
  EXPECT_THAT(areCards, testing::ElementsAre(false, false, true, false)) << "diamonds, gold, cards of a tank, orders";
  Tap(OnTop("btn_buy"));
  EXPECT_THAT(Receive(), Contains(ShowInfo{15406, 5}));
  ReachVipPoints("60/300");
  ASSERT_TRUE(WaitFor("Purchases left: 0/1"));
  Tap(OnTop("Close"));
  Settle();
  EXPECT_FALSE(Shows("First company"));
}

TEST_F(PayTest, TellsWhatCameBesideTheDiamonds) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  NextPage();
  TapPrice("2 order slots");
  EXPECT_EQ(Receive(), (Entries{{Good::DIAMONDS, 60, InfoType::Goods, "And yours from now on: 2 order slots"}}));
}

TEST_F(PayTest, RunsAMonthCardForThirtyDays) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  const auto card = Card("Month card");
  TapPrice("Month card");
  ASSERT_TRUE(WaitFor(Localization::Get("PayStore_Tip_MailMonthCard")));
  Tap("OK");
  Settle();
  ExpectWealth(800, 10'000);
  EXPECT_FALSE(card->FindDeep("btn_buy")->Get<Button>()->IsEnabled());
  EXPECT_THAT(ShownTexts(card), Contains(testing::StartsWith("30")));
}

TEST_F(PayTest, TellsOfANewVipLevelAboveAllElse) {
  ASSERT_TRUE(EnterLobby());
  OpenStore();
  const auto store = UIManager::TopPopup();
  PanelVipLevelUp::Open(6, 9980, true);
  // Before the next frame, which may bring the lobby's word that he has no level at all.
  EXPECT_THAT(ShownTexts(store), testing::IsSupersetOf({"VIP 6", "--"})) << "the highest level has no next one";
  // Opened after the VIP news, yet it must end up beneath: Continue has to be reachable before
  // Receive.
  PanelGoodsResultShow::ShowSinglePageGetGoods({{Good::DIAMONDS, 5}});
  Frame(3);
  Picture("store_vip_news");
  Tap("Continue");
  Receive();
}

TEST(PayCentreRecords, AreWrittenAndReadAsThePayCentreHasThem) {
  // The text is compared as a whole, so the order of the keys, null for the two unset var_str
  // fields and 6 written as 6.0 all count.
  EXPECT_EQ((PayOrderReq{.user_id = "7", .currency = "CNY", .price = 6, .item_id = 2, .var_str3 = "Pile"}.ToJson()),
            R"({"user_id":"7","server_id":"tavcn","pay_channel_id":"","lg_channel_id":"tav_tolvencn","currency":"CNY",)"
            R"("price":6.0,"item_id":2,"app_id":"","platform":"Android","language":"zh_cn","role_id":"",)"
            R"("var_str1":null,"var_str2":null,"var_str3":"Pile","is_test":false})");
  // A text under a further key such as notifyUrl is kept for the store, while the null message is
  // accepted and not passed on.
  const auto order = PayOrderRes::Read(R"({"state_code":1,"order_id":"A","message":null,"notifyUrl":"u"})");
  ASSERT_TRUE(order);
  EXPECT_EQ(order->order_id, "A");
  EXPECT_EQ(order->forStore, (std::map<std::string, std::string>{{"notifyUrl", "u"}}));
  // Both readers must refuse all of these. 4294967297 is 2^32 + 1, which would turn into the
  // accepted code 1 if it were cut to 32 bits.
  for (const char* body : {"", "<html>", "[1]", R"({"state_code":1,"more":""})", R"({"state_code":"1"})",
                           R"({"state_code":4294967297})", R"({"message":5})"}) {
    EXPECT_FALSE(PayOrderRes::Read(body) || PayTransactionValidateRes::Read(body)) << body;
  }
}

TEST_F(PayTest, OffersOnlyWhatTheStoreHasPriced) {
  ASSERT_TRUE(EnterLobby());
  ASSERT_TRUE(Wait(PayManager::IsReady));
  const auto manager = PayManager::Instance();
  // A copy, since item 2 leaves the map when the priced list arrives.
  const GemItemBean unpriced = PayManager::MapGemItemBean().at(2);
  // Entries are split at # and their parts at colons. gem_02 has no price and is dropped, while
  // gem_03 stays with one that cannot be read and counts as 0.
  manager->OnPayFinished({PayCode::Products, "gem_01:0.99:USD#gem_02#gem_03:n/a:EUR"});
  EXPECT_THAT(PayManager::MapGemItemBean(), testing::ElementsAre(testing::Key(1), testing::Key(3)));
  EXPECT_EQ(PayManager::ParsePrice(PayManager::ProductInfoList()[0]), 0.99);
  EXPECT_EQ(PayManager::ParsePrice(PayManager::ProductInfoList()[1]), 0);
  manager->Pay(unpriced, 1, {});
  EXPECT_TRUE(WaitFor(Localization::Get("PayCode_Error_invalidProducts")));
  manager->PayChannelCallback("0:too:short");
  EXPECT_TRUE(WaitFor(Localization::Get("PayCode_Error_transactionFailed")));
}

}  // namespace
}  // namespace kx
