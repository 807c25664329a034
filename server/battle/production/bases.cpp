/*
 * Shows a commander the troops inside a base or carrier, and splits, combines and disbands those
 * in a base. The requests run through TryInBase, which explains a refusal and then sends the stock
 * again, so the client's list follows what really happened. The changes start from IdleTroopsIn,
 * which checks all the chosen troops before one of them is touched. Splitting and combining both
 * move men with TransferMen, which may remove the troop that it takes them from.
 */
#include "server/battle/production/bases.hpp"

#include "config/disband_refund.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/production/forming.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/supply/wounded.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::army;
using kx::ls::protocol::army::supplyArmy::SeveranceArmyReq;

// These shares are sent with the stock and also used for the refund itself, so the client reckons
// with the same figures as DisbandInBase.
constexpr kx::path::DisbandShares DISBAND_SHARES = {.money = 0.5f, .people = 1, .steel = 0.5f};
// The queues whose entries may have a stationed troop as `target`. IsWorkedOn looks through these,
// so a further queue of that sort has to be added here, or its troops could be split or disbanded
// while being worked on.
constexpr int32_t BASE_QUEUES[] = {QuickFunction::ArmyForm, QuickFunction::ArmySupply, QuickFunction::ArmyAugment};

StockBean DescribeStationed(const Unit& troop, int32_t arrival) {
  constexpr int64_t NEW_FOR = 2 * MINUTE;
  const Ration food = RationOf(troop, Good::FOOD), fuel = RationOf(troop, Good::FUEL),
               ammunition = RationOf(troop, Good::AMMUNITION);
  // Stays zero for a troop that CompleteForming didn't create, such as one split off from another.
  // Such a troop is never shown as new.
  const int64_t formed = troop.State<Formed>().time;
  return {.id = troop.Id(),
          .roleName = troop.seen.pName,
          .name = troop.seen.name,
          .loads = WeightOf(troop),
          .type = {troop.kind.id},
          .fightAttr = {.weaponId = troop.kind.id, .officer = troop.seen.objAttr.officerPrototypeId},
          .food = food.amount,
          .maxfood = food.capacity,
          .bullet = ammunition.amount,
          .maxbullet = ammunition.capacity,
          .fuel = fuel.amount,
          .maxfuel = fuel.capacity,
          .armyLevel = troop.seen.level,
          .currHp = troop.Strength(),
          .maxHp = FullStrength(troop),
          .currCapacity = LoadOf(troop),
          .maxCapacity = CapacityOf(troop),
          .curNum = troop.Count(),
          .time = arrival,
          .isNew = formed > 0 && troop.battle.Elapsed() - formed < NEW_FOR,
          .woundedNum = troop.seen.objAttr.woundedNum};
}

/// Each once. Refuses those that carry others, or that the base works on.
std::vector<Unit*> IdleTroopsIn(const Commander& commander, const Unit& base, const kxio::List<MapObjId>& ids) {
  std::vector<Unit*> troops;
  for (const MapObjId& id : ids) {
    Unit& troop = OwnTroopIn(commander, base, id);
    if (!troop.cargo.IsEmpty()) throw Refusal(CarriesTroops);
    if (IsWorkedOn(troop)) throw Refusal(TroopIsQueued);
    // An id may come twice in a request. Without this, disbanding would refund the same troop
    // twice and combining would pour a troop into itself.
    if (std::ranges::count(troops, &troop) == 0) troops.push_back(&troop);
  }
  return troops;
}

/// They take their rations and their share of the wounded along. A troop that goes over whole ends.
void TransferMen(Unit& from, Unit& to, int32_t men) {
  const int32_t wounded = from.seen.objAttr.woundedNum;
  // The share that stays is rounded down, so the share that leaves is rounded up. When 10 of 30
  // men go and 5 are wounded, 5 - 5 * 20 / 30 = 2 wounded leave and 3 stay. When all go, all the
  // wounded go with them.
  const int32_t leaving = wounded - wounded * (from.Count() - men) / from.Count();
  from.seen.objAttr.woundedNum -= leaving;
  to.seen.objAttr.woundedNum += leaving;
  // Done before either strength is changed, while both troops still have the numbers of men from
  // before the move.
  MixRations(to, from, men);
  const int32_t strength = men * from.seen.objAttr.maxHp;
  to.SetStrength(to.Strength() + strength);
  DischargeWounded(to);
  // `from` hasn't lost strength yet, so its Count() still tells whether some men stay behind. If
  // so, it lives on with its own kills and officer.
  if (men < from.Count()) return from.SetStrength(from.Strength() - strength);
  to.kills += from.kills;
  HandOnOfficer(from, to);
  // Comes last, as the kills and the officer are handed on from `from` first. Callers have to
  // check IsGone() before they go on with it.
  from.battle.Remove(from);
}

void AnswerSplit(Commander& commander, const QuickBreakUpArmy::Data& ask) {
  TryInBase(commander, QuickBreakUpArmy::PROTOCOL_TYPE, ask.factoryId,
            [&] { SplitInBase(commander, ask.factoryId, ask.id, ask.num); });
}

void AnswerCombining(Commander& commander, const QuickConsolidationArmy::Data& ask) {
  TryInBase(commander, QuickConsolidationArmy::PROTOCOL_TYPE, ask.factoryId,
            [&] { CombineInBase(commander, ask.factoryId, ask.id); });
}

void AnswerDisbanding(Commander& commander, const SeveranceArmyReq::Data& ask) {
  TryInBase(commander, SeveranceArmyReq::PROTOCOL_TYPE, ask.factory,
            [&] { DisbandInBase(commander, ask.factory, ask.mapObjId); });
}

const Feature bases = {
    On<StockInfoReq>([](Commander& commander, const StockInfoReq::Data& ask) { TellStock(commander, ask.mapObjId); }),
    On<QuickBreakUpArmy>(AnswerSplit),
    On<QuickConsolidationArmy>(AnswerCombining),
    On<SeveranceArmyReq>(AnswerDisbanding),
};

}  // namespace

void TellStock(const Commander& commander, const MapObjId& carrierId) {
  Unit* carrier = commander.battle.Find(carrierId);
  if (!carrier || !AreFriends(commander.battle, commander.id, carrier->OwnerId())) throw Refusal(NotYours);
  // Orders whose time is up are completed first, so that their troops appear in the list and not
  // in the queue.
  FinishDueEntries(*carrier);
  StockInfoRep::Data stock{.mapObjId = carrierId,
                           .peopleFactor = DISBAND_SHARES.people,
                           .moneyFactor = DISBAND_SHARES.money,
                           .steelFactor = DISBAND_SHARES.steel,
                           .autoSortie = carrier->State<AutoSortie>().isOn,
                           .buildingLevel = carrier->seen.level,
                           .food = AmountHeld(*carrier, Good::FOOD),
                           .fuel = AmountHeld(*carrier, Good::FUEL),
                           .bullet = AmountHeld(*carrier, Good::AMMUNITION)};
  const bool isHost = IsKeeper(commander, *carrier);
  if (isHost) stock.queueinfo = DescribeForming(*carrier);
  int32_t arrival = 0;
  for (const MapObjId& id : carrier->cargo) {
    if (!isHost && id.owner != commander.id) continue;  // a guest sees his own
    // Only the host's own troops go into `loadList`. A guest finds his in `alliesLoadList`, where
    // the host sees those of his friends.
    auto& list = isHost && id.owner == commander.id ? stock.loadList : stock.alliesLoadList;
    // Counted after the filter and across both lists, so each client gets 1, 2, 3 and so on
    // without gaps, in the order of the cargo.
    list.Add(DescribeStationed(*commander.battle.Find(id), ++arrival));
  }
  // A building has room for all the troops that a commander may have.
  const auto own = static_cast<int32_t>((isHost ? stock.loadList : stock.alliesLoadList).Size());
  stock.curLoad = carrier->IsBuilding() ? own : LoadOf(*carrier);
  stock.maxLoad = carrier->IsBuilding() ? TroopLimit(commander) : CapacityOf(*carrier);
  commander.Send<StockInfoRep>(stock);
}

Code TryInBase(const Commander& commander, int32_t request, const MapObjId& base, const std::function<void()>& work) {
  const Code code = commander.Try(request, work);
  // This runs outside Try, where TellStock could itself refuse. Hence the stock is sent only for a
  // base that is his and still exists.
  if (base.owner == commander.id && commander.battle.Find(base)) TellStock(commander, base);
  return code;
}

Unit& OwnTroopIn(const Commander& commander, const Unit& base, const MapObjId& troop) {
  // The cargo can also hold troops of friends, so being inside isn't enough and the troop is then
  // looked up as one of his own.
  if (!base.cargo.Contains(troop)) throw Refusal(NotInBase);
  return commander.Own(troop);
}

bool IsWorkedOn(const Unit& troop) {
  return std::ranges::any_of(BASE_QUEUES, [&](int32_t queue) { return IsWorkedOn(troop, queue); });
}

bool IsWorkedOn(const Unit& troop, int32_t queue) {
  const Unit* base = troop.battle.Find(troop.carrier);
  return base && std::ranges::count(QueueOf(*base, queue), troop.Id(), &Process::target) > 0;
}

void SplitInBase(Commander& commander, const MapObjId& baseId, const MapObjId& troopId, int32_t count) {
  Unit& base = OwnWorks(commander, baseId);
  Unit& troop = *IdleTroopsIn(commander, base, {troopId}).front();
  // At least one man must move and one must stay: a troop of 100 can give off 1 to 99.
  if (count < 1 || count >= troop.Count()) throw Refusal(NotPossible);
  CheckRoomForTroop(commander);
  Unit& part = *commander.battle.Place({commander.id, troop.kind.id, base.Place(), count, troop.seen.level});
  TakeIn(base, part);
  // The new troop is placed with its men, but TransferMen adds them again. Without emptying it
  // first, a split of 40 would make 80.
  part.SetStrength(0);
  TransferMen(troop, part, count);
  commander.NoteChange();
}

void CombineInBase(Commander& commander, const MapObjId& baseId, const kxio::List<MapObjId>& ids) {
  const std::vector<Unit*> troops = IdleTroopsIn(commander, OwnWorks(commander, baseId), ids);
  const auto isOfOtherKind = [&](const Unit* troop) { return troop->kind.id != troops.front()->kind.id; };
  if (troops.size() < 2 || std::ranges::any_of(troops, isOfOtherKind)) throw Refusal(NotPossible);
  const int32_t limit = SizeLimit(commander, troops.front()->kind);
  const auto hasRoom = [&](const Unit* troop) { return troop->Count() < limit; };
  // Men move only between troops below the limit, so with fewer than two of these nothing could be
  // done.
  if (std::ranges::count_if(troops, hasRoom) < 2) throw Refusal(TroopIsFull);

  Unit* into = nullptr;
  // With a limit of 100, troops of 60, 70 and 20 go like this: the first takes 40 from the second
  // and is full, the second keeps 30 and becomes `into`, then it takes the 20 and the third is
  // gone. What remains is 100 and 50.
  for (Unit* troop : troops) {
    if (!hasRoom(troop)) continue;
    if (into && hasRoom(into)) {
      into->SetLevel(std::min(into->seen.level, troop->seen.level));  // recruits don't become veterans for nothing
      TransferMen(*troop, *into, std::min(troop->Count(), limit - into->Count()));
    }
    // A troop that went over whole was removed, and `into` may have room for more. One that
    // remains is either the first or what was left when `into` became full, so it is the next to
    // be filled.
    if (!troop->IsGone()) into = troop;
  }
  commander.NoteChange();
}

void DisbandInBase(Commander& commander, const MapObjId& baseId, const kxio::List<MapObjId>& ids) {
  Unit& base = OwnWorks(commander, baseId);
  // The whole list is checked before the loop begins, so one unfit troop refuses the request
  // before anything is refunded.
  for (Unit* troop : IdleTroopsIn(commander, base, ids)) {
    const auto refund = kx::path::RefundOfDisbanding(commander.battle.world.tables, DISBAND_SHARES, troop->kind.id,
                                                     troop->Count(), troop->Strength(), FullStrength(*troop));
    Receive(base, {{Good::MONEY, refund.money}, {Good::PEOPLE, refund.people}, {Good::STEEL, refund.steel}});
    commander.battle.Remove(*troop);
  }
}

}  // namespace server
