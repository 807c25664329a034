#pragma once

#include <algorithm>
#include <vector>

#include "server/battle/map/ground.hpp"
#include "server/battle/unit.hpp"

namespace server {

/// The units of a map by the square that they stand in, so that looking around costs what is there and no more.
class UnitGrid {
 public:
  /// For a map of this size in logic units. What lies beyond it counts to the squares at the edge.
  explicit UnitGrid(float side = 0) : _side(static_cast<int32_t>(side / CELL) + 1), _cells(_side * _side) {}

  /// Files a unit under the place where it stands now.
  void Put(Unit& unit) {
    const int32_t cell = LineOf(unit.Place().y) * _side + LineOf(unit.Place().x);
    if (cell == unit._cell) return;
    Remove(unit);
    _cells[unit._cell = cell].push_back(&unit);
  }
  void Remove(Unit& unit) {
    if (unit._cell >= 0) std::erase(_cells[std::exchange(unit._cell, -1)], &unit);
  }

  template <class Visit>
  void ForEachNear(const Vector2D& place, float radius, Visit& visit) const {
    const int32_t left = LineOf(place.x - radius), right = LineOf(place.x + radius), top = LineOf(place.y + radius);
    for (int32_t row = LineOf(place.y - radius); row <= top; ++row) {
      for (int32_t column = left; column <= right; ++column) {
        for (Unit* unit : _cells[row * _side + column]) {
          if (IsWithin(place, unit->Place(), radius)) visit(*unit);
        }
      }
    }
  }

 private:
  static constexpr float CELL = 128;

  /// Also for what is no number.
  int32_t LineOf(float coordinate) const {
    return coordinate > 0 ? static_cast<int32_t>(std::min<float>(coordinate / CELL, _side - 1)) : 0;
  }

  int32_t _side;
  std::vector<std::vector<Unit*>> _cells;
};

}  // namespace server
