/*
 * Drops a bomb from where its object stands to a point on the ground. `Fly` settles everything
 * beforehand: hit or miss, how long the fall takes, the level speed that covers the distance in
 * that time, and when the whistle starts. `Frame` then works out the place from the time passed,
 * until the bomb is down and gives way to its impact effect.
 */
#include "battlefield/shots/BombPlane.hpp"

#include "base/random.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/effects/EffectPool.hpp"
#include "battlefield/effects/audience.hpp"
#include "engine/audio/source.hpp"

namespace kx {

COMPONENT(BombPlane) {
  type.Extends<Projectile>();
  Bind<&Self::_gravity, &Self::_audioFly>(type);
}

void BombPlane::Fly(const Vec3& logicTargetPos) {
  constexpr float MISSES_BY = 10, WHISTLE_OUTLASTS = 2;
  Vec3 place = GetObject().WorldPosition();
  // Keeps the fall longer than zero seconds, by which the distance is divided below.
  place.y = std::max(place.y, IMPACT_HEIGHT);
  _startLogicPos = TerrainCamera::WorldPosToLogicPos(place);
  _timePassed = 0;
  _missed = MissesByChance();

  // From a height of 20 with a gravity of 10 the fall lasts sqrt(2 * 20 / 10) = 2 seconds.
  const float lifeTime = std::sqrt(2 * place.y / _gravity);
  const auto [x, y, z] = Random::Main().InBall();
  _speed = Flat(logicTargetPos + Vec3{x, y, z} * (_missed ? MISSES_BY : 0) - _startLogicPos) / lifeTime;

  _whistle = LoadBattleSound(_audioFly);
  // A whistle of 3 seconds for a fall of 2 starts after 2 + 2 - 3 = 1 second. One that would have
  // to start at once or earlier isn't played.
  _audioTime = _whistle ? lifeTime + WHISTLE_OUTLASTS - static_cast<float>(_whistle->Length()) : 0;
  if (_audioTime <= 0) _whistle = nullptr;
}

void BombPlane::Frame() {
  Object& self = GetObject();
  _timePassed += World::Current().FrameTime();
  const Vec3 logic = _startLogicPos + _speed * _timePassed - Vec3{0, _gravity * _timePassed * _timePassed / 2, 0};
  const Vec3 place = TerrainCamera::LogicPosToWorldPos(logic);
  if (logic.y > IMPACT_HEIGHT) {
    self.SetWorldPosition(place);
    if (_whistle && _timePassed > _audioTime) PlayBattleSound(std::exchange(_whistle, nullptr), self);
    return;
  }
  if (const auto voice = self.Get<AudioSource>()) voice->Stop();
  EffectPool::Spawn(ImpactEffect(IsOnWater(logic), _missed), Flat(place));
  EffectPool::Release(self);
}

}  // namespace kx
