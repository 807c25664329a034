/*
 * Checks the overlays that explain a window: forced ones leave just their target open to taps, the
 * others only point. The fixture opens a small window, a test attaches a guide to it, and taps
 * then move the guide from entry to entry until its step is marked as done. Finished steps are
 * kept in LobbyGuideManager, which is shared, so a guide that is done does not show again.
 */
#include "app/device/GameAndroidManager.hpp"
#include "mission/guide/GuideBoxPick.hpp"
#include "mission/guide/PanelGuideNew.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

struct OverlaysTest : OnlineTest {
  OverlaysTest() { LobbyGuideManager::Instance()->isGetGuideData = true; }

  static bool IsDone(GuideStepEnum step) { return LobbyGuideManager::Instance()->IsDone(step); }
  // Lets three frames pass first, since an overlay needs time to appear or leave after a tap.
  bool Tells(const char* key) {
    Frame(3);
    return Shows(Text(key));
  }

  Ref<Object> window = OpenText(R"(<Window titleLiteral="Result" close="OnClose" width="600">
                                     <Row name="ListNew" spread="between">
                                       <Row name="Anchor - BottomLeft"><Button name="2-btSelectAll" text="CANCEL"/></Row>
                                       <Row name="Btns"><Button name="Conbine" text="OK"/></Row>
                                     </Row>
                                   </Window>)",
                                false);
  // These search in window, so they must be declared after it. They turn false once their objects
  // are destroyed, which the tests use to see that the window has closed.
  Ref<Object> left = window->FindDeep("2-btSelectAll"), right = window->FindDeep("Conbine"),
              close = window->FindDeep("Close");
};

TEST_F(OverlaysTest, ForcedOnesComeInOrderAndLeaveOnlyTheirTargetOpen) {
  UIGuide::SetRunningId(20);
  LobbyGuideManager::ResultGuide(window, right, close);
  ASSERT_TRUE(Tells("Lobby_Guide_Tip14"));
  EXPECT_FALSE(Tells("Lobby_Guide_Tip15"));
  EXPECT_FALSE(CanTap(left) || CanTap(close));
  Picture("forced");
  // Taps the tip's own text, which must not count as a tap on the target.
  Tap(PixelsOf(LabelOf(Text("Lobby_Guide_Tip14"))->GetObject()));
  EXPECT_TRUE(Tells("Lobby_Guide_Tip14")) << "only its target ends it";

  Tap(right);
  EXPECT_TRUE(Tells("Lobby_Guide_Tip15"));
  EXPECT_TRUE(IsDone(GuideStepEnum::Step10));
  Picture("forced-close");
  Tap(close);
  EXPECT_FALSE(window);
}

TEST_F(OverlaysTest, NoneLocksThePlayerIn) {
  UIGuide::SetRunningId(20);
  UIGuide::AttachForced(window, UIGuide::RESULT_REWARD, GuideStepEnum::Step10, {.hand = right});
  const auto isFree = [&] {
    Frame(3);
    return CanTap(left);
  };
  ASSERT_FALSE(isFree());
  // Hiding the target only suspends the hold, which is back as soon as the button is shown again.
  right->SetActive(false);
  EXPECT_TRUE(isFree()) << "hidden";
  right->SetActive(true);
  EXPECT_FALSE(isFree());

  UIManager::ShowMessageBox({.text = "News", .buttons = {"Read"}});
  Tap("Read");
  EXPECT_FALSE(isFree());
  right->SetPosition({5000, 0, 0});
  EXPECT_TRUE(isFree()) << "scrolled away";
  right->Destroy();
  EXPECT_TRUE(isFree()) << "gone";
  // With its target destroyed, the guide removes itself from the window instead of waiting on.
  EXPECT_FALSE(window->Get<UIGuide>());
}

TEST_F(OverlaysTest, OneThatIsNotForcedGoesThroughItsEntriesOnce) {
  // With the right button hidden, the guide has to ask for the left one first. The last test with
  // this guide leaves it visible, and that entry is skipped.
  right->SetActive(false);
  LobbyGuideManager::CombineGuide(window);
  ASSERT_TRUE(Tells("Lobby_Guide_Tip18"));
  Picture("tip");
  Tap(Text("Lobby_Guide_Tip18"));
  Frame(2);
  EXPECT_TRUE(CanTap(close));
  Tap(left);
  right->SetActive(true);
  Frame(2);
  // The step is not done before the last entry has been tapped, so a guide left halfway can come
  // again.
  EXPECT_FALSE(IsDone(GuideStepEnum::Step12));
  Tap(right);
  Frame(2);
  EXPECT_TRUE(IsDone(GuideStepEnum::Step12));

  LobbyGuideManager::CombineGuide(window);
  EXPECT_FALSE(Tells("Lobby_Guide_Tip18"));
}

TEST_F(OverlaysTest, TheBackKeyLeavesATipBeforeItsWindow) {
  // This component handles the back key, which the test sends as Escape. Each press closes one
  // layer: first the tip, then the window.
  ui->GetObject().Add<GameAndroidManager>();
  LobbyGuideManager::CombineGuide(window);
  ASSERT_TRUE(Tells("Lobby_Guide_Tip18"));
  Pass(0.3f);
  Key("Escape");
  Frame(2);
  EXPECT_FALSE(Tells("Lobby_Guide_Tip18"));
  ASSERT_TRUE(window);
  Key("Escape");
  Frame(2);
  EXPECT_FALSE(window);
}

TEST_F(OverlaysTest, NoneAsksForWhatIsDoneAlready) {
  LobbyGuideManager::CombineGuide(window);
  ASSERT_TRUE(Tells("Lobby_Guide_Tip18"));
  Tap(Text("Lobby_Guide_Tip18"));
  Frame(2);
  EXPECT_EQ(right, window->Get<UIGuide>()->_data.front().hand) << "those who are to be combined are selected";
}

TEST_F(OverlaysTest, AnAreaIsFramedAndABoxIsDrawn) {
  UIGuide::Attach(window, UIGuide::LEADERSHIP, GuideStepEnum::Step8,
                  {{.pos = GuidePostion::Bottom,
                    .description = "Lobby_Guide_Tip13",
                    .faqLabel = "Lobby_Guide_FAQ3",
                    .area = left,
                    .areaWidth = 170,
                    .areaHeight = 64,
                    .arrowPos = ArrowPostion::Down}});
  const auto hint = OpenText("<Object><BoxPickHint/></Object>", false)->Below<GuideBoxPick>();
  hint->SetBox({300, 100});
  Pass(2.1f);
  EXPECT_TRUE(Tells("Lobby_Guide_FAQ3"));
  Picture("area");
  const Vec2 box = hint->GetObject().Child(0)->Get<Widget>()->Size();
  // Checked first, because a box that was never drawn would pass the ratio below with 0 by 0.
  EXPECT_GT(box.y, 0);
  // The drawn box keeps the shape given to SetBox, 300 to 100, whatever its size: a height of 40
  // needs a width of 120.
  EXPECT_NEAR(box.x, 3 * box.y, 0.1f);
}

}  // namespace
}  // namespace kx
