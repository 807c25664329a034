/*
 * Plays taps, double taps, boxes and drags on staged troops, with a server that carries out the
 * orders, and checks who is selected, what the bar offers and which orders arrive. Places are
 * given relative to the origin and turned into pixels, so the origin and the view have to be set
 * before a place is tapped. Since the server answers in its own time, the tests wait for a state
 * instead of assuming it. Pauses between taps matter as well, because a quick second tap is
 * treated differently from a new one.
 */
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/hud/lists/PanelCityAndTroopList.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/frontiers/FrontierLoader.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "battlefield/selection/PickInfoGroupItem.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "protocol/ls/globallist.hpp"
#include "resources/Localization.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/world.hpp"
#include "tests/battlefield/orders.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAreArray;

struct SelectionTest : OrdersTest {
  // Ids stay valid for comparison after an actor has left the map.
  static std::vector<MapObjId> IdsOf(const std::vector<Ref<Actor>>& actors) {
    std::vector<MapObjId> ids;
    for (const auto& actor : actors) ids.push_back(actor->Id());
    return ids;
  }
  // Draws a box with the finger: press, hold still, move in two steps, let go. From {-90, 45} to
  // {10, -45} the first step ends at {-40, 0}.
  void Box(Vec2 from, Vec2 to) {
    Down(PixelsOf(At(from)));
    // Holding still is what opens a box; a finger that moves at once drags the view instead.
    Pass(0.4f);
    for (const float part : {0.5f, 1.0f}) {
      Move(PixelsOf(At(from + (to - from) * part)));
      Frame();
    }
    Picture("command_box");
    Up(PixelsOf(At(to)));
    Frame();
  }
  // Removes the troop on the server and returns when the client has dropped it, too. The id is
  // read first because the actor is gone afterwards.
  void Kill(const Ref<Actor>& actor) {
    const MapObjId id = actor->Id();
    OnServer([&](server::Commander& player) { player.battle.Remove(*player.battle.Find(id)); });
    Wait([&] { return !ActorManager::Instance()->TryGetActor(id); });
  }
};

TEST_F(SelectionTest, TapsGoRoundWhatOverlapsAndTheGroundLetsGo) {
  const auto first = Stage({.kind = Kind::SHERMAN}).front();
  // Only 3 apart, the two tanks overlap on the screen.
  const auto second = Stage({.kind = Kind::SHERMAN, .offset = {3, 0}}).front();
  TapOn(first);
  // Either tank may be the first to be taken, so the second tap is compared with this result and
  // not with a fixed id.
  const auto before = SelectedIds();
  TapOn(first);
  EXPECT_THAT(SelectedIds(), SizeIs(1));
  EXPECT_NE(SelectedIds(), before);
  EXPECT_NE(first->IsSelected(), second->IsSelected());

  TapAt({-80, 40});
  EXPECT_THAT(SelectedIds(), IsEmpty());
  EXPECT_FALSE(first->IsSelected() || second->IsSelected());
  EXPECT_FALSE(Bar());
}

TEST_F(SelectionTest, OfTroopsSideBySideTheOneUnderTheFingerIsTaken) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 2, .spacing = 8});
  // The order 0, 1, 1, 0 taps a tank after its neighbour and also twice running, so a mere change
  // from one to the other would fail.
  for (const auto& tank : {tanks[0], tanks[1], tanks[1], tanks[0]}) {
    // Selecting both again gives the taps the same start.
    Select(tanks);
    TapOn(tank);
    EXPECT_THAT(SelectedIds(), ElementsAre(tank->Id()));
  }
}

TEST_F(SelectionTest, WhoJustMissesATroopOnTheMarchTakesItAllTheSame) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front();
  // Taps 35 pixels away from where the tank is at that moment, so the same miss can be repeated
  // while it drives.
  const auto tapBeside = [&] {
    Tap(PixelsOf(tank->TransformPosLogic()) + Vec2{0, 35});
    Pass(0.4f);
  };
  tapBeside();
  EXPECT_THAT(SelectedIds(), IsEmpty()) << "it stands";
  // Has to be read while the tank still stands, as the measure for the larger radius on the march.
  const float radius = tank->ColiRadius();
  Select(tank);
  TapCommand("Move");
  TapAt({90, 0});
  ASSERT_TRUE(Wait([&] { return tank->ColiRadius() > radius; }));
  // The order left the tank selected, so without this the last check would hold even if the tap
  // missed.
  Selector::Instance()->ClearSelection();
  tapBeside();
  EXPECT_THAT(SelectedIds(), ElementsAre(tank->Id()));
}

TEST_F(SelectionTest, WhatLiesBesideTheListOfTheSelectedCanBeTapped) {
  Select(Stage({.kind = Kind::SHERMAN, .troops = 2}));
  Frame();
  Tap(Vec2{400, 690});
  Pass(0.4f);
  EXPECT_THAT(SelectedIds(), IsEmpty());
}

TEST_F(SelectionTest, ASecondTapDoesNotHitTheBarThatComesUpUnderTheFinger) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front();
  Select(tank);
  TapCommand("Move");
  TapAt({90, 0});
  // The march must have begun on the server, or a mistaken "Stop" would have nothing to end and
  // would go unnoticed.
  Wait([] { return !ActorManager::Instance()->ExeQueueData().IsEmpty(); });
  TapAt({60, 50});
  Wait([] { return CanTap("Select troops"); });
  // The place is measured once, before the first tap, so the second tap hits the same pixels
  // whatever has appeared there since.
  const auto tapTwice = [this](const std::string& button) {
    const Vec2 place = PixelsOf(LabelOf(button)->GetObject());
    for (int i = 0; i < 2; ++i) {
      TapAtOnce(place);
      Pass(0.3f);
    }
  };
  tapTwice("Select troops");
  EXPECT_THAT(SelectedIds(), ElementsAre(tank->Id()));
  // Gives a mistaken "Stop" time to take effect before the queue is checked.
  Pass(0.5f);
  EXPECT_FALSE(ActorManager::Instance()->ExeQueueData().IsEmpty()) << "\"Stop\" lies there now";
  tapTwice("Attack");
  EXPECT_TRUE(Shows("Cancel")) << "the ground below the button isn't meant";
  Pass(0.5f);
  tapTwice("Cancel");
  // This is the question that "Disband" asks, which a second tap on the returning bar could set
  // off.
  EXPECT_FALSE(Shows(Localization::Get("FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM")));
  EXPECT_THAT(SelectedIds(), ElementsAre(tank->Id()));
}

TEST_F(SelectionTest, ASecondTapDoesNotHitWhatComesUpWithTheSelection) {
  const auto tank = Stage({.kind = Kind::SHERMAN}).front();
  // Halfway between the two, so that both the tank and the capital are on the map.
  LookAt(Lerp(origin, Capital(), 0.5f), 1);
  const MapObjId capital = PlayerManager::Instance()->GetCapitalCityAttr()->id;
  Wait([&] { return static_cast<bool>(ActorManager::Instance()->TryGetActor(capital)); });
  // Finds out where a button appears when the actor is selected, lets go, and moves the view until
  // the actor lies under that very spot. The first tap then selects the actor and the second would
  // hit the button.
  const auto tapTwiceBelow = [&](const Ref<Actor>& actor, const char* button) {
    Select(std::vector{actor});
    Frame(2);
    const Vec2 place = PixelsOf(*World::Current().First<UIManager>()->GetObject().FindDeep(button));
    Selector::Instance()->ClearSelection();
    // Taps count y from the top, this call from the bottom: with a height of 720, a y of 100
    // becomes 620.
    const Vec3 ground = Eye().ScreenToGroundPoint({place.x, static_cast<float>(height) - place.y});
    // Moves the view by the way from the ground point to the actor. If the point is at x = 10 and
    // the actor at x = 50, the view goes 40 further and the actor takes the point's place on the
    // screen.
    LookAt(Eye().TargetLogicPos() + actor->TransformPosLogic() - ground, 1);
    for (int i = 0; i < 2; ++i) {
      TapAtOnce(place);
      Pass(0.3f);
    }
    EXPECT_THAT(SelectedIds(), ElementsAre(actor->Id()));
  };
  tapTwiceBelow(tank, "btnChangeState");
  EXPECT_FALSE(PanelExecuteQueue::Instance()->IsSettingQueue());
  tapTwiceBelow(ActorManager::Instance()->TryGetActor(capital), "btRoleDetail");
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(SelectionTest, APlacesBadgeIsTappedBeforeTheChipsThatItCovers) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .middle = {{Capital().x, Capital().z}}}).front();
  LookAt(Capital(), 2);
  // The test is about chips in a pile, so it makes no sense before the tank has become one.
  ASSERT_TRUE(Wait([&] { return tank->PileUp(); }));
  Pass(1);
  Ref<Actor> city;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (actor->IsMy() && actor->IsCenterBuilding()) city = actor;
  }
  const Vec2 badge = PixelsOf(city->CurrentPresenter()->GetObject().FindDeep("icon")->WorldPosition());
  // The badge wins the first tap; further taps on the same spot go on to the tank and back to the
  // city.
  for (const auto& expected : {city, tank, city}) {
    Tap(badge);
    Pass(0.4f);
    EXPECT_THAT(SelectedIds(), ElementsAre(expected->Id())) << "taps go round";
  }
}

TEST_F(SelectionTest, PlotsWithoutATownTellWhoseTheyAre) {
  const auto& starts = TerrainDatabase::SubAreaDis().terCampInfo;
  const auto centreOf = [](int32_t territory) {
    const auto& centre = TerrainDatabase::Map()._slots.At(territory).centerBuilding;
    return Vec3{static_cast<float>(centre.x), 0, static_cast<float>(centre.y)};
  };
  const auto isFree = [&](const auto& start) {
    return !FrontierLoader::Instance()->FreeStartAt(centreOf(start.first)).empty();
  };
  const auto free = std::ranges::find_if(starts, isFree);
  // Guards the dereference below in case no start is free.
  ASSERT_NE(free, starts.end());
  // The player's own capital is taken, which is told by an empty name.
  EXPECT_EQ(FrontierLoader::Instance()->FreeStartAt(Capital()), "");
  // Moving the origin makes the following taps relative to the centre of the free territory.
  origin = centreOf((*free).first);
  LookAt(origin, 0);
  TapAt({-80, -27});
  EXPECT_TRUE(Shows(Format("{0} is kept for a commander who joins later. It can't be captured.",
                           FrontierLoader::Instance()->FreeStartAt(origin))));
  Picture("command_free_start");
}

TEST_F(SelectionTest, TheGroundBesideATownIsNotTheTown) {
  origin = Capital();
  LookAt(origin, 0);
  // This is about 60 from the centre, the next tap 85, so the edge of the town is expected between
  // them.
  TapAt({-45, 40});
  EXPECT_THAT(SelectedIds(), SizeIs(1)) << "a corner within its hedge";
  TapAt({-85, 0});
  EXPECT_THAT(SelectedIds(), IsEmpty());
}

TEST_F(SelectionTest, ABuildingIsNotMistakenForItsNeighbour) {
  origin = Capital();
  LookAt(origin, 1);
  std::vector<Ref<Actor>> buildings;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (actor->IsSubBuilding() && actor->IsMy()) buildings.push_back(actor);
  }
  EXPECT_THAT(buildings, SizeIs(testing::Ge(3)));
  // The second round repeats the taps after all buildings have been selected once, so an earlier
  // choice must not influence a later one.
  for (int round = 0; round < 2; ++round) {
    for (const auto& building : buildings) {
      TapOn(building);
      EXPECT_THAT(SelectedIds(), ElementsAre(building->Id()));
    }
  }
}

TEST_F(SelectionTest, ABoxTakesWhatIsInsideWhicheverWayItIsDrawn) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 3, .offset = {-40, 0}});
  Stage({.kind = Kind::SHERMAN, .offset = {80, 0}});
  for (const float way : {1.0f, -1.0f}) {
    TapAt({30, 50});
    // Way 1 draws from {-90, 45} to {10, -45}, way -1 the same box backwards. The three tanks
    // around x = -40 are inside, the one at x = 80 is not.
    Box({-40 - 50 * way, 45 * way}, {-40 + 50 * way, -45 * way});
    EXPECT_THAT(SelectedIds(), UnorderedElementsAreArray(IdsOf(tanks)));
    // Drawing a box must not move the view along.
    EXPECT_EQ(Eye().TargetLogicPos(), origin);
  }
  Box({20, 60}, {50, 40});
  EXPECT_THAT(SelectedIds(), SizeIs(3)) << "an empty box changes nothing";
  // The finger is lifted without having moved, so the next drag has to move the view again and not
  // continue a box.
  Hold(PixelsOf(At({30, 50})), 0.5f);
  Drag(PixelsOf(At({30, 50})), PixelsOf(At({-30, 50})));
  EXPECT_NE(Eye().TargetLogicPos(), origin) << "a box that was never drawn open is gone";
}

TEST_F(SelectionTest, ADoubleTapTakesAllOfAKindWhoAttackTogetherAndStop) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 3, .offset = {-80, 0}});
  Stage({.kind = Kind::RIFLEMEN, .offset = {-80, 55}});
  const auto foe =
      Stage({.kind = Kind::RIFLEMEN, .side = server::Side::Enemy, .offset = {30, 0}, .isTough = true}).front();
  DoubleTap(PixelsOf(tanks.front()->TransformPosLogic()));
  Pass(0.4f);
  EXPECT_THAT(SelectedIds(), UnorderedElementsAreArray(IdsOf(tanks)));

  TapCommand("Attack");
  TapAtOnce(PixelsOf(foe->TransformPosLogic()));
  Pass(0.35f);
  EXPECT_TRUE(foe->GetObject().Find("target_jingong_02(Clone)"));
  Picture("command_attack");
  // A troop without orders has no entry in the queue data, hence the check for null before its
  // first target is read.
  const auto hunts = [&](const Ref<Actor>& tank) {
    const auto* queue = ActorManager::Instance()->ExeQueueData().Find(tank->Id());
    return queue && queue->First().targetId == foe->Id();
  };
  Wait([&] { return std::ranges::all_of(tanks, hunts); });
  // The attack has left all three tanks selected, so one tap stops them together.
  TapCommand("Stop");
  Wait([&] { return std::ranges::none_of(tanks, hunts); });
}

TEST_F(SelectionTest, TheTargetOfTheSelectedTroopIsMarked) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-20, 0}, .isTough = true}).front();
  const auto foe =
      Stage({.kind = Kind::SHERMAN, .side = server::Side::Enemy, .offset = {20, 0}, .isTough = true}).front();
  Select(tank);
  const auto isMarked = [](const Ref<Actor>& actor) {
    return static_cast<bool>(actor->GetObject().Find("target_gongji"));
  };
  Wait([&] { return isMarked(foe); });
  Picture("command_target");
  // The second enemy appears only after the first has been marked, which leaves no doubt about the
  // first target.
  const auto next =
      Stage({.kind = Kind::SHERMAN, .side = server::Side::Enemy, .offset = {0, 30}, .isTough = true}).front();
  Kill(foe);
  EXPECT_TRUE(Wait([&] { return isMarked(next); })) << "the mark goes on with the tank";
  Select(next);
  // The mark belongs to the target of the selected troop, so it goes when the selection passes to
  // the enemy.
  EXPECT_FALSE(isMarked(next));
  EXPECT_THAT(Offered(), IsEmpty());
}

TEST_F(SelectionTest, APileOfChipsIsOrderedAsOne) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 4, .spacing = 10});
  LookAt(origin, 2);
  Wait([&] { return std::ranges::all_of(tanks, [](auto& tank) { return tank->PileUp(); }); });
  Pass(1);
  TapOn(tanks.front());
  EXPECT_THAT(SelectedIds(), UnorderedElementsAreArray(IdsOf(tanks)));
  TapCommand("Move");
  TapAt({90, 0});
  // There is one entry for each troop with orders: four tanks, four entries, though one chip was
  // tapped.
  Wait([&] { return ActorManager::Instance()->ExeQueueData().Size() == tanks.size(); });
}

TEST_F(SelectionTest, WhoCombinesTroopsOfAPileIsToldOfPicturesOnlyWhereThereAreSome) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 3, .spacing = 10});
  LookAt(origin, 2);
  Wait([&] { return std::ranges::all_of(tanks, [](auto& tank) { return tank->PileUp(); }); });
  Pass(1);
  // The same pile is tapped both times; the text depends on whether one tank or the whole pile was
  // selected before.
  for (const auto& [selected, text] :
       {std::pair{std::vector{tanks.front()}, "COMBINE_PILE_UNSELECTED"}, std::pair{tanks, "COMBINE_PILE"}}) {
    Select(selected);
    TapCommand("Combine");
    TapOn(tanks.front());
    EXPECT_TRUE(WaitFor(Localization::Get(text)));
    Tap("Cancel");
  }
}

TEST_F(SelectionTest, SeveralKindsGetWhatTheyHaveInCommon) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-40, 0}}).front();
  const auto gun = Stage({.kind = Kind::FIELD_GUN, .offset = {40, 0}}).front();
  Select(tank);
  EXPECT_THAT(Offered(), ElementsAre("Move", "Attack", "Hold", "Stop", "Capture", "Enter", "Assault", "Split",
                                     "Combine", "Disband"));
  Select({tank, gun});
  // "Assault", "Split" and "Combine" drop out because the gun lacks them, and the gun's own "Dig
  // in" is missing because the tank lacks it. The rest keeps its order.
  EXPECT_THAT(Offered(), ElementsAre("Move", "Attack", "Hold", "Stop", "Capture", "Enter", "Disband"));
}

TEST_F(SelectionTest, ACommandWaitsForTheMapUntilItIsCancelledOrReplaced) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 2, .spacing = 60});
  Select(tanks[0]);
  TapCommand("Move");
  PickInfo fromList = PickInfo::Of(*tanks[1]);
  // Marks the pick as coming from a list, which a command that waits for a place must not accept
  // as its goal.
  fromList._pickedInScene = false;
  Selector::Instance()->SetSingleSelection(fromList);
  Tap(PixelsOf(LabelOf("Move: where to?")->GetObject()));
  EXPECT_TRUE(Shows("Move: where to?")) << "neither a list nor the strip itself is a place on the map";

  // A new command takes the place of the waiting one without a "Cancel" in between.
  CommandManager::Instance()->InvokeCmd(ExecuteListBean::Hold);
  WaitFor("Hold: which place?");
  Tap("Cancel");
  Select(tanks[1]);
  TapCommand("Move");
  tanks[0]->SetExposed(false);  // as right after a zoom
  Selector::Instance()->SelectAllVisibleTroops();
  EXPECT_THAT(SelectedIds(), SizeIs(2)) << "the button selects, and names no place";
  Stage({.kind = Kind::RIFLEMEN, .offset = {0, 55}});  // the server has had its turn
  EXPECT_TRUE(ActorManager::Instance()->ExeQueueData().IsEmpty());
}

TEST_F(SelectionTest, AnOrderRightAfterAGroupWasCalledIsNotForTheFormerTroop) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 2, .spacing = 60});
  SocketWorker::Send<ls::protocol::globallist::ArmyListArmyToGroupReq>({.id = tanks[1]->Id(), .group = 2});
  Select(tanks[0]);
  ASSERT_THAT(Offered(), Contains("Disband"));
  // Measured now, while the bar still belongs to the first tank.
  const Vec2 disband = PixelsOf(LabelOf("Disband")->GetObject());
  // The delay opens a gap of half a second in which the group has been called but isn't selected
  // yet. The tap on "Disband" falls into it.
  server->Break("ArmyListGroupArmyListReq", {.delay = std::chrono::milliseconds(500)});
  TapAtOnce(PixelsOf(*PanelCityAndTroopList::Instance()->GetObject().FindDeep("quickGroups")->Find("2")));
  TapAtOnce(disband);
  EXPECT_TRUE(Wait([&] { return SelectedIds() == std::vector{tanks[1]->Id()}; }));
  // A question here would mean that the first tank was about to be disbanded.
  EXPECT_FALSE(UIManager::Popuping());
  server->Mend();
}

TEST_F(SelectionTest, AllInViewLeavesOutWhomTheTopBarHides) {
  const auto height = [this](float z) { return TerrainCamera::Instance()->LogicPosToScreen(At({0, z})).y; };
  const float edge = World::Current().Service<Screen>().PixelSize().y;
  // Goes up the map in steps of 1 until the place is less than 20 pixels below the upper edge of
  // the screen, where the bar covers it.
  float top = 0;
  while (height(top) < edge - 20) top += 1;
  const auto hidden = Stage({.kind = Kind::SHERMAN, .offset = {0, top}}).front();
  const auto seen = Stage({.kind = Kind::SHERMAN}).front();
  // The last step could have gone past the edge; the troop would then be out of view and not
  // merely covered.
  ASSERT_LT(height(top), edge);
  Tap("Select troops");
  EXPECT_TRUE(Wait([&] { return seen->IsSelected(); }));
  EXPECT_FALSE(hidden->IsSelected());
}

TEST_F(SelectionTest, NeitherTheListOfTheSelectedNorASecondTapIsMeantForACommand) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 3, .spacing = 30});
  Select(tanks);
  TapCommand("Move");
  const auto item = World::Current().First<PickInfoGroupItem>();
  const Vec2 at = PixelsOf(item->GetObject());
  // Outside a command, the tap would narrow the selection down and the upward drag would leave a
  // troop out.
  Tap(&item->GetObject());
  Drag(at, at - Vec2{0, 120});
  EXPECT_TRUE(Shows("Move: where to?"));
  EXPECT_FALSE(Shows("Tap to narrow down, drag up to leave out"));
  EXPECT_THAT(SelectedIds(), SizeIs(3));
  Tap("Cancel");
  EXPECT_TRUE(Wait([] { return Shows("Tap to narrow down, drag up to leave out"); }));

  Select(tanks[0]);
  TapCommand("Hold");
  // The first tap names the place to hold; the second must not pick all tanks, as a double tap
  // otherwise does.
  DoubleTap(PixelsOf(At({0, 50})));
  Pass(0.4f);
  EXPECT_THAT(SelectedIds(), ElementsAre(tanks[0]->Id()));
  Wait([] { return !ActorManager::Instance()->ExeQueueData().IsEmpty(); });
  EXPECT_THAT(ActorManager::Instance()->ExeQueueData(), SizeIs(1)) << "only the one that was ordered";

  TapCommand("Move");
  const Vec2 target = PixelsOf(At({0, 50}));
  Pass(0.5f);
  TapAtOnce(target);
  // Too slow for a double tap, but still soon enough after the order to be ignored.
  Pass(0.35f);
  TapAtOnce(target);
  EXPECT_THAT(SelectedIds(), ElementsAre(tanks[0]->Id())) << "a slow second click lets go of nobody";
}

TEST_F(SelectionTest, ACommandGoesOnWithTheSurvivorsAndEndsWithTheLast) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-40, 0}}).front();
  const auto gun = Stage({.kind = Kind::FIELD_GUN, .offset = {40, 0}}).front();
  Select({gun, tank});
  TapCommand("Move");
  Kill(gun);
  EXPECT_TRUE(Shows("Move: where to?"));
  TapAt({0, 40});
  // "Assault" wasn't offered while the gun was selected as well, so it shows that the bar has been
  // renewed.
  EXPECT_THAT(Offered(), Contains("Assault")) << "the bar is the survivor's now";

  TapCommand("Disband");
  ASSERT_TRUE(WaitFor(Localization::Get("FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM")));
  Kill(tank);
  Frame();
  EXPECT_FALSE(Shows(Localization::Get("FORM_TROOP_DISSOLVE_DOUBLE_CONFIRM")));
  EXPECT_FALSE(Bar());
  // Having nobody selected doesn't mean an empty list: one selection without an id remains.
  ASSERT_THAT(Selector::Instance()->Selections(), SizeIs(1));
  EXPECT_FALSE(Selector::Instance()->ActiveSelection()->_id);
}

TEST_F(SelectionTest, ATroopIsLetGoOfWhenItDiesInViewOrOutOfIt) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 3, .spacing = 40});
  const std::vector<MapObjId> ids = IdsOf(tanks);
  // Defeats the troop instead of removing it, so its actor stays on the map for a while. It goes
  // by id because the second one has no actor any more when its turn comes.
  const auto beat = [&](size_t index) {
    OnServer([&](server::Commander& player) { server::Beat(*player.battle.Find(ids[index]), nullptr); });
  };
  Select(tanks);
  const auto wait = [&](size_t left) { return Wait([left] { return SelectedIds().size() == left; }); };
  beat(0);
  EXPECT_TRUE(wait(2));
  const auto fallen = ActorManager::Instance()->TryGetActor(ids[0]);
  EXPECT_TRUE(fallen && !fallen->IsSelected()) << "before it has gone from the map";
  // Looks 1500 to the side with more room: right if x is below 2000, otherwise left, so 3000 leads
  // to 1500.
  LookAt(origin + Vec3{origin.x < 2000 ? 1500.0f : -1500.0f, 0, 0}, 0);
  // From here on the news of the death can't come through an actor and has to reach the selection
  // by another way.
  Wait([&] { return !ActorManager::Instance()->TryGetActor(ids[1]); });
  beat(1);
  EXPECT_TRUE(wait(1));
  EXPECT_THAT(SelectedIds(), ElementsAre(ids[2]));
}

TEST_F(SelectionTest, APileShowsItsNumbersAndOrdersAlsoFromAfar) {
  const auto tanks = Stage({.kind = Kind::SHERMAN, .troops = 2, .size = 30, .spacing = 10});
  LookAt(origin, 2);
  Wait([&] { return std::ranges::all_of(tanks, [](auto& tank) { return tank->PileUp(); }); });
  Pass(1);
  TapOn(tanks.front());
  EXPECT_THAT(SelectedIds(), SizeIs(2));
  TapCommand("Move");
  TapAt({90, 0});
  Wait([&] { return ActorManager::Instance()->ExeQueueData().Size() == 2; });
  const MapObjId id = tanks.front()->Id();
  LookAt(origin + Vec3{origin.x < 2000 ? 1500.0f : -1500.0f, 0, 0}, 0);
  Wait([&] { return !ActorManager::Instance()->TryGetActor(id); });
  // The size given to the tanks must still be readable after their actors have left the map.
  EXPECT_TRUE(Shows("30"));
  Picture("command_from_afar");
}

TEST_F(SelectionTest, WhatIsOutOfViewIsKeptCurrentAndTakesOrders) {
  const auto gun = Stage({.kind = Kind::FIELD_GUN}).front();
  const MapObjId id = gun->Id();
  Select(gun);
  LookAt(origin + Vec3{origin.x < 2000 ? 1500.0f : -1500.0f, 0, 0}, 0);
  Wait([&] { return !ActorManager::Instance()->TryGetActor(id); });
  TapCommand("Dig in");
  // The order was given without an actor. "Pack up" in the bar shows that it was carried out and
  // that the selection learned of it.
  Wait([&] { return std::ranges::count(Offered(), "Pack up") > 0; });
}

}  // namespace
}  // namespace kx
