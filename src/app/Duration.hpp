#pragma once

#include <cstdint>

namespace kx {

/// A time split up for people. All texts for durations are made of it.
///
///     const auto [days, hours, minutes, seconds] = Duration::OfSeconds(left).Parts();
struct Duration {
  int64_t milliseconds = 0;

  static constexpr Duration OfSeconds(int64_t seconds) {
    constexpr int64_t Most = INT64_MAX / 10'000'000;  // as long as times are counted
    return {(seconds > Most ? Most : seconds < -Most ? -Most : seconds) * 1000};
  }

  constexpr int64_t TotalSeconds() const { return milliseconds / 1000; }
  constexpr int64_t TotalMinutes() const { return TotalSeconds() / 60; }
  constexpr int64_t TotalHours() const { return TotalSeconds() / 3600; }

  constexpr int64_t Days() const { return TotalHours() / 24; }
  constexpr int Hours() const { return static_cast<int>(TotalHours() % 24); }
  constexpr int Minutes() const { return static_cast<int>(TotalMinutes() % 60); }
  constexpr int Seconds() const { return static_cast<int>(TotalSeconds() % 60); }

  struct Split {
    int64_t days;
    int hours, minutes, seconds;
  };
  constexpr Split Parts() const { return {Days(), Hours(), Minutes(), Seconds()}; }
};

}  // namespace kx
