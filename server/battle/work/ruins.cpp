// A beaten building lies in ruins until its owner pacifies it, or rebuilds it where it is an annex.

#include "config/production.hpp"
#include "protocol/ls/army.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/kinds.hpp"
#include "server/battle/work/processes.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::StartPacifyReq;

// Both refusals come before Pay, so an order that fails them costs nothing. The repair itself is
// left to a process, which Restore completes.
void Pacify(Commander& commander, const StartPacifyReq::Data& ask) {
  constexpr int32_t USUAL_SECONDS = 30;  // where the table names none
  Unit& ruin = commander.Own(ask.targetId);
  if (!ruin.Is(MapObjState::RUIN)) throw Refusal(NotPossible);
  if (!ruin.processes.IsEmpty()) throw Refusal(Busy);
  const auto& costs = commander.battle.world.tables.GetConfig<kx::path::TBuildingCost>();
  const auto* cost = costs.Get(commander.battle.prototype, ruin.kind.id, ruin.seen.level);
  Amounts price = ParseAmounts(cost ? cost->rebuildResCost : "", ";");
  // Adds to money that the list may name already: 200 there and a rebuildCost of 500 make 700.
  if (cost) price.GetOrAdd(Resource::MONEY) += cost->rebuildCost;
  // A missing row, or a time of 0 or less, gives 30 seconds, passed on as 30000 milliseconds.
  const int64_t seconds = cost && cost->rebuildTime > 0 ? cost->rebuildTime : USUAL_SECONDS;
  Pay(ruin, price);
  StartProcess(ruin, {.kind = MapObjState::Pacifying, .duration = seconds * 1000, .refund = price});
}

// Runs when the Pacifying process is done. A building without an owner is restored too, with
// nobody to note it.
void Restore(Unit& ruin, const Process&) {
  ruin.SetActivity(MapObjState::IDLE);
  ruin.SetStrength(ruin.seen.objAttr.maxHp);
  if (Commander* owner = ruin.Owner()) owner->NoteChange();
}

const Feature ruins = {
    On<StartPacifyReq>(Pacify),
    WhenDone(MapObjState::Pacifying, Restore),
};

}  // namespace
}  // namespace server
