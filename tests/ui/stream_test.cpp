/*
 * Checks a scrolling list that keeps a few row objects for many entries of different heights. Rows
 * take their name and height from their number, so Seen can compare each row with its data and its
 * neighbour before it tells which numbers are in view. The tests move the area by hand, add,
 * insert or replace entries, and compare that range. In these coordinates y grows upwards, and
 * moving the area by a positive y leads to later entries.
 */
#include "tests/ui/fixture.hpp"
#include "ui/lists/UIScrollView.hpp"

namespace kx {
namespace {

/// A list 400 high. Its rows are 60, 80 or 100 high, by their numbers.
struct StreamTest : PanelTest {
  StreamTest() {
    const auto panel =
        OpenText(R"(<Object size="400"><Stream class="UIScrollView" width="100%" height="100%" rowGap="0">
                                   <Sprite sprite="row" height="60"/></Stream></Object>)",
                 false);
    list = panel->Below<UIScrollView>();
    area = panel->Below<ScrollArea>();
    // Rows are used again for other numbers, so both name and height must be set here on each
    // call.
    list->Init([](const Any& number, Ref<Object> row) {
      row->name = std::to_string(number.As<int>());
      row->Get<Widget>()->SetHeight(60.0f + 20.0f * static_cast<float>(number.As<int>() % 3));
    });
  }
  void Append(int first, int last, bool scrollToBottom) {
    for (int i = first; i <= last; ++i) list->Append(i, scrollToBottom);
  }
  /// The first and the last one of which the player sees something. Those between them follow each other without gaps.
  std::pair<int, int> Seen() {
    const Panel& panel = *area->GetObject().Get<Panel>();
    std::pair<int, int> seen{-1, -1};
    float bottom = 0;
    for (auto& item : list->Items()) {
      const Rect box = *BoundsOf(*item.go, panel.GetObject());
      const int number = std::stoi(item.go->name);
      EXPECT_EQ(item.data.As<int>(), number);
      EXPECT_NEAR(box.height, 60 + 20 * (number % 3), 0.1f);
      // A row's top edge must meet the bottom edge of the row before it. This also covers rows out
      // of view, as bottom is kept before they are skipped.
      if (&item != &list->Items().front()) {
        EXPECT_NEAR(box.y + box.height, bottom, 0.1f) << number;
      }
      bottom = box.y;
      // The margin of 1 leaves out rows that merely touch an edge. Rows 995 to 999 fill exactly
      // 400, so 994 ends right at the upper edge.
      if (box.y + box.height < panel.ClipBox().y + 1 || box.y > panel.ClipBox().y + 399) continue;
      if (seen.first < 0) seen.first = number;
      seen.second = number;
    }
    return seen;
  }
  using Range = std::pair<int, int>;

  Ref<UIScrollView> list;
  Ref<ScrollArea> area;
};

TEST_F(StreamTest, ShowsOfLongListsWhatIsSeenAndLittleMore) {
  EXPECT_EQ(list->MaxShowItem(), 13);
  Append(0, 999, false);
  EXPECT_EQ(list->Items().size(), 13u);
  EXPECT_EQ(Seen(), Range(0, 5));
  // This moves 75000 in all. Three rows take 240, so row 936 begins at 74880 and the view ends at
  // 75400, within row 942.
  for (int i = 0; i < 500; ++i) area->Move({0, 150});
  EXPECT_EQ(Seen().second, 942);
  list->ScrollToBottom();
  EXPECT_EQ(Seen(), Range(995, 999));
  EXPECT_EQ(list->Items().size(), 13u);
  // Goes 90000 back, further than the list is high, so Restrict has to bring it back to the top.
  for (int i = 0; i < 600; ++i) area->Move({0, -150});
  area->Restrict(true);
  EXPECT_EQ(Seen(), Range(0, 5));
}

TEST_F(StreamTest, FollowsNewOnesOnlyFromTheBottom) {
  Append(0, 1, true);
  EXPECT_EQ(Seen(), Range(0, 1)) << "a short list stands at the top";
  EXPECT_EQ(list->Items()[0].top, area->GetObject().Get<Panel>()->ClipBox().y + 400);
  Append(2, 50, true);
  EXPECT_EQ(Seen(), Range(46, 50));
  EXPECT_TRUE(list->IsAtBottom());
  area->Move({0, -300});
  const auto seen = Seen();
  EXPECT_FALSE(list->IsAtBottom());
  Append(51, 60, false);
  EXPECT_EQ(Seen(), seen);
  list->ScrollToBottom();
  EXPECT_EQ(Seen(), Range(56, 60));
}

TEST_F(StreamTest, OlderOnesComeInAboveWithoutMovingTheView) {
  Append(100, 103, true);
  EXPECT_TRUE(list->NeedPreviousData());
  const auto seen = Seen();
  // Rows 100 to 103 are only 320 high. The older ones must not slide into the 80 left free.
  list->InsertList(std::vector{95, 96, 97, 98, 99});
  EXPECT_EQ(Seen(), seen);
  EXPECT_FALSE(list->NeedPreviousData());
  list->InsertList(std::vector{80, 81, 82, 83, 84, 85, 86, 87, 88, 89, 90, 91, 92, 93, 94});
  // The 20 rows above 100 are 1600 high, so this overshoots too.
  area->Move({0, -2000});
  area->Restrict(true);
  EXPECT_EQ(Seen().first, 80);
  EXPECT_TRUE(list->IsAtTop());

  // Held across Clear to show that the row is hidden, not destroyed.
  const auto first = list->Items()[0].go;
  list->Clear();
  EXPECT_FALSE(first->IsActive());
  Append(5, 6, false);
  EXPECT_EQ(Seen(), Range(5, 6));
  EXPECT_EQ(first->Parent()->ChildCount(), 13u) << "hidden rows are used again";
}

TEST_F(StreamTest, KeepsWhatIsSeenWhereItIsWhenOthersComeAndGo) {
  const auto show = [&](int first, int last, int without = -1) {
    List<int> numbers;
    for (int i = first; i <= last; ++i) {
      if (i != without) numbers.Add(i);
    }
    list->Update(numbers, std::equal_to());
  };
  show(20, 60);
  EXPECT_EQ(Seen(), Range(20, 24));
  show(18, 60);
  EXPECT_EQ(Seen().first, 18) << "who is at the top sees what comes there";

  // From the top of row 18, 1000 leads 40 into row 30. Row 31 then begins 20 below the upper edge.
  area->Move({0, 1000});
  const int first = Seen().first;
  const auto row =
      std::ranges::find(list->Items(), first + 1, [](auto& item) { return item.data.template As<int>(); })->go;
  const Vec3 place = row->WorldPosition();
  // Without row 30 the view has to hold on to row 31, and the lowest 20 of row 29 fill the space
  // above it.
  show(0, 60, first);
  EXPECT_EQ(row->name, std::to_string(first + 1));
  EXPECT_NEAR(row->WorldPosition().y, place.y, 0.1f);
  EXPECT_EQ(Seen().first, first - 1);
  show(0, 2);
  EXPECT_EQ(Seen(), Range(0, 2));
  EXPECT_TRUE(list->IsAtTop());
}

}  // namespace
}  // namespace kx
