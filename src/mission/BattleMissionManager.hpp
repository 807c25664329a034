#pragma once

#include "app/kx.hpp"

namespace kx {

/// The missions of the running battle. So far there are none.
struct BattleMissionManager {
  /// Whether a finished mission is being shown; it counts as a popup.
  static inline auto& IsPopMissionComplete = PerWorld<bool>();
  /// What the experience of rewards is multiplied by.
  static inline auto& ExpRate = PerWorld<float>(1.0f);
};

}  // namespace kx
