#pragma once

#include <cstdint>

namespace kx::path {

/// What names a territory: the kind of its centre and the cell where it stands. Maps and servers write it as one
/// number, the code; the pixels of the situation map are packed in the same way.
struct KeyPoint {
  static constexpr int32_t TYPE_CITY = 1;
  static constexpr int32_t TYPE_HARBOR = 2;
  static constexpr int32_t TYPE_MINE = 3;
  static constexpr int32_t TYPE_VILLAGE = 4;
  static constexpr int32_t TYPE_ARMYBASE = 5;

  int32_t kind = 0;
  int32_t row = 0;
  int32_t column = 0;

  static constexpr KeyPoint FromCode(int32_t code) { return {code >> 28, code >> 14 & 0x3FFF, code & 0x3FFF}; }
  constexpr int32_t Code() const { return static_cast<int32_t>(uint32_t(kind) << 28) | row << 14 | column; }

  bool operator==(const KeyPoint&) const = default;
};

}  // namespace kx::path
