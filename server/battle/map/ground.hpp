#pragma once

#include <cmath>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <span>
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
  int32_t level = 0;                  ///< of the garrison
  bool isStart = false;               ///< a player begins here
  int32_t area = 1;                   ///< of those that players choose from
  int32_t points = 0;                 ///< victory points a minute, where it has more than others of its kind
  std::map<int32_t, int32_t> yields;  ///< what works of each kind get out of its ground in an hour
};

/// The ground of a battlefield. Copies share what is prepared for finding ways. Path types tell how a kind of unit
/// moves.
class Ground {
 public:
  /// Open country, with cities and villages in turn.
  Ground();
  Ground(const kx::path::MapDataSet& map, const kx::path::TerrainTileSet& tiles,
         const kx::path::TMapTerrainEffect& effects);

  /// In logic units.
  float Side() const { return _side; }
  const std::vector<Site>& Sites() const { return _sites; }
  /// Null when the map has no such territory.
  const Site* FindSite(int32_t territory) const;
  /// Null when the map has none.
  const Site* NearestSite(const Vector2D& place) const;

  /// Where a building at this place faces, as the map has it for its site; (0, 0) elsewhere.
  Vector2D FacingAt(const Vector2D& place) const;
  /// A `TerrainType`.
  uint8_t TerrainAt(const Vector2D& place) const;
  bool IsRoad(const Vector2D& place) const { return TerrainAt(place) == kx::path::TerrainType::ROAD; }
  /// The factor that the ground puts on the defence of who stands here.
  float CoverAt(const Vector2D& place, int32_t pathType) const;
  /// Whether nothing is in the way on the straight line.
  bool IsClear(const Vector2D& from, const Vector2D& to, int32_t pathType) const;

  using Perils = std::span<const kx::path::Peril>;

  /// The way points from one place to another, the last included; none when there is no way. It leads round the perils
  /// unless that takes much longer.
  std::vector<Vector2D> FindWay(const Vector2D& from, const Vector2D& to, int32_t pathType, Perils perils = {});
  /// Whether no way leads from one place to the other, though one can be at both.
  bool AreApart(const Vector2D& one, const Vector2D& other, int32_t pathType) const;
  /// How quick one is here, 1 being usual; 0: nobody can be here.
  float SpeedAt(const Vector2D& place, int32_t pathType) const;
  /// The nearest place where one can be; `place` itself when there is none anywhere near.
  Vector2D NearestOpen(const Vector2D& place, int32_t pathType) const;
  /// The nearest one with such room around it, so that none of a troop stands in the water, or else the nearest.
  Vector2D NearestRoom(const Vector2D& place, int32_t pathType, float radius) const;

 private:
  struct Way {
    Vector2D from;
    std::vector<Vector2D> points;
    std::vector<kx::path::Peril> perils;  ///< that it was to lead round
  };

  /// The nearest place that passes the test, or none.
  template <class Test>
  static std::optional<Vector2D> FindNear(const Vector2D& place, float farthest, const Test& test);
  const kx::path::WayFinder& FinderFor(int32_t pathType) const;
  /// One of the ways that were searched last, with other ends; none where they are no good for these.
  std::vector<Vector2D> FollowLastWay(const Vector2D& from, const Vector2D& to, int32_t pathType, Perils perils);
  std::vector<Vector2D> Follow(const Way& last, const Vector2D& from, const Vector2D& to, int32_t pathType) const;

  float _side;                                             ///< in logic units
  std::shared_ptr<const kx::path::TerrainGrid> _grid;      ///< null in open country
  std::map<int32_t, kx::path::WayFinder::Speeds> _speeds;  ///< by path type
  std::map<int32_t, kx::path::WayFinder::Speeds> _covers;  ///< by path type and terrain, on top of 1
  /// By path type, made when they are first needed.
  std::shared_ptr<std::map<int32_t, kx::path::WayFinder>> _wayFinders =
      std::make_shared<std::map<int32_t, kx::path::WayFinder>>();
  std::map<int32_t, std::deque<Way>> _lastWays;  ///< by path type, the newest first
  std::vector<Site> _sites;
  std::vector<std::pair<Vector2D, Vector2D>> _facings;  ///< of centres and plots: place and direction
};

/// How many of the perils the way leads into.
int64_t CountPerils(Ground::Perils perils, const Vector2D& from, std::span<const Vector2D> way);

/// Of the directions that units face: clients take no heed of any shorter than 1.
constexpr float FACING_LENGTH = 100;

inline float SquaredDistance(const Vector2D& a, const Vector2D& b) {
  return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y);
}
inline float Distance(const Vector2D& a, const Vector2D& b) { return std::sqrt(SquaredDistance(a, b)); }
/// The place at this share of the way from one to the other.
inline Vector2D Between(const Vector2D& from, const Vector2D& to, float share) {
  return {from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share};
}
/// The place of one out of any number who stand evenly around a middle, about `spacing` apart.
inline Vector2D PlaceInCrowd(const Vector2D& middle, int32_t index, float spacing) {
  constexpr float GOLDEN_ANGLE = 2.39996f;
  const float distance = spacing * 0.6f * std::sqrt(static_cast<float>(index)), angle = GOLDEN_ANGLE * index;
  return {middle.x + distance * std::cos(angle), middle.y + distance * std::sin(angle)};
}
inline bool IsWithin(const Vector2D& a, const Vector2D& b, float distance) {
  return SquaredDistance(a, b) <= distance * distance;
}

}  // namespace server
