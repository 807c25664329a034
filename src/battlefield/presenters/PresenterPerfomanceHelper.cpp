/*
 * Rations shots by one count per world, which rises with each shot granted and sinks with game
 * time.
 */
#include "battlefield/presenters/PresenterPerfomanceHelper.hpp"

#include "base/numbers.hpp"
#include "base/random.hpp"

namespace kx {

bool PresenterPerfomanceHelper::CanShoot() {
  constexpr int32_t ALWAYS = 5, NEVER = 20;
  constexpr double FORGOTTEN_IN_A_SECOND = 5;
  constexpr float CHANCE = 0.2f;

  const double now = World::Current().GameTime();
  if (now - _lastCheckTime > 1) {
    // Nothing is forgotten until more than a second has passed: after 2 seconds a count of 12
    // loses 10 and becomes 2. It never falls below zero.
    _shootingCount = std::max(_shootingCount - ToInt((now - _lastCheckTime) * FORGOTTEN_IN_A_SECOND), 0);
    _lastCheckTime = now;
  }
  const bool may = _shootingCount < ALWAYS || (_shootingCount < NEVER && Random::Main().Value() < CHANCE);
  _shootingCount += may;
  return may;
}

}  // namespace kx
