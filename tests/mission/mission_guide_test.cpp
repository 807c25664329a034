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

/// Goals that are reached by no fight, but by deeds that the server counts.
struct CountedGoalsTest : GuidedTest {
  Newcomer newcomer;

  static int32_t Goal() {
    const ExtMission* goal = BattleMissionManager::Instance()->CurGoalMission();
    return goal && goal->State() == MissionState::Unfinished ? goal->Id() : 0;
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
    Tap("Collect", caller);
    return true;
  }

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
    for (int goal = 0; goal < 2; ++goal) ASSERT_TRUE(Collect());
    ASSERT_TRUE(Wait([] { return Goal() == 10110; }));
  }
};

TEST_F(CountedGoalsTest, WhoHasTurnedFromAnotherMissionsHandGetsThatOfHisNextGoal) {
  constexpr int32_t BUILD_A_TOWER = 10113;
  PanelMissionGuide::Open()->InitForMission(MissionOf(BUILD_A_TOWER));
  ASSERT_TRUE(WaitForHand());
  Drag({900, 500}, {800, 460});
  Pass(PanelMissionGuide::TIME_OUT);
  Did(server::Deed::DestroyBuilding);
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

TEST_F(CountedGoalsTest, TheHandToRestoreOrderLeadsBackWhoLooksElsewhere) {
  OnServer([village = BattleMissionManager::GetMapObjId(10109, 0).value()](server::Commander& player) {
    server::Unit& centre = *player.battle.Find(village);
    for (server::Unit* building : server::BuildingsAt(centre)) server::Beat(*building, nullptr);
    server::HandOver(centre, player.id);
  });
  LookAt(Capital() + Vec3{700, 0, 0}, 0);
  ASSERT_NO_FATAL_FAILURE(GoOnToRestoreOrder());
  EXPECT_TRUE(WaitLong([] { return HandPixels().has_value(); }));
  EXPECT_TRUE(Own(2001)) << "the village is in view";
}

TEST_F(CountedGoalsTest, WhoTapsAgainToCollectMoreIsntTakenToTheNextOne) {
  Tap("March on the village");
  ASSERT_TRUE(WaitFor("1/14"));
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  Pass(1);
  const Vec2 button = PixelsOf(LabelOf("Collect")->GetObject());
  Tap("Collect");
  ASSERT_TRUE(WaitFor("2/14"));
  Tap(button);
  EXPECT_TRUE(UIManager::Popuping()) << "its button has come up there";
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
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_TROOPS_SENT")));
}

struct MissionGuideTest : GuidedTest {
  static constexpr int32_t NAVAL_BASE = 2009, LIBERTY_SHIP = 7211, FIELD_GUN = 5418;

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
    constexpr int32_t PORT = 2020;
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
  Begin(GuideType::UpgradeOutBuilding, 55, PORT);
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
    server::Unit& latecomer = *server::Stage(player, {.kind = RIFLEMEN, .middle = player.Capital()->Place()}).front();
    server::GiveOrder(latecomer, {.eventType = server::ExecuteListBean::Attack, .despos = village.Place()});
  });
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  ASSERT_TRUE(FollowHand(2, "ruin"));
  ASSERT_TRUE(WaitFor("Distance"));
  Tap(&UIManager::TopPopup()->AllBelow<Button>().back()->GetObject());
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

TEST_F(MissionGuideTest, SendsAShipOutOfItsBase) {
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
  Begin(GuideType::UpgradeOutBuilding, 4, NAVAL_BASE);
  ASSERT_TRUE(FollowHand(1));
  ASSERT_TRUE(Wait([] { return Own(NAVAL_BASE)->IsSelected(); })) << "a troop stands in front";
  ASSERT_TRUE(FollowHand(1, "ship-inside"));
  EXPECT_TRUE(Wait([] { return UIManager::TopPopup() && UIManager::TopPopup()->name == "panelTroopsInHouse(Clone)"; }));
}

TEST_F(MissionGuideTest, SelectsTheCityUnderATroop) {
  Stage({.kind = RIFLEMEN, .middle = Own(CITY)->ServerPosLogic()});
  Begin(GuideType::Build, 55, GUN_TOWER);
  ASSERT_TRUE(FollowHand(2));
  EXPECT_TRUE(Wait([] { return UIManager::TopPopup() && UIManager::TopPopup()->name == "panelConstruct(Clone)"; }));
}

TEST_F(MissionGuideTest, BeginsAnewWhileAPlotIsBeingChosen) {
  Select(Own(CITY));
  for (int round = 0; round < 2; ++round) {
    Begin(GuideType::Build, 55, GUN_TOWER);
    ASSERT_TRUE(FollowHand(4)) << round;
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
  ASSERT_TRUE(WaitForHand());
  Pass(PanelMissionGuide::TIME_OUT + 1);  // who reads first is led there all the same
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

TEST_F(MissionGuideTest, SaysWhyThereIsNothingToShow) {
  constexpr int32_t CAPTURE = 10, VILLAGE = 2001, FOOD = 101, FORM = 61;
  const auto ends = [this](const char* reason) { return WaitFor(Localization::Get(reason)) && Wait(IsOver); };
  Begin(GuideType::Supply, 62, FOOD);
  EXPECT_TRUE(ends("GUIDE_NO_BUILDING"));
  Begin(GuideType::UpgradeOutBuilding, 58, VILLAGE);
  EXPECT_TRUE(ends("GUIDE_NO_OWN_LAND"));
  Begin(GuideType::Occupy, CAPTURE, VILLAGE);
  EXPECT_TRUE(ends("GUIDE_NO_TROOPS"));
  OnServer([](server::Commander& player) { server::Receive(*player.Capital(), {{FIELD_GUN, 4}}); });
  Begin(GuideType::Troop, FORM, FIELD_GUN);
  ASSERT_TRUE(FollowHand(2));
  ASSERT_TRUE(WaitFor("Form a troop"));
  Tap("Form");
  ASSERT_TRUE(WaitFor("1/2"));
  CloseWindows();
  Begin(GuideType::Troop, FORM, FIELD_GUN);
  ASSERT_TRUE(FollowHand(2));
  EXPECT_TRUE(ends("GUIDE_BEING_FORMED"));
  EXPECT_TRUE(Shows("1/2") && !Shows("Form a troop"));
}

}  // namespace
}  // namespace kx
