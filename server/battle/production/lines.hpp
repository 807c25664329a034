#pragma once

#include "config/production.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/quick.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/work/queues.hpp"
#include "server/world.hpp"

/// What arsenals, bases and depots have in common: an order is paid at once, waits in a queue of limited length, and
/// gives all of its price back when it is cancelled.
namespace server {

using kx::ls::protocol::quick::QuickFunction;

/// One of his buildings or his alliance's arsenal, with nothing in its queues whose time is up. Refuses ruins and
/// sites.
Unit& OwnWorks(const Commander& commander, const MapObjId& id);
/// The same for a look, which all members of an alliance may have.
Unit& WorksToSee(const Commander& commander, const MapObjId& id);

/// What a table of production says of a building at its level; null when it makes nothing of that kind.
template <class Table, class... Key>
auto FindOutput(const Unit& works, Key... key) {
  return works.battle.world.tables.GetConfig<Table>().Get(works.battle.prototype, works.kind.id, works.seen.level,
                                                          key...);
}

/// The places that its owner's VIP level adds to a queue.
int32_t ExtraPlaces(const Unit& works);
/// Tables tell the minutes that the smallest full troop takes.
float SecondsForOne(const WeaponInfoBean& kind, int32_t minutes, float factor);
/// The price of `count`, without what costs nothing.
Amounts PriceOfMany(const Amounts& price, int32_t count);

/// Pays `entry.refund` and puts the entry into its queue, which has so many places.
void PlaceOrder(Unit& works, Process entry, int32_t places);
/// Refuses when another entry has moved up to that place.
void CancelOrder(const Commander& commander, Unit& works, int32_t kind, int32_t index, int32_t subject);

kx::ls::protocol::army::QueueInfo DescribeQueue(const Unit& works, int32_t kind, int32_t places);

}  // namespace server
