#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainGrid.hpp"

namespace kx::path {

/// Ground that one had better go round, in logic units.
struct Peril {
  Vec2 middle;
  float radius = 0;

  /// Whether the straight way leads into it. With a smaller `share` of its radius, only if it leads that far in.
  bool IsOnWay(const Vec2& from, const Vec2& to, float share = 1) const;
};

/// Finds ways across a map for one kind of movement.
class WayFinder {
 public:
  /// How quick something is on each kind of ground that a map's squares can name, 1 being usual; 0: it can't go there.
  using Speeds = std::array<float, 256>;

  WayFinder(std::shared_ptr<const TerrainGrid> grid, const Speeds& speeds);

  /// The turns of a quick way between two logic positions, the last one being `to`; none when nothing leads there. It
  /// goes round perils unless that takes much longer.
  std::vector<Vec2> Find(const Vec2& from, const Vec2& to, std::span<const Peril> perils = {}) const;
  /// Whether no way leads from one place to the other, though one can be at both.
  bool AreApart(const Vec2& one, const Vec2& other) const;
  /// How long it takes to go straight, in squares of usual ground; infinite when something is in the way.
  float Toil(const Vec2& from, const Vec2& to) const;

 private:
  struct Square {
    int32_t x = 0, y = 0;
  };
  static Square SquareOf(const Vec2& place);
  static Vec2 MiddleOf(const Square& square);

  size_t IndexOf(const Square& square) const;
  size_t CellOf(const Square& square) const;
  /// The region of a square, or NONE.
  uint32_t RegionOf(const Square& square) const;
  float Toil(const Square& square) const { return _toils[_grid->At(square.x, square.y)]; }

  void AddRegions(size_t cell);
  void NameLand(uint32_t region);
  /// The region's cell.
  Square PlaceOf(uint32_t region) const;
  Vec2 MiddleOf(uint32_t region) const;
  std::vector<Peril> PerilsNear(const std::vector<uint32_t>& regions, std::span<const Peril> perils) const;
  template <class Reach>
  void ForEachBeside(uint32_t region, const Reach& reach) const;
  std::vector<uint32_t> FindRegions(uint32_t from, uint32_t to, std::span<const Peril> perils) const;
  std::vector<Square> FindSquares(const Square& from, const Square& to, const std::vector<uint32_t>& regions,
                                  std::span<const Peril> perils) const;
  std::vector<Vec2> Straighten(const std::vector<Vec2>& places, std::span<const Peril> perils) const;

  std::shared_ptr<const TerrainGrid> _grid;
  Speeds _toils;  ///< how long it takes to cross a square of each type

  // A region is a part of a cell in which one gets everywhere. Long ways are found from region to region first.
  struct Region {
    uint32_t cell;
    float toil;                  ///< of a square on a usual way across
    bool isWhole = false;        ///< it fills the cell
    uint32_t land = UINT32_MAX;  ///< the same for all that one can get to from here
  };
  int32_t _side = 0;  ///< cells on each side
  std::vector<Region> _regions;
  std::vector<uint32_t> _first;  ///< the first region of each cell
  std::vector<uint8_t> _parts;   ///< for each square which of them it belongs to, from 1; 0: none
};

}  // namespace kx::path
