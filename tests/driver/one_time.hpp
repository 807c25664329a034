#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <thread>

#include "base/clock.hpp"
#include "base/clock_hands.hpp"
#include "base/text.hpp"
#include "base/under_way.hpp"

/// The time of a test. Its client and its practice server share it, and only the test lets it pass: every machine sees
/// the same. It begins at the same moment of the same day, or at another one, by the machine's own time zone:
/// `AT=2028-02-29T23:59:57 ./test`.
class OneTime {
 public:
  OneTime() {
    const char* wanted = std::getenv("AT");
    const int64_t local = base::ParseDate(base::Replace(wanted ? wanted : "2027-06-16T10:00:00", "T", " "));
    // What the zone is ahead of UTC is asked for at about that moment.
    base::ClockHands::TakeOver(local - (base::Clock::ToLocal(local) - local));
  }
  ~OneTime() { base::ClockHands::GiveBack(); }

  /// Servers take their steps, and what they send arrives.
  static void Pass(double seconds) { Turn(base::ClockHands::Move, seconds); }
  /// The machine sleeps for so long, with client and server.
  static void Sleep(double seconds) { Turn(base::ClockHands::StandStill, seconds); }
  /// Passes in short steps until it is so. False when it isn't after so many seconds.
  template <class Condition>
  static bool PassUntil(const Condition& condition, double longest) {
    constexpr double STEP = 0.05;
    const double end = base::Clock::RealTime() + longest;
    for (Settle(); !condition(); Pass(STEP)) {
      if (base::Clock::RealTime() > end) return false;
    }
    return true;
  }

  /// For a test of what belongs to one day: it doesn't begin around midnight, which servers may have half an hour
  /// later.
  static void PassMidnight() {
    const int hour = base::Date(base::Clock::LocalNow()).hour;
    if (hour == 23 || hour == 0) Pass(2 * 3600);
  }

  /// Waits until all has arrived that is on its way, and not held back on purpose.
  static void Settle() {
    if (_standstills > 0) return;
    constexpr std::chrono::seconds LONGEST{60};  // by the clock on the wall
    const auto start = std::chrono::steady_clock::now();
    while (base::UnderWay::Count() != 0) {
      const auto waited = std::chrono::steady_clock::now() - start;
      if (waited > LONGEST) throw std::logic_error("something is on its way and never arrives");
      // Looking less and less often leaves the processor to what is awaited.
      std::this_thread::sleep_for(std::chrono::microseconds(50) + waited / 8);
    }
  }

  /// As long as a test keeps a server from working, time stands still for it, and nothing waits for its answers.
  struct Standstill {
    Standstill() { ++_standstills; }
    ~Standstill() { --_standstills; }
    Standstill(const Standstill&) = delete;
  };

 private:
  static void Turn(void (&hands)(double), double seconds) {
    if (_standstills > 0) return;
    Settle();
    hands(seconds);
    Settle();
  }

  static inline int _standstills = 0;
};
