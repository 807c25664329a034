#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "protocol/common.hpp"

namespace kx::path {
struct MapDataSet;
}

namespace server {

using kx::protocol::common::Vector2D;

/// A place for a city and what belongs to it.
struct Site {
  int32_t territory = 0;
  Vector2D city;
  std::vector<Vector2D> plots;  ///< for buildings
  bool isTaken = false;
};

/// The ground of a battlefield.
class Ground {
 public:
  /// Open country, with room for some cities.
  Ground();
  explicit Ground(const kx::path::MapDataSet& map);

  /// How far it goes in both directions, in logic units.
  float Side() const { return _side; }
  std::vector<Site>& Sites() { return _sites; }
  const std::vector<Site>& Sites() const { return _sites; }

  /// The way points from one place to another, the last included; none when there is no way.
  std::vector<Vector2D> FindWay(const Vector2D& from, const Vector2D& to) const;

 private:
  float _side;
  std::vector<Site> _sites;
};

inline float SquaredDistance(const Vector2D& a, const Vector2D& b) {
  return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y);
}
inline bool IsWithin(const Vector2D& a, const Vector2D& b, float distance) {
  return SquaredDistance(a, b) <= distance * distance;
}

}  // namespace server
