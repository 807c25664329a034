/*
 * Tests a list that keeps a handful of row objects and gives them new indices as it scrolls. Make
 * opens a list, Fill gives it a row count and a callback that names each row after its index, and
 * the tests then compare what the objects hold with what lies inside the clip area. The two
 * differ, because the list holds spare rows outside the view and its objects are not in screen
 * order.
 */
#include "tests/ui/fixture.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

/// A panel with a list, 300 high with lines of 100, whose rows say what they show.
struct ScrollViewTest : PanelTest {
  void Make(const std::string& listAttributes, const std::string& size = "400,300") {
    const auto panel =
        OpenText("<Object size=\"" + size + "\"><List class=\"PanelScrollView\" width=\"100%\" height=\"100%\" " +
                     listAttributes + "><Sprite name=\"Row\" sprite=\"row\" size=\"100\"/></List></Object>",
                 false);
    list = panel->Below<PanelScrollView>();
  }
  void Fill(int count, bool resetPos = true) {
    list->Init(
        {}, count,
        [this](Ref<Object> row, int index) {
          // The name is the proof of filling: Shown compares it with the index the list has on
          // record, so a row moved without being filled is noticed.
          row->name = std::to_string(index);
          ++fills;
        },
        resetPos);
    Frame();
  }
  /// What each object shows, in the order of the objects.
  std::vector<int> Shown() {
    std::vector<int> shown;
    for (auto& [row, index] : list->MapIndex()) {
      EXPECT_EQ(row->name, std::to_string(index));
      shown.push_back(index);
    }
    return shown;
  }
  /// What the player sees, from the top.
  std::vector<int> Seen() {
    std::map<float, int> seen;
    const Panel& panel = *list->ClipPanel();
    for (auto& [row, index] : list->MapIndex()) {
      const float y = panel.GetObject().ToLocal(row->WorldPosition()).y - panel.clipCenter.y;
      // A row counts as seen when its middle is inside the clip area. The key is the negated y, as
      // y grows upwards and the top row should come first.
      if (std::abs(y) < panel.clipSize.y / 2) seen[-y] = index;
    }
    std::vector<int> indices;
    for (auto& [y, index] : seen) indices.push_back(index);
    return indices;
  }
  // A positive distance moves the rows up, towards higher indices.
  void Drag(float up) {
    list->DragPanel()->Move({0, up});
    Frame();
  }

  Ref<PanelScrollView> list;
  int fills = 0;
};

TEST_F(ScrollViewTest, HoldsWhatIsSeenAndLittleMore) {
  Make("cellHeight=\"100\"");
  Fill(100);
  EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4));
  Drag(190);
  // Row 0 has left the view, so its object now shows 5 while the others are untouched.
  EXPECT_THAT(Shown(), ElementsAre(5, 1, 2, 3, 4));
  Drag(-140);
  EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4));
  Fill(3);
  EXPECT_THAT(Shown(), ElementsAre(0, 1, 2));
  EXPECT_FALSE(list->MatchRefresh());
  Fill(0);
  EXPECT_THAT(Shown(), ElementsAre());
  // One child stays in an empty list, to make rows from at the next fill.
  EXPECT_EQ(list->GetGrid()->GetObject().ChildCount(), 1u);

  list->excessCount = 0;
  Fill(100);
  // Three rows fit, and a fourth is needed when the first is partly scrolled out.
  EXPECT_EQ(Shown().size(), 4u);
}

TEST_F(ScrollViewTest, GoesAnywhereInALongListAtOnce) {
  Make("cellHeight=\"100\"");
  Fill(10'000);
  const auto bar = [&] { return list->DragPanel()->bar->Value(); };
  fills = 0;
  list->MoveToItem(7000);
  EXPECT_THAT(Seen(), ElementsAre(7000, 7001, 7002));
  EXPECT_NEAR(bar(), 0.7f, 0.01f);
  list->MoveToItem(20'000);
  EXPECT_THAT(Seen(), ElementsAre(9997, 9998, 9999));
  list->MoveToItem(-1);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2));
  // Three jumps with five objects each make 15 fills. The targets 20000 and -1 are held to the
  // ends of the list.
  EXPECT_EQ(fills, 15) << "nothing on the way is filled";
  EXPECT_EQ(list->GetGrid()->GetObject().ChildCount(), 5u);
}

TEST_F(ScrollViewTest, FollowsAFlingWithoutAGap) {
  Make("cellHeight=\"100\"");
  Fill(10'000);
  const Vec2 middle = PixelsOf(list->GetObject());
  Down(middle + Vec2{0, 130});
  // Eight steps of 30 lead from 130 to -110, the point where the finger lifts. It doesn't rest
  // there, so the list flies on.
  for (int step = 1; step <= 8; ++step) Move(middle + Vec2{0, 130 - 30.0f * static_cast<float>(step)});
  Up(middle - Vec2{0, 110});
  size_t least = 9;
  // The view is looked at before every frame, so a gap that lasts a single frame is caught too.
  for (int i = 0; i < 60; ++i, Frame()) least = std::min(least, Seen().size());
  EXPECT_GE(least, 2u);  // two whole ones with a part of a third and fourth
  EXPECT_GT(list->HeadIndex(), 3);
}

TEST_F(ScrollViewTest, KeepsItsPlaceOrGoesHomeWhenFilledAgain) {
  Make("cellHeight=\"100\"");
  Fill(100);
  list->MoveToItem(50);
  Fill(60, false);
  EXPECT_THAT(Seen(), ElementsAre(50, 51, 52));
  list->DragPanel()->momentum = {0, 900};
  Fill(20, false);
  // Row 50 no longer exists among 20, so the list goes to its last three. The momentum has to go
  // as well, or it would carry the list on from there.
  EXPECT_THAT(Seen(), ElementsAre(17, 18, 19));
  EXPECT_EQ(list->DragPanel()->momentum, Vec2());
  Fill(20, true);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2));
}

TEST_F(ScrollViewTest, TellsWhenItIsPulledPastItsEnd) {
  Make("cellHeight=\"100\"");
  Fill(10);
  // One past the last row, 9, which lands on the end of the list. That alone is not a pull.
  list->MoveToItem(10);
  EXPECT_FALSE(list->MatchRefresh());
  Drag(110);
  EXPECT_TRUE(list->MatchRefresh());
}

TEST_F(ScrollViewTest, PutsSeveralInALineAndScrollsSideways) {
  Make("perLine=\"3\" cellHeight=\"100\"");
  Fill(100);
  // Five lines of three.
  EXPECT_EQ(Shown().size(), 15u);
  list->MoveToItem(1);
  EXPECT_EQ(list->HeadIndex(), 0);
  list->MoveToItem(2);
  EXPECT_EQ(list->HeadIndex(), 3);
  EXPECT_EQ(list->Find(17)->name, "17");
  // Five lines from item 3 hold 3 to 17, so 0 has no object and the result is empty.
  EXPECT_FALSE(list->Find(0));

  const auto panel = OpenText(R"(<Object size="300,100"><Scroll class="PanelScrollView" axes="1,0" size="300,100">
                                 <Grid cellWidth="100" cellHeight="100"><Sprite sprite="row" size="90"/></Grid></Scroll></Object>)",
                              false);
  list = panel->Below<PanelScrollView>();
  Fill(100);
  EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4));
  list->MoveToItem(50);
  // One spare, 49, is kept before the head. An index goes to the object given by its remainder by
  // five, so 50 to 53 take the first four and 49 the last.
  EXPECT_THAT(Shown(), ElementsAre(50, 51, 52, 53, 49));
}

TEST_F(ScrollViewTest, FillsAViewThatGrewMeanwhile) {
  Make("cellHeight=\"100\"");
  Fill(100);
  list->GetObject().Parent()->Get<Widget>()->SetHeight(600);
  Frame(2);
  EXPECT_GE(Seen().size(), 6u);
}

TEST_F(ScrollViewTest, MayBeClosedByWhatFillsIt) {
  Make("cellHeight=\"100\"");
  const auto panel = list->GetObject().Parent();
  list->Init(
      {}, 100,
      [&](Ref<Object>, int index) {
        // Rows 0 to 4 are filled at first and still suffice at item 1. Item 2 needs row 5, so the
        // panel is closed from inside the list's own MoveToItem, which must get through that.
        if (index == 5) UIManager::RemovePopupPanel(panel);
      },
      true);
  Frame();
  list->MoveToItem(1);
  list->MoveToItem(2);
  EXPECT_FALSE(list);
}

}  // namespace
}  // namespace kx
