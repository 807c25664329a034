#pragma once

#include <algorithm>
#include <cstdint>

#include "base/clock.hpp"

namespace server {

constexpr int64_t SECOND = 1000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

/// Whole seconds. A part of one counts as one, so that a countdown doesn't show 0 too early.
constexpr int32_t SecondsUp(int64_t milliseconds) { return static_cast<int32_t>((milliseconds + SECOND - 1) / SECOND); }

/// The server's time: milliseconds since 1970, UTC. It can run faster than the clock on the wall, and jump ahead.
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

  /// What is left until `end` of a wait that takes `length` at most. If it were more, the wait has begun while the
  /// machine's date was ahead, and is over.
  int64_t TimeLeft(int64_t end, int64_t length) const {
    const int64_t left = end - Now();
    return left > length ? 0 : std::max<int64_t>(left, 0);
  }

  void Jump(int64_t time) {
    _start += time;
    _jumped += time;
  }
  /// All jumps together.
  int64_t Jumped() const { return _jumped; }

  /// Of the server's time zone, which is the machine's in whole hours.
  int32_t HoursAheadOfUtc() const { return _hoursAhead; }
  /// Days since 1970 in that zone.
  int32_t Today() const { return static_cast<int32_t>((Now() + _hoursAhead * HOUR) / DAY); }
  /// Whether a day has begun since `day`. One that lies more than a day ahead was counted while the machine's date was
  /// wrong; by a single day only its time zone has changed.
  bool IsNewDaySince(int32_t day) const { return Today() > day || Today() < day - 1; }
  int64_t StartOf(int32_t day) const { return day * DAY - _hoursAhead * HOUR; }
  /// What the calendar and the clock on the wall show there at a server time, for `base::FormatDate`.
  int64_t DateOf(int64_t time) const { return base::FromUnixMilliseconds(time + _hoursAhead * HOUR); }

 private:
  static int32_t MachinesHoursAhead() {
    const int64_t now = base::Clock::UtcNow();
    return static_cast<int32_t>((base::Clock::ToLocal(now) - now) / (HOUR * base::TICKS_PER_MILLISECOND));
  }

  int32_t _hoursAhead = MachinesHoursAhead();
  int64_t _jumped = 0;
  int64_t _start = base::ToUnixMilliseconds(base::Clock::UtcNow());
  double _realStart = base::Clock::RealTime();
  double _speed;
};

}  // namespace server
