#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "battlefield/map/data/TerrainType.hpp"

namespace kx::path {

struct MapDataSet;
struct TerrainTileSet;

/// What lies where on a map, square by square.
class TerrainGrid {
 public:
  static constexpr int32_t SQUARE = 8;  ///< the side of a square in logic units
  static constexpr int32_t SQUARES_IN_CELL = 8;

  TerrainGrid() = default;
  /// Throws std::invalid_argument when the map's lists don't fit its size.
  TerrainGrid(const MapDataSet& map, const TerrainTileSet& tiles);

  /// Turns the ground under the map's roads into `ROAD`.
  void AddRoads(const MapDataSet& map);

  int32_t Side() const { return _side; }  ///< squares on each side of the map
  /// A `TerrainType`; `OUTSIDE` beyond the edges.
  uint8_t At(int32_t column, int32_t row) const {
    return IsInside(column, row) ? _squares[Index(column, row)] : TerrainType::OUTSIDE;
  }
  /// The same for a logic position.
  uint8_t Find(float x, float y) const;

 private:
  bool IsInside(int32_t column, int32_t row) const { return column >= 0 && row >= 0 && column < _side && row < _side; }
  size_t Index(int32_t column, int32_t row) const { return static_cast<size_t>(row) * _side + column; }

  int32_t _side = 0;
  std::vector<uint8_t> _squares;
};

}  // namespace kx::path
