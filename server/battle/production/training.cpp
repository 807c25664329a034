/*
 * Takes orders to train the troops inside a base, shows them in lists and does the work once an
 * entry's time is up. DescribeTraining works out price and time both for the lists and for
 * OrderTraining, so what is charged follows the same sums as what is shown. Orders, hastened
 * entries and cancels find the troop in the queue of its training, and fresh lists follow the
 * attempt. A finished entry arrives as EntryDone and heals the troop or raises its level, which
 * CountTraining then turns into attack and defence.
 */
#include "server/battle/production/training.hpp"

#include "config/kinds.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "server/battle/commanders/crystals.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/production/bases.hpp"
#include "server/battle/production/lines.hpp"
#include "server/battle/supply/wounded.hpp"
#include "server/battle/work/quick_finish.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::army::supplyArmy;

constexpr int32_t MEN_FOR_A_WEAPON = 4;  ///< training wears out a weapon for so many men
constexpr float POWER_PER_LEVEL = 0.1f;  ///< of attack and defence
constexpr int32_t FINISH_AT_ONCE = 1;    ///< the `type` of an order

int32_t QueueKindOf(Training training) {
  return training == Training::FillUp ? QuickFunction::ArmySupply : QuickFunction::ArmyAugment;
}

// Every number but that of FillUp is read as LevelUp, so an unknown `type` is not refused here.
Training TrainingOf(int32_t type) { return type == int32_t(Training::FillUp) ? Training::FillUp : Training::LevelUp; }

/// Ships have no such queues.
const kx::path::ArmyBuildingProduct& TrainingOutput(const Unit& base) {
  // Static because a reference to it is returned and has to outlive the call.
  static const kx::path::ArmyBuildingProduct NONE;
  const auto* output = FindOutput<kx::path::TArmyBuildingProduct>(base);
  return output ? *output : NONE;
}

// Compares strength, not the number of wounded, so a damaged troop that has lost nobody is not fit
// either.
bool IsFit(const Unit& troop) { return troop.Strength() == FullStrength(troop); }

/// A wounded man costs the pay and the time of a new one. A level costs that for all, times the level that they have.
/// Who is damaged but has lost nobody, such as a ship alone, is repaired for the pay of one, without new weapons.
SupplyBean DescribeTraining(const Unit& base, const Unit& troop, Training training) {
  // Who the troop is and how strong it is gets filled in first, as a kind without a row of costs
  // is returned with no more than that.
  SupplyBean bean{.army = troop.Id(),
                  .unit = troop.seen.name,
                  .officerId = troop.seen.objAttr.officerPrototypeId,
                  .armyLevel = troop.seen.level,
                  .currHp = troop.Strength(),
                  .maxHp = FullStrength(troop),
                  .weaponId = troop.kind.id,
                  .armyNum = troop.Count()};
  const auto* cost = base.battle.world.tables.GetConfig<kx::path::TArmyProductCost>().Get(troop.kind.id);
  if (!cost) return bean;
  // For a level, 100 men at level 3 count as 300, so each further level costs more than the last.
  const int32_t losses =
      training == Training::FillUp ? troop.seen.objAttr.woundedNum : troop.Count() * troop.seen.level;
  const int32_t men = std::max(1, losses);
  const float seconds = SecondsForOne(troop.kind, cost->costTime, TrainingOutput(base).costTime) * men;
  bean.costMoney = Whole(cost->costMoney * men);
  // Rounds up, from `losses` and not from `men`: 5 wounded need (5 + 3) / 4 = 2 weapons, 4 need 1,
  // and 0 need none.
  bean.costMaterials = (losses + MEN_FOR_A_WEAPON - 1) / MEN_FOR_A_WEAPON;
  bean.materials = AmountHeld(base, cost->goodsId);
  // Whole seconds, at least one, told in milliseconds: 0.4 s becomes 1000, 2.6 s becomes 3000.
  bean.costTime = std::max<int64_t>(1, std::lround(seconds)) * 1000;
  bean.goodsId = cost->goodsId;
  return bean;
}

void TellTraining(const Commander& commander, const MapObjId& baseId, Training training) {
  const Unit& base = OwnWorks(commander, baseId);
  const int32_t kind = QueueKindOf(training);
  SupplyArmyListRep::Data lists{.people = AmountHeld(base, Good::PEOPLE),
                                .money = AmountHeld(base, Good::MONEY),
                                .diamond = Owned(commander.role, Good::DIAMONDS),
                                .type = int32_t(training)};
  for (const Process& entry : QueueOf(base, kind)) {
    const Unit* troop = commander.battle.Find(entry.target);
    // A troop that is not found still gets an empty row, so that the rows keep the places of the
    // queue.
    SupplyBean& bean = lists.supplyQueue.Add(troop ? DescribeTraining(base, *troop, training) : SupplyBean());
    // The entry keeps the time it was ordered with. What DescribeTraining has just worked out may
    // differ, since wounds and the base's level can change meanwhile.
    bean.costTime = entry.duration;
  }
  // Needs the durations set above: an entry of 60000 with 45000 left has passed 15000.
  if (!lists.supplyQueue.IsEmpty()) lists.passTime = lists.supplyQueue.First().costTime - WorkLeft(base, kind, 0);
  for (const MapObjId& id : base.cargo) {
    const Unit& troop = *commander.battle.Find(id);
    // The cargo can hold troops of other owners, which are left out, as are those that are being
    // worked on already.
    if (!base.IsBuilding() || id.owner != commander.id || IsWorkedOn(troop)) continue;
    // For LevelUp the wounded and those at the highest level are listed too. It is OrderTraining
    // that refuses them.
    if (training == Training::LevelUp || !IsFit(troop)) lists.supplyList.Add(DescribeTraining(base, troop, training));
  }
  commander.Send<SupplyArmyListRep>(lists);
}

// Requests name the troop and not its place, which shifts as entries finish. The index holds only
// until the queue changes, so callers use it at once.
size_t PlaceInQueue(const Unit& base, Training training, const MapObjId& troop) {
  const kxio::List<Process>& queue = QueueOf(base, QueueKindOf(training));
  const auto found = std::ranges::find(queue, troop, &Process::target);
  if (found == queue.end()) throw Refusal(QueueHasMoved);
  return found - queue.begin();
}

void HastenTraining(Commander& commander, const MapObjId& baseId, Training training, const MapObjId& troop) {
  Unit& base = OwnWorks(commander, baseId);
  const size_t index = PlaceInQueue(base, training, troop);
  // Paid before the entry is finished, so without enough crystals it stays in the queue as it was.
  if (!SpendCrystals(commander, PriceOfEntry(base, QueueKindOf(training), index))) throw Refusal(NotEnoughCrystals);
  FinishEntry(base, QueueKindOf(training), index, &commander);
}

// Of the replies to orders and cancels, clients read the result alone. What they wait for is the new lists.

template <class Request, class Reply, Training training>
typename Reply::Data AnswerTraining(Commander& commander, const typename Request::Data& ask) {
  // The first refusal leaves the loop: the troops after it are not tried, and the reply carries
  // that one code.
  const Code code = ResultOf([&] {
    for (const MapObjId& troop : ask.armys) {
      (ask.type == FINISH_AT_ONCE ? HastenTraining : OrderTraining)(commander, ask.mapObjId, training, troop);
    }
  });
  // Stands outside ResultOf, so the lists also go out after a refused order and show what is
  // really queued.
  TellTraining(commander, ask.mapObjId, training);
  return {.retCode = code};
}

template <class Request, class Reply, Training training>
typename Reply::Data CancelTraining(Commander& commander, const typename Request::Data& ask) {
  const Code code = ResultOf([&] {
    Unit& base = OwnWorks(commander, ask.mapObjId);
    const size_t index = PlaceInQueue(base, training, ask.armys);
    // Has to come before the cancel. When the stock can't take the refund, the entry stays in its
    // queue.
    CheckCanReceive(base, QueueOf(base, QueueKindOf(training))[index].refund);
    CancelEntry(base, QueueKindOf(training), index, &commander);
  });
  TellTraining(commander, ask.mapObjId, training);
  return {.retCode = code, .armys = ask.armys};
}

// Only looks. The price comes from the same PriceOfEntry that HastenTraining charges, and a troop
// that is no longer queued is refused.
ArmyQuickCostRep::Data PriceTraining(Commander& commander, const ArmyQuickCostReq::Data& ask) {
  const Unit& base = OwnWorks(commander, ask.factory);
  const int32_t kind = QueueKindOf(TrainingOf(ask.type));
  const size_t index = PlaceInQueue(base, TrainingOf(ask.type), ask.mapObjId);
  return {ask.factory, ask.mapObjId, ask.type, PriceOfEntry(base, kind, index), WorkLeft(base, kind, index)};
}

/// `status` is false for as long as the troop is in that queue.
ArmyCostRep::Data CheckTraining(Commander& commander, const ArmyCostReq::Data& ask) {
  const Unit& base = OwnWorks(commander, ask.mapObjId);
  const Unit& troop = OwnTroopIn(commander, base, ask.army);
  // Looks only into the queue of the `type` asked for. A troop waiting in the other queue counts
  // as not queued.
  const bool isQueued =
      std::ranges::count(QueueOf(base, QueueKindOf(TrainingOf(ask.type))), ask.army, &Process::target) > 0;
  return {ask.mapObjId, ask.army, ask.type, Success, !isQueued, troop.seen.level, troop.seen.name};
}

// Like CompleteLevelUp, it relies on the troop still being in the battle when its entry is done.
void CompleteFillUp(Unit& base, const Process& entry) { Heal(*base.battle.Find(entry.target)); }

void CompleteLevelUp(Unit& base, const Process& entry) {
  Unit& troop = *base.battle.Find(entry.target);
  troop.SetLevel(troop.seen.level + 1);
  troop.Refresh();
  // `entry.subject` is the kind of the troop, as OrderTraining has put it there.
  Count(base.battle.world, base.Owner()->role, Deed::LevelUpArmy, {1, entry.subject, base.battle.id});
}

void CountTraining(const Unit& unit, Figures& figures) {
  if (unit.IsBuilding()) return;
  // Level 1 changes nothing. Level 3 gives 1 + 0.1 * 2 = 1.2, so an attack of 100 becomes 120.
  const float power = 1 + POWER_PER_LEVEL * static_cast<float>(unit.seen.level - 1);
  figures.attack *= power;
  figures.defence *= power;
}

// The request for the lists names no reply type, because TellTraining sends them itself. Both
// trainings share the same templates and differ in the last argument.
const Feature trainingQueues = {
    On<SupplyArmyListReq>([](Commander& commander, const SupplyArmyListReq::Data& ask) {
      TellTraining(commander, ask.mapObjId, TrainingOf(ask.type));
    }),
    On<SupplyArmyReq, SupplyArmyRep>(AnswerTraining<SupplyArmyReq, SupplyArmyRep, Training::FillUp>),
    On<UpLevelArmyReq, UpLevelArmyRep>(AnswerTraining<UpLevelArmyReq, UpLevelArmyRep, Training::LevelUp>),
    On<CancelSupplyArmyReq, CancelSupplyArmyRep>(
        CancelTraining<CancelSupplyArmyReq, CancelSupplyArmyRep, Training::FillUp>),
    On<CancelUpLevelArmyReq, CancelUpLevelArmyRep>(
        CancelTraining<CancelUpLevelArmyReq, CancelUpLevelArmyRep, Training::LevelUp>),
    On<ArmyQuickCostReq, ArmyQuickCostRep>(PriceTraining),
    On<ArmyCostReq, ArmyCostRep>(CheckTraining),
    When(EntryDone, QuickFunction::ArmySupply, CompleteFillUp),
    When(EntryDone, QuickFunction::ArmyAugment, CompleteLevelUp),
    When(FiguresCounted, CountTraining),
};

}  // namespace

void OrderTraining(Commander& commander, const MapObjId& baseId, Training training, const MapObjId& troopId) {
  Unit& base = OwnWorks(commander, baseId);
  const Unit& troop = OwnTroopIn(commander, base, troopId);
  const kx::path::ArmyBuildingProduct& output = TrainingOutput(base);
  const bool isFillUp = training == Training::FillUp;
  // Keeps a troop to one entry at a time, which is why PlaceInQueue may take the first that it
  // finds.
  if (IsWorkedOn(troop)) throw Refusal(TroopIsQueued);
  // Filling up needs a troop that is not fit, a level needs one that is. With `armyMaxLevel` 5, a
  // troop at level 4 can still rise to 5, and one at 5 is refused.
  if (isFillUp ? IsFit(troop) : !IsFit(troop) || troop.seen.level >= output.armyMaxLevel) throw Refusal(NotPossible);

  const SupplyBean offer = DescribeTraining(base, troop, training);
  const Amounts price = {{Good::MONEY, offer.costMoney}, {offer.goodsId, offer.costMaterials}};
  // The price goes in as the entry's refund, which PlaceOrder pays and a cancel gives back. All
  // refusals above come before it, so they cost nothing.
  PlaceOrder(base, {QueueKindOf(training), offer.costTime, price, troop.kind.id, troop.Count(), troopId},
             isFillUp ? output.fillupQueue : output.levelupQueue);
}

}  // namespace server
