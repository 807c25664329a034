// The tests' own player has to fail where a real one would.

#include <fmt/ranges.h>
#include <gtest/gtest-spi.h>

#include "engine/input/gestures.hpp"
#include "tests/engine/ui/fixture.hpp"

namespace engine {
namespace {

struct DriverTest : UiTest {
  // Cuts short the wait that a test below expects to be in vain.
  DriverTest() { patience = 1; }
};

TEST_F(DriverTest, FailsWhereAFingerWould) {
  Show(R"(<Row>
    <Object size="200"><Button literal="Covered"/><Object name="Lid" size="200" class="TouchArea"/></Object>
    <Button literal="Hidden" active="false"/><Button literal="Away" free="true" offset="2000,0"/>
  </Row>)");
  // The lid is as large as the object that holds the button and comes after it, so it catches the
  // tap. The failure has to name it.
  EXPECT_NONFATAL_FAILURE(Tap("Covered"), "/Lid");
  EXPECT_NONFATAL_FAILURE(Tap("Hidden"), "it isn't there");
  EXPECT_NONFATAL_FAILURE(Tap("Away"), "off the screen");
  EXPECT_NONFATAL_FAILURE(Wait([] { return false; }), "Waited in vain");
}

TEST_F(DriverTest, ScrollsToWhatAListHides) {
  std::string rows;
  for (int i = 0; i < 20; ++i) rows += fmt::format(R"(<Button literal="Row {}"/>)", i);
  Show(R"(<Card><List size="300,200">)" + rows + "</List></Card>");
  EXPECT_FALSE(CanTap("Row 6"));
  ScrollTo("Row 19");
  EXPECT_FALSE(CanTap("Row 0"));
  // The way back up has to work too, as row 0 was out of reach at the other end.
  ScrollTo("Row 0");
}

TEST_F(DriverTest, MakesTheGesturesOfABattlefield) {
  struct Hand : Component {
    void OnDoubleTap(const Gesture&) { felt.insert("double tap"); }
    void OnLongTap(const Gesture&) { felt.insert("long tap"); }
    void OnSwipe(const Gesture&) { felt.insert("swipe"); }
    void OnPinchOut(const Gesture&) { felt.insert("pinch out"); }
    // Empties the set as it reads it, so each check sees just the gestures since the last one. A
    // second gesture of another kind would show up in the joined text.
    std::string Felt() { return fmt::to_string(fmt::join(std::exchange(felt, {}), ", ")); }
    std::set<std::string> felt;
  };
  const auto hand = Object::Create("hand")->Add<Hand>();
  Gestures& gestures = world.Service<Gestures>();
  gestures.OnDoubleTap.Add(hand.Get(), &Hand::OnDoubleTap);
  gestures.OnLongTapStart.Add(hand.Get(), &Hand::OnLongTap);
  gestures.OnSwipeEnd.Add(hand.Get(), &Hand::OnSwipe);
  gestures.OnPinchOut.Add(hand.Get(), &Hand::OnPinchOut);
  DoubleTap({300, 300});
  EXPECT_EQ(hand->Felt(), "double tap");
  // The four events are queued without a frame between them.
  for (const auto kind : {WindowEvent::TouchDown, WindowEvent::TouchUp, WindowEvent::TouchDown, WindowEvent::TouchUp}) {
    GetWindow().Inject({.kind = kind, .at = {300, 300}});
  }
  Pass(0.5f);  // a slow frame has got all of it at once
  EXPECT_EQ(hand->Felt(), "double tap");
  Hold({300, 300}, 0.5f);
  EXPECT_EQ(hand->Felt(), "long tap");
  Drag({300, 300}, {500, 300});
  EXPECT_EQ(hand->Felt(), "swipe");
  Pinch({300, 300}, 100, 300);
  EXPECT_EQ(hand->Felt(), "pinch out");
}

TEST(DriverFaults, FailATestThatDoesNotExpectThem) {
  // Run by hand and not by the framework, which calls neither SetUp nor TearDown here. TestBody is
  // pure virtual in the base and needs a body.
  struct Played : UiTest {
    void TestBody() override {}
  };
  // The played test is destroyed when this returns, so failures from its destructor also fall
  // within the expectations below.
  const auto play = [](const std::function<void(Played&)>& test) {
    Played played;
    test(played);
  };
  const auto throws = [](Played& test) {
    // The exception must become a failure of the test rather than escape from Frame.
    test.world.On(Stage::Frame, [] { throw std::runtime_error("it rains"); });
    test.Frame();
  };
  const auto lacksText = [](Played&) {
    Texts::SetSource([](std::string_view) { return std::nullopt; });
    Texts::Get("NO_SUCH_KEY");
  };
  EXPECT_NONFATAL_FAILURE(play(throws), "it rains");
  EXPECT_NONFATAL_FAILURE(play(lacksText), "NO_SUCH_KEY");
  EXPECT_NONFATAL_FAILURE(play([](Played& test) { test.ExpectFault("snow"); }), "didn't happen");
  // Stands outside the failure macros, so a fault that was announced and did occur must pass
  // without a failure.
  play([&](Played& test) {
    test.ExpectFault("rains");
    throws(test);
  });
}

}  // namespace
}  // namespace engine
