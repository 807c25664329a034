#pragma once

#include "app/kx.hpp"

namespace kx {

/// Leads through the tutorial's battle. So far it has no lessons.
struct TeachBattleManager {
  /// The player wants to skip the rest.
  static void OnQuitBattle();
  /// Closes the box that asks about that, if it is open.
  static void OnForceClose() {}
  /// Takes the lesson about policies off the screen.
  static void DestroyPolicyGuide() {}
};

}  // namespace kx
