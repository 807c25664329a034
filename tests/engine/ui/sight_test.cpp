/*
 * Checks which taps count: one that comes too soon after the thing under it has appeared, gone or
 * changed its meaning may be dropped, as the player can't have seen the change yet. Buttons lie
 * over one another on panels of different depth, and their handler and that of the map write into
 * the shared list hit, which the fixture empties before a test. Pass() lets time go by between a
 * change and a tap, so the seconds, and the order of the steps, are what is tested.
 */
#include "engine/input/gestures.hpp"
#include "engine/ui/meaning.hpp"
#include "tests/engine/ui/fixture.hpp"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> hit;

class PanelTarget : public Component {
  COMPONENT_CLASS(PanelTarget);

 public:
  void OnHit(Ref<Object> sender) { hit.push_back(sender->name); }
  void OnMap(const Gesture&) { hit.push_back("map"); }
};

COMPONENT(PanelTarget) { Bind<&Self::OnHit>(type); }

struct SightTest : UiTest {
  SightTest() { hit.clear(); }

  // The button is the panel's first child. With left at 0 it lies in the middle, so the panel's
  // own place can be tapped; otherwise Child(0) has to be asked. A button named close is also
  // marked as an exit.
  Ref<Object> ShowButton(const std::string& name, int depth, float left = 0) {
    panels.push_back(Show(fmt::format(R"(<Panel size="400" class="PanelTarget" depth="{}">
                                         <Object name="{}" class="TouchArea" exit="{}" size="100" offset="{},0" click="OnHit"/></Panel>)",
                                      depth, name, name == "close", left)));
    return panels.back();
  }

  std::vector<Ref<Object>> panels;
};

TEST_F(SightTest, ATapMeansWhatThePlayerHasSeenThere) {
  constexpr double NO_FIRST_CLICK = 0;
  struct Case {
    const char* what;
    std::function<void(Object& panel)> change;
    double sinceFirstClick;
    double sinceChange;
    std::vector<std::string> hit;
  };
  const auto nothing = [](Object&) {};
  const auto cover = [this](Object&) { ShowButton("box", 2); };
  const auto uncover = [](Object& panel) { panel.SetActive(false); };
  const auto blink = [this](Object& panel) {
    panel.SetActive(false);
    Frame();
    panel.SetActive(true);
  };
  // This box covers 100 to 200 and the button -50 to 50, so the place that is tapped hasn't
  // changed.
  const auto coverNeighbour = [this](Object&) { ShowButton("box", 2, 150); };
  const auto veil = [this](Object&) {
    panels.push_back(Show(R"(<Panel size="400" class="PanelTarget" depth="2">
                               <Object name="veil" size="100" class="TouchArea" veil="true" tap="OnHit"/></Panel>)"));
  };
  const auto mean = [](Object& panel) { StandFor(panel, 7, std::string("Ashford")); };
  // The second of waiting lets the first telling grow old, so that the tap comes shortly after the
  // repeated one alone.
  const auto meanTheSame = [this](Object& panel) {
    StandFor(panel, 7);
    ActOnce(panel);
    Pass(1);
    StandFor(panel, 7);
  };
  const auto act = [](Object& panel) { ActOnce(*panel.Child(0)); };
  // Both times count back from the last tap. For 0.3 and 0.2, the first click comes, 0.1 seconds
  // pass, the box comes up, and 0.2 seconds later the second tap falls on it and is dropped.
  const std::vector<Case> cases{
      {"a quick double click", nothing, 0.1, 0.1, {"button"}},
      {"a box that has just come up", cover, NO_FIRST_CLICK, 0.05, {}},
      {"a box that he has seen", cover, NO_FIRST_CLICK, 0.25, {"box"}},
      {"a box that came up after his first click", cover, 0.3, 0.2, {}},
      {"a box that came up long before his next click", cover, 0.6, 0.55, {"box"}},
      {"the map, where a button was", uncover, NO_FIRST_CLICK, 0.05, {}},
      {"the map, as he knows", uncover, NO_FIRST_CLICK, 0.25, {"map"}},
      {"a button behind a mask that came and went", blink, 0.3, 0.2, {}},
      {"the same, at an easy pace", blink, 0.48, 0.3, {"button"}},
      {"a button whose neighbour has changed", coverNeighbour, NO_FIRST_CLICK, 0.05, {"button"}},
      {"a button that he sees through a veil", veil, NO_FIRST_CLICK, 0.05, {"veil"}},
      {"a row that shows another record now", mean, NO_FIRST_CLICK, 0.05, {}},
      {"a row that is told anew after its deed", meanTheSame, NO_FIRST_CLICK, 0.05, {"button"}},
      {"a row that has shown it for a while", mean, NO_FIRST_CLICK, 0.25, {"button"}},
      {"a deed that his first click has done", act, 0.3, 0.3, {}},
  };
  world.Service<Gestures>().OnSimpleTap.Add(Object::Create("map")->Add<PanelTarget>().Get(), &PanelTarget::OnMap);
  for (const Case& each : cases) {
    const auto panel = ShowButton("button", 1);
    const Vec2 at = PixelsOf(*panel);
    Pass(1);
    if (each.sinceFirstClick > 0) {
      TapAtOnce(at);
      EXPECT_THAT(std::exchange(hit, {}), ElementsAre("button"));
      Pass(static_cast<float>(each.sinceFirstClick - each.sinceChange));
    }
    each.change(*panel);
    Pass(static_cast<float>(each.sinceChange));
    TapAtOnce(at);
    EXPECT_EQ(std::exchange(hit, {}), each.hit) << each.what;
    Pass(1);
    // The map's handler stays for the whole table, but a panel left over would take the next
    // case's taps.
    for (const auto& shown : std::exchange(panels, {})) shown->DestroyNow();
  }
}

TEST_F(SightTest, GlassHidesOnlyWhatWasPressedBefore) {
  const auto first = ShowButton("first", 1), second = ShowButton("second", 1, 150);
  Pass(1);
  // The glass takes the first tap, goes 0.2 seconds later, and after another 0.05 the second tap
  // reaches what was behind it.
  const auto tapBehindGlass = [this](Object& panel, float aside = 0) {
    const Vec2 at = PixelsOf(*panel.Child(0)) + Vec2{aside, 0};
    const auto glass =
        Show(R"(<Panel size="600" depth="2"><Object size="600" class="TouchArea" glass="true"/></Panel>)");
    Pass(0.3f);
    TapAtOnce(at);
    Pass(0.2f);
    glass->DestroyNow();
    Pass(0.05f);
    TapAtOnce(at);
  };
  TapAtOnce(PixelsOf(*first->Child(0)));
  tapBehindGlass(*first);
  // 35 pixels aside is still on the same button, which was pressed before the glass came, so this
  // tap is dropped too. The second button was never pressed and answers at once.
  tapBehindGlass(*first, 35);
  EXPECT_THAT(std::exchange(hit, {}), ElementsAre("first"));
  tapBehindGlass(*second);
  EXPECT_THAT(hit, ElementsAre("second"));
}

TEST_F(SightTest, WhoHammersOnAButtonDoesItsDeedOnce) {
  const auto panel = ShowButton("button", 1);
  Pass(1);
  for (int i = 0; i < 12; ++i) {
    TapAtOnce(PixelsOf(*panel));
    panel->SetActive(i % 4 != 0);  // a mask, say
    Frame(6);
  }
  EXPECT_THAT(std::exchange(hit, {}), ElementsAre("button"));
  Pass(0.4f);
  TapAtOnce(PixelsOf(*panel));
  EXPECT_THAT(hit, ElementsAre("button"));
}

TEST_F(SightTest, WhoHammersOnASlowMachineDoesTheDeedOnce) {
  constexpr float SLOW = 0.16f;  // seconds a frame
  const auto panel = ShowButton("button", 1);
  const Vec2 at = PixelsOf(*panel);
  Pass(1);
  for (int i = 0; i < 12; ++i) {
    // Press and release go into one frame, and a round takes two frames, 0.32 seconds. The panel
    // is hidden after rounds 1 to 3.
    GetWindow().Inject({.kind = WindowEvent::TouchDown, .at = at});
    GetWindow().Inject({.kind = WindowEvent::TouchUp, .at = at});
    Frame(1, SLOW);
    panel->SetActive(i < 1 || i > 3);
    Frame(1, SLOW);
  }
  EXPECT_THAT(hit, ElementsAre("button"));
}

TEST_F(SightTest, WindowsThatLieOverEachOtherCloseOneAfterTheOther) {
  ShowButton("buy", 1);
  for (const int depth : {2, 3, 4}) ShowButton("close", depth);
  const Vec2 at = PixelsOf(*panels.back());
  Pass(1);
  // panels[0] is buy, so the windows go from the top down. An exit answers 0.35 seconds after the
  // window above it has gone, but the last tap, after the same wait, mustn't buy anything.
  for (const int top : {3, 2, 1}) {
    TapAtOnce(at);
    panels[top]->DestroyNow();
    Pass(0.35f);
  }
  TapAtOnce(at);
  EXPECT_THAT(hit, ElementsAre("close", "close", "close"));
}

TEST_F(SightTest, AButtonThatChangesUnderTheFingerIsntClicked) {
  const auto panel = ShowButton("button", 1);
  Pass(1);
  Down(PixelsOf(*panel));
  StandFor(*panel, 2);
  Up(PixelsOf(*panel));
  EXPECT_THAT(hit, IsEmpty());
}

TEST_F(SightTest, AListThatHasJustComeUpScrolls) {
  Pass(1);
  std::string rows;
  for (int i = 0; i < 20; ++i) rows += R"(<ListRow><Label literal="row"/></ListRow>)";
  const auto list = Show(R"(<Column size="500,400"><List grow="1">)" + rows + "</List></Column>");
  // No time passes after the list has come up: the wait is for taps, and a drag works at once.
  Drag(PixelsOf(*list), PixelsOf(*list) - Vec2{0, 80});
  EXPECT_GT(list->Below<ScrollArea>()->GetObject().Position().y, 0);
}

}  // namespace
}  // namespace engine
