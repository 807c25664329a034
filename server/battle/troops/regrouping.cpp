// Splitting, merging and dissolving troops on the map. No man is lost or gained by it.

#include "config/kinds.hpp"
#include "config/production.hpp"
#include "protocol/ls/army.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/policies/effects.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/supply/wounded.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/battle/work/processes.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::client::protocol;
using kx::ls::protocol::army::ClientSplitArmyReq;

constexpr int64_t REGROUPING_TIME = 3000;               ///< milliseconds
constexpr int32_t AWAIT_JOINERS = -CommandId::Combine;  ///< an order that no client gives or sees

void CheckSplit(const Unit& troop, int32_t count) {
  if (count < 1 || count >= troop.Count()) throw Refusal(NotPossible);
  if (!troop.cargo.IsEmpty()) throw Refusal(CarriesTroops);
  if (CountTroopPlaces(*troop.Owner()) >= TroopLimit(*troop.Owner())) throw Refusal(TooManyTroops);
}

void OrderSplit(Commander& commander, const ClientSplitArmyReq::Data& ask) {
  Unit& troop = commander.OwnTroop(ask.srcid);
  FinishProcess(troop, MapObjState::STATE_SPLIT);
  CheckSplit(troop, ask.num);
  // These would be lost, or begin anew.
  for (const int32_t work : {MapObjState::Occupying, MapObjState::Executing, MapObjState::Executing2}) {
    if (troop.Is(work)) throw Refusal(Busy);
  }
  CancelProcesses(troop);
  Stop(troop);  // its orders wait
  StartProcess(troop, {.kind = MapObjState::STATE_SPLIT, .duration = REGROUPING_TIME, .count = ask.num});
}

/// The hurt man stays with the old troop.
void CompleteSplit(Unit& troop, const Process& process) {
  constexpr float APART = 20;
  troop.Owner()->Try(ClientSplitArmyReq::PROTOCOL_TYPE, [&] {
    CheckSplit(troop, process.count);  // it may have had losses since
    Unit* part = troop.battle.Place(
        {troop.OwnerId(), troop.kind.id, {troop.Place().x + APART, troop.Place().y}, process.count, troop.seen.level});
    KeepApart(*part);
    troop.SetStrength(troop.Strength() - part->Strength());
    for (const int32_t goods : Good::SUPPLIES) {
      const Ration ration = RationOf(troop, goods);
      SetRation(*part, goods, Whole(static_cast<double>(ration.amount) * part->Count() / troop.Count()));
    }
  });
}

Code CheckMerge(const Unit& troop, const Unit& into) {
  if (into.OwnerId() != troop.OwnerId()) return NotYours;
  if (&into == &troop || into.kind.id != troop.kind.id || into.IsBeaten()) return NotPossible;
  if (IsLent(troop) || IsLent(into)) return NotPossible;  // it would stay for good, or take the others along
  if (!troop.cargo.IsEmpty()) return CarriesTroops;
  return into.Count() < SizeLimit(*into.Owner(), into.kind) ? Success : TroopIsFull;
}

/// Leaves those that go over to one with so much room: as many as fit in whole, so that the fewest troops remain. Where
/// none does, one goes in part. A full troop stays, or the two would only change places.
void ChooseJoiners(std::vector<Unit*>& troops, int32_t room) {
  std::erase_if(troops, [](const Unit* troop) { return troop->Count() >= SizeLimit(*troop->Owner(), troop->kind); });
  std::ranges::stable_sort(troops, {}, &Unit::Count);
  size_t joining = 0;
  for (; joining < troops.size() && troops[joining]->Count() <= room; ++joining) room -= troops[joining]->Count();
  if (joining == 0) return troops.resize(std::min<size_t>(troops.size(), 1));
  Unit*& last = troops[joining - 1];
  const auto fitsInItsPlace = [&](const Unit* troop) { return troop->Count() <= last->Count() + room; };
  last = *std::ranges::find_if(troops.rbegin(), troops.rend(), fitsInItsPlace);
  troops.resize(joining);
}

/// Or those who are to join it would run after it. Who is fighting already goes on.
void PauseMarch(Unit& into) {
  const bool isMarching =
      into.Does(ExecuteListBean::Move) || (into.Does(ExecuteListBean::Attack) && !into.Is(MapObjState::ATTACK));
  if (!isMarching || BehaviourOf(into) != 0) return;
  const Vector2D place = into.Place();
  into.orders.Insert(0, {.eventType = AWAIT_JOINERS, .curpos = place, .despos = place, .pathList = {place}});
  Stop(into);
}

void AwaitJoiners(Unit& into, Unit*) {
  const auto isJoining = [&](const Unit* troop) {
    return troop->Does(CommandId::Combine) && troop->orders.First().targetId == into.Id();
  };
  if (std::ranges::none_of(into.battle.UnitsOf(into.OwnerId()), isJoining)) EndOrder(into);
}

MergeObjectRes::Data OrderMerge(Commander& commander, const MergeObjectReq::Data& ask) {
  return {ResultOf([&] {
    std::vector<std::pair<Unit*, ExecuteListBean>> plans;
    std::vector<Unit*> joiners;
    Code refusal = Success;  // of the last who can't; the others go
    for (const MapObjId& id : ask.choosedObjectsList) {
      Unit& troop = commander.OwnTroop(id);
      if (id == ask.mergeObjId) continue;
      const Code code = ResultOf([&] {
        plans.emplace_back(&troop, Plan(troop, {.eventType = CommandId::Combine, .targetId = ask.mergeObjId}));
        joiners.push_back(&troop);
      });
      if (code != Success) refusal = code;
    }
    if (plans.empty() && refusal != Success) throw Refusal(refusal);
    if (plans.empty()) return;
    Unit& into = *commander.battle.Find(ask.mergeObjId);
    ChooseJoiners(joiners, SizeLimit(commander, into.kind) - into.Count());
    if (joiners.empty()) throw Refusal(TroopIsFull);
    std::erase_if(plans, [&](const auto& plan) { return std::ranges::count(joiners, plan.first) == 0; });
    // Who is capturing a place finishes that first.
    for (auto& [troop, order] : plans)
      troop->Is(MapObjState::Occupying) ? AddPlannedOrder(*troop, order) : GivePlannedOrder(*troop, order);
    PauseMarch(into);
  })};
}

void BeginMerge(Unit& troop, Unit* into) {
  StartProcess(troop, {.kind = MapObjState::STATE_MERGE, .duration = REGROUPING_TIME, .target = into->Id()});
}

/// Those for whom there is no room stay behind. The hurt man of a troop that goes over whole is as good as new.
void CompleteMerge(Unit& troop, const Process& process) {
  Unit* into = troop.battle.Find(process.target);
  if (!into || into->IsInside() || CheckMerge(troop, *into) != Success) return;
  const int32_t men = std::min(troop.Count(), SizeLimit(*into->Owner(), into->kind) - into->Count());
  const int32_t strength = men * troop.seen.objAttr.maxHp;
  MixRations(*into, troop, men);
  into->SetStrength(into->Strength() + strength);
  if (men == troop.Count()) into->seen.objAttr.woundedNum += troop.seen.objAttr.woundedNum;
  DischargeWounded(*into);
  into->NoteChange();
  EndOrder(troop);
  if (men < troop.Count()) return troop.SetStrength(troop.Strength() - strength);
  into->kills += troop.kills;
  HandOnOfficer(troop, *into);
  Halt(troop);
  troop.battle.Remove(troop);
}

DissolveObjectRes::Data OrderDissolution(Commander& commander, const DissolveObjectReq::Data& ask) {
  return {ResultOf([&] {
    for (const MapObjId& id : ask.choosedObjectsList) {
      if (!commander.OwnTroop(id).cargo.IsEmpty()) throw Refusal(CarriesTroops);
    }
    for (const MapObjId& id : ask.choosedObjectsList) {
      HaltByOrder(commander.OwnTroop(id));
      StartProcess(commander.OwnTroop(id), {.kind = MapObjState::STATE_DISSOLVE, .duration = REGROUPING_TIME});
    }
  })};
}

/// Its people go home to the capital.
void CompleteDissolution(Unit& troop, const Process&) {
  if (!troop.cargo.IsEmpty()) return troop.Owner()->Explain(DissolveObjectReq::PROTOCOL_TYPE, CarriesTroops);
  if (const auto* cost = troop.battle.world.tables.GetConfig<kx::path::TArmyProductCost>().Get(troop.kind.id)) {
    Receive(troop, {{Good::PEOPLE, Whole(cost->costPeople * troop.Count())}});
  }
  troop.battle.Remove(troop);
}

const Feature regrouping = {
    On<ClientSplitArmyReq>(OrderSplit),
    WhenDone(MapObjState::STATE_SPLIT, CompleteSplit),
    On<MergeObjectReq, MergeObjectRes>(OrderMerge),
    Carries({.kind = CommandId::Combine, .check = CheckMerge, .arrive = BeginMerge}),
    Carries({.kind = AWAIT_JOINERS, .fightsOnWay = true, .arrive = AwaitJoiners}),
    WhenDone(MapObjState::STATE_MERGE, CompleteMerge),
    On<DissolveObjectReq, DissolveObjectRes>(OrderDissolution),
    WhenDone(MapObjState::STATE_DISSOLVE, CompleteDissolution),
};

}  // namespace
}  // namespace server
