/*
 * Waits for the delay, then adds a copy of the seed at each interval until there is no seed. The
 * loop removes none of the copies.
 */
#include "battlefield/effects/ParticleSpawner.hpp"

#include "battlefield/presenters/PresenterTools.hpp"

namespace kx {

COMPONENT(ParticleSpawner) { Bind<&Self::_delay, &Self::_interval, &Self::_seed>(type); }

Task ParticleSpawner::Spawn() {
  co_await Seconds(_delay);
  while (_seed) {
    PresenterTools::CoincideTransform(*Object::Copy(_seed, &GetObject()), GetObject(), true);
    co_await Seconds(_interval);
  }
}

}  // namespace kx
