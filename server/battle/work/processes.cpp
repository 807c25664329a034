/*
 * Runs the timed processes of units: it starts them, ends them when they are due, and cancels them
 * on request or when the owner changes. Both ends go through `TakeProcess`, which removes the
 * process and clears its state bit before `ProcessDone` or `ProcessCancelled` is raised. Those who
 * listen therefore see a unit that is already free of it and can start another of the same kind.
 * Time is taken from the battle's clock throughout.
 */
#include "server/battle/work/processes.hpp"

#include "protocol/ls/army.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::CancelProcessReq;
using kx::ls::protocol::army::CancelProcessRes;

bool HasStateBit(int32_t kind) { return kind < MapObjState::STATE_SPLIT; }
bool CanBeCancelled(int32_t kind) { return kind < Process::SPAWNING; }

std::optional<Process> TakeProcess(Unit& unit, int32_t kind) {
  const Process* found = FindProcess(unit, kind);
  if (!found) return std::nullopt;
  // Copied first, since `found` points into the list that the next line changes.
  Process process = *found;
  unit.processes.RemoveAt(found - unit.processes.begin());
  if (HasStateBit(kind)) unit.SetState(kind, false);
  unit.NoteChange();
  return process;
}

void FinishDueProcesses(Battle& battle, double) {
  const int64_t now = battle.Elapsed();
  battle.ForEachUnit([&](Unit& unit) {
    const auto* due = std::ranges::find_if(unit.processes, [&](const Process& each) { return each.End() <= now; });
    // One process per unit and step: finishing changes the list, so the search doesn't go on.
    // Others that are due wait for the next steps.
    if (due != unit.processes.end()) FinishProcess(unit, due->kind);
  });
}

CancelProcessRes::Data CancelByRequest(Commander& commander, const CancelProcessReq::Data& ask) {
  Unit& unit = InChargeOf(commander, ask.id);
  const Process* process = FindProcess(unit, ask.type);
  if (!process || !CanBeCancelled(ask.type)) throw Refusal(WorkIsOver);
  // Comes before any change, so that a refusal leaves the process running.
  CheckCanReceive(unit, process->refund);
  if (unit.IsBuilding()) {
    CancelProcess(unit, ask.type);
    TellKeepers(unit);
  } else {
    Halt(unit);  // or its order would begin it again
  }
  return {Success, ask.id};
}

/// The former owner's work is lost.
void DropProcesses(Unit& unit, const MapObjId&) {
  // `CancelProcesses` hands out whatever refund it finds, so clearing it first keeps the goods
  // from the new owner.
  for (Process& process : unit.processes) process.refund = {};
  CancelProcesses(unit);
}

const Feature processes = {
    When(BattleSteps, FinishDueProcesses),
    When(OwnerChanged, DropProcesses),
    On<CancelProcessReq, CancelProcessRes>(CancelByRequest),
};

}  // namespace

Addition When(Occasion<Unit&, const Process&>& occasion, int32_t kind, ProcessPart part) {
  return When(occasion, [kind, part = std::move(part)](Unit& unit, const Process& process) {
    if (process.kind == kind) part(unit, process);
  });
}

void StartProcess(Unit& unit, Process process) {
  // `FindProcess` and all that build on it take the first of a kind, so there must not be a
  // second.
  if (FindProcess(unit, process.kind)) throw Refusal(Busy);
  process.begin = unit.battle.Elapsed();
  if (HasStateBit(process.kind)) unit.SetState(process.kind, true);
  unit.processes.Add(std::move(process));
  unit.NoteChange();
}

const Process* FindProcess(const Unit& unit, int32_t kind) {
  const Process* found = std::ranges::find(unit.processes, kind, &Process::kind);
  return found == unit.processes.end() ? nullptr : found;
}

int64_t TimeLeft(const Unit& unit, const Process& process) {
  // What is overdue counts as 0: begun at 1000 with a duration of 500, it has 0 left at 1700, not
  // -200.
  return std::max<int64_t>(0, process.End() - unit.battle.Elapsed());
}

void FinishProcess(Unit& unit, int32_t kind) {
  if (const std::optional<Process> process = TakeProcess(unit, kind)) ProcessDone(unit, *process);
}

void CancelProcess(Unit& unit, int32_t kind) {
  const std::optional<Process> process = TakeProcess(unit, kind);
  if (!process) return;
  Receive(unit, process->refund);
  ProcessCancelled(unit, *process);
}

void CancelProcesses(Unit& unit) {
  if (unit.processes.IsEmpty()) return;
  // Goes over a copy because each cancelling removes from the list. If a listener has already
  // ended a later one, `CancelProcess` finds nothing and does nothing.
  for (const Process& process : unit.processes.Copy()) {
    if (CanBeCancelled(process.kind)) CancelProcess(unit, process.kind);
  }
}

}  // namespace server
