#pragma once

#include <span>
#include <vector>

#include "battlefield/map/ground/Spread.hpp"

namespace kx {

namespace path {
struct MapDataSet;
struct PathBean;
struct TerrainTileSet;
class TerrainGrid;
}  // namespace path

/// A map as country: what its squares of ground become when their corners are taken off. Coasts and woods get flowing
/// outlines, hills and mountains a height. It never changes, so that any thread may ask it. Places are logic x and z.
class Landscape {
 public:
  /// How much of each kind of ground there is around a place, from 0 to 1. One half is its outline.
  struct Cover {
    float water = 0, forest = 0, marsh = 0, snow = 0, town = 0;
  };
  struct RoadPiece {
    engine::Vec2 from, to;

    float DistanceTo(engine::Vec2 place) const;
  };

  /// Throws std::invalid_argument for a map whose cells don't fit its size.
  Landscape(const path::MapDataSet& map, const path::TerrainTileSet& tiles);

  float Side() const { return _side; }  ///< in logic units
  Cover CoverAt(engine::Vec2 place) const;
  /// 0 on plains, roads, water and where buildings go. Shapes that are smaller than `grain` are left out.
  float HeightAt(engine::Vec2 place, float grain = 4) const;
  float UplandAt(engine::Vec2 place) const { return _upland.At(place); }
  float MountainAt(engine::Vec2 place) const { return _mountain.At(place); }
  /// 0 far inland, about one half on a coast, 1 some way out.
  float SeaAt(engine::Vec2 place) const { return _sea.At(place); }
  /// 0 near land, 1 in the open sea.
  float DepthAt(engine::Vec2 place) const;
  /// How likely people are to till the ground there.
  float FarmingAt(engine::Vec2 place) const { return _farming.At(place); }
  std::vector<RoadPiece> RoadsNear(const engine::Rect& area, float margin) const;
  /// The middles of the plots for buildings.
  std::vector<engine::Vec2> PlotsNear(const engine::Rect& area, float margin) const;

  /// The curve that a road takes through its points, on the ground.
  static std::vector<engine::Vec3> CourseOf(const path::PathBean& road);

 private:
  void MeasureCover(const path::TerrainGrid& grid);
  void AddRoads(const path::MapDataSet& map);
  void AddPlaces(const path::MapDataSet& map);
  void DigBasin(engine::Vec2 quay, engine::Vec2 seaward);

  float _side = 0;
  Spread _water, _forest, _marsh, _snow, _town;
  Spread _upland, _mountain, _massif, _sea, _ocean, _levelled, _farming;
  std::vector<RoadPiece> _roads;
  std::vector<engine::Vec2> _plots;
};

}  // namespace kx
