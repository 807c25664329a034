/*
 * Plays guides through a running battle and checks two things: the hand leads to each target, and
 * the player gets control back when a guide cannot go on. The usual path is to enter the battle,
 * set the scene on the server, hand step rows to Play, tap where the hand points with FollowHand,
 * and then ask IsOver, IsHeld or IsFree. Changes made in OnServer reach the client later, so the
 * tests Wait for them before they go on. The running guide and the table of its steps are global,
 * so Play gives each guide a number of its own.
 */
#include "app/Preference.hpp"
#include "battlefield/hud/PanelOtherFunc.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/ConfigSets.hpp"
#include "config/mission.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelPolicyGuideRoot.hpp"
#include "mission/guide/controls.hpp"
#include "mission/guide/guide_paths.hpp"
#include "officer/PanelDistributOfficer.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/policies/points.hpp"
#include "server/battle/standing/ranks.hpp"
#include "tests/mission/guided.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using GuidePathsTest = PanelTest;

// Looks the paths up in the panel templates, so no battle is needed. A renamed panel or child
// fails here with its full path, before a guide has to point at it.
TEST_F(GuidePathsTest, AllLeadToSomething) {
  for (const GuidePath& path : guide_paths::ALL) {
    const auto panel = UIManager::GetPanelTemplate("Panels", path.panel);
    EXPECT_TRUE(panel && panel->Find(path.inside)) << path.Full();
  }
}

// Adds the means to write a guide inside a test and to ask how much control the player has while
// it runs.
struct OperationGuideTest : GuidedTest {
  // One step as the config table holds it, all in strings. Parameters left out become "0", so
  // {"17"} stands for "17", "0", "0".
  struct Row {
    std::string type, param1 = "0", param2 = "0";
  };

  // Clears the server's stage first, then waits until the client has both buildings, because tests
  // dereference what Own returns without a check.
  void EnterAtHome() {
    ASSERT_TRUE(EnterBattle());
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
    LookAt(Capital(), 1);
    ASSERT_TRUE(Wait([] { return Own(Kind::ARSENAL) && Own(Kind::BARRACKS); }));
  }
  // Appends the rows under a new guide number and starts it. Steps are numbered from 1, so the
  // first call with three rows makes steps 1 to 3 of guide 101. The rows must be in the table
  // before PanelGuide::Play gets the number.
  void Play(const std::vector<Row>& rows) {
    List<path::InputGuide> steps;
    ++guide;
    for (int32_t number = 0; const Row& row : rows) steps.Add({guide, ++number, 0, row.type, row.param1, row.param2});
    ResourceLoader::ConfigSets()._configInputGuide.Append(std::move(steps));
    PanelGuide::Play(guide);
  }
  // Writes a place as "x,z" and drops the height. The overload for ids writes "owner,instance" in
  // the same form.
  static std::string Text(const Vec3& place) { return fmt::format("{},{}", place.x, place.z); }
  static std::string Text(const MapObjId& id) { return fmt::format("{},{}", id.owner, id.instance); }

  static bool IsOver() { return !PanelGuide::Instance(); }
  /// Whether something covers the button that no guide points at.
  static bool IsHeld() { return !CanTap(guide_paths::HUD.Find()->FindDeep("btMap")); }
  /// Whether he can press a button that no guide points at, pick on the map, and move the camera.
  bool IsFree() {
    // Remembered because the drag below really moves the camera if nothing blocks it.
    const Vec3 before = Eye().TargetLogicPos();
    Drag({900, 300}, {900, 340});
    Pass(0.6f);
    const bool hasMoved = (Eye().TargetLogicPos() - before).Length() > 1;
    // Puts the view back, so that asking doesn't change what later steps of a test see on the
    // screen.
    Eye().LookAtLogicPosImmediate(before);
    Frame(2);
    const bool canPress = CanTap(guide_paths::HUD.Find()->FindDeep("btMap"));
    // Camera and buttons have to be held or released together. If just one of them is free, the
    // test fails here, even where the caller expects false.
    EXPECT_EQ(hasMoved, canPress);
    return hasMoved && canPress && !Selector::Instance()->PickBlocked();
  }

  // Play counts up before use, so the first guide of a test is 101. This keeps the rows made here
  // apart from guide 5, which one test plays from the table.
  int32_t guide = 100;
};

TEST_F(OperationGuideTest, LeadsTroopsOverTheMap) {
  Begin();
  const auto troops = Stage({.kind = Kind::SHERMAN, .troops = 2, .offset = {-60, 0}, .spacing = 70, .isTough = true});
  LookAt(origin, 1);
  // Asks the server rather than the client, so it proves that the order has arrived. It
  // dereferences what Find returns, so the troop must still be alive.
  const auto isOrdered = [&](const Ref<Actor>& troop) {
    bool hasOrders = false;
    OnServer([&](server::Commander& player) { hasOrders = !player.battle.Find(troop->Id())->orders.IsEmpty(); });
    return hasOrders;
  };

  // Four rows but three taps: the row of type 17 asks for none, as the next test shows by doing
  // without it.
  Play({{"1", "0", std::to_string(troops[0]->InstId())}, {"17"}, {"2", "2"}, {"4", "2", Text(At({-60, 60}))}});
  ASSERT_TRUE(WaitForHand());
  EXPECT_TRUE(IsHeld());
  // Taps the troop that the hand does not point at. The selection goes through, and the guide
  // still needs its full three taps afterwards.
  TapOn(troops[1]);
  Frame(2);
  EXPECT_THAT(SelectedIds(), testing::ElementsAre(troops[1]->Id())) << "who has other plans isn't held up";
  ASSERT_TRUE(FollowHand(3, "move"));
  EXPECT_TRUE(IsOver());
  EXPECT_TRUE(Wait([&] { return isOrdered(troops[0]); }));
  // The key holds the player's id, so progress is kept per player. The value is the number of the
  // guide just finished, 101 for the first Play.
  const auto key = "brakmor_guide_level_" + std::to_string(PlayerManager::Instance()->MainPlayer()._id);
  EXPECT_EQ(Preference<std::string>(key).Get(), "101");

  Selector::Instance()->ClearSelection();
  const Vec3 from = At({-150, 100}), to = At({20, -70});
  Play({{"7", Text(from), Text(to)}});
  Pass(2.4f);
  Picture("box");
  Down(PixelsOf(from));
  Pass(0.4f);
  // Moves in several parts, as a finger would. Relative to the origin, the box runs from (-150,
  // 100) over (-99, 49) and (-48, -2) to (20, -70).
  for (const float part : {0.3f, 0.6f, 1.0f}) Move(PixelsOf(from + (to - from) * part));
  Up(PixelsOf(to));
  ASSERT_TRUE(Wait(IsOver));
  EXPECT_EQ(SelectedIds().size(), 2u);

  const auto enemy =
      Stage({.kind = Kind::LORRY, .side = server::Side::Enemy, .size = 1, .offset = {60, 0}, .isTough = true})[0];
  Play({{"16"}, {"2", "8"}, {"3", "8", Text(enemy->Id())}});
  ASSERT_TRUE(WaitForHand());
  const Rect tip = BoxOnScreen(LabelOf(Localization::Get("GUIDE_TAP_HERE"))->GetObject());
  // The tip has to start to the right of this button's right edge, which is its x plus its width.
  const Rect neighbour = BoxOnScreen(*guide_paths::HUD.Find()->FindDeep("btCityNavigate"));
  EXPECT_GT(tip.x, neighbour.x + neighbour.width) << "the tip covers no other button";
  // Screen x is counted from the middle, so minus half the width is the left edge.
  EXPECT_GT(tip.x, -World::Current().Service<Screen>().Width() / 2);
  ASSERT_TRUE(FollowHand(3, "attack"));
  EXPECT_TRUE(IsOver());
  EXPECT_TRUE(IsFree());
}

TEST_F(OperationGuideTest, HoldsWhoFollowsItToItsEnd) {
  Begin();
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}, .isTough = true}).front();
  Play({{"1", "0", std::to_string(tank->InstId())}, {"2", "2"}, {"4", "2", Text(At({-60, 60}))}});
  // Taps the first two steps by hand instead of with FollowHand, to look at the guide between
  // them. It has to keep leading after each tap, and each label names the step that comes next.
  for (const char* next : {"command", "target"}) {
    ASSERT_TRUE(WaitForHand());
    const Vec2 target = *HandPixels();
    Down(target);
    Pass(0.3f);  // as long as a finger takes
    Up(target);
    Pass(0.3f);
    EXPECT_TRUE(PanelGuide::IsLeading()) << next;
  }
  ASSERT_TRUE(FollowHand(1));
  EXPECT_TRUE(IsOver());
}

TEST_F(OperationGuideTest, LeadsThroughTheWindowsOfACity) {
  EnterAtHome();
  Play({{"15", "2007"}, {"2", "60"}, {"8", "0", "5402"}, {"15", "2008"}, {"2", "61"}, {"9", "1"}, {"10"}});
  ASSERT_TRUE(FollowHand(6, "arsenal"));
  ASSERT_TRUE(FollowHandUntil(IsOver));
  EXPECT_TRUE(Wait([] { return bool(Own(Kind::RIFLEMEN)); }));

  // The same order without the last row of the guide before. Only that row leads on to the base's
  // window, so here no popup may be left.
  Play({{"15", "2008"}, {"2", "61"}, {"9", "1"}});
  ASSERT_TRUE(FollowHandUntil(IsOver));
  EXPECT_FALSE(UIManager::Popuping()) << "without a step that sends the troop out, the base is closed";

  const auto officers = OpenPopup<PanelDistributOfficer>();
  officers->SetData(Own(Kind::BARRACKS)->Id(), {});
  // A single row that takes two taps: the first turns on the automatic choice, the second closes
  // the window, which makes the reference to it false.
  Play({{"13"}});
  ASSERT_TRUE(FollowHand(1));
  EXPECT_TRUE(officers->_bAutoDistribute);
  ASSERT_TRUE(FollowHand(1));
  EXPECT_TRUE(IsOver() && !officers);

  Play({{"15", "2005"}, {"2", "52"}, {"14"}});
  ASSERT_TRUE(FollowHand(3));
  EXPECT_TRUE(IsOver());
  EXPECT_TRUE(Wait([] { return Own(Kind::CITY)->HasState(MapObjState::Leveluping); }));
}

TEST_F(OperationGuideTest, LeadsToTheRewardAndOutOfTheResult) {
  ASSERT_TRUE(EnterBattle());
  // Earning the points on the server is what brings up the reward button, so the result guide can
  // start only after the wait below.
  OnServer([](server::Commander& player) { server::Earn(player, {.fighting = 1000}); });
  ASSERT_TRUE(Wait([] { return bool(guide_paths::RESULT_REWARD.Find()); }));
  PanelGuide::PlayBattleFieldResult();
  ASSERT_TRUE(FollowHand(1, "result"));
  ASSERT_TRUE(WaitFor("Collected"));
  ASSERT_TRUE(FollowHand(1, "result-close"));
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(OperationGuideTest, BuildsOnTheSecondPlotWhenTheFirstIsTaken) {
  EnterAtHome();
  const Actor& city = *Own(Kind::CITY);
  std::optional<Vec3> free;
  // A plot counts as taken if an actor stands less than 5 units from it. The loop doesn't stop at
  // the first free plot, so the last one found is used. Slots are flat, so their y becomes the z
  // of the place.
  for (const auto& [slot, facing] :
       *TerrainDatabase::TryGetBuildingSlot(city.Id(), city.ServerPosLogic().x, city.ServerPosLogic().y)) {
    const Vec3 plot{static_cast<float>(slot.x), 0, static_cast<float>(slot.y)};
    if (!FirstActorWhere([&](const Actor& actor) { return (actor.TransformPosLogic() - plot).Length() < 5; }))
      free = plot;
  }
  ASSERT_TRUE(free);
  auto& table = ResourceLoader::ConfigSets()._configInputGuide;
  // Gives the step two places joined by "#", with the arsenal's own plot first. As that one is
  // taken, the tower must end up on the second. The edit has to come before Play.
  table.GetToEdit(5, 3)->param1 = Text(Own(Kind::ARSENAL)->TransformPosLogic()) + "#" + Text(*free);

  PanelGuide::Play(5);
  ASSERT_TRUE(FollowHand(5, "tower"));
  ASSERT_TRUE(Wait([] { return Own(Kind::GUN_TOWER) && Own(Kind::GUN_TOWER)->IsSelected(); }));
  EXPECT_LT((Own(Kind::GUN_TOWER)->TransformPosLogic() - *free).Length(), 1);

  Play({{"15", "2019"}, {"2", "74"}, {"12"}});
  ASSERT_TRUE(FollowHand(3, "quick"));
  EXPECT_TRUE(IsOver());
  EXPECT_TRUE(Wait([] { return !Own(Kind::GUN_TOWER)->HasState(MapObjState::Buiding); }));
}

TEST_F(OperationGuideTest, CastsPoliciesOfEachAim) {
  EnterAtHome();
  const auto points = [] { return PlayerManager::Instance()->MainPlayer()._curPolicyPoint; };
  OnServer([](server::Commander& player) {
    // Adds only the difference, so the player ends at exactly 60 whatever he had: with 20 he gets
    // 40 more.
    server::AddPolicyPoints(player, 60 - server::PolicyPointsOf(player));
    // Stands 150 units from the capital, at the very place the "circle" case aims at.
    server::Stage(player, {.kind = Kind::SHERMAN, .middle = player.Capital()->Place(), .offset = {-150, 0}});
    server::StageAnnex(player, Kind::STEELWORKS);
  });
  ASSERT_TRUE(Wait([&] { return points() == 60; }));
  PanelOtherFunc::Instance()->ShowBtnList();
  Pass(0.5f);

  struct Case {
    std::string policy, aim, target;
    int taps;
  };
  for (const Case& each : {Case{"2004", "single", "0", 4},  // with the menu and the bar to be opened
                           {"2005", "area", Text(Own(Kind::CITY)->Id()), 3},
                           {"2003", "circle", Text(Capital() + Vec3{-150, 0, 0}), 3}}) {
    SCOPED_TRACE(each.aim);
    // Read anew in each round, since the cast before has already spent some of the 60 points.
    const int32_t before = points();
    Play({{"5", each.policy}, {"6", each.aim, each.target}});
    ASSERT_TRUE(FollowHand(each.taps, "cast-" + each.aim));
    ASSERT_TRUE(Wait([&] { return IsOver() && points() < before; }));
  }
}

TEST_F(OperationGuideTest, NeverLocksThePlayerIn) {
  // Has to be longer than the guide waits for a missing target, or the checks for freedom come too
  // early.
  constexpr float A_WHILE = 2.5f;
  Begin();
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front();
  const Row tapTank{"1", "0", std::to_string(tank->InstId())};

  Play({{"1", "0", "4711"}});
  Frame(2);
  EXPECT_FALSE(CanTap(guide_paths::SELECT_ALL.Find())) << "too early";
  Pass(A_WHILE);
  EXPECT_TRUE(IsFree()) << "its target never comes";

  Play({{"16"}});
  ASSERT_TRUE(FollowHand(1));
  Pass(A_WHILE);
  EXPECT_TRUE(IsOver()) << "one troop is all that he has";
  EXPECT_TRUE(IsFree());

  Play({{"7", Text(At({0, 40})), Text(At({60, -20}))}});
  Frame(2);
  EXPECT_TRUE(IsHeld());
  // Taps beside the box that is to be drawn. Three of them are enough for the guide to give up.
  for (int attempt = 0; attempt < 3; ++attempt) TapAt({30, 10});
  EXPECT_TRUE(IsFree()) << "he tries in vain";

  Play({tapTank, {"2", "55"}});
  ASSERT_TRUE(FollowHand(1));
  Pass(A_WHILE);
  EXPECT_TRUE(IsFree()) << "tanks have no such command";

  Play({{"16"}});
  OpenPopup("panelGiftCode");
  Frame(2);
  EXPECT_FALSE(HandPixels()) << "a window hides it";
  Tap(UIManager::TopPopup()->FindDeep("Close"));
  EXPECT_TRUE(WaitForHand());

  Play({tapTank});
  ASSERT_TRUE(WaitForHand());
  OpenPopup("panelGiftCode");
  Pass(0.3f);
  Tap(PixelsOf(*UIManager::TopPopup()->FindDeep("Close")));
  while (UIManager::PopupNum() > 0) UIManager::RemovePopupPanel();  // a waiting mask may have taken the tap
  ASSERT_TRUE(WaitForHand());
  EXPECT_TRUE(PanelGuide::IsLeading()) << "a window comes first";
  // Removes the tank while the hand points at it. The hand goes first, and the player is free
  // after the usual wait.
  OnServer([&](server::Commander& player) { server::ClearStage(player.battle); });
  ASSERT_TRUE(Wait([] { return !HandPixels(); }));
  Pass(A_WHILE);
  EXPECT_TRUE(IsFree()) << "its target has died";

  const Vec3 farAway = At({600, 0});
  Play({{"7", Text(farAway), Text(farAway + Vec3{50, 0, -50})}});
  Frame(3);
  // The guide itself has to bring the camera to a target 600 units away, within the three frames
  // above.
  EXPECT_LT((Eye().TargetLogicPos() - farAway).Length(), 1) << "its target is off the screen";

  // Words where numbers belong, an unusable target and windows that aren't open: each row must be
  // passed over without a tap, all within five frames.
  Play({{"2", "attack"}, {"4", "2", "12,north"}, {"3", "8", "1,1"}, {"13"}, {"14"}});
  Frame(5);
  EXPECT_TRUE(IsOver()) << "steps that make no sense, or are done already";
  EXPECT_TRUE(IsFree());
  PanelGuide::Play(77);
  EXPECT_TRUE(IsOver());
}

TEST_F(OperationGuideTest, WhoTurnsFromTheHandReachesAllCommands) {
  // Set before Begin, so that the battle opens on the narrower screen, where the commands have to
  // be scrolled.
  width = 1024, height = 768;
  Begin();
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front();
  Play({{"1", "0", std::to_string(tank->InstId())}, {"2", "8"}});
  ASSERT_TRUE(FollowHand(1));
  ASSERT_TRUE(WaitForHand());
  EXPECT_LT((HandPixels().value() - PixelsOf(*guide_paths::COMMANDS.Find("8"))).Length(), 20);
  Picture("commands-held");
  const Vec2 stop = PixelsOf(LabelOf("Stop")->GetObject());
  // Drags the list 300 to the left while the hand still points at command 8. The guide must let
  // this through, or the last commands stay out of reach.
  Drag(stop, stop - Vec2{300, 0});
  Pass(1);
  Picture("commands-scrolled");
  EXPECT_TRUE(CanTap("Disband"));
}

TEST_F(OperationGuideTest, TheLessonAboutPoliciesEndsInAStrike) {
  EnterAtHome();
  PanelStartGame::IsStartGame = true;
  const auto lesson = PanelPolicyGuideRoot::InitPanel();
  // While the first lesson is open, a second call returns nothing instead of another panel.
  EXPECT_FALSE(PanelPolicyGuideRoot::InitPanel());
  OpenPopup("panelGiftCode");
  Frame(2);
  EXPECT_FALSE(HandPixels());
  Tap(UIManager::TopPopup()->FindDeep("Close"));
  ASSERT_TRUE(FollowHand(2, "policy"));
  EXPECT_FALSE(PanelPolicyGuideRoot::IsDoingAttack);
  ASSERT_TRUE(FollowHand(1, "policy-aim"));
  EXPECT_TRUE(PanelPolicyGuideRoot::IsDoingAttack);
  Picture("policy-strike");
  Pass(3);
  // One check for both: the lesson's panel is gone, and the flag for the attack has been reset.
  EXPECT_FALSE(lesson || PanelPolicyGuideRoot::IsDoingAttack);
  EXPECT_TRUE(IsFree());
}

}  // namespace
}  // namespace kx
