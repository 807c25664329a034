#pragma once

#include "base/per_world.hpp"

namespace kx {

/// The window of the role's own alliance.
struct PanelLobbyManageGang {
  static inline auto& IsOpened = base::PerWorld<bool>();

  static constexpr int BATTLE_TAB = 6;
  /// The page that it begins with, right after it was opened.
  static void InitTab(int tab) { FirstTab = tab; }
  static inline auto& FirstTab = base::PerWorld<int>();
};

}  // namespace kx
