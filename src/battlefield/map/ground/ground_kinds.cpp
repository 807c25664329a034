/*
 * Judges a passability number first by which armies TerrainDatabase lets cross it, and only then
 * by the number itself. LooksOf goes through the squares of the models, asks LookOfGround once for
 * each distinct number, and writes the answers into copies.
 */
#include "battlefield/map/ground/ground_kinds.hpp"

#include <map>

#include "battlefield/map/Common.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/TerrainType.hpp"

namespace kx {

using path::TerrainType;

static bool CanAnyPass(int32_t firstArmyType, int32_t lastArmyType, int32_t passabilityType) {
  for (int32_t type = firstArmyType; type <= lastArmyType; ++type) {
    if (TerrainDatabase::CanPass(type, passabilityType)) return true;
  }
  return false;
}

uint8_t LookOfGround(int32_t passabilityType) {
  const bool isKnown = passabilityType >= TerrainType::OPEN && passabilityType <= TerrainType::SEA;
  const uint8_t known = isKnown ? static_cast<uint8_t>(passabilityType) : TerrainType::OUTSIDE;
  // Troops are asked before ships, so ground open to both looks like land. A known kind from COAST
  // upwards that troops can cross becomes OPEN, which relies on the land types standing before
  // COAST.
  if (CanAnyPass(Common::ACTOR_TROOP_ARMY_START, Common::ACTOR_TROOP_ARMY_END, passabilityType)) {
    const bool isLand = known < TerrainType::COAST;  // also a river that tables let troops ford
    return isLand ? known : TerrainType::OPEN;
  }
  if (CanAnyPass(Common::ACTOR_TROOP_NAVY_START, Common::ACTOR_TROOP_NAVY_END, passabilityType)) {
    return TerrainType::IsWater(known) ? known : TerrainType::SEA;
  }
  return isKnown ? known : TerrainType::MOUNTAINS;
}

path::TerrainTileSet LooksOf(const Map<uint8_t, path::TerrainModel>& models, uint8_t seaId) {
  std::map<int32_t, uint8_t> looks;
  path::TerrainTileSet set;
  for (const auto& [id, model] : models) {
    const bool isSea = id == seaId;
    path::TerrainModel shown{model._id, model._name, model._cells.Copy()};
    for (path::TerrainCell& cell : shown._cells) {
      // The grid is copied before its squares are overwritten, so the looks go into the set and
      // not into the caller's models.
      cell._grid = cell._grid.Copy();
      for (int32_t& square : cell._grid) {
        const auto [look, isNew] = looks.try_emplace(square);
        if (isNew) look->second = LookOfGround(square);
        square = isSea && !TerrainType::IsWater(look->second) ? TerrainType::SEA : look->second;
      }
    }
    set._tiles.Add(id, shown);
  }
  return set;
}

}  // namespace kx
