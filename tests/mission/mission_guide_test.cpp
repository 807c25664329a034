#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/troops/PanelCapture.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/ConfigSets.hpp"
#include "config/mission.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/PanelMissionFlag.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "mission/guide/guide_paths.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/kinds.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/missions/missions.hpp"
#include "server/world.hpp"
#include "tech/casting/panelpolicy.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/mission/guided.hpp"

namespace kx {
namespace {

ExtMission MissionOf(int32_t id) { return ExtMission(*ResourceLoader::ConfigSets()._configMission.Get(id)); }

struct FirstBattleTest : GuidedTest {
  Newcomer newcomer;

  static int32_t Goal() {
    const ExtMission* goal = BattleMissionManager::Instance()->CurGoalMission();
    return goal && goal->State() == MissionState::Unfinished ? goal->Id() : 0;
  }
  bool WatchTripOf(int32_t goal) {
    if (!WaitLong([=] { return Goal() == goal && CameraTripManage::IsAnyPlaying(); })) return false;
    if (!WaitLong([] { return !CameraTripManage::IsAnyPlaying(); })) return false;
    Pass(1.5f);
    return true;
  }
  void AskForTheWay() { Tap(PanelMissionFlag::Instance()->GetObject().Find("offset/Tip")); }
  /// The server's clock runs ahead until it is so: by small steps and not for ever, as the battle has an end.
  bool Await(const std::function<bool()>& isDone, Caller caller = Caller::current()) {
    int stepsLeft = 36;
    return Wait(
        [&] {
          if (isDone()) return true;
          if (stepsLeft-- > 0) OnServer([](server::Commander& player) { player.battle.world.Skip(5000); });
          Pass(0.5f);
          return false;
        },
        caller);
  }
  bool Collect(Caller caller = Caller::current()) {
    if (!Await([] { return BattleMissionManager::IsPopMissionComplete; }, caller)) return false;
    Pass(0.6f);  // until it takes taps
    Tap("Collect", caller);
    return true;
  }

  void FormATroop(Caller caller = Caller::current()) {
    Selector::Instance()->ClearSelection();
    AskForTheWay();
    ASSERT_TRUE(FollowHand(2, "first-form"));
    Tap(Localization::Get("FORM_TROOP_FORM"), caller);
    ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 1 && !UIManager::IsWaiting(); }, caller));
    Tap(UIManager::TopPopup()->FindDeep("btClose"), caller);
    AskForTheWay();
    ASSERT_TRUE(FollowHand(1, "first-forming"));
    EXPECT_TRUE(WaitFor(Localization::Get("QUEUE_FINISH_ALL"), caller)) << "it is under way";
    EXPECT_EQ(UIManager::PopupNum(), 1);
    Tap(UIManager::TopPopup()->FindDeep("btClose"), caller);
  }

  void TapPlot() {
    Ref<Object> marker;
    for (const auto& root : World::Current().Roots()) {
      for (const auto& child : root->Children())
        if (child->name == "buildSlot(Clone)" && child->IsActive()) marker = child;
    }
    ASSERT_TRUE(marker);
    Tap(PixelsOf(marker->WorldPosition()));
  }
  void BuildANavalBase() {
    constexpr int32_t PORT = 2020;
    AskForTheWay();
    ASSERT_TRUE(FollowHand(2, "first-harbour"));  // the port lies in ruins
    ASSERT_TRUE(Await([] { return !Own(PORT)->HasState(MapObjState::RUIN); }));
    AskForTheWay();
    ASSERT_TRUE(FollowHand(1, "first-naval-base"));
    ASSERT_TRUE(Wait([] { return UIManager::TopPopup() && !UIManager::IsWaiting(); }));
    Tap(Localization::Get("BUILDING_NAVAL_BASE"));
    Tap(Localization::Get("CONSTRUCT_PLACE"));
    Pass(1);  // the camera comes near
    EXPECT_TRUE(Shows("Build: Naval base"));
    Picture("plots");
    ASSERT_NO_FATAL_FAILURE(TapPlot());
    ASSERT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel; }));
  }

  void PutArmyOnLarkness() {
    OnServer([](server::Commander& player) {
      std::optional<Vector2D> city;
      player.battle.ForEachUnit([&](const server::Unit& unit) {
        if (unit.kind.id == CITY && unit.seen.level == 5) city = unit.Place();
      });
      server::Stage(player, {.kind = RIFLEMEN, .troops = 9, .middle = city, .offset = {0, -90}});
    });
  }
  bool HasOrdered(int32_t kind) {
    bool has = false;
    OnServer([&](const server::Commander& player) {
      has = std::ranges::any_of(player.battle.UnitsOf(player.id), [=](auto* unit) { return unit->Does(kind); });
    });
    return has;
  }

  /// Against a town, he is first told to send out those who wait in his base.
  void GrowStrongEnough() {
    constexpr int32_t SHERMAN = 5408;
    AskForTheWay();
    ASSERT_TRUE(WaitFor(Localization::Get("GUIDE_SEND_OUT_TROOPS")));
    ASSERT_TRUE(FollowHand(1, "first-weak"));
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_weaponType, BARRACKS);
    Stage({.kind = SHERMAN, .troops = 5, .middle = Own(CITY)->ServerPosLogic(), .offset = {0, -90}});
  }

  /// The hand leads to what works: first the attack, and once all lies in ruins, the capture. The fight is not the
  /// guides' business, so the server decides it.
  void TakeWhatTheHandShows(const std::string& picture) {
    AskForTheWay();
    ASSERT_TRUE(FollowHand(3, picture));
    const std::string goOn = Localization::Get("MISSION_GO_ANYWAY");
    Pass(0.3f);
    if (Shows(goOn)) Tap(goOn);  // he has too few troops there
    MapObjId target;
    ASSERT_TRUE(Wait([&] {
      OnServer([&](const server::Commander& player) {
        for (const server::Unit* unit : player.battle.UnitsOf(player.id))
          if (unit->Does(server::ExecuteListBean::Attack)) target = unit->orders.First().targetId;
      });
      return target != MapObjId();
    }));
    const auto centre = ActorManager::Instance()->TryGetActor(target);
    ASSERT_TRUE(centre && centre->IsCenterBuilding());
    OnServer([&](server::Commander& player) {
      server::ClearStage(player.battle);
      for (server::Unit* building : server::BuildingsAt(*player.battle.Find(centre->Id())))
        server::Beat(*building, nullptr);
    });

    const auto troop = Stage({.kind = RIFLEMEN, .middle = centre->ServerPosLogic(), .offset = {0, -70}}).front();
    ASSERT_TRUE(Wait([&] { return Actor::CanActorBeCaptured(centre); }));
    AskForTheWay();
    ASSERT_TRUE(FollowHand(2, picture + "-capture"));
    ASSERT_TRUE(WaitFor("Distance"));
    Picture(picture + "-window");
    Tap(&UIManager::TopPopup()->AllBelow<Button>().back()->GetObject());
    const Vec3 start = troop->TransformPosLogic();
    ASSERT_TRUE(Wait([&] { return troop->TransformPosLogic() != start || troop->HasState(MapObjState::Occupying); }));
    ASSERT_TRUE(Await([&] { return !centre || !centre->IsRegistered(); }));  // it becomes another object
  }
};

TEST_F(FirstBattleTest, TheHandLeadsANewcomerThroughAllGoals) {
  patience *= 4;
  ASSERT_TRUE(EnterLobby());
  ASSERT_TRUE(WaitFor("Join a battle"));
  ASSERT_TRUE(EnterBattle());
  ASSERT_TRUE(WatchTripOf(10109));
  ASSERT_TRUE(FollowHand(5, "first-attack"));  // all troops, to the village, and at it
  ASSERT_TRUE(FollowHand(1));                  // the strip
  ASSERT_TRUE(Wait([] { return Shows(Localization::Get("GUIDE_SITUATION")) && !UIManager::IsWaiting(); }));
  Tap(UIManager::TopPopup()->Find("panelSituationGuide(Clone)"));
  ASSERT_TRUE(FollowHand(1));  // out of the window
  ASSERT_TRUE(Collect()) << "the troops that he begins with are enough";
  ASSERT_TRUE(WaitLong([] { return Goal() == 10103; }));
  ASSERT_TRUE(FollowHand(3, "first-flag"));
  ASSERT_TRUE(Collect());
  ASSERT_TRUE(WaitLong([] { return Goal() == 10110; }));
  ASSERT_TRUE(FollowHand(2, "first-order"));
  ASSERT_TRUE(Collect());

  ASSERT_TRUE(WaitLong([] { return Goal() == 10101; }));
  ASSERT_TRUE(FollowHand(1));  // the flag
  const auto finger = PanelMissionFlag::Instance()->GetObject().Find("offset/Tip/finger");
  EXPECT_FALSE(finger->IsActive()) << "one hand at a time";
  ASSERT_TRUE(FollowHand(4, "first-build"));
  EXPECT_FALSE(PanelMissionGuide::Instance());
  EXPECT_FALSE(finger->IsActive()) << "an order waits for its plot";
  Picture("first-plots");
  ASSERT_NO_FATAL_FAILURE(TapPlot());
  ASSERT_TRUE(Wait([] { return Selector::Instance()->ActiveSelection()->_weaponType == BARRACKS; }));
  AskForTheWay();
  ASSERT_TRUE(FollowHand(1, "first-finish"));
  EXPECT_TRUE(WaitFor("Free of charge")) << "what is being built can be finished";
  Tap("OK");
  ASSERT_TRUE(Collect());

  ASSERT_TRUE(WaitLong([] { return Goal() == 10102; }));
  ASSERT_NO_FATAL_FAILURE(FormATroop());
  ASSERT_TRUE(Collect());

  for (const int32_t goal : {10104, 10106, 10105}) {
    SCOPED_TRACE(goal);
    ASSERT_TRUE(WaitLong([=] { return Goal() == goal; }));
    if (goal == 10105) {
      ASSERT_NO_FATAL_FAILURE(GrowStrongEnough());
    }
    ASSERT_NO_FATAL_FAILURE(TakeWhatTheHandShows("first-capture" + std::to_string(goal)));
    ASSERT_TRUE(Collect());
    if (goal != 10106) continue;
    ASSERT_TRUE(WaitLong([] { return Goal() == 10108; }));
    ASSERT_NO_FATAL_FAILURE(FormATroop());
    ASSERT_TRUE(Collect());
  }
  ASSERT_TRUE(WaitLong([] { return Goal() == 10117; }));
  const auto letWorkGoOn = [this] { OnServer([](server::Commander& player) { player.battle.world.Skip(150'000); }); };
  ASSERT_NO_FATAL_FAILURE(BuildANavalBase());
  letWorkGoOn();
  ASSERT_TRUE(Collect());
  ASSERT_TRUE(WaitLong([] { return Goal() == 10118; }));
  ASSERT_NO_FATAL_FAILURE(FormATroop());  // the ship that the base has brought
  letWorkGoOn();
  ASSERT_TRUE(Collect());
  ASSERT_TRUE(WaitLong([] { return Goal() == 10107; }));  // the last one lasts until the battle is won
  PutArmyOnLarkness();
  AskForTheWay();
  ASSERT_TRUE(FollowHand(1));
  ASSERT_TRUE(WaitForHand());
  const Vec2 command = *HandPixels();
  Drag({600, 300}, {640, 320});  // he looks around
  ASSERT_TRUE(WaitForHand());
  EXPECT_LT((*HandPixels() - command).Length(), 1) << "no order waits for a target yet";
  ASSERT_TRUE(FollowHand(2, "first-points"));  // at the next land, for those who can get there
  EXPECT_TRUE(Wait(
      [&] { return Shows(Localization::Get("MISSION_GO_ANYWAY")) || HasOrdered(server::ExecuteListBean::Attack); }));
}

/// Goals that are reached by no fight, but by deeds that the server counts.
struct CountedGoalsTest : FirstBattleTest {
  void SetUp() override {
    ASSERT_TRUE(EnterLobby());
    ASSERT_TRUE(WaitFor("Join a battle"));
    LobbyGuideManager::EndSituationGuide();
    ASSERT_TRUE(EnterBattle());
    ASSERT_TRUE(WaitLong([] { return CameraTripManage::IsAnyPlaying(); }));
    CameraTripManage::Instance()->SkipCameraTrip();
    ASSERT_TRUE(WaitLong([] { return !CameraTripManage::IsAnyPlaying(); }));
    Pass(1.5f);
    PanelGuide::FinshGuideByTask();
  }
  void Did(server::Deed deed) {
    OnServer([=](server::Commander& player) {
      constexpr int32_t VILLAGE = 2001;
      Count(player.battle.world, player.role, deed, {1, VILLAGE, player.battle.id});
    });
  }
  void GoOnToRestoreOrder() {
    Did(server::Deed::DestroyBuilding);
    Did(server::Deed::Occupy);
    ASSERT_TRUE(Collect());
    ASSERT_TRUE(Wait([] { return Goal() == 10110; }));
  }
};

TEST_F(CountedGoalsTest, WhoHasTurnedFromAnotherMissionsHandGetsThatOfHisNextGoal) {
  constexpr int32_t BUILD_A_TOWER = 10113;
  PanelMissionGuide::Open()->InitForMission(MissionOf(BUILD_A_TOWER));
  ASSERT_TRUE(WaitForHand());
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  Pass(10);
  EXPECT_TRUE(HandPixels() && !BattleMissionManager::IsPopMissionComplete) << "he is about to tap there";
  Drag({900, 500}, {800, 460});
  ASSERT_TRUE(Collect());
  ASSERT_TRUE(Wait([] { return Goal() == 10103; }));
  EXPECT_TRUE(WaitLong([] { return PanelGuide::IsLeading() && !PanelMissionGuide::Instance(); }));
}

TEST_F(CountedGoalsTest, TheirRewardComesWhileATipIsLeftStanding) {
  const CityAttr& capital = *PlayerManager::Instance()->GetCapitalCityAttr();
  PanelMissionGuide::Open()->ShowProtectCityGuide(std::make_shared<CityAttr>(capital));
  ASSERT_TRUE(FollowHand(1));
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(Collect());
  EXPECT_TRUE(Shows(Localization::Get("GUIDE_PROTECT_CITY")));
}

TEST_F(CountedGoalsTest, TheirRewardAlsoComesToWhoIsBusyFarAbove) {
  LookAt(Capital(), 2);
  Did(server::Deed::DestroyBuilding);
  for (int orders = 0; orders < 6 && !BattleMissionManager::IsPopMissionComplete; ++orders) {
    Drag({900, 500}, {860, 480});
    OnServer([](server::Commander& player) { player.battle.world.Skip(5000); });
    Pass(5);
  }
  EXPECT_TRUE(BattleMissionManager::IsPopMissionComplete);
}

TEST_F(CountedGoalsTest, WhoSwipesOverTheirRewardSendsNoTroopsAway) {
  const auto troop = FirstActorWhere([](const Actor& actor) { return actor.IsMy() && actor.IsTroop(); });
  ASSERT_TRUE(troop);
  LookAt(troop->TransformPosLogic(), 1);
  SelectForPlayer(*troop);
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::IsPopMissionComplete; }));
  const Vec2 hidden = PixelsOf(troop->TransformPosLogic());
  Drag(hidden, hidden + Vec2{150, 40});
  EXPECT_TRUE(WaitFor("Reward collected: March on the village (Money 500, Experience 100)"));
  EXPECT_TRUE(troop->IsSelected());
  bool hasOrders = true;
  OnServer([&](server::Commander& player) { hasOrders = !player.battle.Find(troop->Id())->orders.IsEmpty(); });
  EXPECT_FALSE(hasOrders);
}

TEST_F(CountedGoalsTest, TheHandToRestoreOrderLeadsBackWhoLooksElsewhere) {
  OnServer([village = BattleMissionManager::GetMapObjId(10109, 0).value()](server::Commander& player) {
    server::Unit& centre = *player.battle.Find(village);
    for (server::Unit* building : server::BuildingsAt(centre)) server::Beat(*building, nullptr);
    server::HandOver(centre, player.id);
  });
  Did(server::Deed::DestroyBuilding);
  Did(server::Deed::Occupy);
  ASSERT_TRUE(Collect());
  LookAt(Capital() + Vec3{700, 0, 0}, 0);
  ASSERT_TRUE(Wait([] { return Goal() == 10110; }));
  EXPECT_TRUE(WaitLong([] { return HandPixels().has_value(); }));
  EXPECT_TRUE(Own(2001)) << "the village is in view";
}

TEST_F(CountedGoalsTest, ThoseCollectedInTheirWindowCountAsKnown) {
  Tap("March on the village");
  ASSERT_TRUE(WaitFor("1/12"));
  Did(server::Deed::DestroyBuilding);
  Did(server::Deed::Occupy);
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  Pass(1);
  const Vec2 button = PixelsOf(LabelOf("Collect")->GetObject());
  Tap("Collect");
  ASSERT_TRUE(WaitFor("3/12")) << "the second one was reached in advance";
  Pass(0.3f);
  Tap(button);
  EXPECT_TRUE(UIManager::Popuping())
      << "who taps again to collect more isn't taken to the next goal that comes up there";
  for (const int32_t goal : {10109, 10103})
    EXPECT_TRUE(Preference<bool>("HasReachedGoal_{0}_{1}").For(GameLobbyManager::EnterBattleData.roleId, goal).Get());
}

TEST_F(CountedGoalsTest, WhoHasLostHisVillageIsLedToCaptureOneBeforeHeRestoresOrder) {
  ASSERT_NO_FATAL_FAILURE(GoOnToRestoreOrder());
  Pass(5);
  AskForTheWay();
  ASSERT_TRUE(FollowHand(3, "lost-village"));
  EXPECT_TRUE(Wait(
      [&] { return Shows(Localization::Get("MISSION_GO_ANYWAY")) || HasOrdered(server::ExecuteListBean::Attack); }));
}

TEST_F(CountedGoalsTest, TheirRewardDoesntCoverAnOrderWhileTheirHandHasNothingToShow) {
  ASSERT_NO_FATAL_FAILURE(GoOnToRestoreOrder());
  Pass(6);
  LookAt(Capital(), 1);
  Tap("Select troops");
  TapCommand("Move");
  Did(server::Deed::Rebuild);
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  Pass(2);
  EXPECT_FALSE(Shows("Mission complete"));
}

TEST_F(CountedGoalsTest, NoHandAsksWhoHasNoTroopsToSelectThem) {
  OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(Collect());
  ASSERT_TRUE(Wait([] { return Goal() == 10103; }));
  Pass(8);
  EXPECT_FALSE(PanelGuide::Instance());
  EXPECT_TRUE(PanelMissionFlag::Instance()->GetObject().Find("offset/Tip/finger")->IsActive());
}

TEST_F(CountedGoalsTest, WhoseTroopsCaptureItAlreadyIsToldSo) {
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(Collect());
  ASSERT_TRUE(Wait([] { return Goal() == 10103 && PanelGuide::Instance(); }));
  PanelGuide::FinshGuideByTask();
  OnServer([village = BattleMissionManager::GetMapObjId(10103, 0).value()](server::Commander& player) {
    server::Unit& centre = *player.battle.Find(village);
    for (server::Unit* building : server::BuildingsAt(centre)) server::Beat(*building, nullptr);
    server::Unit& troop = *server::Stage(player, {.kind = RIFLEMEN, .middle = centre.Place()}).front();
    server::GiveOrder(troop, {.eventType = server::ExecuteListBean::Capture, .targetId = village});
  });
  Pass(0.5f);
  AskForTheWay();
  EXPECT_TRUE(WaitFor(Format(Localization::Get("GUIDE_CAPTURING"), BattleMissionManager::GetAreaName(10103, 0))));
}

struct MissionGuideTest : GuidedTest {
  static constexpr int32_t FORM_A_SHIP = 15;  // a guide
  static constexpr int32_t POINTS = 10107, LIBERTY_SHIP = 7211;

  void SetUp() override {
    ASSERT_TRUE(EnterBattle());
    OnServer([](server::Commander& player) {
      server::ClearStage(player.battle);
      server::Receive(*player.Capital(), {{RIFLEMEN, 400}, {LIBERTY_SHIP, 1}});
    });
    LookAt(Capital(), 1);
    ASSERT_TRUE(Wait([] { return Own(ARSENAL) && Own(ARSENAL)->Exposed() && Own(BARRACKS)->Exposed(); }));
  }
  static void Begin(GuideType type, int32_t button, int32_t subject) {
    PanelMissionGuide::Open()->Init({.type = static_cast<int32_t>(type), .value1 = button, .value2 = subject});
  }
  /// Gives him a port with a naval base, and an empty transport ship before it. Returns the port's place.
  Vector2D StagePortWithShip() {
    constexpr int32_t PORT = 2020, NAVAL_BASE = 2009;
    Vector2D place;
    OnServer([&](server::Commander& player) {
      server::Unit* port = nullptr;
      player.battle.ForEachUnit([&](server::Unit& unit) {
        if (unit.kind.id == PORT && !port) port = &unit;
      });
      server::HandOver(*port, player.id);
      place = port->Place();
      server::Stage(player, {.kind = NAVAL_BASE, .middle = place, .offset = {0, 90}});
      server::Stage(player, {.kind = LIBERTY_SHIP, .middle = place, .offset = {105, 0}});
    });
    return place;
  }
  /// What is left for the last goal lies across the sea then.
  void TakeAllOnThisSide() {
    OnServer([](server::Commander& player) {
      server::GainExperience(player, 130'000);  // it takes leadership
      server::Battle& battle = player.battle;
      server::ClearStage(battle);
      std::vector<server::Unit*> land;
      battle.ForEachUnit([&](server::Unit& unit) {
        const bool isOnThisSide = unit.Place().x < battle.ground.Side() / 2;
        if (unit.IsCentre() && unit.OwnerId() != player.id && isOnThisSide) land.push_back(&unit);
      });
      for (server::Unit* unit : land) server::HandOver(*unit, player.id);
      battle.world.tables._configMission.GetToEdit(POINTS)->isGoal = 2;  // its turn has come
    });
  }
  static bool IsOver() { return !PanelMissionGuide::Instance(); }
  static void CloseWindows() {
    while (UIManager::PopupNum() > 0) UIManager::RemovePopupPanel();
  }
};

TEST_F(MissionGuideTest, LeadsToTheWindowOfEachTask) {
  constexpr int32_t HALF_TRACK = 5422, FIGHTER = 6003, FOOD = 101, DEPOT = 2022;
  Stage({.kind = DEPOT, .middle = Own(CITY)->ServerPosLogic(), .offset = {0, -90}});
  struct Case {
    GuideType type;
    int32_t button, subject, taps;
    const char* window;
  };
  for (const Case& each : {Case{GuideType::Maufacture, 60, HALF_TRACK, 3, "panelWeaponCountBox(Clone)"},
                           {GuideType::Maufacture, 60, FIGHTER, 4, "panelWeaponCountBox(Clone)"},
                           {GuideType::Supply, 62, FOOD, 3, "panelSupplyCountBox(Clone)"},
                           {GuideType::Upgrade, 52, CITY, 2, "panelUpgradeBuilding(Clone)"}}) {
    SCOPED_TRACE(each.window);
    Begin(each.type, each.button, each.subject);
    ASSERT_TRUE(FollowHand(each.taps, "task" + std::to_string(each.subject) + "-"));
    EXPECT_TRUE(IsOver());
    ASSERT_TRUE(Wait([] { return UIManager::TopPopup() && !UIManager::IsWaiting(); }));
    EXPECT_EQ(UIManager::TopPopup()->name, each.window);
    CloseWindows();
    Selector::Instance()->ClearSelection();
  }
}

TEST_F(MissionGuideTest, LeadsToOwnDistrictsAwayFromTheCapital) {
  constexpr int32_t PORT = 2020;
  OnServer([](server::Commander& player) {
    server::Unit* port = nullptr;
    player.battle.ForEachUnit([&](server::Unit& unit) {
      if (unit.kind.id == PORT && !port) port = &unit;
    });
    server::HandOver(*port, player.id);
  });
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);  // for which he has no naval base yet
  ASSERT_TRUE(FollowHand(2, "port"));
  ASSERT_TRUE(Wait([] { return UIManager::TopPopup() && !UIManager::IsWaiting(); }));
  EXPECT_EQ(UIManager::TopPopup()->name, "panelConstruct(Clone)");
}

TEST_F(MissionGuideTest, LeadsATroopThatStandsOnARuinToCaptureIt) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001;
  OnServer([](server::Commander& player) {
    const auto distance = [&](const server::Unit* unit) {
      return unit->kind.id == VILLAGE ? server::Distance(unit->Place(), player.Capital()->Place()) : INFINITY;
    };
    std::vector<server::Unit*> units;
    player.battle.ForEachUnit([&](server::Unit& unit) { units.push_back(&unit); });
    server::Unit& village = *std::ranges::min(units, {}, distance);
    for (server::Unit* building : server::BuildingsAt(village)) server::Beat(*building, nullptr);
    server::Stage(player, {.kind = RIFLEMEN, .middle = village.Place()});
  });
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(3, "ruin"));
  EXPECT_TRUE(Wait([this] {
    bool isCapturing = false;
    OnServer([&](const server::Commander& player) {
      isCapturing = std::ranges::any_of(player.battle.UnitsOf(player.id), [](auto* unit) {
        return unit->Does(CAPTURE) || unit->Is(MapObjState::Occupying);
      });
    });
    return isCapturing;
  }));
}

TEST_F(MissionGuideTest, GoesWhenTheRuinsFlagHasSentACaptor) {
  constexpr int32_t CAPTURE = 10;
  MapObjId captor, village;
  OnServer([&](server::Commander& player) {
    const auto distance = [&](const server::Unit* unit) {
      return unit->kind.id == server::Kind::VILLAGE ? server::Distance(unit->Place(), player.Capital()->Place())
                                                    : INFINITY;
    };
    std::vector<server::Unit*> units;
    player.battle.ForEachUnit([&](server::Unit& unit) { units.push_back(&unit); });
    server::Unit& ruin = *std::ranges::min(units, {}, distance);
    for (server::Unit* building : server::BuildingsAt(ruin)) server::Beat(*building, nullptr);
    server::Stage(player, {.kind = RIFLEMEN, .middle = ruin.Place()});
    captor = server::Stage(player, {.kind = RIFLEMEN, .middle = ruin.Place(), .offset = {-150, 0}}).front()->Id();
    village = ruin.Id();
  });
  Begin(GuideType::Occupy, CAPTURE, server::Kind::VILLAGE);
  ASSERT_TRUE(FollowHand(1, "captor-sent"));
  EXPECT_TRUE(PanelMissionGuide::Instance());
  OnServer([&](server::Commander& player) {
    server::GiveOrder(*player.battle.Find(captor), {.eventType = CAPTURE, .targetId = village});
  });
  ASSERT_TRUE(Wait([&] { return ActorManager::Instance()->ExeQueueData().Find(captor) != nullptr; }));
  Pass(0.2f);
  EXPECT_FALSE(PanelMissionGuide::Instance());
}

TEST_F(MissionGuideTest, TellsWhatStillStandsAroundAFallenCentre) {
  constexpr int32_t CAPTURE = 10;
  std::string annex;
  Vector2D place;
  OnServer([&](server::Commander& player) {
    const auto distance = [&](const server::Unit* unit) {
      const bool isMine = unit->kind.id == server::Kind::RESOURCE_DISTRICT && server::BuildingsAt(*unit).size() > 1;
      return isMine ? server::Distance(unit->Place(), player.Capital()->Place()) : INFINITY;
    };
    std::vector<server::Unit*> units;
    player.battle.ForEachUnit([&](server::Unit& unit) { units.push_back(&unit); });
    server::Unit& mine = *std::ranges::min(units, {}, distance);
    server::Beat(mine, nullptr);
    place = mine.Place();
    annex = server::AnnexesOf(mine).front()->kind.name.Get();
    server::Unit& troop =
        *server::Stage(player, {.kind = RIFLEMEN, .middle = mine.Place(), .offset = {-120, 0}}).front();
    server::GiveOrder(troop, {.eventType = server::ExecuteListBean::Attack, .targetId = mine.Id()});
  });
  Begin(GuideType::Occupy, CAPTURE, server::Kind::RESOURCE_DISTRICT);
  EXPECT_TRUE(WaitFor(Format(Localization::Get("GUIDE_LAST_STAND"), annex)));

  OnServer([&](server::Commander& player) {
    server::Stage(player, {.kind = RIFLEMEN, .troops = 3, .middle = place, .offset = {-160, -60}});
  });
  Begin(GuideType::Occupy, CAPTURE, server::Kind::RESOURCE_DISTRICT);
  EXPECT_TRUE(FollowHand(3, "join")) << "those who have nothing else to do help";
}

TEST_F(MissionGuideTest, LeavesTroopsWithOtherOrdersOutOfView) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001;
  const Vector2D home = Own(CITY)->ServerPosLogic();
  OnServer([&](server::Commander& player) {
    server::Unit& marcher = *server::Stage(player, {.kind = RIFLEMEN, .middle = home, .offset = {-330, 0}}).front();
    server::GiveOrder(marcher, {.eventType = server::ExecuteListBean::Move, .despos = {home.x - 330, home.y - 900}});
    for (const float x : {-120.f, -60.f, 0.f})
      server::Stage(player, {.kind = RIFLEMEN, .middle = home, .offset = {x, -130}});
  });
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(1, "busy"));
  EXPECT_TRUE(Wait([] { return Selector::Instance()->Selections().size() == 3; }));
  Picture("busy_left_out");
}

TEST_F(MissionGuideTest, CallsNobodyOffACapture) {
  constexpr int32_t CAPTURE = 10, MANY = 1200;
  OnServer([](server::Commander& player) {
    const Vector2D home = player.Capital()->Place();
    const auto distance = [&](const server::Unit* unit) {
      return unit->kind.id == server::Kind::VILLAGE ? server::Distance(unit->Place(), home) : INFINITY;
    };
    std::vector<server::Unit*> units;
    player.battle.ForEachUnit([&](server::Unit& unit) { units.push_back(&unit); });
    server::Unit& village = *std::ranges::min(units, {}, distance);
    for (server::Unit* building : server::BuildingsAt(village)) server::Beat(*building, nullptr);
    const auto order = [&](const Vector2D& place, const server::ExecuteListBean& what) {
      server::GiveOrder(*server::Stage(player, {.kind = RIFLEMEN, .size = MANY, .middle = place}).front(), what);
    };
    order(village.Place(), {.eventType = CAPTURE, .targetId = village.Id()});
    order({home.x + 600, home.y}, {.eventType = server::ExecuteListBean::Move, .despos = {home.x, home.y - 900}});
  });
  Pass(0.5f);
  Begin(GuideType::Occupy, CAPTURE, CITY);
  ASSERT_TRUE(FollowHand(1, "captor"));
  ASSERT_TRUE(Wait([] { return !Selector::Instance()->Selections().empty(); }));
  EXPECT_TRUE(std::ranges::none_of(Selector::Instance()->Selections(), [](const PickInfo& pick) {
    return Actor::MatchState(pick.StateNow(), MapObjState::Occupying);
  }));
}

TEST_F(MissionGuideTest, FormsTroopsWhenTheOnlyOnesAreOnTheirWayToACapture) {
  constexpr int32_t CAPTURE = 10, MANY = 3000;
  OnServer([](server::Commander& player) {
    const Vector2D home = player.Capital()->Place();
    server::Unit* village = nullptr;
    player.battle.ForEachUnit([&](server::Unit& unit) {
      const bool isNearer = !village || server::Distance(unit.Place(), home) < server::Distance(village->Place(), home);
      if (unit.kind.id == server::Kind::VILLAGE && isNearer) village = &unit;
    });
    for (server::Unit* building : server::BuildingsAt(*village)) server::Beat(*building, nullptr);
    server::Unit& captor =
        *server::Stage(player, {.kind = RIFLEMEN, .size = MANY, .middle = home, .offset = {0, -130}}).front();
    server::GiveOrder(captor, {.eventType = CAPTURE, .targetId = village->Id()});
  });
  Pass(0.5f);
  Begin(GuideType::Occupy, CAPTURE, CITY);
  ASSERT_TRUE(FollowHand(2));
  EXPECT_TRUE(Wait([] { return UIManager::Popuping(); })) << "\"Select troops\" would leave him out";
}

TEST_F(MissionGuideTest, TakesThoseWhoStandBesideTheEnemyWhenTheyAreEnough) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001, SHERMAN = 5408;
  Vector2D village;
  OnServer([&](server::Commander& player) {
    const Vector2D home = player.Capital()->Place();
    float nearest = 1e9f;
    player.battle.ForEachUnit([&](const server::Unit& unit) {
      const float distance = std::hypot(unit.Place().x - home.x, unit.Place().y - home.y);
      if (unit.kind.id != VILLAGE || unit.Owner() || distance > nearest) return;
      village = unit.Place();
      nearest = distance;
    });
    server::Stage(player, {.kind = SHERMAN, .middle = village, .offset = {-170, 0}});
    for (const float x : {-120.f, -60.f, 0.f})
      server::Stage(player, {.kind = RIFLEMEN, .middle = home, .offset = {x, -900}});
  });
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(1));
  ASSERT_TRUE(Wait([] { return Selector::Instance()->ActiveSelection()->_id.has_value(); }));
  EXPECT_EQ(Selector::Instance()->ActiveSelection()->_weaponType, SHERMAN);
}

TEST_F(MissionGuideTest, TakesTroopsAlongThatStandJustOutsideTheView) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001;
  const Vector2D home = Own(CITY)->ServerPosLogic();
  OnServer([&](server::Commander& player) {
    for (const float x : {-380.f, -320.f, 0.f, 60.f, 120.f})
      server::Stage(player, {.kind = RIFLEMEN, .middle = home, .offset = {x, -130}});
  });
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(1, "outside"));
  EXPECT_TRUE(Wait([] { return Selector::Instance()->Selections().size() == 5; }));
  const std::string others = Localization::Get("GUIDE_TROOPS_SELECTED");
  EXPECT_FALSE(Shows(others));

  Selector::Instance()->ClearSelection();
  OnServer([&](server::Commander& player) {
    server::Stage(player, {.kind = RIFLEMEN, .middle = home, .offset = {0, -900}});
  });
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(1));
  EXPECT_FALSE(Shows(others)) << "those in view are enough";

  Selector::Instance()->ClearSelection();
  OnServer([&](server::Commander& player) {
    server::ClearStage(player.battle);
    player.battle.ForEachUnit([&](const server::Unit& unit) {
      if (unit.kind.id != VILLAGE || server::Distance(unit.Place(), home) > 500) return;
      server::Stage(player, {.kind = RIFLEMEN, .side = server::Side::Enemy, .size = 200, .middle = unit.Place()});
    });
    for (const float z : {-130.f, -900.f})
      server::Stage(player, {.kind = RIFLEMEN, .size = 160, .middle = home, .offset = {0, z}});
  });
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  EXPECT_TRUE(WaitFor(others));
  Picture("elsewhere");
  ASSERT_TRUE(FollowHand(2, "selected"));
  EXPECT_TRUE(Wait([this] {
    bool areAllSent = false;
    OnServer([&](const server::Commander& player) {
      areAllSent = std::ranges::none_of(player.battle.UnitsOf(player.id), [](const server::Unit* unit) {
        return unit->IsLandTroop() && !unit->Does(server::ExecuteListBean::Attack);
      });
    });
    return areAllSent;
  }));
}

TEST_F(MissionGuideTest, KeepsAnIdleTroopInViewBesideABusyOne) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001;
  const Vector2D home = Own(CITY)->ServerPosLogic();
  OnServer([&](server::Commander& player) {
    for (server::Unit* guard :
         server::Stage(player, {.kind = RIFLEMEN, .troops = 3, .middle = home, .offset = {-60, -130}}))
      server::GiveOrder(*guard, {.eventType = server::ExecuteListBean::Hold, .despos = guard->Place()});
    server::Stage(player, {.kind = RIFLEMEN, .troops = 3, .middle = home, .offset = {-60, -130}});
  });
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(1, "beside_busy"));
  EXPECT_TRUE(Wait([] {
    const PickInfo* pick = Selector::Instance()->ActiveSelection();
    return pick && pick->_weaponType == RIFLEMEN;
  }));
}

TEST_F(MissionGuideTest, LeadsAcrossTheSea) {
  const Vector2D port = StagePortWithShip();
  Stage({.kind = RIFLEMEN, .middle = port, .offset = {-60, 0}});
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_EMBARK_TROOPS")));
  ASSERT_TRUE(FollowHand(3, "embark"));
  ASSERT_TRUE(Wait([] {
    const auto* orders = PickInfo::Of(*Own(RIFLEMEN)).QueuedOrders();
    return orders && !orders->IsEmpty();
  }));
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_BOARDING")));
  ASSERT_TRUE(WaitLong([&] {
    OnServer([](server::Commander& player) { player.battle.world.Skip(5000); });
    bool isAboard = false;
    OnServer([&](server::Commander& player) {
      isAboard = std::ranges::any_of(player.battle.UnitsOf(player.id),
                                     [](auto* unit) { return unit->kind.id == RIFLEMEN && unit->IsInside(); });
    });
    return isAboard;
  }));
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_LAND_TROOPS")));
  ASSERT_TRUE(FollowHand(2, "land"));
  EXPECT_TRUE(CommandManager::Instance()->isShowCancel) << "it waits for a shore";
}

TEST_F(MissionGuideTest, LeadsToTroopsForAnEmptyShip) {
  StagePortWithShip();
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  ASSERT_TRUE(FollowHand(2, "no-troops"));
  ASSERT_TRUE(WaitFor("New troop"));
  CloseWindows();
  Selector::Instance()->ClearSelection();

  OnServer([](server::Commander& player) {
    server::Unit& troop = *server::Stage(player, {.kind = RIFLEMEN, .middle = player.Capital()->Place()}).front();
    for (server::Unit* annex : server::AnnexesOf(*player.Capital()))
      if (annex->kind.id == BARRACKS && !troop.IsInside()) player.battle.PutInside(troop, *annex);
  });
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  ASSERT_TRUE(FollowHand(4, "troops-inside"));
  EXPECT_TRUE(Wait([] { return bool(Own(RIFLEMEN)); }));
}

TEST_F(MissionGuideTest, SendsTheShipToTroopsThatWaitOnAnotherShore) {
  constexpr int32_t LIBERTY_SHIP = 7211;
  StagePortWithShip();
  OnServer([](server::Commander& player) {
    std::optional<Vector2D> isle;
    player.battle.ForEachUnit([&](const server::Unit& unit) {
      if (unit.kind.id == CITY && unit.seen.level == 5) isle = unit.Place();
    });
    server::Stage(player, {.kind = RIFLEMEN, .troops = 3, .middle = isle, .offset = {0, -400}});
  });
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_FETCH_TROOPS")));
  ASSERT_TRUE(FollowHand(3, "fetch"));
  const auto hasArrived = [&] {
    bool isIdle = false;
    OnServer([&](server::Commander& player) {
      player.battle.world.Skip(5000);
      for (const server::Unit* unit : player.battle.UnitsOf(player.id))
        if (unit->kind.id == LIBERTY_SHIP) isIdle = unit->orders.IsEmpty();
    });
    return isIdle;
  };
  ASSERT_TRUE(Wait([&] { return !hasArrived(); }));
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_SHIP_COMES")));
  ASSERT_TRUE(WaitLong(hasArrived));
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_EMBARK_TROOPS"))) << "they reach it";
}

TEST_F(MissionGuideTest, WhoseTroopsAwaitTheShipNeedsNoOthers) {
  const Vector2D port = StagePortWithShip();
  TakeAllOnThisSide();
  OnServer([&](server::Commander& player) {
    Vector2D isle;
    player.battle.ForEachUnit([&](const server::Unit& unit) {
      if (unit.kind.id == CITY && unit.seen.level == 5) isle = unit.Place();
    });
    server::Unit& ship = *server::Stage(player, {.kind = LIBERTY_SHIP, .middle = isle, .offset = {0, -500}}).front();
    server::GiveOrder(ship, {.eventType = server::ExecuteListBean::Move, .despos = {port.x + 105, port.y}});
    for (server::Unit* troop :
         server::Stage(player, {.kind = RIFLEMEN, .troops = 3, .middle = port, .offset = {-60, 0}}))
      server::GiveOrder(*troop, {.eventType = server::ExecuteListBean::Enter, .targetId = ship.Id()});
  });
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_BOARDING")));
  ASSERT_TRUE(Wait([] { return !Shows(Localization::Get("GUIDE_BOARDING")); }));
  PanelMissionGuide::Open()->InitForMission(MissionOf(POINTS));
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_BOARDING")));
}

TEST_F(MissionGuideTest, SendsAShipOutOfItsBase) {
  constexpr int32_t NAVAL_BASE = 2009;
  const Vector2D port = StagePortWithShip();
  OnServer([](server::Commander& player) {
    server::Unit *base = nullptr, *ship = nullptr;
    for (server::Unit* unit : player.battle.UnitsOf(player.id)) {
      if (unit->kind.id == NAVAL_BASE) base = unit;
      if (unit->kind.id == LIBERTY_SHIP) ship = unit;
    }
    player.battle.PutInside(*ship, *base);
  });
  LookAt({port.x, 0, port.y}, 1);
  ASSERT_TRUE(Wait([] { return Own(NAVAL_BASE) && !Own(LIBERTY_SHIP); }));
  Stage({.kind = RIFLEMEN, .middle = Own(NAVAL_BASE)->ServerPosLogic()});
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  ASSERT_TRUE(FollowHand(1));
  ASSERT_TRUE(Wait([] { return Own(NAVAL_BASE)->IsSelected(); })) << "a troop stands in front";

  PanelMissionGuide::Open()->Init(FORM_A_SHIP);  // now it begins with the command
  ASSERT_TRUE(FollowHand(3, "ship-inside"));
  EXPECT_TRUE(Wait([] { return bool(Own(LIBERTY_SHIP)); }));
}

TEST_F(MissionGuideTest, BeginsTheWayAcrossTheSeaWhereNoLandIsLeft) {
  constexpr int32_t NAVAL_BASE = 2009;
  StagePortWithShip();
  TakeAllOnThisSide();
  OnServer([](server::Commander& player) {
    server::Stage(player, {.kind = RIFLEMEN, .troops = 5, .middle = player.Capital()->Place(), .offset = {0, -130}});
  });
  PanelMissionGuide::Open()->InitForMission(MissionOf(POINTS));
  ASSERT_TRUE(FollowHand(1, "no-land"));
  ASSERT_TRUE(Wait([] { return Selector::Instance()->ActiveSelection(); }));
  EXPECT_EQ(Selector::Instance()->ActiveSelection()->_weaponType, NAVAL_BASE);
}

TEST_F(MissionGuideTest, ThoseTooWeakAcrossTheSeaGetOthersByShip) {
  const Vector2D port = StagePortWithShip();
  TakeAllOnThisSide();
  Vector2D isle;
  MapObjId town;
  OnServer([&](server::Commander& player) {
    player.battle.ForEachUnit([&](const server::Unit& unit) {
      if (unit.kind.id != CITY || unit.seen.level != 5) return;
      isle = unit.Place();
      town = unit.Id();
    });
    server::Stage(player, {.kind = RIFLEMEN, .size = 5, .middle = isle, .offset = {0, -400}});
    server::Stage(player, {.kind = RIFLEMEN, .troops = 3, .middle = port, .offset = {-60, 0}});
  });
  PanelMissionGuide::Open()->InitForMission(MissionOf(POINTS));
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_SHIP_NEEDED"))) << "new troops at home don't help them";
  ASSERT_TRUE(Wait([] { return HandPixels().has_value(); }));

  OnServer([&](server::Commander& player) {
    server::Stage(player, {.kind = LIBERTY_SHIP, .middle = isle, .offset = {0, -500}});
  });
  LookAt({isle.x, 0, isle.y}, 1);
  const auto findTown = [&] { return ActorManager::Instance()->TryGetActor(town); };
  ASSERT_TRUE(Wait([&] { return findTown() && findTown()->scoutInitialized; }));
  PanelMissionGuide::Open()->ShowCaptureGuide(*findTown());
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_FETCH_TROOPS"))) << "who is there already doesn't board it";

  OnServer([&](server::Commander& player) {
    for (server::Unit* unit : std::vector(player.battle.UnitsOf(player.id))) {
      if (unit->IsLandTroop() && !server::IsWithin(unit->Place(), isle, 500)) Beat(*unit, nullptr);
    }
    while (server::CountTroops(player) < server::TroopLimit(player)) {
      server::Stage(player, {.kind = LIBERTY_SHIP, .middle = isle, .offset = {0, -500}});
    }
  });
  Pass(2);
  PanelMissionGuide::Open()->ShowCaptureGuide(*findTown());
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_TOO_FEW_ASHORE"))) << "some are there, and free";
}

TEST_F(MissionGuideTest, LeadsNobodyToLandThatHeMayNotHold) {
  OnServer([](server::Commander& player) {
    server::Stage(player, {.kind = RIFLEMEN, .troops = 5, .middle = player.Capital()->Place(), .offset = {0, -130}});
    std::vector<server::Unit*> land;
    player.battle.ForEachUnit([&](server::Unit& unit) {
      if (unit.IsCentre() && unit.OwnerId() != player.id) land.push_back(&unit);
    });
    for (server::Unit* unit : land)
      if (server::LeadershipLeft(player) > 0) server::HandOver(*unit, player.id);
    player.battle.world.tables._configMission.GetToEdit(POINTS)->isGoal = 2;  // its turn has come
  });
  PanelMissionGuide::Open()->InitForMission(MissionOf(POINTS));
  EXPECT_TRUE(WaitFor(Localization::Get("err_description_956")));
}

TEST_F(MissionGuideTest, PointsOutAShoreWhereTheShipCanLand) {
  const Vector2D port = StagePortWithShip();
  TakeAllOnThisSide();
  OnServer([&](server::Commander& player) {
    server::Unit& ship =
        *server::Stage(player, {.kind = LIBERTY_SHIP, .troops = 5, .middle = port, .offset = {105, 0}}).front();
    server::TakeIn(ship, *server::Stage(player, {.kind = RIFLEMEN, .troops = 1, .middle = port}).front());
  });
  const auto isSailing = [] {
    return std::ranges::any_of(ActorManager::Instance()->ExeQueueData(),
                               [](const auto& queue) { return !queue.second.IsEmpty(); });
  };
  PanelMissionGuide::Open()->InitForMission(MissionOf(POINTS));
  ASSERT_TRUE(FollowHand(2, "ashore"));
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  PanelMissionGuide::Open()->InitForMission(MissionOf(POINTS));  // who asks again loses nothing
  const std::string aim = BattleMissionManager::GetAreaName(POINTS, 0);
  EXPECT_TRUE(WaitFor(Format(Localization::Get("GUIDE_LAND_HERE"), aim))) << "one shore looks like another";
  ASSERT_TRUE(FollowHand(1, "shore"));
  ASSERT_TRUE(Wait(isSailing));
  PanelMissionGuide::Open()->InitForMission(MissionOf(POINTS));
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_AT_SEA"))) << "he may form no more, and has empty ships";
}

TEST_F(MissionGuideTest, WhoDoesNothingButWhatItShowsTakesLandAcrossTheSea) {
  const Vector2D port = StagePortWithShip();
  TakeAllOnThisSide();
  OnServer([&](server::Commander& player) {
    server::Stage(player, {.kind = LIBERTY_SHIP, .middle = port, .offset = {105, 0}});
    server::Stage(player, {.kind = TANK, .troops = 3, .size = 20, .middle = port, .offset = {-110, 0}});
  });
  const auto holdsLandThere = [this] {
    bool holds = false;
    OnServer([&](const server::Commander& player) {
      holds = std::ranges::any_of(player.battle.UnitsOf(player.id), [&](const server::Unit* unit) {
        return unit->IsCentre() && unit->Place().x > player.battle.ground.Side() / 2;
      });
    });
    return holds;
  };
  constexpr int MOST_ROUNDS = 120;
  for (int round = 0; round < MOST_ROUNDS && !holdsLandThere(); ++round) {
    PanelMissionGuide::Open()->InitForMission(MissionOf(POINTS));
    ASSERT_TRUE(FollowHandUntil(IsOver));
    Pass(0.5f);
    WaitForAnswers();  // the staff's
    if (World::Current().First<PanelCapture>()) {
      ASSERT_TRUE(WaitFor("Distance"));
      Tap(&UIManager::TopPopup()->AllBelow<Button>().back()->GetObject());
    }
    if (Shows(Localization::Get("MISSION_GO_ANYWAY"))) Tap(Localization::Get("MISSION_GO_ANYWAY"));
    CloseWindows();
    Selector::Instance()->ClearSelection();
    OnServer([](server::Commander& player) { player.battle.world.Skip(20'000); });
    Pass(8);
  }
  EXPECT_TRUE(holdsLandThere());
}

TEST_F(MissionGuideTest, SelectsTheCityUnderATroop) {
  Stage({.kind = RIFLEMEN, .middle = Own(CITY)->ServerPosLogic()});
  Begin(GuideType::Build, 55, GUN_TOWER);
  ASSERT_TRUE(FollowHand(2));
  EXPECT_TRUE(Wait([] { return UIManager::TopPopup() && UIManager::TopPopup()->name == "panelConstruct(Clone)"; }));
}

TEST_F(MissionGuideTest, BeginsWithTheButtonWhoHasSelectedTheCityAlready) {
  Select(Own(CITY));
  Begin(GuideType::Build, 55, GUN_TOWER);
  ASSERT_TRUE(FollowHand(1));
  EXPECT_TRUE(Wait([] { return UIManager::TopPopup() && UIManager::TopPopup()->name == "panelConstruct(Clone)"; }));
}

TEST_F(MissionGuideTest, BeginsAnewWhileAPlotIsBeingChosen) {
  Select(Own(CITY));
  for (int round = 0; round < 2; ++round) {
    Begin(GuideType::Build, 55, GUN_TOWER);
    ASSERT_TRUE(FollowHand(3)) << round;
    ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  }
}

TEST_F(MissionGuideTest, ShowsItsTargetToAnOrderThatWaits) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001;
  Select(Stage({.kind = RIFLEMEN, .middle = Own(CITY)->ServerPosLogic(), .offset = {0, -90}}).front());
  TapCommand("Attack");
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(1, "target"));
  EXPECT_TRUE(IsOver());
  EXPECT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel; })) << "it has its target";
  EXPECT_EQ(Selector::Instance()->ActiveSelection()->_weaponType, RIFLEMEN);

  TapCommand("Enter");
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  EXPECT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel; })) << "nobody can enter an enemy's village";

  Select(Stage({.kind = RIFLEMEN, .middle = Own(CITY)->ServerPosLogic(), .offset = {60, -90}}).front());
  TapCommand("Combine");
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  EXPECT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel; })) << "or join up with it";

  Select(Stage({.kind = RIFLEMEN, .middle = Own(CITY)->ServerPosLogic(), .offset = {-60, -90}}).front());
  TapCommand("Attack");
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(Wait([] { return HandPixels().has_value(); }));
  OnServer([](server::Commander& player) {
    player.battle.ForEachUnit([](server::Unit& unit) {
      if (unit.kind.id != VILLAGE || unit.Owner()) return;
      for (server::Unit* building : server::BuildingsAt(unit)) server::Beat(*building, nullptr);
    });
  });
  EXPECT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel && IsOver(); })) << "ruins can't be attacked";
}

TEST_F(MissionGuideTest, SendsOutThoseInABaseWhereTheOthersAreTooWeakAndThereIsNoRoomForMore) {
  constexpr int32_t CAPTURE = 10;
  OnServer([](server::Commander& player) {
    const auto annexes = server::AnnexesOf(*player.Capital());
    server::Unit& base = **std::ranges::find(annexes, BARRACKS, [](const server::Unit* unit) { return unit->kind.id; });
    server::Stage(player, {.kind = RIFLEMEN, .size = 5, .middle = player.Capital()->Place(), .offset = {0, -130}});
    const int32_t room = server::TroopLimit(player) - server::CountTroops(player);
    for (server::Unit* troop : server::Stage(player, {.kind = RIFLEMEN, .troops = room}))
      player.battle.PutInside(*troop, base);
  });
  ASSERT_TRUE(Wait([] { return !PlayerManager::Instance()->MainPlayer().HasRoomForTroop(); }));
  Begin(GuideType::Occupy, CAPTURE, CITY);
  ASSERT_TRUE(FollowHand(4, "full-base"));
  EXPECT_TRUE(Wait([] {
    return std::ranges::count_if(ActorManager::Instance()->Actors(), [](const auto& entry) {
             return entry.second->IsMy() && entry.second->WeaponType() == RIFLEMEN;
           }) > 1;
  }));
}

TEST_F(MissionGuideTest, WhoIsTooWeakForGunsIsLedToMakeTanksThoughMenOnFootAreInStock) {
  constexpr int32_t CAPTURE = 10;
  OnServer([](server::Commander& player) {
    server::Stage(player, {.kind = RIFLEMEN, .size = 5, .middle = player.Capital()->Place(), .offset = {0, -130}});
  });
  Begin(GuideType::Occupy, CAPTURE, CITY);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_MAKE_WEAPONS")));
}

TEST_F(MissionGuideTest, WhoCantMakeTanksFormsWhatIsInStock) {
  static constexpr int32_t CAPTURE = 10, SUPPLY_TRUCK = 5404;
  const auto formsTroops = [this] {
    Selector::Instance()->ClearSelection();
    Begin(GuideType::Occupy, CAPTURE, CITY);
    const bool isLed = FollowHand(2) && WaitFor("At your level, a troop holds up to 200.");  // those are riflemen
    CloseWindows();
    return isLed;
  };
  OnServer([](server::Commander& player) {
    server::Unit& city = *player.Capital();
    server::Stage(player, {.kind = RIFLEMEN, .size = 5, .middle = city.Place(), .offset = {0, -130}});
    server::Receive(city, {{SUPPLY_TRUCK, 5}});
    const int32_t money = server::AmountHeld(city, server::Resource::MONEY);
    server::Pay(city, {{server::Resource::MONEY, money - 100}});
  });
  EXPECT_TRUE(formsTroops()) << "he can't pay for tanks, and trucks don't fight";
  OnServer([](server::Commander& player) {
    server::Receive(*player.Capital(), {{server::Resource::MONEY, 10'000}});
    for (server::Unit* annex : server::AnnexesOf(*player.Capital()))
      if (annex->kind.id == ARSENAL) player.battle.Remove(*annex);
  });
  ASSERT_TRUE(Wait([] { return !Own(ARSENAL); }));
  EXPECT_TRUE(formsTroops()) << "he has no arsenal";
}

TEST_F(MissionGuideTest, IdleTroopsJoinAFightThatNeedsThem) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001;
  const Vector2D home = Own(CITY)->ServerPosLogic();
  const auto stage = [&](int32_t guards) {
    OnServer([&](server::Commander& player) {
      server::ClearStage(player.battle);
      const server::Unit* village = nullptr;
      player.battle.ForEachUnit([&](const server::Unit& unit) {
        if (unit.kind.id == VILLAGE && server::Distance(unit.Place(), home) < 500) village = &unit;
      });
      const Vector2D place = village->Place();
      if (guards > 0)
        server::Stage(player, {.kind = RIFLEMEN, .side = server::Side::Enemy, .size = guards, .middle = place});
      server::Stage(player, {.kind = RIFLEMEN, .size = 190, .middle = home, .offset = {0, -130}});
      server::Unit& sent =
          *server::Stage(player, {.kind = RIFLEMEN, .size = 180, .middle = home, .offset = {0, -900}}).front();
      server::GiveOrder(sent,
                        {.eventType = server::ExecuteListBean::Attack, .despos = place, .targetId = village->Id()});
    });
    Pass(1);
    Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  };
  stage(200);
  ASSERT_TRUE(WaitForHand());
  EXPECT_FALSE(Shows(Localization::Get("GUIDE_MORE_TROOPS"))) << "together they are enough";
  stage(0);
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_TROOPS_SENT"))) << "he has just ordered that";
}

TEST_F(MissionGuideTest, FormsMoreTroopsWhereAllThatIsLeftBelongsToStrongerCommanders) {
  static constexpr int32_t SECOND_CITY = 10105;
  OnServer([](server::Commander& player) {
    server::Battle& battle = player.battle;
    server::Stage(player, {.kind = RIFLEMEN, .troops = 2, .middle = player.Capital()->Place(), .offset = {0, -130}});
    std::vector<server::Unit*> cities;
    battle.ForEachUnit([&](server::Unit& unit) {
      if (unit.kind.id == CITY && unit.OwnerId() != player.id) cities.push_back(&unit);
    });
    server::Commander& rival = battle.Join(battle.world.AddRole(battle.world.AddAccount(), "Bo"));
    for (server::Unit* city : cities) {
      server::HandOver(*city, rival.id);
      server::Stage(rival, {.kind = TANK, .troops = 9, .size = 60, .middle = city->Place(), .offset = {0, -120}});
    }
    server::SetRelation(battle, player.id, rival.id, server::Relation::Enemy);
    battle.world.tables._configMission.GetToEdit(SECOND_CITY)->isGoal = 2;  // its turn has come
  });
  PanelMissionGuide::Open()->InitForMission(MissionOf(SECOND_CITY));
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_MORE_TROOPS")));
  ASSERT_TRUE(FollowHand(2));
  EXPECT_TRUE(Wait([] { return UIManager::Popuping(); }));
}

TEST_F(MissionGuideTest, LeadsToAPolicy) {
  constexpr int32_t SCRAP_DRIVE = 2005;
  PanelMissionGuide::Open()->ShowTroopPolicyGuide();
  const Rect frame = GuidePointer::Around(*guide_paths::POLICIES_BUTTON.Find());
  EXPECT_LE(frame.x + frame.width, World::Current().Service<Screen>().Width() / 2);
  ASSERT_TRUE(FollowHand(1, "policies"));
  ASSERT_TRUE(WaitForHand());
  Begin(GuideType::PolicyChooseCity, SCRAP_DRIVE, 0);
  ASSERT_TRUE(FollowHand(2, "drawer")) << "the drawer is open already";
  EXPECT_TRUE(IsOver());
  EXPECT_EQ(World::Current().First<panelpolicy>()->CurrentActor(), Own(CITY));
}

TEST_F(MissionGuideTest, GoesWhenThePlayerDoesNotFollow) {
  constexpr int32_t FIGHTER = 6003;
  Begin(GuideType::Build, 55, GUN_TOWER);
  Pass(PanelMissionGuide::TIME_OUT + 1);
  ASSERT_TRUE(FollowHand(1)) << "on the map it waits";
  ASSERT_TRUE(WaitForHand());
  Pass(PanelMissionGuide::TIME_OUT + 0.1f);
  EXPECT_TRUE(IsOver()) << "on a button it doesn't";

  Begin(GuideType::Troop, 61, RIFLEMEN);
  ASSERT_TRUE(WaitForHand());
  TapOn(Own(ARSENAL));
  EXPECT_TRUE(IsOver()) << "another building";

  Begin(GuideType::Troop, 61, FIGHTER);
  EXPECT_TRUE(WaitFor(Localization::Get("PanelSelectArea_Tip3")));
  EXPECT_TRUE(IsOver()) << "no air base";
  PanelMissionGuide::Open()->Init(4711);
  EXPECT_TRUE(IsOver()) << "no such row";

  const auto first = PanelMissionGuide::Open();
  first->ShowBuildTroopGuide();
  const auto city = std::make_shared<CityAttr>(*PlayerManager::Instance()->GetCapitalCityAttr());
  PanelMissionGuide::Open()->ShowProtectCityGuide(city);
  EXPECT_FALSE(first);
  ASSERT_TRUE(FollowHand(1, "protect"));
  ASSERT_TRUE(WaitForHand());
  Pass(PanelMissionGuide::TIME_OUT + 0.1f);
  EXPECT_FALSE(HandPixels());
  Pass(PanelMissionGuide::TIME_OUT);
  EXPECT_TRUE(PanelMissionGuide::IsLeading()) << "a goal's hand would take away the tip";
  Tap(Localization::Get("GUIDE_PROTECT_CITY"));
  EXPECT_TRUE(Wait(IsOver));

  Begin(GuideType::Build, 55, GUN_TOWER);
  ASSERT_TRUE(FollowHand(2));
  ASSERT_TRUE(WaitForHand());
  CloseWindows();
  Frame(2);
  EXPECT_TRUE(IsOver()) << "its window was closed";
}

TEST_F(MissionGuideTest, GoesWithTheOrderThatThePlayerCancels) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001, FORM = 61;
  Stage({.kind = RIFLEMEN, .middle = Own(CITY)->ServerPosLogic(), .offset = {0, -90}});
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(2)) << "all troops, and \"Attack\"";
  ASSERT_TRUE(WaitForHand());
  ASSERT_TRUE(CommandManager::Instance()->isShowCancel);
  Key("Escape");
  Pass(1);
  EXPECT_FALSE(CommandManager::Instance()->isShowCancel);
  EXPECT_FALSE(HandPixels()) << "it points at the target of no order";

  Begin(GuideType::Troop, FORM, RIFLEMEN);
  ASSERT_TRUE(WaitForHand());
  Key("Escape");
  EXPECT_TRUE(IsOver());
  EXPECT_FALSE(UIManager::Popuping()) << "the game asks whether to leave it";

  Selector::Instance()->ClearSelection();
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(1)) << "all troops";
  ASSERT_TRUE(WaitForHand());
  ASSERT_TRUE(Selector::Instance()->ActiveSelection()->_id);
  Key("Escape");
  EXPECT_FALSE(Selector::Instance()->ActiveSelection()->_id) << "the next tap would order his troops about";
  EXPECT_TRUE(IsOver() && !UIManager::Popuping());

  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(1));
  ASSERT_TRUE(WaitForHand());
  const Vec3 view = Eye().TargetLogicPos();
  TapCommand("Move");
  Pass(1);
  EXPECT_TRUE(CommandManager::Instance()->isShowCancel);
  EXPECT_TRUE(IsOver()) << "he gives them another order";
  EXPECT_EQ(Eye().TargetLogicPos(), view);
}

TEST_F(MissionGuideTest, GoesWhenItsPlaceHasBecomeThePlayersOwn) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001;
  Stage({.kind = RIFLEMEN, .middle = Own(CITY)->ServerPosLogic(), .offset = {0, -90}});
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(2)) << "all troops, and \"Attack\"";
  ASSERT_TRUE(WaitForHand());
  OnServer([](server::Commander& player) {
    std::vector<server::Unit*> villages;
    player.battle.ForEachUnit([&](server::Unit& unit) {
      if (unit.kind.id == VILLAGE) villages.push_back(&unit);
    });
    for (server::Unit* village : villages) server::HandOver(*village, player.id);
  });
  EXPECT_TRUE(Wait([] { return !HandPixels(); })) << "it has him attack himself";
  EXPECT_TRUE(CommandManager::Instance()->isShowCancel);
}

TEST_F(MissionGuideTest, LeadsToRebuildABaseInRuins) {
  OnServer([](server::Commander& player) {
    for (server::Unit* unit : player.battle.UnitsOf(player.id)) {
      if (unit->kind.id == BARRACKS) server::Beat(*unit, nullptr);
    }
  });
  ASSERT_TRUE(Wait([] { return Own(BARRACKS)->HasState(MapObjState::RUIN); }));
  PanelMissionGuide::Open()->ShowBuildTroopGuide();
  ASSERT_TRUE(FollowHand(2, "ruined-base"));
  EXPECT_TRUE(WaitFor(Localization::Get("GAMEUNITFUNC_REBUILD")));
  EXPECT_FALSE(Shows(Localization::Get("PanelSelectArea_Tip3")));
}

TEST_F(MissionGuideTest, LeadsToTheArsenalWhoHasNothingToFormTroopsOf) {
  OnServer([](server::Commander& player) { server::Pay(*player.Capital(), {{RIFLEMEN, 400}}); });
  PanelMissionGuide::Open()->ShowBuildTroopGuide();
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_MAKE_WEAPONS")));
  ASSERT_TRUE(FollowHand(3, "arsenal"));
  ASSERT_TRUE(Wait([] { return UIManager::TopPopup() && !UIManager::IsWaiting(); }));
  EXPECT_EQ(UIManager::TopPopup()->name, "panelWeaponCountBox(Clone)");
  Tap(Localization::Get("PanelWeaponCountBox_Produce"));
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 1 && !UIManager::IsWaiting(); }));
  CloseWindows();

  PanelMissionGuide::Open()->ShowBuildTroopGuide();
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_WEAPONS_COME"))) << "he has ordered them";
  ASSERT_TRUE(FollowHand(1, "arsenal-at-work"));
  EXPECT_TRUE(Wait([] { return IsOver() || UIManager::Popuping(); }));
}

TEST_F(MissionGuideTest, WhoseShipLiesInTheStockOfAnotherCityThanThePortsReadsSo) {
  constexpr int32_t PORT = 2020, NAVAL_BASE = 2009;
  OnServer([](server::Commander& player) {
    const auto nearestTo = [&](const Vector2D& place, int32_t kind) {
      server::Unit* nearest = nullptr;
      player.battle.ForEachUnit([&](server::Unit& unit) {
        if (unit.kind.id != kind || unit.OwnerId() == player.id) return;
        if (!nearest || server::Distance(unit.Place(), place) < server::Distance(nearest->Place(), place))
          nearest = &unit;
      });
      return nearest;
    };
    server::Unit& port = *nearestTo({2272, 3744}, PORT);
    server::HandOver(*nearestTo(port.Place(), CITY), player.id);
    server::HandOver(port, player.id);
    const Vector2D quay{port.Place().x, port.Place().y + 90};
    const server::Unit& base =
        *player.battle.Place({.owner = player.id, .kind = NAVAL_BASE, .place = quay, .home = port.Id().instance});
    ASSERT_NE(server::CityOf(base), player.Capital());
  });
  PanelMissionGuide::Open()->Init(FORM_A_SHIP);
  ASSERT_TRUE(FollowHand(2, "other-city"));
  EXPECT_TRUE(WaitFor(Localization::Get("FORM_TROOP_NO_SHIPS")));
}

TEST_F(MissionGuideTest, LeadsToADepotWhoHasNoneToMakeSuppliesIn) {
  constexpr int32_t MAKE_FOOD = 8;
  PanelMissionGuide::Open()->Init(MAKE_FOOD);
  ASSERT_TRUE(FollowHand(4, "depot"));
  EXPECT_TRUE(CommandManager::Instance()->isShowCancel) << "it waits for its plot";
}

}  // namespace
}  // namespace kx
