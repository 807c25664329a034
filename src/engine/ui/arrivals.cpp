/*
 * Remembers the latest touch and, for each object added, the touch that came before it, so that a
 * tap shortly afterwards at the same place can be refused.
 */
#include "engine/ui/arrivals.hpp"

#include <algorithm>

#include "engine/input/input.hpp"

namespace engine {

constexpr double SOON = 0.5;

void Arrivals::Note(const Touch& touch) { _latest = {touch.position, _world.GameTime(), touch.isOnWidget}; }

void Arrivals::Add(const Ref<Object>& root) {
  const double now = _world.GameTime();
  std::erase_if(_arrivals, [&](auto& arrival) { return !arrival.root || now - arrival.before.time > SOON; });
  _arrivals.push_back({root, _latest});
}

bool Arrivals::Follows(const Touch& tap, const Contact& before) {
  constexpr float FINGER_PIXELS = 20;
  const double pause = tap.startTime - before.time;
  // A pause of 0 or less is the noted contact itself or an earlier one. After a contact at 10.0 s,
  // a tap at 10.3 s and 12 pixels away follows it; one at 10.6 s doesn't.
  return pause > 0 && pause <= SOON && (tap.start - before.place).Length() <= FINGER_PIXELS;
}

bool Arrivals::IsTooSoon(const Touch& tap, const Object& target) const {
  return std::ranges::any_of(_arrivals, [&](const Arrival& arrival) {
    return Follows(tap, arrival.before) && arrival.root && target.IsBelow(*arrival.root);
  });
}

bool Arrivals::IsTooSoonForMap(const Touch& tap) const { return _latest.wasOnWidget && Follows(tap, _latest); }

}  // namespace engine
