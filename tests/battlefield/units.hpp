#pragma once

#include "battlefield/actors/ActorManager.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "tests/battlefield/battle.hpp"

namespace kx {

/// A battle in which the test makes up the objects, on ground that no scout of the real battle can see. Places count
/// from `origin`, which the camera looks at from its nearest layer.
///
///     const auto tank = Enter(Record(me, Kind::SHERMAN, {0, 0}));
///     Change(tank, [](EnterAttr& attr) { attr.curNum = 5; });
struct UnitsTest : BattleTest {
  static constexpr int64_t FRIEND = 9001, FOE = 9002, STRANGER = 9003, BEATEN = 9004;  ///< roles, by their relations

  void SetUp() override;

  /// An idle one under a new id, of 10 units that make 30 map units a second and see 100 far.
  EnterAttr Record(int64_t owner, int32_t weapon, Vec2 place);
  Vector2D At(Vec2 place) const { return {origin.x + place.x, origin.z + place.y}; }
  Vec2 PlaceOf(const Ref<Actor>& actor) const;

  /// Brings it into view, and waits until it has its behaviours.
  Ref<Actor> Enter(const EnterAttr& attr);
  /// Tells a newer record, and lets its listeners hear of it.
  void Change(const Ref<Actor>& actor, const std::function<void(EnterAttr&)>& edit);
  /// The same for a state of exactly these bits.
  void ChangeState(const Ref<Actor>& actor, std::initializer_list<int32_t> states);
  void Attack(const Ref<Actor>& attacker, const MapObjId& target, Vec2 place);
  void Zoom(int32_t layer);
  /// Until every actor's exposure has been decided anew.
  void Scout();

  static Ref<Actor> Find(const MapObjId& id) { return ActorManager::Instance()->TryGetActor(id); }
  /// A part of an actor's model that is active, or none.
  static Ref<Object> ShownPart(const Ref<Actor>& actor, std::string_view name);
  /// The first material of its model that shows the owner.
  static const Material& PaintOf(const Ref<Actor>& actor);

  int64_t me = 0;
  Vec3 origin;

 private:
  int32_t _lastInstance = 100'000;
};

}  // namespace kx
