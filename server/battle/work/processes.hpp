#pragma once

#include "server/battle/unit.hpp"
#include "server/feature.hpp"

/// What a unit does for a time, with a state bit and a bar over its head. Several can run at once, one of each kind.
///
///   Pay(building, price);
///   StartProcess(building, {.kind = MapObjState::Leveluping, .duration = 90'000, .refund = price});
///
///   const Feature upgrades = {WhenDone(MapObjState::Leveluping, [](Unit& building, const Process&) { … })};
///
/// Players can cancel it and pay to finish it without more ado. It is cancelled when the unit is beaten.
namespace server {

using ProcessPart = std::function<void(Unit&, const Process&)>;

inline constinit Occasion<Unit&, const Process&> ProcessDone;
/// The refund has been given.
inline constinit Occasion<Unit&, const Process&> ProcessCancelled;

/// Takes part in an occasion for one kind of process only.
Addition When(Occasion<Unit&, const Process&>& occasion, int32_t kind, ProcessPart part);
inline Addition WhenDone(int32_t kind, ProcessPart part) { return When(ProcessDone, kind, std::move(part)); }

/// Refuses when one of its kind runs already.
void StartProcess(Unit& unit, Process process);
/// Null when none of this kind runs.
const Process* FindProcess(const Unit& unit, int32_t kind);
/// Milliseconds.
int64_t TimeLeft(const Unit& unit, const Process& process);

// These do nothing when none of this kind runs.
void FinishProcess(Unit& unit, int32_t kind);
void CancelProcess(Unit& unit, int32_t kind);
/// All that a player could cancel.
void CancelProcesses(Unit& unit);

}  // namespace server
