/*
 * Picks a centre near its own object and passes the blast to each piece found below the parent, so
 * the pieces may be siblings of this object. Without a parent nothing happens.
 */
#include "battlefield/effects/ExplosionForce.hpp"

#include "base/random.hpp"
#include "battlefield/effects/Debris.hpp"

namespace kx {

COMPONENT(ExplosionForce) { Bind<&Self::_randomRadius, &Self::_force, &Self::_radius, &Self::_upModifier>(type); }

void ExplosionForce::Play() {
  const Ref<Object> parent = GetObject().Parent();
  if (!parent) return;
  Random& random = Random::Main();
  const Vec3 centre = GetObject().WorldPosition() + Vec3{random.Value(), 0, random.Value()} * _randomRadius;
  for (const Ref<Debris>& piece : parent->AllBelow<Debris>())
    piece->AddExplosionForce(_force, centre, _radius, _upModifier);
}

}  // namespace kx
