#pragma once

#include <map>
#include <vector>

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/ActorKey.hpp"
#include "battlefield/actors/ModelPools.hpp"

namespace kx {

class DiplomacyManager;
using client::protocol::ExecuteListBean;

/// The actors of all map objects in view, kept in step with the server, and the models that they borrow. An actor is
/// there as soon as its object is reported; its behaviours and its model follow, a few actors each frame.
///
///     for (const auto& [id, actor] : ActorManager::Instance()->Actors()) …
class ActorManager : public SceneSingleton<ActorManager> {
  COMPONENT_CLASS(ActorManager);

 public:
  using ActorMap = OrderedMap<ActorKey, Ref<Actor>>;

  /// None when the object isn't in view.
  Ref<Actor> TryGetActor(const MapObjId& id) const {
    const Ref<Actor>* actor = _actors.Find(id);
    return actor ? *actor : nullptr;
  }
  /// In the order of their arrival. A loop over them must not add or remove any.
  const ActorMap& Actors() const { return _actors; }
  /// The buildings among them, which are few beside a large army.
  const ActorMap& Buildings() const { return _buildings; }
  /// Stops after the first actor for which `visit(Actor&)` says true.
  template <class Visit>
  void ForeachActor(const Visit& visit) const {
    for (const auto& [id, actor] : _actors) {
      if (visit(*actor)) return;
    }
  }
  /// How many still wait for their behaviours.
  size_t PendingCount() const { return _initMap.Size(); }
  Event<Ref<Actor>> OnActorMoveToEnter;  ///< a new one, which has no behaviours yet
  Event<Ref<Actor>> OnActorExposed;      ///< one that the player's side has just discovered

  /// Those that are there already take the new record.
  void AddActors(const List<EnterAttr>& attrs, const List<FightObjAttr>& fightAttr = {});
  /// An object of an unknown weapon gets no actor.
  void AddSimpleActor(const EnterAttr& attr);
  void RemoveActors(const List<MapObjId>& ids);
  void RemoveActor(MapObjId id);
  void NotifyActorDie(const MapObjId& id) { RemoveActor(id); }

  // The orders that the player's units have queued.
  OrderedMap<ActorKey, List<ExecuteListBean>>& ExeQueueData() { return _executeQueueData; }
  static void RequestAllActorExeQueue();

  // Models. They come active and without a parent, or none where the asset is missing.
  /// Names the pool that a model came from, and goes back to whatever has become of its actor meanwhile.
  using ModelKey = uint32_t;
  ModelKey GetModelKey(const Actor& actor) const;
  Ref<Object> AllocateModel(const Actor& actor);
  void RecycleModel(ModelKey key, const Ref<Object>& model) { _modelPools.Give(key, model); }
  bool IsModelCached(int32_t weaponType) const { return _modelPools.HasSpare(static_cast<ModelKey>(weaponType)); }
  /// Ruins and scaffolds; each is called `name`.
  Ref<Object> AllocateStateModel(const std::string& name, std::string_view bundle, std::string_view asset);
  void RecycleStateModel(const std::string& name, const Ref<Object>& model) { _stateModelPools.Give(name, model); }
  /// Weapon types that look different in this store's build, with the number of their skin.
  const std::map<int32_t, int32_t>& GetPlayerWeaponSkinSettings() const { return _mapSkinId; }

  /// How near to an enemy's city an order may lead before it ends the player's own protection.
  static float GetRemoveProtectCircleRadio();
  /// How much an object matters to a player: 3 his own, 2 a centre, 1 his alliance's, else 0.
  static int32_t GetEnterAttrPriority(const EnterAttr& attr, int64_t playerId, int64_t gangId);

 private:
  // How many actors get their behaviours in one frame: `MINDEL` at first, and then as the frame rate allows.
  static constexpr int32_t MININIT = 2, MINDEL = 10, MAXINIT = 30;

  struct ModelName {
    ModelKey key;
    std::string suffix;  ///< behind the weapon's `artPrefix`
  };
  ModelName NameModel(const Actor& actor) const;

  void Wake() override;
  void Start() override;
  void Frame() override;
  void DestroyRemoved();
  void SetUpPending();
  void RenameRoot();

  template <class Data>
  void Deliver(const MapObjId& id, const Data& message) const;
  void OnMoveToEnter(const client::protocol::MoveToEnter::Data& message);
  void OnMoveToLeave(const client::protocol::MoveToLeave::Data& message);
  void OnDelMapObject(const client::protocol::DelMapObject::Data& message);
  void OnChangeViewRes(const client::protocol::ChangeViewRes::Data& reply);
  void OnMoveBroadcast(const client::protocol::MoveBroadcast::Data& message);
  void OnMoveStopBroadcast(const client::protocol::MoveStopBroadcast::Data& message);
  void OnMapStartAttack(const client::protocol::MapStartAttack::Data& message);
  void OnMapAttackRes(const client::protocol::MapAttackResult::Data& message);
  void OnMapStartAoeAttack(const client::protocol::MapStartAoeAttack::Data& message);
  void OnMapAoeAttackResult(const client::protocol::MapAoeAttackResult::Data& message);
  void OnNotifyChange(const client::protocol::NotifyChange::Data& message);
  void OnNotifyRoleGangChange(const client::protocol::NotifyRoleGangChange::Data& message);
  void OnRecvActorExecuteQueue(const client::protocol::AddExecuteListRep::Data& reply);
  void OnRecvAllActorExeQueueInfo(const client::protocol::QueryAllEventListRep::Data& reply);
  void StoreQueue(const MapObjId& id, const List<ExecuteListBean>& queue);
  void OnLayerChange(int32_t oldLayer, int32_t newLayer);
  void OnDiplomacyChange(DiplomacyManager&);

  ActorMap _actors, _buildings;
  ActorMap _initMap;                 ///< those without behaviours
  std::vector<Ref<Actor>> _delList;  ///< removed, and not destroyed yet
  int32_t _smartPerFrame = MINDEL;
  Ref<Object> _go_actors;
  OrderedMap<ActorKey, List<ExecuteListBean>> _executeQueueData;

  ModelPools<ModelKey> _modelPools;
  ModelPools<std::string> _stateModelPools;
  std::map<int32_t, int32_t> _mapSkinId;
};

}  // namespace kx
