// What players order their troops to do.

#include "server/battle/battle.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::client::protocol;

MoveFindPathRep::Data Move(Commander& commander, const MoveFindPathReq::Data& ask) {
  Battle& battle = commander.battle;
  Unit& unit = battle.Own(commander, ask.id);
  // Order returns false when it can't be carried out, which the player learns as a refusal in
  // place of a reply.
  if (!battle.Order(unit, {.eventType = ExecuteListBean::Move, .moveMapId = ask.mapId, .despos = ask.despos})) {
    throw Refusal(NoWay);
  }
  // Position and path are read from the unit after the order, so the client draws the way that the
  // server has chosen.
  return {.id = ask.id,
          .mapId = ask.mapId,
          .curpos = unit.seen.curpos,
          .despos = ask.despos,
          .pathList = unit.seen.destList};
}

void MoveAlong(Commander& commander, const MoveTo::Data& ask) {
  Unit& unit = commander.battle.Own(commander, ask.id);
  // Here the client brings the whole path, and so there is no reply with one.
  if (!commander.battle.OrderAlong(unit, {ask.toList.begin(), ask.toList.end()})) throw Refusal(NoWay);
}

AttackToRep::Data Attack(Commander& commander, const AttackToReq::Data& ask) {
  Battle& battle = commander.battle;
  Unit& unit = battle.Own(commander, ask.id);
  // Whatever else the client sends as type is taken as 0, so only these two values get into the
  // order.
  const int32_t moveType = ask.type == 2 ? 2 : 0;  // an assault is an attack toward a point, too
  if (!battle.Order(unit, {.eventType = ExecuteListBean::Attack,
                           .moveMapId = ask.mapId,
                           .despos = ask.dest,
                           .moveType = moveType,
                           .targetId = ask.targetId})) {
    // The same failure has two meanings: an assault has found nobody to attack, any other attack
    // can't get there.
    throw Refusal(moveType == 2 ? NoTarget : NoWay);
  }
  // The target comes from the unit and not from the request, because the one it took may differ
  // from the one asked for.
  return {.id = ask.id,
          .mapId = ask.mapId,
          .dest = ask.dest,
          .pathList = unit.seen.destList,
          .assignedTargetId = unit.target};
}

MapObjHoldRep::Data Hold(Commander& commander, const MapObjHoldReq::Data& ask) {
  Unit& unit = commander.battle.Own(commander, ask.id);
  // The point goes along as the destination of the order; the reply merely repeats it, without a
  // path.
  if (!commander.battle.Order(unit, {.eventType = ExecuteListBean::Hold, .despos = ask.dest})) throw Refusal(NoWay);
  return {.id = ask.id, .dest = ask.dest};
}

void OrderLater(Commander& commander, const AddExecuteListReq::Data& ask) {
  // These two kinds are turned down before the unit is even looked up, so nothing of them gets
  // into its queue.
  if (ask.eventType == ExecuteListBean::Enter || ask.eventType == ExecuteListBean::Capture) throw Refusal(NotBuiltYet);
  Unit& unit = commander.battle.Own(commander, ask.id);
  // Copied field by field from the request. Unlike in Attack, the move type is passed on as it
  // came.
  const ExecuteListBean order{.eventType = ask.eventType,
                              .moveMapId = ask.moveMapId,
                              .despos = ask.despos,
                              .moveType = ask.moveType,
                              .targetId = ask.targetId};
  // False from the battle means that the order wasn't taken into the queue.
  if (!commander.battle.OrderLater(unit, order)) throw Refusal(NoWay);
}

QueryAllEventListRep::Data ListOrders(Commander& commander, const QueryAllEventListReq::Data&) {
  constexpr int32_t PLACES = 3;
  // The number of places is the same for all players and doesn't depend on how many orders are
  // waiting.
  QueryAllEventListRep::Data reply{.eventNum = PLACES};
  for (const auto& [id, unit] : commander.battle.units) {
    // Units without orders are left out, so an empty list means that none of his has any.
    if (id.owner == commander.role.id && !unit->orders.IsEmpty()) reply.eventLists.Add({id, unit->orders});
  }
  return reply;
}

const Handlers handlers = {
    On<MoveFindPathReq, MoveFindPathRep>(Move),
    On<MoveTo>(MoveAlong),
    On<AttackToReq, AttackToRep>(Attack),
    On<StopAttack>([](Commander& commander, const StopAttack::Data& ask) {
      // Own comes first here as well, so the order goes to the unit that it returns for this
      // commander.
      commander.battle.Halt(commander.battle.Own(commander, ask.attackerId));
    }),
    On<MapObjHoldReq, MapObjHoldRep>(Hold),
    On<AddExecuteListReq>(OrderLater),
    On<QueryAllEventListReq, QueryAllEventListRep>(ListOrders),
};

}  // namespace
}  // namespace server
