#pragma once

#include <vector>

#include "battlefield/actors/ActorKey.hpp"
#include "mission/tutorial/IReqProtocol.hpp"
#include "mission/tutorial/tutorial_cast.hpp"
#include "protocol/client.hpp"

namespace kx {

class Actor;
using client::protocol::EnterAttr;

/// The world of the tutorial's battle, which the client plays for itself: a record for each object on the map. Actors
/// do the marching, and their places are copied back every frame; every three seconds there is a round of combat
/// (combat.cpp). What comes and goes is told as a server would tell it.
class MoveToEnterHandle : public ISynProtocol {
 public:
  static inline auto& isOccypying = PerWorld<bool>();  ///< the enemy's centre is being captured

  void SetData(std::span<const uint8_t> bytes) override;
  SharedRecord SaveData() override;
  bool IsLoaded() const { return _isLoaded; }
  const client::protocol::MoveToEnter::Data& Data() const { return _data; }

  /// Null for an unknown id. A record stays where it is until an object comes or goes.
  EnterAttr* GetAttrByID(const MapObjId& id);
  const EnterAttr* GetCenterEnttr() { return GetAttrByID(tutorial::OWN_CENTRE); }
  /// Gone, or a ruin.
  bool CheckIsDead(const MapObjId& id);
  /// At rest, or gone.
  bool CheckRoleIsInPos(const MapObjId& id);
  /// Whether a building of the player's is under construction.
  bool CheckIsBuild() const;

  // What comes.
  void UpdateMissionActor(int32_t missionId);
  /// A troop that the player has formed.
  void UpdateArmyActor(int32_t weaponId, int32_t count);
  void AddBuildingEnterAtter(const EnterAttr& attr) { Add({attr}); }
  void SetBuildingFinish(const MapObjId& id);

  // Orders.
  /// It neither fires nor chases until it is there.
  void OrderMove(const MapObjId& id, const Vector2D& dest);
  /// It fights what it meets on its way; if `targetId` is in range, it stays where it is.
  void OrderAttack(const MapObjId& id, const Vector2D& dest, const MapObjId& targetId);
  /// Captures the enemy's centre for a role, in three seconds. Nothing else can be captured.
  void ChangeRelationShip(const MapObjId& id, int64_t roleId);

 private:
  static constexpr float ROUND_SECONDS = 3;
  using Losses = OrderedMap<ActorKey, int32_t>;

  void Gone() override { isOccypying = false; }
  void Add(const List<EnterAttr>& objects, const List<MapObjId>& inPlaceOf = {});
  static void SendChangeViewRes(const List<EnterAttr>& enterList, const List<MapObjId>& leaveList);
  void UpdateShortInfo();

  /// Of the actor and its record alike. Its behaviours do the rest.
  void SetState(Actor& actor, const MapObjState& state);
  void SetActorMove(Actor& actor, const Vector2D& dest);
  void SetActorIdle(Actor& actor);
  void CheckAttackToAttrs(Actor& actor);
  void SetActorDie(Actor& actor);
  Task WaitChangeRelationShip(MapObjId id, int64_t roleId);
  void Capture(const MapObjId& id, int64_t roleId);

  Task UpdateMoveEnterAttr();
  void FollowActors();
  void Follow(EnterAttr& attr, Actor& actor);

  // Combat.
  Task StartCheckHp();
  void FindFights();
  void FindTarget(const EnterAttr& attr);
  bool CheckCanAttack(const EnterAttr& attr, const EnterAttr& enemy) const;
  void SetActorAttact(const EnterAttr& attr, const EnterAttr& target);
  Task WaitFinshSetup(Ref<Actor> gun, Ref<Actor> target);
  void Fire(Actor& shooter, const Actor& target, int32_t stateWord);
  void AddFightObj(const EnterAttr& attacker, const EnterAttr& defender);
  void DealDamage();
  void StrikeByPolicy();

  bool _isLoaded = false;
  client::protocol::MoveToEnter::Data _data;
  List<EnterAttr> _addEnterAttrs;                 ///< what missions bring, and a pattern for each troop to be formed
  OrderedSet<ActorKey> _attactAttrs;              ///< who takes part in the rounds, in this order
  OrderedSet<ActorKey> _movingAttrs;              ///< who is under an order to move
  OrderedMap<ActorKey, Vector2D> _attackToAttrs;  ///< where the others fight their way to
  Task _checkHp;
  int32_t tempTroopNum = 0;  ///< the player's objects, as the role was last told
};

}  // namespace kx
