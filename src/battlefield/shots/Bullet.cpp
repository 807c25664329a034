/*
 * Finds the way of a shot and flies it. `CalculateTrajectory` picks a straight, an upright or an
 * arched way and returns the starting velocity with the flight time; a caller passes that to
 * `Fly`, which adds scatter and resets the clock. `Late` then derives each place from the start
 * and the time flown, so that errors don't add up from frame to frame. With a negative
 * `_halfGravity` the ground ends the flight, otherwise the lifetime does.
 */
#include "battlefield/shots/Bullet.hpp"

#include "base/random.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/effects/EffectPool.hpp"

namespace kx {

namespace {

using Trajectory = Bullet::Trajectory;

// A target at the muzzle itself gives no direction, so the shot points down with a lifetime of 0.
Trajectory AimStraight(const Vec3& way, float speed) {
  const float length = way.Length();
  return {length > 0 ? way * (speed / length) : Vec3{0, -speed, 0}, length / speed};
}

Trajectory AimUpOrDown(float rise, float speed, float gravity) {
  const float upward = rise > 0 ? speed : -speed;
  const float rest = upward * upward - 4 * gravity * rise;
  if (rest <= 0) {
    const float needed = 2 * std::sqrt(rise * gravity);
    return {{0, needed, 0}, needed / (2 * gravity)};
  }
  return {{0, upward, 0}, std::max(upward - std::sqrt(rest), 0.0f) / (2 * gravity)};
}

/// 0 at a speed that doesn't even come up to the target.
float ReachOf(float speed, float drop, float gravity) {
  return speed * std::sqrt(std::max(speed * speed + 2 * gravity * drop, 0.0f)) / gravity;
}

// Raises the speed by tenths until the target is in reach, then solves for the slope. At speed 64
// and gravity 20 the reach on level ground is 64 * 64 / 20 = 204.8. A target 100 away is nearer
// than half of that and gets the lower slope, about 0.26; one 150 away gets the higher, about 2.3.
// For 250 the speed first grows twice, to 77.44.
Trajectory AimInArc(const Vec3& way, float speed, float gravity) {
  constexpr float SPEED_STEP = 1.1f;
  const float distance = Flat(way).Length(), drop = -way.y;
  while (distance > ReachOf(speed, drop, gravity)) speed *= SPEED_STEP;

  // The two slopes that lead there. Rounding may leave none at the very end of the reach, where they are one.
  const float sag = distance * distance * gravity / (2 * speed * speed);
  const float apart = std::sqrt(std::max(distance * distance - 4 * sag * (sag - drop), 0.0f));
  const bool isNear = distance < ReachOf(speed, drop, gravity) / 2;
  const float slope = (isNear ? distance - apart : distance + apart) / (2 * sag);
  const Vec3 speedV = Vec3{way.x, distance * slope, way.z}.Normalized() * speed;
  return {speedV, distance / Flat(speedV).Length()};
}

}  // namespace

COMPONENT(Bullet) {
  type.Extends<Projectile>();
  Bind<&Self::_speed, &Self::_accuracy, &Self::_halfGravity, &Self::_timeToShow>(type);
  BindOptional<&Self::_groundLight>(type);
}

// The arch divides by a value that is 0 without a level distance, so a target within 0.01 of
// straight above or below is aimed at separately.
Trajectory Bullet::CalculateTrajectory(const Vec3& p0, const Vec3& p1) const {
  constexpr float LEAST_SPEED = 1, LEAST_GRAVITY = 2, PLUMB = 1e-4f;
  const float speed = std::max(_speed, LEAST_SPEED), gravity = std::fabs(_halfGravity);
  const Vec3 way = p1 - p0;
  if (gravity < LEAST_GRAVITY) return AimStraight(way, speed);
  return SqrLength(Flat(way)) > PLUMB ? AimInArc(way, speed, gravity) : AimUpOrDown(way.y, speed, gravity);
}

// For a bullet that shows from the start the list stays empty, and `Show` does nothing.
void Bullet::Wake() {
  if (_timeToShow > 0) _renderers = GetObject().AllBelow<MeshRenderer>();
}

void Bullet::Show(bool isShown) {
  for (const Ref<MeshRenderer>& renderer : _renderers) renderer->SetEnabled(isShown);
}

// Treats the lead of the muzzle as time already flown. With a muzzle 5 ahead and a level speed of
// 50 that is 0.1 seconds: a `_halfGravity` of -20 has then taken 2 off the upward speed, and the
// lifetime is 0.1 shorter. The trajectory is a copy, so the one shared by a salvo stays as it is.
void Bullet::Fly(const Vec3& logicStartP, Trajectory trajectory, const Vec3& calculateP) {
  const Vec3 ahead = Flat(trajectory.speedV);
  const float headStart = SqrLength(ahead) > 0 ? Dot(logicStartP - calculateP, ahead) / SqrLength(ahead) : 0;
  trajectory.speedV.y += headStart * _halfGravity;
  trajectory.lifeTime -= headStart;
  Fly(logicStartP, trajectory);
}

void Bullet::Fly(const Vec3& logicStartP, const Trajectory& trajectory) {
  const auto [x, z] = Random::Main().InDisc();
  // A start below the ground is mirrored above it, since a height below 0 would end a falling shot
  // at once.
  _startLogicPos = {logicStartP.x, std::fabs(logicStartP.y), logicStartP.z};
  // Scatter changes just the level speed, by up to 64 * (1 - 0.7) = 19.2 with the defaults, so it
  // shifts the impact further the longer the flight.
  _speedVector = trajectory.speedV + Vec3{x, 0, z} * (_speed * (1 - _accuracy));
  _lifeTime = trajectory.lifeTime;
  _flyTime = 0;
  GetObject().SetWorldPosition(TerrainCamera::LogicPosToWorldPos(logicStartP));
  GetObject().SetForward(_speedVector);
  Show(false);
}

void Bullet::Late() {
  _flyTime += World::Current().FrameTime();
  Show(_flyTime > _timeToShow);
  const Vec3 logic = _startLogicPos + _speedVector * _flyTime + Vec3{0, _flyTime * _flyTime * _halfGravity / 2, 0};
  const Vec3 place = TerrainCamera::LogicPosToWorldPos(logic);
  GetObject().SetWorldPosition(place);
  if (_groundLight) _groundLight->SetWorldPosition(Flat(place));

  // A place that is no number ends the flight, too.
  const bool flies = _halfGravity < 0 ? place.y >= 0 : _flyTime <= _lifeTime;
  if (flies) return;
  EffectPool::Spawn(ImpactEffect(IsOnWater(logic), MissesByChance()), {place.x, std::max(place.y, 0.0f), place.z});
  EffectPool::Release(GetObject());
}

}  // namespace kx
