// Crystals end a building's process, an entry of its queues or a whole queue at once.

#include "server/battle/work/quick_finish.hpp"

#include <algorithm>

#include "config/battlefield.hpp"
#include "config/quick_price.hpp"
#include "protocol/ls/processes.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/crystals.hpp"
#include "server/battle/work/queues.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::quick;

// The price depends on whole seconds, rounded down: 1,999 ms count as 1. Without a row for this
// battle haste costs nothing.
int32_t PriceOfHaste(const Battle& battle, const QuickFunction& function, int64_t milliseconds) {
  const auto* row = battle.world.tables.GetConfig<kx::path::TInitGConfig>().Get(battle.prototype);
  if (!row) return 0;
  const bool isQueue = function.type >= QuickFunction::ArmyForm && function.type <= QuickFunction::Supplies;
  // Only processes can be free when little time is left; entries of queues go by their rule
  // however short they are.
  if (!isQueue && kx::path::IsFreeToFinish(milliseconds / 1000)) return 0;
  const kxio::Text& rule = isQueue                                  ? row->eArmyQuickProductX
                           : function.type == QuickFunction::Pacify ? row->eBuildingQuickPacifyX
                                                                    : row->eBuildingQuickProductX;
  return kx::path::QuickPrice(rule.Stored(), milliseconds / 1000);
}

/// Clients have no name for the founding of a citadel, and send 0.
const Process& ProcessToHasten(const Unit& building, const QuickFunction& function) {
  for (const Process& process : building.processes) {
    // `ProcessToFinish` takes a state mask, while a process holds the number of its bit: kind 3
    // becomes 8. Kinds from `STATE_SPLIT` on have no bit and give 0.
    const int32_t state = process.kind < MapObjState::STATE_SPLIT ? 1 << process.kind : 0;
    // Type 0 is kept out here, or a process without a named function could match a request that
    // means the citadel.
    const bool isNamed = function.type != 0 && kx::ls::protocol::ProcessToFinish(state).type == function.type;
    if (isNamed || (function.type == 0 && process.kind == MapObjState::MiracleRebuilding)) return process;
  }
  // Also reached when the process ended by itself while the request was under way.
  throw Refusal(WorkIsOver);
}

QuickProgressDiamondRes::Data PriceProcess(Commander& commander, const QuickProgressDiamondReq::Data& ask) {
  const Unit& building = OwnOrShared(commander, ask.id);
  const int64_t left = TimeLeft(building, ProcessToHasten(building, ask.qucickFunction));
  return {Success, ask.id, ask.qucickFunction, PriceOfHaste(commander.battle, ask.qucickFunction, left), left};
}

QuickProgressRes::Data HastenProcess(Commander& commander, const QuickProgressReq::Data& ask) {
  QuickProgressRes::Data reply{.id = ask.id, .qucickFunction = ask.qucickFunction};
  reply.retCode = ResultOf([&] {
    Unit& building = InChargeOf(commander, ask.id);
    // The price is worked out anew at this moment, not taken from an earlier answer. It is in the
    // reply even if the crystals don't suffice, unlike in `HastenEntry`, which sets it at the end.
    reply.diamond = PriceProcess(commander, {ask.id, ask.qucickFunction}).diamond;
    // Payment comes before the work is finished, so a refusal leaves the process as it was.
    if (!SpendCrystals(commander, reply.diamond)) throw Refusal(NotEnoughCrystals);
    FinishProcess(building, ProcessToHasten(building, ask.qucickFunction).kind);
  });
  return reply;
}

QuickQueueSingleDiamondRes::Data PriceEntry(Commander& commander, const QuickQueueSingleDiamondReq::Data& ask) {
  Unit& building = OwnOrShared(commander, ask.buildId);
  // Due entries go first, so that place and price refer to the queue as it stands now.
  FinishDueEntries(building);
  CheckEntry(commander, building, ask.qucickFunction.type, ask.index, ask.id);
  const int64_t left = WorkLeft(building, ask.qucickFunction.type, ask.index);
  return {ask.buildId, ask.index, ask.id, ask.qucickFunction, PriceOfHaste(commander.battle, ask.qucickFunction, left),
          left};
}

// A client takes only the replies that name its kind of queue, so refusals have to name it, too.

QuickQueueSingleRes::Data HastenEntry(Commander& commander, const QuickQueueSingleReq::Data& ask) {
  QuickQueueSingleRes::Data reply{Success, ask.buildId, ask.index, ask.id, ask.qucickFunction};
  reply.retCode = ResultOf([&] {
    Unit& building = InChargeOf(commander, ask.buildId);
    // `PriceEntry` also clears due entries and checks place and subject, so `ask.index` is valid
    // for `FinishEntry` below.
    const int32_t price = PriceEntry(commander, {ask.buildId, ask.index, ask.id, ask.qucickFunction}).diamond;
    if (!SpendCrystals(commander, price)) throw Refusal(NotEnoughCrystals);
    // Naming the player lets his next request for this queue pass `CheckPlace`, while others who
    // haven't heard of the move may be refused for a moment.
    FinishEntry(building, ask.qucickFunction.type, ask.index, &commander);
    reply.diamond = price;
  });
  return reply;
}

QuickQueueAllDiamondRes::Data PriceQueue(Commander& commander, const QuickQueueAllDiamondReq::Data& ask) {
  const Unit& building = OwnOrShared(commander, ask.buildId);
  const kxio::List<Process>& queue = QueueOf(building, ask.qucickFunction.type);
  if (queue.IsEmpty()) throw Refusal(QueueHasMoved);
  // The last entry is due when all are, so its time left covers the whole queue. With two entries
  // of 60 s, the first 20 s under way, that is 100 s.
  const int64_t left = TimeLeft(building, queue.Last());
  int32_t priceOneByOne = 0;
  // Each entry is priced for its own work alone: 40 s and 60 s in that example.
  for (size_t i = 0; i < queue.Size(); ++i) priceOneByOne += PriceOfEntry(building, ask.qucickFunction.type, i);
  // The lower of the two, so finishing the whole queue never costs more than finishing its entries
  // singly.
  const int32_t price = std::min(priceOneByOne, PriceOfHaste(commander.battle, ask.qucickFunction, left));
  return {ask.buildId, ask.qucickFunction, price, left};
}

QuickQueueAllRes::Data HastenQueue(Commander& commander, const QuickQueueAllReq::Data& ask) {
  QuickQueueAllRes::Data reply{Success, ask.buildId, ask.qucickFunction};
  reply.retCode = ResultOf([&] {
    Unit& building = InChargeOf(commander, ask.buildId);
    FinishDueEntries(building);
    // Counted after the due entries are gone and before any is finished. Listeners to `EntryDone`
    // may enqueue more, which the price doesn't cover; these go to the back and are left alone.
    const size_t entries = QueueOf(building, ask.qucickFunction.type).Size();
    const int32_t price = PriceQueue(commander, {ask.buildId, ask.qucickFunction}).diamond;
    if (!SpendCrystals(commander, price)) throw Refusal(NotEnoughCrystals);
    // Place 0 each time, since the others move up.
    for (size_t i = 0; i < entries; ++i) FinishEntry(building, ask.qucickFunction.type, 0, &commander);
    reply.diamond = price;
  });
  return reply;
}

const Feature quickFinish = {
    On<QuickProgressDiamondReq, QuickProgressDiamondRes>(PriceProcess),
    On<QuickProgressReq, QuickProgressRes>(HastenProcess),
    On<QuickQueueSingleDiamondReq, QuickQueueSingleDiamondRes>(PriceEntry),
    On<QuickQueueSingleReq, QuickQueueSingleRes>(HastenEntry),
    On<QuickQueueAllDiamondReq, QuickQueueAllDiamondRes>(PriceQueue),
    On<QuickQueueAllReq, QuickQueueAllRes>(HastenQueue),
};

}  // namespace

int32_t PriceOfEntry(const Unit& building, int32_t kind, size_t index) {
  // `WorkLeft` leaves out the wait for earlier entries, so a waiting entry costs as much as its
  // own work.
  return PriceOfHaste(building.battle, {kind}, WorkLeft(building, kind, index));
}

}  // namespace server
