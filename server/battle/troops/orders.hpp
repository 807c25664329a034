#pragma once

#include "server/battle/unit.hpp"
#include "server/codes.hpp"
#include "server/feature.hpp"

/// A troop's execute queue. Every order takes it to a place or to another unit; what it does there is the order's rule:
///
///   const Feature capture = {Carries({.kind = ExecuteListBean::Capture, .check = CheckCapture, .arrive = Occupy})};
///
/// Orders wait while a process of the troop runs.
namespace server {

struct OrderRule {
  int32_t kind = 0;          ///< the id of the command
  bool fightsOnWay = false;  ///< the troop attacks the enemies that it meets
  /// Why it can't be done to this unit, or Success. Asked again on the way. Null: the order needs no unit.
  Code (*check)(const Unit& troop, const Unit& target) = nullptr;
  /// How near to that unit's edge the troop has to come.
  float reach = 12;
  /// Called again and again until it ends the order or starts a process. Null: the order ends.
  void (*arrive)(Unit& troop, Unit* target) = nullptr;
};
Addition Carries(const OrderRule& rule);

/// Of a role: what it has paid for beyond the usual places of a queue.
struct OrderPlaces {
  int32_t bought = 0;
};

/// It leaves off what it did, for a new order or for none.
inline constinit Occasion<Unit&> TroopInterrupted;
/// It has got an order and the way there. It sets out at once, or when the orders before this one are done.
inline constinit Occasion<const Unit&, const ExecuteListBean&> OrderTaken;
/// An order of a troop that has got another, or is no more, won't be carried out.
inline constinit Occasion<const Unit&, const ExecuteListBean&> OrderDropped;
/// What it attacks has fallen, by whatever hand, or can't be attacked any more. The order is about to end.
inline constinit Occasion<const Unit&> TargetGone;
/// An order is done, or has come to nothing, and has left the queue.
inline constinit Occasion<Unit&> OrderEnded;

/// An order with its way. Refuses one that can't be carried out.
ExecuteListBean Plan(const Unit& troop, ExecuteListBean order);
/// The same for one that begins later, at `from`. Its rule is asked only then: the ruin to capture may still stand.
ExecuteListBean PlanAhead(const Unit& troop, ExecuteListBean order, const Vector2D& from);
/// In place of all that it does. It goes on doing that when this refuses.
void GiveOrder(Unit& troop, const ExecuteListBean& order);
/// The same for an order that has its way.
void GivePlannedOrder(Unit& troop, ExecuteListBean order);
/// Behind its other orders, with its way, and without ending anything.
void AddPlannedOrder(Unit& troop, ExecuteListBean order);
/// Into its queue, behind the order at `index`.
void InsertOrder(Unit& troop, size_t index, const ExecuteListBean& order);
/// The one at work is done.
void EndOrder(Unit& troop);
/// Ends whatever it does.
void Halt(Unit& unit);
/// The same at its commander's word, which doesn't undo a split.
void HaltByOrder(Unit& troop);

/// Takes its first order further. It has to have one.
void Proceed(Unit& troop);
/// Whether its order lets it turn on enemies.
bool FightsOnWay(const Unit& troop);
/// Whether it stands at the shore to which the ship that it is to board is still on its way.
bool AwaitsShip(const Unit& troop);

/// Whether one of his troops is to capture this centre, now or later.
bool IsAnyToCapture(const Commander& commander, const Unit& centre);

/// Those of its orders that clients know as entries of a queue.
kxio::List<ExecuteListBean> QueuedOrders(const Unit& troop);
bool CanBeQueued(int32_t kind);

}  // namespace server
