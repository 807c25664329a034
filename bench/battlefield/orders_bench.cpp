// What the player's hand costs with a whole army: selecting all troops on the screen, and ordering them to a place.
#include <benchmark/benchmark.h>

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "config/kinds.hpp"
#include "server/battle/testers/stage.hpp"
#include "tests/battlefield/battle.hpp"

namespace kx {
namespace {

struct ArmyBattle : BattleTest {
  void TestBody() override {}

  bool Begin(int32_t troops) {
    if (!EnterBattle(THREE_RIVERS)) return false;
    LookAt(Capital(), 1);
    OnServer([&](server::Commander& player) {
      server::ClearStage(player.battle);
      server::Stage(
          player,
          {.kind = Kind::SHERMAN, .troops = troops, .middle = Vector2D{Capital().x, Capital().z}, .spacing = 14});
    });
    return Wait([&] {
      Selector::Instance()->SelectAllVisibleTroops();
      return ActorManager::Instance()->PendingCount() == 0 && std::ssize(Selector::Instance()->Selections()) == troops;
    });
  }
};

void SelectAndOrder(benchmark::State& state) {
  ArmyBattle battle;
  if (!battle.Begin(static_cast<int32_t>(state.range(0)))) return state.SkipWithError("the army didn't come");
  for (auto _ : state) {
    Selector::Instance()->ClearSelection();
    const auto start = std::chrono::steady_clock::now();
    Selector::Instance()->SelectAllVisibleTroops();
    CommandManager::Instance()->InvokeCmd(ExecuteListBean::Move);
    Selector::Instance()->SetSingleSelection({._logicPos = ArmyBattle::Capital()});
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    battle.Frame(10);
  }
}
BENCHMARK(SelectAndOrder)->Arg(500)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace kx
