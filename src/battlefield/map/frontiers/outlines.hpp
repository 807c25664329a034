#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/math.hpp"

namespace kx {

/// A piece of the border of what somebody holds. It runs clockwise, with his cells on its right.
struct Outline {
  struct Corner {
    int32_t x = 0, y = 0;  ///< the south-western one of the cell in this column and row

    auto operator<=>(const Corner&) const = default;
  };

  int64_t holder = 0;
  std::vector<Corner> corners;
  bool isClosed = false;  ///< a loop that meets no third party; its last corner is then its first
};

/// All borders on a square of cells, which names the holder of each, row by row; 0 is nobody and gets none. A border is
/// cut wherever more than two holders meet, so that the borders of two neighbours have the same pieces between them.
std::vector<Outline> TraceOutlines(std::span<const int64_t> holders, int32_t side);

/// A flowing line in logic units in place of the steps from corner to corner. Open ones keep their ends.
std::vector<engine::Vec3> SmoothCourse(const Outline& outline);

}  // namespace kx
