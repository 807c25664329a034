#include "engine/input/gestures.hpp"

#include <algorithm>

#include "engine/core/world.hpp"
#include "engine/input/input.hpp"

namespace engine {
namespace {

constexpr float DOUBLE_TAP_SECONDS = 0.3f;
constexpr float DOUBLE_TAP_PIXELS = 20;
constexpr float SLOW_TAP_SECONDS = 0.6f;  // a finger that was held still for less taps all the same
constexpr float SWIPE_PIXELS = 10;        // a finger that moved less still taps
constexpr float PIXELS_PER_NOTCH = 60;    // of the mouse wheel

}  // namespace

Gestures::Gestures(World& world) : _world(world), _input(world.Service<Input>()) {
  world.On(Stage::Events, [this] { Update(); });
}

void Gestures::Update() {
  if (!isOn) {
    _state = State::Free;
    _isPinching = false;
    return;
  }
  UpdatePinch();

  auto& touches = _input.Touches();
  if (_state == State::Free) {
    const auto begun =
        std::find_if(touches.begin(), touches.end(), [](auto& t) { return t.wentDown && !t.isOnWidget; });
    if (begun == touches.end() || touches.size() > 1) return;
    _finger = begun->id;
    _state = State::Down;
  }
  const auto finger = std::find_if(touches.begin(), touches.end(), [&](auto& t) { return t.id == _finger; });
  if (finger == touches.end()) {
    _state = State::Free;
  } else {
    UpdateFinger(*finger);
  }
}

void Gestures::UpdateFinger(const Touch& touch) {
  const Gesture gesture{touch.position, touch.start, touch.movement, 0, _input.TouchCount()};
  if (_state == State::Down || _state == State::LongTap) {
    if (_isPinching) {
      EndFinger(gesture);
      _state = State::Done;  // two fingers never tap
    } else if ((touch.position - touch.start).Length() > SWIPE_PIXELS) {
      if (_state == State::LongTap) OnLongTapEnd(gesture);
      _state = State::Swipe;
      OnSwipeStart(gesture);
    } else if (_state == State::Down && !touch.wentDown && !touch.wasReleased &&
               _world.GameTime() - touch.startTime >= longTapSeconds) {
      _state = State::LongTap;
      OnLongTapStart(gesture);
    }
  }
  // Also in the frame that it begins in: when frames are slow, a quick swipe has little more.
  if (_state == State::Swipe && touch.movement != Vec2{}) OnSwipe(gesture);
  if (!touch.wasReleased) return;
  // The finger may have lifted up to a frame before it is seen.
  const double held = _world.GameTime() - touch.startTime - _world.FrameTime();
  const bool isTap = _state == State::Down || (_state == State::LongTap && held < SLOW_TAP_SECONDS);
  EndFinger(gesture);
  if (isTap && !touch.isTooSoon) Tap(gesture);
  _state = State::Free;
}

void Gestures::EndFinger(const Gesture& gesture) {
  if (_state == State::LongTap) OnLongTapEnd(gesture);
  if (_state == State::Swipe) OnSwipeEnd(gesture);
}

void Gestures::Tap(const Gesture& gesture) {
  const double now = _world.GameTime();
  // The press and the release may each have come up to a frame before they are seen.
  const bool isSecond = now - _lastTapTime <= DOUBLE_TAP_SECONDS + 2 * _world.FrameTime() &&
                        (gesture.position - _lastTap).Length() <= DOUBLE_TAP_PIXELS;
  _lastTapTime = isSecond ? -1 : now;
  _lastTap = gesture.position;
  if (isSecond) {
    OnDoubleTap(gesture);
  } else {
    OnSimpleTap(gesture);
  }
}

void Gestures::UpdatePinch() {
  const auto report = [&](Vec2 center, float change) {
    const Gesture gesture{center, center, {}, change, 2};
    if (change > 0) OnPinchOut(gesture);
    if (change < 0) OnPinchIn(gesture);
  };
  auto& touches = _input.Touches();
  if (touches.size() == 2) {
    const Vec2 center = (touches[0].position + touches[1].position) / 2;
    const float spread = (touches[0].position - touches[1].position).Length();
    if (_isPinching) report(center, spread - _spread);
    _isPinching = true;
    _spread = spread;
  } else if (_input.Wheel() != 0) {
    _isPinching = true;
    report(_input.Pointer(), _input.Wheel() * PIXELS_PER_NOTCH);
  } else if (_isPinching) {
    _isPinching = false;
    OnPinchEnd({_input.Pointer(), _input.Pointer(), {}, 0, _input.TouchCount()});
  }
}

}  // namespace engine
