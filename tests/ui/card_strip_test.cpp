/*
 * Drives a strip of four cards with touches and reads back the chosen indices it reports and the
 * scale of its cards. Set-up selects card 1 and runs two frames, so a test starts from a settled
 * strip.
 */
#include "tests/ui/fixture.hpp"
#include "ui/lists/CardStrip.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

struct CardStripTest : PanelTest {
  void SetUp() override {
    const auto panel = OpenText(R"(
      <Object size="700,300">
        <CardStrip cell="200" height="200" width="600" place="center"><Card size="190"><Label literal="1"/></Card></CardStrip>
      </Object>)",
                                false);
    strip = panel->Below<CardStrip>();
    // Added before Show, so that the first selection is noted too: the log already holds 1 when
    // the test begins.
    strip->onChosen.Add(&notes, &Notes::Note);
    strip->Show<Object>(std::vector{"a", "b", "c", "d"}, 1,
                        [](const Ref<Object>& card, const char* name) { card->Below<Label>()->SetText(name); });
    Frame(2);
  }
  float ScaleOf(int card) const { return strip->CardAt(card)->Scale().x; }

  struct Notes : Referable {
    void Note(int index) { told.push_back(index); }
    std::vector<int> told;
  } notes;
  Ref<CardStrip> strip;
};

TEST_F(CardStripTest, TheCardThatIsDraggedToTheMiddleIsChosen) {
  EXPECT_THAT(notes.told, ElementsAre(1));
  EXPECT_FLOAT_EQ(ScaleOf(1), 1);
  EXPECT_FLOAT_EQ(ScaleOf(2), 0.7f);
  const Vec2 middle = PixelsOf(strip->GetObject());
  Down(middle);
  // A move to the left brings card 2 to the middle. The 60 frames after the release let the strip
  // settle by itself.
  Move(middle - Vec2{170, 0});
  Frame(5);  // the finger rests, and gives no momentum
  Up(middle - Vec2{170, 0});
  Frame(60);
  EXPECT_THAT(notes.told, ElementsAre(1, 2));
  EXPECT_NEAR(ScaleOf(2), 1, 0.01);
  strip->Choose(0);
  Frame(60);
  EXPECT_THAT(notes.told, ElementsAre(1, 2, 0)) << "it passes the one between them";
}

}  // namespace
}  // namespace kx
