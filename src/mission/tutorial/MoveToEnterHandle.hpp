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
/// (combat.cpp). The client is told which objects come and go, as by a server.
class MoveToEnterHandle : public ISynProtocol {
 public:
  static inline auto& isOccypying = PerWorld<bool>();  ///< the enemy's centre is being captured

  void SetData(std::span<const uint8_t> bytes) override;
  SharedRecord SaveData() override;
  bool IsLoaded() const { return _isLoaded; }
  const client::protocol::MoveToEnter::Data& Data() const { return _data; }

  /// Null for an unknown id. The pointer is valid until an object comes or goes.
  EnterAttr* GetAttrByID(const MapObjId& id);
  const EnterAttr* GetCenterEnttr() { return GetAttrByID(tutorial::OWN_CENTRE); }
  /// Whether it has gone, or is a ruin.
  bool CheckIsDead(const MapObjId& id);
  /// Whether it is at rest, or has gone.
  bool CheckRoleIsInPos(const MapObjId& id);
  /// Whether a building of the player's is under construction.
  bool CheckIsBuild() const;

  // New objects.
  void UpdateMissionActor(int32_t missionId);
  /// Adds a troop that the player has formed.
  void UpdateArmyActor(int32_t weaponId, int32_t count);
  void AddBuildingEnterAtter(const EnterAttr& attr) { Add({attr}); }
  void SetBuildingFinish(const MapObjId& id);

  // Orders.
  /// Until it arrives, the troop neither fires nor chases.
  void OrderMove(const MapObjId& id, const Vector2D& dest);
  /// The troop fights whatever it meets on its way. If `targetId` is in range, it stays where it is.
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

  /// Sets the state in the actor and in its record. The actor's behaviours show it.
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
  List<EnterAttr> _addEnterAttrs;                 ///< those of missions, and patterns for troops to be formed
  OrderedSet<ActorKey> _attactAttrs;              ///< those who take part in the rounds of combat, in this order
  OrderedSet<ActorKey> _movingAttrs;              ///< those with an order to move
  OrderedMap<ActorKey, Vector2D> _attackToAttrs;  ///< the destinations of those with an order to attack
  Task _checkHp;
  int32_t tempTroopNum = 0;  ///< the number of the player's troops that the role has
};

}  // namespace kx
