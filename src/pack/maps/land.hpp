#pragma once

#include <map>
#include <optional>
#include <set>

#include "pack/maps/ground.hpp"

namespace pack {

/// Where the places of a sketch and the roads between them lie on its ground, and whose territory each cell is.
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
  /// The terrain models, row by row, as `MapCell` names them.
  std::vector<std::pair<uint8_t, uint8_t>> LayTiles() const;

 private:
  size_t IndexOf(const Point& cell) const { return cell.x + static_cast<size_t>(cell.y) * _cells; }

  void Settle(const Sketch::Place& place);
  std::optional<float> Judge(const Site& site, int32_t kind) const;

  void ShareOut();
  void BuildRoads();
  std::vector<Point> FindRoad(size_t from, size_t to) const;
  void Build(size_t from, size_t to, std::vector<Point> cells);
  /// The cells of a bridge from here, the other bank last; none where there can't be one.
  std::vector<Point> Cross(const Point& bank, const Point& direction) const;
  bool IsInOtherTown(const Point& cell, size_t from, size_t to) const;

  const Sketch& _sketch;
  const int _cells;
  Ground _ground;
  std::vector<Site> _sites;
  std::vector<int16_t> _siteOf;  ///< for each cell the place that covers it, or -1
  std::vector<int16_t> _owners;  ///< for each cell the place that it belongs to, or -1
  std::vector<Road> _roads;
  std::vector<bool> _hasRoad;
  std::map<size_t, bool> _bridges;  ///< whether they lead eastward, by cell
};

}  // namespace pack
