/*
 * Works out where an order goes and which units can carry it out. The point and the spread are
 * fixed in the constructor from the current selection, and Spot then scatters single units around
 * that point. The free functions prepare the executors: one filters them, the other begins a queue
 * request for one of them.
 */
#include "battlefield/command/orders/Aim.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/random.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "ui/ErrCodeManager.hpp"

namespace kx {

Aim::Aim(const Picks& pis) : _point(Selector::Instance()->TargetPointOf(pis)) {
  constexpr float ROOM_OF_ONE = 32;
  const size_t count = std::max<size_t>(Selector::Instance()->Selections().size(), 1);
  // The root makes the area, not the radius, grow with the number. One unit gives 0 and goes
  // exactly to the point; 3 give 8, and 9 give 16.
  _spread = std::sqrt(ROOM_OF_ONE * static_cast<float>(count - 1));
}

Vector2D Aim::Spot() const {
  const auto [x, y] = Random::Main().InDisc();
  return {_point.x + x * _spread, _point.z + y * _spread};
}

void Aim::PlayArrow(ArrowType type) const {
  const Picks& executors = CommandManager::Instance()->_CurrentExecutor;
  if (executors.empty()) return Log::Error("cmd error,no executor,but exist the command,{}", executors.size());
  // One arrow for the whole order, from the first executor.
  ArrowCreator::Instance()->PlayArrow(executors.front().LogicPosNow(), _point, type);
}

std::vector<const PickInfo*> ExecutorsAbleTo(Ability ability) {
  constexpr int32_t CANNOT_MOVE = 194, CANNOT_ATTACK = 196;
  std::vector<const PickInfo*> able;
  OrderedSet<int32_t> told;
  for (const PickInfo& unit : CommandManager::Instance()->_CurrentExecutor) {
    const auto actor = unit.FindActor();
    // Takes precedence when a unit can neither attack nor move. A unit without an actor passes
    // both checks.
    const bool cannotAttack = actor && ability == Ability::AttackAndMove && actor->CanNotAttack();
    if (!cannotAttack && !(actor && actor->CanNotMove())) {
      // Points into the list of executors, so the result must be used before that list changes.
      able.push_back(&unit);
    } else if (const int32_t code = cannotAttack ? CANNOT_ATTACK : CANNOT_MOVE; told.Add(code)) {
      ErrCodeManager::ShowServerError(code);
    }
  }
  return able;
}

client::protocol::AddExecuteListReq::Data QueueEntry(const PickInfo& unit, int32_t eventType) {
  const auto* queue = unit.QueuedOrders();
  // The fallback when the queue panel knows no latest goal: the end of the last queued order, or
  // else where the unit stands.
  const Vector2D known = queue && !queue->IsEmpty() ? queue->Last().despos : unit.LogicPos2D();
  return {.eventType = eventType,
          .id = *unit._id,
          .curpos = PanelExecuteQueue::LatestGoal().value_or(known),
          .roleId = GameLobbyManager::EnterBattleData.roleId};
}

}  // namespace kx
