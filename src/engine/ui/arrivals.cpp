#include "engine/ui/arrivals.hpp"

#include <algorithm>

#include "engine/input/input.hpp"

namespace engine {

constexpr double SOON = 0.5;

void Arrivals::Note(const Touch& touch) { _latest = {touch.position, _world.GameTime()}; }

void Arrivals::Add(const Ref<Object>& root) {
  const double now = _world.GameTime();
  std::erase_if(_arrivals, [&](auto& arrival) { return !arrival.root || now - arrival.before.time > SOON; });
  _arrivals.push_back({root, _latest});
}

bool Arrivals::IsTooSoon(const Touch& tap, const Object& target) const {
  constexpr float FINGER_PIXELS = 20;
  return std::ranges::any_of(_arrivals, [&](const Arrival& arrival) {
    const double pause = tap.startTime - arrival.before.time;
    return pause > 0 && pause <= SOON && (tap.start - arrival.before.place).Length() <= FINGER_PIXELS && arrival.root &&
           target.IsBelow(*arrival.root);
  });
}

}  // namespace engine
