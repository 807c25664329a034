/*
 * Opens small panels from markup, lets simulated time pass with Frame and Pass, and compares what
 * the effects show at chosen moments. The expected values follow from the sizes and durations in
 * each markup, so changing one means working out the other again. Progress bars have helpers that
 * build one and read its labels as a single string; the other tests read positions, depths or
 * texture offsets directly.
 */
#include "engine/input/input.hpp"
#include "engine/space/particles.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/effects/TweenValue.hpp"
#include "ui/widgets/PanelProgressHelper.hpp"
#include "ui/widgets/UIAnchor.hpp"
#include "ui/widgets/screen_adapters.hpp"

namespace kx {
namespace {

struct Motion : PanelTest {
  // The callback makes a level cost ten times its number, so level 3 is full at 30 and level 5 at
  // 50. The expected strings below rest on this.
  Ref<PanelProgressHelper> MakeBar(int level, int exp, int maxLevel) {
    const auto panel =
        OpenText(R"(<Row class="PanelProgressHelper" click="OnClick"><Label name="Level" field="_lbl_level"/>
        <Bar name="Bar" field="_pgb_exp"/><Label name="Exp" field="_lbl_exp"/></Row>)",
                 false);
    const auto bar = panel->Get<PanelProgressHelper>();
    bar->Init(level, exp, maxLevel, [](int l) { return l * 10; });
    return bar;
  }
  // The level is left out while its label is hidden, so "5/30" also proves that no gained level is
  // shown, whereas "+4 4/40" proves that one is.
  std::string State(const Ref<PanelProgressHelper>& bar) {
    const auto text = [&](const char* name) { return bar->GetObject().Find(name)->Get<Label>()->Text(); };
    return (bar->GetObject().Find("Level")->IsActive() ? text("Level") + " " : "") + text("Exp");
  }
};

TEST_F(Motion, BarsOfAWholeScreenSlideIn) {
  const auto panel = OpenText(R"(<Object width="100%" height="100%" class="UIEffect">
      <Row name="top" skin="hud" height="60" width="100%" place="top"/>
      <Sprite name="held" sprite="panel" size="80,200"><Component class="UIAnchor" side="right" pixelOffset="-40,0"/></Sprite>
      <Row name="middle" skin="panel" size="200,100"/></Object>)",
                              false);
  const auto y = [&](const char* name) { return panel->Find(name)->WorldPosition().y; };
  // The panel is invisible until its first frame; otherwise the bars would flash at their resting
  // places before they slide in.
  EXPECT_EQ(panel->Get<Panel>()->alpha, 0);
  Frame();
  EXPECT_EQ(panel->Get<Panel>()->alpha, 1);
  // The bar is 60 high, so its centre starts 30 above the screen's edge, just out of sight, and
  // comes to rest 30 below it.
  EXPECT_NEAR(y("top"), Screen::HEIGHT / 2 + 30, 1);
  EXPECT_GT(panel->Find("held")->WorldPosition().x, screen.Width() / 2);
  Pass(0.3f);
  EXPECT_NEAR(y("top"), Screen::HEIGHT / 2 - 30, 1);
  // The anchor's offset is in pixels while positions are in units, hence the factor for the 40.
  EXPECT_NEAR(panel->Find("held")->WorldPosition().x, screen.Width() / 2 - 40 * screen.UnitsPerPixel(), 1);
  EXPECT_NEAR(y("middle"), 0, 0.5f);
}

TEST_F(Motion, LevelsFillOneAfterTheOther) {
  const auto bar = MakeBar(3, 5, 10);
  EXPECT_EQ(State(bar), "5/30");
  // From 5 of 30, 25 are missing, which at one second for a full level takes 25/30 = 0.83 s.
  bar->SetDesLevelAndExp(5, 10);
  Pass(1);  // 0.83 s for the rest of the level, a short rest, and the next one begins
  EXPECT_EQ(State(bar), "+4 4/40");
  Pass(2);
  EXPECT_EQ(State(bar), "+5 10/50");
  // Going back to the level the bar was made with hides the level label again, so only the
  // experience is left.
  bar->SetDesLevelAndExp(3, 12);
  Pass(3);
  EXPECT_EQ(State(bar), "12/30");

  // The third argument is the highest level. There the bar has no next goal: it stays full at 1,
  // whatever the experience, and the text ends in "∞".
  const auto top = MakeBar(3, 15, 5);
  top->SetDesLevelAndExp(5, 7);
  Pass(2.2f);
  EXPECT_EQ(State(top), "+5(Max) 7/∞");
  EXPECT_EQ(top->GetObject().Below<Slider>()->Value(), 1);
}

TEST_F(Motion, ALightSweepsOverAButtonAgainAndAgain) {
  const auto button = OpenText(R"(<Button literal="Fight" style="primary"><Shine every="2"/></Button>)", false);
  // The sweep is read from the texture's offset, which runs from 1 before the button to -1 behind
  // it.
  const auto light = [&] { return button->Below<TextureWidget>(true)->uv.x; };
  Pass(0.9f);
  EXPECT_EQ(light(), 1);
  Pass(0.6f);
  EXPECT_NEAR(light(), 0, 0.2f);
  Picture("button_light");
  Pass(0.6f);
  EXPECT_EQ(light(), -1);
  Pass(1.5f);
  EXPECT_EQ(light(), -1);
  button->SetActive(false);
  button->SetActive(true);  // goes on without the rest of its wait
  // Switching the button off and on begins a new sweep at once: 0.2 s bring the offset from 1 to
  // about 0.5. Had the old wait gone on, it would still be -1.
  Pass(0.2f);
  EXPECT_NEAR(light(), 0.5f, 0.2f);
}

TEST_F(Motion, ParticlesStandBeforeTheirWidget) {
  const auto panel = OpenText(R"(<Object size="200">
      <Sprite name="crate" sprite="steel" size="100" depth="4"/>
      <Particles rate="0"><Component class="UIParticleDepth" widget="crate" depth="2" size="12"/>
        <Component class="UIParticleClip"/></Particles></Object>)",
                              false);
  const auto sparks = panel->Below<ParticleSystem>();
  // The rate is 0, yet one particle exists: the depth component brings it, with the size of 12
  // given in the markup.
  EXPECT_EQ(sparks->Particles().size(), 1u);
  EXPECT_EQ(sparks->Particles()[0].size, 12);
  // The depth counts from the named widget: 4 of the crate plus 2.
  EXPECT_EQ(sparks->GetObject().Get<Widget>()->depth, 6);
}

TEST_F(Motion, ValuesRunAndPinchesHaveLimits) {
  const auto panel = OpenText(R"(<Sprite sprite="panel" size="200,100" class="UIPinch"/>)", false);
  std::vector<float> values;
  const auto tween = TweenValue::Begin(panel, 0.1f);
  tween->to = 10;
  tween->onUpdate = [&](float value, const Ref<Object>&) { values.push_back(value); };
  Pass(0.2f);
  // The last update has to hit the goal exactly, even though 0.2 s overshoot the duration of 0.1
  // s.
  EXPECT_EQ(values.back(), 10);
  EXPECT_GT(values.size(), 2u);

  // Far more turns than needed, so that the scale surely meets its lower limit of 0.5.
  for (int i = 0; i < 100; ++i) {
    Wheel({10, 10}, -3);
  }
  EXPECT_FLOAT_EQ(panel->Scale().x, 0.5f);
}

TEST_F(Motion, ThingsOfAFixedSizeFitWideScreens) {
  const auto panel = OpenText(R"(<Object size="400">
      <Sprite name="widened" sprite="panel" size="200,40"><Component class="AutoAdaptVexoWidget"/></Sprite>
      <Object name="moved" size="10"><Component class="AutoAdaptPosition" anchor="right"/></Object>
      <Object name="stretched" size="10"><Component class="AutoAdaptScale" type="width"/></Object></Object>)",
                              false);
  Frame();
  const float extra = screen.Width() - UIManager::NORMAL_WIDTH;
  // On a screen of normal width nothing would be adapted and the checks below would prove nothing,
  // so the test stops here.
  ASSERT_GT(extra, 0);
  // The widget takes the whole extra width, cut to a whole number. The object moved to the right
  // gets only half of it, since positions count from the middle.
  EXPECT_EQ(panel->Find("widened")->Get<Widget>()->Width(), 200 + std::trunc(extra));
  EXPECT_NEAR(panel->Find("moved")->Position().x, extra / 2, 0.5f);
  // The scale has a margin of 0.01 on top of the ratio of the widths, and applies to x alone.
  EXPECT_NEAR(panel->Find("stretched")->Scale().x, screen.Width() / UIManager::NORMAL_WIDTH + 0.01f, 1e-4f);
  EXPECT_EQ(panel->Find("stretched")->Scale().y, 1);
}

}  // namespace
}  // namespace kx
