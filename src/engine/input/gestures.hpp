#pragma once

#include "base/delegate.hpp"
#include "engine/core/math.hpp"

namespace engine {

using namespace base;

class Input;
class World;
struct Touch;

struct Gesture {
  Vec2 position;  ///< pixels from the bottom left corner
  Vec2 start;
  Vec2 delta;       ///< since the last call
  float pinch = 0;  ///< how far two fingers moved apart, in pixels; negative when together
  int touches = 1;
};

/// What fingers do on the world itself, beside its widgets. A second tap close to the first is a double tap alone.
/// After a long tap the finger goes on as a swipe. The mouse wheel is a pinch of two fingers.
class Gestures {
 public:
  explicit Gestures(World& world);

  Event<const Gesture&> OnSimpleTap, OnDoubleTap;
  Event<const Gesture&> OnLongTapStart, OnLongTapEnd;
  Event<const Gesture&> OnSwipeStart, OnSwipe, OnSwipeEnd;
  /// Reported anywhere, on widgets too.
  Event<const Gesture&> OnPinchIn, OnPinchOut, OnPinchEnd;

  /// Off, no gesture is reported.
  bool isOn = true;
  /// How long a finger rests before it makes a long tap.
  float longTapSeconds = 0.25f;

 private:
  enum class State { Free, Down, LongTap, Swipe, Done };

  void Update();
  void UpdateFinger(const Touch& touch);
  void UpdatePinch();
  void Tap(const Gesture& gesture);
  void EndFinger(const Gesture& gesture);

  World& _world;
  Input& _input;
  State _state = State::Free;
  int64_t _finger = 0;

  double _lastTapTime = -1;
  Vec2 _lastTap;
  bool _isPinching = false;
  float _spread = 0;
};

}  // namespace engine
