// The market, the packs and the gifts of a battle, through the whole client.

#include "city/PanelCityProtect.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/market.hpp"
#include "resources/Localization.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/lobby/goods.hpp"
#include "store/PanelGameStore.hpp"
#include "store/battle/PanelTradeRandomStore.hpp"
#include "store/battle/PanelTradeRandomStore_Item.hpp"
#include "tests/battlefield/hud/hud.hpp"
#include "tests/battlefield/orders.hpp"
#include "tests/events/events.hpp"

namespace kx {
namespace {

using ls::protocol::market::TradingMarketInfoRes;

// Taps and shown texts go through the client, while OnServer changes the battle directly, hence
// the waits between the two.
struct BattleStoresTest : WithEvents<HudTest> {
  // Stages a trade office that belongs to the player's capital and opens the market for it. 5/5
  // appears once the server has answered, so the wares are there when this returns.
  void OpenMarket() {
    ASSERT_TRUE(EnterBattle());
    OnServer([&](server::Commander& me) {
      server::Unit& built = *server::Stage(me, {.kind = Kind::TRADE_OFFICE})[0];
      built.home = me.capital;
      office = built.Id();
    });
    OpenPopup<PanelTradeRandomStore>()->Init(office, {});
    ASSERT_TRUE(WaitFor("5/5"));
  }
  // Searches the topmost window at each call, so the market has to be on top, and an index beyond
  // the wares fails in at().
  static Ref<Object> Ware(size_t index) {
    return &UIManager::TopPopup()->AllBelow<PanelTradeRandomStore_Item>().at(index)->GetObject();
  }
  void Agree() { Tap(Localization::Get("MsgBox_OK")); }
  // The topmost window is looked up again after the first tap, so the second tap goes to the last
  // button of whatever the ware has opened.
  void Buy(size_t ware) {
    Tap(Ware(ware));
    Tap(&UIManager::TopPopup()->AllBelow<Button>().back()->GetObject());
  }
  // Asks the server and not the client's display. The capital must stand, since it is
  // dereferenced.
  int32_t Held(int32_t goods) {
    int32_t amount = 0;
    OnServer([&](server::Commander& me) { amount = server::AmountHeld(*me.Capital(), goods); });
    return amount;
  }
  // The default caller is evaluated where the helper is called, so Wait is handed the test's own
  // place.
  bool WaitForDiamonds(int32_t count, Caller caller = Caller::current()) {
    return Wait([&] { return Player()._diamond() == count; }, caller);
  }

  protocol::common::MapObjId office;
};

TEST_F(BattleStoresTest, TradeAndRefresh) {
  OpenMarket();
  Picture("market");
  Buy(2);  // for diamonds
  const auto got = TakeReceived();
  ASSERT_EQ(got.size(), 1u);
  Settle();
  // Read only after the purchase has settled, since the refresh below is measured from here: 460
  // left would have to become 450.
  const int32_t diamonds = Player()._diamond();
  EXPECT_LT(diamonds, 500);
  EXPECT_THAT(ShownTexts(UIManager::TopPopup()), testing::Contains(std::to_string(diamonds))) << "deducted once";
  // At least, because the capital may have held some of these goods before.
  EXPECT_GE(Held(got[0].id), got[0].num);
  EXPECT_TRUE(Shows("Bought"));
  Tap(Ware(2));
  EXPECT_EQ(UIManager::PopupNum(), 1);
  Picture("market_bought");

  Tap("Refresh");
  Agree();
  ASSERT_TRUE(WaitForDiamonds(diamonds - 10));
  Settle();
  EXPECT_FALSE(Shows("Bought") || Shows("5/5"));
}

TEST_F(BattleStoresTest, TheMarketClosesWhenItsOfficeHasFallen) {
  OpenMarket();
  // The office falls while its market is open, so the client still offers wares that the server
  // must refuse. The refusal has to close the window as well.
  OnServer([&](server::Commander& me) { server::Beat(*me.battle.Find(office), nullptr); });
  Buy(0);
  EXPECT_TRUE(WaitFor("There is no market in this building."));
  EXPECT_TRUE(Wait([] { return UIManager::PopupNum() == 0; }));
}

TEST_F(BattleStoresTest, WhatTheStoreHasSoldIsUsedBeforeDiamonds) {
  ASSERT_TRUE(EnterBattle());
  protocol::common::MapObjId capital;
  OnServer([&](server::Commander& me) { capital = me.Capital()->Id(); });
  OpenPopup<PanelCityProtect>()->Init(capital);
  ASSERT_TRUE(WaitFor("Buy and use"));
  EXPECT_FALSE(Shows("Use"));
  UIManager::ShowPayStore(StoreTab::panelGoodsStore, false);
  Settle();
  // The grant happens on the server while the store covers the window, as a purchase there would.
  // Closing the store must make the window beneath offer the held truce instead of a sale.
  OnServer([](server::Commander& me) { server::Grant(me.battle.world, me.role, {{Good::TRUCE_72, 1}}); });
  CloseWindow();
  ASSERT_TRUE(WaitFor("Use"));
  Tap("Use");
  ASSERT_TRUE(Wait([] { return !Shows("Use"); }));
  EXPECT_EQ(Player()._diamond(), 500);
}

using TradeOfficeTest = OrdersTest;

TEST_F(TradeOfficeTest, OpensTheMarketByItsCommand) {
  const auto office = Stage({.kind = Kind::TRADE_OFFICE}).front();
  Select(office);
  TapCommand(Localization::Get("COMMAND_TRADE"));
  EXPECT_TRUE(WaitFor("5/5"));
}

TEST_F(BattleStoresTest, TheGameStoreKnowsThePlayersGold) {
  ASSERT_TRUE(EnterBattle());
  Tap(Hud("diamonds"));
  Settle();
  Tap("Black market");
  Settle();
  EXPECT_THAT(ShownTexts(UIManager::TopPopup()), testing::Contains("10000"));
}

TEST_F(BattleStoresTest, TheMarketStandsStrangeFigures) {
  OpenMarket();
  // Pushed as if the server had sent it, with a ware that the server does not offer, so that the
  // purchase is refused.
  Push<TradingMarketInfoRes>(
      {.nextRefreshTime = 60'000, .wares = {{77, Good::STEEL, 5, Good::RUBBER, 6}}, .goodsId = Good::MARKET_NEWS});
  Buy(0);
  ASSERT_TRUE(WaitFor("That is no longer on offer."));
  EXPECT_FALSE(Shows("Bought"));
  ASSERT_TRUE(WaitFor("5/5")) << "what was refused is asked anew";
  Push<TradingMarketInfoRes>({.nextRefreshTime = 60'000, .goodsId = Good::MARKET_NEWS});
  Tap("Refresh");  // that takes no goods at all
  ASSERT_TRUE(WaitFor("The price has changed. Please look again."));

  // A short time in place of 60'000, so that the countdown ends within the wait.
  Push<TradingMarketInfoRes>({.nextRefreshTime = 1500, .goodsId = Good::MARKET_NEWS});
  EXPECT_TRUE(WaitFor("5/5")) << "it asks again when the time is over";
  EXPECT_EQ(Player()._diamond(), 500);
}

TEST_F(BattleStoresTest, NobodyPaysToReplaceWaresThatHaveJustCome) {
  OpenMarket();
  // This only opens the question. The time then runs out on the server and, by the pushed zero, in
  // the client too, so the later OK answers a question that no longer holds.
  Tap("Refresh");
  Settle();
  OnServer([](server::Commander& me) { me.battle.world.Skip(30 * server::MINUTE); });
  Push<TradingMarketInfoRes>({.nextRefreshTime = 0});
  Pass(2);
  Agree();
  Settle();
  EXPECT_TRUE(Shows("5/5"));
  EXPECT_EQ(Player()._diamond(), 500);
}

TEST_F(BattleStoresTest, TheDailyGiftIsCollectedOnce) {
  OpenMarket();
  const int32_t crystals = Player()._crystal;
  Tap(InPopup("Charge"));
  Settle();
  Picture("daily_gift");
  Tap("Collect");
  ASSERT_TRUE(WaitFor("Collected. Come again tomorrow."));
  // The text now shown starts with the same letters, so this relies on Shows comparing whole
  // texts.
  EXPECT_FALSE(Shows("Collect"));
  EXPECT_TRUE(Wait([&] { return Player()._crystal > crystals; }));
}

TEST_F(BattleStoresTest, APackIsBoughtAndPaysByLevel) {
  ASSERT_TRUE(EnterBattle());
  Picture("gift_buttons");
  const auto red = Hud("packs")->Children().back()->FindDeep("spr_effect");
  Tap("War chest");
  ASSERT_TRUE(WaitFor("Lv.5:"));
  Picture("pack");
  // Both must be off: level 1 cannot be collected, and the mark on the button stays dark, until
  // the pack is bought.
  EXPECT_FALSE(Beside("Lv.1:", "btn_get")->Get<Button>()->IsEnabled() || red->IsActiveSelf());
  Tap(InPopup("btn_buy"));
  Agree();
  ASSERT_TRUE(WaitForDiamonds(400) && Wait([&] { return red->IsActiveSelf(); }));
  EXPECT_FALSE(Shows("Buy the pack") || Beside("Lv.2:", "btn_get")->Get<Button>()->IsEnabled());

  // The refusal must leave the gift collectable, since the same button is tapped again once the
  // empty trouble has mended the route.
  server->Break("GiftRecieveReq", {.code = server::NoCityToStore});
  Tap(Beside("Lv.1:", "btn_get"));
  ASSERT_TRUE(WaitFor("You have no city to store that in."));
  EXPECT_FALSE(Shows(Localization::Get("PanelBattleGift_HaveGetTip")));
  server->Break("GiftRecieveReq", {});
  const int32_t steel = Held(Good::STEEL);
  Tap(Beside("Lv.1:", "btn_get"));
  ASSERT_TRUE(WaitFor("Collected"));
  EXPECT_GE(Held(Good::STEEL), steel + 1500);
  EXPECT_FALSE(red->IsActiveSelf());
  Picture("pack_bought");
}

TEST_F(BattleStoresTest, APackForMoneyLightsItsOwnButton) {
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World&, server::Role& role) { role.battleScore = 100; });
  ASSERT_TRUE(EnterBattle(SORREL_PLAIN));
  Tap("Lend-lease");
  Tap("CNY 2.99");
  ASSERT_TRUE(WaitLong([] { return !Shows("CNY 2.99"); }));
  EXPECT_EQ(Player()._diamond(), 500);
  CloseWindow();
  Tap("War chest");  // its state is not that of the pack asked for last
  ASSERT_TRUE(WaitFor("Buy the pack"));
  CloseWindow();
  EXPECT_TRUE(Beside("Lend-lease", "spr_effect")->IsActiveSelf());
  EXPECT_FALSE(Beside("War chest", "spr_effect")->IsActiveSelf());
}

TEST_F(BattleStoresTest, TheCapitalsPackageIsUnlockedWithGoodsAndDiamonds) {
  ASSERT_TRUE(EnterBattle());
  // One of the two goods needed is granted, and diamonds make up for the other: 500 - 20 = 480.
  OnServer([](server::Commander& me) { server::Grant(me.battle.world, me.role, {{Good::ORDERS_1, 1}}); });
  const int32_t steel = Held(Good::STEEL);
  Tap(Hud("btGift"));
  Settle();
  for (const auto& tab : UIManager::TopPopup()->AllBelow<EventTab>()) {
    if (ShownTexts(&tab->GetObject()).front() == "Campaign packs") Tap(&tab->GetObject());
  }
  ASSERT_TRUE(WaitFor("1/2"));
  EXPECT_TRUE(IsRed("Campaign packs"));
  Picture("package");
  Tap("Unlock");
  Agree();
  ASSERT_TRUE(WaitFor("Received") && WaitForDiamonds(480));
  EXPECT_GE(Held(Good::STEEL), steel + 5000);
  EXPECT_FALSE(IsRed("Campaign packs"));

  using ls::protocol::bubble::L2CGiftNewRep;
  // At 1999 the offer is still open when it arrives and over 1.1 seconds later, without another
  // message.
  Push<L2CGiftNewRep>({.buyType = false, .startTime = 1999, .level = 4, .success = false});
  EXPECT_TRUE(Shows("Steel train") && Shows("Unlock") && !IsRed("Campaign packs")) << "that of level 3";
  Pass(1.1f);
  EXPECT_TRUE(Shows("Offer is over"));
  Push<L2CGiftNewRep>({.startTime = 9000, .level = 0, .success = false});
  EXPECT_TRUE(Shows("First convoy") && Shows("Not yet on offer"));
}

}  // namespace
}  // namespace kx
