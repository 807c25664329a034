#pragma once

#include "protocol/common.hpp"

namespace kx {

/// A cell of the map with a kind, packed into one number: 14 bits of column, 14 of row and 4 of kind.
/// Such numbers name territories, building slots and the ends of roads.
struct KeyPoint {
  static constexpr int32_t TYPE_CITY = 1;
  static constexpr int32_t TYPE_HARBOR = 2;
  static constexpr int32_t TYPE_MINE = 3;
  static constexpr int32_t TYPE_VILLAGE = 4;
  static constexpr int32_t TYPE_ARMYBASE = 5;

  int32_t x = 0;
  int32_t y = 0;
  int32_t kind = 0;

  static constexpr KeyPoint Of(int32_t code) {
    const auto bits = static_cast<uint32_t>(code);
    return {static_cast<int32_t>(bits & 0x3FFF), static_cast<int32_t>(bits >> 14 & 0x3FFF),
            static_cast<int32_t>(bits >> 28)};
  }
  constexpr int32_t Code() const {
    return static_cast<int32_t>(static_cast<uint32_t>(kind) << 28 | static_cast<uint32_t>(y) << 14 |
                                static_cast<uint32_t>(x));
  }

  /// Where the territory's city stands, in logic units.
  Vector2D CityPos() const { return {x * 64 + 96.0f, y * 64 + 96.0f}; }

  bool operator==(const KeyPoint&) const = default;
};

}  // namespace kx
