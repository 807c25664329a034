#include "battlefield/map/PassableGround.hpp"

#include <cmath>
#include <numbers>

#include "battlefield/map/TerrainDatabase.hpp"
#include "config/ConfigSets.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

/// For one kind of movement.
static path::WayFinder FindWays(int32_t pathType) {
  const path::MapDataSet& map = *TerrainDatabase::MapSet();
  auto grid = std::make_shared<path::TerrainGrid>(map, path::TerrainTileSet{TerrainDatabase::TerrainModels()});
  grid->AddRoads(map);
  path::WayFinder::Speeds speeds = {};
  for (const auto& effect : ResourceLoader::ConfigSets().GetConfig<path::TMapTerrainEffect>()) {
    if (effect.pathType == pathType && effect.pass != 0)
      speeds.at(effect.terrainType) = static_cast<float>(effect.speed) / 100;
  }
  return {std::move(grid), speeds};
}

const path::WayFinder* PassableGround::WaysOf(int32_t armyType) {
  const auto* kind = ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(armyType);
  if (!kind || !TerrainDatabase::MapSet()) return nullptr;
  auto ways = _ways.find(kind->pathType);
  if (ways == _ways.end()) ways = _ways.emplace(kind->pathType, FindWays(kind->pathType)).first;
  return &ways->second;
}

bool PassableGround::AreApart(int32_t armyType, const Vector2D& one, const Vector2D& other) {
  const path::WayFinder* ways = WaysOf(armyType);
  return ways && ways->AreApart({one.x, one.y}, {other.x, other.y});
}

static path::Vec2 Beside(const path::Vec2& middle, float distance, int32_t direction, int32_t directions) {
  const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(direction) / static_cast<float>(directions);
  return {middle.x + distance * std::cos(angle), middle.y + distance * std::sin(angle)};
}

static bool HasRoom(const path::WayFinder& ways, const path::Vec2& at, float half) {
  return ways.Toil({at.x - half, at.y}, {at.x + half, at.y}) < INFINITY &&
         ways.Toil({at.x, at.y - half}, {at.x, at.y + half}) < INFINITY;
}

bool PassableGround::CanBoard(int32_t armyType, const Vector2D& troop, const Vector2D& ship) {
  constexpr float SURF = 120, STEP = 20, HALF = 4;
  constexpr int32_t DIRECTIONS = 16;
  const path::WayFinder* ways = WaysOf(armyType);
  for (float distance = 0; ways && distance <= SURF; distance += STEP) {
    for (int32_t direction = 0; direction < DIRECTIONS; ++direction) {
      const path::Vec2 at = Beside({ship.x, ship.y}, distance, direction, DIRECTIONS);
      if (HasRoom(*ways, at, HALF) && !ways->AreApart(at, {troop.x, troop.y})) return true;
    }
  }
  return false;
}

std::optional<PassableGround::Shore> PassableGround::FindShore(int32_t shipType, const Vector2D& ship,
                                                               const Vector2D& goal) {
  constexpr float LEAST = 300, MOST = 1500, STEP = 32;  // from the goal
  constexpr float HALF_TROOP = 16, HALF_SHIP = 32, SURF = 72;
  constexpr int32_t DIRECTIONS = 32;
  const path::WayFinder *onFoot = WaysOf(path::eArmyType::Infantry), *afloat = WaysOf(shipType);
  if (!onFoot || !afloat) return {};
  const path::Vec2 start{ship.x, ship.y}, end{goal.x, goal.y};
  const auto findBerth = [&](const path::Vec2& at) -> std::optional<path::Vec2> {
    if (!HasRoom(*onFoot, at, HALF_TROOP) || onFoot->AreApart(at, end)) return {};
    for (int32_t direction = 0; direction < DIRECTIONS; direction += 4) {
      const path::Vec2 berth = Beside(at, SURF, direction, DIRECTIONS);
      if (HasRoom(*afloat, berth, HALF_SHIP) && !afloat->AreApart(berth, start)) return berth;
    }
    return {};
  };
  std::optional<Shore> best;
  float shortest = INFINITY;
  for (float distance = LEAST; distance <= MOST; distance += STEP) {
    for (int32_t direction = 0; direction < DIRECTIONS; ++direction) {
      const path::Vec2 at = Beside(end, distance, direction, DIRECTIONS);
      const float march = 2 * distance, voyage = std::hypot(at.x - start.x, at.y - start.y);  // marches are dangerous
      const auto berth = march + voyage < shortest ? findBerth(at) : std::nullopt;
      if (!berth) continue;
      best = {{at.x, at.y}, {berth->x, berth->y}};
      shortest = march + voyage;
    }
  }
  return best;
}

}  // namespace kx
