#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/WayFinder.hpp"
#include "protocol/common.hpp"

namespace kx::path {
struct TMapTerrainEffect;
}

namespace server {

using kx::protocol::common::Vector2D;

/// The middle of a territory, and what belongs to it.
struct Site {
  int32_t territory = 0;
  int32_t kind = kx::path::KeyPoint::TYPE_CITY;
  Vector2D centre;
  std::vector<Vector2D> plots;  ///< for buildings
  kxio::Text name;
  int32_t level = 0;     ///< of the garrison
  bool isStart = false;  ///< a player begins here
  bool isTaken = false;
};

/// The ground of a battlefield. Path types tell how a kind of unit moves.
class Ground {
 public:
  /// Open country, with cities and villages in turn.
  Ground();
  Ground(const kx::path::MapDataSet& map, const kx::path::TerrainTileSet& tiles,
         const kx::path::TMapTerrainEffect& effects);

  std::vector<Site>& Sites() { return _sites; }
  const std::vector<Site>& Sites() const { return _sites; }

  /// The way points from one place to another, the last included; none when there is no way.
  std::vector<Vector2D> FindWay(const Vector2D& from, const Vector2D& to, int32_t pathType);
  /// How quick one is here, 1 being usual; 0: nobody can be here.
  float SpeedAt(const Vector2D& place, int32_t pathType) const;
  /// The nearest place where one can be.
  Vector2D NearestOpen(const Vector2D& place, int32_t pathType) const;

 private:
  float _side;                                             ///< in logic units
  std::shared_ptr<const kx::path::TerrainGrid> _grid;      ///< null in open country
  std::map<int32_t, kx::path::WayFinder::Speeds> _speeds;  ///< by path type
  std::map<int32_t, kx::path::WayFinder> _wayFinders;      ///< by path type
  std::vector<Site> _sites;
};

inline float SquaredDistance(const Vector2D& a, const Vector2D& b) {
  return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y);
}
inline bool IsWithin(const Vector2D& a, const Vector2D& b, float distance) {
  return SquaredDistance(a, b) <= distance * distance;
}

}  // namespace server
