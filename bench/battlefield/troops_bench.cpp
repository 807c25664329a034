// Frames of the whole client at 1280 × 720 in a battle of the practice server, thirty to the second. The time is that
// of a frame until its picture is done; with GALLIUM_NOOP=1 the driver draws nothing, which leaves our own share.
#include <benchmark/benchmark.h>

#include <thread>

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/chips/ChipManager.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/orders.hpp"
#include "tests/battlefield/battle.hpp"

namespace kx {
namespace {

struct Crowd {
  int32_t troops;
  int32_t layer;
  float spacing;
  bool isBusy = true;    ///< half of them march, and the others fight
  bool isInView = true;  ///< otherwise the camera looks elsewhere
};

class CrowdedBattle : public BattleTest {
 public:
  using Clock = std::chrono::steady_clock;

  bool Begin(const Crowd& crowd) {
    patience = std::chrono::minutes(5);
    if (!EnterBattle(THREE_RIVERS)) return false;
    LookAt(Capital(), crowd.layer);
    OnServer([&](server::Commander& player) { Place(player, crowd); });
    const auto actors = ActorManager::Instance();
    const auto isAllThere = [&] {
      const size_t shown = crowd.layer < 2 ? actors->Actors().Size() : ChipManager::Instance()->Chips().Size();
      return actors->PendingCount() == 0 && shown >= static_cast<size_t>(crowd.troops) * 8 / 10;
    };
    if (!Wait(isAllThere)) return false;
    Frame(crowd.layer < 2 ? crowd.troops : 0);  // until the enemies have been scouted
    if (!crowd.isInView) LookAt({100, 0, 100}, 0);
    if (crowd.isBusy) OnServer([&](server::Commander& player) { March(player); });
    for (int i = 0; i < 30; ++i) TimeFrame();
    return true;
  }

  /// In seconds. It then waits out the rest of the frame, so that the server keeps pace.
  double TimeFrame() {
    const auto start = Clock::now();
    program->Frame(FRAME_SECONDS);
    GetWindow().GetCanvas().Finish();
    const std::chrono::duration<double> taken = Clock::now() - start;
    std::this_thread::sleep_until(start + std::chrono::duration<float>(FRAME_SECONDS));
    return taken.count();
  }

 private:
  void TestBody() override {}

  void Place(server::Commander& player, const Crowd& crowd) {
    constexpr int32_t RIFLEMEN = 5402, TANK = 5408;
    server::ClearStage(player.battle);
    const auto stage = [&](int32_t kind, server::Side side, Vector2D offset) {
      return server::Stage(player, {.kind = kind,
                                    .troops = crowd.troops / 4,
                                    .side = side,
                                    .middle = Vector2D{Capital().x, Capital().z},
                                    .offset = offset,
                                    .spacing = crowd.spacing * 2,
                                    .isTough = true});
    };
    const float step = crowd.spacing;
    for (const server::Unit* unit : stage(RIFLEMEN, server::Side::Own, {0, 0})) _marchers.push_back(unit->Id());
    for (const server::Unit* unit : stage(TANK, server::Side::Own, {step, step})) _marchers.push_back(unit->Id());
    stage(TANK, server::Side::Own, {step, 0});
    stage(RIFLEMEN, crowd.isBusy ? server::Side::Enemy : server::Side::Own, {0, step});
  }

  void March(server::Commander& player) {
    for (const MapObjId& id : _marchers) {
      server::Unit* unit = player.battle.Find(id);
      if (!unit) continue;
      const Vector2D goal{2 * Capital().x - unit->Place().x, unit->Place().y};
      try {
        server::GiveOrder(*unit, {.eventType = ExecuteListBean::Move, .despos = goal});
      } catch (const server::Refusal&) {  // there is no way; the counters tell how many do march
      }
    }
  }

  std::vector<MapObjId> _marchers;
};

void BattleFrame(benchmark::State& state, const Crowd& crowd) {
  CrowdedBattle battle;
  if (!battle.Begin(crowd)) return state.SkipWithError("the troops didn't come");
  double worst = 0;
  for (auto _ : state) {
    const double seconds = battle.TimeFrame();
    state.SetIterationTime(seconds);
    worst = std::max(worst, seconds);
  }
  state.counters["worst_ms"] = worst * 1000;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    state.counters["models"] += actor->IsTroop() && actor->IsVisible();
    state.counters["moving"] += actor->HasState(MapObjState::MOVE);
    state.counters["fighting"] += actor->HasState(MapObjState::ATTACK);
  }
  state.counters["chips"] = static_cast<double>(ChipManager::Instance()->Chips().Size());
}

void FiveSeconds(benchmark::internal::Benchmark* run) {
  run->UseManualTime()->Iterations(150)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(BattleFrame, Ordinary200, Crowd{200, 1, 26})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, Models2000, Crowd{2000, 1, 10})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, Chips10000, Crowd{10'000, 3, 16})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, Standing2000, Crowd{2000, 1, 10, false})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, OutOfView2000, Crowd{2000, 1, 10, true, false})->Apply(FiveSeconds);

}  // namespace
}  // namespace kx
