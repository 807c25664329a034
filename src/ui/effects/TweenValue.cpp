/*
 * Changes numbers and transforms over time or by gesture. TweenValue gets its progress from the
 * Tween base and passes a blended value to onUpdate; YAnimator moves its object along a sine
 * around the place it had at the start; UIPinch scales its object within limits.
 */
#include "ui/effects/TweenValue.hpp"

#include <algorithm>
#include <cmath>

#include "engine/input/gestures.hpp"
#include "engine/ui.hpp"

namespace kx {

COMPONENT(TweenValue) {
  type.Extends<Tween>();
  Bind<&Self::from, &Self::to>(type);
}

Ref<TweenValue> TweenValue::Begin(const Ref<Object>& object, float duration) {
  // An object that already has such a tween gets the same one back, with its old from, to and
  // onUpdate until the caller sets them.
  const auto tween = object->GetOrAdd<TweenValue>();
  tween->duration = duration;
  tween->Restart();
  return tween;
}

void TweenValue::Sample(float part, bool) {
  if (onUpdate) onUpdate(Lerp(from, to, std::clamp(part, 0.0f, 1.0f)), param);
}

COMPONENT(YAnimator) { Bind<&Self::yOffset, &Self::speed>(type); }

void YAnimator::Frame() {
  // The sum is an angle in radians: with a speed of 2, one full bob takes about 3.1 seconds.
  _passedTime += World::Current().FrameTime() * speed;
  GetObject().SetWorldPosition(_normalPosition + Vec3{0, yOffset * std::sin(_passedTime), 0});
}

COMPONENT(UIPinch) { Bind<&Self::smallest, &Self::largest>(type); }

void UIPinch::Wake() {
  Gestures& gestures = World::Current().Service<Gestures>();
  gestures.OnPinchIn.Add(this, &Self::OnPinch);
  gestures.OnPinchOut.Add(this, &Self::OnPinch);
}

void UIPinch::OnPinch(const Gesture& gesture) {
  const auto bounds = BoundsOf(GetObject(), GetObject());
  if (!bounds || bounds->width <= 0 || !IsRunning()) return;
  const float now = GetObject().Scale().x;
  // The width is measured in the object's own space, so the step grows with the scale. At a width
  // of 400, a pinch of 40 takes 1 to 1.1 and 2 to 2.2.
  GetObject().SetScale(Vec3{1, 1, 1} * std::clamp(now + now / bounds->width * gesture.pinch, smallest, largest));
}

}  // namespace kx
