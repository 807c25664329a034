#pragma once

#include "pack/maps/sketch.hpp"
#include "pack/maps/tiles.hpp"

namespace pack {

/// Each kind of chance in the making of a map has its own numbers.
constexpr uint32_t WANDER_X = 100, WANDER_Y = 200, COPSES = 300, CLEARINGS = 400, BENDS = 500, BORDERS = 600,
                   TILES = 700;

/// The country that grows out of the drawing of a sketch: the kind of ground at the corners of all cells.
class Ground {
 public:
  explicit Ground(const Sketch& sketch);

  uint8_t& At(int x, int y) { return _corners[x + y * (_cells + 1)]; }
  uint8_t At(int x, int y) const { return _corners[x + y * (_cells + 1)]; }
  Corners CornersOf(const Point& cell) const;
  bool IsInside(const Point& cell) const { return std::min(cell.x, cell.y) >= 0 && std::max(cell.x, cell.y) < _cells; }

  /// Changes corners until there is a terrain model for every cell.
  void Smooth();

  /// How hard it is to go over a kind of ground, compared with open one.
  static float ToilOf(uint8_t type);
  /// The same for a cell.
  float Toil(const Point& cell) const;
  bool IsDry(const Point& cell) const;
  /// Whether dry ground connects two neighbouring cells.
  bool CanStep(const Point& from, const Point& to) const;

 private:
  bool HasCorner(const Point& at) const { return std::min(at.x, at.y) >= 0 && std::max(at.x, at.y) <= _cells; }

  void Shape(const Sketch& sketch);
  void Flow(const Sketch::River& river, float scale);
  void RaiseFoothills();
  bool Mend(const Point& cell);

  const int _cells;
  std::vector<uint8_t> _corners;
};

}  // namespace pack
