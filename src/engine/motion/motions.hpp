#pragma once

#include <functional>
#include <vector>

#include "engine/core/component.hpp"
#include "engine/motion/curve.hpp"

namespace engine {

/// A component that moves something by itself, in the Motion step of each frame while it is enabled.
class Moving : public Component {
 public:
  virtual void Advance(float seconds) = 0;

 protected:
  void Shown() override;
  /// One that rests isn't advanced, and costs nothing.
  void SetResting(bool isResting);
  bool IsResting() const { return _isResting; }

 private:
  friend class Motions;

  bool _isResting = false;
  bool _isListed = false;
};

/// How a motion goes, and what comes after it.
struct Course {
  float seconds = 0.3f;  ///< 0 is at the end at once
  Curve curve = Curve::Linear;
  float delay = 0;
  std::function<void()> done = {};
};

/// Calls `step` with the values on the way from one to the other, every frame, as long as `on` lives.
void Glide(Ref<Object> on, float from, float to, std::function<void(float)> step, const Course& course = {});
void Glide(Ref<Object> on, Vec3 from, Vec3 to, std::function<void(Vec3)> step, const Course& course = {});
/// Moves, scales or turns an object about y, from how it is now, relative to its parent.
void MoveTo(Ref<Object> object, Vec3 position, const Course& course = {});
void ScaleTo(Ref<Object> object, Vec3 scale, const Course& course = {});
void TurnTo(Ref<Object> object, float yaw, const Course& course = {});
/// Trembles by up to `amount` around where it is, less and less.
void Shake(Ref<Object> object, Vec3 amount, const Course& course = {});
/// Ends all of these on an object where they stand, without their `done`.
void StopMotions(Ref<Object> on);

/// Moves everything that glides, once a frame.
class Motions {
 public:
  explicit Motions(World& world);

  void Add(Ref<Object> on, std::function<void(float)> step, const Course& course);
  void Stop(Ref<Object> on);
  void Add(Moving& moving);

 private:
  struct Motion {
    Ref<Object> on;
    std::function<void(float)> step;
    Course course;
    float elapsed = 0;
    bool isOver = false;
  };

  void Update();

  World& _world;
  std::vector<Motion> _motions;
  std::vector<Ref<Moving>> _movings;
};

}  // namespace engine
