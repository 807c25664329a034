// The largest map: the way into it, and the camera's way across it.
#include "app/session/AutoEnterBattle.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "bench/battlefield/timed_battle.hpp"
#include "engine/input/gestures.hpp"

namespace kx {
namespace {

struct LargestMap : TimedBattle {
  /// In a corner, where the finger is about to take it away from.
  bool BeginSweep(int32_t layer) {
    if (!EnterBattle(THREE_RIVERS)) return false;
    LookAt({1000, 0, 1000}, layer);
    for (int i = 0; i < 40; ++i) ShowFrame();  // the shaders are readied, as behind the loading screen
    return true;
  }

  /// Nearly a screen in a second, and back from the edges.
  void Swipe() {
    const float side = static_cast<float>(Common::BASICBLOCK_SIDECOUNT()) * Common::BASICBLOCK_SIDELEN;
    const Rect seen = Eye().GroundOnScreen();
    if (seen.x + seen.width > side) _step.x = std::abs(_step.x);
    if (seen.x < 0) _step.x = -std::abs(_step.x);
    if (seen.y + seen.height > side) _step.y = std::abs(_step.y);
    if (seen.y < 0) _step.y = -std::abs(_step.y);
    Eye().SwipeCamera({.delta = _step});
  }

  bool Leave() {
    Tap(PanelCharacterHead::Instance()->GetObject().FindDeep("btOption"));
    Tap("Leave battle");
    return WaitForLobby();
  }

  /// The seconds from the lobby until the loading screen has given way to the map; none when it doesn't.
  std::optional<double> TimeEntry() {
    const auto start = Clock::now();
    const auto entry = Object::Create("Entry")->Add<AutoEnterBattle>();
    entry->Init(THREE_RIVERS, false);
    entry->EnterBattle();
    while (Clock::now() - start < std::chrono::minutes(5)) {
      ShowFrame();
      if (PanelCharacterHead::Instance() && TerrainLoader::IsSharp() && !World::Current().First<PanelStartGame>())
        return std::chrono::duration<double>(Clock::now() - start).count();
    }
    return {};
  }

 private:
  Vec2 _step{-30, -25};
};

void SweepMap(benchmark::State& state) {
  LargestMap battle;
  if (!battle.BeginSweep(static_cast<int32_t>(state.range(0)))) return state.SkipWithError("the map didn't come");
  for (auto _ : state) {
    battle.Swipe();
    battle.TimeFrame(state);
    state.counters["blurred_frames"] += !TerrainLoader::IsSharp();
  }
  battle.Report(state);
}
BENCHMARK(SweepMap)
    ->Name("BattleFrame/Sweep")
    ->ArgName("layer")
    ->DenseRange(0, 3)
    ->UseManualTime()
    ->Iterations(150)
    ->Unit(benchmark::kMillisecond);

/// "CPU" is that of all threads, the server's too.
void EnterCachedMap(benchmark::State& state) {
  LargestMap battle;
  if (!battle.EnterBattle(LargestMap::THREE_RIVERS)) return state.SkipWithError("the map didn't come");
  for (auto _ : state) {
    state.PauseTiming();
    const bool hasLeft = battle.Leave();
    state.ResumeTiming();
    const auto seconds = hasLeft ? battle.TimeEntry() : std::nullopt;
    if (!seconds) return state.SkipWithError("the map didn't come again");
    state.SetIterationTime(*seconds);
  }
}
BENCHMARK(EnterCachedMap)->UseManualTime()->MeasureProcessCPUTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace kx
