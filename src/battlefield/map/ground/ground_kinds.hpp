#pragma once

#include "app/kx.hpp"
#include "battlefield/map/data/TerrainTileSet.hpp"

namespace kx {

/// What a kind of ground looks like: a `TerrainType`. Content may number its kinds as it likes, so who can cross one
/// counts for more than its number.
uint8_t LookOfGround(int32_t passabilityType);

/// Terrain models with the looks of their squares. The sea's model is sea whatever it is made of.
path::TerrainTileSet LooksOf(const Map<uint8_t, path::TerrainModel>& models, uint8_t seaId);

}  // namespace kx
