#pragma once

#include <map>
#include <optional>
#include <set>

#include "pack/maps/sketch.hpp"
#include "pack/maps/tiles.hpp"

namespace pack {

/// The country that grows out of a sketch: the kind of ground at the corners of all cells, and where places and roads
/// lie in it.
class Land {
 public:
  struct Site {
    Point anchor;  ///< the south-western of its cells
    Side water = Side::NORTH;
  };
  struct Road {
    size_t from = 0, to = 0;  ///< places
    std::vector<Point> cells;
  };

  explicit Land(const Sketch& sketch);

  int Cells() const { return _cells; }
  const std::vector<Site>& Sites() const { return _sites; }  ///< one for each place
  const std::vector<Road>& Roads() const { return _roads; }
  /// The place to which a cell belongs; none for the sea.
  std::optional<size_t> OwnerOf(const Point& cell) const;
  /// Pairs of places whose territories touch, the smaller number first.
  std::set<std::pair<size_t, size_t>> Neighbours() const;
  /// The cells of rivers that roads cross.
  const std::map<size_t, bool>& Bridges() const { return _bridges; }
  Corners CornersOf(const Point& cell) const;
  /// The terrain models, row by row, as `MapCell` names them.
  std::vector<std::pair<uint8_t, uint8_t>> LayTiles() const;

 private:
  uint8_t& At(int x, int y) { return _corners[x + y * (_cells + 1)]; }
  uint8_t At(int x, int y) const { return _corners[x + y * (_cells + 1)]; }
  size_t IndexOf(const Point& cell) const { return cell.x + static_cast<size_t>(cell.y) * _cells; }
  bool IsInside(const Point& cell) const { return std::min(cell.x, cell.y) >= 0 && std::max(cell.x, cell.y) < _cells; }

  void Shape();
  uint8_t Sample(float x, float y) const;
  void Flow(const Sketch::River& river);
  void RaiseFoothills();
  void Settle(const Sketch::Place& place);
  std::optional<float> Judge(const Site& site, int32_t kind) const;
  void Smooth();
  bool Mend(const Point& cell);

  void ShareOut();
  void BuildRoads();
  std::vector<Point> FindRoad(size_t from, size_t to) const;
  void Build(size_t from, size_t to, std::vector<Point> cells);
  /// The cells of a bridge from here, the other bank last; none where there can't be one.
  std::vector<Point> Cross(const Point& bank, const Point& direction) const;
  bool IsDry(const Point& cell) const;
  bool IsInOtherTown(const Point& cell, size_t from, size_t to) const;
  bool CanStep(const Point& from, const Point& to) const;
  float Toil(const Point& cell) const;  ///< how hard it is to go through a cell

  const Sketch& _sketch;
  const int _cells;
  std::vector<uint8_t> _corners;
  std::vector<Site> _sites;
  std::vector<int16_t> _siteOf;  ///< for each cell the place that covers it, or -1
  std::vector<int16_t> _owners;  ///< for each cell the place that it belongs to, or -1
  std::vector<Road> _roads;
  std::vector<bool> _hasRoad;
  std::map<size_t, bool> _bridges;  ///< whether they lead eastward, by cell
};

}  // namespace pack
