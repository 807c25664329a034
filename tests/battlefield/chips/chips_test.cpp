/*
 * Checks the chips that stand for visible troops while the camera is far: when they come and go,
 * how near ones pile up, and what a tap on a pile selects. The tests enter troops, zoom out to
 * layer 2 and look up the chips by actor id in ChipManager. Picks go from there to Selector, which
 * marks the actors. Chips exist only in the far view, so the helpers that read one need the zoom
 * first.
 */
#include "battlefield/chips/ChipManager.hpp"

#include "battlefield/command/Selector.hpp"
#include "tests/battlefield/units.hpp"

namespace kx {
namespace {

struct ChipsTest : UnitsTest {
  // Null for an actor without a chip; the two helpers below need one that has it.
  static const Chip* ChipOf(const Ref<Actor>& actor) { return ChipManager::Instance()->Chips().Find(actor->Id()); }
  static Vec3 PositionOf(const Ref<Actor>& actor) { return ChipOf(actor)->GetObject()->WorldPosition(); }
  static const MeshRenderer& PartOf(const Ref<Actor>& actor, std::string_view name) {
    return *ChipOf(actor)->GetObject()->FindDeep(name)->Get<MeshRenderer>();
  }
  bool TapAt(const Vec3& place) {
    // A ray from 900 above straight down. A miss hands an empty pile to the selector as well, and
    // the result tells the two apart.
    const Picks pile = ChipManager::Instance()->Pick({place + Vec3{0, 900, 0}, {0, -1, 0}});
    Selector::Instance()->SetMultiSelections(pile);
    return !pile.empty();
  }
  Ref<Actor> EnterTroop(int64_t owner, Vec2 place, int32_t units = 10) {
    EnterAttr record = Record(owner, Kind::RIFLEMEN, place);
    record.curNum = units;
    return Enter(record);
  }
};

TEST_F(ChipsTest, StandInForTroopsWhileTheCameraIsFar) {
  const auto mine = EnterTroop(me, {}), unseen = EnterTroop(FOE, {300, 0}),
             city = Enter(Record(me, Kind::CITY, {-200, 0}));
  // Kept to show that zooming in again brings back the same presenter and doesn't build another.
  const auto presenter = mine->CurrentPresenter();
  EXPECT_FALSE(TapAt(origin));
  Zoom(2);
  EXPECT_TRUE(ChipOf(mine) && mine->PileUp() && !mine->IsVisible());
  // The model stays but is no longer drawn, so that it and the chip are never seen together.
  EXPECT_FALSE(presenter->GetObject().Find("troop")->Below<MeshRenderer>()->IsEnabled());
  EXPECT_FALSE(ChipOf(unseen) || ChipOf(city));
  EXPECT_TRUE(city->IsVisible() && ShownPart(city, "icon"));

  // Enters while the camera is far, so it gets a chip and no presenter; that is made only when the
  // camera comes near.
  const auto late = EnterTroop(me, {0, 200});
  Scout();
  EXPECT_TRUE(ChipOf(late) && !late->CurrentPresenter());
  const auto token = ChipOf(mine)->GetObject();
  Zoom(1);
  // The chips need a moment to go, so the check waits 0.6 seconds.
  Pass(0.6f);
  EXPECT_TRUE(ChipManager::Instance()->Chips().IsEmpty() && !token->IsActive());
  EXPECT_TRUE(mine->IsVisible() && !mine->PileUp() && late->CurrentPresenter());
  EXPECT_EQ(mine->CurrentPresenter(), presenter);
  EXPECT_FLOAT_EQ(presenter->GetObject().Scale().x, 1.6f);
  EXPECT_FALSE(ShownPart(city, "icon"));
}

TEST_F(ChipsTest, StandForNewcomersAtOnceWhileManyPilesAreBuilt) {
  // Eight columns and five rows, 100 apart, so that many piles have to be built. The newcomer's
  // place at y -200 lies outside this grid.
  for (int i = 0; i < 40; ++i) EnterTroop(me, {-400.0f + 100 * (i % 8), 100.0f * (i / 8)});
  Zoom(2);
  Frame(5);  // in the midst of a round
  const auto late = EnterTroop(me, {0, -200});
  Frame(2);
  ASSERT_TRUE(ChipOf(late));
  EXPECT_TRUE(PartOf(late, "border").IsEnabled());
  EXPECT_TRUE(TapAt(PositionOf(late)) && late->IsSelected());
}

TEST_F(ChipsTest, PileUpLargestFirstAndOwnOnTopAndAreSelectedTogether) {
  // Foe, mine and large make one pile, and the lone one is too far off. The pile stands at their
  // mean: x (15 + 0 + 30) / 3 = 15, z (15 + 0 + 0) / 3 = 5.
  const auto foe = EnterTroop(FOE, {15, 15}), lone = EnterTroop(me, {-200, 0}), mine = EnterTroop(me, {0, 0}),
             large = EnterTroop(me, {30, 0}, 700);
  for (const auto& troop : {mine, large, lone})
    Change(troop, [](EnterAttr& attr) { attr.gangId = 5, attr.gangIcon = "gang_Badge_1001"; });
  Zoom(2);
  Scout();
  Pass(1);
  EXPECT_EQ(PositionOf(lone), origin + (Vec3{-200, 0, 0}));
  EXPECT_EQ(ChipOf(large)->Size(), ChipSize::L);
  EXPECT_LT((PositionOf(large) - (origin + Vec3{15, 0, 5})).Length(), 0.01);
  // From the ground up: the large one, the foe's, then the player's own. Mine and large share a
  // gang, yet only the top chip shows the logo.
  EXPECT_LT(PositionOf(large).y, PositionOf(foe).y);
  EXPECT_LT(PositionOf(foe).y, PositionOf(mine).y);
  EXPECT_TRUE(PartOf(mine, "logo").IsEnabled() && PartOf(lone, "logo").IsEnabled());
  EXPECT_FALSE(PartOf(large, "logo").IsEnabled());
  EXPECT_GT(PartOf(foe, "border").GetColor().r, PartOf(mine, "border").GetColor().r);
  Picture("piles");

  EXPECT_FALSE(TapAt(origin + Vec3{-100, 0, 0}));
  EXPECT_TRUE(TapAt(PositionOf(large)));
  // A tap takes the whole pile, foe included, but the active one must be the player's, as orders
  // go to it.
  EXPECT_TRUE(mine->IsSelected() && large->IsSelected() && foe->IsSelected() && !lone->IsSelected());
  EXPECT_TRUE(Selector::Instance()->ActiveSelection()->IsMy());
  EXPECT_TRUE(TapAt(PositionOf(lone)));
  EXPECT_EQ(Selector::Instance()->Selections().size(), 1u);
  EXPECT_EQ(PartOf(lone, "border").GetColor(), Color());

  // Copied first, as the id is still needed when the actor has gone.
  const MapObjId gone = foe->Id();
  Push<client::protocol::DelMapObject>({.leaveList = {gone}});
  Scout();
  EXPECT_FALSE(ChipManager::Instance()->Chips().Contains(gone));
}

}  // namespace
}  // namespace kx
