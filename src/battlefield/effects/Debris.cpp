/*
 * Moves a piece of wreckage by hand, without a physics engine. A blast adds to its velocity and
 * enables it; Frame then applies gravity until it is back at its ground height, where it disables
 * itself.
 */
#include "battlefield/effects/Debris.hpp"

#include <algorithm>

namespace kx {

COMPONENT(Debris) { Bind<&Self::_mass>(type); }

void Debris::AddExplosionForce(float force, const Vec3& centre, float radius, float upModifier) {
  constexpr float PUSH_SECONDS = 0.02f;
  const Vec3 away = GetObject().WorldPosition() - centre;
  if (away.Length() >= radius) return;
  // With force 100, radius 10, distance 5 and mass 1 the speed is 100 * 0.5 * 0.02 = 1. A radius
  // of 0 has already returned above, so it never divides.
  const float speed = force * (1 - away.Length() / radius) * PUSH_SECONDS / _mass;
  _velocity += (away + Vec3{0, upModifier, 0}).Normalized() * speed;
  // A second blast in mid-air must not take the current height for the ground.
  if (!IsEnabled()) _groundHeight = GetObject().WorldPosition().y;
  SetEnabled(true);
}

void Debris::Frame() {
  constexpr float GRAVITY = 50;  // things look small and quick on the map
  const float seconds = World::Current().FrameTime();
  _velocity.y -= GRAVITY * seconds;
  Vec3 place = GetObject().WorldPosition() + _velocity * seconds;
  if (place.y <= _groundHeight) {
    place.y = _groundHeight;
    _velocity = {};
    SetEnabled(false);
  }
  GetObject().SetWorldPosition(place);
}

}  // namespace kx
