/*
 * Moves a shell along an arc computed afresh each frame from the time flown, with no physics. The
 * component disables itself on waking, and `Fly` stores both ends and enables it; `Late` then
 * places the shell until the distance is covered, and `Land` leaves the effect and destroys the
 * object.
 */
#include "battlefield/skirmish/SimBullet.hpp"

#include "battlefield/effects/EffectAudio.hpp"

namespace kx {

COMPONENT(SimBullet) {
  type.Extends<Projectile>();
  Bind<&Self::_heightRate, &Self::_speed>(type);
  BindOptional<&Self::_groundLight>(type);
}

void SimBullet::Fly(const Vec3& startPos, const Vec3& targetPos, bool targetInSea) {
  _startPos = startPos;
  _targetPos = targetPos;
  _targetInSea = targetInSea;
  _flyTime = 0;
  GetObject().SetWorldPosition(_startPos);
  SetEnabled(true);
}

void SimBullet::Late() {
  _flyTime += World::Current().FrameTime();
  const float distance = (_targetPos - _startPos).Length();
  // Tested before the division below, so a distance of 0 lands at once.
  if (_flyTime * _speed >= distance) return Land();
  const float part = _flyTime * _speed / distance;
  const Vec3 below = Lerp(_startPos, _targetPos, part);
  // Highest halfway: a rate of 0.15 over a distance of 100 gives 4 * 15 * 0.25 = 15. The height
  // counts from y = 0, not from the muzzle.
  GetObject().SetWorldPosition({below.x, 4 * _heightRate * distance * part * (1 - part), below.z});
  if (_groundLight) _groundLight->SetWorldPosition({below.x, 0, below.z});
}

void SimBullet::Land() {
  if (const Ref<Object>& original = ImpactEffect(_targetInSea, MissesByChance())) {
    const Ref<Object> effect = Object::Copy(original);  // not of the pool, whose copies must keep their sound
    effect->SetWorldPosition(_targetPos);
    if (const auto audio = effect->Get<EffectAudio>()) audio->clip.clear();
  }
  GetObject().Destroy();
}

}  // namespace kx
