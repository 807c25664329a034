/*
 * Fills paged lists with numbered things, turns their pages by touch, wheel, buttons and calls,
 * and checks what is seen and which page events are told. The fixture's list holds eight things on
 * a page and makes its pages as needed, while the last test uses a view with a fixed template of
 * two places. Page events are gathered in Notes, which is emptied each time it is read, so every
 * expectation covers only what happened since the one before.
 */
#include "tests/ui/fixture.hpp"
#include "ui/lists/PanelPageView.hpp"
#include "ui/lists/UIPageScroll.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

struct Notes : Referable {
  void Note(int page) { told.push_back(page); }
  // Hands the pages out and leaves the list empty for the next step.
  std::vector<int> Told() { return std::exchange(told, {}); }
  std::vector<int> told;
};

/// Pages 600 wide with eight things each.
struct PagesTest : PanelTest {
  PagesTest() {
    const auto panel = OpenText(R"(<Object size="600,400"><Pages class="UIPageScroll" width="100%" height="100%">
        <Grid perLine="4" cellHeight="150"><Sprite sprite="card" size="100"/></Grid></Pages></Object>)",
                                false);
    pages = panel->Below<UIPageScroll>();
  }
  // The frame after Init lets the list lay itself out before anything is read from it.
  void Fill(int count, int page = 0) {
    pages->Init(
        {}, {}, count, 8, [](Ref<Object> item, int index) { item->name = std::to_string(index); }, page);
    Frame();
  }
  /// What stands on the page in the middle of the view.
  std::vector<std::string> Seen() {
    const auto list = pages->GetObject().Get<PanelScrollView>();
    // Pages are 600 wide, so the centre of the clipping area divided by 600 and rounded gives the
    // page: 1210 gives 2.
    const auto page = list->Find(static_cast<int>(std::lround(list->ClipPanel()->clipCenter.x / 600)));
    std::vector<std::string> names;
    for (auto& item : page->Children()) names.push_back(item->name);
    return names;
  }
  // Draws the indicator as text: "<" and ">" for the buttons, "o" for the dot of the current page,
  // "." for the others, or the label's text in place of dots.
  std::string Indicator() {
    const auto indicator = pages->GetObject().FindDeep("indicator");
    std::string shown;
    for (const char* name : {"btn_previousPage", "grid", "lbl_indicator", "btn_nextPage"}) {
      const auto part = indicator->Find(name);
      // A part can be hidden in two ways, by being inactive or by lying at a negative depth.
      if (!part->IsActive() || part->Position().z < 0) continue;
      if (part->name == "grid") {
        for (auto& dot : part->Children()) shown += dot->Get<SpriteWidget>()->SpriteName() == "page_cur" ? "o" : ".";
      } else {
        shown += part->name == "lbl_indicator" ? part->Get<Label>()->Text() : part->name == "btn_nextPage" ? ">" : "<";
      }
    }
    return shown;
  }
  // With several frames the finger rests before it is lifted, so that only the distance counts.
  // With a single frame it is lifted while moving, which makes a swipe. The 30 frames at the end
  // let the page settle.
  void Drag(float way, int frames) {
    const Vec2 middle = PixelsOf(pages->GetObject());
    Down(middle);
    for (int i = 1; i <= frames; ++i) Move(middle + Vec2{way * static_cast<float>(i) / static_cast<float>(frames), 0});
    if (frames > 1) Frame(3);  // the finger rests
    Up(middle + Vec2{way, 0});
    Frame(30);
  }

  Ref<UIPageScroll> pages;
};

TEST_F(PagesTest, PutsThingsOnPages) {
  // With eight to a page, 5 things need one page and no indicator, 24 need three and 72 need nine,
  // still drawn as dots. 73 need ten, which are told as a number counted from one: page 3 reads
  // "4/10". The button that would lead beyond either end is missing.
  const std::tuple<int, int, std::string> cases[] = {
      {0, 0, ""}, {5, 0, ""}, {24, 0, "o..>"}, {72, 8, "<........o"}, {73, 3, "<4/10>"}};
  for (auto& [count, page, indicator] : cases) {
    Fill(count, page);
    EXPECT_EQ(Indicator(), indicator) << count;
  }
  // 23 things leave seven for the third page, numbers 16 to 22.
  Fill(23, 2);
  EXPECT_THAT(Seen(), ElementsAre("16", "17", "18", "19", "20", "21", "22"));
  EXPECT_EQ(pages->GetObject().Get<PanelScrollView>()->GetGrid()->GetObject().ChildCount(), 3u);
  // Although Fill asks for page 0, a list that is filled again keeps its place as far as it can:
  // it stood on page 2, and ten things have only pages 0 and 1.
  Fill(10);
  EXPECT_EQ(pages->CurPageIndex(), 1) << "the last one that there still is";
  EXPECT_THAT(Seen(), ElementsAre("8", "9"));
}

TEST_F(PagesTest, MayBeFilledWhileTheyAreHidden) {
  // Filling and the frame after it happen while the list is inactive, so the indicator has to come
  // right once it is shown.
  pages->GetObject().SetActive(false);
  Fill(24);
  pages->GetObject().SetActive(true);
  Frame();
  EXPECT_EQ(Indicator(), "o..>");
}

TEST_F(PagesTest, TurnsByDragsSwipesButtonsAndTheWheel) {
  Notes notes;
  pages->OnPageIndexChange().Add(&notes, &Notes::Note);
  Fill(24);
  // 50 is too short for a slow drag to turn the page and 150 is enough, while a swipe needs only
  // 40.
  Drag(-50, 8);
  EXPECT_THAT(notes.Told(), ElementsAre()) << "springs back";
  EXPECT_THAT(Seen().front(), "0");
  Drag(-150, 8);
  EXPECT_THAT(notes.Told(), ElementsAre(1));
  EXPECT_EQ(Seen().front(), "8");
  Drag(-40, 1);
  EXPECT_THAT(notes.Told(), ElementsAre(2)) << "a short swipe";
  Drag(-200, 8);
  EXPECT_THAT(notes.Told(), ElementsAre()) << "there is no further one";
  // The button leads from page 2 to 1 and the wheel on to 0, one event each.
  Tap(pages->GetObject().FindDeep("btn_previousPage"));
  Wheel(PixelsOf(pages->GetObject()), 1);
  Frame(30);
  EXPECT_THAT(notes.Told(), ElementsAre(1, 0));
  EXPECT_EQ(Seen().front(), "0");
  // Page 7 is limited to the last one, 2, and is told at once. ResetPage goes back to 0 without an
  // event.
  pages->ScrollToPage(7);
  pages->ResetPage();
  EXPECT_THAT(notes.Told(), ElementsAre(2));
  EXPECT_EQ(pages->CurPageIndex(), 0);
}

TEST_F(PagesTest, HaveAFixedNumberOfPlaces) {
  // The template has two places, so the number of pages is half the number of things, rounded up.
  const auto panel = OpenText(R"(<Object size="600,400"><Pages class="PanelPageView" width="100%" height="100%">
      <Row class="PanelPage" field="_pageTemplate"><Sprite class="PanelItem" field="_items" sprite="card" size="100"/>
      <Sprite class="PanelItem" field="_items" sprite="card" size="100"/></Row></Pages></Object>)",
                              false);
  const auto view = panel->Below<PanelPageView>();
  Notes notes;
  view->OnPageIndexChange.Add(&notes, &Notes::Note);
  std::vector<int> filled;
  const auto fill = [&](Ref<Object>, int index) { filled.push_back(index); };
  view->InitItemsCount(3, fill);
  // All pages are filled at once, not only the visible one, and the fourth place gets no call.
  EXPECT_THAT(filled, ElementsAre(0, 1, 2));
  // Three things make pages 0 and 1 only, so there is no page 2, and both calls together bring a
  // single event for page 1.
  view->ShowPage(2);
  view->ShowPage(1);
  Frame(40);
  EXPECT_THAT(notes.Told(), ElementsAre(0, 1));
  // The second page holds only thing 2; its other place is switched off, not removed.
  const auto last = panel->Below<PanelScrollView>()->Find(1);
  EXPECT_TRUE(last->Child(0)->IsActive());
  EXPECT_FALSE(last->Child(1)->IsActive());
  view->InitItemsCount(22, fill);
  EXPECT_EQ(panel->FindDeep("lbl_indicator")->Get<Label>()->Text(), "1 / 11");
  // Even without things one page remains, so the index stays valid at 0.
  view->InitItemsCount(0, fill);
  EXPECT_EQ(view->TotalPageCount(), 1);
  EXPECT_EQ(view->PageIndex(), 0);
}

}  // namespace
}  // namespace kx
