#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// The window of the role's own alliance.
struct PanelLobbyManageGang {
  static inline auto& IsOpened = base::PerWorld<bool>();

  static constexpr int BATTLE_TAB = 6;
  /// The page that it begins with, right after it was opened.
  static void InitTab(int tab) { FirstTab = tab; }
  static inline auto& FirstTab = base::PerWorld<int>();

  /// Lights up to three stars for an alliance's score level: the sprites in `stars` that are called `name` and 0 to 2.
  static void UpdateScoreLevelView(const Ref<Object>& stars, int32_t scoreLevel, const std::string& name);
};

}  // namespace kx
