/*
 * Plays a newcomer's first battle and checks how goals, camera trips, the guide's hand and the
 * reward window take turns without getting in the way of what he is doing. Tests enter the battle,
 * clear the first trip and often its hand away, then bring a goal about by counting deeds on the
 * server or by pushing a finished mission to the client. Collect and the id of the next goal show
 * that the chain went on. The last tests stage unequal fights and check the warning that comes
 * before such an order.
 */
#include "app/scenes/Game.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/PanelMissionFlag.hpp"
#include "mission/battle/panelCannotWin.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "mission/guide/controls.hpp"
#include "mission/guide/guide_map.hpp"
#include "mission/guide/guide_paths.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "resources/Localization.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/policies/points.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/missions/missions.hpp"
#include "tech/casting/PolicyCaster.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/battlefield/orders.hpp"
#include "tests/mission/hand.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

struct GoalsTest : BattleTest {
  Newcomer newcomer;

  void EnterAsNewcomer() {
    ASSERT_TRUE(EnterLobby());
    ASSERT_TRUE(WaitFor("Join a battle"));
  }
  void EnterFirstBattle() {
    ASSERT_NO_FATAL_FAILURE(EnterAsNewcomer());
    // Keeps the hand of the situation guide out of tests that are about goals. The test of that
    // guide enters the battle without this call.
    LobbyGuideManager::EndSituationGuide();
    ASSERT_TRUE(EnterBattle());
  }
  // Gives 0 when there is no goal, so that waits can compare ids before the first goal comes and
  // after the battle has ended.
  static int32_t Goal() {
    const ExtMission* goal = BattleMissionManager::Instance()->CurGoalMission();
    return goal ? goal->Id() : 0;
  }
  void WaitForTrip(int32_t id) {
    ASSERT_TRUE(WaitLong([id] { return CameraTripManage::Instance()->AnimId == id; }));
  }
  void WaitForItsEnd() {
    ASSERT_TRUE(WaitLong([] { return !CameraTripManage::IsAnyPlaying(); }));
    // Leaves time for what follows a trip: some tests look for the hand right after this.
    Pass(1.5f);
  }
  void SkipFirstTrip() {
    // Without this the wait for the end could return at once, since nothing plays before the trip
    // has begun either.
    WaitForTrip(1);
    CameraTripManage::Instance()->SkipCameraTrip();
    WaitForItsEnd();
  }
  void Collect() {
    ASSERT_TRUE(WaitLong([] { return CanTap("Collect"); }));
    Tap("Collect");
  }
  // Counts a deed for the player's missions without anything happening on the map, so a goal can
  // be reached without a fight. The subject is the kind of unit that it was done to or with.
  void Did(server::Deed deed, int32_t amount, int32_t subject) {
    OnServer([=](server::Commander& player) {
      Count(player.battle.world, player.role, deed, {amount, subject, player.battle.id});
    });
  }
  // Troops go 110 to one side of the capital and the buildings of Build 110 to the other, so they
  // don't get in each other's way.
  void Form(int32_t kind) {
    OnServer([=](server::Commander& player) {
      server::Stage(player, {.kind = kind, .troops = 5, .middle = player.Capital()->Place(), .offset = {0, -110}});
    });
  }
  // Buildings share one row, and `east` keeps them apart: the tower stands at -60 and the second
  // base at 60.
  void Build(int32_t kind, float east) {
    OnServer([=](server::Commander& player) {
      server::Stage(player, {.kind = kind, .middle = player.Capital()->Place(), .offset = {east, 110}});
    });
  }
};

TEST_F(GoalsTest, FollowEachOtherWithTripArrowAndReward) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  WaitForTrip(1);
  ASSERT_TRUE(WaitFor("Two shores, and the isles between them."));
  EXPECT_FALSE(CanTap("March on the village"));
  for (const char* text : {"Reports", "Affairs", "Tap to talk"})
    EXPECT_EQ(LabelOf(text)->GetObject().Above<Panel>()->alpha, 0) << text << " stands before the film";
  // A window that is asked for while the film plays must not come up over it.
  OpenPopup("panelGiftCode");
  Pass(2);
  EXPECT_FALSE(UIManager::Popuping());
  Picture("trip");
  WaitForItsEnd();
  PanelGuide::FinshGuideByTask();
  ASSERT_TRUE(Wait([] { return static_cast<bool>(BattleMissionManager::Instance()->CurGuideActor()); }));
  const auto village = BattleMissionManager::Instance()->CurGuideActor();
  EXPECT_EQ(village->WeaponType(), Kind::VILLAGE);
  const MapObjId villageId = village->Id();
  const Vec3 villagePlace = village->TransformPosLogic();
  // The camera has to stop where he sees both his own city and the village that he is to march on.
  for (const Vec3& place : {villagePlace, Capital()})
    EXPECT_TRUE(IsOnScreen(GuidePointer::PlaceOf(place))) << "where the trip ends";
  Picture("flag");

  // The tower finishes a mission that isn't the goal, so the list has a reward to collect while
  // the goal is still open.
  Build(Kind::GUN_TOWER, -60);
  Tap("March on the village");
  ASSERT_TRUE(WaitFor("1/14"));
  Picture("battle-missions");
  Tap("Collect");  // the tower
  ASSERT_TRUE(WaitFor("Done"));
  Did(server::Deed::DestroyBuilding, 1, Kind::VILLAGE);
  // The client knows by now that the goal is reached, but the list is still open, and the reward
  // may not cover it.
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  EXPECT_FALSE(Shows("Mission complete")) << "it waits for the window";
  Tap(UIManager::TopPopup()->FindDeep("Close"));
  // Tells whether a goal has come that he hasn't looked at yet. It is false for the one whose
  // window he has opened, true once 10103 arrives, and false again after "Go".
  const auto hasNew = [] { return BattleMissionManager::Instance()->HasNew(); };
  EXPECT_FALSE(hasNew());
  ASSERT_TRUE(WaitLong([] { return Shows("Mission complete"); }));
  Drag({600, 300}, {700, 340});
  EXPECT_TRUE(Shows("Mission complete")) << "it waits for a tap";
  Tap("Collect");

  ASSERT_TRUE(Wait([] { return Goal() == 10103 && PanelGuide::Instance(); }));
  PanelGuide::FinshGuideByTask();
  EXPECT_TRUE(hasNew());
  // Moves the view far off first, or the check after "Go" would hold even if the camera had stayed
  // where it was.
  LookAt(Capital() + Vec3{900, 0, 0}, 1);
  Picture("flag-new");
  Tap("Capture a village");
  Tap("Go");
  EXPECT_FALSE(hasNew());
  EXPECT_TRUE(Wait([&] { return (Eye().TargetLogicPos() - villagePlace).Length() < 1; }));
  Picture("arrow");
  // This time the village really changes hands instead of the deed being counted, so the goal has
  // to notice the capture by itself.
  OnServer([&](server::Commander& player) { HandOver(*player.battle.Find(villageId), player.id); });
  Collect();

  ASSERT_TRUE(Wait([] { return Goal() == 10110; }));
  PanelGuide::FinshGuideByTask();
  Did(server::Deed::Rebuild, 1, Kind::VILLAGE);
  Collect();

  ASSERT_TRUE(Wait([] { return Goal() == 10101; }));
  Build(Kind::BARRACKS, 60);
  Tap("Build a second base");
  ASSERT_TRUE(WaitLong([] { return CanTap("Collect"); })) << "also in the window";
  Picture("battle-missions-goal");
  Tap("Collect");
  // The tower's mission and the goals 10109, 10103, 10110 and 10101 make five.
  ASSERT_TRUE(WaitFor("5/14"));
  Form(Kind::FIELD_GUN);  // and sent out
  Did(server::Deed::TrainArmy, 1, Kind::FIELD_GUN);
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  Tap(UIManager::TopPopup()->FindDeep("Close"));
  Collect();
  // No deed is counted for this goal: the guns already stand outside, so its reward can be
  // collected at once.
  ASSERT_TRUE(Wait([] { return Goal() == 10119; }));
  Collect();

  ASSERT_TRUE(Wait([] { return Goal() == 10104; }));
  Pass(5);
  EXPECT_FALSE(CameraTripManage::IsAnyPlaying()) << "no film comes between";
}

TEST_F(GoalsTest, TheirFilmAndHandComeAnewToWhoReturnsAndGoByTheKey) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  // The second visit must look just like the first: leaving the battle may not use up the film or
  // the hand of a goal that is still open.
  for (int visit = 0; visit < 2; ++visit) {
    WaitForTrip(1);
    Pass(3.2f);
    Key("Escape");
    EXPECT_FALSE(UIManager::Popuping()) << "it ends the trip, not the game";
    WaitForItsEnd();
    ASSERT_TRUE(PanelGuide::Instance());
    // The first press was spent on the trip. This one has to find the hand, and neither may go on
    // to the question whether to leave.
    Key("Escape");
    EXPECT_FALSE(PanelGuide::Instance() || UIManager::Popuping()) << "it ends the hand, not the game";
    if (visit > 0) break;
    Game::ReturnLobby();
    ASSERT_TRUE(EnterBattle());
  }
}

TEST_F(GoalsTest, ATapBesideTheirButtonCollectsTheirRewardAndDoesNothingElse) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  PanelGuide::FinshGuideByTask();
  // Taken while the button lies open. The tap later goes to these pixels, where it must meet the
  // reward's window and not the button beneath.
  const Vec2 reports = engine::Driver::PixelsOf(LabelOf("Reports")->GetObject());
  Did(server::Deed::DestroyBuilding, 1, Kind::VILLAGE);
  ASSERT_TRUE(WaitLong([] { return CanTap("Collect"); }));
  Tap(reports);
  EXPECT_TRUE(Wait([] { return Goal() == 10103; }));
  EXPECT_FALSE(Shows("War reports"));
}

TEST_F(GoalsTest, ASecondNewcomerIsLedToAVillageOfHisOwn) {
  // EnterFirstBattle would go straight into the battle, but another player has to be settled there
  // between the lobby and the battle.
  EnterAsNewcomer();
  server->Visit([](server::World& world) {
    server::Role& first = world.AddRole(world.AddAccount(), "Bob");
    Settle(world.BattleFor(first, GANNET_STRAIT).Admit(first));
  });
  ASSERT_TRUE(EnterBattle());
  SkipFirstTrip();
  PanelGuide::FinshGuideByTask();
  ASSERT_TRUE(Wait([] { return static_cast<bool>(BattleMissionManager::Instance()->CurGuideActor()); }));
  const Vec3 village = BattleMissionManager::Instance()->CurGuideActor()->TransformPosLogic();
  // The village has to be in view from his own city, not from that of the player who came first.
  EXPECT_TRUE(IsOnScreen(GuidePointer::PlaceOf(village))) << "where the trip ends";
}

TEST_F(GoalsTest, AHandEndsWithWhatItShowsAndLetsHimLookAround) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  ASSERT_TRUE(PanelGuide::IsLeading());
  const int32_t layer = Eye().LayerIndex();
  Wheel({640, 300}, -1);
  Frame(2);
  EXPECT_EQ(Eye().LayerIndex(), layer + 1);
  // The zoom was what this hand asked for, so its leading is over, yet a hand must already show
  // what comes next.
  EXPECT_FALSE(PanelGuide::IsLeading());
  EXPECT_TRUE(HandPixels());

  Did(server::Deed::DestroyBuilding, 1, Kind::VILLAGE);
  ASSERT_TRUE(WaitLong([] { return CanTap("Collect"); }));
  // His troops capture the village before the goal of that name comes.
  const MapObjId village = BattleMissionManager::GetMapObjId(10109, 0).value();
  OnServer([&](server::Commander& player) {
    server::Unit& centre = *player.battle.Find(village);
    // The buildings at the centre are beaten first and the riflemen set down right on it, so that
    // no fight or march stands between the order and the capture.
    for (server::Unit* building : server::BuildingsAt(centre)) server::Beat(*building, nullptr);
    server::Unit& troop = *server::Stage(player, {.kind = Kind::RIFLEMEN, .middle = centre.Place()}).front();
    server::GiveOrder(troop, {.eventType = server::ExecuteListBean::Capture, .targetId = village});
  });
  Tap("Collect");
  ASSERT_TRUE(Wait([] { return Goal() == 10103; }));
  OnServer([](server::Commander& player) { player.battle.world.Skip(15'000); });
  Collect();

  ASSERT_TRUE(WaitLong([] { return Goal() == 10110 && PanelGuide::IsLeading() && HandPixels(); }));
  const Vec3 before = Eye().TargetLogicPos();
  // The hand is leading at this moment, and the map must still follow his drag.
  Drag({900, 500}, {800, 460});
  Pass(1);
  EXPECT_GT((Eye().TargetLogicPos() - before).Length(), 20);
  const auto centre = BattleMissionManager::Instance()->CurGuideActor();
  ASSERT_TRUE(centre && centre->IsMy());
  Picture("order");
  SelectForPlayer(*centre);  // the riflemen may stand before it
  ASSERT_TRUE(centre->IsSelected());
  Pass(1);
  const auto order = guide_paths::COMMANDS.Find("58");
  ASSERT_TRUE(order);
  Picture("order-command");
  // With the village selected, the hand has to go to the command at once instead of asking him to
  // select the village again.
  EXPECT_LT((HandPixels().value() - engine::Driver::PixelsOf(*order)).Length(), 20)
      << "the village is selected already";
  Tap(order);
  EXPECT_TRUE(Wait([] { return !PanelGuide::Instance(); }));
}

TEST_F(GoalsTest, TheirWindowShowsTheWayToTheNextOne) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  // The deeds are counted before their goals come up and still hold for them, so the loop below
  // has nothing to do but collect.
  Did(server::Deed::DestroyBuilding, 1, Kind::VILLAGE);
  Did(server::Deed::Occupy, 1, Kind::VILLAGE);
  Did(server::Deed::Rebuild, 1, Kind::VILLAGE);
  for (const int32_t next : {10103, 10110, 10101}) {
    Collect();
    ASSERT_TRUE(Wait([=] { return Goal() == next; }));
  }
  Tap("Build a second base");
  // The second base is finished while its window is open, so the reward is collected in the list,
  // which then goes on to the next goal by itself.
  Build(Kind::BARRACKS, 60);
  ASSERT_TRUE(WaitLong([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  Tap("Collect");
  ASSERT_TRUE(WaitFor("Form field guns"));
  Pass(1);
  Tap("Show me");
  ASSERT_TRUE(Wait([] { return Goal() == 10102 && HandPixels(); }));
  Picture("show-me");
  // Taps where the hand is and not a button by its name, which shows that the hand leads to the
  // right place.
  Tap(HandPixels().value());
  EXPECT_TRUE(WaitFor("New troop"));
}

TEST_F(GoalsTest, WhoTapsWhereTheArrowPointsSelectsTheBaseThatHoldsHisGuns) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  OnServer([](server::Commander& player) {
    const auto units = player.battle.UnitsOf(player.id);
    // Done before the second base is built below, so that the search by kind finds the one he
    // began with.
    const auto base = std::ranges::find(units, Kind::BARRACKS, [](const server::Unit* unit) { return unit->kind.id; });
    // The guns are put inside and not left on the map, or the goal of sending them out would be
    // reached already and there would be no arrow to the base.
    TakeIn(**base, *server::Stage(player, {.kind = Kind::FIELD_GUN, .middle = player.Capital()->Place()}).front());
  });
  for (const server::Deed deed : {server::Deed::DestroyBuilding, server::Deed::Occupy, server::Deed::Rebuild})
    Did(deed, 1, Kind::VILLAGE);
  Build(Kind::BARRACKS, 60);
  Did(server::Deed::TrainArmy, 1, Kind::FIELD_GUN);
  // The goals before the last are reached by now, so five rewards in a row lead from 10109 to
  // 10119, whose arrow is tested.
  for (const int32_t next : {10103, 10110, 10101, 10102, 10119}) {
    Collect();
    ASSERT_TRUE(Wait([next] { return Goal() == next; }));
  }
  PanelGuide::FinshGuideByTask();
  ASSERT_TRUE(Wait([] { return static_cast<bool>(BattleMissionManager::Instance()->CurGuideActor()); }));
  const auto base = BattleMissionManager::Instance()->CurGuideActor();
  EXPECT_EQ(base->WeaponType(), Kind::BARRACKS);
  // The arrow is tapped from two heights of the camera, as the spot where it appears on the screen
  // changes with the view.
  for (const int32_t layer : {0, 1}) {
    LookAt(base->TransformPosLogic(), layer);
    Pass(1);
    Picture("arrow-base-" + std::to_string(layer));
    Tap(engine::Driver::PixelsOf(*Eye().RawCamera(),
                                 World::Current().FindShown("arrow_red_low(Clone)/near")->WorldPosition()));
    ASSERT_TRUE(Wait([&] { return base->IsSelected(); }));
    // Otherwise the base would still be selected on the second round, and the wait would pass
    // whatever the tap had hit.
    Selector::Instance()->ClearSelection();
  }
}

TEST_F(GoalsTest, WhoChoosesAnotherCommandThanTheHandShowsKeepsHisTroops) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  Tap("Select troops");
  ASSERT_TRUE(Wait([] { return Selector::Instance()->Selections().size() > 1; }));
  const auto capture = LabelOf("Capture");
  ASSERT_TRUE(capture);
  Pass(1);
  Tap(engine::Driver::PixelsOf(capture->GetObject()));
  // Gives the guide time to meddle: it must neither call the command off nor drop the troops
  // because he left its path.
  Pass(2);
  EXPECT_TRUE(CommandManager::Instance()->isShowCancel) << "it waits for its target";
  EXPECT_GT(Selector::Instance()->Selections().size(), 1u);
}

TEST_F(GoalsTest, WhoHasTurnedFromTheHandKeepsHisViewForHisOrder) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  Tap("Select troops");
  ASSERT_TRUE(Wait([] { return Selector::Instance()->Selections().size() > 1 && HandPixels(); }));
  // The drag is what turns him from the hand. The jump after it only brings the view to a known
  // spot for the comparison.
  Drag({900, 500}, {300, 200});
  LookAt(Capital() + Vec3{900, 0, 0}, 1);
  Tap("Attack");
  Pass(2);
  EXPECT_TRUE(CommandManager::Instance()->isShowCancel);
  // The guide would have had to bring the camera back over some 900 to show its target, so a
  // tolerance of 20 tells the two cases apart.
  EXPECT_LT((Eye().TargetLogicPos() - Capital() - Vec3{900, 0, 0}).Length(), 20);
}

TEST_F(GoalsTest, EscapeIsntSpentOnAHandThatHasNothingToPointAt) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  const auto troop = FirstActorWhere([](const Actor& actor) { return actor.IsMy() && actor.IsTroop(); });
  ASSERT_TRUE(troop);
  // Selects the troop directly and not by the button to which the hand points, so the guide is
  // left without anything to show.
  SelectForPlayer(*troop);
  ASSERT_TRUE(Wait([] { return !HandPixels(); })) << "\"Select troops\" has made room for commands";
  Pass(3);
  // The guide lives on unseen. That is the case in question: the key must go past it to the
  // selection.
  ASSERT_TRUE(PanelGuide::Instance() && troop->IsSelected());
  Key("Escape");
  EXPECT_FALSE(troop->IsSelected());
  EXPECT_FALSE(UIManager::Popuping()) << "the game asks whether to leave it";
}

TEST_F(GoalsTest, AFirstBattleLeadsOnceFromTheStripToTheSituationAndTheFlag) {
  const auto tells = [](const char* key) { return Shows(Localization::Get(key)); };
  EnterAsNewcomer();
  ASSERT_TRUE(EnterBattle());
  WaitForTrip(1);  // to the west
  CameraTripManage::Instance()->SkipCameraTrip();
  // Twenty frames of 0.02 seconds watch the first 0.4 seconds after the skip. Equal neighbours
  // pass the check, but a single step back to the east fails it.
  std::vector<float> places;
  for (int frame = 0; frame < 20; ++frame) {
    Frame(1, 0.02f);
    places.push_back(Eye().GetObject().Position().x);
  }
  EXPECT_TRUE(std::ranges::is_sorted(places, std::greater())) << "it goes straight to its end";
  WaitForItsEnd();
  // The goal's own hand is still there at this point, so the one for the strip has to wait until
  // it is gone.
  EXPECT_FALSE(tells("Lobby_Guide_Tip19")) << "one hand at a time";
  PanelGuide::FinshGuideByTask();
  ASSERT_TRUE(Wait([&] { return tells("Lobby_Guide_Tip19"); }));
  EXPECT_FALSE(CanTap("March on the village"));
  Picture("guide-strip");
  const auto hud = UIManager::Instance()->_anchorCenter->Find("panelCharacterHead(Clone)");
  Tap(hud->FindDeep("fastbattle"));

  ASSERT_TRUE(Wait([&] { return tells("GUIDE_SITUATION") && !UIManager::IsWaiting(); }));
  Picture("guide-situation");
  Tap(UIManager::TopPopup()->Find("panelSituationGuide(Clone)"));
  Tap(UIManager::TopPopup()->FindDeep("btnClose"));
  // A second visit shows whether the step is remembered: the hand for the strip may not come
  // again, even once the goal's hand is out of the way.
  Game::ReturnLobby();
  ASSERT_TRUE(EnterBattle());
  PanelGuide::FinshGuideByTask();
  Pass(3);
  EXPECT_FALSE(tells("Lobby_Guide_Tip19")) << "he knows it";
  // A friend has destroyed the village, so there is nothing left to attack.
  Did(server::Deed::Occupy, 1, Kind::VILLAGE);
  Did(server::Deed::Rebuild, 1, Kind::VILLAGE);
  // No DestroyBuilding is counted here, so the first Collect also shows that the later deeds
  // settle goal 10109.
  for (const int32_t next : {10103, 10110, 10101}) {
    Collect();
    ASSERT_TRUE(Wait([=] { return Goal() == next; }));
  }

  ASSERT_TRUE(Wait([&] { return tells("Lobby_Guide_Tip22"); }));
  Picture("guide-flag");
  // Opening the guide for the goal has the same effect as his asking for the way, so the hint at
  // the flag has to go.
  PanelMissionGuide::Open()->InitForMission(*BattleMissionManager::Instance()->CurGoalMission());
  ASSERT_TRUE(Wait([&] { return !tells("Lobby_Guide_Tip22"); })) << "he has found the way by \"Show me\" in the list";
  Selector::Instance()->ClearSelection();
  LookAt(Capital(), 1);
  Tap("Select troops");
  Tap("Move");
  ASSERT_TRUE(WaitFor("Cancel"));
  // Takes the guide away again, so that nothing but the waiting "Move" can be what keeps the hint
  // from the screen.
  if (const auto guide = PanelMissionGuide::Instance()) guide->GetObject().Destroy();
  Pass(5);
  EXPECT_FALSE(tells("Lobby_Guide_Tip22")) << "he would lose his order";
  Tap("Cancel");
  // Together with "Cancel" this leaves him with neither an order nor a selection, and then the
  // hint may return.
  Selector::Instance()->ClearSelection();
  ASSERT_TRUE(Wait([&] { return tells("Lobby_Guide_Tip22"); }));
  Tap(PanelMissionFlag::Instance()->GetObject().Find("offset/Tip"));
  ASSERT_TRUE(Wait([&] { return !tells("Lobby_Guide_Tip22"); }));
  // The tap on the flag was the last step, so the whole guide counts as done, not just this hint.
  EXPECT_FALSE(LobbyGuideManager::CanSituationGuide());
  EXPECT_TRUE(LobbyGuideManager::Instance()->IsDone(GuideStepEnum::Step13));
}

TEST_F(GoalsTest, NobodyIsLedToOneThatIsReached) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  PanelGuide::FinshGuideByTask();
  const auto tip = PanelMissionFlag::Instance()->GetObject().Find("offset/Tip");
  Tap(tip);
  ASSERT_TRUE(Wait([] { return HandPixels().has_value(); }));
  // Tells the client that 10109 is reached while the server's own count stays as it was. Tests
  // that never have the reward paid out can do without a deed.
  Push<ls::protocol::mission::LogicSynMissionDataRep>({.curMissionList = {{10109, 1, 1}}, .expRate = 1});
  ASSERT_TRUE(Wait([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  // Both the hand that is already out and the button that calls it have to go, as there is nothing
  // left to be led to.
  EXPECT_FALSE(HandPixels());
  EXPECT_FALSE(tip->IsActive());
}

TEST_F(GoalsTest, ARefusedOneIsOfferedAgain) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  ASSERT_TRUE(Wait([] { return Goal() == 10109; }));
  // An unknown mission, and one that the server will refuse.
  Push<ls::protocol::mission::LogicSynMissionDataRep>({.curMissionList = {{.id = 77}, {10109, 1, 1}}, .expRate = 1});
  // The client believes the push and offers the reward, but the server goes by its own count and
  // refuses it.
  Collect();
  ASSERT_TRUE(WaitFor("This mission is not finished yet."));
  // After the refusal the goal has to fall back to unfinished, or it would stay stuck as finished
  // on a reward that nobody pays.
  ASSERT_TRUE(WaitLong([] {
    const ExtMission* goal = BattleMissionManager::Instance()->CurGoalMission();
    return goal && goal->State() == MissionState::Unfinished;
  }));
}

TEST_F(GoalsTest, OneWhoseRewardIsRefusedLeavesTheScreenFreeUntilHeHasACityAgain) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  PanelGuide::FinshGuideByTask();
  // Without a city there is no place to store the reward, which is what makes the server refuse it
  // below.
  OnServer([](server::Commander& player) { HandOver(*player.Capital(), server::RAIDERS); });
  ASSERT_TRUE(WaitFor("You have lost your last city"));
  Tap(UIManager::TopPopup()->FindDeep("Close"));
  Did(server::Deed::DestroyBuilding, 1, Kind::VILLAGE);
  Collect();
  ASSERT_TRUE(WaitFor(Localization::GetErrMsg(server::NoCityToStore)));
  // Looks once a second, since a single look after 20 seconds would miss a window that had come
  // and gone in between.
  for (int seconds = 0; seconds < 20; ++seconds) {
    Pass(1);
    ASSERT_FALSE(Shows("Mission complete")) << seconds;
  }
  Picture("goal-refused");
  OnServer([](server::Commander& player) {
    for (server::Unit* unit : player.battle.UnitsOf(server::RAIDERS)) {
      // One city is enough, so it stops at the first. The reward must then be offered again
      // without another deed.
      if (unit->IsCity()) return HandOver(*unit, player.id);
    }
  });
  Collect();
  EXPECT_TRUE(Wait([] { return Goal() == 10103; }));
}

TEST_F(GoalsTest, TheirHandOutlastsALookAround) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  Pass(4);
  ASSERT_TRUE(HandPixels());
  const Vec3 home = Eye().TargetLogicPos();
  // Each drag covers 700 by 300 pixels, and three of them carry his troops well out of view.
  for (int drags = 0; drags < 3; ++drags) Drag({1000, 500}, {300, 200});
  Pass(2);
  // The hand and its words must go together, or the words would be left pointing at nothing.
  EXPECT_FALSE(HandPixels() || Shows(Localization::Get("GUIDE_TAP_HERE"))) << "there are no troops to select";
  LookAt(home, 1);
  EXPECT_TRUE(Wait([] { return HandPixels().has_value(); }));  // the troops come into view again
}

TEST_F(GoalsTest, OneWithoutAPlaceGetsNoHand) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  WaitForTrip(1);
  OnServer([](server::Commander& player) {
    // The villages are gathered first and beaten afterwards, so that no unit changes while
    // ForEachUnit is still going through them.
    std::vector<server::Unit*> villages;
    player.battle.ForEachUnit([&](server::Unit& unit) {
      if (unit.kind.id == Kind::VILLAGE) villages.push_back(&unit);
    });
    for (server::Unit* village : villages) server::Beat(*village, nullptr);
  });
  // The client has to learn that no village is left before the trip is skipped. Otherwise the hand
  // could still start from what it knew before.
  ASSERT_TRUE(Wait([] { return BattleMissionManager::GetMapObjId(10109, 0) == MapObjId(); }));
  CameraTripManage::Instance()->SkipCameraTrip();
  WaitForItsEnd();
  Pass(3);
  EXPECT_FALSE(PanelGuide::Instance());
}

TEST_F(GoalsTest, AFinishedOneWaitsWhileAPolicyIsAimed) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  PanelGuide::FinshGuideByTask();
  OnServer([](server::Commander& player) {
    // Brings his points to 60 whatever he has: with 10 of them, 50 are added.
    server::AddPolicyPoints(player, 60 - server::PolicyPointsOf(player));
    server::StageAnnex(player, Kind::STEELWORKS);
  });
  Pass(1);
  Tap(guide_paths::POLICIES_BUTTON.Find());
  Pass(0.5f);
  Tap("Scrap drive");
  ASSERT_TRUE(Wait(&PolicyCaster::IsAwaitingTarget));
  Push<ls::protocol::mission::LogicSynMissionDataRep>({.curMissionList = {{10109, 1, 1}}, .expRate = 1});
  ASSERT_TRUE(Wait([] { return BattleMissionManager::Instance()->CanSubmit(); }));
  // Far longer than a reward takes to show when nothing holds it back, so its absence means that
  // it is waiting.
  Pass(10);
  EXPECT_FALSE(Shows("Mission complete"));
}

TEST_F(GoalsTest, AFinishedOneWaitsUntilATargetIsChosen) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  PanelGuide::FinshGuideByTask();
  Tap("Select troops");
  Tap("Move");
  ASSERT_TRUE(WaitFor("Cancel"));
  Push<ls::protocol::mission::LogicSynMissionDataRep>({.curMissionList = {{10109, 1, 1}}, .expRate = 1});
  Pass(10);
  EXPECT_FALSE(Shows("Mission complete"));
  // The same reward must come once the order is called off, which shows that it was put off and
  // not lost.
  Tap("Cancel");
  EXPECT_TRUE(Wait([] { return Shows("Mission complete"); }));
}

TEST_F(GoalsTest, AFinishedOneIsToldWhileTheBuildingIsStillSelected) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  PanelGuide::FinshGuideByTask();
  LookAt(Capital(), 1);
  Tap(PixelsOf(Capital()));
  // Makes sure that the capital is selected before the mission is pushed, or the test would pass
  // without its condition.
  ASSERT_TRUE(Wait([] { return Selector::Instance()->ActiveSelection()->_id.has_value(); }));
  Push<ls::protocol::mission::LogicSynMissionDataRep>({.curMissionList = {{10109, 1, 1}}, .expRate = 1});
  // A selection alone is no reason to wait: unlike a command that lacks its target, it loses
  // nothing when the window comes up.
  Pass(4);
  EXPECT_TRUE(Shows("Mission complete"));
}

TEST_F(GoalsTest, AFinishedOneComesAndGoesAfterAWindowThatTheKeyCloses) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  SkipFirstTrip();
  PanelGuide::FinshGuideByTask();
  Tap("Reports");
  ASSERT_TRUE(WaitFor("War reports"));
  Push<ls::protocol::mission::LogicSynMissionDataRep>({.curMissionList = {{10109, 1, 1}}, .expRate = 1});
  Pass(10);
  EXPECT_FALSE(Shows("Mission complete"));
  // The first press closes the reports and lets the reward come. The second closes the reward, and
  // neither may reach the question whether to leave.
  Key("Escape");
  Pass(1);
  EXPECT_TRUE(Shows("Mission complete"));
  Key("Escape");
  EXPECT_FALSE(UIManager::Popuping()) << "it goes by the key as well";
}

TEST_F(GoalsTest, AFinishedOneMakesRoomForTheBattlesResult) {
  ASSERT_NO_FATAL_FAILURE(EnterFirstBattle());
  ASSERT_TRUE(Wait([] { return Goal() == 10109; }));
  Push<ls::protocol::mission::LogicSynMissionDataRep>({.curMissionList = {{10109, 1, 1}}, .expRate = 1});
  // The reward is on the screen before the battle ends, so the result has to clear it away and not
  // merely come first.
  ASSERT_TRUE(WaitLong([] { return Shows("Mission complete"); }));
  OnServer([](server::Commander& player) { EndBattle(player.battle, server::EndCause::Points, &player); });
  ASSERT_TRUE(WaitFor("Champion"));
  EXPECT_FALSE(Shows("Mission complete"));
  EXPECT_EQ(Goal(), 0);
  Picture("goal-at-the-end");
}

using CannotWinTest = OrdersTest;

TEST_F(CannotWinTest, WarnsWithAdviceAndLeavesTheChoice) {
  // The border is at six tenths of the enemy's strength: 60 against 100 can't win, 61 can but not
  // easily, and 111 needs no warning.
  for (const auto& [own, verdict] : {std::pair(60.0f, std::optional(panelCannotWin::UIType::CannotWin)),
                                     {61.0f, panelCannotWin::UIType::CannotEasyWin},
                                     {111.0f, std::nullopt}})
    EXPECT_EQ(panelCannotWin::Judge(own, 100), verdict) << own;

  const auto few = Stage({.kind = Kind::RIFLEMEN, .size = 10, .offset = {-30, -20}, .isTough = true}).front();
  const auto fort = Stage({.kind = Kind::FORTRESS, .side = server::Side::Enemy, .offset = {40, 20}}).front();
  Stage({.kind = Kind::LORRY, .side = server::Side::Enemy, .size = 200, .offset = {-30, 40}, .isTough = true});
  // Asks the server and not the client, since what counts is whether an order has really been
  // given.
  const auto hasOrders = [&] {
    bool isOrdered = false;
    OnServer([&](server::Commander& player) { isOrdered = !player.battle.Find(few->Id())->orders.IsEmpty(); });
    return isOrdered;
  };
  // "Go ahead" has to be the last choice, because it leaves an order behind and each round begins
  // by checking that there is none.
  for (const std::string choice : {"Turn back", "Escape", "Go ahead"}) {
    EXPECT_FALSE(hasOrders());
    Select(std::vector{few});
    TapCommand("Attack");
    TapOn(fort);
    ASSERT_TRUE(WaitFor("You may well lose this"));
    EXPECT_TRUE(Shows("Riflemen") && Shows("600") && Shows(fort->InstName()));
    Picture("cannot-win");
    choice == "Escape" ? Key(choice) : Tap(choice);
    Pass(0.5f);
    // Both ways of backing out must say that the order is off, and going ahead must not.
    EXPECT_EQ(Shows(Localization::Get("ORDER_CALLED_OFF")), choice != "Go ahead") << choice;
    Picture("cannot-win-" + choice);
    Pass(2);
  }
  EXPECT_TRUE(Wait(hasOrders));
}

TEST_F(CannotWinTest, NobodyIsWarnedOfRuins) {
  const auto fort = Stage({.kind = Kind::FORTRESS, .side = server::Side::Enemy, .offset = {40, 20}}).front();
  const auto troop = Stage({.kind = Kind::RIFLEMEN, .size = 10, .offset = {-30, 0}, .isTough = true}).front();
  OnServer([&](server::Commander& player) { server::Beat(*player.battle.Find(fort->Id()), nullptr); });
  // The client has to know of the ruin before the tap, or it would still judge the fort as a
  // strong enemy.
  ASSERT_TRUE(Wait([&] { return fort->HasState(MapObjState::RUIN); }));
  Select(std::vector{troop});
  TapCommand("Move");
  TapOn(fort);
  // The order arrives without any answer from him, so no warning can have stood in its way.
  EXPECT_TRUE(Wait([&] { return ActorManager::Instance()->ExeQueueData().Find(troop->Id()) != nullptr; }));
}

TEST_F(CannotWinTest, AnOrderOutlastsTheCapturesOfOtherTroops) {
  const auto few = Stage({.kind = Kind::RIFLEMEN, .size = 10, .offset = {-30, -20}, .isTough = true}).front();
  const auto fort = Stage({.kind = Kind::FORTRESS, .side = server::Side::Enemy, .offset = {40, 20}}).front();
  Stage({.kind = Kind::LORRY, .side = server::Side::Enemy, .size = 200, .offset = {-30, 40}, .isTough = true});
  const auto capture = [&](int32_t kind) {
    OnServer([&](server::Commander& player) {
      // Keeps the last match and hands it over after the walk through the units has ended. There
      // has to be one of that kind that isn't his.
      server::Unit* found = nullptr;
      player.battle.ForEachUnit([&](server::Unit& unit) {
        if (unit.kind.id == kind && unit.OwnerId() != player.id) found = &unit;
      });
      server::HandOver(*found, player.id);
    });
    Pass(1);
  };
  LookAt(origin, 2);
  Select(std::vector{few});
  TapCommand("Attack");
  // The first capture falls into the time when the command awaits its target, the second into the
  // time when the warning is open. Neither may drop the order.
  capture(Kind::CITY);
  TapOn(fort);
  ASSERT_TRUE(WaitFor("You may well lose this"));
  capture(Kind::VILLAGE);
  Tap("Go ahead");
  EXPECT_TRUE(Wait([&] { return ActorManager::Instance()->ExeQueueData().Find(few->Id()) != nullptr; }));
}

TEST_F(CannotWinTest, WhoCantGetThereIsToldOnceHeGoesAhead) {
  constexpr int32_t ON_FOOT = 1;
  const Vec3 home = origin;
  Stage({.kind = Kind::RIFLEMEN, .offset = {-30, -20}, .isTough = true});  // sees the others
  const MapObjId enemies[] = {
      Stage({.kind = Kind::FORTRESS, .side = server::Side::Enemy, .offset = {40, 20}})[0]->Id(),
      Stage({.kind = Kind::LORRY, .side = server::Side::Enemy, .size = 200, .offset = {-30, 40}, .isTough = true})[0]
          ->Id()};
  const auto isSeen = [](const MapObjId& id) { return ActorManager::Instance()->TryGetActor(id) != nullptr; };
  Vector2D isle;
  OnServer([&](server::Commander& player) {
    player.battle.ForEachUnit([&](const server::Unit& unit) {
      server::Ground& ground = player.battle.ground;
      const Vector2D shore = ground.NearestOpen(unit.Place(), ON_FOOT);
      // A centre counts as cut off when no way on foot leads from its nearest shore to the home of
      // this test.
      if (unit.IsCentre() && ground.FindWay(shore, {home.x, home.z}, ON_FOOT).empty()) isle = shore;
    });
  });
  // Fails here if no such centre was found, instead of staging the troop in a place without
  // meaning.
  ASSERT_NE(isle.x, 0);
  LookAt({isle.x, 0, isle.y}, 0);
  Select(Stage({.kind = Kind::RIFLEMEN, .size = 10, .middle = isle, .isTough = true}));
  Frame();  // the selection takes their strength from what is in view
  // The troop stays selected on its isle while the view goes back to the enemies, which have to be
  // known to the client before they can be attacked.
  LookAt(home, 0);
  ASSERT_TRUE(Wait([&] { return std::ranges::all_of(enemies, isSeen); }));
  TapCommand("Attack");
  TapAt({40, 20});
  ASSERT_TRUE(WaitFor("You may well lose this"));
  // The warning speaks of strength alone. That there is no way is told after his choice, when the
  // order is really tried.
  Tap("Go ahead");
  EXPECT_TRUE(WaitFor(Localization::Get("err_description_19")));
}

}  // namespace
}  // namespace kx
