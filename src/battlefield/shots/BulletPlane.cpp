/*
 * Flies a burst along the heading its object already has; the target decides merely the climb or
 * sink and, for a hit, the duration. `Fly` draws hit or miss and fixes velocity and end time, and
 * `Frame` moves the burst until that time or the ground is reached. The effect appears where the
 * burst ends, which needn't be the target's exact place.
 */
#include "battlefield/shots/BulletPlane.hpp"

#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/effects/EffectPool.hpp"
#include "battlefield/shots/Projectile.hpp"

namespace kx {

COMPONENT(BulletPlane) {
  Bind<&Self::_speed, &Self::_lifeTime>(type);
  BindOptional<&Self::_HitEffect>(type);
}

void BulletPlane::Fly(const Vec3& logicTargetPos) {
  constexpr float SHORTEST_DIVE = 0.2f;  // seconds
  _currentLogicPos = TerrainCamera::WorldPosToLogicPos(GetObject().WorldPosition());
  const Vec3 way = logicTargetPos - _currentLogicPos;
  const float secondsToTarget = Flat(way).Length() / _speed;
  _hit = !Projectile::MissesByChance();
  _endTime = World::Current().GameTime() + (_hit ? secondsToTarget : _lifeTime);
  // For a target 128 away and 32 lower, a speed of 64 gives 2 seconds and a sinking speed of 16.
  // The lower limit on the time keeps a target right below from causing a division by zero or a
  // huge speed.
  _velocity = GetObject().Forward() * _speed + Vec3{0, way.y / std::max(secondsToTarget, SHORTEST_DIVE), 0};
  GetObject().SetForward(_velocity);
}

void BulletPlane::Frame() {
  const World& world = World::Current();
  if (world.GameTime() < _endTime && _currentLogicPos.y > 0) {
    _currentLogicPos += _velocity * world.FrameTime();
    // Held at 0, the height fails the test above in the next frame, which ends the burst on the
    // ground.
    _currentLogicPos.y = std::max(_currentLogicPos.y, 0.0f);
    return GetObject().SetWorldPosition(TerrainCamera::LogicPosToWorldPos(_currentLogicPos));
  }
  if (_hit) EffectPool::Spawn(_HitEffect, GetObject().WorldPosition());
  EffectPool::Release(GetObject());
}

}  // namespace kx
