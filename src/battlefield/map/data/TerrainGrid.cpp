/*
 * Spreads a map's cells into one flat array of terrain types, 8 × 8 squares for each cell, and
 * looks them up by position. The constructor copies the squares from the models' grids; `AddRoads`
 * then paints over them, so it needs a grid that is already built.
 */
#include "battlefield/map/data/TerrainGrid.hpp"

#include <array>
#include <cmath>
#include <stdexcept>

#include "base/numbers.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainTileSet.hpp"

namespace kx::path {

TerrainGrid::TerrainGrid(const MapDataSet& map, const TerrainTileSet& tiles) {
  const int32_t width = map._map._width;
  const List<MapCell>& cells = map._map._cells;
  constexpr int32_t WIDEST = 0x3FFF;  // key points hold no more
  // The upper bound also keeps `width * width` within an int32_t in the loop below.
  if (width < 0 || width > WIDEST || cells.Size() != static_cast<size_t>(width) * width) {
    throw std::invalid_argument("the cells of a map don't fit its width");
  }
  // The squares of every cell of every model, for quick reach.
  constexpr size_t COUNT = SQUARES_IN_CELL * SQUARES_IN_CELL;
  std::vector<const List<int32_t>*> grids(0x10000);
  for (const auto& [id, model] : tiles._tiles) {
    for (const TerrainCell& cell : model._cells) {
      // Model 3 and cell 5 share slot 3 * 256 + 5 = 773. The first grid of the right size keeps
      // the slot; others are passed over.
      const List<int32_t>*& grid = grids[id << 8 | cell._id];
      if (!grid && cell._grid.Size() == COUNT) grid = &cell._grid;
    }
  }
  _side = width * SQUARES_IN_CELL;
  _squares.resize(static_cast<size_t>(_side) * _side, TerrainType::OPEN);
  for (int32_t i = 0; i < width * width; ++i) {
    const List<int32_t>* grid = grids[cells.begin()[i]._mid << 8 | cells.begin()[i]._gid];
    // Cells without a usable grid stay `OPEN`.
    if (!grid) continue;
    // With a width of 100, cell 205 is column 5, row 2, and its corner is square (40, 16).
    const size_t corner = Index(i % width * SQUARES_IN_CELL, i / width * SQUARES_IN_CELL);
    for (size_t square = 0; square < COUNT; ++square) {
      const size_t at = corner + square / SQUARES_IN_CELL * _side + square % SQUARES_IN_CELL;
      _squares[at] = static_cast<uint8_t>(grid->begin()[square]);
    }
  }
}

void TerrainGrid::AddRoads(const MapDataSet& map) {
  const auto draw = [&](float x, float y) {
    // As wide as two squares.
    for (const float right : {-0.5f, 0.5f}) {
      for (const float up : {-0.5f, 0.5f}) {
        // Here x and y count squares: an x of 10.3 touches columns 9 and 10.
        const int32_t column = base::ToInt(std::floor(x + right)), row = base::ToInt(std::floor(y + up));
        if (!IsInside(column, row)) continue;
        uint8_t& square = _squares[Index(column, row)];
        if (!TerrainType::IsWater(square) && square != TerrainType::TOWN) square = TerrainType::ROAD;
      }
    }
  };
  for (const auto& [ends, road] : map._road.pathMap) {
    for (size_t i = 1; i < road.v2List.Size(); ++i) {
      const Vec2 from = road.v2List[i - 1], to = road.v2List[i];
      const float length = std::hypot(to.x - from.x, to.y - from.y) / SQUARE;
      // A line within the map is at most 1.42 sides long, so none is lost; the negated test also
      // skips NaN.
      if (!(length < static_cast<float>(_side) * 2)) continue;  // leads nowhere
      // Points lie less than half a square apart: a length of 3 makes 7 steps and 8 points, both
      // ends included.
      const int32_t steps = base::ToInt(length * 2) + 1;
      for (int32_t step = 0; step <= steps; ++step) {
        const float part = static_cast<float>(step) / static_cast<float>(steps);
        draw(std::lerp(from.x, to.x, part) / SQUARE, std::lerp(from.y, to.y, part) / SQUARE);
      }
    }
  }
}

uint8_t TerrainGrid::Find(float x, float y) const {
  const auto side = static_cast<float>(_side * SQUARE);
  // Must come before the casts, which are undefined for values that don't fit an integer.
  if (!(x >= 0 && y >= 0 && x < side && y < side)) return TerrainType::OUTSIDE;  // nor is NaN inside
  return _squares[Index(static_cast<int32_t>(x / SQUARE), static_cast<int32_t>(y / SQUARE))];
}

}  // namespace kx::path
