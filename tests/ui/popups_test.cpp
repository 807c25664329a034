/*
 * Opens popups over each other and checks the order in which they lie, where the shared shade
 * stands, and who learns that it is on top again. UIManager keeps the stack: opening, collapsing
 * and removing go through its static methods, and each change may renumber the depths of all
 * panels. The second argument of OpenText says whether a popup wants the shade. Two small
 * components act while they wake, that is, while the manager is still opening them.
 */
#include "tests/ui/fixture.hpp"
#include "ui/OnTopAgain.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

// A popup has a panel of its own besides those in the markup, so this one takes three depths and
// Two takes two.
constexpr const char* Three = R"(<Object size="600"><Panel size="10"/><Panel size="10"/></Object>)";
constexpr const char* Two = R"(<Object size="300"><Panel size="10"/></Object>)";

/// Has nothing to show.
class ShyPanel : public Component {
  COMPONENT_CLASS(ShyPanel);
  // Removes the popup from within its own opening, so the caller is left without one.
  void Wake() override { UIManager::RemovePopupPanel(&GetObject()); }
};
COMPONENT(ShyPanel) {}

/// Opens another one over itself as it wakes, and counts how often it comes to lie on top again.
class ProudPanel : public Component {
  COMPONENT_CLASS(ProudPanel);

 public:
  int timesOnTop = 0;

 private:
  // Registers for the event before it opens the other popup, so that the closing of that one is
  // counted.
  void Wake() override {
    OnTopAgain.Add(this, &Self::Count);
    UIManager::AddPopupPanel(UIManager::Instance()->_anchorCenter, "Panels", "PanelInfo", true);
  }
  void Count() { ++timesOnTop; }
};
COMPONENT(ProudPanel) {}

struct Popups : PanelTest {
  /// The depths of all panels of a popup, in tree order.
  static std::vector<int> Depths(const Ref<Object>& popup) {
    std::vector<int> depths;
    for (auto& panel : popup->AllBelow<Panel>(true)) depths.push_back(panel->depth);
    return depths;
  }
  Ref<Object> Shade() { return ui->_anchorCenter->Find("popBackground(Clone)"); }
};

TEST_F(Popups, LieOverEachOtherWithTheShadeBelowTheTopmostThatWantsIt) {
  // One depth is kept free below each popup for the shade: 20 below the first, which fills 21 to
  // 23, then 24 below the second, which fills 25 and 26.
  const auto a = OpenText(Three, true), b = OpenText(Two, false);
  EXPECT_THAT(Depths(a), ElementsAre(21, 22, 23));
  EXPECT_THAT(Depths(b), ElementsAre(25, 26));
  EXPECT_TRUE(Shade()->IsActive());
  EXPECT_EQ(Shade()->Get<Panel>()->depth, 20);

  // Put below the others, it takes 21 and 22 and moves them up by three: the shade goes to 23, the
  // first popup to 24 to 26, and the second to 28 and 29.
  const auto under = OpenText(Two, false, false);
  EXPECT_THAT(Depths(under), ElementsAre(21, 22));
  EXPECT_EQ(Shade()->Get<Panel>()->depth, 23);

  // Collapsing and restoring gives the popup its old place back.
  UIManager::CollapsPopupPanel(b);
  UIManager::RestorePopupPanel(b);
  EXPECT_THAT(Depths(b), ElementsAre(28, 29));

  // Of those left none wants the shade, so it goes off.
  UIManager::RemovePopupPanel(a);
  EXPECT_FALSE(Shade()->IsActive());
  // The manager has to notice by itself that this popup is gone and count only the one below.
  b->Destroy();  // not by the manager
  EXPECT_EQ(UIManager::PopupNum(), 1);
  UIManager::RemovePopupPanel();
  // The stack is empty by now, and one more call has to do nothing.
  UIManager::RemovePopupPanel();
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(Popups, MayCloseOrCoverThemselvesWhileTheyOpen) {
  EXPECT_FALSE(OpenText(R"(<Object size="300" class="ShyPanel"/>)", true));
  EXPECT_EQ(UIManager::PopupNum(), 0);
  EXPECT_FALSE(Shade()->IsActive());

  // The inner popup opens before the outer one is finished, yet it must end up above it.
  const auto below = OpenText(R"(<Object size="300" class="ProudPanel"/>)", true);
  EXPECT_EQ(UIManager::PopupNum(), 2);
  EXPECT_LT(Depths(below)[0], ui->_anchorCenter->Find("PanelInfo(Clone)")->Get<Panel>()->depth);
  UIManager::RemovePopupPanel();
  EXPECT_EQ(UIManager::PopupNum(), 1);
  EXPECT_EQ(below->Get<ProudPanel>()->timesOnTop, 1);
}

TEST_F(Popups, LearnThatTheyLieOnTopAgain) {
  // The listener sits on a child, not on the window itself, and is still told.
  const auto window = OpenText(R"(<Object size="600"><Object name="page" class="ProudPanel"/></Object>)", true);
  UIManager::RemovePopupPanel();
  const int& times = window->Find("page")->Get<ProudPanel>()->timesOnTop;
  EXPECT_EQ(times, 1);

  // The store wants the shade and so covers the window for real. The window is told only once the
  // question below the store has gone too.
  const auto question = OpenText(Two, false), store = OpenText(Two, true);
  UIManager::RemovePopupPanel(store);
  EXPECT_EQ(times, 1) << "the question is still there";
  UIManager::RemovePopupPanel(question);
  EXPECT_EQ(times, 2);

  // A single box without a shade doesn't count as covering, so closing it tells nobody.
  UIManager::RemovePopupPanel(OpenText(Two, false));
  EXPECT_EQ(times, 2) << "after a mere box";
}

TEST_F(Popups, SwitchTheSceneOffAndKeepTheirTogglesApart) {
  constexpr const char* Tabs = R"(<Tabs><Tab name="a" on="true"/><Tab name="b"/></Tabs>)";
  // Both popups have toggles of the same names. Turning one on must switch off its neighbour in
  // the same popup, not its namesakes in the other.
  const auto one = OpenText(Tabs, false), other = OpenText(Tabs, false);
  Frame();
  Tap(other->Find("b"));
  EXPECT_TRUE(one->Find("a")->Get<Toggle>()->IsOn());
  EXPECT_FALSE(other->Find("a")->Get<Toggle>()->IsOn());

  // This panel belongs to the scene. It is switched off as long as a popup with a shade is open
  // and comes back afterwards.
  const auto skipped = Object::Create("5btSkip", ui->_anchorLeft)->Add<Panel>();
  const auto dimming = OpenText(Two, true);
  EXPECT_FALSE(skipped->IsEnabled());
  UIManager::RemovePopupPanel(dimming);
  EXPECT_TRUE(skipped->IsEnabled());
}

TEST_F(Popups, StayOutOfSightWhenTheyHideThemselvesAtOnce) {
  const auto window = OpenText(Two, true)->Get<Panel>();
  EXPECT_LT(window->alpha, 1) << "it fades in";
  // The fade is still running when the alpha is set to 0, and must not raise it again.
  window->alpha = 0;
  Pass(0.5f);
  EXPECT_EQ(window->alpha, 0);
}

TEST_F(Popups, WithoutATemplateFailBeforeTheyCoverAnything) {
  // The template is looked up before anything is changed; otherwise a shade would stay behind with
  // no popup to close it.
  EXPECT_THROW(UIManager::AddPopupPanel(ui->_anchorCenter, "Panels", "panelNobodyDrew.morvel", true),
               std::invalid_argument);
  EXPECT_FALSE(UIManager::Popuping());
  EXPECT_FALSE(Shade()->IsActive());
}

/// Presses every button of every box twice, as fast as a finger can.
TEST_F(Popups, StandADoubleClickOnEveryButton) {
  for (const char* name : {"panelMessageBoxSimple", "panelMessageBoxGroup", "panelCostBox", "panelCostDiamonBox",
                           "panelCostCrystalBox", "panelCostMoneyBox", "PanelInfo"}) {
    // The number of buttons is known only once the box is open, so the loop starts with one round
    // and corrects the count there. Each round opens a new box, because a press may close it.
    size_t count = 1;
    for (size_t i = 0; i < count; ++i) {
      const auto box = UIManager::AddPopupPanel(ui->_anchorCenter, "Panels", name, true);
      Frame();
      const auto buttons = box->AllBelow<Button>();
      count = buttons.size();
      const Vec2 at = PixelsOf(buttons[i]->GetObject());
      // The position was taken before, so the second tap lands at the same place even when the
      // first has closed the box.
      Tap(at);
      Tap(at);
      // The reference is empty if a button has closed the box already.
      if (box) UIManager::RemovePopupPanel(box);
      Frame(2);
      EXPECT_EQ(UIManager::PopupNum(), 0) << name;
      EXPECT_FALSE(screen.At({})) << name;
    }
    EXPECT_GE(count, 1u);
  }
}

}  // namespace
}  // namespace kx
