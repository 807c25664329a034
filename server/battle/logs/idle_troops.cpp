// Troops whose target has fallen, be it by others' hands, stand where they are: their commander is told that they wait.
// So he is when the one that was to capture a ruin leaves or dies, and no other does it. Those that were just passing
// another place's guns draw back from them: they would take them on by themselves.

#include <ranges>

#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/map/distances.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/words.hpp"
#include "server/world.hpp"

namespace server {

/// Of a commander: those of whom he hasn't heard yet.
struct IdleTroops {
  kxio::List<MapObjId> troops;
  MapObjId target;  ///< of the last one
  Vector2D goal;    ///< where that target was, or was to be met
  MapObjId last;    ///< the troop whose order is just ending
  int64_t due = 0;  ///< when he is told, on the battle's clock
};

/// Of a troop: where it draws back to.
struct Retreat {
  Vector2D goal;
};

/// Of a commander: the last ruin that a troop was to capture which has got another order since, or is no more.
struct LostCapture {
  MapObjId prize;
  int64_t due = 0;  ///< when he is told, on the battle's clock; 0: he has been
};

namespace {

constexpr int64_t OTHERS_FOLLOW = 2 * SECOND;
constexpr float NEAR = 300;  ///< to a ruin, for its captors

void NoteIdle(const Unit& troop) {
  Commander* owner = troop.Owner();
  if (!owner || troop.orders.Size() > 1) return;
  const Unit* place = troop.battle.Find(troop.orders.First().targetId);
  if (place && AreFriends(troop.battle, owner->id, place->OwnerId())) return;  // it has come to a place of its own side
  IdleTroops& idle = owner->State<IdleTroops>();
  if (idle.troops.IsEmpty()) idle.due = std::max(idle.due, troop.battle.Elapsed() + OTHERS_FOLLOW);
  if (!idle.troops.Contains(troop.Id())) idle.troops.Add(troop.Id());
  idle.target = troop.orders.First().targetId;
  idle.goal = troop.orders.First().despos;
  idle.last = troop.Id();
}

/// Those of an enemy's place that it was not sent against; null for none.
const Unit* FindGunsBeside(const Unit& troop, const Vector2D& goal) {
  const Unit* guns = nullptr;
  troop.battle.ForEachNear(troop.Place(), SIGHT_OF_GUNS, [&](const Unit& other) {
    const bool isArmed = other.IsBuilding() && other.kind.attackRange > 0 && MayAttack(other, troop);
    if (isArmed && !IsWithin(other.Place(), goal, NEAR)) guns = &other;
  });
  return guns;
}

void DrawBack(Unit& troop) {
  constexpr float SAFE = 250;
  Commander* owner = troop.Owner();
  if (!owner || IsRival(*owner) || std::exchange(owner->State<IdleTroops>().last, {}) != troop.Id()) return;
  const Unit* guns = troop.orders.IsEmpty() ? FindGunsBeside(troop, owner->State<IdleTroops>().goal) : nullptr;
  if (!guns) return;
  const float distance = std::max(Distance(guns->Place(), troop.Place()), 1.0f);
  const Vector2D goal = FindRoom(troop, Between(guns->Place(), troop.Place(), SAFE / distance));
  troop.State<Retreat>() = {goal};
  ResultOf([&] { GiveOrder(troop, {.eventType = ExecuteListBean::Move, .despos = goal}); });
}

bool IsDrawingBack(const Unit& troop) {
  const auto* retreat = troop.FindState<Retreat>();
  return retreat && troop.orders.Size() == 1 && troop.Does(ExecuteListBean::Move) &&
         kxio::Equals(troop.orders.First().despos, retreat->goal);
}

bool HasWork(const Unit& troop) {
  const bool hasOrders = !troop.orders.IsEmpty() && !IsDrawingBack(troop);
  return troop.IsBeaten() || troop.IsInside() || hasOrders || !troop.processes.IsEmpty();
}

/// The place that now only waits for its captors; null for any other target.
const Unit* FindPrize(const Commander& commander, const MapObjId& target) {
  Unit* unit = commander.battle.Find(target);
  if (!unit || !unit->IsBuilding() || AreFriends(commander.battle, commander.id, unit->OwnerId())) return nullptr;
  const Unit& centre = CentreOf(*unit);
  return centre.IsBeaten() && std::ranges::all_of(AnnexesOf(centre), &Unit::IsBeaten) ? &centre : nullptr;
}

void NoteLostCapture(const Unit& captor, const ExecuteListBean& order) {
  Commander* owner = captor.Owner();
  if (!owner || order.eventType != ExecuteListBean::Capture || !FindPrize(*owner, order.targetId)) return;
  owner->State<LostCapture>() = {order.targetId, captor.battle.Elapsed() + OTHERS_FOLLOW};
}

kxio::Text Describe(const std::vector<const Unit*>& waiting) {
  const Unit& first = *waiting.front();
  const kxio::Text place = NearestPlace(first.battle, first.Place());
  return waiting.size() > 1 ? Words("PUSH_TROOPS_WAIT", waiting.size(), place)
                            : Words("PUSH_TROOP_WAITS", first.kind.name, place);
}

/// Once for all that have stopped together, and not again for a while. Those who were still on their way to a place
/// that has fallen are told of by themselves: they stand where nobody looks for them.
void TellOfIdle(Battle& battle) {
  constexpr int64_t PAUSE = 20 * SECOND;
  using Troops = std::vector<const Unit*>;
  for (auto& [id, commander] : battle.commanders) {
    IdleTroops& idle = commander.State<IdleTroops>();
    if (idle.troops.IsEmpty() || battle.Elapsed() < idle.due) continue;
    const auto find = [&](const MapObjId& troop) { return battle.Find(troop); };
    idle.troops.RemoveIf([&](const MapObjId& troop) { return !find(troop) || HasWork(*find(troop)); });
    const Unit* prize = FindPrize(commander, idle.target);
    Troops captors, others;
    for (const Unit* troop : idle.troops | std::views::transform(find))
      (prize && IsWithin(troop->Place(), prize->Place(), NEAR) ? captors : others).push_back(troop);

    const auto tell = [&](const kxio::Text& news, const Vector2D& place) {
      Notify(&commander, PushMsgType::ArmyUnderAttack, news, place);
      idle.due = battle.Elapsed() + PAUSE;
    };
    const auto areFree = [](const Troops& troops) {
      return !troops.empty() && std::ranges::none_of(troops, &Unit::HasTarget);
    };
    const bool areCaptorsFree = areFree(captors), areOthersFree = areFree(others);
    if (areCaptorsFree && !IsAnyToCapture(commander, *prize))
      tell(Words("PUSH_TROOPS_MAY_CAPTURE", prize->seen.name), prize->Place());
    if (areOthersFree) tell(Describe(others), others.front()->Place());
    for (const Unit* troop : areCaptorsFree ? captors : Troops()) idle.troops.Remove(troop->Id());
    for (const Unit* troop : areOthersFree ? others : Troops()) idle.troops.Remove(troop->Id());
  }
}

void TellOfLostCaptures(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    LostCapture& lost = commander.State<LostCapture>();
    if (lost.due == 0 || battle.Elapsed() < lost.due) continue;
    lost.due = 0;
    const Unit* prize = FindPrize(commander, lost.prize);
    if (!prize || IsAnyToCapture(commander, *prize)) continue;
    const bool isAnyThere = std::ranges::any_of(battle.UnitsOf(id), [&](const Unit* troop) {
      return !HasWork(*troop) && troop->CanCapture() && IsWithin(troop->Place(), prize->Place(), NEAR);
    });
    const char* news = isAnyThere ? "PUSH_TROOPS_MAY_CAPTURE" : "PUSH_CAPTURE_BROKEN_OFF";
    Notify(&commander, PushMsgType::ArmyUnderAttack, Words(news, prize->seen.name), prize->Place());
  }
}

const Feature idleTroops = {When(TargetGone, NoteIdle), When(OrderEnded, DrawBack), When(OrderDropped, NoteLostCapture),
                            When(SecondPasses, TellOfIdle), When(SecondPasses, TellOfLostCaptures)};

}  // namespace
}  // namespace server
