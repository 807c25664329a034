/*
 * Plays touches and wheel turns into Input, lets the world step by chosen times and compares what
 * Gestures reported. Hearer appends a word for each callback to one string, so a test checks kind,
 * number and order of the gestures at once. Touches are only looked at during a step, so each
 * change of a finger is followed by one.
 */
#include "engine/input/gestures.hpp"

#include <gmock/gmock.h>

#include "engine/core.hpp"
#include "engine/input/input.hpp"

namespace engine {
namespace {

class Hearer : public Component {
 public:
  void OnTap(const Gesture&) { heard += "tap "; }
  void OnDouble(const Gesture&) { heard += "double "; }
  void OnLongStart(const Gesture&) { heard += "long( "; }
  void OnLongEnd(const Gesture&) { heard += ")long "; }
  void OnSwipeStart(const Gesture&) { heard += "swipe( "; }
  void OnSwipe(const Gesture&) { heard += "move "; }
  void OnSwipeEnd(const Gesture&) { heard += ")swipe "; }
  // The pinch is cut to a whole number, so that it reads the same in the expected text.
  void OnPinchOut(const Gesture& gesture) { heard += "out" + std::to_string(static_cast<int>(gesture.pinch)) + " "; }
  void OnPinchEnd(const Gesture&) { heard += ")pinch "; }

  std::string heard;
};

struct GesturesTest : testing::Test {
  GesturesTest() {
    gestures.OnSimpleTap.Add(hearer.Get(), &Hearer::OnTap);
    gestures.OnDoubleTap.Add(hearer.Get(), &Hearer::OnDouble);
    gestures.OnLongTapStart.Add(hearer.Get(), &Hearer::OnLongStart);
    gestures.OnLongTapEnd.Add(hearer.Get(), &Hearer::OnLongEnd);
    gestures.OnSwipeStart.Add(hearer.Get(), &Hearer::OnSwipeStart);
    gestures.OnSwipe.Add(hearer.Get(), &Hearer::OnSwipe);
    gestures.OnSwipeEnd.Add(hearer.Get(), &Hearer::OnSwipeEnd);
    gestures.OnPinchOut.Add(hearer.Get(), &Hearer::OnPinchOut);
    gestures.OnPinchEnd.Add(hearer.Get(), &Hearer::OnPinchEnd);
  }
  // The finger is down for one step of 0.05 seconds, and the step after the release lets the tap
  // be reported before the next begins.
  void Tap(Vec2 at) {
    input.TouchDown(0, at);
    world.Step(0.05f);
    input.TouchUp(0, at);
    world.Step(0.05f);
  }

  // Has to stand before the members below, which take their services from it.
  World world;
  Input& input = world.Service<Input>();
  Gestures& gestures = world.Service<Gestures>();
  Ref<Hearer> hearer = Object::Create("hearer")->Add<Hearer>();
};

TEST_F(GesturesTest, TellsTapsApart) {
  Tap({100, 100});
  Tap({105, 100});
  Tap({105, 100});  // a third one begins anew
  Tap({400, 100});  // too far away for a double tap
  EXPECT_EQ(hearer->heard, "tap double tap tap ");
}

TEST_F(GesturesTest, ALongTapGoesOnAsASwipe) {
  input.TouchDown(0, {100, 100});
  // The finger rests for 0.4 seconds, enough for a long tap. The move by 50 then ends that and
  // starts a swipe, and each of the two steps with a new place gives one "move".
  for (int i = 0; i < 4; ++i) world.Step(0.1f);
  input.TouchMove(0, {150, 100});
  world.Step(0.1f);
  input.TouchMove(0, {160, 100});
  world.Step(0.1f);
  input.TouchUp(0, {160, 100});
  world.Step(0.1f);
  EXPECT_EQ(hearer->heard, "long( )long swipe( move move )swipe ");
}

TEST_F(GesturesTest, ASlowTapIsATapToo) {
  // Held for 0.4 seconds, the long tap is followed by a tap on release; held for 0.8 it is not, so
  // the limit lies between.
  for (const int frames : {4, 8}) {
    input.TouchDown(0, {100, 100});
    for (int i = 0; i < frames; ++i) world.Step(0.1f);
    input.TouchUp(0, {100, 100});
    world.Step(0.1f);
  }
  EXPECT_EQ(hearer->heard, "long( )long tap long( )long ") << "who holds it for longer means something else";
}

TEST_F(GesturesTest, ATapStaysATapWhileFramesAreSlow) {
  input.TouchDown(0, {100, 100});
  // One step of 0.3 seconds passes with the finger down, and it is still a plain tap.
  world.Step(0.3f);
  input.TouchUp(0, {100, 100});
  world.Step(0.3f);
  EXPECT_EQ(hearer->heard, "tap ");
  hearer->heard = "";
  // 300 away from the first tap, so the two can't count as a double tap.
  input.TouchDown(0, {400, 100});
  // Two steps make 0.6 seconds, long enough to start a long tap, yet the release still counts as a
  // tap.
  for (int i = 0; i < 2; ++i) world.Step(0.3f);
  input.TouchUp(0, {400, 100});
  world.Step(0.3f);
  EXPECT_EQ(hearer->heard, "long( )long tap ") << "it was held for little more than a frame";
}

TEST_F(GesturesTest, ATouchOnAWidgetIsNoGesture) {
  input.TouchDown(0, {100, 100});
  // Marked before the step, since that is when the gestures look at the touch; the mark also holds
  // for the release.
  input.Touches()[0].isOnWidget = true;
  world.Step(0.1f);
  input.TouchUp(0, {100, 100});
  world.Step(0.1f);
  EXPECT_EQ(hearer->heard, "");
}

TEST_F(GesturesTest, TwoFingersAndTheWheelPinch) {
  input.TouchDown(1, {100, 100});
  input.TouchDown(2, {200, 100});
  world.Step(0.1f);
  // The distance between the fingers grows from 100 to 130, which is reported as 30. Lifting both
  // ends the pinch and leaves no tap behind.
  input.TouchMove(2, {230, 100});
  world.Step(0.1f);
  input.TouchUp(1, {100, 100});
  input.TouchUp(2, {230, 100});
  world.Step(0.1f);
  world.Step(0.1f);
  EXPECT_EQ(hearer->heard, "out30 )pinch ");
  hearer->heard = "";
  // One turn of the wheel counts as a pinch of 60. No finger is lifted here, so the pinch has to
  // end by itself within the two steps.
  input.Scroll({10, 10}, 1);
  world.Step(0.1f);
  world.Step(0.1f);
  EXPECT_EQ(hearer->heard, "out60 )pinch ");
}

}  // namespace
}  // namespace engine
