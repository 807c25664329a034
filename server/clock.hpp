#pragma once

#include <cstdint>

#include "base/clock.hpp"

namespace server {

/// The server's time: milliseconds since 1970, UTC. It can run faster than the clock on the wall.
class Clock {
 public:
  explicit Clock(double speed) : _speed(speed) {}

  int64_t Now() const { return _start + static_cast<int64_t>((base::Clock::RealTime() - _realStart) * 1000 * _speed); }

  void SetSpeed(double speed) {
    _start = Now();
    _realStart = base::Clock::RealTime();
    _speed = speed;
  }
  double Speed() const { return _speed; }

 private:
  int64_t _start = base::ToUnixMilliseconds(base::Clock::UtcNow());
  double _realStart = base::Clock::RealTime();
  double _speed;
};

}  // namespace server
