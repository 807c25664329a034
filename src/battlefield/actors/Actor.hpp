#pragma once

#include <list>
#include <optional>
#include <queue>
#include <vector>

#include "app/kx.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/presenters/BasePresenter.hpp"
#include "protocol/client.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

namespace path {
struct Policy;
}
using client::protocol::EnterAttr;

class TroopsPresenter;

/// Values of `MapObjAttr::extState`.
struct ActorExtendState {
  static constexpr int32_t Spawn = 1;
};

/// A troop or a building that the server reports in the player's view: its record, its place, and whether it is seen.
/// What it does on the map is done by the behaviours beside it, which listen to its events. `ActorManager` has them
/// all.
///
///     if (const auto actor = ActorManager::Instance()->TryGetActor(id); actor && actor->IsMy())
///       actor->OnChanged.Add(this, &Self::Refresh);
class Actor : public Component, public ActorKinds {
 public:
  /// Once a frame at most, however many changes came in.
  Event<> OnChanged;
  Event<Ref<BasePresenter>, Ref<BasePresenter>> OnModelChange;  ///< the old and the new one; either may be none
  Event<bool> OnVisible;
  Event<bool> OnSelected;
  Event<> OnDie;
  // The camera's and the diplomacy's events, handed on by `ActorManager`. What exists once for each actor listens here:
  // one list of thousands of listeners would be copied whenever an actor comes into view.
  Event<> OnLayerChange;
  Event<> OnDiplomacyChange;

  /// Once, right after the first record.
  void Initialize();

  // The record.
  /// Throws KeyError, and keeps the old record, when the weapon table doesn't know the new one's weapon.
  void SetEnterAttr(const EnterAttr& attr);
  const EnterAttr& Attr() const { return _attr; }
  /// Who edits it calls `ApplyChange`.
  EnterAttr& Attr() { return _attr; }
  void ApplyChange();
  /// The game time from which the record's countdowns count.
  float LastSyncTime() const { return _lastSyncTime; }

  const MapObjId& Id() const { return _attr.id; }
  int64_t PlayerId() const { return _attr.id.owner; }
  int64_t GangId() const { return _attr.gangId; }
  int32_t CampId() const { return _attr.campId; }
  int32_t InstId() const { return _attr.id.instance; }
  int32_t WeaponType() const { return _attr.objAttr.weaType; }
  int32_t OrgType() const { return _attr.objAttr.orgType; }
  float ScoutRange() const { return _attr.objAttr.viewRadius; }
  /// Twice the record's radius.
  float ColiRadius() const { return _attr.objAttr.coliRadius * Common::ACTOR_PICK_RANGE_SCALE; }
  float Speed() const { return _attr.objAttr.speed; }
  std::string PlayerName() const { return _attr.pName; }
  int32_t PlayerRank() const { return _attr.rank; }
  const std::string& InstName() const;
  std::string GangName() const { return _attr.gangName; }
  int32_t InstLevel() const { return _attr.level; }
  /// A building's strength, a troop's units.
  int32_t Hp() const { return IsBuilding() ? _attr.objAttr.sumHp : _attr.curNum; }
  const WeaponInfoBean& WeaponInfo() const { return *_config; }
  int32_t ArmyType() const { return _armyType; }

  // Its state: bits by the numbers of `MapObjState`.
  int32_t StateValue() const { return _attr.objAttr.curState.value; }
  bool HasState(int32_t stateIndex) const { return MatchState(StateValue(), stateIndex); }
  void SetState(int32_t state);
  bool IsSpawn() const { return _attr.objAttr.extState == ActorExtendState::Spawn; }
  void SetIsSpawn(bool isSpawn);

  // What it attacks.
  /// The id 0.0 stands for an attack on a place.
  void SetAttackTarget(const MapObjId& targetId, const Vector2D& targetPos, bool aoe);
  const std::optional<MapObjId>& TargetId() const { return _targetId; }
  /// None when it attacks a place, or something out of view.
  Ref<Actor> Target() const;
  const Vec3& TargetLogicPos() const { return _targetLogicPos; }
  bool AoeAttacking() const { return _aoeAttacking; }

  // Where it is.
  const Vector2D& ServerPosLogic() const { return _attr.curpos; }
  const Vec3& TransformPos() const { return _transPos; }
  const Vec3& TransformPosLogic() const { return _transPosLogic; }
  void SetTransformPos(const Vec3& world);
  const Quaternion& TransformRot() const { return _transRot; }
  /// Of a formation it turns the soldiers, each on his spot.
  void SetTransformRot(const Quaternion& rotation);
  const Vec3& TransformForward() const { return _transForward; }
  float Altitude() const { return _altitude; }
  Ref<Object> ActorTransform() const { return &GetObject(); }
  Vec3 PredictedPos;  ///< in the world: where it was last moved to

  // Whether it is seen.
  /// The player's side knows that it is there.
  bool Exposed() const { return _exposed; }
  void SetExposed(bool exposed);
  /// Exposed, and no troop under a far camera.
  bool IsVisible() const { return _isVisible; }
  void UpdateVisibleState();
  /// A chip stands for it.
  bool PileUp() const { return _pileUp; }
  void SetPileUp(bool pileUp);
  bool IsSelected() const { return _isSelected; }
  void SetIsSelected(bool selected);
  float LastSelectedTime = 0;     ///< game time at which it was last selected or let go
  bool scoutInitialized = false;  ///< it has its behaviours, and can be given a model
  /// False once it has left the view; it is destroyed soon after.
  bool IsRegistered() const { return _isRegistered; }

  // What draws it.
  const Ref<BasePresenter>& CurrentPresenter() const { return _presenter; }
  void SetCurrentPresenter(const Ref<BasePresenter>& presenter);
  /// Null when it has none of that class.
  template <class T>
  T* PresenterAs() const {
    return dynamic_cast<T*>(_presenter.Get());
  }
  TroopsPresenter* MyTroopsPresenter() const { return _presenter ? _troopsPresenter : nullptr; }

  /// Effects of policies that wait to be played over it.
  std::queue<const path::Policy*, std::list<const path::Policy*>> _policyQueue;

  // Its kind and its owner.
  bool IsTroop() const { return IsTroopTp(_armyType); }
  bool IsNavy() const { return IsNavyTp(_armyType); }
  bool IsBuilding() const { return IsBuildingTp(_armyType); }
  bool IsCenterBuilding() const { return IsCenterBuildingTp(_armyType); }
  bool IsSubBuilding() const { return IsSubBuildingTp(_armyType); }
  bool IsMiracle() const { return IsMiracleTp(_armyType); }
  bool IsPlayer() const { return IsPlayerId(PlayerId()); }
  bool IsPlayerGang() const { return IsPlayerGangId(PlayerId()); }
  bool IsMy() const { return IsMyId(PlayerId()); }
  bool IsMyGang() const { return IsMyGangId(PlayerId()); }
  bool IsMyGangMember() const { return IsMyGangMemberId(PlayerId(), GangId()); }
  /// How its owner stands to the player, whatever its camp.
  DiplomacyType GetDiplomacyType() const;
  /// The same with its camp: what colours and scouting go by.
  DiplomacyType Relation() const;

  // What it can do.
  bool CanDamage(int32_t targetArmyType) const { return CanDamageTp(WeaponType(), targetArmyType); }
  bool CanNotAttack() const { return !_attr.objAttr.CanAttack(); }
  bool CanNotMove() const { return !_attr.objAttr.CanMove(); }
  /// Seconds of protection that were left at `LastSyncTime`; -1 without any.
  int64_t GetGodTime() const { return _attr.objAttr.InvincibleTime(); }
  bool isGod() const { return GetGodTime() != -1; }

  // A centre and the buildings around it.
  static bool IsOnesSubBuilding(const Ref<Actor>& sub, const Ref<Actor>& center);
  static std::vector<Ref<Actor>> GetSubBuildings(const Ref<Actor>& center);
  static bool HasStandingSubBuilding(const Ref<Actor>& center);
  /// What keeps it from being captured: the centre and the buildings around it, as far as they stand.
  static std::vector<Ref<Actor>> GetStandingBuildings(const Ref<Actor>& center);
  static bool CanActorBeCaptured(const Ref<Actor>& actor);

  // The messages about it. Only troops move.
  virtual void ProcessProtocol(const client::protocol::MoveBroadcast::Data&) {}
  virtual void ProcessProtocol(const client::protocol::MoveStopBroadcast::Data&) {}
  void ProcessProtocol(const client::protocol::MapStartAttack::Data& attack);
  void ProcessProtocol(const client::protocol::MapAttackResult::Data& result);
  void ProcessProtocol(const client::protocol::MapStartAoeAttack::Data& attack);
  void ProcessProtocol(const client::protocol::MapAoeAttackResult::Data& result);
  void ProcessProtocol(const client::protocol::NotifyChange::Data& change);

 private:
  friend class ActorManager;

  void Frame() override;
  /// Hides it for good.
  void Leave();

  void TurnModel();
  int32_t HpIn(const BattleMapObjInfo& info) const { return IsBuilding() ? info.sumHp : info.curNum; }
  void TakeState(const MapObjState& state);
  void TakeFigures(const BattleMapObjInfo& info, int64_t time);
  void AdvanceProcesses(int64_t time);

  // What every frame of a marching troop touches lies together.
  Vec3 _transPos, _transPosLogic, _transForward{0, 0, 1};
  Quaternion _transRot;
  float _altitude = 0;
  Ref<BasePresenter> _presenter;
  TroopsPresenter* _troopsPresenter = nullptr;  ///< `_presenter`, where that is a formation
  int32_t _armyType = 0;
  bool _actorChanged = false;
  bool _exposed = false, _isVisible = false, _pileUp = false, _isSelected = false, _isRegistered = true;

  EnterAttr _attr;
  const WeaponInfoBean* _config = nullptr;
  mutable std::optional<std::string> _instName;
  int64_t _lastUpdateTimeSrv = 0;
  float _lastSyncTime = 0;

  std::optional<MapObjId> _targetId;
  Vec3 _targetLogicPos;
  bool _aoeAttacking = false;
};

/// An actor that moves.
class ActorTroop : public Actor {
 public:
  using Actor::ProcessProtocol;
  void ProcessProtocol(const client::protocol::MoveBroadcast::Data& move) override;
  void ProcessProtocol(const client::protocol::MoveStopBroadcast::Data& stop) override;
};

/// An actor that stays where it is.
class ActorBuilding : public Actor {};

}  // namespace kx
