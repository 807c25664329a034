/*
 * Takes a troop through one special behaviour at a time, out of a table filled by command.
 * BeginBehaviour writes a Conduct, starts the preparation and adds the planned order. BecomeReady
 * sets the state bit when the preparation is done, and ArriveInBehaviour decides at the end of an
 * order whether the behaviour goes on. A Conduct with a command but no state bit means that the
 * troop is still preparing, and EndBehaviour clears both.
 */
#include "server/battle/behaviours/behaviours.hpp"

#include <map>

#include "protocol/ls/army.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/battle/work/processes.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::ArmyCancelSpecialBehavior;
using kx::ls::protocol::army::ArmySpecialBehavior;

/// By command. Source files add to it before the program begins.
std::map<int32_t, Behaviour>& Behaviours() {
  // Local to the function, so that it exists by the time another source file's initialiser adds to
  // it, in whatever order those run.
  static std::map<int32_t, Behaviour> all;
  return all;
}

/// The one that it prepares for or is in; null for none.
const Behaviour* FindBehaviour(const Unit& troop) {
  const Conduct* conduct = troop.FindState<Conduct>();
  return conduct && conduct->command != 0 ? &Behaviours().at(conduct->command) : nullptr;
}

// The kind follows from the state bit alone: Setup, on SpecialBehavior1, prepares as Executing,
// and Scan, on SpecialBehavior2, as Executing2. Both kinds need their WhenDone entry below.
int32_t PreparationOf(const Behaviour& behaviour) {
  return behaviour.state == MapObjState::SpecialBehavior1 ? MapObjState::Executing : MapObjState::Executing2;
}

void ArriveInBehaviour(Unit& troop) {
  const Behaviour* behaviour = FindBehaviour(troop);
  if (!behaviour || behaviour->order == 0) return;
  const bool isThere = IsWithin(troop.Place(), troop.State<Conduct>().place, 1);
  // A patrol has endsThere unset: with no orders waiting it goes on to TurnAround, while one
  // waiting order is enough to end it here.
  const bool givesWay = !behaviour->endsThere && !troop.orders.IsEmpty();
  if (!isThere || givesWay) return EndBehaviour(troop);
  // Ends before arrive is called, so arrive finds an empty Conduct in this case. The pointer stays
  // good because it leads into the table.
  if (behaviour->endsThere) EndBehaviour(troop);
  if (behaviour->arrive) behaviour->arrive(troop);
}

void BecomeReady(Unit& troop) {
  const Behaviour* behaviour = FindBehaviour(troop);
  if (!behaviour) return;  // the battle was saved by a server that kept other records of it
  troop.SetState(behaviour->state, true);
  troop.Refresh();
  // Without an order the troop is already in its place; with one, arrive is left to
  // ArriveInBehaviour.
  if (behaviour->order == 0 && behaviour->arrive) behaviour->arrive(troop);
}

void CountBehaviour(const Unit& troop, Figures& figures) {
  const Behaviour* behaviour = FindBehaviour(troop);
  if (behaviour && behaviour->effect && troop.Is(behaviour->state)) behaviour->effect(figures);
}

// A stance still in preparation gives false, so an interruption ends it, whereas a finished one
// lasts until the troop sets off.
bool IsInStance(const Unit& troop) { return BehaviourOf(troop) != 0 && FindBehaviour(troop)->isStance; }

/// The message names only the state bit; which behaviour that is, the troop's commands tell.
void OrderBehaviour(Commander& commander, const ArmySpecialBehavior::Data& ask) {
  Unit& troop = commander.OwnTroop(ask.srcid);
  for (const auto& [command, behaviour] : Behaviours()) {
    // Several commands share a bit, as Setup and Covert do; the lowest command that the troop
    // knows is taken.
    if (behaviour.state == ask.behavior && troop.Knows(command)) return BeginBehaviour(troop, command, ask.targetPos);
  }
  throw Refusal(NotPossible);
}

/// Clients send it for all that are selected, whatever each of them does.
void CancelBehaviour(Commander& commander, const ArmyCancelSpecialBehavior::Data& ask) {
  Unit& troop = commander.OwnTroop(ask.srcid);
  const Behaviour* behaviour = FindBehaviour(troop);
  if (!behaviour || behaviour->state != ask.behavior) return;
  EndBehaviour(troop);
  HaltByOrder(troop);
}

const Feature behaviours = {
    Saved<Conduct>("conduct"),
    WhenDone(MapObjState::Executing, [](Unit& troop, const Process&) { BecomeReady(troop); }),
    WhenDone(MapObjState::Executing2, [](Unit& troop, const Process&) { BecomeReady(troop); }),
    When(OrderEnded, ArriveInBehaviour),
    When(FiguresCounted, CountBehaviour),
    When(TroopInterrupted,
         [](Unit& troop) {
           if (!IsInStance(troop)) EndBehaviour(troop);
         }),
    When(TroopSetsOff,
         [](Unit& troop) {
           if (IsInStance(troop)) EndBehaviour(troop);
         }),
    When(UnitBeaten, [](Unit& unit, Unit*) { EndBehaviour(unit); }),
    On<ArmySpecialBehavior>(OrderBehaviour),
    On<ArmyCancelSpecialBehavior>(CancelBehaviour),
};

}  // namespace

Addition Behaves(const Behaviour& behaviour) {
  return {[behaviour] { Behaviours().emplace(behaviour.command, behaviour); }};
}

void BeginBehaviour(Unit& troop, int32_t command, Vector2D place) {
  if (!troop.Knows(command)) throw Refusal(NotPossible);
  const Behaviour& behaviour = Behaviours().at(command);
  const bool isPreparing = FindBehaviour(troop) == &behaviour && !troop.Is(behaviour.state);
  if (isPreparing && behaviour.order == 0 && IsWithin(troop.State<Conduct>().place, place, 1))
    return;  // the button was hit twice
  if (behaviour.check) behaviour.check(troop, place);
  std::optional<ExecuteListBean> order;
  // Planned before the old behaviour is ended: a refusal thrown by the check or here leaves the
  // troop doing what it did.
  if (behaviour.order != 0) order = Plan(troop, {.eventType = behaviour.order, .despos = place});

  EndBehaviour(troop);
  HaltByOrder(troop);
  // Has to follow EndBehaviour, which empties the Conduct, and precede BecomeReady, which looks
  // the behaviour up in it.
  troop.State<Conduct>() = {command, troop.Place(), place};
  if (behaviour.preparation > 0) {
    StartProcess(troop, {.kind = PreparationOf(behaviour), .duration = behaviour.preparation * 1000});
  } else {
    BecomeReady(troop);
  }
  if (order) AddPlannedOrder(troop, *order);
}

void EndBehaviour(Unit& troop) {
  const Behaviour* behaviour = FindBehaviour(troop);
  if (!behaviour) return;
  troop.State<Conduct>() = {};
  CancelProcess(troop, PreparationOf(*behaviour));
  troop.SetState(behaviour->state, false);
  troop.Refresh();
}

int32_t BehaviourOf(const Unit& troop) {
  const Behaviour* behaviour = FindBehaviour(troop);
  return behaviour && troop.Is(behaviour->state) ? behaviour->command : 0;
}

// Tries the effect on fresh figures, so Hurry gives twice their initial speed. Once the troop is
// ready they are left untouched, since CountBehaviour applies the effect by then.
float SpeedupAhead(const Unit& troop) {
  const Behaviour* behaviour = FindBehaviour(troop);
  Figures figures;
  if (behaviour && behaviour->effect && !troop.Is(behaviour->state)) behaviour->effect(figures);
  return figures.speed;
}

}  // namespace server
