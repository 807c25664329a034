/*
 * Checks the window with the figures of a map object, and the page that describes a kind of
 * weapon. Objects are staged on the practice server and opened by id, so the window shows the
 * server's reply; where that server has no fitting reply, the test opens the window without an id
 * and pushes a reply itself. Expectations then read the labels of the topmost popup, row by row.
 * Each test enters a battle first, as staging and popups depend on it.
 */
#include "battlefield/detail/PanelActorDetail.hpp"
#include "battlefield/detail/PanelActorDetail_Single.hpp"
#include "battlefield/selection/PanelActorSelectInfo.hpp"
#include "config/combat.hpp"
#include "config/officer.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/world.hpp"
#include "tests/battlefield/battle.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using ls::protocol::view::LCMapObjInfoRes;

struct DetailWindowTest : BattleTest {
  static constexpr const char* GONE = "What you were looking at has left the map or changed hands.";

  // The id is copied out of the server's callback, because later steps look the unit up again by
  // id instead of keeping a reference to it.
  MapObjId Staged(int32_t kind) {
    MapObjId id;
    OnServer([&](server::Commander& player) {
      id = server::Stage(player, {.kind = kind, .offset = {-110, 0}}).front()->Id();
    });
    return id;
  }
  // True means that the client has stopped waiting, not that a window is open: one that closed
  // itself on the reply also gives true. Older popups are removed first, so that TopPopup and
  // Popuping speak of this window.
  bool Open(const MapObjId& id) {
    while (UIManager::Popuping()) UIManager::RemovePopupPanel();
    OpenPopup<PanelActorDetail>()->Initialize(id);
    return Wait([] { return !UIManager::IsWaiting(); });
  }
  /// With a reply that the practice server wouldn't give.
  static void OpenWith(const ObjectDetail& data) {
    while (UIManager::Popuping()) UIManager::RemovePopupPanel();
    // The empty id stands for no object of the battle; what the window shows comes from the reply
    // pushed next.
    OpenPopup<PanelActorDetail>()->Initialize({});
    Push<LCMapObjInfoRes>(data);
  }
  /// The texts of the row with this name, behind the name.
  static std::string RowOf(const std::string& name) {
    // Texts are joined without a separator, so a value "0/h" with an addition "-3" reads "0/h-3",
    // colour tags included. No such row gives an empty string, and two rows of one name would run
    // together.
    std::string figures;
    for (const auto& label : UIManager::TopPopup()->AllBelow<Label>()) {
      if (label->GetObject().name != "Name" || label->Text() != name) continue;
      for (const std::string& text : ShownTexts(label->GetObject().Parent())) figures += text == name ? "" : text;
    }
    return figures;
  }
  void TapDetails() { Tap(World::Current().First<PanelActorSelectInfo>()->GetObject().FindDeep("btn_info")); }
};

TEST_F(DetailWindowTest, ATroopsFiguresAreTheServersAndGoWhenItFalls) {
  ASSERT_TRUE(EnterBattle());
  const MapObjId id = Staged(Kind::SHERMAN);
  int32_t strength = 0;
  OnServer([&](server::Commander& player) {
    server::AddBuff(*player.battle.Find(id), 301, 90);
    // Read after the buff is added, so that the expected strength belongs to the same state that
    // the window asks for.
    strength = player.battle.Find(id)->Strength();
  });
  ASSERT_TRUE(Open(id));
  EXPECT_EQ(RowOf("Strength"), std::to_string(strength));
  // Only the start is compared, which leaves room for an addition behind the table's speed.
  EXPECT_THAT(RowOf("Speed"), testing::StartsWith(Format("{0}", ActorKinds::FindWeapon(Kind::SHERMAN)->moveSpeed)));
  EXPECT_EQ(RowOf("Counts as"), "Armour");
  EXPECT_EQ(RowOf("Against submarines"), "--");
  EXPECT_FALSE(Shows("Cargo"));
  // The buff began with 90 seconds, so 1m27s appears after three of them and proves that the
  // window counts down by itself.
  WaitFor("1m27s");
  Picture("detail_troop");

  // A reply about a building reaches a window that is open for a troop. It must be ignored, or the
  // troop's page would be replaced by another object's.
  Push<LCMapObjInfoRes>({.type = LCMapObjInfoRes::Building, .name = "Other", .weaponId = Kind::STEELWORKS});
  Pass(1);
  EXPECT_TRUE(Shows("Troop") && !Shows("Building"));
  EXPECT_EQ(RowOf("Strength"), std::to_string(strength));

  OnServer([&](server::Commander& player) {
    server::Beat(*player.battle.Find(id), nullptr);
    player.battle.world.Skip(10'000);
  });
  WaitFor(GONE);
  EXPECT_FALSE(UIManager::Popuping());
  // Asking for the fallen troop ends the waiting, hence the true result, but must leave no window
  // behind.
  ASSERT_TRUE(Open(id));
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(DetailWindowTest, GoesWithAVillageThatChangesHands) {
  ASSERT_TRUE(EnterBattle());
  const MapObjId id = Staged(Kind::VILLAGE);
  ASSERT_TRUE(Open(id));
  OnServer([&](server::Commander& player) {
    // The rival troop is staged just to obtain the id of an owner to whom the village can be
    // handed.
    const auto* foe =
        server::Stage(player, {.kind = Kind::SHERMAN, .side = server::Side::Rival, .offset = {400, 0}}).front();
    server::HandOver(*player.battle.Find(id), foe->OwnerId());
  });
  WaitFor(GONE);
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(DetailWindowTest, TheCapitalOpensFromTheBarAndListsItsStoresOnANarrowScreen) {
  width = 1024, height = 768;
  ASSERT_TRUE(EnterBattle());
  LookAt(Capital(), 0);
  Tap(PixelsOf(Capital()));
  Pass(0.5f);
  Picture("bar_narrow");
  TapDetails();
  ASSERT_TRUE(WaitFor("Durability"));
  EXPECT_THAT(RowOf("Taxes"), testing::EndsWith("/h"));
  Picture("detail_city");
  Tap("Stores");
  ASSERT_TRUE(WaitFor("Steel"));
  EXPECT_THAT(RowOf("Steel"), testing::EndsWith("/20000"));
  EXPECT_FALSE(Shows("Durability"));
  Picture("detail_stores");
  Tap("Figures");
  // Returning to the first tab must show its rows once; a count of 2 would mean that they were
  // added again to those already there.
  EXPECT_EQ(std::ranges::count(ShownTexts(), "Durability"), 1);
}

TEST_F(DetailWindowTest, EveryKindOfTroopAndBuildingHasItsPageInChineseToo) {
  language = "tc";
  ASSERT_TRUE(EnterBattle());
  // Going through the table itself covers a newly added kind without a change here. The trace
  // names the kind that failed.
  for (const auto& [weapon, row] : ResourceLoader::ConfigSets()._configGameUnit.weapons) {
    SCOPED_TRACE(weapon);
    ASSERT_TRUE(Open(Staged(weapon)));
    EXPECT_NE(RowOf("視野"), "");
    EXPECT_THAT(ShownTexts(UIManager::TopPopup()), testing::Each(testing::Not(testing::HasSubstr("##"))));
    if (weapon == Kind::STEELWORKS || weapon == Kind::SHERMAN || weapon == 2033) Picture(Format("detail_{0}", weapon));
  }
}

TEST_F(DetailWindowTest, CargoUpkeepAndOwnersShowWhereTheReplyHasThem) {
  ASSERT_TRUE(EnterBattle());
  OpenWith(
      {.type = LCMapObjInfoRes::Army,
       .name = "Dakota",
       .weaponId = Kind::DAKOTA,
       .level = 2,
       .armedForces = {{.officerPrototypeId = ResourceLoader::ConfigSets()._configOfficer.officerMap.begin()->first,
                        .officerEnhanceLevel = 2,
                        .curUnits = 4,
                        .hasCarrierInfo = true,
                        .carrierInfo = {{Kind::RIFLEMEN, 30}, {-7, 5}},
                        .maxLoad = 40,
                        .extMaxLoad = 10}}});
  Tap("Cargo");
  // The limit is maxLoad 40 plus extMaxLoad 10. The load is that of the 30 riflemen; the entry of
  // kind -7 adds nothing to it.
  EXPECT_TRUE(Shows("Load 30/50"));
  // The row holds two figures of 30, which RowOf joins.
  EXPECT_EQ(RowOf("Riflemen"), "3030");
  Picture("detail_cargo");
  Tap("Figures");
  EXPECT_FALSE(Shows("Load 30/50"));

  // An addition to the storage cost alone brings up no upkeep. Further down, the same record with
  // a building addition of -3 does, as a base of 0 with the addition in red.
  ObjectDetail taken{.type = LCMapObjInfoRes::CenterBuilding,
                     .weaponId = Kind::VILLAGE,
                     .commonBuildingInfo = {{.attributionName = "Ada", .attributionNamePrev = "Bob"}},
                     .centerBuildingInfo = {{.storageMaintainCostExt = 5}}};
  OpenWith(taken);
  EXPECT_TRUE(Shows("Bob") && !Shows("Upkeep") && !Shows("Protection"));
  taken.centerBuildingInfo = {{.buildingMaintainCostExt = -3, .storageMaintainCostExt = 5}};
  OpenWith(taken);
  EXPECT_EQ(RowOf("Buildings"), "0/h[ff0000]-3[-]");

  // The same ownership record is reused: a centre building shows the previous owner, Bob, while
  // this type shows the present one, Ada.
  OpenWith({.type = LCMapObjInfoRes::Building,
            .weaponId = Kind::STEELWORKS,
            .commonBuildingInfo = taken.commonBuildingInfo,
            .resBuildingInfo = {{.product = 90, .curStore = 5, .maxStore = 700}}});
  EXPECT_TRUE(Shows("90/h") && Shows("5/700") && Shows("Ada") && !Shows("Bob"));

  // Nothing is expected afterwards; the loop passes if the window gets through each type with its
  // optional records absent.
  for (const uint8_t type : {0, 1, 2, 3}) OpenWith({.type = type, .weaponId = -1});  // without any of its records
}

TEST_F(DetailWindowTest, AWeaponIsDescribedByTheTablesAndFiguresHaveTheirFormats) {
  ASSERT_TRUE(EnterBattle());
  OpenPopup<PanelActorDetail_Single>()->Init(Kind::RIFLEMEN, false);
  EXPECT_EQ(RowOf("Food use"), "1/h · 24.0h");
  EXPECT_EQ(RowOf("Fuel use"), "--");
  EXPECT_EQ(RowOf("Against infantry"), "4");
  Pass(0.5f);
  Picture("detail_weapon");

  // Each case is a figure with its expected value and addition. A value of 0.00005 counts as zero
  // and gives "--", which also drops the addition of 3. Half an hour is written as 30m, but 2.24
  // hours as 2.2h. Colour follows benefit, not sign: a cost raised by 3 is red, while a cost or
  // time that shrinks is green.
  const std::tuple<ItemInfo, const char*, const char*> cases[] = {
      {ItemInfo().SetSpecialAttr(1200, 1500, 300), "1200/1500", "[00ff00]+300[-]"},
      {ItemInfo().SetSpecialAttr(0.00005f, 3.f), "--", ""},
      {ItemInfo().SetSpecialAttr(7.5f, -0.25f), "7.5", "[ff0000]-0.25[-]"},
      {ItemInfo().SetAttackInfo(5, 0, 3), "--", ""},
      {ItemInfo().SetCostAttr(8, 3, 0.5f), "8/h · 30m", "[ff0000]+3[-]"},
      {ItemInfo().SetCostAttr(8, -3, 2.24f), "8/h · 2.2h", "[00ff00]-3[-]"},
      {ItemInfo().SetTime(90).SetExtTimeInfo(-30), "1m30s", "[00ff00]-30s[-]"},
      {ItemInfo().SetExtPercentInfo(15), "", "[00ff00]+15%[-]"}};
  for (const auto& [figure, value, extra] : cases) {
    EXPECT_EQ(figure._value, value);
    EXPECT_EQ(figure._extra, extra);
  }
}

}  // namespace
}  // namespace kx
