#pragma once

#include <vector>

#include "engine/core.hpp"
#include "engine/motion/motions.hpp"

namespace engine {

enum class Loop { Once, Repeat, PingPong };

inline auto NamesOf(Loop) {
  return std::array{std::pair{std::string_view("once"), Loop::Once},
                    std::pair{std::string_view("repeat"), Loop::Repeat},
                    std::pair{std::string_view("pingPong"), Loop::PingPong}};
}

/// Moves a property of its object between two ends, over and over if asked. It runs while it is enabled, and a single
/// run disables it at its end.
class Tween : public Moving {
  COMPONENT_CLASS(Tween);

 public:
  float duration = 1;  ///< seconds; 0 is at the end at once
  float delay = 0;     ///< before the first step of a run
  Loop loop = Loop::Once;
  Curve curve = Curve::Linear;
  /// Where there are any, these (time, value) points take the curve's place, joined by straight lines.
  std::vector<Vec2> keys;
  Event<> onFinished;
  /// A method called by name at the end.
  Ref<Object> finishTarget;
  std::string finishMethod;

  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  /// From where it stands, towards its end or its beginning.
  void Play(bool forward);
  /// From the beginning.
  void Restart();
  /// How far it is, from 0 to 1.
  float Factor() const { return _factor; }
  void SetFactor(float factor);

  void Advance(float seconds) override;

 protected:
  /// Sets the property to `part` of the way; curves may lead past the ends.
  virtual void Sample(float part, bool isFinished) = 0;

 private:
  void Show(bool isFinished);
  void Finish();

  float _factor = 0;
  float _waited = 0;
  bool _isForward = true;
};

class TweenPosition : public Tween {
  COMPONENT_CLASS(TweenPosition);

 public:
  Vec3 from, to;

 private:
  void Sample(float part, bool) override { GetObject().SetPosition(Lerp(from, to, part)); }
};

class TweenScale : public Tween {
  COMPONENT_CLASS(TweenScale);

 public:
  Vec3 from{1, 1, 1}, to{1, 1, 1};

 private:
  void Sample(float part, bool) override { GetObject().SetScale(Lerp(from, to, part)); }
};

/// In degrees about each axis.
class TweenRotation : public Tween {
  COMPONENT_CLASS(TweenRotation);

 public:
  Vec3 from, to;

 private:
  void Sample(float part, bool) override { GetObject().SetEulerAngles(Lerp(from, to, part)); }
};

/// Of whatever on its object has a colour.
class TweenColor : public Tween {
  COMPONENT_CLASS(TweenColor);

 public:
  Color from, to;

 private:
  void Sample(float part, bool isFinished) override;
};

class TweenAlpha : public Tween {
  COMPONENT_CLASS(TweenAlpha);

 public:
  float from = 1, to = 1;

 private:
  void Sample(float part, bool isFinished) override;
};

}  // namespace engine
