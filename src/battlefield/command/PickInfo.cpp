/*
 * Copies what a pick needs out of an actor, and later finds that actor again by its id for what
 * may have changed since. A pick holds no reference to its actor, so one that is out of view still
 * answers with the values copied last.
 */
#include "battlefield/command/PickInfo.hpp"

#include <algorithm>

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "engine/ui/meaning.hpp"

namespace kx {

PickInfo PickInfo::Of(const Actor& actor) {
  return {._id = actor.Id(),
          ._name = actor.InstName(),
          ._logicPos = actor.TransformPosLogic(),
          ._pickRange = actor.ColiRadius(),
          ._weaponType = actor.WeaponType(),
          ._armyType = actor.ArmyType(),
          ._gangId = actor.GangId(),
          ._campId = actor.CampId(),
          ._state = actor.StateValue(),
          ._num = actor.Attr().curNum};
}

Ref<Actor> PickInfo::FindActor() const { return _id ? ActorManager::Instance()->TryGetActor(*_id) : nullptr; }

const List<client::protocol::ExecuteListBean>* PickInfo::QueuedOrders() const {
  return _id ? ActorManager::Instance()->ExeQueueData().Find(*_id) : nullptr;
}

bool PickInfo::IsMy() const { return _id && Actor::IsMyId(_id->owner); }

// For the ground `value()` throws, so callers check `_id` first.
DiplomacyType PickInfo::Relation() const {
  return DiplomacyManager::Instance()->GetDiplomacy(_id.value().owner, _gangId, _campId);
}

int32_t PickInfo::StateNow() const {
  const auto actor = FindActor();
  return actor ? actor->StateValue() : _state;
}

Vec3 PickInfo::LogicPosNow() const {
  const auto actor = FindActor();
  return actor ? actor->TransformPosLogic() : _logicPos;
}

// No picks, and a first pick without an id, both stand as owner 0 and instance 0.
void StandForPicks(Object& object, const Picks& picks) {
  const auto id = picks.empty() ? std::nullopt : picks.front()._id;
  StandFor(object, id ? id->owner : 0, id ? id->instance : 0, picks.size() > 1);
}

// Stable, so both parts keep their order: ship A, tank B, ship C, tank D become B, D, A, C.
void PutShipsLast(Picks& picks) {
  std::ranges::stable_partition(picks, [](const PickInfo& pick) { return !Actor::IsNavyTp(pick._armyType); });
}

}  // namespace kx
