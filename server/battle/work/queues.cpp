/*
 * Keeps a building's queues, one list of entries for each kind, in which every entry begins no
 * earlier than the one before it ends. `Enqueue` appends with a begin time, and `TakeEntry` is the
 * one way out: it pulls the later entries forward and notes the move for `CheckPlace`.
 * `FinishEntry` and `CancelEntry` build on it and differ in whether `EntryDone` is raised or the
 * refund paid. Each second the due entries are finished; a beaten or removed building has its
 * entries cancelled, and a new owner gets no refund for them.
 */
#include "server/battle/work/queues.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/work/places.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a building.
struct Queues {
  kxio::Map<int32_t, kxio::List<Process>> entries;  ///< by kind
};

namespace {

/// A copy: what is done with an entry may begin other queues.
std::vector<int32_t> QueueKindsOf(const Unit& building) {
  std::vector<int32_t> kinds;
  if (const Queues* queues = building.FindState<Queues>()) {
    for (const auto& [kind, entries] : queues->entries) kinds.push_back(kind);
  }
  return kinds;
}

/// Those behind it move up.
Process TakeEntry(Unit& building, int32_t kind, size_t index, const Commander* by) {
  if (index >= QueueOf(building, kind).Size()) throw Refusal(NoSuchThing);
  // Has to be worked out while the entry is still in the queue.
  const int64_t saved = WorkLeft(building, kind, index);
  kxio::List<Process>& queue = building.State<Queues>().entries.At(kind);
  Process entry = std::move(queue[index]);
  queue.RemoveAt(index);
  // The others gain only the work that falls away. With three entries of 60 s begun at 0, taking
  // the first at 20 s saves 40 s, so the others begin at 20 and 80. Taking the second instead
  // saves its full 60 s, and the third begins at 60.
  for (size_t i = index; i < queue.Size(); ++i) queue[i].begin -= saved;
  NoteMove(building, kind, index, entry.subject, by);
  return entry;
}

/// For troops that were inside.
void CancelForAbsent(Unit& building) {
  for (const int32_t kind : QueueKindsOf(building)) {
    // From the back, so that a removal doesn't shift the places still to be looked at.
    for (size_t index = QueueOf(building, kind).Size(); index-- > 0;) {
      const MapObjId& troop = QueueOf(building, kind)[index].target;
      if (troop != MapObjId() && !building.cargo.Contains(troop)) CancelEntry(building, kind, index);
    }
  }
}

void CancelEntries(Unit& building) {
  for (const int32_t kind : QueueKindsOf(building)) {
    while (!QueueOf(building, kind).IsEmpty()) CancelEntry(building, kind, 0);
  }
}

/// The former owner's work is lost.
void DropEntries(Unit& building, const MapObjId&) {
  for (const int32_t kind : QueueKindsOf(building)) {
    // Cleared before `CancelEntries`, which would otherwise pay the refunds to the new owner.
    for (Process& entry : building.State<Queues>().entries.At(kind)) entry.refund = {};
  }
  CancelEntries(building);
}

const Feature queues = {
    Saved<Queues>("queues"),
    When(SecondPasses, [](Battle& battle) { battle.ForEachUnit(FinishDueEntries); }),
    When(UnitBeaten, [](Unit& unit, Unit*) { CancelEntries(unit); }),
    When(UnitRemoved, CancelEntries),
    When(OwnerChanged, DropEntries),
};

}  // namespace

const kxio::List<Process>& QueueOf(const Unit& building, int32_t kind) {
  // Static because a reference to it is returned when the building has no such queue.
  static const kxio::List<Process> EMPTY;
  const Queues* all = building.FindState<Queues>();
  const auto* queue = all ? all->entries.Find(kind) : nullptr;
  return queue ? *queue : EMPTY;
}

int64_t WorkLeft(const Unit& building, int32_t kind, size_t index) {
  const Process& entry = QueueOf(building, kind)[index];
  // For a waiting entry the time left includes its wait, so its own duration is the limit: due in
  // 100 s with 60 s of work, it has 60 s left.
  return std::min(entry.duration, TimeLeft(building, entry));
}

void CheckEntry(const Commander& commander, const Unit& building, int32_t kind, int32_t index, int32_t subject) {
  std::vector<int32_t> subjects;
  for (const Process& entry : QueueOf(building, kind)) subjects.push_back(entry.subject);
  CheckPlace(commander, building, kind, subjects, index, subject);
}

void FinishDueEntries(Unit& building) {
  CancelForAbsent(building);
  for (const int32_t kind : QueueKindsOf(building)) {
    while (!QueueOf(building, kind).IsEmpty() && WorkLeft(building, kind, 0) == 0) FinishEntry(building, kind, 0);
  }
}

void Enqueue(Unit& building, Process entry) {
  kxio::List<Process>& queue = building.State<Queues>().entries.GetOrAdd(entry.kind);
  // Follows the last entry, or begins now if the queue is empty or its last entry is overdue.
  entry.begin = std::max(building.battle.Elapsed(), queue.IsEmpty() ? 0 : queue.Last().End());
  queue.Add(std::move(entry));
}

void FinishEntry(Unit& building, int32_t kind, size_t index, const Commander* by) {
  // The entry is out of the queue before `EntryDone` is raised, so a listener sees the queue
  // without it and may enqueue anew.
  EntryDone(building, TakeEntry(building, kind, index, by));
}

void CancelEntry(Unit& building, int32_t kind, size_t index, const Commander* by) {
  Receive(building, TakeEntry(building, kind, index, by).refund);
}

}  // namespace server
