/*
 * Plays the making of weapons, troops and supplies through the client's windows and checks the
 * stocks and queues on the server. A test enters the battle, arranges units and goods on the
 * server, waits until the client has the actors, and then opens a building's window by its
 * command. Orders are paid with a double tap, and time is skipped on both sides to finish them.
 * Several tests damage, remove or hand over a building while its window is open, to see that the
 * refusal is shown and that nothing is charged or left waiting.
 */
#include "battlefield/hud/lists/PanelCityAndTroopList.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "resources/Localization.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/cards/cards.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "tests/battlefield/orders.hpp"
#include "tests/city/double_tap.hpp"
#include "troops/PanelTroopMain.hpp"
#include "troops/arsenal/PanelManufacture.hpp"
#include "troops/queue/PanelQueueItem.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using server::Commander;

struct TroopsTest : OrdersTest {
  void SetUp() override {}
  // Clears the stage, so that the units a test adds aren't mixed with others, and waits until the
  // three buildings used below have reached the client. A failed ASSERT leaves just this method,
  // not the test that called it.
  void Enter() {
    ASSERT_TRUE(EnterBattle());
    OnServer([](Commander& player) { server::ClearStage(player.battle); });
    LookAt(Capital(), 0);
    ASSERT_TRUE(Wait(
        [] { return Own(Kind::CITY) && Own(Kind::ARSENAL) && Own(Kind::BARRACKS) && Own(Kind::BARRACKS)->Exposed(); }));
  }

  // Looks at what the client knows, which lags behind the server, so wait for a result after a
  // change there. Gives the first match in the order of the actors, or an empty Ref.
  static Ref<Actor> Own(int32_t kind) {
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      if (actor->IsMy() && actor->WeaponType() == kind) return actor;
    }
    return {};
  }
  // The server's counterpart of Own. The player must have a unit of this kind, since the result of
  // the search is used unchecked.
  static server::Unit& UnitOf(Commander& player, int32_t kind) {
    return **std::ranges::find(player.battle.UnitsOf(player.id), kind, [](auto* unit) { return unit->kind.id; });
  }
  // Puts a new troop straight into the barracks. The reference lets the caller change it further
  // within the same visit.
  static server::Unit& Station(Commander& player, int32_t kind, int32_t size) {
    server::Unit& troop = *server::Stage(player, {.kind = kind, .size = size})[0];
    server::TakeIn(UnitOf(player, Kind::BARRACKS), troop);
    return troop;
  }
  // Counts what the capital holds on the server, not what the client shows, so the player must
  // still have a capital.
  int32_t Held(int32_t goods) {
    int32_t amount = 0;
    OnServer([&](Commander& player) { amount = server::AmountHeld(*player.Capital(), goods); });
    return amount;
  }

  // Names the full path from the root, so that equal names in another window can't match. An empty
  // path means the panel itself, and the Ref is empty while it isn't shown.
  static Ref<Object> Popup(const std::string& panel, const std::string& path = {}) {
    return World::Current().FindShown("UI Root (2D)/UI Camera/AnchorCenter/" + panel + "(Clone)" +
                                      (path.empty() ? "" : "/" + path));
  }
  // Waits for the object and looks it up again for the tap. If it doesn't appear in time, nothing
  // is tapped.
  void TapIn(const std::string& panel, const std::string& path, Caller caller = Caller::current()) {
    if (Wait([&] { return bool(Popup(panel, path)); }, caller)) Tap(Popup(panel, path), caller);
  }
  void TapText(const char* key, Caller caller = Caller::current()) { Tap(Localization::Get(key), caller); }
  /// What is paid for or selected is tapped twice.
  void Pay(const char* key, Caller caller = Caller::current()) { TapTwice(*this, Localization::Get(key), caller); }
  // Hands over a way to find the object and not the object itself, so it can be looked up anew
  // between the two taps.
  void PayIn(const std::string& panel, const std::string& path, Caller caller = Caller::current()) {
    TapTwice(
        *this, [&] { return Popup(panel, path); }, caller);
  }
  // The building has to be known to the client already, or there is nothing to select.
  void Open(int32_t building, const char* command) {
    Select({Own(building)});
    TapCommand(Localization::Get(command));
  }
  static std::vector<Ref<PanelQueueItem>> Queued() { return UIManager::TopPopup()->AllBelow<PanelQueueItem>(); }
  // Counts entries only when no answer is pending and a single popup is open. That order matters:
  // with a message box on top, Queued would search the box and find none, which would pass for an
  // empty queue.
  bool WaitForQueue(size_t entries, Caller caller = Caller::current()) {
    return Wait([&] { return !UIManager::IsWaiting() && UIManager::PopupNum() == 1 && Queued().size() == entries; },
                caller);
  }
  /// For the server and the client alike.
  void LetTimePass(int32_t seconds) {
    // The server jumps at once, while the client draws its way there in quarter seconds: 61
    // seconds are 244 frames of 0.25.
    OnServer([&](Commander& player) { player.battle.world.Skip(seconds * 1000); });
    Frame(seconds * 4, 0.25f);
  }
  void TypeCount(const std::string& count) {
    Tap(UIManager::TopPopup()->FindDeep("input"));
    Type(count);
  }
  // Hands the capital to a foreign owner, which takes the barracks from the player as well.
  // Returns when the client no longer counts them as his.
  void LoseCapital() {
    OnServer([](Commander& player) {
      server::Stage(player, {.kind = Kind::CITY, .offset = {260, 0}});  // or he would be in exile
      // The owner's id carries its type from bit 60 up and the number 1 below; the shift binds
      // before the or.
      server::HandOver(*player.Capital(), int64_t(MapObjId::NPC) << 60 | 1);
    });
    ASSERT_TRUE(Wait([] { return !Own(Kind::BARRACKS); }));
  }
  // Pays to finish the whole queue at once and waits until it is empty and the payment box is
  // gone.
  void FinishAll() {
    TapText("QUEUE_FINISH_ALL");
    PayIn("panelCostCrystalBox", "bt1");
    WaitForQueue(0);
  }
  // The first row is plain proto and the later ones are numbered, so row 1 is proto1.
  static std::string TroopRow(int row) {
    return "ListNew/ListPanel/Clipping Panel/Grid/proto" + (row > 0 ? std::to_string(row) : "");
  }
  void SelectTroop(int row) { TapIn("panelTroopsInHouse", TroopRow(row)); }
  void Act(const std::string& button) { TapIn("panelTroopsInHouse", "ListNew/Btns/" + button); }
};

TEST_F(TroopsTest, WeaponsBecomeATroopThatIsLaunched) {
  Enter();
  const int32_t steel = Held(Good::STEEL);
  Open(Kind::ARSENAL, "COMMAND_MANUFACTURE");
  WaitFor(Localization::Get("MANUFACTURE_QUEUE_EMPTY"));
  Picture("arsenal-empty");
  const std::string cards = "content/typeList/Panel/Anchor_Left/grid/";
  TapIn("panelManufacture", cards + "5402");
  // The count offered at first needs 600 steel. The 200 typed next cost 200, so a rifleman takes
  // one.
  WaitFor("600/" + std::to_string(steel));
  TypeCount("200");
  WaitFor("01m00s");
  Picture("arsenal-count");
  Pay("PanelWeaponCountBox_Produce");
  ASSERT_TRUE(WaitForQueue(1));
  EXPECT_EQ(steel - 200, Held(Good::STEEL));
  TapIn("panelManufacture", cards + "5406");
  Pay("PanelWeaponCountBox_Produce");
  ASSERT_TRUE(WaitForQueue(2));
  Picture("arsenal");

  // The order was announced as 01m00s, so 61 seconds finish it and leave the second one in the
  // queue.
  LetTimePass(61);
  ASSERT_TRUE(WaitForQueue(1));
  EXPECT_EQ(200, Held(Kind::RIFLEMEN));
  Tap(Queued().front()->GetObject().Find("Cancel"));
  Picture("arsenal-cancel");
  TapText("MsgBox_OK");
  ASSERT_TRUE(WaitForQueue(0));
  // Cancelling gives back all that the second order took; what is missing is still the 200 of the
  // first.
  EXPECT_EQ(steel - 200, Held(Good::STEEL));
  TapIn("panelManufacture", "Title/Close");

  OnServer([](Commander& player) { server::Receive(*player.Capital(), {{Kind::STUART, 5}, {Kind::SPITFIRE, 4}}); });
  Open(Kind::BARRACKS, "COMMAND_FORM_TROOP");
  WaitFor("200/200");
  Picture("form");
  PayIn("panelFormTroop", "content/Res/bt1");
  ASSERT_TRUE(WaitForQueue(1));
  Picture("base-forming");
  EXPECT_TRUE(Popup("panelTroopsInHouse", "ListNew/LeftTop/Top/QueueInfo/AllQuick"));
  FinishAll();
  SelectTroop(0);
  Picture("base");
  // The city's name isn't fixed, so just the beginning and the end of the message are compared.
  const auto isTold = [] {
    return std::ranges::any_of(ShownTexts(), [](const std::string& text) {
      return text.starts_with("New troop in the Army base of ") && text.ends_with(": Riflemen. Send it out.");
    });
  };
  ASSERT_TRUE(WaitLong(isTold));
  Act("LanchOut");
  EXPECT_TRUE(Wait([&] { return !isTold(); })) << "he has just done so";
  ASSERT_TRUE(Wait([] { return bool(Own(Kind::RIFLEMEN)); }));
  EXPECT_EQ(200, Own(Kind::RIFLEMEN)->Attr().curNum);
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(TroopsTest, TheArsenalTellsHowManyOfAWeaponItsCitysBaseFormsNow) {
  Enter();
  OnServer([](Commander& player) { server::GainExperience(player, 600); });  // a rank that allows larger troops
  // The new rank has to reach the client before the window opens, because the limit is worked out
  // there.
  ASSERT_TRUE(Wait([] { return PanelTroopMain::GetMaxBuildTroopValue(Kind::FIELD_GUN) == 24; }));
  Open(Kind::ARSENAL, "COMMAND_MANUFACTURE");
  TapIn("panelManufacture", "content/typeList/Panel/Anchor_Left/grid/5418");
  // The rank alone would allow 24, so the 20 told here has to come from another limit, that of the
  // base.
  EXPECT_TRUE(WaitFor("They are kept in stock. A new troop can have up to 20 now."));
  Picture("arsenal-needs");
}

TEST_F(TroopsTest, WhoCanCommandNoMoreTroopsReadsItBeforeHeOrdersWeapons) {
  Enter();
  OnServer([](Commander& player) {
    // Stages as many troops as the player may command, so whatever he has already can't leave room
    // for one more.
    server::Stage(player, {.kind = Kind::RIFLEMEN, .troops = server::TroopLimit(player), .spacing = 20});
  });
  ASSERT_TRUE(Wait([] { return !PlayerManager::Instance()->MainPlayer().HasRoomForTroop(); }));
  Open(Kind::ARSENAL, "COMMAND_MANUFACTURE");
  TapIn("panelManufacture", "content/typeList/Panel/Anchor_Left/grid/" + std::to_string(Kind::STUART));
  EXPECT_TRUE(WaitFor(Localization::Get("PanelWeaponCountBox_NoPlace")));
  Picture("arsenal-no-place");
}

TEST_F(TroopsTest, WhatCantBePaidForHasADimButton) {
  Enter();
  // Reads the amount and pays exactly that, so the money ends at 0 however much there was.
  const auto spendAll = [](Commander& player) {
    server::Unit& city = *player.Capital();
    server::Pay(city, {{Good::MONEY, server::AmountHeld(city, Good::MONEY)}});
  };
  // With riflemen in stock the lack of money is the one thing that can keep the troop from being
  // formed.
  OnServer([](Commander& player) { server::Receive(*player.Capital(), {{Kind::RIFLEMEN, 100}}); });
  OnServer(spendAll);
  // Reads the skin without a check, so wait until the panel is shown before calling this.
  const auto skinOf = [](const std::string& panel, const std::string& path) {
    return Popup(panel, path)->Get<Button>()->SkinName();
  };
  Open(Kind::ARSENAL, "COMMAND_MANUFACTURE");
  TapIn("panelManufacture", "content/typeList/Panel/Anchor_Left/grid/" + std::to_string(Kind::STUART));
  ASSERT_TRUE(Wait([] { return bool(Popup("panelWeaponCountBox")); }));
  EXPECT_EQ(skinOf("panelWeaponCountBox", "Buttons/btnProduce"), "button.idle");
  Picture("arsenal-no-money");
  while (UIManager::Popuping()) Key("Escape"), Pass(0.5f);

  OnServer(spendAll);  // taxes have come in meanwhile
  Open(Kind::BARRACKS, "COMMAND_FORM_TROOP");
  ASSERT_TRUE(Wait([] { return bool(Popup("panelFormTroop", "content/Res/bt1")); }));
  EXPECT_EQ(skinOf("panelFormTroop", "content/Res/bt1"), "button.idle");
  Picture("form-no-money");
}

TEST_F(TroopsTest, TheArsenalTellsWhatAWeaponNeedsAndOutlastsItsBuilding) {
  width = 1024, height = 768, language = "tc";
  Enter();
  OnServer([](Commander& player) { UnitOf(player, Kind::ARSENAL).SetLevel(2); });
  ASSERT_TRUE(Wait([] { return Own(Kind::ARSENAL)->InstLevel() == 2; }));
  Open(Kind::ARSENAL, "COMMAND_MANUFACTURE");
  ASSERT_TRUE(Wait([] { return bool(Popup("panelManufacture", "content")); }));
  const int32_t steel = Held(Good::STEEL);
  const std::string halfTrack = "content/typeList/Panel/Anchor_Left/grid/5422";
  // Scrolls the list to the half-track first, since a card outside the view can't be tapped.
  World::Current().First<PanelManufacture>()->SetViewPosition(Kind::HALF_TRACK);
  TapIn("panelManufacture", halfTrack);
  WaitFor("x100");
  Picture("arsenal-unlock");
  Pay("MANUFACTURE_UNLOCK");
  // Waits for the new amount on the screen before the server is asked, so both are seen to have
  // paid the 100 steel.
  WaitFor(std::to_string(steel - 100));
  EXPECT_EQ(steel - 100, Held(Good::STEEL));
  Picture("arsenal-tc");

  TapIn("panelManufacture", "content/Tab/InfoSpecialGrid/tgNavy");
  TapIn("panelManufacture", "content/typeList/Panel/Anchor_Left/grid/7208");
  // The arsenal has level 2 and this ship needs level 3, so the window explains that instead of
  // offering a count.
  WaitFor(Format(Localization::Get("MANUFACTURE_TIP"), ActorKinds::GetArmyTypeString(Kind::ARSENAL), 3));
  Picture("arsenal-barred");
  TapText("MsgBox_Cancel");

  TapIn("panelManufacture", "content/typeList/Panel/Anchor_Left/grid/7207");
  // The count box is already open when the arsenal is ruined, so the order goes out and the server
  // has to refuse it. The steel must stay as it was after the unlock.
  OnServer([](Commander& player) { server::Beat(UnitOf(player, Kind::ARSENAL), nullptr); });
  Pay("PanelWeaponCountBox_Produce");
  WaitFor(Localization::GetErrMsg(server::NotAtWork));
  EXPECT_TRUE(WaitForQueue(0));
  EXPECT_EQ(steel - 100, Held(Good::STEEL));
}

TEST_F(TroopsTest, WhoseArsenalIsLostUnderItsWindowIsToldSo) {
  Enter();
  Open(Kind::ARSENAL, "COMMAND_MANUFACTURE");
  const std::string card = "content/typeList/Panel/Anchor_Left/grid/5402";
  ASSERT_TRUE(Wait([&] { return bool(Popup("panelManufacture", card)); }));
  // The window is complete before the capital goes, so the tap on the card is what meets the
  // refusal.
  LoseCapital();
  TapIn("panelManufacture", card);
  WaitFor(Localization::GetErrMsg(server::NotYours));
}

TEST_F(TroopsTest, WindowsOfWhatIsLostAreRefusedOnce) {
  Enter();
  // Both windows have to behave alike. Each pass stages a building of its own, so removing it
  // leaves the player's first ones for the next pass.
  for (const auto& [kind, command] :
       {std::pair{Kind::CITY, "COMMAND_SUPPLY"}, {Kind::ARSENAL, "COMMAND_MANUFACTURE"}}) {
    MapObjId id;
    OnServer([&](Commander& player) {
      server::Unit& building = kind == Kind::CITY ? *server::Stage(player, {.kind = kind, .offset = {190, 0}})[0]
                                                  : server::StageAnnex(player, kind);
      building.SetLevel(5);
      id = building.Id();
    });
    ASSERT_TRUE(Wait([&] { return bool(ActorManager::Instance()->TryGetActor(id)); }));
    Select(std::vector{ActorManager::Instance()->TryGetActor(id)});
    TapCommand(Localization::Get(command));
    ASSERT_TRUE(Wait([] { return UIManager::Popuping() && !UIManager::IsWaiting(); }));
    OnServer([&](Commander& player) {
      // The building vanishes while its window is open. Noting the change makes the server tell
      // the client about its cities.
      player.battle.Remove(*player.battle.Find(id));
      player.NoteCityChange();
    });
    const auto isRefused = [] { return Shows(Localization::GetErrMsg(server::NotYours)); };
    ASSERT_TRUE(Wait(isRefused)) << command;
    ASSERT_TRUE(Wait([&] { return !isRefused(); }));
    // A second change gives the window a reason to ask again. The ten looks, 0.3 apart, cover
    // three seconds in which the refusal must not come back.
    OnServer([](Commander& player) { player.NoteCityChange(); });
    for (int i = 0; i < 10; ++i) {
      Pass(0.3);
      EXPECT_FALSE(isRefused()) << command;
    }
    UIManager::RemovePopupPanel();
  }
}

TEST_F(TroopsTest, ARuinedBaseIsRefusedOnceWhileTroopsComeAndGo) {
  Enter();
  Open(Kind::BARRACKS, "COMMAND_TROOPS_IN_HOUSE");
  WaitFor(Localization::Get("TROOP_LIST_EMPTY"));
  const auto isRefused = [] { return Shows(Localization::GetErrMsg(server::NotAtWork)); };
  // A new troop outside the base changes the player's forces, which gives the open window a reason
  // to refresh.
  const auto march = [this] {
    OnServer([](Commander& player) { server::Stage(player, {.kind = Kind::RIFLEMEN, .offset = {-100, 0}}); });
  };
  OnServer([](Commander& player) { server::Beat(UnitOf(player, Kind::BARRACKS), nullptr); });
  march();
  ASSERT_TRUE(Wait(isRefused));
  // The first message has to be gone before the next troop arrives, or it would be taken for a
  // second refusal.
  ASSERT_TRUE(Wait([&] { return !isRefused(); }));
  march();
  for (int i = 0; i < 10; ++i) {
    Pass(0.3);
    EXPECT_FALSE(isRefused());
  }
}

TEST_F(TroopsTest, OpenWindowsOfferWhatAnUpgradeBrings) {
  Enter();
  // Raises the building on the server and returns when the client has the new level. The window
  // stays open all the while.
  const auto upgrade = [this](int32_t kind) {
    OnServer([&](Commander& player) { UnitOf(player, kind).SetLevel(2); });
    ASSERT_TRUE(Wait([&] { return Own(kind)->InstLevel() == 2; }));
  };
  Open(Kind::BARRACKS, "COMMAND_TROOPS_IN_HOUSE");
  WaitFor(Localization::Get("TROOP_LIST_EMPTY"));
  upgrade(Kind::BARRACKS);
  TapText("TROOP_INFO_TAB_FILL_UP");
  // At level 1 this tab would say that bases fill troops up from level 2 on. The plain empty list
  // shows that the open window knows the new level.
  WaitFor(Localization::Get("TROOP_FILL_UP_EMPTY"));
  TapIn("panelTroopsInHouse", "RightTop/btClose");

  Open(Kind::ARSENAL, "COMMAND_MANUFACTURE");
  const std::string halfTrack = "content/typeList/Panel/Anchor_Left/grid/5422";
  ASSERT_TRUE(Wait([&] { return bool(Popup("panelManufacture", halfTrack)); }));
  upgrade(Kind::ARSENAL);
  // The card was shown as barred when the window opened. Its unlock price of 500 has to appear
  // without a new opening.
  EXPECT_TRUE(Wait([&] {
    const auto texts = ShownTexts(Popup("panelManufacture", halfTrack));
    return std::ranges::count(texts, "500") > 0;
  })) << "it can be unlocked";
}

TEST_F(TroopsTest, AShipOnlyCarriesTroops) {
  Enter();
  OnServer([](Commander& player) { server::Stage(player, {.kind = Kind::LIBERTY}); });
  ASSERT_TRUE(Wait([] { return bool(Own(Kind::LIBERTY)); }));
  Open(Kind::LIBERTY, "COMMAND_TROOPS_IN_HOUSE");
  WaitFor(Localization::Get("TROOP_LIST_NOBODY_ENTERED"));
  // The ship shares its window with the barracks, so the tabs for filling up and training have to
  // be hidden for it.
  EXPECT_FALSE(Shows(Localization::Get("TROOP_INFO_TAB_FILL_UP")));
  EXPECT_FALSE(Shows(Localization::Get("TROOP_INFO_TAB_LEVEL_UP")));
  Picture("ship-empty");
  TapText("GAMEUNITFUNC_UNGARRISON");
  WaitFor(Localization::Get("TROOP_LIST_NOT_SELECTED"));
}

TEST_F(TroopsTest, AGuestCallsHisTroopsOutOfAComradesBase) {
  Enter();
  MapObjId base;
  OnServer([&](Commander& me) {
    server::World& world = me.battle.world;
    Commander& bo = me.battle.Join(world.AddRole(world.AddAccount(), "Bo"));
    // Both have to be in one alliance, and the battle has to follow it, before the troop is put
    // into the comrade's base.
    server::AddMember(world, server::FoundAlliance(world, bo.role, "Otters", "gang_Badge_1002"), me.role);
    server::FollowAlliances(me.battle);
    // Placed around the guest's capital and not around Bo's own, so that the base is near where
    // the camera looks.
    server::Unit& barracks =
        *server::Stage(bo, {.kind = Kind::BARRACKS, .middle = me.Capital()->Place(), .offset = {-150, 0}})[0];
    server::TakeIn(barracks, *server::Stage(me, {.kind = Kind::RIFLEMEN, .size = 40})[0]);
    base = barracks.Id();
  });
  // The base belongs to Bo, so Own would not find it and it is looked up by its id.
  const auto find = [&] { return ActorManager::Instance()->TryGetActor(base); };
  ASSERT_TRUE(Wait([&] { return bool(find()); }));
  Select({find()});
  TapCommand(Localization::Get("COMMAND_TROOPS_IN_HOUSE"));
  WaitFor("0/1");
  SelectTroop(0);
  TapText("GAMEUNITFUNC_UNGARRISON");
  EXPECT_TRUE(Wait([] { return bool(Own(Kind::RIFLEMEN)); }));
}

TEST_F(TroopsTest, ARefusedOrderShowsTheBaseAsItIsNow) {
  Enter();
  OnServer([](Commander& player) {
    server::Receive(*player.Capital(), {{Kind::RIFLEMEN, 30}});
    Station(player, Kind::RIFLEMEN, 120);
  });
  Open(Kind::BARRACKS, "COMMAND_TROOPS_IN_HOUSE");
  SelectTroop(0);
  Act("LevelUp");
  // The 120 men of the troop and the 30 in stock make 150.
  WaitFor("150");
  OnServer([](Commander& player) { server::Beat(UnitOf(player, Kind::BARRACKS), nullptr); });
  const double begin = World::Current().GameTime();
  Pay("FORM_TROOP_ADD");
  WaitFor(Localization::GetErrMsg(server::NotAtWork));
  EXPECT_TRUE(Wait([] { return Shows(Localization::Get("TROOP_LIST_EMPTY")); }));
  // The emptied list has to follow the refusal promptly, within 10 seconds of game time.
  EXPECT_LT(World::Current().GameTime() - begin, 10);
}

TEST_F(TroopsTest, WhoEntersABaseUnderItsWindowIsListedBesideTheSelected) {
  Enter();
  OnServer([](Commander& player) {
    UnitOf(player, Kind::BARRACKS).SetLevel(3);
    Station(player, Kind::RIFLEMEN, 120);
    server::Stage(player, {.kind = Kind::SHERMAN, .size = 20});
    server::Stage(player, {.kind = Kind::STUART, .size = 6});
  });
  ASSERT_TRUE(Wait([] { return Own(Kind::SHERMAN) && Own(Kind::STUART); }));
  Open(Kind::BARRACKS, "COMMAND_TROOPS_IN_HOUSE");
  PayIn("panelTroopsInHouse", TroopRow(0));
  WaitFor("1/1");
  // The Sherman enters while the riflemen are selected. The selection has to survive the new list,
  // so 1/1 becomes 1/2.
  OnServer([](Commander& player) { server::TakeIn(UnitOf(player, Kind::BARRACKS), UnitOf(player, Kind::SHERMAN)); });
  WaitFor("1/2");

  TapText("TROOP_INFO_TAB_LEVEL_UP");
  WaitFor("M4 Sherman");
  // This time another tab is open, which has to list the newcomer just as the first one did.
  OnServer([](Commander& player) { server::TakeIn(UnitOf(player, Kind::BARRACKS), UnitOf(player, Kind::STUART)); });
  WaitFor("M3 Stuart");
  TapText("TROOP_INFO_TAB_LIST");
  EXPECT_FALSE(Shows("1/2") || Shows("1/3")) << "who comes back has selected nobody";
}

TEST_F(TroopsTest, TroopsInABaseAreDividedCombinedReinforcedAndDisbanded) {
  Enter();
  OnServer([](Commander& player) {
    server::Receive(*player.Capital(), {{Kind::RIFLEMEN, 30}});
    server::SetRation(Station(player, Kind::RIFLEMEN, 120), Good::FOOD, 100);
  });
  Open(Kind::BARRACKS, "COMMAND_TROOPS_IN_HOUSE");
  const auto dismissButton = [this] { return PixelsOf(*Popup("panelTroopsInHouse", "ListNew/Btns/Dismiss")); };
  SelectTroop(0);
  Frame(2);
  const Vec2 before = dismissButton();
  Act("Disconbine");
  // More than the troop has is cut down to 119, because one of the 120 has to stay behind. A tap
  // on the minus then makes it 118 and 2.
  TypeCount("500");
  WaitFor("119");
  Tap(UIManager::TopPopup()->FindDeep("btnSub"));
  Picture("base-split");
  TapIn("panelSplitArmy", "Buttons/btnSeparate");
  Wait([] { return UIManager::PopupNum() == 1 && Shows("118") && Shows("2"); });
  Pay("BTN_SELECT_ALL");
  EXPECT_TRUE(Shows(Localization::Get("BTN_ALL_CANCEL")));
  Picture("base-two");
  EXPECT_EQ(dismissButton(), before) << "it never comes to lie under the finger";
  Act("Conbine");
  // Combined again, the troop has 120 men and the 100 food it had before the split. Room for 2880
  // is 24 for each man, and so little food is shown in red.
  WaitFor("[FF0000]100/2880[-]");

  SelectTroop(0);
  Act("Supply");
  Picture("base-supply");
  TapText("SUPPLY_HAND_OUT");
  WaitFor(Localization::Get("Troop_Tip5"));
  ASSERT_TRUE(Wait([] { return !Shows("100/2880"); }));

  SelectTroop(0);
  Act("LevelUp");
  WaitFor("150");
  Picture("base-reinforce");
  Pay("FORM_TROOP_ADD");
  ASSERT_TRUE(WaitForQueue(1));
  // The 30 men added are ready within ten seconds, and the troop then counts 150.
  LetTimePass(10);
  ASSERT_TRUE(WaitForQueue(0));
  EXPECT_TRUE(Shows("150"));

  SelectTroop(0);
  Act("Dismiss");
  Picture("base-disband");
  // Disbanding 150 riflemen gives back 75 steel, half of the one that each of them cost.
  EXPECT_THAT(ShownTexts(UIManager::TopPopup()), testing::IsSupersetOf({"75", "150"}));
  const int32_t steel = Held(Good::STEEL);
  Tap(UIManager::TopPopup()->FindDeep("btnOK"));
  WaitFor(Localization::Get("TROOP_LIST_EMPTY"));
  EXPECT_EQ(steel + 75, Held(Good::STEEL));

  TapText("TROOP_INFO_TAB_FILL_UP");
  WaitFor("Bases fill troops up from level 2 on.");
  TapText("TROOP_INFO_TAB_ALLIES");
  WaitFor(Localization::Get("TROOP_LIST_NO_ALLIES"));
  TapText("TROOP_INFO_TAB_LIST");
  WaitForAnswers();  // the list asks for itself when it opens
  // Makes the server answer this request with Busy until the empty setting further down lifts it
  // again.
  server->Break("BuildListReq", {.code = server::Busy});
  TapText("GAMEUNITFUNC_FORM_TROOP");
  WaitFor(Localization::GetErrMsg(server::Busy));
  server->Break("BuildListReq", {});
  TapText("TROOP_INFO_TAB_ALLIES");
  TapText("TROOP_INFO_TAB_LIST");
  // WaitForQueue also demands a single popup, so a forming window that opened late would make this
  // fail.
  EXPECT_TRUE(WaitForQueue(0)) << "the window was refused, and doesn't open later";
  TapText("GAMEUNITFUNC_FORM_TROOP");
  WaitFor(Localization::Get("FORM_TROOP_NO_WEAPONS"));
  Picture("form-empty");
}

TEST_F(TroopsTest, AnAnswerNeedntSayWhichBaseItIsFor) {
  Enter();
  // The server keeps silent, so the answer pushed below is the only one the client gets.
  server->Break("BuildListReq", {.isSilent = true});
  Open(Kind::BARRACKS, "COMMAND_FORM_TROOP");
  // Gives the request time to go out, since the pushed message has to arrive as the answer to it.
  Pass(1);
  Push<ls::protocol::army::BuildListRes>({.factoryLevel = 1});
  EXPECT_TRUE(Wait([] { return bool(Popup("panelFormTroop")); }));
}

TEST_F(TroopsTest, ABaseWithoutWeaponsTellsWhereItsCityGetsSome) {
  Enter();
  OnServer([](Commander& player) { player.battle.Remove(UnitOf(player, Kind::ARSENAL)); });
  ASSERT_TRUE(Wait([] { return !Own(Kind::ARSENAL); }));
  Open(Kind::BARRACKS, "COMMAND_FORM_TROOP");
  EXPECT_TRUE(WaitFor(Localization::Get("FORM_TROOP_NO_ARSENAL")));
  Pass(0.5f);
  Picture("form-no-arsenal");
  while (UIManager::Popuping()) Key("Escape"), Pass(0.5f);

  MapObjId base;
  OnServer([&](Commander& player) {
    player.battle.Remove(UnitOf(player, Kind::BARRACKS));
    // The new base is placed beside a village and given the village as its home, so it lies in a
    // district and not in the capital itself.
    const server::Unit& village = *server::Stage(player, {.kind = Kind::VILLAGE, .offset = {190, 0}}).front();
    const Vector2D place{village.Place().x + 60, village.Place().y};
    base = player.battle.Place({player.id, Kind::BARRACKS, place, 1, 1, village.Id().instance})->Id();
  });
  // The message needs the city that the base belongs to, and the selection needs the actor. They
  // may arrive in either order, so both are awaited.
  ASSERT_TRUE(Wait([&] {
    const CityInfo* city = PlayerManager::Instance()->GetOwnerCityInfo(base);
    return city && ActorManager::Instance()->TryGetActor(base);
  }));
  LookAt(ActorManager::Instance()->TryGetActor(base)->TransformPosLogic(), 0);
  Open(Kind::BARRACKS, "COMMAND_FORM_TROOP");
  // Weapons are missing here too, but the text has to name the capital, where the district's base
  // gets them.
  EXPECT_TRUE(WaitFor(Format(Localization::Get("FORM_TROOP_NO_WEAPONS_IN_CITY"),
                             PlayerManager::Instance()->GetCapitalCityInfo()->name.Get())));
  Pass(0.5f);
  Picture("form-district");
}

TEST_F(TroopsTest, ABatteredTroopIsFilledUpAndTrained) {
  Enter();
  OnServer([](Commander& player) {
    UnitOf(player, Kind::BARRACKS).SetLevel(3);
    server::Receive(*player.Capital(), {{Kind::RIFLEMEN, 100}});
    // The wounded come on top of the 120 fit men, which makes 160. At 10 points of strength a man
    // that is the 1200/1600 tapped below.
    Station(player, Kind::RIFLEMEN, 120).seen.objAttr.woundedNum = 40;
    Station(player, Kind::STUART, 6);
  });
  Open(Kind::BARRACKS, "COMMAND_TROOPS_IN_HOUSE");
  WaitFor("0/2");
  TapText("TROOP_INFO_TAB_LEVEL_UP");
  // The riflemen are barred by their wounded and the tanks by missing weapons, so both reasons
  // have to show at once.
  WaitFor(Localization::Get("TROOP_INFO_LEVEL_UP_WARN_HP"));
  EXPECT_TRUE(Shows(Localization::Get("TROOP_FILL_UP_NOT_ENOUGH_EQUIPS")));
  Picture("training-barred");
  TapText("TROOP_INFO_ADD_ALL_BTN_LEVEL_UP");
  WaitFor(Localization::Get("MESSAGEBOX_NEED_WEAPONS"));

  TapText("TROOP_INFO_TAB_FILL_UP");
  // Healing the 40 wounded takes 10 rifles, so the stock falls from 100 to 90.
  WaitFor("x10");
  Picture("fill-up");
  Tap("1200/1600");
  Picture("fill-up-add");
  Pay("TROOP_TRAINING_ADD");
  ASSERT_TRUE(WaitForQueue(1));
  EXPECT_EQ(90, Held(Kind::RIFLEMEN));
  LetTimePass(11);
  ASSERT_TRUE(WaitForQueue(0));
  const auto fillUp = LabelOf(Localization::Get("TROOP_INFO_ADD_ALL_BTN_FILL_UP"))->GetObject().Above<Button>();
  EXPECT_FALSE(fillUp->IsEnabled()) << "nobody is battered";

  TapText("TROOP_INFO_TAB_LEVEL_UP");
  // Training takes 40 more rifles, which leaves the 50 checked below.
  WaitFor("x40");
  Pay("TROOP_INFO_ADD_ALL_BTN_LEVEL_UP");
  ASSERT_TRUE(WaitForQueue(1));
  Picture("training");
  // The first training still fills the queue, so a second order is turned down and the queue keeps
  // its one entry.
  Pay("TROOP_INFO_ADD_ALL_BTN_LEVEL_UP");
  WaitFor(Localization::Get("MESSAGEBOX_QUEUE_OVERLOAD"));
  Tap(&Queued().front()->GetObject());
  PayIn("panelCostCrystalBox", "bt1");
  WaitFor(Localization::Get("TROOP_INFO_WARN_MAX_LEVEL"));
  EXPECT_TRUE(Shows("160"));
  EXPECT_EQ(50, Held(Kind::RIFLEMEN));

  // The window stays open while the base changes hands. The next tab has to end in a refusal, not
  // in a wait without end.
  LoseCapital();
  TapText("TROOP_INFO_TAB_FILL_UP");
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::NotYours))) << "the base was lost under its window";
  EXPECT_FALSE(UIManager::IsWaiting());
}

TEST_F(TroopsTest, ATroopThatIsOnlyDamagedIsRepairedWithoutWeapons) {
  Enter();
  int32_t strength = 0;
  OnServer([&](Commander& player) {
    UnitOf(player, Kind::BARRACKS).SetLevel(3);
    server::Unit& tanks = Station(player, Kind::STUART, 6);
    strength = tanks.Strength();
    // One point of strength is missing but no tank is lost. With no Stuart in stock, the repair
    // can succeed only if it asks for no weapons.
    tanks.SetStrength(strength - 1);
  });
  ASSERT_EQ(0, Held(Kind::STUART));
  Open(Kind::BARRACKS, "COMMAND_TROOPS_IN_HOUSE");
  WaitFor("0/1");
  TapText("TROOP_INFO_TAB_FILL_UP");
  Tap(Format("{0}/{1}", strength - 1, strength));
  Pay("TROOP_TRAINING_ADD");
  EXPECT_TRUE(WaitForQueue(1));
}

TEST_F(TroopsTest, ATrainedTroopHasTheSameTechnologyInItsBaseAndAmongTheForces) {
  Enter();
  OnServer([](Commander& player) {
    // The troop gets level 3 and the card level 2, so a flag that mixes up the two shows the wrong
    // number.
    Station(player, Kind::RIFLEMEN, 120).SetLevel(3);
    server::SetCardLevel(player.battle.world, player.role, server::CardKind::Tech, Kind::RIFLEMEN, 2);
  });
  // The card was raised on the server without a request from the client, so the client has to ask
  // for the new level.
  TechAndPolicyManager::RequestTree(CardKind::Tech);
  ASSERT_TRUE(Wait([] { return TechAndPolicyManager::GetTechAndPolicyLevel(Kind::RIFLEMEN) == 2; }));
  // Takes the first flag of quality in the list. Its label hangs below the flag in one list and
  // beside it in the other, so both places are tried. An empty string means that no flag is there
  // yet.
  const auto levelOnFlag = [](Object& list) {
    for (const auto& flag : list.AllBelow<SpriteWidget>()) {
      if (!flag->SpriteName().starts_with("flag_quality_")) continue;
      const auto level = flag->GetObject().Below<Label>();
      return (level ? level : flag->GetObject().Parent()->Below<Label>())->Text();
    }
    return std::string();
  };
  Open(Kind::BARRACKS, "COMMAND_TROOPS_IN_HOUSE");
  WaitFor("0/1");
  EXPECT_EQ(levelOnFlag(*UIManager::TopPopup()), "2");
  Picture("trained");
  Key("Escape");
  Tap("Forces");
  Object& forces = PanelCityAndTroopList::Instance()->GetObject();
  ASSERT_TRUE(Wait([&] { return !levelOnFlag(forces).empty(); }));
  EXPECT_EQ(levelOnFlag(forces), "2");
  Picture("trained-forces");
}

TEST_F(TroopsTest, SuppliesAreMadeAndHandedOut) {
  Enter();
  OnServer([](Commander& player) {
    server::Unit& city = *player.Capital();
    player.battle.Place({.owner = player.id,
                         .kind = Kind::SUPPLY_DEPOT,
                         .place = player.battle.ground.FindSite(city.territory)->plots.at(4),
                         .home = city.Id().instance});
    // Empties the city's food, so that what is handed out later can only come from the depot's
    // order.
    server::Pay(city, {{Good::FOOD, server::AmountHeld(city, Good::FOOD)}});
    server::Stage(player, {.kind = Kind::STUART, .offset = {-120, 0}});
    server::SetRation(*server::Stage(player, {.kind = Kind::RIFLEMEN, .size = 50, .offset = {-120, 40}})[0], Good::FOOD,
                      0);
  });
  ASSERT_TRUE(Wait([] { return bool(Own(Kind::SUPPLY_DEPOT)); }));
  Open(Kind::SUPPLY_DEPOT, "COMMAND_MAKE_SUPPLY");
  TapIn("panelMakeSupply", "content/typeList/Panel/Anchor - Left/grid/101");
  TypeCount("995");
  // 995 supplies take 3 minutes and 19 seconds, the 199'000 milliseconds checked on the server
  // below.
  WaitFor("03m19s");
  Picture("depot-count");
  Pay("PanelWeaponCountBox_Produce");
  ASSERT_TRUE(WaitForQueue(1));
  Picture("depot");
  OnServer([](Commander& player) {
    const server::Process& order =
        server::QueueOf(UnitOf(player, Kind::SUPPLY_DEPOT), server::QuickFunction::Supplies).First();
    EXPECT_EQ(199'000, order.duration);
    EXPECT_EQ(100, order.refund.At(Good::MONEY));
  });
  FinishAll();
  TapIn("panelMakeSupply", "Title/Close");

  Open(Kind::CITY, "COMMAND_SUPPLY");
  TapText("SUPPLY_SEND");
  WaitFor(Localization::Get("SUPPLY_NOT_SELECTED"));
  Tap("[FF0000]0/1200[-]");
  // The riflemen lack 1200 but just 995 are in stock, so the demand is red. Sending is still
  // allowed and hands out all there is.
  WaitFor("[FF0000]1200[-]/995");
  Picture("supply");
  TapText("SUPPLY_SEND");
  TapText("SUPPLY_HAND_OUT");
  ASSERT_TRUE(Wait([&] { return Held(Good::FOOD) == 0; }));
  EXPECT_FALSE(UIManager::Popuping());
  Open(Kind::CITY, "COMMAND_SUPPLY");
  WaitFor("0/2");
  // With 995 of 1200 the riflemen are no longer in need, so no number may be red.
  EXPECT_THAT(ShownTexts(UIManager::TopPopup()), testing::Not(testing::Contains(testing::HasSubstr("[FF0000]"))));
}

}  // namespace
}  // namespace kx
