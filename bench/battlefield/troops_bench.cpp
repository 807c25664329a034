// Frames of the whole client with crowds of troops.
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/chips/ChipManager.hpp"
#include "bench/battlefield/timed_battle.hpp"
#include "config/kinds.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/orders.hpp"

namespace kx {
namespace {

struct Crowd {
  int32_t troops;
  int32_t layer;
  float spacing;
  bool isBusy = true;    ///< half of them march, and the others fight
  bool isInView = true;  ///< otherwise the camera looks elsewhere
};

class CrowdedBattle : public TimedBattle {
 public:
  bool Begin(const Crowd& crowd) {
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
    for (int i = 0; i < 30; ++i) ShowFrame();
    return true;
  }

 private:
  void Place(server::Commander& player, const Crowd& crowd) {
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
    for (const server::Unit* unit : stage(Kind::RIFLEMEN, server::Side::Own, {0, 0})) _marchers.push_back(unit->Id());
    for (const server::Unit* unit : stage(Kind::SHERMAN, server::Side::Own, {step, step}))
      _marchers.push_back(unit->Id());
    stage(Kind::SHERMAN, server::Side::Own, {step, 0});
    stage(Kind::RIFLEMEN, crowd.isBusy ? server::Side::Enemy : server::Side::Own, {0, step});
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
  const std::clock_t start = std::clock();
  for (auto _ : state) battle.TimeFrame(state);
  // With the server's, and in software with those that draw.
  state.counters["all_threads_ms"] = {1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC,
                                      benchmark::Counter::kAvgIterations};
  battle.Report(state);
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

BENCHMARK_CAPTURE(BattleFrame, NoTroops, Crowd{0, 1, 10, false})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, Ordinary200, Crowd{200, 1, 26})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, Models2000, Crowd{2000, 1, 10})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, Chips10000, Crowd{10'000, 3, 16})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, Standing2000, Crowd{2000, 1, 10, false})->Apply(FiveSeconds);
BENCHMARK_CAPTURE(BattleFrame, OutOfView2000, Crowd{2000, 1, 10, true, false})->Apply(FiveSeconds);

}  // namespace
}  // namespace kx
