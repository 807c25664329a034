/*
 * Runs the work on a centre's buildings: a job becomes a process on its building when a build
 * queue is idle, and otherwise lines up in WaitingJobs. Commission checks, takes the price and
 * then begins or queues the job. BeginWaitingJobs moves jobs up from the front of the line, at
 * each commission, after finished work and every second. Idle queues aren't stored but counted
 * from the running processes. Since the price is paid at commission, cancelling a waiting job pays
 * it back, and a running one carries it as its refund.
 */
#include "server/battle/building/jobs.hpp"

#include "config/build_queues.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/work/places.hpp"
#include "server/handlers.hpp"
#include "server/lobby/store/products.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::globallist;

constexpr int32_t WAITING_QUEUE = 0;  ///< among the queues of a centre, which are a `QuickFunction` otherwise

bool IsConstruction(const Job& job) { return job.order.type == MapObjState::Buiding; }

void Announce(const Unit& centre, BuildNews news, const kxio::Text& name, int32_t level) {
  for (const Commander* keeper : KeepersOf(centre)) {
    keeper->Send<InternalAffairsRequestRes>({Success, static_cast<int32_t>(news), {name, std::to_string(level)}});
  }
}

void BeginJob(Unit& centre, const Job& job) {
  const WaitQueueBean& order = job.order;
  // A new annex is put on the map only now; while its order waits, the plot is held by nothing but
  // the entry in the line.
  Unit* building = IsConstruction(job)
                       ? centre.battle.Place({centre.OwnerId(), order.weapType, order.pos, 1, 1, centre.Id().instance})
                       : centre.battle.Find(order.mapObjId);
  // Multiplied in 64 bits: 3,000,000 seconds make 3,000,000,000 milliseconds, more than a signed
  // 32-bit number holds.
  StartProcess(*building, {.kind = order.type, .duration = job.seconds * int64_t(1000), .refund = job.price});
  building->Refresh();
  TellKeepers(centre);
}

// The index must be valid. The caller has to begin the job or pay back its price, as nothing else
// keeps it from here on.
Job TakeWaiting(Unit& centre, size_t index, const Commander* by = nullptr) {
  kxio::List<Job>& jobs = centre.State<WaitingJobs>().jobs;
  Job job = std::move(jobs[index]);
  jobs.RemoveAt(index);
  NoteMove(centre, WAITING_QUEUE, index, job.order.type, by);
  TellKeepers(centre);
  return job;
}

/// Another centre takes its place then, and all that stands around it is pulled down.
bool IsBeingRebuilt(const Unit& centre) {
  return FindProcess(centre, MapObjState::RebuildingToCity) || FindProcess(centre, MapObjState::RebuildingToDistrict) ||
         FindProcess(centre, MapObjState::MiracleRebuilding);
}

void BeginWaitingJobs(Unit& centre) {
  const WaitingJobs* waiting = centre.FindState<WaitingJobs>();
  const bool isOpen = !centre.IsBeaten() && !IsBeingRebuilt(centre);
  // Idle queues are counted again each time round, because BeginJob has just taken one. With three
  // jobs waiting and two queues idle, the first two begin and the third stays.
  while (waiting && !waiting->jobs.IsEmpty() && isOpen && IdleBuildQueuesOf(centre) > 0) {
    BeginJob(centre, TakeWaiting(centre, 0));
  }
}

/// The former owner's work is lost.
void DropWaitingJobs(Unit& unit, const MapObjId&) {
  // Nothing is paid back here, unlike in CancelWaitingJobs.
  if (unit.FindState<WaitingJobs>()) unit.State<WaitingJobs>() = {};
}

void CheckRoomToWait(const Unit& centre) {
  if (!MayJobsWait(centre)) throw centre.Owner() ? Refusal(BuildQueuesBusy) : Refusal(GangQueuesBusy);
  if (std::ssize(ListWaiting(centre)) >= WAITING_PLACES) throw Refusal(WaitingQueueFull);
}

void CheckUnoccupied(const Unit& centre, const Unit& building) {
  // One job to a building, whether running or waiting; the second test finds orders in the line by
  // the building's id.
  if (FindJobOf(building)) throw Refusal(Busy);
  const kxio::List<WaitQueueBean> waiting = ListWaiting(centre);
  if (std::ranges::count(waiting, building.Id(), &WaitQueueBean::mapObjId) > 0) throw Refusal(AlreadyWaiting);
}

/// He is told of the queue also when it wasn't as he thought.
BuildDelQueueRep::Data CancelWaitingJob(Commander& commander, const BuildDelQueueReq::Data& ask) {
  Unit& centre = InChargeOf(commander, ask.centerBuildingId);
  commander.Try(BuildDelQueueReq::PROTOCOL_TYPE, [&] {
    std::vector<int32_t> kinds;
    for (const WaitQueueBean& order : ListWaiting(centre)) kinds.push_back(order.type);
    // Has to come before the job is read by its index, which is the client's and may be out of
    // date.
    CheckPlace(commander, centre, WAITING_QUEUE, kinds, ask.index, ask.type);
    // Asked before the job is taken out, so that a refusal leaves it in the line with its price
    // still paid.
    CheckCanReceive(centre, centre.State<WaitingJobs>().jobs[ask.index].price);
    Receive(centre, TakeWaiting(centre, ask.index, &commander).price);
  });
  return {ListWaiting(centre)};
}

/// For queues that a cancelled job has left idle.
void FillIdleQueues(Battle& battle) {
  battle.ForEachUnit([](Unit& unit) {
    if (unit.IsCentre()) BeginWaitingJobs(unit);
  });
}

/// Clients that wait for the waiting queue then ask whether this was it.
void AnnouncePurchase(World& world, Role& role, const Product&) {
  for (const auto& [id, battle] : world.battles) {
    if (const Commander* commander = battle->FindCommander(role.id)) commander->Send<BuySuccessRes>({});
  }
}

const Feature jobs = {
    Saved<WaitingJobs>("waitingJobs"),
    When(SecondPasses, FillIdleQueues),
    When(ProductCredited, AnnouncePurchase),
    When(UnitBeaten, [](Unit& unit, Unit*) { CancelWaitingJobs(unit); }),
    When(UnitRemoved, CancelWaitingJobs),
    When(OwnerChanged, DropWaitingJobs),
    On<BuildDelQueueReq, BuildDelQueueRep>(CancelWaitingJob),
};

}  // namespace

bool MayJobsWait(const Unit& centre) {
  const int64_t now = centre.battle.world.clock.Now();
  // One keeper whose waiting queue hasn't run out is enough for the centre, even if another keeper
  // gives the order.
  return std::ranges::any_of(KeepersOf(centre),
                             [now](const Commander* keeper) { return WaitQueueEnd(keeper->role) > now; });
}

void Commission(Unit& centre, const Job& job) {
  // A centre's own ruin waits for nothing: all else waits for that.
  const bool isPacifying = job.order.type == MapObjState::Pacifying && job.order.mapObjId == centre.Id();
  if (!IsConstruction(job)) CheckUnoccupied(centre, *centre.battle.Find(job.order.mapObjId));
  if (!isPacifying && centre.IsBeaten()) throw Refusal(CentreInRuins);
  if (IsBeingRebuilt(centre)) throw RefusalOfWorkAt(centre);
  // Those that waited longer get the idle queues before the new job is considered.
  BeginWaitingJobs(centre);
  // With its queues all taken, a ruined centre can still begin to pacify itself, and needs no
  // waiting place for it.
  const bool beginsNow = isPacifying || IdleBuildQueuesOf(centre) > 0;
  if (!beginsNow) CheckRoomToWait(centre);
  // Paid after the checks and before the job is begun or queued, so a refusal up to here has cost
  // nothing.
  Pay(centre, job.price);
  if (beginsNow) return BeginJob(centre, job);
  centre.State<WaitingJobs>().jobs.Add(job);
  Announce(centre, BuildNews::Waiting, centre.battle.FindKind(job.order.weapType)->name, 0);
}

Refusal RefusalOfWorkAt(const Unit& centre) {
  return FindProcess(centre, MapObjState::MiracleRebuilding) ? Refusal(BecomesCitadel) : Refusal(Busy);
}

void CancelWaitingJobs(Unit& building) {
  if (!building.IsBuilding()) return;
  Unit& centre = CentreOf(building);
  // Runs from the back, because taking a job out shifts those behind it. A centre loses its whole
  // line, another building just the jobs that name it.
  for (size_t i = ListWaiting(centre).Size(); i-- > 0;) {
    if (&centre != &building && centre.State<WaitingJobs>().jobs[i].order.mapObjId != building.Id()) continue;
    Receive(centre, TakeWaiting(centre, i).price);
  }
}

int32_t IdleBuildQueuesOf(const Unit& centre) {
  const auto& settings = centre.battle.world.tables.GetConfig<kx::path::TInitGConfig>();
  // A centre has at least one queue, even where the settings give none.
  int32_t idle = std::max(1, kx::path::CountBuildQueues(settings.Get(centre.battle.prototype), centre.kind.id));
  for (const Unit* building : BuildingsAt(centre)) idle -= FindJobOf(*building) != nullptr;
  // Pacifying a centre's own ruin begins without an idle queue, so more buildings can be busy than
  // there are queues: 1 queue and 2 jobs would give -1.
  return std::max(0, idle);
}

// MiracleRebuilding isn't among these, so it takes up no build queue; IsBeingRebuilt is what stops
// work at such a centre.
const Process* FindJobOf(const Unit& building) {
  for (const int32_t kind :
       {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying, MapObjState::RebuildingToCity,
        MapObjState::RebuildingToDistrict, MapObjState::Pacifying}) {
    if (const Process* process = FindProcess(building, kind)) return process;
  }
  return nullptr;
}

kxio::List<WaitQueueBean> ListWaiting(const Unit& centre) {
  kxio::List<WaitQueueBean> orders;
  if (const WaitingJobs* waiting = centre.FindState<WaitingJobs>()) {
    // Keeps the order of the jobs, so an index in this list is also valid in WaitingJobs;
    // cancelling relies on that.
    for (const Job& job : waiting->jobs) orders.Add(job.order);
  }
  return orders;
}

void AnnounceDone(Unit& building, BuildNews news) {
  Unit& centre = CentreOf(building);
  BeginWaitingJobs(centre);  // before anybody looks
  TellKeepers(centre);
  for (const Commander* keeper : KeepersOf(centre)) keeper->Send<InternalAffairsRedRes>({{centre.Id()}});
  // The gang's log gets finished buildings and upgrades, while keepers are told of other news too.
  if (IsGangCentre(centre) && (news == BuildNews::Built || news == BuildNews::Upgraded)) {
    WriteGangLog(centre, news == BuildNews::Built ? LogKind::GangBuilt : LogKind::GangUpgraded,
                 {{"city", centre.seen.name}, {"building", building.kind.name}, {"level", building.seen.level}});
  }
  Announce(centre, news, building.seen.name, building.seen.level);
}

}  // namespace server
