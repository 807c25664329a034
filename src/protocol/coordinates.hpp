#pragma once

#include "base/format.hpp"
#include "base/numbers.hpp"
#include "protocol/common.hpp"

namespace kx {

/// The side of a map cell, in logic units.
inline constexpr int32_t CELL_SIDE = 64;

/// The cell that a coordinate lies in.
inline int32_t CellOf(float logic) { return base::ToInt(logic / CELL_SIDE); }

/// Where the city of a territory stands. `terId` is the code of the territory's KeyPoint.
constexpr Vector2D CityPos(int32_t terId) {
  return {(terId & 0x3FFF) * CELL_SIDE + 96.0f, (terId >> 14 & 0x3FFF) * CELL_SIDE + 96.0f};
}

// Players see and type coordinates in hundreds of logic units.
inline int32_t ShownCoordinate(float logic) { return base::ToInt(logic / 100); }
inline float TypedCoordinate(int32_t shown) { return static_cast<float>(shown) * 100; }

/// "X12 Y7"
inline std::string ShownPosition(const Vector2D& logic) {
  return base::Format("X{0} Y{1}", ShownCoordinate(logic.x), ShownCoordinate(logic.y));
}

}  // namespace kx
