/*
 * Plays through the drawers of cities and troops and the panel of marks as a player would, by taps
 * and keys, and checks what is shown, what is selected and where the camera looks. Most tests
 * enter a battle on the test server and then wait for its answers. Where an answer must be late,
 * foreign or rare, Push hands the client a made-up one or the server is told to break. The sorting
 * is tested on lists built by hand.
 */
#include "base/format.hpp"
#include "base/text.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/hud/lists/PanelCityAndTroopList.hpp"
#include "battlefield/hud/lists/listed.hpp"
#include "battlefield/hud/marks/PanelMarkPoints.hpp"
#include "mission/guide/guide_map.hpp"
#include "resources/Localization.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "tests/battlefield/hud/hud.hpp"
#include "ui/boxes/PanelErrMsgZone.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {
namespace {

using namespace ls::protocol::globallist;

struct ListsTest : HudTest {
  static Ref<Object> Drawer(std::string_view name) {
    return PanelCityAndTroopList::Instance()->GetObject().FindDeep(name);
  }
  // A list that is hidden counts as having no lines, even if some are left in it. So waiting for a
  // line also waits for its list to open.
  static Ref<Object> Line(std::string_view list, int index) {
    const auto lines = Drawer(list);
    return lines->IsActive() ? lines->Get<PanelScrollView>()->Find(index) : nullptr;
  }
  /// Waits until the list has that line.
  Ref<Object> Await(std::string_view list, int index = 0) {
    Wait([&] { return static_cast<bool>(Line(list, index)); });
    // Looked up again after the wait, so this is null if the line never came.
    return Line(list, index);
  }
};

TEST_F(ListsTest, LeadToEveryBuilding) {
  ASSERT_TRUE(EnterBattle());
  // Starts 900 away from the capital, so that the wait for the camera below proves that the tap
  // moved it.
  LookAt(Capital() + Vec3{900, 0, 0}, 0);
  Tap("Forces");
  Tap("Cities");
  Tap(Await("areas"));
  ASSERT_TRUE(WaitForCamera(Capital()));
  EXPECT_EQ(Selected().front()._id->instance, Player()._capitalId);
  Picture("list_areas");

  // Each btn_show leads one level down: from the areas to the centres of one, then to the annexes
  // of a centre. Tapping a line itself selects and moves the camera.
  Tap(Await("areas")->FindDeep("btn_show"));
  Tap(Await("centres")->FindDeep("btn_show"));
  Tap(Await("annexes", 1));
  EXPECT_TRUE(ActorKinds::IsSubBuildingTp(Selected().front()._armyType));
  EXPECT_TRUE(WaitForCamera(Selected().front()._logicPos));
  Picture("list_annexes");

  // Annexes of another centre aren't taken for these, and a centre that is lost leads back.
  Push<CityListAnnexeRes>({.id = {1, 2}, .builds = {{.weapType = Kind::CITY, .name = "Elsewhere"}}});
  EXPECT_FALSE(Shows("Elsewhere Lv.0"));
  // An area list without the city whose annexes are open, only with another one, so the drawer has
  // to go back to the areas.
  const CityListArea other{CityListArea::City, {{.id = {1, 2}, .weapType = Kind::CITY, .name = "Elsewhere"}}};
  Push<CityListAreaRes>({{other}});
  EXPECT_TRUE(Drawer("areas")->IsActive()) << "the next city doesn't open in the place of one that is lost";
  Push<CityListAreaRes>({});
  EXPECT_TRUE(Shows("Nothing here yet."));

  Tap(Vec2{700, 200});
  EXPECT_FALSE(PanelCityAndTroopList::Instance()->IsShown());
}

TEST_F(ListsTest, PutTroopsIntoAGroupAndRecallIt) {
  ASSERT_TRUE(EnterBattle());
  Tap("Forces");
  // Index 3 needs four troops in the list; the loop below counts on there being no more.
  Tap(Await("troops", 3));
  ASSERT_EQ(Selected().size(), 1u);
  EXPECT_TRUE(WaitForCamera(Selected().front()._logicPos));
  Picture("list_troops");

  for (const int last : {3, 2}) {
    Tap(Line("troops", 0)->FindDeep("btn_group_add"));
    Tap(Vec2{700, 200});  // the drawer stays while it asks
    Picture("list_choice");
    Key("Escape");
    EXPECT_FALSE(Drawer("grid_groups")->IsActive());
    // Opened a second time, as Escape has closed the choice without assigning anything.
    Tap(Line("troops", 0)->FindDeep("btn_group_add"));
    Tap(Drawer("grid_groups")->FindDeep("2"));
    ASSERT_TRUE(Wait([&] { return !Line("troops", last); }));
  }
  Tap(Beside("Unassigned", "btn_show"));
  Tap("3rd Group");
  EXPECT_TRUE(WaitFor("Group 3 has no troops."));
  Picture("list_groups");

  Tap(Drawer("Close"));
  Selector::Instance()->ClearSelection();
  // Nothing was put into group 3, so its quick button is gray.
  EXPECT_EQ(Drawer("quickGroups")->Find("3/Sprite")->Get<SpriteWidget>()->SpriteName(), "icon_team_gray");
  const Vec3 home = TerrainCamera::Instance()->TargetLogicPos();
  // Moves the view so far off that none of the player's units has an actor left. The recall then
  // can't take its picks from the actors and has to use what the server tells.
  TerrainCamera::Instance()->LookAtLogicPosImmediate(home + Vec3{0, 0, -2500});
  ASSERT_TRUE(Wait([] {
    return std::ranges::none_of(ActorManager::Instance()->Actors(),
                                [](const auto& entry) { return entry.second->IsMy(); });
  }));
  Pass(1);
  TapAtOnce(PixelsOf(*Drawer("quickGroups")->Find("2")));
  // The id -1 isn't that of the group just tapped, so this answer must select nothing. The two
  // troops put into group 2 are selected only when the server's own answer comes.
  Push<ArmyListGroupArmyListRes>(
      {.id = -1, .armies = {{.id = {1, 2}, .weapType = Kind::SHERMAN}}});  // for somebody else
  EXPECT_FALSE(IsAnythingSelected());
  EXPECT_TRUE(Wait([] { return Selected().size() == 2; }));
  for (const PickInfo& pick : Selected()) EXPECT_GT(pick._hp, 0) << "the staff reckons with troops out of view, too";
  Pass(1);
  Picture("list_recalled");

  Tap("Forces");
  Await("troops");
  Tap(Beside("Unassigned", "btn_show"));
  WaitFor("2nd Group");
  Tap(Beside("2nd Group", "btn_show"));
  Tap(Await("troops", 1)->FindDeep("btn_group_remove"));
  EXPECT_TRUE(Wait([] { return !Line("troops", 1); }));
}

TEST_F(ListsTest, TheWheelOverADrawerLeavesTheMapAlone) {
  ASSERT_TRUE(EnterBattle());
  // Taken once, and each check measures from here, not from the check before. After a zoom that
  // works every later check would be true, so the one that expects it comes last.
  const Vec3 eye = Eye().GetObject().WorldPosition();
  const auto isZoomedBy = [&](Vec2 place) {
    Wheel(place, -5);
    Pass(0.5f);
    return (Eye().GetObject().WorldPosition() - eye).Length() > 1;
  };
  Tap("Forces");
  Await("troops");
  Tap(Beside("Unassigned", "btn_show"));
  ASSERT_TRUE(WaitFor("1st Group"));
  EXPECT_FALSE(isZoomedBy(PixelsOf(LabelOf("1st Group")->GetObject())));
  Tap(Drawer("Close"));
  Pass(1);
  Tap("Policy");
  ASSERT_TRUE(WaitFor("Scrap drive"));
  Pass(0.5f);
  EXPECT_FALSE(isZoomedBy(PixelsOf(LabelOf("Scrap drive")->GetObject())));
  // The same turn of the wheel over the open map does zoom, which shows that the two checks above
  // didn't pass just because the wheel did nothing.
  EXPECT_TRUE(isZoomedBy({400, 300}));
}

TEST_F(ListsTest, TheFallenLeaveTheOpenList) {
  ASSERT_TRUE(EnterBattle());
  Tap("Forces");
  Tap(Await("troops", 3));
  // Copied before the next tap, which changes the selection it is read from.
  const MapObjId id = *Selected().front()._id;
  Tap(Line("troops", 0));
  OnServer([&](server::Commander& player) { player.battle.Remove(*player.battle.Find(id)); });
  // The lines below a removed one move up, so it is the last index that becomes empty, whichever
  // troop fell.
  EXPECT_TRUE(Wait([] { return !Line("troops", 3); }));
}

TEST_F(ListsTest, WhatWasOpenedStaysOpenWhenOtherDistrictsAreWonAndClosesWithItsLoss) {
  ASSERT_TRUE(EnterBattle());
  MapObjId district;
  // Gives the player the last unit of this kind that has no owner, and notes its id in district.
  // The map must hold at least one such unit.
  const auto win = [&](int32_t kind) {
    OnServer([&](server::Commander& player) {
      server::Unit* won = nullptr;
      player.battle.ForEachUnit([&](server::Unit& unit) {
        if (unit.kind.id == kind && !unit.Owner()) won = &unit;
      });
      server::HandOver(*won, player.id);
      district = won->Id();
    });
  };
  const auto open = [&] {
    Tap("Forces");
    Tap("Cities");
    Pass(1);
  };
  const auto close = [&] {
    Tap(Vec2{700, 200});
    Pass(1);
  };
  win(Kind::RESOURCE_DISTRICT);
  // Kept apart, since the next win overwrites district with the id of the village.
  const MapObjId opened = district;
  open();
  Tap(Await("areas")->FindDeep("btn_show"));
  Tap(Await("centres", 1)->FindDeep("btn_show"));
  ASSERT_TRUE(Await("annexes"));
  close();

  win(Kind::VILLAGE);
  // Upgraded while the drawer is closed. Finding Lv.2 after it opens again shows both that the
  // same district is still open and that its annexes were fetched anew.
  OnServer([&](server::Commander& player) { server::AnnexesOf(*player.battle.Find(opened)).front()->SetLevel(2); });
  open();
  EXPECT_TRUE(Wait([] {
    const auto isUpgraded = [](const std::string& text) { return text.find("Lv.2") != std::string::npos; };
    return std::ranges::any_of(ShownTexts(Drawer("annexes")), isUpgraded);
  }));
  Picture("list_district");
  close();

  // With the district gone its annexes can't stay open: the drawer falls back to the centres, and
  // no error message may appear.
  OnServer([&](server::Commander& player) { server::HandOver(*player.battle.Find(opened), server::VILLAGERS); });
  open();
  EXPECT_TRUE(Wait([] { return Drawer("centres")->IsActive(); }));
  Picture("list_district_lost");
  EXPECT_FALSE(PanelErrMsgZone::IsShowing());
}

TEST_F(ListsTest, GiveARunningCommandItsTarget) {
  ASSERT_TRUE(EnterBattle());
  Tap("Forces");
  Tap(Await("troops"));
  const PickInfo first = Selected().at(0);
  ASSERT_TRUE(WaitForCamera(first._logicPos));
  // Stands in for a command that waits for a target. It notes the first pick and skips the event,
  // which keeps the pick from being handled as an ordinary selection.
  struct Command : Referable {
    void OnSelecting(const Selector::Picks& picks, Selector::EventBroadcast& offer) {
      target = picks.front();
      offer.SkipEvent();
    }
    PickInfo target;
  } command;
  Selector::Instance()->OnSelecting.Add(&command, &Command::OnSelecting);
  Tap(Line("troops", 3));
  // Long enough for a camera that had wrongly set off to have left the first troop, which the last
  // check would notice.
  Pass(1.5f);
  EXPECT_TRUE(command.target._id && command.target._id != first._id);
  EXPECT_LT((Eye().TargetLogicPos() - first._logicPos).Length(), 1);
}

TEST_F(ListsTest, CarriedTroopsAreFoundButNotSelected) {
  width = 1024, height = 768, language = "tc";
  ASSERT_TRUE(EnterBattle());
  // Found by its name, as the labels are in another language here.
  Tap(Hud("btTroop"));
  Await("troops");
  const Vec3 place = Capital() + Vec3{300, 0, 0};
  // A troop inside a transport: its line shows the carrier's name in brackets, and tapping it
  // moves the camera to the given place but selects nothing.
  const ArmyState aboard{ArmyState::Loading, {ArmyShowInfo::BeLoading, "Dakota", true, true, true}};
  const GroupArmy carried{{1, 2}, Kind::SHERMAN, "Tanks", 3, {place.x, place.z}, 1, 0, aboard, 40};
  Push<ArmyListGroupArmyListRes>({0, {carried}});
  EXPECT_TRUE(Shows("【Dakota】"));
  Tap(Line("troops", 0));
  EXPECT_TRUE(WaitForCamera(place));
  EXPECT_FALSE(IsAnythingSelected());
  Picture("list_carried");

  // The unit with number 2 now enters the map by itself, so it can't be aboard any longer, and its
  // line has to drop the carrier's name.
  Push<client::protocol::MoveToEnter>({.enterList = {{.id = {GameLobbyManager::EnterBattleData.roleId, 2}}}});
  EXPECT_TRUE(Wait([] { return !Shows("【Dakota】"); })) << "he is outside";
}

TEST_F(ListsTest, AGroupIsSelectedWithoutThoseInside) {
  ASSERT_TRUE(EnterBattle());
  Tap("Forces");
  Await("troops");
  Tap(Beside("Unassigned", "btn_show"));
  const auto troop = FirstActorWhere([](const Actor& actor) { return actor.IsMy() && actor.IsTroop(); });
  // Built from an actor that is on the map, so it can be selected; the other one is marked as
  // being carried and must be left out.
  const GroupArmy free{.id = troop->Id(), .weapType = troop->WeaponType(), .num = 12};
  GroupArmy carried{.id = {1, 3}, .weapType = Kind::SHERMAN, .num = 12};
  carried.armyState.show.type = ArmyShowInfo::BeLoading;
  const auto tapGroup = [this] {
    Pass(1);
    TapAtOnce(PixelsOf(LabelOf("3rd Group")->GetObject()));
  };
  // First the group has only the carried troop and nothing is selected, then both, and just the
  // free one is.
  tapGroup();
  Push<ArmyListGroupArmyListRes>({.id = 3, .armies = {carried}});
  EXPECT_FALSE(IsAnythingSelected());
  tapGroup();
  Push<ArmyListGroupArmyListRes>({.id = 3, .armies = {free, carried}});
  EXPECT_EQ(Selected().size(), 1u);
}

TEST_F(ListsTest, HaveTheirOrder) {
  ASSERT_TRUE(EnterBattle());
  const auto troop = [](int32_t id, int32_t kind, int32_t level, int32_t officer) {
    return GroupArmy{.id = {1, id}, .weapType = kind, .level = level, .officer = officer};
  };
  // Each id is the place expected after sorting. Kind decides first, so the ILLUSTRIOUS comes last
  // in spite of level 9. Within SHERMAN the higher level leads (1), then the higher officer: 7, 3
  // and 0 give places 2, 3 and 4.
  List<GroupArmy> troops{troop(6, Kind::ILLUSTRIOUS, 9, 0), troop(4, Kind::SHERMAN, 1, 0),
                         troop(5, Kind::STORCH, 1, 0),      troop(2, Kind::SHERMAN, 1, 7),
                         troop(3, Kind::SHERMAN, 1, 3),     troop(1, Kind::SHERMAN, 2, 0),
                         troop(0, Kind::RIFLEMEN, 1, 0)};
  listed::Sort(troops);
  for (int32_t i = 0; i < std::ssize(troops); ++i) EXPECT_EQ(troops[i].id.instance, i);

  const auto city = [](int32_t id) {
    return CityListArea{CityListArea::City, {{.id = {1, id}, .weapType = Kind::CITY}}};
  };
  // Cities come first, by id, so 4 goes before 9; then NoOwner, then Gang.
  List<CityListArea> areas{{CityListArea::Gang}, city(9), {CityListArea::NoOwner}, city(4)};
  listed::Sort(areas);
  EXPECT_EQ(areas[0].centers[0].id.instance, 4);
  EXPECT_EQ(areas[2].type, CityListArea::NoOwner);
  EXPECT_EQ(areas[3].type, CityListArea::Gang);
}

struct MarksTest : HudTest {
  static Ref<Object> Marks(std::string_view section, std::string_view path) {
    return PanelMarkPoints::Instance()->GetObject().FindDeep(section)->Find(path);
  }
  bool WaitUntilClosed() {
    return Wait([] { return !UIManager::Popuping(); });
  }
};

TEST_F(MarksTest, AreSetFollowedChangedAndDeleted) {
  ASSERT_TRUE(EnterBattle());
  const Vec3 ford = Capital() + Vec3{700, 0, 300};
  // A new mark takes the place the camera looks at, which is why the view is moved away later and
  // the tap on the mark must bring it back here.
  LookAt(ford, 0);
  Tap("Marks");
  Tap(Marks("gang", "add"));
  EXPECT_TRUE(Shows("Join an alliance first."));
  Tap(Marks("personal", "add"));
  Picture("mark_new");
  Tap(InPopup("name"));
  Key("Left Ctrl+A");
  Key("Backspace");
  Tap("Add mark");  // not without a name
  Tap(InPopup("name"));
  Type("River ford to the north");
  Tap("Enemy");
  // The second tap comes while the first is being handled and must not set another mark; the count
  // below would be 2/20.
  DoubleTap(PixelsOf(LabelOf("Add mark")->GetObject()));
  ASSERT_TRUE(WaitUntilClosed());
  EXPECT_TRUE(Shows("1/20")) << "one mark";

  // The server has kept it.
  Tap(Vec2{900, 200});
  LookAt(Capital(), 0);
  Tap("Marks");
  Tap("River ford");
  EXPECT_TRUE(WaitForCamera(ford));
  Picture("marks");

  Tap(Beside("River ford", "option"));
  EXPECT_TRUE(Shows("None"));
  Tap(InPopup("descShown")->Find("edit"));
  // Text that looks like a color code has to be shown as typed and not color what follows.
  Type("[ff0000]Two guns");
  Tap("Save");
  ASSERT_TRUE(WaitUntilClosed());
  Tap(Beside("River ford", "option"));
  EXPECT_TRUE(Shows(Verbatim("[ff0000]Two guns")));
  Picture("mark_detail");
  // An answer with retCode 1 reports a failure: the popup stays open and the mark stays counted
  // until the real deletion.
  Push<PointMarkDeleteRes>({.retCode = 1, .id = 1, .isGangMark = false});
  EXPECT_TRUE(UIManager::Popuping() && Shows("1/20"));
  Tap("Delete");
  ASSERT_TRUE(WaitUntilClosed());
  EXPECT_TRUE(Shows("0/20"));
}

TEST_F(MarksTest, AreListedAnewAfterALostAnswer) {
  ASSERT_TRUE(EnterBattle());
  // The server does add the mark, only its answer is lost. The client can't know that, so after
  // the time-out it has to ask for the list again, which then shows 1/20.
  server->Break("PointMarkAddReq", {.loss = server::Trouble::Loss::Answer});
  Tap("Marks");
  Tap(Marks("personal", "add"));
  Tap("Add mark");
  EXPECT_THAT(WaitForBox(), testing::HasSubstr(Localization::Get("ConnectError_WaitingTimeOut")));
  Key("Return");
  EXPECT_TRUE(WaitFor("1/20"));
  EXPECT_FALSE(UIManager::Popuping()) << "a second tap would set it twice";
}

TEST_F(MarksTest, ThoseOfTheAllianceKeepWhatAnotherMemberHasJustChanged) {
  ASSERT_TRUE(EnterBattle());
  const auto tell = [](const char* description) {
    Push<PointMarkRes>({{{.id = 1, .name = "Ford", .description = description}}});
  };
  // Keeps the server from answering with its own list, so that only the lists pushed by tell
  // arrive.
  server->Break("PointMarkReq", {.isSilent = true});
  Tap("Marks");
  tell("Two guns");
  Tap(Beside("Ford", "option"));
  Tap("Enemy");
  // Makes the messages sent appear in the log, where the check below looks for the revision.
  SocketWorker::IsTracing = true;
  Tap("Save");
  // Arrives after Save but before the revision goes out. Only the tag was changed here, so the
  // message must carry the new description and not "Two guns", with which the popup was opened.
  tell("Mined");
  const auto isKept = testing::ContainsRegex("Send.*PointMarkReviseReq.*Mined");
  EXPECT_TRUE(Wait([&] { return testing::Value(Logged(), isKept); }));
}

TEST_F(MarksTest, StandByTagAndEndAtTwenty) {
  ASSERT_TRUE(EnterBattle());
  Tap("Marks");
  Tap(Marks("gang", "header"));
  PointMarkRes::Data all;
  // Added from 20 down to 1, so the order shown can't be that of arrival. The tag is 3 - id % 3:
  // ids 2, 5 and 8 get 1, id 1 gets 2 and id 3 gets 3. Sorted by tag and then id, the list begins
  // with 2, 5, 8.
  for (int32_t id = 20; id >= 1; --id) all.marks.Add({id, Format("Mark {0}", id), 3 - id % 3, {}, "", false});
  // Has the same id as a personal mark. Deleting 1 with false must take the personal one and leave
  // this one counted.
  all.marks.Add({1, "Shared", 1, {}, "", true});
  Push<PointMarkRes>(all);
  EXPECT_FALSE(Marks("personal", "add")->IsActive());
  const auto names = ShownTexts(Marks("personal", "points"));
  EXPECT_THAT(std::vector(names.begin(), names.begin() + 3), testing::ElementsAre("Mark 2", "Mark 5", "Mark 8"));
  EXPECT_FALSE(Shows("Shared"));
  Picture("marks_full");
  ScrollTo("Alliance marks");
  PanelMarkPoints::Instance()->DeletePoint(1, false);
  EXPECT_TRUE(Shows("19/20"));
  EXPECT_EQ(PanelMarkPoints::Instance()->CurGangPointsCount(), 1u);
}

}  // namespace
}  // namespace kx
