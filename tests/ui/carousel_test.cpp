/*
 * Turns a carousel by swipes and by jumps to an index, then compares the visible cards, read as a
 * string of letters, with what is expected. Data item 0 is shown as "a", item 1 as "b" and so on,
 * so one string tells both which cards are seen and their order. A test calls Make first, which
 * sets the carousel that the other helpers use.
 */
#include "tests/ui/fixture.hpp"
#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

/// A card that says what it stands for.
class PanelCarouselCard : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelCarouselCard);

 public:
  // The data must hold a std::string, as Fill puts in.
  void UpdateInfo(const Any& data) override { GetObject().Below<Label>()->SetText(data.As<std::string>()); }
};
COMPONENT(PanelCarouselCard) {}

struct CarouselTest : PanelTest {
  void Make(const std::string& attributes) {
    const auto panel = OpenText(
        "<Object size=\"800,500\" class=\"SpecialDragContainer TouchArea\" _rotateSpeed=\"0.3\" " + attributes +
            R"(><Card class="PanelCarouselCard" field="_item" size="300"><Label literal=" "/></Card></Object>)",
        false);
    carousel = panel->Get<SpecialDragContainer>();
    carousel->onDragFinished.Add(&notes, &Notes::Note);
  }
  void Fill(int count, int startPos) {
    std::vector<Any> data;
    for (int i = 0; i < count; ++i) data.push_back(std::string(1, static_cast<char>('a' + i)));
    carousel->SetData(data, true, startPos);
    Frame();
  }
  /// The cards that are seen, from left to right.
  std::string Seen() {
    // Keyed by x, so the map itself sorts the cards from left to right. Two visible cards at the
    // same x would count as one.
    std::map<float, std::string> seen;
    for (auto& label : carousel->GetObject().AllBelow<Label>()) {
      const Object& card = *label->GetObject().Parent();
      if (card.Get<Panel>()->alpha > 0) seen[card.Position().x] = label->Text();
    }
    std::string all;
    for (auto& [x, text] : seen) all += text;
    return all;
  }
  // A negative way drags to the left and turns to the next card. The 12 frames let the turn finish
  // before the cards are read.
  void Swipe(float way) {
    const Vec2 middle = PixelsOf(carousel->GetObject());
    Down(middle);
    Move(middle + Vec2{way, 0});
    Up(middle + Vec2{way, 0});
    Frame(12);
  }

  struct Notes : Referable {
    void Note(int index) { told.push_back(index); }
    std::vector<int> told;
  } notes;
  Ref<SpecialDragContainer> carousel;
};

TEST_F(CarouselTest, TurnsByACardUpToItsEnds) {
  Make("");
  Fill(3, 0);
  EXPECT_EQ(Seen(), "ab");
  Swipe(80);
  EXPECT_EQ(Seen(), "ab");
  Swipe(-80);
  EXPECT_EQ(Seen(), "abc");
  Swipe(-80);
  Swipe(-80);
  EXPECT_EQ(Seen(), "bc");
  // Two of the four swipes run against an end, and no index is told twice for it.
  EXPECT_THAT(notes.told, ElementsAre(0, 1, 2));
  Fill(0, 0);
  EXPECT_EQ(Seen(), "");
}

TEST_F(CarouselTest, GoesRoundTheShorterWay) {
  Make("_isCircle=\"true\"");
  Fill(5, 1);
  notes.told.clear();
  // From 1 to 4 among five cards is three steps forwards but two backwards, so it passes 0 and
  // then reaches 4.
  carousel->LoacationCard(4);
  carousel->UpdateCurCardInfo(1, "left out");
  Frame(40);
  EXPECT_THAT(notes.told, ElementsAre(0, 4));
  EXPECT_EQ(Seen(), "dea");
  // The index is that of the data, not of the place on screen: item 0 is the card on the right
  // here.
  carousel->UpdateCurCardInfo(0, std::string("x"));
  EXPECT_EQ(Seen(), "dex");
}

TEST_F(CarouselTest, ShowsPagesThatAreAllDifferent) {
  const auto panel = OpenText(R"(<Object size="800,500" class="SpecialDragContainer TouchArea" _rotateSpeed="0.3">
      <Card class="PanelCarouselCard"><Label literal=" "/><Sprite name="A" sprite="star"/></Card>
      <Card class="PanelCarouselCard"><Label literal=" "/><Sprite name="B" sprite="star"/></Card>
      <Card class="PanelCarouselCard"><Label literal=" "/><Sprite name="C" sprite="star"/></Card></Object>)",
                              false);
  carousel = panel->Get<SpecialDragContainer>();
  Fill(3, 2);
  EXPECT_EQ(Seen(), "bc");
  // Each page keeps the data of its own index, so the third page shows "c" wherever it is placed.
  EXPECT_EQ(panel->FindDeep("C")->Parent()->Below<Label>()->Text(), "c");
  carousel->LoacationCard(0);
  Frame(40);
  EXPECT_EQ(Seen(), "ab");
  EXPECT_EQ(panel->FindDeep("A")->Parent()->Position().x, 0);
}

}  // namespace
}  // namespace kx
