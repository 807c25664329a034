#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <thread>

namespace base {

/// For who takes over the device's clocks and moves them himself. All calls, and the making and ending of tickers
/// meanwhile, belong to one thread.
struct ClockHands {
  /// From now on the clocks stand at a moment given in UTC, and only `Move` lets time pass.
  static void TakeOver(int64_t utc);
  static void Move(double seconds);
  /// Time passes as while the machine sleeps.
  static void StandStill(double seconds);
  static void GiveBack();
};

/// Does its work again and again, by the clock: on a thread of its own, or within each `Move` where the clocks were
/// taken over before.
class Ticker {
 public:
  Ticker(std::chrono::milliseconds period, std::function<void()> work);
  /// Nothing is done any more when this returns.
  ~Ticker();
  Ticker(const Ticker&) = delete;

 private:
  friend struct ClockHands;

  const std::function<void()> _work;
  std::jthread _thread;
};

}  // namespace base
