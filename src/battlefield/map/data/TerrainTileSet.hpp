#pragma once

#include "net/record.hpp"

// The terrain models that all maps are laid with.

namespace kx::path {

/// One cell that a model covers.
struct TerrainCell {
  uint8_t _mid = 0;
  uint8_t _id = 0;         ///< within the model, named by `MapCell::_gid`; 0 is the anchor
  int32_t _x = 0, _y = 0;  ///< columns and rows from the anchor
  List<int32_t> _grid;     ///< how its 8 × 8 squares can be passed, row by row
};

struct TerrainModel {
  uint8_t _id = 0;
  Text _name;  ///< also its asset; "Ter_sea" is the sea
  List<TerrainCell> _cells;
};

struct TerrainTileSet {
  Map<uint8_t, TerrainModel> _tiles;  ///< by `TerrainModel::_id`
};

}  // namespace kx::path
