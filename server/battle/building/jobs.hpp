#pragma once

#include "protocol/ls/globallist.hpp"
#include "server/battle/commander.hpp"
#include "server/battle/work/processes.hpp"

/// Work on buildings. Each centre has one or two build queues, which do a job each as a process of the building. Where
/// all are busy, further jobs wait in its waiting queue, as long as the role has bought that.
///
///   Commission(centre, {.order = OrderFor(building, MapObjState::Leveluping), .seconds = 90, .price = price});
///
/// A job is paid for when it is ordered. All of that comes back when it is cancelled, or its building is beaten.
namespace server {

using kx::ls::protocol::globallist::WaitQueueBean;

struct Job {
  WaitQueueBean order;  ///< its `type` is the kind of the process; a construction has no `mapObjId`
  int32_t seconds = 0;
  Amounts price;
};

/// Of a centre.
struct WaitingJobs {
  kxio::List<Job> jobs;
};

constexpr int32_t WAITING_PLACES = 4;

/// The texts of these stand in assets/texts/construction.txt.
enum BuildingCode : int32_t {
  BuildQueuesBusy = 1200,
  WaitingQueueFull = 1201,
  AlreadyWaiting = 1202,
  ConditionUnmet = 1203,
  HighestLevel = 1204,
  EnoughOfThatKind = 1205,
  CentreInRuins = 1206,
  NotDamaged = 1207,
  NoCity = 1208,
  WrongPlace = 1209,
  TroopsInside = 1210,
  PlotTaken = 1211,  ///< or an order for it waits
  BecomesCitadel = 1212,
};

inline WaitQueueBean OrderFor(const Unit& building, int32_t kind) {
  return {kind, building.kind.id, building.Place(), building.Id()};
}

/// Whether the waiting queue of a centre is open. An alliance's cities have one as long as any member here has bought
/// it.
bool MayJobsWait(const Unit& centre);
/// Begins a job or lets it wait. Refuses where there is no room for it, or the building has another.
void Commission(Unit& centre, const Job& job);
/// For a centre whose work leaves no room for other work. All but the founding of a citadel can be cancelled.
Refusal RefusalOfWorkAt(const Unit& centre);

/// Gives back what the building's waiting job has cost, for a centre that of all jobs. A building that is beaten or
/// removed does so by itself.
void CancelWaitingJobs(Unit& building);
int32_t IdleBuildQueuesOf(const Unit& centre);
/// The process of a building that takes up a build queue; null for none.
const Process* FindJobOf(const Unit& building);
kxio::List<WaitQueueBean> ListWaiting(const Unit& centre);

/// What the window of internal affairs tells of a building; the numbers are those of its texts.
enum class BuildNews { Built = 1, Upgraded = 2, Demolished = 4, Repaired = 5, Restored = 6, Waiting = 7 };
/// Tells its owner that work on it is done, and marks its centre for him.
void AnnounceDone(Unit& building, BuildNews news);

}  // namespace server
