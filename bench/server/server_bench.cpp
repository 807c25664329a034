#include <benchmark/benchmark.h>

#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "server/battle/battle.hpp"
#include "server/world.hpp"
#include "tests/server/player.hpp"

namespace server {
namespace {

void LobbyRequest(benchmark::State& state) {
  PracticeServer server;
  Player player(server);
  player.SignIn("D@1");
  for (auto _ : state) player.Ask<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.sessionId = player.role.sessionId});
}
BENCHMARK(LobbyRequest)->Unit(benchmark::kMicrosecond)->UseRealTime();

/// A tenth of a second in which half of the units walk.
void BattleStep(benchmark::State& state) {
  constexpr int32_t RIFLEMEN = 5402;
  World world(1, Downloads("", ""));
  world.tables.GetConfig<kx::resouce::tech::WeaponInfo>().weapons.Add(
      RIFLEMEN,
      {.id = RIFLEMEN, .armyType = 1, .viewRadius = 120, .hpFactor = 10, .infantryFactor = 4, .moveSpeed = 5});
  Battle battle(world, 1, 1);
  for (int32_t i = 0; i < state.range(0); ++i) {
    const Vector2D place = {world.random.Between(0, 6000), world.random.Between(0, 6000)};
    Unit& unit = *battle.Place({int64_t(MapObjId::NPC) << 60, i}, RIFLEMEN, place, 100);
    if (i % 2) battle.Order(unit, {.eventType = ExecuteListBean::Move, .despos = {3000, 3000}});
  }
  for (auto _ : state) battle.Step(0.1);
}
BENCHMARK(BattleStep)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace server
