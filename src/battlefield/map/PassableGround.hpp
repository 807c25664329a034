#pragma once

#include <map>

#include "battlefield/map/data/WayFinder.hpp"
#include "protocol/common.hpp"

namespace kx {

/// Knows who gets where on the current map, as servers do. It reads the map when it is first asked; whoever keeps one
/// keeps it no longer than the battle.
class PassableGround {
 public:
  /// Whether water or mountains lie between the places for units of this army type, though they can be at both.
  bool AreApart(int32_t armyType, const Vector2D& one, const Vector2D& other);

 private:
  /// Null for an army type that isn't known, and while there is no map.
  const path::WayFinder* WaysOf(int32_t armyType);

  std::map<int32_t, path::WayFinder> _ways;  ///< by path type
};

}  // namespace kx
