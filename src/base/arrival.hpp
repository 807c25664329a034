#pragma once

#include <atomic>
#include <compare>

#include "base/clock.hpp"

namespace base {

/// When something came from another thread. It counts only once the clock has moved on: so whoever has taken the clock
/// over finds the same each time, in whichever order the threads get to run.
class Arrival {
 public:
  Arrival() { latest = _time; }

  bool Counts() const { return Clock::RealTime() > _time; }
  auto operator<=>(const Arrival&) const = default;

  /// For trials of a slow line: everything comes so many seconds later.
  static inline std::atomic<double> lag = 0;
  /// When the latest one was, or will be.
  static inline std::atomic<double> latest = 0;

 private:
  double _time = Clock::RealTime() + lag;
};

}  // namespace base
