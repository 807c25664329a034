#pragma once

#include <functional>

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"

namespace engine {
struct Gesture;
}

namespace kx {

/// Runs a number from one value to another and tells each on the way.
///
///     const auto tween = TweenValue::Begin(_bar, 0.5f);
///     tween->to = 100;
///     tween->onUpdate = [](float value, const Ref<Object>& bar) { Show(bar, value); };
class TweenValue : public Tween {
  COMPONENT_CLASS(TweenValue);

 public:
  float from = 0, to = 1;
  Ref<Object> param;  ///< handed back with every value
  std::function<void(float value, const Ref<Object>& param)> onUpdate;

  /// Starts anew on an object. Without a duration it is at its end at once.
  static Ref<TweenValue> Begin(const Ref<Object>& object, float duration);

 private:
  void Sample(float part, bool isFinished) override;
};

/// Lets its object bob up and down.
class YAnimator : public Component {
  COMPONENT_CLASS(YAnimator);

 public:
  float yOffset = 0;  ///< how far
  float speed = 0;    ///< how fast

 private:
  void Start() override { _normalPosition = GetObject().WorldPosition(); }
  void Frame() override;

  Vec3 _normalPosition;
  float _passedTime = 0;
};

/// Scales its object with two fingers, or with the wheel.
class UIPinch : public Component {
  COMPONENT_CLASS(UIPinch);

 public:
  float smallest = 0.5f, largest = 4;

 private:
  void Wake() override;
  void OnPinch(const Gesture& gesture);
};

}  // namespace kx
