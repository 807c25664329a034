/*
 * Runs two lists once a frame in the Motion stage: motions made of a step function and a Course,
 * and components that advance themselves. The helpers for objects read where the object stands,
 * wrap its setter in a step and hand that on to Add; Update then calls the step with the eased
 * part until the time is up. Stopping only marks a motion, and Update sweeps the marked ones out
 * after its pass.
 */
#include "engine/motion/motions.hpp"

#include <algorithm>

#include "engine/core/world.hpp"

namespace engine {

void Glide(Ref<Object> on, float from, float to, std::function<void(float)> step, const Course& course) {
  World::Current().Service<Motions>().Add(
      on, [=](float part) { step(Lerp(from, to, part)); }, course);
}

void Glide(Ref<Object> on, Vec3 from, Vec3 to, std::function<void(Vec3)> step, const Course& course) {
  World::Current().Service<Motions>().Add(
      on, [=](float part) { step(Lerp(from, to, part)); }, course);
}

void MoveTo(Ref<Object> object, Vec3 position, const Course& course) {
  // The start is read at the call, not when a delay is over.
  Glide(
      object, object->Position(), position, [=](Vec3 place) { object->SetPosition(place); }, course);
}

void ScaleTo(Ref<Object> object, Vec3 scale, const Course& course) {
  Glide(
      object, object->Scale(), scale, [=](Vec3 size) { object->SetScale(size); }, course);
}

void TurnTo(Ref<Object> object, float yaw, const Course& course) {
  const Vec3 from = object->EulerAngles();
  // From 350 to 10 the difference is -340, which becomes 20, so y runs from 350 to 370.
  float turn = std::fmod(yaw - from.y, 360.0f);  // the shorter way round
  if (turn > 180) turn -= 360;
  if (turn < -180) turn += 360;
  Glide(
      object, from.y, from.y + turn,
      [=](float y) {
        object->SetEulerAngles({from.x, y, from.z});
      },
      course);
}

void Shake(Ref<Object> object, Vec3 amount, const Course& course) {
  const Vec3 rest = object->Position();
  const auto tremble = [=](float part) {
    // The strength falls to 0 at the end, which brings the object back to its rest.
    const float strength = 1 - part, swing = part * 40;
    object->SetPosition(rest +
                        Scale(amount, {std::sin(swing), std::sin(swing * 1.3f), std::sin(swing * 0.7f)}) * strength);
  };
  World::Current().Service<Motions>().Add(object, tremble, course);
}

void StopMotions(Ref<Object> on) { World::Current().Service<Motions>().Stop(on); }

Motions::Motions(World& world) : _world(world) {
  world.On(Stage::Motion, [this] { Update(); });
}

void Motions::Add(Ref<Object> on, std::function<void(float)> step, const Course& course) {
  // With neither time nor delay it is over before Add returns, and never enters the list.
  if (course.seconds + course.delay > 0) {
    _motions.push_back({on, std::move(step), course});
    return;
  }
  step(Ease(course.curve, 1));
  if (course.done) course.done();
}

void Motions::Stop(Ref<Object> on) {
  // Erasing here would shift the list under Update when a step calls this.
  for (Motion& motion : _motions) motion.isOver |= motion.on == on;
}

void Moving::Shown() { World::Current().Service<Motions>().Add(*this); }

void Moving::SetResting(bool isResting) {
  _isResting = isResting;
  if (!isResting && IsRunning()) World::Current().Service<Motions>().Add(*this);
}

void Motions::Add(Moving& moving) {
  if (!std::exchange(moving._isListed, true)) _movings.push_back(&moving);
}

void Motions::Update() {
  const size_t count = _motions.size();  // a step may add motions and so move the list
  for (size_t i = 0; i < count; ++i) {
    if (!_motions[i].on) _motions[i].isOver = true;
    if (_motions[i].isOver) continue;
    const Course course = _motions[i].course;
    // Time past the delay counts: with a delay of 0.5, a total of 0.6 is 0.1 into the way.
    const float elapsed = (_motions[i].elapsed += _world.FrameTime()) - course.delay;
    if (elapsed < 0) continue;
    const bool isAtEnd = elapsed >= course.seconds;
    const auto step = _motions[i].step;
    const bool isSound = Guard("motion", [&] { step(Ease(course.curve, isAtEnd ? 1 : elapsed / course.seconds)); });
    if (!isAtEnd && isSound) continue;
    // The step may have stopped its own motion, and then done isn't called.
    const bool wasStopped = std::exchange(_motions[i].isOver, true);
    if (isSound && !wasStopped && course.done) Guard("motion", course.done);
  }
  std::erase_if(_motions, [](auto& motion) { return motion.isOver; });

  for (size_t i = 0, known = _movings.size(); i < known; ++i) {
    Moving* moving = _movings[i].Get();  // one may add others, and so move the list
    if (!moving || moving->_isResting || !moving->IsRunning()) continue;
    Guard(typeid(*moving), [&] { moving->Advance(_world.FrameTime()); });
  }
  std::erase_if(_movings, [](auto& moving) {
    // Cleared when it drops out, so that a later Add can list it again.
    if (moving) moving->_isListed = !moving->_isResting && moving->IsRunning();
    return !moving || !moving->_isListed;
  });
}

}  // namespace engine
