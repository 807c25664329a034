#pragma once

#include "server/battle/work/processes.hpp"

/// Work that a building does one entry after the other. It has a queue of each `QuickFunction` from `ArmyForm` to
/// `Supplies`, which is the entries' `kind`; `subject` is the id by which clients know an entry.
///
///   Enqueue(arsenal, {.kind = QuickFunction::Armament, .duration = …, .refund = price, .subject = goods, .count = 5});
///
///   const Feature manufacture = {When(EntryDone, QuickFunction::Armament, Deliver)};
///
/// Players can pay to finish entries without more ado. All are cancelled when the building is beaten.
namespace server {

inline constinit Occasion<Unit&, const Process&> EntryDone;

/// The first is at work; `begin` of the others is when their turn will come.
const kxio::List<Process>& QueueOf(const Unit& building, int32_t kind);
/// Milliseconds of work that the entry at this place still takes, without those before it.
int64_t WorkLeft(const Unit& building, int32_t kind, size_t index);
/// Clients name an entry by its place and its subject. Refuses when there is none, or when he may mean the one that has
/// stood there until a moment ago.
void CheckEntry(const Commander& commander, const Unit& building, int32_t kind, int32_t index, int32_t subject);

/// Cancels those for troops that have left, too. Happens by itself each second. Who tells of a queue or takes crystals
/// for it calls this first, since clients ask the moment an entry is due.
void FinishDueEntries(Unit& building);
void Enqueue(Unit& building, Process entry);
// These refuse a place that the queue doesn't have. `by` is the player who asked for it.
void FinishEntry(Unit& building, int32_t kind, size_t index, const Commander* by = nullptr);
void CancelEntry(Unit& building, int32_t kind, size_t index, const Commander* by = nullptr);

}  // namespace server
