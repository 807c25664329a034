#pragma once

#include <cstdint>

namespace server {

/// Of the world. Without guidance the lobby hands out no main missions and battles no goals, whose trips and windows
/// come up by themselves, and every role counts as through with the guides. Daily and minor missions are there all the
/// same.
struct Guidance {
  bool isGiven = true;
  static constexpr int32_t ALL_STEPS = (1 << 14) - 2;  ///< 13 guides, a bit each
};

}  // namespace server
