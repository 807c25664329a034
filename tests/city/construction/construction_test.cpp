/*
 * Runs the building orders of a city from the map to the server and back: construction, upgrades,
 * rebuilding, repairs, protection, moving the capital, and the advice given to a player who can't
 * pay. A typical test enters the battle, arranges the server's side in OnServer, selects a
 * building, gives an order through the menu and waits until the client's actors, stocks or texts
 * show the result. The server's clock is moved by Skip, so long work ends without real waiting.
 * Many tests cause a refusal on purpose and check both the warning beforehand and the server's own
 * message.
 */
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/bubbles/BubbleEventManager.hpp"
#include "city/bubbles/PanelBubble.hpp"
#include "city/construction/PanelBuildBuilding.hpp"
#include "city/construction/shortage.hpp"
#include "protocol/lobby/shop.hpp"
#include "protocol/ls/bubble.hpp"
#include "resources/Localization.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/work/processes.hpp"
#include "server/lobby/store/products.hpp"
#include "server/world.hpp"
#include "store/battle/GiftPackStates.hpp"
#include "tests/battlefield/orders.hpp"
#include "tests/city/double_tap.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/boxes/LeftTimeChangeCrystalInfo.hpp"

namespace kx {
namespace {

struct ConstructionTest : OrdersTest {
  // Entering is left to each test, so that it can set the screen size and language first, or enter
  // only the lobby.
  void SetUp() override {}
  // Clears the stage and waits until the city and the arsenal are both exposed on the map, since
  // most tests select one of them next. A failed assertion leaves only this helper, not the test
  // that called it.
  void Enter() {
    ASSERT_TRUE(EnterBattle());
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
    LookAt(Capital(), 0);
    ASSERT_TRUE(Wait([] {
      return Own(Kind::CITY) && Own(Kind::CITY)->Exposed() && Own(Kind::ARSENAL) && Own(Kind::ARSENAL)->Exposed();
    }));
  }

  // Returns the first own actor of a kind in the map's order, or an empty reference if there is
  // none, which the tests use to see that a building is gone. With two cities it may return
  // either, so tests that stage a second one keep a reference to the first beforehand.
  static Ref<Actor> Own(int32_t kind) {
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      if (actor->IsMy() && actor->WeaponType() == kind) return actor;
    }
    return {};
  }
  static PlayerInfo& Player() { return PlayerManager::Instance()->MainPlayer(); }
  // The capital's stock as the client knows it, which follows the server's with a delay; hence the
  // waits around it.
  static int32_t Steel() { return PlayerManager::Instance()->GetCapitalCityInfo()->resMap.At(Good::STEEL).num; }
  // Gives an empty reference while the object isn't shown, so the result serves as a test of
  // whether a window is open.
  static Ref<Object> Popup(const std::string& path) {
    return World::Current().FindShown("UI Root (2D)/UI Camera/AnchorCenter/" + path);
  }
  /// What is paid for is tapped twice.
  void Pay(const std::string& path, Caller caller = Caller::current()) {
    TapTwice(
        *this, [&] { return Popup(path); }, caller);
  }
  void Order(const char* key) { TapCommand(Localization::Get(key)); }
  // Moves the server world's clock, which counts in milliseconds. The client learns of work that
  // ended this way only through the server's messages, so a Wait usually follows.
  void Skip(int64_t seconds) {
    OnServer([&](server::Commander& player) { player.battle.world.Skip(seconds * 1000); });
  }

  // Pays away exactly what is held, then waits for the client to show zero. Without the wait, a
  // window opened next could still judge prices by the old stock.
  void SpendSteel() {
    OnServer([](server::Commander& player) {
      const int32_t steel = server::AmountHeld(*player.Capital(), Good::STEEL);
      server::Pay(*player.Capital(), {{Good::STEEL, steel}});
    });
    ASSERT_TRUE(Wait([] { return Steel() == 0; }));
  }
  /// What the player reads who needs 40 of these goods, and has only oil.
  static std::string Advice(int32_t goods = Good::STEEL) {
    return ExplainShortage(Own(Kind::ARSENAL)->Id(), {{goods, 40}}, {{Good::OIL, 40}});
  }
  static bool Advises(const std::string& way, int32_t goods = Good::STEEL) {
    return Advice(goods).find(way) != std::string::npos;
  }

  // Goes from the city's menu to a tapped plot without checking the outcome, so tests can also use
  // it for orders that have to queue or are refused. The locked card is tapped first and must
  // change nothing. The plot is the same on each call, which makes a second order collide with the
  // first.
  void OrderDepot(const std::string& idleQueues = "2/2") {
    Select(Own(Kind::CITY));
    Order("COMMAND_CONSTRUCT");
    ASSERT_TRUE(Wait([] { return bool(Popup("panelConstruct(Clone)/ScrollView/Grid/2022")); }));
    Pass(0.4f);
    Tap(PixelsOf(*Popup("panelConstruct(Clone)/ScrollView/Grid/2010")));
    EXPECT_TRUE(Shows(Localization::Get("CONSTRUCT_CHOOSE"))) << "the air base is locked";
    EXPECT_TRUE(Shows(Format(Localization::Get("CanBuildNum"), idleQueues)));
    Tap(Popup("panelConstruct(Clone)/ScrollView/Grid/2022"));
    Picture("construct-menu-" + std::to_string(width));
    Tap(Popup("panelConstruct(Clone)/window/RightBottom/bt1"));
    Vec3 plot;
    // The plot's place is read on the server and written to the local variable. Its ground
    // coordinates x and y become x and z, with height 0.
    OnServer([&](server::Commander& player) {
      const Vector2D place = player.battle.ground.FindSite(player.Capital()->territory)->plots.at(4);
      plot = {place.x, 0, place.y};
    });
    Pass(0.4f);
    TapOn(Own(Kind::ARSENAL));  // no free plot: it goes on waiting
    Picture("construct-plots-" + std::to_string(width));
    Tap(PixelsOf(plot));
  }
  void BuildDepot() {
    OrderDepot();
    ASSERT_TRUE(Wait([] { return bool(Own(Kind::SUPPLY_DEPOT)); }));
  }
};

TEST_F(ConstructionTest, ACardAndAPlotMakeABuilding) {
  Enter();
  const int32_t steel = Steel();
  BuildDepot();
  EXPECT_TRUE(Own(Kind::SUPPLY_DEPOT)->HasState(MapObjState::Buiding));
  EXPECT_EQ(SelectedIds(), std::vector{Own(Kind::SUPPLY_DEPOT)->Id()});
  // The depot costs 60 steel, and the 60 seconds skipped below are enough to finish it.
  EXPECT_TRUE(Wait([&] { return Steel() == steel - 60; }));
  Pass(1);
  Picture("construct-site");
  Skip(60);
  EXPECT_TRUE(Wait([] { return !Own(Kind::SUPPLY_DEPOT)->HasState(MapObjState::Buiding); }));
  EXPECT_TRUE(CommonInfoManager::GetInternalAffarisBuildPads().Contains(Own(Kind::CITY)->Id()));
  // Building the list again must bring the city's mark back, so the mark can't live in the list
  // alone.
  CommonInfoManager::InitInternalAffarisBuildPads();
  EXPECT_EQ(1u, CommonInfoManager::GetInternalAffarisBuildPads().Size()) << "the mark is kept";

  // The new depot is still selected from its construction, so the orders go to it without another
  // Select.
  Order("COMMAND_DESTROY_BUILDING");
  Tap(Localization::Get("MESSAGEBOX_YES"));
  ASSERT_TRUE(Wait([] { return Own(Kind::SUPPLY_DEPOT)->HasState(MapObjState::Destroying); }));
  Order("COMMAND_FINISH_QUICKLY");
  WaitFor(Localization::Get("LobbyOfficerRecruit_Free"));
  Pay("panelCostCrystalBox(Clone)/bt1");
  EXPECT_TRUE(Wait([] { return !Own(Kind::SUPPLY_DEPOT); }));
}

// Credits a product that lets orders wait, then keeps the annexes busy so that no build queue is
// idle ("0/2"). The first order is then announced as waiting. The second aims at the same plot and
// is refused as taken, which shows that a waiting order already holds its plot.
TEST_F(ConstructionTest, WhatHasToWaitForABuildQueueIsSaidOnTheMap) {
  Enter();
  OnServer([](server::Commander& player) {
    constexpr int32_t WAITING_QUEUE = 8;
    server::World& world = player.battle.world;
    server::Credit(world, player.role, *world.tables.GetConfig<path::TPayPrototype>().Get(WAITING_QUEUE), "order");
    // 1,000,000 ms are more than 16 minutes, so none of this work ends and frees a queue during
    // the test.
    for (server::Unit* annex : server::AnnexesOf(*player.Capital()))
      server::StartProcess(*annex, {.kind = MapObjState::Leveluping, .duration = 1'000'000});
  });
  ASSERT_TRUE(Wait([] { return Actor::GetSubBuildings(Own(Kind::CITY)).back()->HasState(MapObjState::Leveluping); }));
  OrderDepot("0/2");
  EXPECT_TRUE(WaitFor(Format(Localization::Get("Country_BuildPrompt7"), "Supply depot")));
  OrderDepot("0/2");
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::PlotTaken)));
}

TEST_F(ConstructionTest, WithoutAFreePlotNobodyIsAskedToTapOne) {
  constexpr int32_t NO_FREE_PLOT = 545;
  Enter();
  OnServer([](server::Commander& player) {
    const server::Unit& capital = *player.Capital();
    const auto& plots = player.battle.ground.FindSite(capital.territory)->plots;
    // Fills the plots behind those of the existing annexes. If 3 annexes stood on 12 plots, towers
    // would go on plots 3 to 11. The client must list all 12 buildings before the menu opens, or
    // it might still see a free plot.
    for (size_t i = server::AnnexesOf(capital).size(); i < plots.size(); ++i)
      player.battle.Place({player.id, Kind::GUN_TOWER, plots[i], 1, 1, capital.Id().instance});
  });
  Wait([] { return Actor::GetSubBuildings(Own(Kind::CITY)).size() == 12; });
  Select(std::vector{Own(Kind::CITY)});
  Order("COMMAND_CONSTRUCT");
  Tap("Supply depot");
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(NO_FREE_PLOT)));
  EXPECT_TRUE(Wait([] { return !Popup("panelConstruct(Clone)"); }));
  EXPECT_FALSE(Shows(Localization::Get("GAMEUNITFUNC_CONSTRUCT_DETAIL")));
}

TEST_F(ConstructionTest, WhoCantPayIsToldBeforeHeLooksForAPlot) {
  Enter();
  SpendSteel();
  Select(Own(Kind::CITY));
  Order("COMMAND_CONSTRUCT");
  ASSERT_TRUE(Wait([] { return bool(Popup("panelConstruct(Clone)/ScrollView/Grid/2022")); }));
  EXPECT_TRUE(WaitFor(Advice())) << "there is nothing that he can pay for";
  Picture("construct-unpaid-all");
  // The first advice has to fade before the card is tapped; otherwise the check below could find
  // the old message and pass without a new one.
  ASSERT_TRUE(Wait([] { return !Shows(Advice()); }));
  Tap(Popup("panelConstruct(Clone)/ScrollView/Grid/2022"));
  Tap("Choose a plot");
  // Advice asks about 40 steel although the depot costs 60, so the expected sentence can't depend
  // on the amount.
  EXPECT_TRUE(WaitFor(Advice()));
  Pass(0.5f);
  Picture("construct-unpaid");
}

// Walks through the sources of steel one after another. Each step changes one fact on the server,
// and the advice must change with it: no works yet, works in ruins, a second city with enough
// stock, and finally a pack that has been bought but not collected.
TEST_F(ConstructionTest, WhoLacksSteelReadsWhereHeGetsIt) {
  Enter();
  SpendSteel();
  EXPECT_EQ("", Advice(Good::OIL)) << "there is enough";
  EXPECT_TRUE(Wait([] {
    return Advises("choose \"Build\" there (Steelworks). \"War chest\" has some for 100 diamonds.");
  })) << Advice();
  OnServer([](server::Commander& player) {
    const server::Unit& capital = *player.Capital();
    const Vector2D place{capital.Place().x + 70, capital.Place().y};
    // The works are placed beside the capital, tied to it by its instance, and beaten at once, so
    // the advice has ruins to name.
    server::Beat(*player.battle.Place({player.id, Kind::STEELWORKS, place, 1, 1, capital.Id().instance}), nullptr);
  });
  EXPECT_TRUE(Wait([] { return Advises("Your works at Haskholm lie in ruins (Steelworks)"); })) << Advice();
  EXPECT_TRUE(Advises("press \"Collect\"", Good::RUBBER)) << "works of his make that";
  EXPECT_TRUE(Advises("an hour", Good::MONEY));
  // When several goods are lacking, the text first names them all and then explains each one in
  // turn.
  EXPECT_THAT(ExplainShortage(Own(Kind::ARSENAL)->Id(), {{Good::MONEY, 500}, {Good::STEEL, 300}}, {}),
              testing::HasSubstr("Money, Steel. Money: You get"));

  // Stage puts its units at origin, so this moves the second city away from the capital.
  origin = Capital() + Vec3{190, 0, 0};
  const MapObjId second = Stage({.kind = Kind::CITY}).front()->Id();
  OnServer([&](server::Commander& player) { server::Receive(player.Own(second), {{Good::STEEL, 500}}); });
  EXPECT_TRUE(Wait([] { return Advises(" has enough: a trade office there can send some"); })) << Advice();

  constexpr int32_t WAR_CHEST = 512, WITH_DIAMONDS = 2;
  // Buying the pack doesn't deliver its goods. The client has to ask for the list of packs to
  // receive before the advice can change from the price to "collect now".
  Tell<ls::protocol::bubble::GiftPackageBuyReq>({WAR_CHEST, WITH_DIAMONDS});
  GiftPackStates::OfScene().RequestGiftPackageRecieveList(WAR_CHEST);
  EXPECT_TRUE(Wait([] { return Advises("Steel. \"War chest\" has some that you can collect now."); })) << Advice();
}

TEST_F(ConstructionTest, WhoCantPayForRebuildingSeesItBeforeHeIsRefused) {
  Enter();
  SpendSteel();
  const MapObjId arsenal = Own(Kind::ARSENAL)->Id();
  OnServer([&](server::Commander& player) { server::Beat(player.Own(arsenal), nullptr); });
  ASSERT_TRUE(Wait([] { return Own(Kind::ARSENAL)->HasState(MapObjState::RUIN); }));
  Select(Own(Kind::ARSENAL));
  Order("COMMAND_REBUILD");
  const std::string yes = Localization::Get("MESSAGEBOX_YES");
  ASSERT_TRUE(WaitFor("Rebuild Arsenal?\n" + Advice()));
  Picture("rebuild-unpaid");
  // The button looks inactive but still takes the tap, so the player gets the server's refusal
  // instead of no answer.
  EXPECT_EQ(LabelOf(yes)->GetObject().Above<Button>()->SkinName(), "button.idle");
  Tap(yes);
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::NotEnoughStock)));
  Picture("rebuild-refused");
}

TEST_F(ConstructionTest, WhereOrderHasToBeRestoredFirstNobodyIsAskedToRebuildInVain) {
  Enter();
  const MapObjId arsenal = Own(Kind::ARSENAL)->Id();
  OnServer([&](server::Commander& player) {
    server::Beat(player.Own(arsenal), nullptr);
    server::Beat(*player.Capital(), nullptr);
  });
  // Both ruins have to be known to the client before the box opens, because the state of the city
  // decides which reason the box gives.
  ASSERT_TRUE(Wait(
      [] { return Own(Kind::ARSENAL)->HasState(MapObjState::RUIN) && Own(Kind::CITY)->HasState(MapObjState::RUIN); }));
  Select(Own(Kind::ARSENAL));
  Order("COMMAND_REBUILD");
  const std::string refusal = Localization::GetErrMsg(server::CentreInRuins), yes = Localization::Get("MESSAGEBOX_YES");
  ASSERT_TRUE(WaitFor("Rebuild Arsenal?\n" + refusal));
  Picture("rebuild-in-ruins");
  EXPECT_EQ(LabelOf(yes)->GetObject().Above<Button>()->SkinName(), "button.idle");
  Tap(yes);
  EXPECT_TRUE(WaitFor(refusal));
}

TEST_F(ConstructionTest, TheArsenalTellsWhatItLacksBeforeItRefuses) {
  const std::string tank = "panelManufacture(Clone)/content/typeList/Panel/Anchor_Left/grid/5406";
  Enter();
  SpendSteel();
  Select(Own(Kind::ARSENAL));
  Order("COMMAND_MANUFACTURE");
  ASSERT_TRUE(Wait([&] { return bool(Popup(tank)); }));
  Pass(0.4f);
  // Choosing the tank is enough to bring up the advice; nothing has been ordered yet.
  Tap(Popup(tank));
  EXPECT_TRUE(WaitFor(Advice()));
  Pass(0.5f);
  Picture("arsenal-lacks-steel");
}

TEST_F(ConstructionTest, ASiteThatIsCancelledGivesItsPriceBack) {
  // These have to be set before Enter. The orders are found through their localization keys, so
  // they work in this language as well.
  width = 1024, height = 768, language = "tc";
  Enter();
  const int32_t steel = Steel();
  BuildDepot();
  Order("COMMAND_CANCEL_PROCESS");
  Tap(Localization::Get("MESSAGEBOX_YES"));
  // The whole price comes back: the stock equals what it was before the 60 steel were paid.
  EXPECT_TRUE(Wait([&] { return !Own(Kind::SUPPLY_DEPOT) && Steel() == steel; }));
}

TEST_F(ConstructionTest, WhoStopsWorkThatIsDoneReadsThatItIsOver) {
  Enter();
  OnServer([](server::Commander& player) {
    server::StartProcess(*player.Capital(), {.kind = MapObjState::Leveluping, .duration = 60'000});
  });
  Wait([] { return Own(Kind::CITY)->HasState(MapObjState::Leveluping); });
  Select(std::vector{Own(Kind::CITY)});
  Order("COMMAND_CANCEL_PROCESS");
  WaitFor(Localization::Get("MESSAGEBOX_CANCELPROCESS"));
  // The work takes 60 seconds and the clock moves by 61 while the question is still open. Waiting
  // for level 2 makes sure that the answer "yes" comes after the end of the work.
  Skip(61);
  Wait([] { return Own(Kind::CITY)->InstLevel() == 2; });
  Tap(Localization::Get("MESSAGEBOX_YES"));
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::WorkIsOver)));
}

// Without crystals, the price of finishing comes out of the gems: 5 less the 3 shown leave 2. The
// arsenal is tried first, because its upgrade is barred until the city reaches level 3.
TEST_F(ConstructionTest, AnUpgradeIsFinishedForThePriceShown) {
  Enter();
  OnServer([](server::Commander& player) {
    player.role.crystal = 0;
    player.role.gem = 5;
    player.NoteChange();
  });
  Select(Own(Kind::ARSENAL));
  Order("COMMAND_UPGRADE_BUILDING");
  WaitFor("City level 3");
  Picture("upgrade-barred");
  EXPECT_EQ(Popup("panelUpgradeBuilding(Clone)/window/RB/bt2")->Get<Button>()->SkinName(), "button.idle");
  Tap("Cancel");

  Select(Own(Kind::CITY));
  Order("COMMAND_UPGRADE_BUILDING");
  WaitFor("+1200");
  Picture("upgrade");
  Pay("panelUpgradeBuilding(Clone)/window/RB/bt2");
  Select(std::vector{Own(Kind::CITY)});
  Order("COMMAND_FINISH_QUICKLY");
  WaitFor("x3");
  Picture("finish");
  Pay("panelCostCrystalBox(Clone)/bt1");
  EXPECT_TRUE(Wait([] { return Own(Kind::CITY)->InstLevel() == 2 && Player()._moneyRate == 4200; }));
  EXPECT_EQ(2, Player()._diamond());

  Select(std::vector{Own(Kind::CITY)});
  Order("COMMAND_UPGRADE_BUILDING");
  WaitFor("Lv.2 [00ff00] → Lv.3");
  // Raises the level behind the open window and announces it as a finished upgrade, so the window
  // has to refresh by itself.
  OnServer([](server::Commander& player) {
    player.Capital()->SetLevel(3);
    server::AnnounceDone(*player.Capital(), server::BuildNews::Upgraded);
  });
  EXPECT_TRUE(WaitFor("Lv.3 [00ff00] → Lv.4")) << "the window follows an upgrade that ends under it";
}

// The box starts with 301.5 seconds left and a price of 8. A good second later the price is 3, so
// it follows the remaining time and not the value passed in. When the time runs out, the box
// closes and reports a cancellation through the second callback.
TEST_F(ConstructionTest, TheCrystalBoxGetsCheaperAndClosesWithItsTime) {
  Enter();
  bool isCancelled = false;
  UIManager::ShowCrystalCostBoxWithLeftTime("", 8, {}, {nullptr, [&] { isCancelled = true; }}, 301'500,
                                            CrystalPriceType::BuildingLeftTime);
  Frame();
  EXPECT_TRUE(Shows("x8"));
  Pass(1.1f);
  EXPECT_TRUE(Shows("x3"));
  WaitLong([&] { return isCancelled; });
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(ConstructionTest, RuinsArePacifiedAndRebuiltAndDamageRepaired) {
  Enter();
  Select(Own(Kind::CITY));
  OnServer([](server::Commander& player) {
    for (server::Unit* building : server::BuildingsAt(*player.Capital())) server::Beat(*building, nullptr);
  });
  TapTwice(*this, Localization::Get("COMMAND_PACIFY"));
  Wait([] { return Own(Kind::CITY)->HasState(MapObjState::Pacifying); });
  // The second tap must not send a second order, which the server would refuse as busy.
  EXPECT_FALSE(Shows(Localization::GetErrMsg(server::Busy)));
  Skip(30);
  Select(std::vector{Own(Kind::ARSENAL)});
  Order("COMMAND_REBUILD");
  WaitFor("55");
  Picture("rebuild");
  Tap(Localization::Get("MESSAGEBOX_YES"));
  // Rebuilding shows the same state as pacifying, and again 30 seconds are enough to finish it.
  Wait([] { return Own(Kind::ARSENAL)->HasState(MapObjState::Pacifying); });
  Skip(30);
  OnServer([](server::Commander& player) {
    // The arsenal needs some damage before a repair can be offered, and NoteChange makes the
    // client hear of it.
    player.Own(Own(Kind::ARSENAL)->Id()).SetStrength(10), player.Own(Own(Kind::ARSENAL)->Id()).NoteChange();
  });
  Order("COMMAND_REPAIR");
  Order("COMMAND_REPAIR_CANCEL");
  EXPECT_TRUE(Wait([] { return !Own(Kind::ARSENAL)->HasState(MapObjState::Repairing); }));
}

// The city is selected only once. The menu has to follow the change of state by itself, first
// losing "Taxes" and then getting it back.
TEST_F(ConstructionTest, ARuinOffersNoTaxesUntilOrderIsRestored) {
  Enter();
  Select(Own(Kind::CITY));
  const auto offersTaxes = [] { return std::ranges::count(Offered(), "Taxes") > 0; };
  ASSERT_TRUE(Wait(offersTaxes));
  OnServer([](server::Commander& player) { server::Beat(*player.Capital(), nullptr); });
  EXPECT_TRUE(Wait(std::not_fn(offersTaxes)));
  Order("COMMAND_PACIFY");
  Wait([] { return Own(Kind::CITY)->HasState(MapObjState::Pacifying); });
  Skip(30);
  EXPECT_TRUE(Wait(offersTaxes));
}

TEST_F(ConstructionTest, TheProtectionWindowGoesWithItsCity) {
  Enter();
  const Ref<Actor> capital = Own(Kind::CITY);
  origin = Capital() + Vec3{190, 0, 0};
  Stage({.kind = Kind::CITY});
  Select(std::vector{capital});
  Order("COMMAND_CITY_PROTECT");
  WaitFor("Free (1)");
  // The tap happens within the server call, before the client has heard of the loss, so the window
  // still offers the protection. The request then reaches a server where the city belongs to
  // someone else.
  OnServer([&](server::Commander& player) {
    server::HandOver(*player.Capital(), int64_t(MapObjId::NPC) << 60 | 1);
    Tap("Free (1)");
  });
  WaitFor(Localization::GetErrMsg(server::NotYours));
  EXPECT_TRUE(Wait([] { return !UIManager::Popuping(); }));
}

TEST_F(ConstructionTest, TheMenuGoesWithACityThatIsLost) {
  Enter();
  Select(Own(Kind::CITY));
  Order("COMMAND_CONSTRUCT");
  Wait([] { return bool(Popup("panelConstruct(Clone)/ScrollView/Grid/2022")); });
  // The new owner is a non-player id: the NPC kind in the bits from 60 up and a 1 below it.
  OnServer([](server::Commander& player) { server::HandOver(*player.Capital(), int64_t(MapObjId::NPC) << 60 | 1); });
  EXPECT_TRUE(Wait([] { return !Popup("panelConstruct(Clone)"); }));
}

TEST_F(ConstructionTest, TheWindowsOfABuildingCloseWhenTheMapLeavesIt) {
  Enter();
  for (const auto& [kind, command] :
       {std::pair{Kind::CITY, "COMMAND_CONSTRUCT"}, {Kind::ARSENAL, "COMMAND_MANUFACTURE"}}) {
    // The round before moved the camera far away, so it has to return and the building has to be
    // exposed again before it can be selected.
    LookAt(Capital(), 0);
    ASSERT_TRUE(Wait([&] { return Own(kind) && Own(kind)->Exposed(); }));
    Select(Own(kind));
    Order(command);
    ASSERT_TRUE(Wait([] { return UIManager::Popuping() && !UIManager::IsWaiting(); }));
    TerrainCamera::Instance()->LookAtLogicPos(Capital() + Vec3{1800, 0, 0});
    EXPECT_TRUE(Wait([] { return !UIManager::Popuping(); })) << command;
  }
  // The windows close because the map moved on, so the player must not read that the city no
  // longer exists.
  EXPECT_FALSE(Shows(Localization::Get("CONSTRUCT_CENTER_NOT_EXIST")));
}

TEST_F(ConstructionTest, TheTaxComesByItsBubbleAndATruceShowsItsClock) {
  Enter();
  // Looked up anew on each call, because a timer and its bubble can appear or vanish between two
  // frames.
  const auto timer = [](int32_t type) {
    return BubbleEventManager::Instance()->GetBubbleEventTimer(type, Own(Kind::CITY)->Id());
  };
  ASSERT_TRUE(Wait([&] { return timer(BubbleEvent::Type_Tax) && timer(BubbleEvent::Type_Tax)->goBubble; }));
  const int32_t money = Player()._money;
  Picture("bubbles");
  Tap(timer(BubbleEvent::Type_Tax)->goBubble->GetObject().Find("spr_bubble"));
  // At least 750, not exactly, because the city's regular income may arrive in the meantime.
  EXPECT_TRUE(Wait([&] { return Player()._money >= money + 750; }));
  // The tax request has to be answered and its bubble gone before the gold bubble is tapped.
  Wait([&] { return !timer(BubbleEvent::Type_Tax)->goBubble && !UIManager::IsWaiting(); });
  const int32_t gold = GameLobbyManager::RoleData.money;
  Tap(timer(BubbleEvent::Type_Gold)->goBubble->GetObject().Find("spr_bubble"));
  EXPECT_TRUE(Wait([&] { return GameLobbyManager::RoleData.money == gold + 100; }));

  Select(Own(Kind::CITY));
  Order("COMMAND_CITY_PROTECT");
  WaitFor("Free (1)");
  TapTwice(*this, "Free (1)");
  WaitFor("08h00m");
  Picture("protect");
  Tap(Popup("panelCityProtect(Clone)/Title/Close"));
  // The clock is already running, so any of the ways to write just under or exactly 8 hours will
  // do.
  EXPECT_TRUE(Wait([] { return Shows("7h59m") || Shows("8h0m") || Shows("8h"); }));
  Picture("shield");

  Tap(timer(BubbleEvent::Type_Affairs)->goBubble->GetObject().Find("spr_bubble"));
  WaitFor(Localization::Get("AFFAIR_SCRAP"));
  Picture("affair");
  Key("Escape");
  EXPECT_FALSE(Shows(Localization::Get("AFFAIR_SCRAP")) || UIManager::Popuping());
}

TEST_F(ConstructionTest, TheCapitalMovesToTheCityThatTheBoxNames) {
  Enter();
  const Ref<Actor> first = Own(Kind::CITY);
  origin = Capital() + Vec3{190, 0, 0};
  const Ref<Actor> second = Stage({.kind = Kind::CITY}).front();
  OnServer([](server::Commander& player) { player.role.crystal = 25; });
  Select(std::vector{second});
  Order("COMMAND_MOVE_CAPITAL");
  WaitFor("x20");
  EXPECT_EQ(first->Id(),
            BubbleEventManager::Instance()->GetBubbleEventTimer(BubbleEvent::Type_MoveCapital, {})->bubble.id);
  // Selecting the other city while the box is open must not change its target: the capital still
  // moves to the second city. The price of 20 leaves 5 of the 25 crystals.
  Select(std::vector{first});
  Pay("panelCostCrystalBox(Clone)/bt1");
  EXPECT_TRUE(Wait([&] { return Player()._capitalId == second->InstId() && Player()._crystal == 5; }));
  EXPECT_TRUE(
      Wait([&] { return !BubbleEventManager::Instance()->GetBubbleEventTimer(BubbleEvent::Type_Tax, first->Id()); }));
}

TEST_F(ConstructionTest, TheBuildDialogTellsTheYieldOfItsGround) {
  Enter();
  int32_t works = 0, yield = 0;
  OnServer([&](server::Commander& player) {
    // Takes the first pair of the site's yields, the kind of works and its hourly amount, so the
    // expected text follows the map's data.
    std::tie(works, yield) = *player.battle.ground.FindSite(player.Capital()->territory)->yields.begin();
  });
  bool isSure = false;
  // The dialog is opened directly with made-up costs. Its second callback sets the flag, so the
  // test needs no answer from the server.
  OpenPopup<PanelBuildBuilding>()->Init(
      {.type = works, .money = 120, .time = 60, .conditions = {{{1}, Kind::CITY, 2, false}}},
      Own(Kind::CITY)->ServerPosLogic(), {}, {nullptr, [&] { isSure = true; }}, {});
  EXPECT_TRUE(WaitFor(std::to_string(yield) + "/h"));
  Picture("build-dialog");
  Tap("Build");
  EXPECT_TRUE(isSure);
}

TEST_F(ConstructionTest, AVillagePanelWantsASiteAndGoesWithTheFirstCity) {
  Enter();
  const Ref<Object> panel =
      UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelSelectVillage");
  Tap("Found city");
  EXPECT_TRUE(WaitFor("Select the site of a city first."));
  OnServer([](server::Commander& player) { player.NoteCityChange(); });
  // The reference turns empty once its object is destroyed, so holding it here doesn't keep the
  // panel alive.
  EXPECT_TRUE(Wait([&] { return !panel; }));
}

TEST_F(ConstructionTest, TheRandomShopIsMarkedOnceItsTimeHasPassed) {
  ASSERT_TRUE(EnterLobby());
  // One refresh time lies a second in the past and must set the mark; the other lies a minute
  // ahead and must clear it again.
  for (const int64_t ahead : {-1000, 60'000}) {
    Push<lobby::protocol::shop::LobbyRandomShopTimeRep>({.nextRefreshTime = GameLobbyManager::ServerTime() + ahead});
    EXPECT_EQ(ahead < 0, CommonInfoManager::GetRandomShopRedState());
  }
}

}  // namespace
}  // namespace kx
