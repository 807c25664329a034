#pragma once

#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "tests/battlefield/battle.hpp"

namespace kx {

/// The whole client at 1280 × 720 in a battle of the practice server, at thirty frames to the second. The time of a
/// frame lasts until its picture is done; with GALLIUM_NOOP=1 the driver draws nothing, which leaves our own share.
class TimedBattle : public BattleTest {
 public:
  using Clock = std::chrono::steady_clock;

  /// Measures one as an iteration.
  void TimeFrame(benchmark::State& state) {
    const Cost cost = ShowFrame();
    state.SetIterationTime(cost.wall);
    _worst = {std::max(_worst.wall, cost.wall), std::max(_worst.work, cost.work)};
  }

  /// "worst_cpu_ms" is what the main thread worked for one frame, which other programs on the machine change little.
  /// "peak_mb" is that of the process so far, the server included: run a benchmark alone to read it, and without
  /// GALLIUM_NOOP, whose driver never frees a texture that it has drawn with.
  void Report(benchmark::State& state) const {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    state.counters["worst_ms"] = _worst.wall * 1000;
    state.counters["worst_cpu_ms"] = _worst.work * 1000;
    state.counters["peak_mb"] = static_cast<double>(usage.ru_maxrss) / 1024;
  }

 protected:
  /// In seconds.
  struct Cost {
    double wall = 0, work = 0;
  };

  /// Nothing waits for what is on its way, as with players.
  Cost ShowFrame() {
    const auto start = Clock::now();
    const double worked = WorkOfThread();
    program->Frame(FRAME_SECONDS);
    GetWindow().GetCanvas().Finish();
    const Cost cost{std::chrono::duration<double>(Clock::now() - start).count(), WorkOfThread() - worked};
    base::ClockHands::Move(FRAME_SECONDS);
    std::this_thread::sleep_until(start + std::chrono::duration<float>(FRAME_SECONDS));
    return cost;
  }

 private:
  static double WorkOfThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
  }

  void TestBody() override {}

  Cost _worst;
};

}  // namespace kx
