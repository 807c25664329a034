/*
 * Answers whether two places are cut off from each other for an army type, with one way finder for
 * each path type, built from the current map on first use and then kept.
 */
#include "battlefield/map/PassableGround.hpp"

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
  // Terrain without a matching row that allows passing keeps speed 0. Speeds are percentages: 150
  // becomes 1.5. A negative terrain type turns into a huge `size_t` and fails the range check.
  for (const auto& effect : ResourceLoader::ConfigSets().GetConfig<path::TMapTerrainEffect>()) {
    const auto terrain = static_cast<size_t>(effect.terrainType);
    if (effect.pathType == pathType && effect.pass != 0 && terrain < speeds.size())
      speeds[terrain] = static_cast<float>(effect.speed) / 100;
  }
  return {std::move(grid), speeds};
}

const path::WayFinder* PassableGround::WaysOf(int32_t armyType) {
  const auto* kind = ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(armyType);
  if (!kind || !TerrainDatabase::MapSet()) return nullptr;
  auto ways = _ways.find(kind->pathType);
  // Army types with the same path type share an entry. Later insertions into a `std::map` don't
  // move it, so the returned pointer stays good.
  if (ways == _ways.end()) ways = _ways.emplace(kind->pathType, FindWays(kind->pathType)).first;
  return &ways->second;
}

bool PassableGround::AreApart(int32_t armyType, const Vector2D& one, const Vector2D& other) {
  const path::WayFinder* ways = WaysOf(armyType);
  return ways && ways->AreApart({one.x, one.y}, {other.x, other.y});
}

}  // namespace kx
