/*
 * Moves a factor between 0 and 1 over time, turns it into a part of the way by curve or keys, and
 * lets the subclass set its property to that. Play enables the component, Advance then moves the
 * factor frame by frame, and Finish disables it, shows the end and tells the listeners. With a
 * duration above 0, the two looping modes never get to Finish.
 */
#include "engine/motion/tween.hpp"

#include <algorithm>

#include "engine/core/tinted.hpp"

namespace engine {
namespace {

float AlongKeys(const std::vector<Vec2>& keys, float time) {
  // The keys must not be empty, which Show checks, and must be in order of time. Two at the same
  // time make a jump: the loop never divides by their distance of 0.
  if (time <= keys.front().x) return keys.front().y;
  for (size_t i = 1; i < keys.size(); ++i) {
    if (time < keys[i].x) return Lerp(keys[i - 1].y, keys[i].y, (time - keys[i - 1].x) / (keys[i].x - keys[i - 1].x));
  }
  return keys.back().y;
}

}  // namespace

COMPONENT(Tween) {
  Bind<&Self::duration, &Self::delay, &Self::loop, &Self::curve, &Self::keys, &Self::finishMethod>(type);
  BindOptional<&Self::finishTarget>(type);
}

COMPONENT(TweenPosition) {
  type.Extends<Tween>();
  Bind<&Self::from, &Self::to>(type);
}

COMPONENT(TweenScale) {
  type.Extends<Tween>();
  Bind<&Self::from, &Self::to>(type);
}

COMPONENT(TweenRotation) {
  type.Extends<Tween>();
  Bind<&Self::from, &Self::to>(type);
}

COMPONENT(TweenColor) {
  type.Extends<Tween>();
  Bind<&Self::from, &Self::to>(type);
}

COMPONENT(TweenAlpha) {
  type.Extends<Tween>();
  Bind<&Self::from, &Self::to>(type);
}

void Tween::Play(bool forward) {
  _isForward = forward;
  _waited = 0;
  if (duration <= 0) {
    _factor = forward ? 1 : 0;
    Finish();
  } else {
    SetEnabled(true);
  }
}

void Tween::Restart() {
  _factor = 0;
  Play(true);
  // Shows the beginning before any delay; a run without duration has already finished and shown
  // its end.
  if (IsEnabled()) Show(false);
}

void Tween::SetFactor(float factor) {
  _factor = std::clamp(factor, 0.0f, 1.0f);
  Show(false);
}

void Tween::Advance(float seconds) {
  _waited += seconds;
  if (_waited < delay) return;
  if (duration <= 0) {
    _factor = _isForward ? 1 : 0;
    return Finish();
  }
  _factor += (_isForward ? seconds : -seconds) / duration;
  if (loop == Loop::Once) {
    if (_factor >= 1 || _factor <= 0) {
      const bool isAtEnd = _isForward ? _factor >= 1 : _factor <= 0;
      _factor = std::clamp(_factor, 0.0f, 1.0f);
      if (isAtEnd) return Finish();
    }
  } else if (loop == Loop::Repeat) {
    // 1.25 becomes 0.25, and backwards -0.25 becomes 0.75.
    _factor -= std::floor(_factor);
  } else if (_factor > 1 || _factor < 0) {
    // 1.2 turns back to 0.8; the clamp is for a step longer than the whole way.
    _factor = std::clamp(_factor > 1 ? 2 - _factor : -_factor, 0.0f, 1.0f);
    _isForward = !_isForward;
  }
  Show(false);
}

void Tween::Show(bool isFinished) {
  Sample(keys.empty() ? Ease(curve, _factor) : AlongKeys(keys, _factor), isFinished);
}

void Tween::Finish() {
  // Comes first, so that a listener may play it again without being switched off afterwards.
  SetEnabled(false);
  Show(true);
  onFinished();
  if (finishTarget && !finishMethod.empty()) finishTarget->Send(finishMethod, {&GetObject(), {}});
}

void TweenColor::Sample(float part, bool) {
  for (auto& tinted : GetObject().GetAll<Tinted>()) tinted->SetColor(Lerp(from, to, part));
}

void TweenAlpha::Sample(float part, bool) {
  for (auto& tinted : GetObject().GetAll<Tinted>()) {
    Color color = tinted->GetColor();
    color.a = Lerp(from, to, part);
    tinted->SetColor(color);
  }
}

}  // namespace engine
