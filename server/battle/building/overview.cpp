// All that the window of internal affairs shows of one centre: its buildings, what can be built, and what waits.

#include "config/kinds.hpp"
#include "protocol/ls/quick.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/work/queues.hpp"
#include "server/handlers.hpp"
#include "server/lobby/store/products.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::globallist;
using kx::ls::protocol::quick::QuickFunction;

// FindJobOf covers work that takes up a build queue; a repair takes none, so it is looked for
// separately and only shown when there is no such job. A building with neither gets an empty
// state.
CurrBuildState DescribeWork(const Unit& building) {
  const Process* work = FindJobOf(building);
  if (!work) work = FindProcess(building, MapObjState::Repairing);
  if (!work) return {};
  // Clients get the whole duration and the moment of the end, not the time left. With 30 seconds
  // to go of a job of 90, the duration still says 90 and the end lies 30 seconds from now.
  return {work->kind, work->duration, building.battle.world.clock.Now() + TimeLeft(building, *work)};
}

// Goes through the kinds from ArmyForm to Supplies, both included, and stops at the first queue
// with something in it. This relies on the kinds of production being numbered without other things
// between them.
bool IsProducing(const Unit& building) {
  for (int32_t kind = QuickFunction::ArmyForm; kind <= QuickFunction::Supplies; ++kind) {
    if (!QueueOf(building, kind).IsEmpty()) return true;
  }
  return false;
}

// The centre is passed along because the conditions of the next level are judged there, also for
// an annex.
CurrBuildInfo DescribeBuilding(const Unit& building, const Unit& centre) {
  const EnterAttr& seen = building.seen;
  CurrBuildInfo info{.id = seen.id.instance,
                     .name = seen.name,
                     .level = seen.level,
                     .currHp = building.Strength(),
                     .maxHp = seen.objAttr.maxHp,
                     .isProduce = IsProducing(building),
                     .currState = DescribeWork(building),
                     .weapType = building.kind.id,
                     .state = seen.objAttr.curState.value,
                     .mapObjId = seen.id,
                     .campId = seen.campId,
                     .gangId = seen.gangId,
                     .pos = seen.curpos};
  // At the highest level there is no next row, so price and conditions stay empty.
  if (const BuildingCost* cost = FindNextLevel(building)) {
    info.money = Whole(cost->costMoney);
    info.ress = MaterialsOf(*cost);
    info.conditions = ConditionsOf(*cost, centre);
  }
  return info;
}

// Others than the owner may look too, where OwnOrShared lets them. The number of waiting places is
// told even while the queue is closed; `gangIsHasQueue` is set only for a centre without a
// commander as owner.
BuildListInfoRes::Data DescribeCentre(Commander& commander, const BuildListInfoReq::Data& ask) {
  const Unit& centre = OwnOrShared(commander, ask.id);
  if (!centre.IsCentre()) throw Refusal(NotPossible);
  BuildListInfoRes::Data reply{.pos = centre.Place(),
                               .createUnitInfoList = ListBuildable(centre),
                               .waitQueue = ListWaiting(centre),
                               .queueMax = WAITING_PLACES,
                               .queueEndTime = WaitQueueEnd(commander.role),
                               .gangIsHasQueue = !centre.Owner() && MayJobsWait(centre),
                               .money = AmountHeld(centre, Good::MONEY)};
  // Money is told twice, as a field and among the stocks, where INT32_MAX stands in for a storage
  // limit.
  reply.ress.Set(Good::MONEY, {.num = reply.money, .max = INT32_MAX});
  // People and materials lie with the city that the centre belongs to. Without one, money is the
  // only stock in the reply.
  if (const Unit* city = CityOf(centre)) {
    reply.ress.Set(Good::PEOPLE, {.num = AmountHeld(*city, Good::PEOPLE), .max = StorageOf(*city)});
    for (const auto& [goods, held] : MaterialsHeld(*city))
      reply.ress.Set(goods, {.num = held, .max = StorageOf(*city)});
  }
  for (const Unit* building : BuildingsAt(centre)) {
    reply.currBuildInfoMap.Set(building->Id(), DescribeBuilding(*building, centre));
  }
  return reply;
}

const Feature overview = {On<BuildListInfoReq, BuildListInfoRes>(DescribeCentre)};

}  // namespace
}  // namespace server
