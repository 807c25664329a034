#pragma once

#include <compare>

#include "base/clock.hpp"

namespace base {

/// When something came from another thread. It counts only once the clock has moved on: so whoever has taken the clock
/// over finds the same each time, in whichever order the threads get to run.
class Arrival {
 public:
  bool Counts() const { return Clock::RealTime() > _time; }
  auto operator<=>(const Arrival&) const = default;

 private:
  double _time = Clock::RealTime();
};

}  // namespace base
