#pragma once

#include <optional>
#include <vector>

#include "server/battle/battle.hpp"

/// Scenes for tests, benchmarks and testers. Clients hear of them within a moment:
///
///   server->Visit([](server::World& world) {
///     server::Commander& player = server::PlayerOf(world);
///     server::ClearStage(player.battle);
///     const auto tanks = server::Stage(player, {.kind = Kind::SHERMAN, .troops = 20, .offset = {-60, -200}});
///     server::Stage(player, {.kind = Kind::RIFLEMEN, .side = server::Side::Enemy, .offset = {60, -200}});
///     server::GiveOrder(*tanks[0], {.eventType = server::ExecuteListBean::Move, .despos = …});  // troops/orders.hpp
///   });
///
/// Enemies that see each other fight by themselves.
namespace server {

/// Whose it is, as the commander sees it. Enemies are the computer's raiders; the others are commanders of their own.
enum class Side { Own, Friend, Neutral, Rival, Enemy };

struct Staging {
  int32_t kind = 0;    ///< a weapon id, also of a building
  int32_t troops = 1;  ///< how many of them
  Side side = Side::Own;
  int32_t size = 0;  ///< of each troop; 0: the kind's usual
  int32_t level = 1;
  std::optional<Vector2D> middle;  ///< of the crowd; otherwise what he looks at
  Vector2D offset;                 ///< from there
  float spacing = 24;
  bool isTough = false;  ///< loses one hit point a hit, so that a fight goes on and on
  bool spawns = false;   ///< is seen forming up first
};

/// Each stands at the nearest place where it can be. Refuses a kind that the tables don't know.
std::vector<Unit*> Stage(Commander& commander, const Staging& staging);
/// Puts a building on the last plot of his capital.
Unit& StageAnnex(Commander& commander, int32_t kind);
/// Takes all troops off the map, whoever's they are.
void ClearStage(Battle& battle);

/// The commander of the newest battle that runs: the one who plays it, or else the first. Throws when there is none.
Commander& PlayerOf(World& world);

}  // namespace server
