#include <benchmark/benchmark.h>

#include <chrono>

#include "config/kinds.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/options.hpp"
#include "server/world.hpp"

namespace server {
namespace {

/// The largest map with so many troops more: a third fights, a third marches, a third stands. A client sees them all.
/// The computer commanders have played for a while, and are in the field.
struct Melee {
  static constexpr int32_t THREE_RIVERS = 201, TROOPS_OF_A_FRONT = 25;

  explicit Melee(int64_t troops) {
    InviteRivals(world);
    while (battle.Elapsed() < 14 * MINUTE) battle.Step(0.25);
    commander.link = &link;
    commander.isOnMap = true;
    commander.view.viewSize = {battle.ground.Side(), battle.ground.Side()};
    const std::vector<Site>& sites = battle.ground.Sites();
    for (size_t front = 0; front < static_cast<size_t>(troops) / (6 * TROOPS_OF_A_FRONT) + 1; ++front) {
      const auto stage = [&](size_t site, int32_t kind, Side side, int32_t count) {
        return Stage(commander, {kind, count, side, 0, 1, sites[site % sites.size()].centre, {}, 12, true});
      };
      stage(3 * front, Kind::SHERMAN, Side::Own, TROOPS_OF_A_FRONT);
      stage(3 * front, Kind::RIFLEMEN, Side::Rival, TROOPS_OF_A_FRONT);
      stage(3 * front + 1, Kind::RIFLEMEN, Side::Enemy, 2 * TROOPS_OF_A_FRONT);
      for (Unit* troop : stage(3 * front + 2, Kind::RIFLEMEN, Side::Enemy, 2 * TROOPS_OF_A_FRONT)) {
        GiveOrder(*troop, {.eventType = ExecuteListBean::Move, .despos = sites[(3 * front + 9) % sites.size()].centre});
      }
    }
    for (int step = 0; step < 20; ++step) battle.Step(0.25);
  }

  World world{0, Downloads(DataBesideProgram(), "")};
  Battle& battle = world.Match(world.AddRole(world.AddAccount(), "Ada"), THREE_RIVERS);
  Commander& commander = PlayerOf(world);
  Link link{world, [](kxio::Frame frame) { benchmark::DoNotOptimize(frame); }};
};

/// A twentieth of a second, as the server takes them, with all that it tells.
void BattleStep(benchmark::State& state) {
  Melee melee(state.range(0));
  double longest = 0;
  for (auto _ : state) {
    const auto begin = std::chrono::steady_clock::now();
    melee.battle.Step(0.05);
    longest =
        std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  }
  state.counters["longest_ms"] = longest;
  melee.battle.ForEachUnit([&](const Unit& unit) {
    state.counters["fighting"].value += unit.Is(MapObjState::ATTACK);
    state.counters["marching"].value += unit.Is(MapObjState::MOVE);
  });
}
BENCHMARK(BattleStep)->Arg(0)->Arg(5000)->Iterations(1200)->Unit(benchmark::kMillisecond);

/// One order for 500 troops to cross a good part of the map.
void BattleMassOrder(benchmark::State& state) {
  Melee melee(0);
  const std::vector<Unit*> troops = Stage(melee.commander, {.kind = Kind::RIFLEMEN, .troops = 500, .spacing = 8});
  const Vector2D goal = melee.battle.ground.Sites()[1].centre;
  for (auto _ : state) {
    for (Unit* troop : troops) GiveOrder(*troop, {.eventType = ExecuteListBean::Move, .despos = goal});
  }
  state.counters["distance"] = Distance(troops[0]->Place(), goal);
}
BENCHMARK(BattleMassOrder)->Iterations(1)->Unit(benchmark::kMillisecond);

/// For so long saving holds the server up, once in five seconds.
void BattleSave(benchmark::State& state) {
  Melee melee(state.range(0));
  for (auto _ : state) benchmark::DoNotOptimize(WriteBattle(melee.battle));
}
BENCHMARK(BattleSave)->Arg(0)->Arg(5000)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace server
