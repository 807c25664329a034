#pragma once

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "server/battle/testers/stage.hpp"
#include "tests/battlefield/battle.hpp"

namespace kx {

/// A battle without any troops, in which the test puts real ones on the server and commands them by taps. Places count
/// from `origin`: open country near the capital, which the camera looks at from its nearest layer.
///
///     const auto tank = Stage({.kind = Kind::SHERMAN}).front();
///     Select(tank);
///     TapCommand("Move");
///     TapAt({60, 0});
struct OrdersTest : BattleTest {
  /// Enters the battle; tests that set the screen or the language first call it themselves.
  void SetUp() override { Begin(); }
  void Begin();

  /// Waits until they can be picked.
  std::vector<Ref<Actor>> Stage(server::Staging staging);
  Vec3 At(Vec2 place) const { return origin + Vec3{place.x, 0, place.y}; }
  float Distance(const Ref<Actor>& actor, Vec2 place) const;

  /// These leave the time of a double tap behind.
  void TapAt(Vec2 place);
  void TapOn(const Ref<Actor>& actor);
  /// By a tap, which has to hit it.
  void Select(const Ref<Actor>& actor);
  /// Without taps.
  static void Select(const std::vector<Ref<Actor>>& actors);
  /// The bar's button with this name.
  void TapCommand(const std::string& name, Caller caller = Caller::current());

  static Ref<Object> Bar();
  /// The names on the bar's buttons.
  static std::vector<std::string> Offered();
  static std::vector<MapObjId> SelectedIds();

  Vec3 origin;
};

}  // namespace kx
