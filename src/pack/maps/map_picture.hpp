#pragma once

#include "pack/maps/picture.hpp"

namespace kx::path {
struct MapDataSet;
struct TerrainTileSet;
}  // namespace kx::path

namespace pack {

/// Draws a packed map as a staff would pin it to the wall, north on top.
Picture DrawMap(const kx::path::MapDataSet& map, const kx::path::TerrainTileSet& tiles, int size);

}  // namespace pack
