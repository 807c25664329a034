/*
 * Follows the pointing hand that leads a player through battle missions, by tapping where it
 * points and looking at what the game then shows. One fixture comes from the lobby as a newcomer
 * and finishes goals by deeds counted on the server, so that goals, rewards and hands follow each
 * other as in play. The other enters a battle, clears the stage and opens a chosen guide directly.
 * The battle is changed on the server through OnServer, and the client shows it later, so a test
 * waits for the client's view before it goes on.
 */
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

// The row must exist, as what Get finds is dereferenced at once.
ExtMission MissionOf(int32_t id) { return ExtMission(*ResourceLoader::ConfigSets()._configMission.Get(id)); }

/// Goals that are reached by no fight, but by deeds that the server counts.
struct CountedGoalsTest : GuidedTest {
  // As a member it is made before SetUp enters the lobby and lasts until the test is over.
  Newcomer newcomer;

  // Gives 0 also for a goal that is finished but not yet collected. Waiting for a certain id
  // therefore means that the one before is settled and this one is open.
  static int32_t Goal() {
    const ExtMission* goal = BattleMissionManager::Instance()->CurGoalMission();
    return goal && goal->State() == MissionState::Unfinished ? goal->Id() : 0;
  }
  void AskForTheWay() { Tap(PanelMissionFlag::Instance()->GetObject().Find("offset/Tip")); }
  /// The server's clock runs ahead until it is so: by small steps and not for ever, as the battle has an end.
  bool Await(const std::function<bool()>& isDone, Caller caller = Caller::current()) {
    // 36 steps of 5000 move the server's clock by 180000 at most. After that the wait goes on
    // without them until it gives up.
    int stepsLeft = 36;
    return Wait(
        [&] {
          // Asked before the clock is moved, so what is already so costs no battle time.
          if (isDone()) return true;
          if (stepsLeft-- > 0) OnServer([](server::Commander& player) { player.battle.world.Skip(5000); });
          Pass(0.5f);
          return false;
        },
        caller);
  }
  // Waits for the reward window to come up by itself and then taps its button; false means that it
  // did not come.
  bool Collect(Caller caller = Caller::current()) {
    if (!Await([] { return BattleMissionManager::IsPopMissionComplete; }, caller)) return false;
    Tap("Collect", caller);
    return true;
  }

  void SetUp() override {
    ASSERT_TRUE(EnterLobby());
    ASSERT_TRUE(WaitFor("Join a battle"));
    // The lobby's own guide is ended first, so that it doesn't stand in the way of entering the
    // battle.
    LobbyGuideManager::EndSituationGuide();
    ASSERT_TRUE(EnterBattle());
    // The trip has to be playing before it can be skipped, and its end is waited for, since the
    // hands come after it.
    ASSERT_TRUE(WaitLong([] { return CameraTripManage::IsAnyPlaying(); }));
    CameraTripManage::Instance()->SkipCameraTrip();
    ASSERT_TRUE(WaitLong([] { return !CameraTripManage::IsAnyPlaying(); }));
    // The pause comes before the guide is ended: one that opened later would still stand when the
    // test begins, and each test wants to start without a hand.
    Pass(1.5f);
    PanelGuide::FinshGuideByTask();
  }
  // Counts one deed on a village of this battle, without anything happening on the map.
  void Did(server::Deed deed) {
    OnServer([=](server::Commander& player) {
      Count(player.battle.world, player.role, deed, {1, Kind::VILLAGE, player.battle.id});
    });
  }
  // Both deeds are counted beforehand, so the two rewards can be collected one after the other
  // until goal 10110 is open. A failed assertion leaves just this function, so callers wrap it in
  // ASSERT_NO_FATAL_FAILURE.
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
  // He moves the map instead of tapping, and then lets the whole time limit of the hand go by.
  Drag({900, 500}, {800, 460});
  Pass(PanelMissionGuide::TIME_OUT);
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(Collect());
  ASSERT_TRUE(Wait([] { return Goal() == 10103; }));
  // Both halves matter: the new goal's own guide has to lead, and the one for the other mission
  // has to be gone.
  EXPECT_TRUE(WaitLong([] { return PanelGuide::IsLeading() && !PanelMissionGuide::Instance(); }));
}

TEST_F(CountedGoalsTest, TheirRewardComesWhileATipIsLeftStanding) {
  const CityAttr& capital = *PlayerManager::Instance()->GetCapitalCityAttr();
  PanelMissionGuide::Open()->ShowProtectCityGuide(std::make_shared<CityAttr>(capital));
  // One tap ends the pointing and leaves the tip on the screen, which is the state that the reward
  // has to get along with.
  ASSERT_TRUE(FollowHand(1));
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(Collect());
  EXPECT_TRUE(Shows(Localization::Get("GUIDE_PROTECT_CITY")));
}

TEST_F(CountedGoalsTest, TheirRewardAlsoComesToWhoIsBusyFarAbove) {
  LookAt(Capital(), 2);
  Did(server::Deed::DestroyBuilding);
  // Each round drags the map, moves the server on by 5000 and lets five seconds pass, so the
  // player is never idle for long. The reward has six rounds to come.
  for (int orders = 0; orders < 6 && !BattleMissionManager::IsPopMissionComplete; ++orders) {
    Drag({900, 500}, {860, 480});
    OnServer([](server::Commander& player) { player.battle.world.Skip(5000); });
    Pass(5);
  }
  EXPECT_TRUE(BattleMissionManager::IsPopMissionComplete);
}

TEST_F(CountedGoalsTest, TheHandToRestoreOrderLeadsBackWhoLooksElsewhere) {
  // The village's id is looked up in the client before the rest runs on the server. Its buildings
  // are beaten and it changes hands, so that it is there to be restored once the goal asks for it.
  OnServer([village = BattleMissionManager::GetMapObjId(10109, 0).value()](server::Commander& player) {
    server::Unit& centre = *player.battle.Find(village);
    for (server::Unit* building : server::BuildingsAt(centre)) server::Beat(*building, nullptr);
    server::HandOver(centre, player.id);
  });
  // 700 to the side of the capital, so the hand can't just point but has to bring the view back
  // first.
  LookAt(Capital() + Vec3{700, 0, 0}, 0);
  ASSERT_NO_FATAL_FAILURE(GoOnToRestoreOrder());
  EXPECT_TRUE(WaitLong([] { return HandPixels().has_value(); }));
  EXPECT_TRUE(Own(Kind::VILLAGE)) << "the village is in view";
}

TEST_F(CountedGoalsTest, WhoTapsAgainToCollectMoreIsntTakenToTheNextOne) {
  Tap("March on the village");
  ASSERT_TRUE(WaitFor("1/14"));
  Did(server::Deed::DestroyBuilding);
  // Here the goal can be submitted from the open window, so no reward window is waited for.
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  Pass(1);
  // The place is kept, since the second tap has to land on the same spot after the window has gone
  // on to mission 2.
  const Vec2 button = PixelsOf(LabelOf("Collect")->GetObject());
  TapAtOnce(button);
  ASSERT_TRUE(WaitFor("2/14"));
  TapAtOnce(button);
  EXPECT_TRUE(UIManager::Popuping()) << "its button has come up there";
}

TEST_F(CountedGoalsTest, TheirRewardDoesntCoverAnOrderWhileTheirHandHasNothingToShow) {
  // Leaves the player at the goal to restore order, whose hand has nothing to point at here, as no
  // village was really taken.
  ASSERT_NO_FATAL_FAILURE(GoOnToRestoreOrder());
  Pass(6);
  LookAt(Capital(), 1);
  Tap("Select troops");
  // The order now waits for its target, and a window over the map would keep the player from
  // giving it one.
  TapCommand("Move");
  Did(server::Deed::Rebuild);
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  // The goal could be submitted already, so these two seconds would be enough for the window if
  // the order didn't hold it back.
  Pass(2);
  EXPECT_FALSE(Shows("Mission complete"));
}

TEST_F(CountedGoalsTest, NoHandAsksWhoHasNoTroopsToSelectThem) {
  // Takes the troops off the map; a hand that began with "Select troops" would ask for the
  // impossible.
  OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(Collect());
  ASSERT_TRUE(Wait([] { return Goal() == 10103; }));
  Pass(8);
  EXPECT_FALSE(PanelGuide::Instance());
  // In place of the hand, the finger on the flag's tip shows that there is something to tap.
  EXPECT_TRUE(PanelMissionFlag::Instance()->GetObject().Find("offset/Tip/finger")->IsActive());
}

TEST_F(CountedGoalsTest, WhoseTroopsCaptureItAlreadyIsToldSo) {
  Did(server::Deed::DestroyBuilding);
  ASSERT_TRUE(Collect());
  // The guide has to be there before it can be ended; otherwise it would open after the next line
  // and lead him all the same.
  ASSERT_TRUE(Wait([] { return Goal() == 10103 && PanelGuide::Instance(); }));
  PanelGuide::FinshGuideByTask();
  // Empties the goal's village and puts riflemen on it with the order to capture. Nothing is left
  // for the player to do but wait.
  OnServer([village = BattleMissionManager::GetMapObjId(10103, 0).value()](server::Commander& player) {
    server::Unit& centre = *player.battle.Find(village);
    for (server::Unit* building : server::BuildingsAt(centre)) server::Beat(*building, nullptr);
    server::Unit& troop = *server::Stage(player, {.kind = Kind::RIFLEMEN, .middle = centre.Place()}).front();
    server::GiveOrder(troop, {.eventType = server::ExecuteListBean::Capture, .targetId = village});
  });
  // Gives the order time to reach the client, which answers the tap from what it knows itself.
  Pass(0.5f);
  AskForTheWay();
  EXPECT_TRUE(WaitFor(Localization::Get("GUIDE_TROOPS_SENT")));
}

// Starts with a bare stage and stock in the capital: 400 riflemen and one ship, but no troop
// formed from them. Tests stage the troops that they need, and one that stages none can count on
// there being none.
struct MissionGuideTest : GuidedTest {
  void SetUp() override {
    ASSERT_TRUE(EnterBattle());
    OnServer([](server::Commander& player) {
      server::ClearStage(player.battle);
      server::Receive(*player.Capital(), {{Kind::RIFLEMEN, 400}, {Kind::LIBERTY, 1}});
    });
    LookAt(Capital(), 1);
    // The hands lead to these bases, so nothing begins before they can be seen.
    ASSERT_TRUE(
        Wait([] { return Own(Kind::ARSENAL) && Own(Kind::ARSENAL)->Exposed() && Own(Kind::BARRACKS)->Exposed(); }));
  }
  // Opens a guide from values put together here instead of a configured row. What button and
  // subject stand for depends on the type: for a policy, button is the policy's id and subject is
  // 0.
  static void Begin(GuideType type, int32_t button, int32_t subject) {
    PanelMissionGuide::Open()->Init({.type = static_cast<int32_t>(type), .value1 = button, .value2 = subject});
  }
  /// Gives him a port with a naval base, and an empty transport ship before it. Returns the port's place.
  Vector2D StagePortWithShip() {
    // Takes the first port found and gives it to the player. The base lies 90 from it along one
    // axis and the ship 105 along the other, so neither hides the other.
    Vector2D place;
    OnServer([&](server::Commander& player) {
      server::Unit* port = nullptr;
      player.battle.ForEachUnit([&](server::Unit& unit) {
        if (unit.kind.id == Kind::PORT && !port) port = &unit;
      });
      server::HandOver(*port, player.id);
      place = port->Place();
      server::Stage(player, {.kind = Kind::NAVAL_BASE, .middle = place, .offset = {0, 90}});
      server::Stage(player, {.kind = Kind::LIBERTY, .middle = place, .offset = {105, 0}});
    });
    return place;
  }
  // A guide that has ended is gone altogether, so having no instance is the sign of it.
  static bool IsOver() { return !PanelMissionGuide::Instance(); }
  static void CloseWindows() {
    while (UIManager::PopupNum() > 0) UIManager::RemovePopupPanel();
  }
};

TEST_F(MissionGuideTest, LeadsToTheWindowOfEachTask) {
  // Without a depot the supply case would end with the message that a building is missing.
  Stage({.kind = Kind::SUPPLY_DEPOT, .middle = Own(Kind::CITY)->ServerPosLogic(), .offset = {0, -90}});
  struct Case {
    GuideType type;
    int32_t button, subject, taps;
    const char* window;
  };
  // The number of taps is part of what is checked: a Spitfire takes one more than a half-track,
  // and upgrading the city takes two. After the last tap the guide must have ended and the named
  // window must be the top one.
  for (const Case& each : {Case{GuideType::Maufacture, 60, Kind::HALF_TRACK, 3, "panelWeaponCountBox(Clone)"},
                           {GuideType::Maufacture, 60, Kind::SPITFIRE, 4, "panelWeaponCountBox(Clone)"},
                           {GuideType::Supply, 62, Good::FOOD, 3, "panelSupplyCountBox(Clone)"},
                           {GuideType::Upgrade, 52, Kind::CITY, 2, "panelUpgradeBuilding(Clone)"}}) {
    SCOPED_TRACE(each.window);
    Begin(each.type, each.button, each.subject);
    ASSERT_TRUE(FollowHand(each.taps, "task" + std::to_string(each.subject) + "-"));
    EXPECT_TRUE(IsOver());
    ASSERT_TRUE(Wait([] { return UIManager::TopPopup() && !UIManager::IsWaiting(); }));
    EXPECT_EQ(UIManager::TopPopup()->name, each.window);
    CloseWindows();
    // What was selected for one case would shorten the way in the next, and the number of taps
    // would no longer fit.
    Selector::Instance()->ClearSelection();
  }
}

TEST_F(MissionGuideTest, LeadsToOwnDistrictsAwayFromTheCapital) {
  // The port lies away from the capital, where SetUp has put the view, so the first hand has to go
  // there.
  OnServer([](server::Commander& player) {
    server::Unit* port = nullptr;
    player.battle.ForEachUnit([&](server::Unit& unit) {
      if (unit.kind.id == Kind::PORT && !port) port = &unit;
    });
    server::HandOver(*port, player.id);
  });
  Begin(GuideType::UpgradeOutBuilding, 55, Kind::PORT);
  ASSERT_TRUE(FollowHand(2, "port"));
  ASSERT_TRUE(Wait([] { return UIManager::TopPopup() && !UIManager::IsWaiting(); }));
  EXPECT_EQ(UIManager::TopPopup()->name, "panelConstruct(Clone)");
}

TEST_F(MissionGuideTest, LeadsATroopThatStandsOnARuinToCaptureIt) {
  constexpr int32_t CAPTURE = 10;
  OnServer([](server::Commander& player) {
    // Units that are no villages count as infinitely far, so the smallest distance belongs to the
    // village nearest to the capital.
    const auto distance = [&](const server::Unit* unit) {
      return unit->kind.id == Kind::VILLAGE ? server::Distance(unit->Place(), player.Capital()->Place()) : INFINITY;
    };
    std::vector<server::Unit*> units;
    player.battle.ForEachUnit([&](server::Unit& unit) { units.push_back(&unit); });
    server::Unit& village = *std::ranges::min(units, {}, distance);
    for (server::Unit* building : server::BuildingsAt(village)) server::Beat(*building, nullptr);
    // One troop stands right on the ruin and covers it, and a second is still on its way there
    // from the capital. The hand must lead to a capture in spite of both.
    server::Stage(player, {.kind = Kind::RIFLEMEN, .middle = village.Place()});
    server::Unit& latecomer =
        *server::Stage(player, {.kind = Kind::RIFLEMEN, .middle = player.Capital()->Place()}).front();
    server::GiveOrder(latecomer, {.eventType = server::ExecuteListBean::Attack, .despos = village.Place()});
  });
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  ASSERT_TRUE(FollowHand(2, "ruin"));
  ASSERT_TRUE(WaitFor("Distance"));
  Tap(&UIManager::TopPopup()->AllBelow<Button>().back()->GetObject());
  // The order and the state are both accepted, as the troop may have begun to occupy the place by
  // the time the server is asked.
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
  // Noted on the server for use further down, where the order is given and the client is asked
  // about it.
  MapObjId captor, village;
  OnServer([&](server::Commander& player) {
    const auto distance = [&](const server::Unit* unit) {
      return unit->kind.id == Kind::VILLAGE ? server::Distance(unit->Place(), player.Capital()->Place()) : INFINITY;
    };
    std::vector<server::Unit*> units;
    player.battle.ForEachUnit([&](server::Unit& unit) { units.push_back(&unit); });
    server::Unit& ruin = *std::ranges::min(units, {}, distance);
    for (server::Unit* building : server::BuildingsAt(ruin)) server::Beat(*building, nullptr);
    server::Stage(player, {.kind = Kind::RIFLEMEN, .middle = ruin.Place()});
    // The captor stands 150 away from the ruin, apart from the troop that covers it.
    captor = server::Stage(player, {.kind = Kind::RIFLEMEN, .middle = ruin.Place(), .offset = {-150, 0}}).front()->Id();
    village = ruin.Id();
  });
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  ASSERT_TRUE(FollowHand(1, "captor-sent"));
  EXPECT_TRUE(PanelMissionGuide::Instance());
  OnServer([&](server::Commander& player) {
    // Given on the server, past the client's buttons, so the guide can learn of it just from the
    // orders that come in.
    server::GiveOrder(*player.battle.Find(captor), {.eventType = CAPTURE, .targetId = village});
  });
  // First the client has to know of the captor's order; then the guide gets a moment to notice
  // that its task is done.
  ASSERT_TRUE(Wait([&] { return ActorManager::Instance()->ExeQueueData().Find(captor) != nullptr; }));
  Pass(0.2f);
  EXPECT_FALSE(PanelMissionGuide::Instance());
}

TEST_F(MissionGuideTest, KeepsAnIdleTroopInViewBesideABusyOne) {
  constexpr int32_t CAPTURE = 10;
  const Vector2D home = Own(Kind::CITY)->ServerPosLogic();
  OnServer([&](server::Commander& player) {
    // Three troops that hold their place and three idle ones stand on the same spot. The busy ones
    // must not keep the hand from an idle one, and the tap must select riflemen.
    for (server::Unit* guard :
         server::Stage(player, {.kind = Kind::RIFLEMEN, .troops = 3, .middle = home, .offset = {-60, -130}}))
      server::GiveOrder(*guard, {.eventType = server::ExecuteListBean::Hold, .despos = guard->Place()});
    server::Stage(player, {.kind = Kind::RIFLEMEN, .troops = 3, .middle = home, .offset = {-60, -130}});
  });
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  ASSERT_TRUE(FollowHand(1, "beside_busy"));
  EXPECT_TRUE(Wait([] {
    const PickInfo* pick = Selector::Instance()->ActiveSelection();
    return pick && pick->_weaponType == Kind::RIFLEMEN;
  }));
}

TEST_F(MissionGuideTest, SendsAShipOutOfItsBase) {
  const Vector2D port = StagePortWithShip();
  OnServer([](server::Commander& player) {
    server::Unit *base = nullptr, *ship = nullptr;
    for (server::Unit* unit : player.battle.UnitsOf(player.id)) {
      if (unit->kind.id == Kind::NAVAL_BASE) base = unit;
      if (unit->kind.id == Kind::LIBERTY) ship = unit;
    }
    // Inside the base the ship has no actor of its own, which the wait below makes sure of, so the
    // hand has to go by way of the base.
    player.battle.PutInside(*ship, *base);
  });
  LookAt({port.x, 0, port.y}, 1);
  ASSERT_TRUE(Wait([] { return Own(Kind::NAVAL_BASE) && !Own(Kind::LIBERTY); }));
  // Stands on the base's own place, where a plain tap would be likely to hit the troop.
  Stage({.kind = Kind::RIFLEMEN, .middle = Own(Kind::NAVAL_BASE)->ServerPosLogic()});
  Begin(GuideType::UpgradeOutBuilding, 4, Kind::NAVAL_BASE);
  ASSERT_TRUE(FollowHand(1));
  ASSERT_TRUE(Wait([] { return Own(Kind::NAVAL_BASE)->IsSelected(); })) << "a troop stands in front";
  // With the base selected, the second tap opens the window of the troops inside, where the ship
  // is found.
  ASSERT_TRUE(FollowHand(1, "ship-inside"));
  EXPECT_TRUE(Wait([] { return UIManager::TopPopup() && UIManager::TopPopup()->name == "panelTroopsInHouse(Clone)"; }));
}

TEST_F(MissionGuideTest, SelectsTheCityUnderATroop) {
  // The troop has the very position of the city, yet the two taps have to end in the city's
  // construction window.
  Stage({.kind = Kind::RIFLEMEN, .middle = Own(Kind::CITY)->ServerPosLogic()});
  Begin(GuideType::Build, 55, Kind::GUN_TOWER);
  ASSERT_TRUE(FollowHand(2));
  EXPECT_TRUE(Wait([] { return UIManager::TopPopup() && UIManager::TopPopup()->name == "panelConstruct(Clone)"; }));
}

TEST_F(MissionGuideTest, BeginsAnewWhileAPlotIsBeingChosen) {
  Select(Own(Kind::CITY));
  // The first round ends with a plot still to be chosen, and the second begins from there. It
  // takes the same four taps, so nothing of the old order may be left to shorten or block them.
  for (int round = 0; round < 2; ++round) {
    Begin(GuideType::Build, 55, Kind::GUN_TOWER);
    ASSERT_TRUE(FollowHand(4)) << round;
    ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  }
}

TEST_F(MissionGuideTest, ShowsItsTargetToAnOrderThatWaits) {
  constexpr int32_t CAPTURE = 10;
  // The troop is selected and its attack lacks just a target, so one tap on the hand's place
  // completes it.
  Select(Stage({.kind = Kind::RIFLEMEN, .middle = Own(Kind::CITY)->ServerPosLogic(), .offset = {0, -90}}).front());
  TapCommand("Attack");
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  ASSERT_TRUE(FollowHand(1, "target"));
  EXPECT_TRUE(IsOver());
  EXPECT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel; })) << "it has its target";
  EXPECT_EQ(Selector::Instance()->ActiveSelection()->_weaponType, Kind::RIFLEMEN);

  // The same troop again, now with an order that can't be given to this target. The new guide has
  // to drop it instead of pointing at a village that would refuse it.
  TapCommand("Enter");
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  EXPECT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel; })) << "nobody can enter an enemy's village";

  // A fresh troop at another place, as the first one has left to attack.
  Select(Stage({.kind = Kind::RIFLEMEN, .middle = Own(Kind::CITY)->ServerPosLogic(), .offset = {60, -90}}).front());
  TapCommand("Combine");
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  EXPECT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel; })) << "or join up with it";

  Select(Stage({.kind = Kind::RIFLEMEN, .middle = Own(Kind::CITY)->ServerPosLogic(), .offset = {-60, -90}}).front());
  TapCommand("Attack");
  ASSERT_TRUE(Wait([] { return CommandManager::Instance()->isShowCancel; }));
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  ASSERT_TRUE(Wait([] { return HandPixels().has_value(); }));
  OnServer([](server::Commander& player) {
    player.battle.ForEachUnit([](server::Unit& unit) {
      // Leaves out villages with an owner. The neutral ones lose their buildings while the hand
      // points at one of them, and both the order and the guide must go.
      if (unit.kind.id != Kind::VILLAGE || unit.Owner()) return;
      for (server::Unit* building : server::BuildingsAt(unit)) server::Beat(*building, nullptr);
    });
  });
  EXPECT_TRUE(Wait([] { return !CommandManager::Instance()->isShowCancel && IsOver(); })) << "ruins can't be attacked";
}

TEST_F(MissionGuideTest, LeadsToAPolicy) {
  constexpr int32_t SCRAP_DRIVE = 2005;
  PanelMissionGuide::Open()->ShowTroopPolicyGuide();
  const Rect frame = GuidePointer::Around(*guide_paths::POLICIES_BUTTON.Find());
  // The right edge of the frame has to stay within the left half of the screen, so a frame
  // stretched over more than the button is noticed.
  EXPECT_LE(frame.x + frame.width, World::Current().Service<Screen>().Width() / 2);
  ASSERT_TRUE(FollowHand(1, "policies"));
  ASSERT_TRUE(WaitForHand());
  // Begun while the first guide still points into the open drawer. Two taps are enough, as the one
  // that opens the drawer falls away.
  Begin(GuideType::PolicyChooseCity, SCRAP_DRIVE, 0);
  ASSERT_TRUE(FollowHand(2, "drawer")) << "the drawer is open already";
  EXPECT_TRUE(IsOver());
  // The policy is for the city without the player having picked it.
  EXPECT_EQ(World::Current().First<panelpolicy>()->CurrentActor(), Own(Kind::CITY));
}

TEST_F(MissionGuideTest, GoesWhenThePlayerDoesNotFollow) {
  Begin(GuideType::Build, 55, Kind::GUN_TOWER);
  // One second past the limit, the hand still points at the city on the map. After the tap it
  // points at a button, and there the same limit ends it.
  Pass(PanelMissionGuide::TIME_OUT + 1);
  ASSERT_TRUE(FollowHand(1)) << "on the map it waits";
  ASSERT_TRUE(WaitForHand());
  Pass(PanelMissionGuide::TIME_OUT + 0.1f);
  EXPECT_TRUE(IsOver()) << "on a button it doesn't";

  Begin(GuideType::Troop, 61, Kind::RIFLEMEN);
  ASSERT_TRUE(WaitForHand());
  // The hand asks for the riflemen's base, so choosing the arsenal shows that the player wants
  // something else.
  TapOn(Own(Kind::ARSENAL));
  EXPECT_TRUE(IsOver()) << "another building";

  Begin(GuideType::Troop, 61, Kind::SPITFIRE);
  EXPECT_TRUE(WaitFor(Localization::Get("PanelSelectArea_Tip3")));
  EXPECT_TRUE(IsOver()) << "no air base";
  // By id instead of by values: a row that isn't there ends the guide quietly.
  PanelMissionGuide::Open()->Init(4711);
  EXPECT_TRUE(IsOver()) << "no such row";

  const auto first = PanelMissionGuide::Open();
  first->ShowBuildTroopGuide();
  const auto city = std::make_shared<CityAttr>(*PlayerManager::Instance()->GetCapitalCityAttr());
  PanelMissionGuide::Open()->ShowProtectCityGuide(city);
  // Opening a guide closes the one before, so the older reference has become empty; two hands at
  // once can't happen.
  EXPECT_FALSE(first);
  ASSERT_TRUE(FollowHand(1, "protect"));
  ASSERT_TRUE(WaitForHand());
  // The first limit takes away the hand and leaves the tip. A second one changes nothing, and the
  // guide still counts as leading until the tip is tapped.
  Pass(PanelMissionGuide::TIME_OUT + 0.1f);
  EXPECT_FALSE(HandPixels());
  Pass(PanelMissionGuide::TIME_OUT);
  EXPECT_TRUE(PanelMissionGuide::IsLeading()) << "a goal's hand would take away the tip";
  Tap(Localization::Get("GUIDE_PROTECT_CITY"));
  EXPECT_TRUE(Wait(IsOver));

  Begin(GuideType::Build, 55, Kind::GUN_TOWER);
  ASSERT_TRUE(FollowHand(2));
  ASSERT_TRUE(WaitForHand());
  // The hand points into a window, so without it there is no place left to show.
  CloseWindows();
  Frame(2);
  EXPECT_TRUE(IsOver()) << "its window was closed";
}

TEST_F(MissionGuideTest, ADoubleClickTakesItOneStepOn) {
  Begin(GuideType::Build, 55, Kind::GUN_TOWER);
  ASSERT_TRUE(WaitForHand());
  const Vec2 city = HandPixels().value();
  TapAtOnce(city);
  // No hand counts as one that hasn't moved, so this ends when the next place is really shown.
  ASSERT_TRUE(Wait([&] { return HandPixels().value_or(city) != city; }));
  // The second tap of the double click lands on the old place, the city, and must neither end the
  // guide nor skip a step.
  TapAtOnce(city);
  ASSERT_TRUE(FollowHand(1)) << "to the construction";
  EXPECT_TRUE(Wait([] { return bool(guide_paths::CONSTRUCTION.Find()); }));
}

TEST_F(MissionGuideTest, GoesWithTheOrderThatThePlayerCancels) {
  constexpr int32_t CAPTURE = 10, FORM = 61;
  // Begins a row of cases in which the player turns away by the back key or by another order. What
  // he had begun has to go with the guide, except what he has just chosen himself.
  Stage({.kind = Kind::RIFLEMEN, .middle = Own(Kind::CITY)->ServerPosLogic(), .offset = {0, -90}});
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  ASSERT_TRUE(FollowHand(2)) << "all troops, and \"Attack\"";
  ASSERT_TRUE(WaitForHand());
  ASSERT_TRUE(CommandManager::Instance()->isShowCancel);
  // The first press goes to the waiting order; the hand showed its target and has to go too.
  Key("Escape");
  Pass(1);
  EXPECT_FALSE(CommandManager::Instance()->isShowCancel);
  EXPECT_FALSE(HandPixels()) << "it points at the target of no order";

  // Nothing is selected or ordered here, so the press ends the guide itself and must not fall
  // through to the question of leaving the battle.
  Begin(GuideType::Troop, FORM, Kind::RIFLEMEN);
  ASSERT_TRUE(WaitForHand());
  Key("Escape");
  EXPECT_TRUE(IsOver());
  EXPECT_FALSE(UIManager::Popuping()) << "the game asks whether to leave it";

  // Starts from no selection, so that the troops selected below are those the guide has picked.
  Selector::Instance()->ClearSelection();
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  ASSERT_TRUE(FollowHand(1)) << "all troops";
  ASSERT_TRUE(WaitForHand());
  ASSERT_TRUE(Selector::Instance()->ActiveSelection()->_id);
  Key("Escape");
  // The guide had them selected, so it also lets go of them.
  EXPECT_FALSE(Selector::Instance()->ActiveSelection()->_id) << "the next tap would order his troops about";
  EXPECT_TRUE(IsOver() && !UIManager::Popuping());

  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  ASSERT_TRUE(FollowHand(1));
  ASSERT_TRUE(WaitForHand());
  // Remembered to see that the guide leaves the view alone when the player chooses "Move" in place
  // of what it shows.
  const Vec3 view = Eye().TargetLogicPos();
  TapCommand("Move");
  Pass(1);
  EXPECT_TRUE(CommandManager::Instance()->isShowCancel);
  EXPECT_TRUE(IsOver()) << "he gives them another order";
  EXPECT_EQ(Eye().TargetLogicPos(), view);
}

TEST_F(MissionGuideTest, GoesWhenItsPlaceHasBecomeThePlayersOwn) {
  constexpr int32_t CAPTURE = 10;
  Stage({.kind = Kind::RIFLEMEN, .middle = Own(Kind::CITY)->ServerPosLogic(), .offset = {0, -90}});
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  for (const char* button : {"Select troops", "Attack"}) {
    ASSERT_TRUE(WaitForHand());
    // Goes past the limit at both steps, so neither the button for the troops nor the one for the
    // attack may time out here.
    Pass(PanelMissionGuide::TIME_OUT + 1);  // who reads first is led there all the same
    ASSERT_TRUE(FollowHand(1)) << button;
  }
  ASSERT_TRUE(WaitForHand());
  OnServer([](server::Commander& player) {
    // Collected first, so that no village changes hands while the units are still being walked
    // through.
    std::vector<server::Unit*> villages;
    player.battle.ForEachUnit([&](server::Unit& unit) {
      if (unit.kind.id == Kind::VILLAGE) villages.push_back(&unit);
    });
    for (server::Unit* village : villages) server::HandOver(*village, player.id);
  });
  EXPECT_TRUE(Wait([] { return !HandPixels(); })) << "it has him attack himself";
  // Just the hand goes: the attack was the player's choice and still waits for a target.
  EXPECT_TRUE(CommandManager::Instance()->isShowCancel);
}

TEST_F(MissionGuideTest, LeadsToRebuildABaseInRuins) {
  OnServer([](server::Commander& player) {
    for (server::Unit* unit : player.battle.UnitsOf(player.id)) {
      if (unit->kind.id == Kind::BARRACKS) server::Beat(*unit, nullptr);
    }
  });
  // The hand goes by the client's picture of the barracks, so the ruin has to be known there
  // first.
  ASSERT_TRUE(Wait([] { return Own(Kind::BARRACKS)->HasState(MapObjState::RUIN); }));
  PanelMissionGuide::Open()->ShowBuildTroopGuide();
  ASSERT_TRUE(FollowHand(2, "ruined-base"));
  EXPECT_TRUE(WaitFor(Localization::Get("GAMEUNITFUNC_REBUILD")));
  // That text is for a player who has no such building. A ruined one still counts as his, and he
  // is led to rebuild it.
  EXPECT_FALSE(Shows(Localization::Get("PanelSelectArea_Tip3")));
}

TEST_F(MissionGuideTest, SaysWhyThereIsNothingToShow) {
  constexpr int32_t CAPTURE = 10, FORM = 61;
  // Holds when the reason is shown and the guide has then ended by itself.
  const auto ends = [this](const char* reason) { return WaitFor(Localization::Get(reason)) && Wait(IsOver); };
  // No depot has been staged in this test, and no village belongs to the player.
  Begin(GuideType::Supply, 62, Good::FOOD);
  EXPECT_TRUE(ends("GUIDE_NO_BUILDING"));
  Begin(GuideType::UpgradeOutBuilding, 58, Kind::VILLAGE);
  EXPECT_TRUE(ends("GUIDE_NO_OWN_LAND"));
  // The 400 riflemen in the capital are stock. They don't count as troops until they have been
  // formed.
  Begin(GuideType::Occupy, CAPTURE, Kind::VILLAGE);
  EXPECT_TRUE(ends("GUIDE_NO_TROOPS"));
  // Four guns, so that a troop can be begun. Once it stands in the queue as 1/2, the same guide
  // has to say so.
  OnServer([](server::Commander& player) { server::Receive(*player.Capital(), {{Kind::FIELD_GUN, 4}}); });
  Begin(GuideType::Troop, FORM, Kind::FIELD_GUN);
  ASSERT_TRUE(FollowHand(2));
  ASSERT_TRUE(WaitFor("Form a troop"));
  Tap("Form");
  ASSERT_TRUE(WaitFor("1/2"));
  CloseWindows();
  Begin(GuideType::Troop, FORM, Kind::FIELD_GUN);
  ASSERT_TRUE(FollowHand(2));
  EXPECT_TRUE(ends("GUIDE_BEING_FORMED"));
  // The guide stops at the list where the troop is being formed and doesn't open the window for
  // another one.
  EXPECT_TRUE(Shows("1/2") && !Shows("Form a troop"));
}

}  // namespace
}  // namespace kx
