/*
 * Holds what the production queues share: finding works, pricing, placing, cancelling and
 * describing orders. Works are reached through OwnWorks or WorksToSee, which complete due entries
 * first, so the queue read afterwards is current. An order's price is stored as its refund and
 * charged from there.
 */
#include "server/battle/production/lines.hpp"

#include "server/battle/alliances/works.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/stocks.hpp"

namespace server {

Unit& OwnWorks(const Commander& commander, const MapObjId& id) {
  InChargeOf(commander, id);
  return WorksToSee(commander, id);
}

Unit& WorksToSee(const Commander& commander, const MapObjId& id) {
  Unit& works = OwnOrShared(commander, id);
  // An alliance's bases only give quarters: clients offer nothing else there.
  if (!works.Owner() && works.kind.armyType != eArmyType::GangFactory) throw Refusal(NotYours);
  if (!works.IsAtWork()) throw Refusal(NotAtWork);
  FinishDueEntries(works);
  return works;
}

int32_t ExtraPlaces(const Unit& works) { return works.Owner() ? PrivilegesOf(*works.Owner()).procQueuePlusNum : 0; }

float SecondsForOne(const WeaponInfoBean& kind, int32_t minutes, float factor) {
  // At 10 minutes, a factor of 0.5 and a `maxBuildNum` of 100, one takes 10 * 60 * 0.5 / 100 = 3
  // seconds.
  return static_cast<float>(minutes) * 60 * factor / static_cast<float>(std::max(1, kind.maxBuildNum));
}

Amounts PriceOfMany(const Amounts& price, int32_t count) {
  Amounts total;
  for (const auto& [goods, amount] : price) {
    if (amount > 0) total.Set(goods, Whole(static_cast<double>(amount) * count));
  }
  return total;
}

void PlaceOrder(Unit& works, Process entry, int32_t places) {
  if (std::ssize(QueueOf(works, entry.kind)) >= places) throw Refusal(QueueFull);
  // Paid only once a place is certain, and before the entry is queued, so a refusal leaves no
  // unpaid order.
  Pay(works, entry.refund);
  entry.duration = std::max<int64_t>(entry.duration, 1000);
  Enqueue(works, std::move(entry));
}

void CancelOrder(const Commander& commander, Unit& works, int32_t kind, int32_t index, int32_t subject) {
  CheckEntry(commander, works, kind, index, subject);
  // Checked before the entry is taken out, so that a refused cancellation leaves the order
  // running.
  CheckCanReceive(works, QueueOf(works, kind)[index].refund);
  CancelEntry(works, kind, index, &commander);
}

kx::ls::protocol::army::QueueInfo DescribeQueue(const Unit& works, int32_t kind, int32_t places) {
  constexpr int32_t CONNECTED = 1;
  kx::ls::protocol::army::QueueInfo info{.factoryId = works.Id(), .disconnect = CONNECTED, .maxQueueCount = places};
  const kxio::List<Process>& queue = QueueOf(works, kind);
  // The lines below read the first and last entries, which an empty queue lacks.
  if (queue.IsEmpty()) return info;
  info.totalTime = TimeLeft(works, queue.Last());
  info.curTime = WorkLeft(works, kind, 0);
  info.curTotalTime = queue.First().duration;
  for (const Process& entry : queue) {
    info.buildList.Add(entry.subject);
    info.buildListNum.Add(static_cast<float>(entry.count));
  }
  return info;
}

}  // namespace server
