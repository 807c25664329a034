/*
 * Checks the bar that tells of the selected objects, against a battle on a running server. Units
 * are staged on the server, awaited on the client and then selected by taps or through Selector,
 * and the bar is read back as texts or items. Changes made on the server take time to arrive, so
 * they are followed by a Wait, while replies pushed by hand are checked at once. One selected
 * object gets a view of its own, and several become a list of items.
 */
#include "battlefield/command/Selector.hpp"
#include "battlefield/command/troops/CmdCombine.hpp"
#include "battlefield/selection/PanelActorSelectInfo.hpp"
#include "battlefield/selection/PickInfoGroupItem.hpp"
#include "battlefield/selection/SingleSelectView.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "mission/guide/UIGuide.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/orders.hpp"
#include "tests/battlefield/units.hpp"

namespace kx {
namespace {

namespace view = ls::protocol::view;
using server::Side;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;

struct InfoBarTest : UnitsTest {
  // The base has to set up first, since the capital and the server are used right after. The stage
  // is then cleared, so that other troops do not get into the counts or under the taps.
  void SetUp() override {
    UnitsTest::SetUp();
    LookAt(Capital(), 0);
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
  }
  // Places one troop at an offset from the capital and returns its actor on the client. The id
  // comes from the server, and the wait goes on until the actor has a presenter too. The place has
  // to be in view, as the client drops actors that are far from the camera.
  Ref<Actor> Staged(int32_t kind, Side side, Vector2D offset) {
    MapObjId id;
    OnServer([&](server::Commander& player) {
      id = server::Stage(player, {.kind = kind,
                                  .side = side,
                                  .middle = Vector2D{Capital().x, Capital().z},
                                  .offset = offset,
                                  .isTough = true})
               .front()
               ->Id();
    });
    Wait([&] { return Find(id) && Find(id)->CurrentPresenter(); });
    return Find(id);
  }
  // Visits the server's own unit and not the client's actor. The unit must still exist there, as
  // the result of Find is used unchecked.
  void OnUnit(const Ref<Actor>& actor, const std::function<void(server::Unit&)>& visit) {
    OnServer([&](server::Commander& player) { visit(*player.battle.Find(actor->Id())); });
  }
  static Ref<Object> Bar() { return &World::Current().First<PanelActorSelectInfo>()->GetObject(); }
  static std::vector<std::string> Texts() { return ShownTexts(Bar()); }
  // Compares whole texts, so 100% is not found inside a longer one.
  bool WaitInBar(const std::string& text) {
    return Wait([&] { return std::ranges::count(Texts(), text) > 0; });
  }
  // Hands the picks straight to Selector, without taps, which allows selections of mixed kinds and
  // sides.
  static void Select(const std::vector<Ref<Actor>>& actors) {
    Selector::Picks picks;
    for (const auto& actor : actors) picks.push_back(PickInfo::Of(*actor));
    Selector::Instance()->SetMultiSelections(picks);
  }
  static auto Items() { return Bar()->AllBelow<PickInfoGroupItem>(); }
  // Reads the first label of each item, which holds the strength of the troop or of the whole
  // group.
  static std::vector<std::string> Counts() {
    std::vector<std::string> counts;
    for (const auto& item : Items()) counts.push_back(item->GetObject().Below<Label>()->Text());
    return counts;
  }
};

TEST_F(InfoBarTest, TellsOfATappedTroopAndFollowsItUntilItFalls) {
  const auto tank = Staged(Kind::SHERMAN, Side::Own, {-110, 0});
  OnUnit(tank, [](server::Unit& unit) { server::AddBuff(unit, 301, 600); });
  EXPECT_THAT(Texts(), IsEmpty());
  Tap(PixelsOf(tank->TransformPos()));
  ASSERT_TRUE(WaitInBar("100%"));
  EXPECT_THAT(Texts(), Contains(testing::StartsWith("M4 Sherman ")));
  EXPECT_THAT(Texts(), Contains(std::to_string(tank->Hp())));

  OnUnit(tank, [](server::Unit& unit) {
    server::GiveOrder(unit, {.eventType = ExecuteListBean::Move, .despos = {unit.Place().x, unit.Place().y - 60}});
  });
  ASSERT_TRUE(Wait([] { return std::ranges::any_of(Texts(), [](auto& text) { return text.ends_with("s"); }); }));
  Pass(0.3f);
  const Vec2 buff = PixelsOf(*Bar()->FindDeep("buffs")->Find("0"));
  // The hint of a buff shows while the finger is down, so its text has to be read before Up.
  Down(buff);
  Frame(2);
  EXPECT_THAT(Texts(), Contains(testing::HasSubstr("+20%")));
  Picture("bar_troop");
  Up(buff);

  // Once the only selected troop falls, the bar has to become empty by itself.
  OnUnit(tank, [](server::Unit& unit) { server::Beat(unit, nullptr); });
  EXPECT_TRUE(Wait([] { return Texts().empty(); }));
}

TEST_F(InfoBarTest, TellsWhoseAnObjectIsAndOffersDetailsOnlyOfThoseThatMayBeKnown) {
  const auto hasDetails = [] { return Bar()->FindDeep("btn_info")->IsActive(); };
  const MapObjId capital = PlayerManager::Instance()->GetCapitalCityAttr()->id;
  Wait([&] { return Find(capital) && Find(capital)->IsVisible(); });
  Tap(PixelsOf(Capital()));
  ASSERT_TRUE(WaitInBar("Lv.1"));
  EXPECT_THAT(Texts(), Contains(testing::EndsWith("Capital")));
  EXPECT_TRUE(hasDetails());
  Picture("bar_city");
  // The texts are kept, the camera moves so far off that the client drops the capital, and a
  // second later the bar must still read the same.
  const auto figures = Texts();
  const Vec3 home = TerrainCamera::Instance()->TargetLogicPos();
  TerrainCamera::Instance()->LookAtLogicPosImmediate(home + Vec3{0, 0, -2500});
  ASSERT_TRUE(Wait([&] { return !Find(capital); }));
  Pass(1);
  EXPECT_EQ(Texts(), figures) << "out of view, it keeps what it was last seen with";
  // The camera has to return before more is staged, as the next troops stand near the capital and
  // would not appear on the client otherwise.
  TerrainCamera::Instance()->LookAtLogicPosImmediate(home);
  ASSERT_TRUE(Wait([&] { return Find(capital) && Find(capital)->IsVisible(); }));

  Select({Staged(Kind::RIFLEMEN, Side::Enemy, {-110, 0})});
  ASSERT_TRUE(WaitInBar("Belongs to: Renegade Army"));
  EXPECT_FALSE(hasDetails());
  Picture("bar_enemy");

  const auto village = Staged(Kind::VILLAGE, Side::Neutral, {-130, 90});
  Select({village});
  ASSERT_TRUE(WaitInBar("Leadership needed"));
  EXPECT_FALSE(hasDetails());
  Picture("bar_village");
  // The server finds the village by id, as it knows nothing of the client's actor. After the
  // handover the need for leadership has to vanish, and no figure may be left as dashes.
  const MapObjId id = village->Id();
  OnServer([&](server::Commander& player) { server::HandOver(*player.battle.Find(id), player.id); });
  EXPECT_TRUE(Wait([] { return std::ranges::count(Texts(), "Leadership needed") == 0 && !Shows("--/--"); }));
}

TEST_F(InfoBarTest, RepliesAboutOthersChangeNothingAndAnEmptySupplyBringsItsGuideOnce) {
  const auto tank = Staged(Kind::SHERMAN, Side::Own, {-110, 0}), rifles = Staged(Kind::RIFLEMEN, Side::Own, {-110, 40});
  // A reply about the tank with no morale and no fuel, and with colour markup in the name. It is
  // pushed in three situations: with another troop selected, with two, and with the tank alone.
  const view::ShortcutInfoRes::Data starving{
      .targetId = tank->Id(),
      .name = "[ff0000]Boars",
      .attrs = {{view::PostBoy::Morale, 2, "0", "100"}, {view::PostBoy::Fuel, 2, "0", "0", "0"}}};
  Select({tank});
  Select({rifles});
  // The real reply about the rifles has to be in first. Then a 0% could come from nothing but the
  // pushed one.
  ASSERT_TRUE(WaitInBar("100%"));
  Push<view::ShortcutInfoRes>(starving);
  // This reply names a weapon and not an object. It speaks of a Sherman while riflemen are
  // selected, so its buff must not get an icon.
  Push<view::LCMapObjInfoRes>({.weaponId = Kind::SHERMAN, .buffList = {{.buffId = 301}}});
  EXPECT_THAT(Texts(), Not(Contains("0%")));
  EXPECT_FALSE(Bar()->FindDeep("buffs")->Find("0"));

  Select({tank, rifles});
  Push<view::ShortcutInfoRes>(starving);
  // A reply about one of several must not turn the list into the view of a single troop.
  EXPECT_EQ(Items().size(), 2u);

  Select({tank});
  // The reply now fits the selection and comes twice, but the guide may be added once. The name
  // must not start with the sender's markup, while the red of 0m is the bar's own.
  for (int i = 0; i < 2; ++i) Push<view::ShortcutInfoRes>(starving);
  EXPECT_THAT(Texts(), IsSupersetOf({"0%", "[ff0000]0m"}));
  EXPECT_THAT(Texts(), Not(Contains(testing::StartsWith("[ff0000]Boars"))));
  EXPECT_EQ(Bar()->GetAll<UIGuide>().size(), 1u);

  // Hours come as text. What is not a number gives dashes, up to one hour is told in minutes and
  // more in hours: 0.01 hours are 0.6 minutes, rounded up to <1m.
  for (const auto& [hours, text] :
       {std::pair{"", "--"}, {"soon", "--"}, {"1", "<60m"}, {"0.01", "<1m"}, {"2.5", "<2.5h"}})
    EXPECT_EQ(SingleSelectView::SupplyTimeText(hours), text);
}

TEST_F(InfoBarTest, ManyAreGroupedAndNarrowedDownByTapsAndDrags) {
  const auto foe = Staged(Kind::RIFLEMEN, Side::Enemy, {-130, 60}),
             gun = Staged(Kind::FIELD_GUN, Side::Own, {-130, -50});
  std::vector<Ref<Actor>> all{foe};
  for (const float x : {-90.f, -110.f, -130.f}) all.push_back(Staged(Kind::SHERMAN, Side::Own, {x, -20}));
  all.push_back(gun);
  const auto sum = [](const Ref<Actor>& actor, int troops) { return std::to_string(actor->Hp() * troops); };
  Select(all);
  // The foe was picked first but is listed last, behind the player's own groups. The three tanks
  // share one item with their strength added up.
  EXPECT_THAT(Counts(), ElementsAre(sum(all[1], 3), sum(gun, 1), sum(foe, 1)));
  Picture("bar_groups");

  // The frame lets a changed list be laid out before the place of an item is measured. Lengths are
  // given in units of the interface and turned into pixels, so 76 units are 71.25 pixels.
  const auto pull = [&](size_t item, float units) {
    Frame();
    const Vec2 from = PixelsOf(Items()[item]->GetObject());
    Drag(from, from - Vec2{0, units * 720 / 768});
  };
  // The limit lies between 76 and 84 units: the shorter pull leaves the group in the list, the
  // longer one takes it out of the selection.
  pull(2, 76);
  EXPECT_EQ(Items().size(), 3u);
  pull(2, 84);
  EXPECT_THAT(Counts(), ElementsAre(sum(all[1], 3), sum(gun, 1)));
  // A tap on a group narrows the selection down to it. With one kind left, its three tanks are
  // listed one by one.
  Tap(&Items()[0]->GetObject());
  EXPECT_THAT(Counts(), testing::AllOf(testing::SizeIs(3), testing::Each(sum(all[1], 1))));
  pull(0, 100);
  EXPECT_EQ(Items().size(), 2u);
  // The first tank was pulled out, so the second item is now the last tank. Tapping a single troop
  // selects it alone and brings back its own view.
  Tap(&Items()[1]->GetObject());
  EXPECT_TRUE(all[3]->IsSelected() && !all[2]->IsSelected());
  EXPECT_TRUE(WaitInBar("100%"));
}

TEST_F(InfoBarTest, CountsFollowLossesAndTheFallenLeaveTheList) {
  const auto tank = Staged(Kind::SHERMAN, Side::Own, {-110, 0}), rifles = Staged(Kind::RIFLEMEN, Side::Own, {-110, 40}),
             gun = Staged(Kind::FIELD_GUN, Side::Own, {-110, -40});
  Select({tank, rifles, gun});
  ASSERT_EQ(Items().size(), 3u);
  OnUnit(rifles, [](server::Unit& unit) {
    // Strength is counted in hit points, so seven times maxHp is shown as 7.
    unit.SetStrength(7 * unit.seen.objAttr.maxHp);
    unit.NoteChange();
  });
  EXPECT_TRUE(Wait([] { return std::ranges::count(Counts(), "7") == 1; }));
  OnUnit(gun, [](server::Unit& unit) { server::Beat(unit, nullptr); });
  EXPECT_TRUE(Wait([] { return Items().size() == 2; }));
  EXPECT_THAT(Counts(), Contains("7"));
  // Two items become one troop, and the bar has to change from the list to the single view.
  OnUnit(rifles, [](server::Unit& unit) { server::Beat(unit, nullptr); });
  EXPECT_TRUE(WaitInBar("100%")) << "the morale of the one that is left";
}

TEST_F(InfoBarTest, WhoIsPulledOutWhileAnotherOneFallsIsNotMistakenForTheNext) {
  std::vector<Ref<Actor>> tanks;
  for (const float x : {-90.f, -110.f, -130.f, -150.f}) tanks.push_back(Staged(Kind::SHERMAN, Side::Own, {x, -20}));
  Select(tanks);
  Frame();
  const Vec2 from = PixelsOf(Items()[1]->GetObject());
  // The second tank is held and pulled while the first one falls. The list then moves up, and the
  // place of the held item belongs to the third tank. Letting go must take out the tank that was
  // grabbed, so the third and the fourth have to stay selected.
  Down(from);
  Frame();
  Move(from - Vec2{0, 100});
  Frame();
  OnUnit(tanks[0], [](server::Unit& unit) { server::Beat(unit, nullptr); });
  // The loss has to reach the list while the finger is still down, or the case would not be met.
  Wait([] { return Items().size() == 3; });
  Up(from - Vec2{0, 100});
  Frame();
  EXPECT_TRUE(tanks[2]->IsSelected());
  EXPECT_TRUE(tanks[3]->IsSelected());
}

TEST_F(InfoBarTest, ADoubleTapListsAllOfAKindOneByOne) {
  const auto first = Staged(Kind::SHERMAN, Side::Own, {-110, 0});
  Staged(Kind::SHERMAN, Side::Own, {-110, 40});
  Staged(Kind::RIFLEMEN, Side::Own, {-110, -40});
  // Both tanks are selected and the riflemen between the picks are not. They get an item each,
  // without being grouped.
  DoubleTap(PixelsOf(first->TransformPos()));
  EXPECT_TRUE(Wait([] { return Items().size() == 2; }));
  // A tap on open ground clears the selection and with it the bar.
  Tap(PixelsOf(Capital() + Vec3{-150, 0, 130}));
  EXPECT_TRUE(Wait([] { return Texts().empty(); }));
}

TEST_F(InfoBarTest, ADoubleTapThatACommandTakesDoesNotUngroupTheNextSelection) {
  const auto first = Staged(Kind::SHERMAN, Side::Own, {-110, 0}), second = Staged(Kind::SHERMAN, Side::Own, {-110, 40}),
             rifles = Staged(Kind::RIFLEMEN, Side::Own, {-110, -40});
  Select({first});
  Tap("Enter");
  // With a command open, the double tap belongs to the command and not to the selection. If it
  // were remembered, the next selection would be listed one by one, with three items and not two.
  DoubleTap(PixelsOf(first->TransformPos()));
  Pass(0.4f);
  Tap("Cancel");
  Select({first, second, rifles});
  EXPECT_EQ(Items().size(), 2u);
}

TEST_F(InfoBarTest, HundredsAlikeAreListedOneByOneInTwoLines) {
  OnServer([](server::Commander& player) {
    server::Stage(player,
                  {.kind = Kind::SHERMAN, .troops = 200, .middle = Vector2D{Capital().x, Capital().z}, .spacing = 14});
  });
  std::vector<Ref<Actor>> tanks;
  // More than 150 actors are enough, as not all 200 need to be on the client. Actors of other
  // kinds are there too, hence the filter by weapon.
  ASSERT_TRUE(Wait([&] { return ActorManager::Instance()->Actors().Size() > 150; }));
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (actor->WeaponType() == Kind::SHERMAN) tanks.push_back(actor);
  }
  Select(tanks);
  Frame(2);
  // Far fewer items than tanks exist, as the list makes them for the part in view. The twelfth
  // must be open to a tap, so at least that many have room.
  EXPECT_THAT(Items().size(), testing::AllOf(testing::Ge(12u), testing::Le(36u)));
  EXPECT_TRUE(CanTap(&Items()[11]->GetObject()));

  const auto place = [] { return Bar()->Below<ScrollArea>()->GetObject().Position().y; };
  const float top = place();
  Wheel(PixelsOf(Items()[0]->GetObject()), -2);
  const float scrolled = place();
  EXPECT_GT(scrolled, top + 50);
  // The last tank falls, so the items in view stay the same and the list has no reason to jump
  // back to its top.
  OnUnit(tanks.back(), [](server::Unit& unit) { server::Beat(unit, nullptr); });
  EXPECT_TRUE(Wait([&] { return Selector::Instance()->Selections().size() < tanks.size(); }));
  Frame(6);
  EXPECT_NEAR(place(), scrolled, 1) << "a loss leaves the list where it is";

  // Lets time pass before it looks, as the pulse needs a moment to shrink an item below its full
  // size. After the command ends, the scale has to be whole again.
  const auto isPulsing = [&] {
    Pass(0.2f);
    return Items()[0]->GetObject().Scale().x < 1;
  };
  EXPECT_FALSE(isPulsing());
  CmdCombine::StatuChange(true);
  EXPECT_TRUE(isPulsing());
  CmdCombine::StatuChange(false);
  EXPECT_FALSE(isPulsing());
  Picture("bar_many");
}

}  // namespace
}  // namespace kx
