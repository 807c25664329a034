#pragma once

#include "app/kx.hpp"

namespace kx {

/// Leads through the tutorial's battle. So far it has no lessons.
struct TeachBattleManager {
  /// The player wants to skip the rest.
  static void OnQuitBattle();
};

}  // namespace kx
