#include "server/battle/troops/orders.hpp"

#include <map>

#include "protocol/ls/army.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/gathering.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/work/processes.hpp"

namespace server {
namespace {

using kx::client::protocol::AddExecuteListRep;
using kx::client::protocol::AddExecuteListReq;
using kx::client::protocol::MapFightErrorResult;
using kx::client::protocol::MoveToTargetThenActionStateOfOccupy;
using kx::ls::protocol::army::OccupyReq;

constexpr float SAME_PLACE = 1;

/// Source files add to it before the program begins.
std::map<int32_t, OrderRule>& OrderRules() {
  static std::map<int32_t, OrderRule> rules;
  return rules;
}

bool HasUnitAsTarget(const ExecuteListBean& order) { return order.targetId != MapObjId(); }

/// The nearest building that keeps a ruined centre from being captured. Null: none that the troop could attack.
Unit* FindLastStand(const Unit& troop, Unit& ruin) {
  const Unit& centre = CentreOf(ruin);
  if (!centre.IsBeaten()) return nullptr;
  std::vector<Unit*> annexes = AnnexesOf(centre);
  std::erase_if(annexes, [&](const Unit* annex) { return !MayAttack(troop, *annex); });
  const auto nearest = std::ranges::min_element(
      annexes, {}, [&](const Unit* annex) { return SquaredDistance(annex->Place(), troop.Place()); });
  return nearest == annexes.end() ? nullptr : *nearest;
}

/// A building that has changed hands stands there under another id.
Unit* FindSuccessor(const Unit& troop, ExecuteListBean& order) {
  Unit* building = nullptr;
  troop.battle.ForEachNear(order.despos, SAME_PLACE, [&](Unit& unit) {
    if (unit.IsBuilding()) building = &unit;
  });
  if (building) order.targetId = building->Id();
  return building;
}

/// The unit that the order is about. An attack on a place goes on with what still stands there, until it can be
/// captured.
Unit* FollowTarget(const Unit& troop, ExecuteListBean& order) {
  Unit* target = HasUnitAsTarget(order) ? troop.battle.Find(order.targetId) : nullptr;
  const bool isForPlace = order.eventType == ExecuteListBean::Capture || order.eventType == ExecuteListBean::Attack;
  if (!target && HasUnitAsTarget(order) && isForPlace) target = FindSuccessor(troop, order);
  if (!target || order.eventType != ExecuteListBean::Attack || !target->Is(MapObjState::RUIN)) return target;
  Unit* next = FindLastStand(troop, *target);
  if (!next) return target;
  order.targetId = next->Id();
  return next;
}

bool IsBoarding(const Unit& troop, const ExecuteListBean& order, const Unit& target) {
  return order.eventType == ExecuteListBean::Enter && target.IsShip() && troop.IsLandTroop();
}

/// Where the troop will find it.
Vector2D PlaceOf(const Unit& target, const Unit& troop, const ExecuteListBean& order) {
  return IsBoarding(troop, order, target) ? BerthFor(troop, target) : target.Place();
}

float ReachFor(const Unit& troop, const ExecuteListBean& order, const Unit& target) {
  if (order.eventType == ExecuteListBean::Attack) return ReachOf(troop, target);
  const float reach = OrderRules().at(order.eventType).reach + target.kind.collisionRadius;
  const bool isAcrossShore = target.IsShip() ? troop.IsLandTroop() : target.IsBuilding() && troop.IsShip();
  return isAcrossShore ? std::max(reach, SURF) : reach;
}

Code CheckOrder(const Unit& troop, const ExecuteListBean& order, const Unit* target) {
  if (order.eventType == ExecuteListBean::Attack && HasUnitAsTarget(order)) {
    if (target && target->figures.isInvincible) return Protected;
    return target && MayAttack(troop, *target) ? Success : NoTarget;
  }
  const OrderRule& rule = OrderRules().at(order.eventType);
  if (!rule.check) return Success;
  return target && !target->IsInside() ? rule.check(troop, *target) : NoSuchThing;
}

/// Whether this troop will never be able to do it, whatever happens before its turn comes.
bool IsForGood(Code refusal) { return refusal == NotPossible || refusal == CannotEnter; }

/// Whether nothing is left to attack there because all of it lies in ruins.
bool MayCaptureAt(const Unit& troop, Unit* target) {
  return target && target->IsBuilding() &&
         OrderRules().at(ExecuteListBean::Capture).check(troop, CentreOf(*target)) == Success;
}

/// Fills in where the order begins, where it ends and the way between. False: there is none.
bool FindWayFor(const Unit& troop, ExecuteListBean& order, const Vector2D& from) {
  order.curpos = from;
  Vector2D end = order.despos;
  if (const Unit* target = troop.battle.Find(order.targetId)) {
    const float reach = ReachFor(troop, order, *target);
    order.despos = PlaceOf(*target, troop, order);
    if (IsWithin(from, order.despos, reach)) {
      order.pathList = {from};
      return true;
    }
    if (order.eventType == ExecuteListBean::Attack) {
      const std::vector<Vector2D> way = FindWay(troop, from, FindFiringPlace(troop, from, order.despos, reach));
      order.pathList = {way.begin(), way.end()};
      if (!way.empty()) return true;
    }
    end = troop.battle.ground.NearestOpen(order.despos, troop.type.pathType);
    if (!IsWithin(end, order.despos, reach)) return false;
    if (IsBoarding(troop, order, *target)) {
      // They may have to wait there. Who finds no room does so farther off, and comes when the others go aboard. Room
      // is only found along straight lines, and few lead inland from the water's edge.
      const bool isShipComing = !target->seen.destList.IsEmpty();
      const Vector2D beach = NearestFooting(troop, end);
      if (const auto room = FindRoomWithin(troop, beach, order.despos, reach)) {
        end = *room;
      } else if (isShipComing) {
        end = FindRoom(troop, beach);
      }
    }
  }
  const std::vector<Vector2D> way = FindWay(troop, from, end);
  order.pathList = {way.begin(), way.end()};
  return !way.empty();
}

/// Whether the way would end where infantry could go, but these can't.
bool EndsOnRoughGround(const Unit& troop, const ExecuteListBean& order) {
  const uint8_t terrain = troop.battle.ground.TerrainAt(order.despos);
  return (terrain == kx::path::TerrainType::MOUNTAINS || terrain == kx::path::TerrainType::MARSH) &&
         troop.battle.ground.SpeedAt(order.despos, troop.type.pathType) == 0;
}

/// Why there is none. Troops that can't harm a ship are sent to attack the place where it lies.
Code WhyNoWay(const Unit& troop, const ExecuteListBean& order) {
  constexpr float TAP = 60;
  if (troop.IsShip()) return NoSeaway;
  if (troop.IsLandTroop() && EndsOnRoughGround(troop, order)) return RoughGround;
  const Unit* target = troop.battle.Find(order.targetId);
  if (order.eventType == ExecuteListBean::Enter && target && target->IsShip()) return ShipOffShore;
  if (order.eventType != ExecuteListBean::Attack || !troop.IsLandTroop()) return NoWay;
  bool isAtShip = target && target->IsShip();
  if (!target) {
    troop.battle.ForEachNear(order.despos, TAP, [&](const Unit& unit) {
      isAtShip |= unit.IsShip() && !AreFriends(troop.battle, troop.OwnerId(), unit.OwnerId());
    });
  }
  return isAtShip ? ShipOutOfReach : NoWay;
}

void TellOrders(const Unit& troop) {
  const Commander* owner = troop.Owner();
  if (owner && owner->link) owner->Send<AddExecuteListRep>({troop.Id(), 1, QueuedOrders(troop)});
}

/// Its march is left to whoever calls this: a new one follows without a stop between.
void Interrupt(Unit& unit) {
  CeaseFire(unit);
  CancelProcesses(unit);
  const auto dropped = std::exchange(unit.orders, {});
  unit.seen.destList.Clear();
  unit.post = unit.Place();
  if (!unit.IsBuilding()) TroopInterrupted(unit);
  for (const ExecuteListBean& order : dropped) OrderDropped(unit, order);
}

/// By a message that names the troop, where there is one: its commander may look elsewhere by now.
void ExplainEnd(const Commander& owner, const Unit& troop, Code reason) {
  const ExecuteListBean& order = troop.orders.First();
  if (order.eventType == ExecuteListBean::Attack) {
    owner.Send<MapFightErrorResult>({troop.Id(), order.targetId, reason});
  } else if (order.eventType == ExecuteListBean::Capture) {
    owner.Send<MoveToTargetThenActionStateOfOccupy>(
        {OccupyReq::PROTOCOL_TYPE, troop.kind.id, troop.Count(), troop.seen.name, reason});
  } else {
    owner.Explain(AddExecuteListReq::PROTOCOL_TYPE, reason);
  }
}

void AbandonOrder(Unit& troop, Code reason) {
  // That an attack's target is gone is its success, as it is a capture's that others have taken the place for us.
  const bool isNews = reason != NoTarget && reason != CannotCapture;
  if (const Commander* owner = troop.Owner(); owner && isNews) ExplainEnd(*owner, troop, reason);
  CeaseFire(troop);
  Stop(troop);
  if (reason == NoTarget) TargetGone(troop);
  EndOrder(troop);
}

/// Stays where it is, or steps aside when it would hide another troop.
void StandBy(Unit& troop) {
  const Vector2D room = FindRoom(troop, troop.Place());
  IsWithin(room, troop.Place(), SAME_PLACE) ? Stop(troop) : March(troop, {&room, 1});
}

/// Sends it on its way, unless it is on one that still leads there.
void KeepGoing(Unit& troop, ExecuteListBean& order, Unit* target) {
  constexpr float DRIFT = 32;  // that a target may move before the troop turns after it
  if (target && order.eventType == ExecuteListBean::Attack && AwaitsComrades(troop, *target)) return StandBy(troop);
  const bool isUnderWay = !troop.seen.destList.IsEmpty();
  const bool hasTargetMoved = target && !IsWithin(PlaceOf(*target, troop, order), order.despos, isUnderWay ? DRIFT : 0);
  if ((isUnderWay && !hasTargetMoved) || AwaitsShip(troop)) return;
  const bool isWaySpent = IsWithin(troop.Place(), order.pathList.Last(), SAME_PLACE);
  // While it was held up, another may have gone where it was to fire from.
  const bool isPlaceTaken = order.eventType == ExecuteListBean::Attack && !HasRoomToFight(troop, order.pathList.Last());
  if (hasTargetMoved || isWaySpent || isPlaceTaken || !IsWithin(troop.Place(), order.curpos, SAME_PLACE)) {
    if (!FindWayFor(troop, order, troop.Place())) return AbandonOrder(troop, WhyNoWay(troop, order));
    TellOrders(troop);
  }
  March(troop, order.pathList);
}

/// Whether it is still on its way to storm a place that others have dealt with: it goes on and joins them there.
bool JoinsOthers(const Unit& troop, const ExecuteListBean& order, const Unit* target) {
  if (order.eventType != ExecuteListBean::Attack || troop.orders.Size() > 1 || !target || !target->IsBuilding())
    return false;
  const bool isDealtWith = target->IsBeaten() || AreFriends(troop.battle, troop.OwnerId(), target->OwnerId());
  return isDealtWith && !IsWithin(troop.Place(), order.pathList.Last(), SAME_PLACE);
}

/// A capture that is ordered again and again would never be done if it began anew each time.
bool IsAtWorkOn(const Unit& troop, const ExecuteListBean& order) {
  return HasUnitAsTarget(order) && !troop.processes.IsEmpty() && troop.Does(order.eventType) &&
         troop.orders.First().targetId == order.targetId;
}

/// Who has only attacked a place's guards, and is to capture it next, attacks the place first. Against a commander's
/// he would lose the protection of his own cities by it, which only an attack that he orders may cost him.
void StormBeforeCapture(Unit& troop) {
  if (!troop.Does(ExecuteListBean::Capture)) return;
  const MapObjId place = troop.orders.First().targetId;
  const Unit* centre = troop.battle.Find(place);
  if (!centre || centre->Owner()) return;
  const Code code = CheckOrder(troop, troop.orders.First(), centre);
  if (code != StillDefended && code != OutworksStand) return;
  ResultOf([&] { troop.orders.Insert(0, Plan(troop, {.eventType = ExecuteListBean::Attack, .targetId = place})); });
}

}  // namespace

Addition Carries(const OrderRule& rule) {
  return {[rule] {
    if (!OrderRules().emplace(rule.kind, rule).second) throw std::logic_error("two rules for one kind of order");
  }};
}

ExecuteListBean Plan(const Unit& troop, ExecuteListBean order) {
  Unit* target = FollowTarget(troop, order);
  const Code code = CheckOrder(troop, order, target);
  if (code != Success) throw Refusal(code == NoTarget && MayCaptureAt(troop, target) ? InRuinsAlready : code);
  return PlanAhead(troop, std::move(order), troop.Place());
}

ExecuteListBean PlanAhead(const Unit& troop, ExecuteListBean order, const Vector2D& from) {
  constexpr int32_t AFTER_TARGET = 2;
  const bool needsUnit =
      OrderRules().at(order.eventType).check || (order.eventType == ExecuteListBean::Attack && HasUnitAsTarget(order));
  if (!needsUnit) order.targetId = {};
  const Unit* target = troop.battle.Find(order.targetId);
  if (needsUnit && !target) throw Refusal(NoSuchThing);
  if (const Code code = CheckOrder(troop, order, target); IsForGood(code)) throw Refusal(code);
  if (!FindWayFor(troop, order, from)) throw Refusal(WhyNoWay(troop, order));
  order.moveType = needsUnit ? AFTER_TARGET : 0;
  return order;
}

void GiveOrder(Unit& troop, const ExecuteListBean& order) { GivePlannedOrder(troop, Plan(troop, order)); }

void GivePlannedOrder(Unit& troop, ExecuteListBean order) {
  if (IsAtWorkOn(troop, order)) return;
  FinishProcess(troop, MapObjState::STATE_SPLIT);  // both parts stand there already
  Interrupt(troop);
  AddPlannedOrder(troop, std::move(order));
}

void AddPlannedOrder(Unit& troop, ExecuteListBean order) {
  // It may have taken this capture over from another already.
  const bool isKnown = order.eventType == ExecuteListBean::Capture && !troop.orders.IsEmpty() &&
                       troop.orders.Last().eventType == order.eventType &&
                       troop.orders.Last().targetId == order.targetId;
  if (!isKnown) troop.orders.Add(std::move(order));
  OrderTaken(troop, troop.orders.Last());
  TellOrders(troop);
  if (troop.orders.Size() == 1) Proceed(troop);
}

void InsertOrder(Unit& troop, size_t index, const ExecuteListBean& order) {
  troop.orders.Insert(index + 1, PlanAhead(troop, order, troop.orders[index].pathList.Last()));
  TellOrders(troop);
}

void EndOrder(Unit& troop) {
  if (troop.orders.IsEmpty()) return;
  const bool wasSentAway = troop.Does(ExecuteListBean::Move) || troop.Does(ExecuteListBean::Hold);
  troop.orders.RemoveAt(0);
  KeepApart(troop, wasSentAway || !troop.IsLandTroop() ? 0 : OFF_ITS_GROUNDS);
  StormBeforeCapture(troop);
  TellOrders(troop);
  OrderEnded(troop);
}

void Halt(Unit& unit) {
  const bool hadOrders = !unit.orders.IsEmpty();
  Interrupt(unit);
  Stop(unit);
  if (hadOrders) TellOrders(unit);
}

void HaltByOrder(Unit& troop) {
  FinishProcess(troop, MapObjState::STATE_SPLIT);  // both parts stand there already
  Halt(troop);
  KeepApart(troop);
}

void Proceed(Unit& troop) {
  if (!troop.processes.IsEmpty()) return;
  ExecuteListBean& order = troop.orders.First();
  Unit* target = FollowTarget(troop, order);
  if (const Code code = CheckOrder(troop, order, target)) {
    return code == NoTarget && JoinsOthers(troop, order, target) ? KeepGoing(troop, order, target)
                                                                 : AbandonOrder(troop, code);
  }
  const bool isAttack = target && order.eventType == ExecuteListBean::Attack;
  if (isAttack) troop.target = target->Id();

  const bool hasArrived = target ? IsWithin(troop.Place(), target->Place(), ReachFor(troop, order, *target))
                                 : troop.seen.destList.IsEmpty() && IsWithin(troop.Place(), order.despos, SAME_PLACE);
  if (!hasArrived) return KeepGoing(troop, order, target);
  if (isAttack) return;
  Stop(troop);
  const auto arrive = OrderRules().at(order.eventType).arrive;
  arrive ? arrive(troop, target) : EndOrder(troop);
}

bool AwaitsShip(const Unit& troop) {
  if (!troop.Does(ExecuteListBean::Enter) || !troop.seen.destList.IsEmpty()) return false;
  const ExecuteListBean& order = troop.orders.First();
  const Unit* ship = troop.battle.Find(order.targetId);
  return ship && !ship->IsInside() && IsBoarding(troop, order, *ship) && !ship->seen.destList.IsEmpty() &&
         IsWithin(troop.Place(), order.pathList.Last(), SAME_PLACE) &&
         IsWithin(BerthFor(troop, *ship), order.despos, 0) &&
         !IsWithin(troop.Place(), ship->Place(), ReachFor(troop, order, *ship));
}

bool FightsOnWay(const Unit& troop) { return OrderRules().at(troop.orders.First().eventType).fightsOnWay; }

bool IsAnyToCapture(const Commander& commander, const Unit& centre) {
  return std::ranges::any_of(commander.battle.UnitsOf(commander.id), [&](const Unit* troop) {
    return std::ranges::any_of(troop->orders, [&](const ExecuteListBean& order) {
      return order.eventType == ExecuteListBean::Capture && order.targetId == centre.Id();
    });
  });
}

kxio::List<ExecuteListBean> QueuedOrders(const Unit& troop) {
  kxio::List<ExecuteListBean> queued = troop.orders.Copy();
  queued.RemoveIf([](const ExecuteListBean& order) { return !CanBeQueued(order.eventType); });
  if (queued.IsEmpty()) return queued;
  // Clients draw the queue of a troop that they don't see through these points alone.
  kxio::List<Vector2D>& way = queued.First().pathList;
  way = way.Copy();
  way.Insert(0, queued.First().curpos);
  return queued;
}

bool CanBeQueued(int32_t kind) {
  using Order = ExecuteListBean;
  return kind == Order::Move || kind == Order::Enter || kind == Order::Attack || kind == Order::Hold ||
         kind == Order::Capture;
}

}  // namespace server
