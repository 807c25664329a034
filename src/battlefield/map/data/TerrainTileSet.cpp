/*
 * Compiles the reflection of `TerrainTileSet` here through an explicit template instantiation.
 */
#include "battlefield/map/data/TerrainTileSet.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::TerrainTileSet>;
