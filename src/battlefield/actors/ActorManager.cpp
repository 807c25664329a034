/*
 * Turns the server's reports into actors and keeps them in step with it. A newly reported object
 * gets its actor at once and waits in `_initMap`; `Frame` later adds its behaviours in small
 * batches, or destroys what was removed. Other messages go through `Deliver` to the actors that
 * they name. `_actors`, `_buildings` and `_initMap` refer to the same actors, so additions and
 * removals go through `AddSimpleActor` and `RemoveActor`. Queued orders are kept by unit id, and
 * models are lent from pools whose keys come from `NameModel`.
 */
#include "battlefield/actors/ActorManager.hpp"

#include <ranges>

#include "account/ChannelManager.hpp"
#include "alliance/membership.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/tester_aids.hpp"
#include "battlefield/behaviours/ActorConfig.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/SelectHandler.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/panels/PanelMapWaiting.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/client_settings.hpp"

namespace kx {

COMPONENT(ActorManager) {}

// The root has to exist before the first `AddSimpleActor`, which hangs new objects under it and
// renames it. Two weapon types get a skin in two of the stores; elsewhere `_mapSkinId` stays empty
// and `NameModel` falls back to the plain model.
void ActorManager::Wake() {
  _go_actors = Object::Create("Actors");
  ShowActorsToTesters();
  const std::string store = ChannelManager::Instance().GetStoreChannel();
  if (const int32_t skin = store == "ucstore" ? 1 : store == "quorvantis" ? 2 : 0)
    _mapSkinId = {{Kind::ENGINEERS, skin}, {Kind::LONG_TOM, skin}};
}

void ActorManager::Start() {
  using namespace client::protocol;
  SocketWorker::AddProtListener<MoveToEnter>(this, &Self::OnMoveToEnter);
  SocketWorker::AddProtListener<MoveToLeave>(this, &Self::OnMoveToLeave);
  SocketWorker::AddProtListener<DelMapObject>(this, &Self::OnDelMapObject);
  SocketWorker::AddProtListener<ChangeViewRes>(this, &Self::OnChangeViewRes);
  SocketWorker::AddProtListener<MoveBroadcast>(this, &Self::OnMoveBroadcast);
  SocketWorker::AddProtListener<MoveStopBroadcast>(this, &Self::OnMoveStopBroadcast);
  SocketWorker::AddProtListener<MapStartAttack>(this, &Self::OnMapStartAttack);
  SocketWorker::AddProtListener<MapAttackResult>(this, &Self::OnMapAttackRes);
  SocketWorker::AddProtListener<MapStartAoeAttack>(this, &Self::OnMapStartAoeAttack);
  SocketWorker::AddProtListener<MapAoeAttackResult>(this, &Self::OnMapAoeAttackResult);
  SocketWorker::AddProtListener<NotifyChange>(this, &Self::OnNotifyChange);
  SocketWorker::AddProtListener<NotifyRoleGangChange>(this, &Self::OnNotifyRoleGangChange);
  SocketWorker::AddProtListener<AddExecuteListRep>(this, &Self::OnRecvActorExecuteQueue);
  SocketWorker::AddProtListener<QueryAllEventListRep>(this, &Self::OnRecvAllActorExeQueueInfo);
  TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::OnLayerChange);
  DiplomacyManager::Instance()->OnDiplomacyChange.Add(this, &Self::OnDiplomacyChange);
}

void ActorManager::OnLayerChange(int32_t, int32_t) {
  for (const auto& [id, actor] : _actors) actor->OnLayerChange();
}

void ActorManager::OnDiplomacyChange(DiplomacyManager&) {
  for (const auto& [id, actor] : _actors) actor->OnDiplomacyChange();
}

// Coming and going.

void ActorManager::AddActors(const List<EnterAttr>& attrs, const List<FightObjAttr>& fightAttr) {
  for (const EnterAttr& attr : attrs) {
    const auto actor = TryGetActor(attr.id);
    if (!actor) {
      AddSimpleActor(attr);
    } else if (Actor::FindWeapon(attr.objAttr.weaType)) {
      // A record with an unknown weapon type is passed over, and the actor keeps its old one.
      actor->SetEnterAttr(attr);
    }
  }
  // A second pass, because an attacker may stand anywhere in the list above and needs its actor
  // first. The defender is passed on by id and position, so it needn't be in view itself.
  for (const FightObjAttr& fight : fightAttr) {
    if (const auto attacker = TryGetActor(fight.attackerId))
      attacker->SetAttackTarget(fight.defenderId, fight.defenderPos, false);
  }
}

void ActorManager::AddSimpleActor(const EnterAttr& attr) {
  const WeaponInfoBean* weapon = Actor::FindWeapon(attr.objAttr.weaType);
  // Tested before the removal below, so that a record with an unknown weapon can't cost an
  // existing actor its place.
  if (!weapon) return;
  // `AddActors` comes here for new ids alone, but a direct caller may bring one that is present.
  // Its old actor goes first, and the maps keep one entry for the id.
  RemoveActor(attr.id);
  const Ref<Actor> actor = ActorConfig::AddActorByArmyType(*Object::Create("a", _go_actors), weapon->armyType);
  RenameRoot();
  actor->SetEnterAttr(attr);
  actor->Initialize();
  _actors.Add(attr.id, actor);
  if (actor->IsBuilding()) _buildings.Add(attr.id, actor);
  _initMap.Add(attr.id, actor);
  // Raised last, when listeners can already find the actor by its id. It still waits in
  // `_initMap`, so they must not expect behaviours.
  OnActorMoveToEnter(actor);
}

void ActorManager::RemoveActors(const List<MapObjId>& ids) {
  for (const MapObjId& id : ids) RemoveActor(id);
}

// Takes the id by value, because a caller may pass a reference into the very actor or map entry
// that goes away here. The local `actor` keeps the object alive until `_delList` holds it.
void ActorManager::RemoveActor(MapObjId id) {
  const auto actor = TryGetActor(id);
  if (!actor) return;
  _actors.Remove(id);
  _buildings.Remove(id);
  _initMap.Remove(id);
  // The maps have let go of it by now, so whatever `Leave` sets off no longer finds this actor by
  // its id.
  actor->Leave();
  _delList.push_back(actor);
}

void ActorManager::Frame() {
  FrameUpdateManager& stages = FrameUpdateManager::Instance();
  if (stages.GetLevelState(UpdaterLevel::level1)) return;
  const bool hasPending = !_initMap.IsEmpty();
  // `ScoutManager` pauses while this is set. It must stand before the early return, or the flag
  // would stay on when nothing is left to do. It tells how things were at the start of the frame:
  // after the last batch it remains set until the next pass.
  stages.SetState(UpdaterLevel::level2, hasPending);
  if (hasPending) _smartPerFrame = stages.GetSmartPerFrameCount(_smartPerFrame, MAXINIT, MININIT);
  if (!hasPending && _delList.empty()) return;
  // A frame does one or the other.
  if (_delList.empty()) {
    SetUpPending();
  } else {
    // Removals go first and use up the frame, so the waiting actors are put off until `_delList`
    // is empty.
    DestroyRemoved();
  }
  // Also when the last ones that waited have left instead.
  if (_initMap.IsEmpty()) PanelMapWaiting::Instance()->EndSpawning();
}

// Destroys the whole list in one frame, however long it is; unlike the set-up, it has no limit.
void ActorManager::DestroyRemoved() {
  for (const Ref<Actor>& actor : std::views::reverse(_delList)) actor->GetObject().Destroy();
  _delList.clear();
  RenameRoot();
}

// Takes those that have waited longest. If the limit stayed at 10, 25 waiting actors would take
// three frames: 10, 10 and 5.
void ActorManager::SetUpPending() {
  for (int32_t done = 0; done < _smartPerFrame && !_initMap.IsEmpty(); ++done) {
    const Ref<Actor> actor = _initMap.begin()->second;
    _initMap.Remove(actor->Id());  // first: one that fails must not hold up those behind it
    const auto behaviours = ActorConfig::AddBehavioursByArmyType(actor->GetObject(), actor->ArmyType());
    for (IActorBehaviour* behaviour : behaviours) behaviour->Initialize(*actor);
    // A second loop, so that all behaviours of the actor are initialised before the first one
    // begins and may rely on its neighbours.
    for (IActorBehaviour* behaviour : behaviours) behaviour->Begin();
  }
}

void ActorManager::RenameRoot() { _go_actors->name = "Actors:" + std::to_string(_go_actors->ChildCount()); }

// What the server tells.

template <class Data>
void ActorManager::Deliver(const MapObjId& id, const Data& message) const {
  // An object out of view has no actor, and a message about it ends here, so the handlers below
  // needn't check.
  if (const auto actor = TryGetActor(id)) actor->ProcessProtocol(message);
}

void ActorManager::OnMoveToEnter(const client::protocol::MoveToEnter::Data& message) {
  AddActors(message.enterList, message.fightObjList);
}

void ActorManager::OnMoveToLeave(const client::protocol::MoveToLeave::Data& message) {
  RemoveActors(message.leaveList);
}

// A deleted object is treated like one that merely left the view; if its id is reported again, it
// gets a new actor.
void ActorManager::OnDelMapObject(const client::protocol::DelMapObject::Data& message) {
  RemoveActors(message.leaveList);
}

// Leaving comes before entering: an id in both lists ends up with a new actor, whereas the other
// order would remove it right after its update. The count is taken last and includes actors still
// waiting from earlier messages.
void ActorManager::OnChangeViewRes(const client::protocol::ChangeViewRes::Data& reply) {
  RemoveActors(reply.leaveList);
  AddActors(reply.enterList, reply.fightObjList);
  PanelMapWaiting::Instance()->BeginSpawning(static_cast<int32_t>(PendingCount()));
}

void ActorManager::OnMoveBroadcast(const client::protocol::MoveBroadcast::Data& message) {
  Deliver(message.id, message);
}

void ActorManager::OnMoveStopBroadcast(const client::protocol::MoveStopBroadcast::Data& message) {
  Deliver(message.id, message);
}

// Both sides get the same message, and one of them being out of view doesn't keep it from the
// other.
void ActorManager::OnMapStartAttack(const client::protocol::MapStartAttack::Data& message) {
  Deliver(message.fightAttrObj.attackerId, message);
  Deliver(message.fightAttrObj.defenderId, message);
}

void ActorManager::OnMapAttackRes(const client::protocol::MapAttackResult::Data& message) {
  if (message.retCode != 0) return;
  Deliver(message.fightAttrObj.attackerId, message);
  Deliver(message.fightAttrObj.defenderId, message);
}

void ActorManager::OnMapStartAoeAttack(const client::protocol::MapStartAoeAttack::Data& message) {
  Deliver(message.attackerId, message);
}

void ActorManager::OnMapAoeAttackResult(const client::protocol::MapAoeAttackResult::Data& message) {
  Deliver(message.attackerId, message);
  // Each listed defender receives the whole message, and not just its own `info`.
  for (const auto& [id, info] : message.defenderInfoList) Deliver(id, message);
}

void ActorManager::OnNotifyChange(const client::protocol::NotifyChange::Data& message) {
  // The same rule as in `AddActors`: a record with an unknown weapon type is dropped.
  if (Actor::FindWeapon(message.mapObj.objAttr.weaType)) Deliver(message.mapObj.id, message);
}

void ActorManager::OnNotifyRoleGangChange(const client::protocol::NotifyRoleGangChange::Data& message) {
  if (Actor::IsMyId(message.roleId)) SetFieldGang(message.gangId);
  for (const auto& [id, actor] : _actors) {
    if (id.owner != message.roleId) continue;
    // A copy with three fields replaced goes back through `SetEnterAttr`, so the actor takes it
    // like a record from the server, and the other fields keep their values.
    EnterAttr attr = actor->Attr();
    attr.gangId = message.gangId;
    attr.gangName = message.gangName;
    attr.gangIcon = message.gangIcon;
    actor->SetEnterAttr(attr);
  }
}

// Queued orders.

void ActorManager::RequestAllActorExeQueue() {
  SocketWorker::Send<client::protocol::QueryAllEventListReq>({.roleId = GameLobbyManager::EnterBattleData.roleId});
}

// An empty queue removes the entry, so a unit without orders isn't found at all, and no empty list
// is stored here.
void ActorManager::StoreQueue(const MapObjId& id, const List<ExecuteListBean>& queue) {
  if (queue.IsEmpty()) {
    _executeQueueData.Remove(id);
  } else {
    _executeQueueData.Set(id, queue);
  }
}

void ActorManager::OnRecvAllActorExeQueueInfo(const client::protocol::QueryAllEventListRep::Data& reply) {
  PanelExecuteQueue::MaxQueueNum = reply.eventNum;
  for (const auto& unit : reply.eventLists) StoreQueue(unit.id, unit.queueList);
}

// The new queue is stored before the panel refreshes, so that the panel can find it there.
void ActorManager::OnRecvActorExecuteQueue(const client::protocol::AddExecuteListRep::Data& reply) {
  StoreQueue(reply.id, reply.eventList);
  if (const auto panel = PanelExecuteQueue::Instance()) panel->RefreshUI(false);
  const PickInfo* active = Selector::Instance()->ActiveSelection();
  // Markers and commands concern the selected unit alone. A selection without an id counts as no
  // match, and the comparison uses `instance` without the owner.
  if (!active || !active->_id || active->_id->instance != reply.id.instance) return;
  if (const auto markers = SelectHandler::Instance()) markers->ShowExeQueueFlagTarget(reply);
  if (!reply.eventList.IsEmpty() && reply.eventList.Last().EndsQueue())
    CommandManager::Instance()->UpdateCommandsBar(false);
}

// Models.

ActorManager::ModelName ActorManager::NameModel(const Actor& actor) const {
  // The weapon type fills the low 20 bits of the key and the variant starts at bit 20: type 5 with
  // variant 2 gives 5 + 2 * 1048576 = 2097157. Bits 28 to 31 are needed for the side below, so a
  // variant has to stay under 256.
  const auto withVariant = [&](int32_t variant) {
    return ModelName{static_cast<ModelKey>(actor.WeaponType()) + (static_cast<ModelKey>(variant) << 20),
                     "_model_" + std::to_string(variant)};
  };
  if (!actor.IsBuilding()) {
    const auto skin = _mapSkinId.find(actor.WeaponType());
    if (skin != _mapSkinId.end()) return withVariant(skin->second);
    // The bare weapon type as key is also what `IsModelCached` asks for; a model with a skin lies
    // under another key.
    return {static_cast<ModelKey>(actor.WeaponType()), "_model"};
  }

  const path::BuildingCost* cost = ResourceLoader::ConfigSets()._configBuildingCost.Get(
      GameLobbyManager::CurrentBattlefield(), actor.WeaponType(), actor.InstLevel());
  // Without a cost row for this battlefield, type and level, or without HD, a building uses
  // variant 1. A `modellevel` of 3 gives "_model_3" in HD and "_model_1" otherwise.
  ModelName name = withVariant(cost && ResourceLoader::IsHD() ? cost->modellevel : 1);
  const bool facesTheSea = actor.WeaponType() == Kind::NAVAL_BASE || actor.WeaponType() == Kind::PORT;
  if (!facesTheSea) return name;
  const Vec3& forward = actor.TransformForward();
  // `z` is tested first and wins on a diagonal: a forward of (0.8, 0, -0.6) gives side 0, "d".
  // With (0.9, 0, 0.1) it is side 3, which sets bit 31 and ends the suffix in "_r". The side
  // belongs in the key too, or the pool would hand out a model made for another direction.
  const int side = forward.z < -0.5f ? 0 : forward.z > 0.5f ? 1 : forward.x < -0.5f ? 2 : 3;
  return {name.key | 0x10000000u << side, name.suffix + "_" + "dulr"[side]};
}

// A borrower has to keep the key from the time it took the model. The level or skin variant is
// part of it, so the same actor may yield another key later, and the model would go back to the
// wrong pool.
ActorManager::ModelKey ActorManager::GetModelKey(const Actor& actor) const { return NameModel(actor).key; }

Ref<Object> ActorManager::AllocateModel(const Actor& actor) {
  const ModelName name = NameModel(actor);
  // The lambda runs when the pool for this key is first created. A missing asset is remembered as
  // well, and later requests don't load again.
  return _modelPools.Take(name.key, [&]() -> Ref<Object> {
    return ResourceLoader::GetSharedBattleAsset(actor.WeaponInfo().artPrefix.Stored() + name.suffix);
  });
}

// `name` alone is the key of the pool, so `bundle` and `asset` count just when it is first used;
// two different assets must not share a name.
Ref<Object> ActorManager::AllocateStateModel(const std::string& name, std::string_view bundle, std::string_view asset) {
  const Ref<Object> model =
      _stateModelPools.Take(name, [&]() -> Ref<Object> { return ResourceLoader::LoadFromKernelBundle(bundle, asset); });
  if (model) model->name = name;
  return model;
}

float ActorManager::GetRemoveProtectCircleRadio() { return ClientNumber("eBuildingRadiusForProtectAlert", 0.0f); }

// The order of the tests is the ranking: the player's own centre gives 3 and not 2, and an ally's
// centre gives 2 and not 1. An unknown weapon can't be a centre, but can still count by its
// alliance.
int32_t ActorManager::GetEnterAttrPriority(const EnterAttr& attr, int64_t playerId, int64_t gangId) {
  if (attr.id.owner == playerId) return 3;
  const WeaponInfoBean* weapon = Actor::FindWeapon(attr.objAttr.weaType);
  if (weapon && Actor::IsCenterBuildingTp(weapon->armyType)) return 2;
  return attr.gangId == gangId ? 1 : 0;
}

}  // namespace kx
