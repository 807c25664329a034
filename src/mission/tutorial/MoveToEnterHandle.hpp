#pragma once

#include "base/per_world.hpp"

namespace kx {

/// The world of the tutorial's battle, which the client plays for itself. So far nothing happens in it.
struct MoveToEnterHandle {
  static inline auto& isOccypying = base::PerWorld<bool>();  ///< its troops are capturing a city
};

}  // namespace kx
