#pragma once

#include <algorithm>
#include <cmath>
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
  /// Calls `visit(type, length)` for each square on the straight line between two logic positions, with the part of the
  /// line in it, counted in squares. Corners that are hardly touched are left out. Ends, and gives false, when `visit`
  /// does.
  template <class Place, class Visit>
  bool IsEachOnLine(const Place& from, const Place& to, const Visit& visit) const {
    constexpr float TOUCH = 0.01f;
    const float right = (to.x - from.x) / SQUARE, up = (to.y - from.y) / SQUARE, length = std::hypot(right, up);
    if (!(length < static_cast<float>(_side) * 2)) return visit(TerrainType::OUTSIDE, length);  // nor is NaN a line
    Line x(from.x / SQUARE, right), y(from.y / SQUARE, up);
    for (float done = 0; done < 1;) {
      const float next = std::min({x.next, y.next, 1.0f}), inside = (next - done) * length;
      if (inside > TOUCH && !visit(At(x.square, y.square), inside)) return false;
      done = next;
      (x.next <= y.next ? x : y).Advance();
    }
    return true;
  }

 private:
  /// A line in one dimension: the square that it is in, and the shares of it at which it comes into others.
  struct Line {
    Line(float from, float way)
        : square(static_cast<int32_t>(std::floor(from))),
          step(way < 0 ? -1 : 1),
          next(way == 0 ? INFINITY : (static_cast<float>(way < 0 ? square : square + 1) - from) / way),
          share(way == 0 ? INFINITY : 1 / std::abs(way)) {}
    void Advance() {
      square += step;
      next += share;
    }

    int32_t square, step;
    float next, share;
  };

  bool IsInside(int32_t column, int32_t row) const { return column >= 0 && row >= 0 && column < _side && row < _side; }
  size_t Index(int32_t column, int32_t row) const { return static_cast<size_t>(row) * _side + column; }

  int32_t _side = 0;
  std::vector<uint8_t> _squares;
};

}  // namespace kx::path
