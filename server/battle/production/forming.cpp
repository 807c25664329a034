/*
 * Lets bases form new troops, or more men for troops that are inside. OrderTroop checks the kind,
 * the size and the room, then queues a paid entry whose `target` is the troop to fill, or an empty
 * id for a new one. When the entry is done, CompleteForming reads that `target` again to choose
 * between the two. The client's list and the order both take price and time from DescribeFormable,
 * so what is shown is what is charged.
 */
#include "server/battle/production/forming.hpp"

#include "config/kinds.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/production/bases.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/supply/wounded.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::army;
using kx::path::TArmyBuildingProduct;
using kx::path::TArmyProductCost;

const kx::path::ArmyBuildingProduct& BaseOutput(const Unit& base) {
  const auto* output = FindOutput<TArmyBuildingProduct>(base);
  if (!output) throw Refusal(NotPossible);
  return *output;
}

int32_t ServiceOfBase(const Unit& base) {
  using Service = kx::path::CombatServicesType;
  const int32_t type = base.kind.armyType;
  if (type == eArmyType::NavalBase) return Service::eNavy;
  return type == eArmyType::AirBase || type == eArmyType::GangAirBase ? Service::eAir : Service::eArmy;
}

// `unLock` tells whether the base serves this kind's branch. OrderTroop relies on it to refuse the
// wrong base, so it is more than a hint for the client.
CreateArmyInfo DescribeFormable(const Unit& base, const WeaponInfoBean& kind, const kx::path::ArmyProductCost& cost) {
  return {.type = kind.id,
          .money = Whole(cost.costMoney),
          .people = Whole(cost.costPeople),
          .goodsId = cost.goodsId,
          .goodsNum = cost.num,
          .time = SecondsForOne(kind, cost.costTime, BaseOutput(base).costTime),
          .armyLevel = 1,
          .unLock = kind.serviceType == ServiceOfBase(base),
          .unLockLevel = 1};
}

/// With those who are being formed for it.
int32_t CountPromised(const Unit& base, const Unit& troop) {
  int32_t men = troop.Count();
  // Only entries for this very troop count: 60 men with entries of 20 and 10 make 90, which leaves
  // room for 10 under a limit of 100.
  for (const Process& entry : QueueOf(base, QuickFunction::ArmyForm)) {
    if (entry.target == troop.Id()) men += entry.count;
  }
  return men;
}

void CompleteForming(Unit& base, const Process& entry) {
  Battle& battle = base.battle;
  // An entry for a new troop has an empty `target`, for which no unit is found, and so goes on to
  // the part below.
  if (Unit* troop = battle.Find(entry.target)) {
    troop->SetStrength(troop->Strength() + entry.count * troop->seen.objAttr.maxHp);
    // Men added to a troop bring no notice and no deed; these are for new troops.
    return DischargeWounded(*troop);
  }
  Unit& troop = *battle.Place({base.OwnerId(), entry.subject, base.Place(), entry.count});
  // DescribeStationed marks the troop as new for a while from this time on.
  troop.State<Formed>().time = battle.Elapsed();
  TakeIn(base, troop);
  base.Owner()->NoteChange();
  // Of several that are ready at once, one banner is enough.
  SparePushes(base.Owner()->role, PushMsgType::ArmyTroopIsComplete, base.Place());
  Notify(base.Owner(), PushMsgType::ArmyTroopIsComplete,
         Words("PUSH_TROOP_FORMED", troop.kind.name, base.kind.name, CentreOf(base).seen.name), base.Place());
  // Counts one troop, whatever the number of its men.
  Count(battle.world, base.Owner()->role, Deed::TrainArmy, {1, entry.subject, battle.id});
}

void TellFormable(Commander& commander, const BuildListReq::Data& ask) {
  const Unit& base = OwnWorks(commander, ask.factoryId);
  BuildListRes::Data list{.factoryId = base.Id(),
                          .factoryLevel = base.seen.level,
                          .queueinfo = DescribeForming(base),
                          .buildList = ListFormable(base),
                          .money = AmountHeld(base, Good::MONEY),
                          .people = AmountHeld(base, Good::PEOPLE)};
  // This list runs alongside the queue's entries, so it needs one level for each. Troops are
  // formed at level 1.
  for (size_t i = 0; i < list.queueinfo.buildList.Size(); ++i) list.queueinfoLevel.Add(1);
  for (const CreateArmyInfo& row : list.buildList) {
    if (const int32_t held = AmountHeld(base, row.goodsId)) list.ress.Set(row.goodsId, held);
  }
  commander.Send<BuildListRes>(list);
}

CreateArmyRes::Data AnswerForming(Commander& commander, const CreateArmy::Data& ask) {
  // A refusal here ends the request before the stock and the reply of success are sent. Cancelling
  // differs: TryInBase catches the refusal and its code goes into the reply.
  OrderTroop(commander, ask.factoryId, ask.type, ask.num, ask.id);
  TellStock(commander, ask.factoryId);
  return {Success, ask.factoryId, ask.id, ask.type};
}

CancelCreateArmyRes::Data CancelForming(Commander& commander, const CancelCreateArmy::Data& ask) {
  const Code code = TryInBase(commander, CancelCreateArmy::PROTOCOL_TYPE, ask.factoryId, [&] {
    // The base is looked up inside the work, so that a refusal of the base itself also ends up in
    // the reply's code.
    CancelOrder(commander, OwnWorks(commander, ask.factoryId), QuickFunction::ArmyForm, ask.index, ask.type);
  });
  return {code, ask.factoryId};
}

const Feature forming = {
    Saved<Formed>("formed"),
    On<BuildListReq>(TellFormable),
    On<CreateArmy, CreateArmyRes>(AnswerForming),
    On<CancelCreateArmy, CancelCreateArmyRes>(CancelForming),
    When(EntryDone, QuickFunction::ArmyForm, CompleteForming),
};

}  // namespace

kxio::List<CreateArmyInfo> ListFormable(const Unit& base) {
  kxio::List<CreateArmyInfo> rows;
  // Rows for kinds that this battle doesn't know, or that belong to another service, are left out.
  for (const auto& cost : base.battle.world.tables.GetConfig<TArmyProductCost>()) {
    const WeaponInfoBean* kind = base.battle.FindKind(cost.weaponId);
    if (kind && kind->serviceType == ServiceOfBase(base)) rows.Add(DescribeFormable(base, *kind, cost));
  }
  return rows;
}

void OrderTroop(Commander& commander, const MapObjId& baseId, int32_t kindId, int32_t count, const MapObjId& into) {
  Unit& base = OwnWorks(commander, baseId);
  const WeaponInfoBean* kind = commander.battle.FindKind(kindId);
  const auto* cost = commander.battle.world.tables.GetConfig<TArmyProductCost>().Get(kindId);
  if (!kind || !cost) throw Refusal(NoSuchThing);
  const CreateArmyInfo offer = DescribeFormable(base, *kind, *cost);
  if (!offer.unLock) throw Refusal(WrongBase);
  // A kind with a higher `productRate` has smaller orders: a limit of 300 at a rate of 2 allows
  // 150. A rate of zero counts as 1, which avoids dividing by zero.
  if (count < 1 || count > BaseOutput(base).limit / std::max(1, cost->productRate)) throw Refusal(BadOrderSize);

  int32_t room = SizeLimit(commander, *kind);
  // An empty id asks for a new troop, which needs a free place among his troops. Filling one that
  // exists needs none, but has to fit beside the men already promised to it.
  if (into == MapObjId()) {
    CheckRoomForTroop(commander);
  } else {
    const Unit& troop = OwnTroopIn(commander, base, into);
    if (troop.kind.id != kindId) throw Refusal(NotPossible);
    // Both would count on the same places, and on the men there were.
    if (IsWorkedOn(troop, QuickFunction::ArmySupply) || IsWorkedOn(troop, QuickFunction::ArmyAugment))
      throw Refusal(TroopIsQueued);
    room -= CountPromised(base, troop);
  }
  if (count > room) throw Refusal(NoRoomInTroop);

  const Amounts price = {{Good::MONEY, offer.money}, {Good::PEOPLE, offer.people}, {cost->goodsId, cost->num}};
  // Multiplied before the fraction is dropped, so the loss is under a second for the whole order:
  // 3 men at 1.5 seconds take 4 seconds.
  const auto seconds = static_cast<int64_t>(offer.time * static_cast<float>(count));
  // The price goes in as the entry's refund, which PlaceOrder charges, and `into` becomes its
  // `target`.
  PlaceOrder(base, {QuickFunction::ArmyForm, seconds * 1000, PriceOfMany(price, count), kindId, count, into},
             DescribeForming(base).maxQueueCount);
}

QueueInfo DescribeForming(const Unit& base) {
  const auto* output = FindOutput<TArmyBuildingProduct>(base);
  // A building without such output has zero places here, where BaseOutput would refuse. TellStock
  // needs this, as it also describes carriers that form nothing.
  return DescribeQueue(base, QuickFunction::ArmyForm, output ? output->buildQueue + ExtraPlaces(base) : 0);
}

void CheckRoomForTroop(const Commander& commander) {
  if (CountTroopPlaces(commander) >= TroopLimit(commander)) throw Refusal(TooManyTroops);
}

}  // namespace server
