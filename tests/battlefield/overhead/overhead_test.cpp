/*
 * Checks what floats over troops and places: plates, icons, progress, damage numbers and yields. A
 * test enters actors from records, alters them through Change or through pushed server messages,
 * lets time pass and then reads the widgets. It can ask for the head of one actor or for the heads
 * that the sheet shows; the two differ, as a head may exist and still find no room on the screen.
 * Many checks depend on the seconds that went by before them, so the order and length of the waits
 * are part of each test.
 */
#include "battlefield/command/Selector.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/overhead/ActorHeadSheet.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "battlefield/overhead/PanelCollect.hpp"
#include "battlefield/overhead/PanelDrop.hpp"
#include "battlefield/overhead/PanelDropText.hpp"
#include "battlefield/overhead/PanelHudText.hpp"
#include "battlefield/overhead/PanelResGrowText.hpp"
#include "battlefield/overhead/PanelResourceGrow.hpp"
#include "battlefield/overhead/move_time.hpp"
#include "battlefield/panels/PanelMapWaiting.hpp"
#include "battlefield/panels/ResourceGrowLoader.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "config/tech.hpp"
#include "engine/draw/window.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/testers/stage.hpp"
#include "tests/battlefield/units.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::StartsWith;

struct OverheadTest : UnitsTest {
  // Searches all heads in the scene, shown or not, and gives an empty reference if the actor has
  // none. Tests that read a head's contents at once rely on its being there.
  static Ref<PanelActorHead> HeadOf(const Ref<Actor>& actor) {
    for (const auto& head : World::Current().All<PanelActorHead>()) {
      if (head->actor() == actor) return head;
    }
    return {};
  }
  static auto ShownHeads() { return World::Current().First<ActorHeadSheet>()->ShownHeads(); }
  template <class T>
  static size_t CountRunning() {
    return std::ranges::count_if(World::Current().All<T>(), [](auto& widget) { return widget->IsRunning(); });
  }
  template <class T>
  static Ref<T> Float(const char* panel) {
    return UIManager::AddSceneUI("Panels", panel)->Get<T>();
  }
  Ref<Actor> AtWork(int64_t owner, int32_t weapon, Vec2 place, int32_t kind, int32_t secondsLeft) {
    EnterAttr attr = Record(owner, weapon, place);
    // Only the difference of the two times matters: with 45 seconds left the work stands at 100 of
    // 145.
    attr.objAttr.curState.processes = {{kind, {.curTime = 100, .totalTime = 100 + secondsLeft}}};
    return Enter(attr);
  }
};

TEST_F(OverheadTest, ATroopTellsItsSizeItsSideAndWhatAilsIt) {
  const auto mine = Enter(Record(me, Kind::SHERMAN, {})), foe = Enter(Record(FOE, Kind::RIFLEMEN, {40, 0}));
  Enter(Record(FRIEND, Kind::FIELD_GUN, {-40, 0}));
  Enter(Record(STRANGER, Kind::SHERMAN, {0, 40}));
  Scout();
  Change(mine, [](EnterAttr& attr) {
    attr.curNum = 12345;
    attr.gangIcon = "gang_Badge_1002";
    // States are bit positions, so the new one is added to those the record already has.
    attr.objAttr.curState.value |= 1 << MapObjState::Repairing;
    attr.objAttr.buffs = {4, 3, 1};
    attr.objAttr.nbuffs = {{.buffId = 301}, {.buffId = 99999}};
  });
  const auto& contents = HeadOf(mine)->GetContents();
  EXPECT_EQ(contents.count, 12345);
  // One state, three buffs and two timed ones go in, but only four icons are expected, that of the
  // state first.
  EXPECT_THAT(contents.icons, ElementsAre("repair", "gFood_less", "gBullet_less", "speed"));
  EXPECT_EQ(contents.color, Rgb(0x1a55ff));
  Selector::Instance()->SetSingleSelection(PickInfo::Of(*foe));
  Frame();
  EXPECT_EQ(HeadOf(foe)->GetContents().color, Rgb(0xffb5b5));
  // The selected troop's head comes last in the list of shown heads.
  EXPECT_EQ(ShownHeads().back(), HeadOf(foe));

  // From here on nothing is checked: the building, the hit and the floating texts fill the scene
  // for the picture, which is taken while they are still under way.
  AtWork(me, Kind::BARRACKS, {-90, -20}, MapObjState::Leveluping, 45);
  Push<client::protocol::MapAttackResult>(
      {.fightAttrObj = {.attackerId = mine->Id(), .defenderId = foe->Id()}, .defenderInfo = {.attrMap = {{2, -3}}}});
  Float<PanelDrop>("panelDrop")->Init({{1, 120}, {2, 3}}, origin + Vec3{90, 0, 0});
  Float<PanelHudText>("panelHUDText")->Add("Steel", origin + Vec3{0, 0, -60}, "+20", 0);
  Pass(0.7f);
  Picture("overhead");
}

TEST_F(OverheadTest, ATroopThatCameIntoViewBeyondTheScreenHasItsPlateWhenTheCameraGetsThere) {
  // 600 units away the tank is in the battle but off the screen, so its plate can only appear
  // through the later move of the camera.
  const auto tank = Enter(Record(me, Kind::SHERMAN, {600, 0}));
  Pass(0.5f);
  EXPECT_THAT(ShownHeads(), testing::IsEmpty());
  LookAt(tank->TransformPosLogic(), 0);
  Pass(0.5f);
  EXPECT_TRUE(std::ranges::any_of(ShownHeads(), [&](const auto& head) { return head->actor() == tank; }));
}

TEST_F(OverheadTest, WorkCountsDownUnderFireTooAndTheLastMinuteOfThePlayersOwnIsFree) {
  const auto textOf = [](const Ref<Actor>& actor) { return StripMarkup(HeadOf(actor)->GetProgress().text); };
  const auto barracks = AtWork(me, Kind::BARRACKS, {}, MapObjState::Buiding, 70);
  EXPECT_THAT(textOf(barracks), StartsWith("Building  1m"));
  // Forty hits, half a second apart both in their own time and in that of the test, use up 20 of
  // the 70 seconds. Their state has the building bit but no processes, and still must not wipe out
  // or restart the countdown.
  for (int64_t time = barracks->Attr().lastUpdateTime, end = time + 20'000; time < end; Pass(0.5f)) {
    Push<client::protocol::MapAttackResult>({.fightAttrObj = {.defenderId = barracks->Id()},
                                             .defenderInfo = {.curState = {1 << MapObjState::Buiding}, .sumHp = 50},
                                             .time = time += 500});
  }
  // 70 - 20 leaves 50 seconds, or 49 by rounding, which is within the last minute and therefore
  // free.
  EXPECT_THAT(textOf(barracks), testing::MatchesRegex("Building  (49|50)s \\(free\\)"));
  Pass(60);
  // Work that has run out stays at 0 seconds and fully done; it ends only when the processes are
  // taken away below.
  EXPECT_EQ(textOf(barracks), "Building  0s");
  EXPECT_EQ(HeadOf(barracks)->GetProgress().done, 1);
  Change(barracks, [](EnterAttr& attr) { attr.objAttr.curState.processes = {}; });
  EXPECT_FALSE(HeadOf(barracks)->IsProcessing());

  EXPECT_THAT(textOf(AtWork(me, Kind::GUN_TOWER, {50, 0}, MapObjState::Pacifying, 99)), StartsWith("Rebuilding"));
  // 30 seconds are left here too, yet the text ends with the seconds: this kind of work is not
  // marked as free.
  EXPECT_THAT(textOf(AtWork(me, Kind::VILLAGE, {0, 50}, MapObjState::Destroying, 30)), testing::EndsWith("s"));
}

TEST_F(OverheadTest, ATroopIsDeployedWhenItsTimeIsOver) {
  EnterAttr attr = Record(me, Kind::SHERMAN, {});
  attr.objAttr.extState = ActorExtendState::Spawn;
  // Of 5000 milliseconds 2000 are already over, so 3 seconds remain: after 2 the tank is still
  // deploying, after 3.3 it is done.
  attr.objAttr.extTime = 5000;
  attr.objAttr.extStartTime = 2000;
  const auto tank = Enter(attr);
  for (int64_t second : {1, 2}) {
    Pass(1);
    // These messages change the number of men in the meantime and must not end the deployment or
    // start it again.
    Push<client::protocol::MapAttackResult>({.fightAttrObj = {.defenderId = tank->Id()},
                                             .defenderInfo = {.curNum = 9},
                                             .time = attr.lastUpdateTime + second * 1000});
  }
  EXPECT_THAT(HeadOf(tank)->GetProgress().text, StartsWith("Deploying"));
  Picture("deploying");
  Pass(1.3f);
  EXPECT_FALSE(tank->IsSpawn());
  EXPECT_FALSE(HeadOf(tank)->IsProcessing());

  // With the panels switched off the deployment has to end all the same, so it cannot depend on a
  // head that counts it down.
  ResourceGrowLoader::ShowHudPanel = false;
  // Another id makes this a second actor and not a change to the first.
  attr.id.instance += 1000;
  const auto nameless = Enter(attr);
  Pass(3.5f);
  EXPECT_FALSE(nameless->IsSpawn());
}

TEST_F(OverheadTest, PoliciesShowOneAfterTheOther) {
  const auto tank = Enter(Record(me, Kind::SHERMAN, {}));
  const path::Policy policy{.icon = "speed", .showEffect = "icon"};
  // The queue holds pointers, so the policy has to outlive it. Half a second later one entry has
  // been taken and is shown while the other waits; 2 seconds after that both are over.
  for (int i = 0; i < 2; ++i) tank->_policyQueue.push(&policy);
  tank->ApplyChange();
  Pass(0.5f);
  EXPECT_EQ(tank->_policyQueue.size(), 1u);
  EXPECT_TRUE(HeadOf(tank)->GetPolicyIcon().texture);
  Pass(2);
  EXPECT_TRUE(tank->_policyQueue.empty());
  EXPECT_FALSE(HeadOf(tank)->GetPolicyIcon().texture);
}

TEST_F(OverheadTest, OnlyTheOneSelectedTroopTellsHowLongItIsOnItsWay) {
  const auto plane = Enter(Record(me, Kind::SPITFIRE, {})), other = Enter(Record(me, Kind::SHERMAN, {40, 0}));
  Selector::Instance()->SetSingleSelection(PickInfo::Of(*plane));
  EXPECT_EQ(PanelActorHead::MoveTime(), "");
  Change(plane, [&](EnterAttr& attr) {
    attr.objAttr.curState.value = 1 << MapObjState::MOVE;
    attr.curposOnRoad = false;
    attr.destList = {At({0, 150}), At({0, 450}), At({0, 600})};
    attr.destListOnRoad = {true, true};  // only the second stretch has a road at both ends
  });
  // Off the road the plane covers 150 units in 5 seconds, on the road 300. The first stretch
  // starts off the road, and the third has no road at its end because the list has only two
  // entries for three places.
  EXPECT_NEAR(SecondsToArrive(*plane), 5 + 5 + 5, 0.3);
  // A change to a troop that is not selected must leave the time of the selected one in place.
  Change(other, [](EnterAttr& attr) { --attr.curNum; });
  EXPECT_EQ(PanelActorHead::MoveTime(), "<15s");
  Selector::Instance()->SetMultiSelections({PickInfo::Of(*plane), PickInfo::Of(*other)});
  EXPECT_EQ(PanelActorHead::MoveTime(), "");
}

TEST_F(OverheadTest, InACrowdTheSelectedTroopHasItsPlateAndNoneCoverEachOther) {
  std::vector<Ref<Actor>> pile;
  // At 0.3 units apart the four plates lie on top of each other, so only one can be shown. The
  // selected one is third, which rules out that it wins by coming first or last.
  for (int i = 0; i < 4; ++i) pile.push_back(Enter(Record(me, Kind::SHERMAN, {static_cast<float>(i) * 0.3f, 0})));
  const auto apart = Enter(Record(me, Kind::SHERMAN, {60, 0}));
  const auto shownOf = [&](const Ref<Actor>& actor) { return std::ranges::count(ShownHeads(), HeadOf(actor)); };
  Selector::Instance()->SetSingleSelection(PickInfo::Of(*pile[2]));
  Frame();
  EXPECT_THAT((std::array{shownOf(pile[0]), shownOf(pile[1]), shownOf(pile[2]), shownOf(pile[3]), shownOf(apart)}),
              ElementsAre(0, 0, 1, 0, 1));
}

TEST_F(OverheadTest, TheProgressOfATroopIsNotCoveredByThePlatesBehindIt) {
  const auto behind = Enter(Record(me, Kind::SHERMAN, {4, 14})), beside = Enter(Record(me, Kind::SHERMAN, {60, 0}));
  const auto capturing = Enter(Record(me, Kind::SHERMAN, {}));
  const auto isShown = [](const Ref<Actor>& actor) { return std::ranges::count(ShownHeads(), HeadOf(actor)) == 1; };
  Pass(0.5f);
  // The plate behind has room as long as the front troop has no progress to show, so its vanishing
  // below is due to the progress alone.
  EXPECT_TRUE(isShown(behind));
  Change(capturing, [](EnterAttr& attr) {
    attr.objAttr.curState.processes = {{MapObjState::Occupying, {.curTime = 100, .totalTime = 110}}};
  });
  Pass(0.5f);
  EXPECT_EQ((std::array{isShown(capturing), isShown(behind), isShown(beside)}), (std::array{true, false, true}));
}

TEST_F(OverheadTest, AGreatBattleStaysInSight) {
  LookAt(Capital(), 1);
  OnServer([](server::Commander& player) {
    server::Stage(player, {.kind = Kind::SHERMAN, .troops = 150, .offset = {0, -60}, .spacing = 22, .isTough = true});
    server::Stage(player, {.kind = Kind::RIFLEMEN,
                           .troops = 150,
                           .side = server::Side::Enemy,
                           .offset = {11, 50},
                           .spacing = 22,
                           .isTough = true});
  });
  ASSERT_TRUE(Wait([] { return World::Current().All<PanelActorHead>().size() > 280; }));
  for (int hits = 0; const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    // Every fifth actor is hurt, in varying amounts, to ask for more numbers than may run at once.
    // The check below expects exactly the limit, so it fails both if numbers are missing and if
    // the limit is passed.
    if (++hits % 5 == 0) Presenter::ShowHurt({}, *actor, 1 + hits % 7, false);
  }
  Pass(0.5f);
  EXPECT_EQ(CountRunning<PanelDropText>(), size_t{PanelDropText::MOST_AT_ONCE});
  EXPECT_LT(ShownHeads().size(), 200u);
  Picture("overhead_battle");

  const auto drawCalls = [&](bool withHeads) {
    World::Current().First<ActorHeadSheet>()->SetEnabled(withHeads);
    Frame(1, 0);
    // The counter runs on from frame to frame, so the cost of one flush is the difference before
    // and after it.
    const size_t before = Canvas::DrawCalls();
    GetWindow().GetCanvas().Flush();
    return Canvas::DrawCalls() - before;
  };
  const size_t without = drawCalls(false);
  EXPECT_GT(without, 0u);
  // All the heads together may add no more than two draw calls, however many are shown. Drawing
  // each plate by itself would break this at once.
  EXPECT_LE(drawCalls(true), without + 2);
}

TEST_F(OverheadTest, WhatFloatsFollowsItsObjectAndGoesInTime) {
  const auto target = Object::Create("target");
  target->SetPosition(origin);
  const auto text = Float<PanelHudText>("panelHUDText");
  text->Add("+5", target, "", 0);
  const auto drop = Float<PanelDrop>("panelDrop");
  drop->Init({{1, 3}, {2, 4}, {Kind::STEELWORKS, 5}}, origin);
  const auto collected = Float<PanelCollect>("panelCollect");
  collected->SetData(25, origin);
  const auto hit = PanelDropText::Take();
  hit->Init({{"-3", true}, {"+Exp 9 \n", false}}, origin);
  // The first number is still running, so a second request must not hand out the same widget. Once
  // it has run out, the check further down gets it back for use again.
  EXPECT_NE(PanelDropText::Take(), hit);

  target->SetPosition(origin + Vec3{50, 0, 0});
  // The text has to follow the target for this one frame, as the target is destroyed right after
  // it; the text then stays at the last place it saw.
  Frame();
  target->Destroy();
  Pass(1.4f);
  EXPECT_NEAR(PixelsOf(text->GetObject()).x, PixelsOf(origin + Vec3{50, 0, 0}).x, 1);
  EXPECT_TRUE(Shows("x3") && Shows("25") && !Shows("-3"));
  EXPECT_EQ(PanelDropText::Take(), hit);
  // The lifetimes end one after another: at about 1.7 seconds the drop is gone and the text
  // remains, at 2.6 the text is gone, and at 3.2 the collected amount.
  Pass(0.3f);
  EXPECT_TRUE(text && !drop);
  Pass(0.9f);
  EXPECT_TRUE(!text && collected);
  Pass(0.6f);
  EXPECT_FALSE(collected);
}

TEST_F(OverheadTest, RicherDepositsHaveMoreIcons) {
  EXPECT_THAT(
      PanelResourceGrow::IconsOf(
          {{{Kind::RUBBER_WORKS, 1500}, {Kind::STEELWORKS, 1000}, {Kind::RARE_MINE, 101}, {1, 99999}}}),
      ElementsAre("money_s", "steel_s", "rare-mineral_s", "rare-mineral_s", "rubber_s", "rubber_s", "rubber_s"));
}

TEST_F(OverheadTest, PlacesInViewTellTheirYieldUntilThatIsSwitchedOff) {
  LookAt(Capital(), 2);
  const auto seen = Eye().CalculateVisibleRectInBasicBlock();
  // Counts the expected places from the map itself: key points inside the visible rectangle, which
  // is measured in the same columns and rows, without the cities. The check that there are any
  // keeps the comparison from passing with nothing in view.
  const size_t places = std::ranges::count_if(TerrainDatabase::Map()._keyPoints, [&](int32_t code) {
    const auto point = path::KeyPoint::FromCode(code);
    return point.kind != path::KeyPoint::TYPE_CITY && seen.Contains(point.column, point.row);
  });
  ASSERT_GT(places, 0u);
  EXPECT_EQ(CountRunning<PanelResourceGrow>(), places);
  Picture("yields");
  ResourceGrowLoader::ResGrow = false;
  Frame();
  EXPECT_EQ(CountRunning<PanelResourceGrow>(), 0u);
  ResourceGrowLoader::ResGrow = true;
  Frame(2);
  EXPECT_EQ(CountRunning<PanelResourceGrow>(), places);
}

TEST_F(OverheadTest, OnceAMinuteThePlayersWorksShowWhatTheyMake) {
  const auto isOver = [](const Ref<Actor>& works) {
    return std::ranges::any_of(World::Current().All<PanelResGrowText>(), [&](auto& icon) {
      // Only the horizontal place on the screen is compared, since the icon may float upwards. The
      // three works therefore stand 60 units apart from side to side.
      return std::abs(PixelsOf(icon->GetObject()).x - PixelsOf(works->TransformPos()).x) < 1;
    });
  };
  const auto mine = Enter(Record(me, Kind::STEELWORKS, {})), ruin = Enter(Record(me, Kind::STEELWORKS, {60, 0})),
             others = Enter(Record(FRIEND, Kind::STEELWORKS, {-60, 0}));
  ChangeState(ruin, {MapObjState::RUIN});
  ASSERT_TRUE(WaitLong([&] { return isOver(mine); }));
  // Checked at the moment the player's own icon is up, when those of the ruin and of the friend's
  // works would be expected too if they had any.
  EXPECT_FALSE(isOver(ruin) || isOver(others));
}

TEST_F(OverheadTest, WhatAStrikeHitsIsSeenToBeHit) {
  constexpr int32_t BARRAGE = 2009;
  const auto victim = Enter(Record(me, Kind::SHERMAN, {}));
  Push<client::protocol::PolicyShowEffectRes>({{victim->Id()}, BARRAGE, 1});
  // The effect hangs below the struck actor's own transform, so it is looked for there and at any
  // depth.
  ASSERT_TRUE(Wait([&] { return bool(victim->ActorTransform()->FindDeep("struck(Clone)")); }));
  Pass(0.4f);
  Picture("struck");
}

TEST_F(OverheadTest, TheCircleTurnsOnlyForALateViewAndThenForASecondAtLeast) {
  const auto waiting = PanelMapWaiting::Instance();
  const auto isShown = [&] { return waiting->GetObject().Child(0)->IsActive(); };
  waiting->BeginTransporting();
  Pass(1.8f);
  // The view came after 1.8 seconds with nothing to spawn, so the circle must not turn, even
  // though more than 2 seconds have gone by at the check.
  waiting->BeginSpawning(0);
  Pass(1);
  EXPECT_FALSE(isShown());

  waiting->BeginTransporting();
  Pass(2.2f);
  EXPECT_TRUE(isShown());
  waiting->BeginSpawning(3);
  // Everything is ready at once, but the circle has just appeared: 0.6 seconds later it still
  // turns, and after a full second it is gone.
  waiting->EndSpawning();
  Pass(0.6f);
  EXPECT_TRUE(isShown());
  Pass(0.4f);
  EXPECT_FALSE(isShown());
}

}  // namespace
}  // namespace kx
