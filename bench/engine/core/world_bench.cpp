#include <benchmark/benchmark.h>

#include "engine/core.hpp"

namespace engine {
namespace {

class Busy : public Component {
  void Frame() override { ++count; }
  int count = 0;
};

class Sleepy : public Component {
 public:
  Task Sleep() { co_await Seconds(1e6f); }
};

void UpdateComponents(benchmark::State& state) {
  World world;
  for (int i = 0; i < 10000; ++i) Object::Create("busy")->Add<Busy>();
  for (auto _ : state) world.Step(0.01f);
}
BENCHMARK(UpdateComponents)->Unit(benchmark::kMillisecond);

void SleepingTasks(benchmark::State& state) {
  World world;
  for (int i = 0; i < 10000; ++i) {
    auto sleepy = Object::Create("sleepy")->Add<Sleepy>();
    sleepy->Run(sleepy->Sleep());
  }
  for (auto _ : state) world.Step(0.01f);
}
BENCHMARK(SleepingTasks)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
