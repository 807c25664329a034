// The plain orders of players: move, attack, hold, stop, and the execute queue.

#include "protocol/ls/eventList.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

using namespace kx::client::protocol;
using namespace kx::ls::protocol::eventList;

/// Seen from afar, a finger on the beach touches the water, too. Ships read there how they land troops.
Vector2D FindGoal(const Unit& troop, const Vector2D& tapped) {
  constexpr float FINGER = 64;
  // Only land troops are drawn to the shore; ships and aircraft seek room around the tapped place
  // itself.
  if (!troop.IsLandTroop()) return FindRoom(troop, tapped);
  const Vector2D open = troop.battle.ground.NearestOpen(tapped, troop.type.pathType);
  // Up to 64 from open ground the tap is taken to mean that ground. Farther off, the search for
  // room starts from the tapped place unchanged.
  return FindRoom(troop, IsWithin(open, tapped, FINGER) ? open : tapped);
}

MoveFindPathRep::Data OrderMove(Commander& commander, const MoveFindPathReq::Data& ask) {
  constexpr int32_t STRATEGIC = 1;
  Unit& troop = commander.OwnTroop(ask.id);
  if (ask.type == STRATEGIC) {
    BeginBehaviour(troop, CommandId::StrategyMove, ask.despos);
  } else {
    GiveOrder(troop,
              {.eventType = ExecuteListBean::Move, .moveMapId = ask.mapId, .despos = FindGoal(troop, ask.despos)});
    // GiveOrder throws when it refuses, so a move that never begins costs no protection. What
    // counts is the tapped place, not the free one found near it.
    EndProtectionBeside(troop, ask.despos);
  }
  MoveFindPathRep::Data reply{.id = ask.id, .mapId = ask.mapId, .curpos = troop.Place(), .despos = ask.despos};
  // A troop that stands at its goal already has finished the order within GiveOrder, and then
  // there is no first order to read.
  if (!troop.orders.IsEmpty()) reply.pathList = troop.orders.First().pathList;
  return reply;
}

/// The path begins where the client's model stood, which may be a little off.
void OrderAlong(Commander& commander, const MoveTo::Data& ask) {
  Unit& troop = commander.OwnTroop(ask.id);
  // The first point is read right below and needs a list that isn't empty.
  if (ask.toList.IsEmpty()) throw Refusal(NoWay);
  // Makes one single move out of all points: for A, B and C the legs are from the troop to A, from
  // A to B and from B to C, and the goal ends up as C. A leg without a way throws before the order
  // is given, so the troop keeps what it was doing.
  ExecuteListBean order = Plan(troop, {.eventType = ExecuteListBean::Move, .despos = ask.toList.First()});
  for (const Vector2D& place : std::span(ask.toList).subspan(1)) {
    const auto leg = PlanAhead(troop, {.eventType = ExecuteListBean::Move, .despos = place}, order.despos).pathList;
    order.pathList.Append(leg.begin(), leg.end());
    order.despos = place;
  }
  GivePlannedOrder(troop, order);
}

/// Who selects all in view and attacks doesn't mean to lose the ship that has brought them.
void CheckAttacker(const Unit& troop) {
  const auto kind = troop.kind.armyType;
  if (kind == eArmyType::TransportShip || kind == eArmyType::Transport || kind == eArmyType::HeavyTransport)
    throw Refusal(TransportsStay);
}

AttackToRep::Data OrderAttack(Commander& commander, const AttackToReq::Data& ask) {
  constexpr int32_t ASSAULT = 1, AT_UNIT = 2;
  Unit& troop = commander.OwnTroop(ask.id);
  if (!troop.figures.canAttack) throw Refusal(CannotAttack);
  CheckAttacker(troop);
  // The id only counts when the client says that it attacks a unit. Else it stays empty, and the
  // order is about a place, which Plan doesn't check for a target.
  const MapObjId target = ask.type == AT_UNIT ? ask.targetId : MapObjId();
  if (ask.type == ASSAULT) {
    BeginBehaviour(troop, CommandId::Assault, ask.dest);
  } else {
    // With a target, planning replaces this goal by the target's place; the room found here
    // matters for attacks on a place.
    GiveOrder(troop, {.eventType = ExecuteListBean::Attack,
                      .moveMapId = ask.mapId,
                      .despos = FindRoom(troop, ask.dest),
                      .targetId = target});
  }
  // The path is what the troop marches along now. It is empty when the target is in reach already.
  return {
      .id = ask.id, .mapId = ask.mapId, .dest = ask.dest, .pathList = troop.seen.destList, .assignedTargetId = target};
}

MapObjHoldRep::Data OrderHold(Commander& commander, const MapObjHoldReq::Data& ask) {
  // The refusal is caught here rather than by OrNamed, since the reply also has to say whether the
  // new state holds.
  const Code code = ResultOf([&] {
    Unit& troop = commander.OwnTroop(ask.id);
    GiveOrder(troop, {.eventType = ExecuteListBean::Hold, .despos = FindRoom(troop, ask.dest)});
    EndProtectionBeside(troop, ask.dest);
  });
  return {.retCode = code, .id = ask.id, .newState = code == Success, .dest = ask.dest};
}

/// The answer of `call`, or a refusal that tells which troop it is about.
template <class Reply, class Ask>
auto OrNamed(Reply (*call)(Commander&, const Ask&)) {
  return [call](Commander& commander, const Ask& ask) {
    // If the call throws, the assignment below doesn't happen, and this reply with nothing but the
    // id is what remains.
    Reply reply{.id = ask.id};
    const Code code = ResultOf([&] { reply = call(commander, ask); });
    // Set last, because the reply of the call would overwrite it.
    reply.retCode = code;
    return reply;
  };
}

/// For orders behind the one at work.
int32_t CountPlaces(const Commander& commander) {
  constexpr int32_t USUAL_PLACES = 3, ALL_PLACES = 5;
  return commander.role.State<OrderPlaces>().bought > 0 ? ALL_PLACES : USUAL_PLACES;
}

void OrderLater(Commander& commander, const AddExecuteListReq::Data& ask) {
  Unit& troop = commander.OwnTroop(ask.id);
  // Comes first, as later steps look up a rule by the kind of order.
  if (!CanBeQueued(ask.eventType)) throw Refusal(NotPossible);
  // Orders for the queue don't pass through OrderAttack, so transports have to be held back here
  // as well.
  if (ask.eventType == ExecuteListBean::Attack) CheckAttacker(troop);
  ExecuteListBean order{
      .eventType = ask.eventType,
      .moveMapId = ask.moveMapId,
      .despos = ask.eventType == ExecuteListBean::Move ? FindGoal(troop, ask.despos) : FindRoom(troop, ask.despos),
      .targetId = ask.targetId};
  // Remembered now, since giving the order changes the queue. It also guards the reads of the last
  // order, which an empty queue doesn't have.
  const bool isFirst = troop.orders.IsEmpty();
  if (!isFirst && troop.orders.Last().EndsQueue()) throw Refusal(QueueEnded);
  // The order at work takes no place. With 3 places a queue of 3 still accepts one more, and one
  // of 4 is full.
  if (!isFirst && std::ssize(troop.orders) > CountPlaces(commander)) throw Refusal(QueueFull);
  // The ship is called before the way is planned, because the planning of a boarding asks whether
  // the ship is under way. A full or ended queue has been refused by then.
  if (ask.eventType == ExecuteListBean::Enter) CallShip(troop, ask.targetId);
  if (isFirst) {
    GiveOrder(troop, order);
  } else {
    // The way begins where the last order ends, not where the troop is now. Only what can never be
    // done is refused here; the rest is checked when its turn comes, as targets may change until
    // then.
    AddPlannedOrder(troop, PlanAhead(troop, order, troop.orders.Last().pathList.Last()));
  }
  if (ask.eventType == ExecuteListBean::Move || ask.eventType == ExecuteListBean::Hold)
    EndProtectionBeside(troop, ask.despos);
}

QueryAllEventListRep::Data ListOrders(Commander& commander, const QueryAllEventListReq::Data&) {
  QueryAllEventListRep::Data reply{.eventNum = CountPlaces(commander)};
  for (const Unit* unit : commander.battle.UnitsOf(commander.id)) {
    // Units without orders that clients may queue are left out of the list.
    if (const auto queue = QueuedOrders(*unit); !queue.IsEmpty()) reply.eventLists.Add({unit->Id(), queue});
  }
  return reply;
}

// A move or an attack on a place has no step for its arrival and simply ends there. Hold has an
// empty one, so it remains the first order, and the troop stays until it gets another or is
// halted.
const Feature orderRequests = {
    Saved<OrderPlaces>("orderPlaces"),
    Carries({.kind = ExecuteListBean::Move}),
    Carries({.kind = ExecuteListBean::Attack, .fightsOnWay = true}),
    Carries({.kind = ExecuteListBean::Hold, .fightsOnWay = true, .arrive = [](Unit&, Unit*) {}}),
    On<MoveFindPathReq, MoveFindPathRep>(OrNamed(OrderMove)),
    On<MoveTo>(OrderAlong),
    On<AttackToReq, AttackToRep>(OrNamed(OrderAttack)),
    On<MapObjHoldReq, MapObjHoldRep>(OrderHold),
    On<StopAttack>(
        [](Commander& commander, const StopAttack::Data& ask) { HaltByOrder(commander.OwnTroop(ask.attackerId)); }),
    On<AddExecuteListReq>(OrderLater),
    On<QueryAllEventListReq, QueryAllEventListRep>(ListOrders),
    On<LogicSycBuyArmyEventReq, LogicSycBuyArmyEventRep>(
        [](Commander& commander, const LogicSycBuyArmyEventReq::Data&) {
          // Only tells the number of places as it stands and changes nothing.
          return LogicSycBuyArmyEventRep::Data{CountPlaces(commander)};
        }),
};

}  // namespace
}  // namespace server
