#pragma once

#include <map>
#include <optional>

#include "battlefield/map/data/WayFinder.hpp"
#include "protocol/common.hpp"

namespace kx {

/// Knows who gets where on the current map, as servers do. It reads the map when it is first asked; whoever keeps one
/// keeps it no longer than the battle.
class PassableGround {
 public:
  /// Whether water or mountains lie between the places for units of this army type, though they can be at both.
  bool AreApart(int32_t armyType, const Vector2D& one, const Vector2D& other);
  /// Whether troops at one place get aboard a ship at another, which has to lie at their shore.
  bool CanBoard(int32_t armyType, const Vector2D& troop, const Vector2D& ship);

  struct Shore {
    Vector2D beach;
    Vector2D berth;  ///< of the ship before it
  };
  /// The shore where a ship at this place can best land infantry that is to walk to `goal`, out of range of the guns
  /// there; none when it can't.
  std::optional<Shore> FindShore(int32_t shipType, const Vector2D& ship, const Vector2D& goal);

 private:
  /// Null for an army type that isn't known, and while there is no map.
  const path::WayFinder* WaysOf(int32_t armyType);

  std::map<int32_t, path::WayFinder> _ways;  ///< by path type
};

}  // namespace kx
