#pragma once

#include "base/delegate.hpp"
#include "base/per_world.hpp"

namespace kx {

/// What cities and shops have in common.
struct CommonInfoManager {
  /// Whether the numbers over a fight list the goods that it brings.
  static bool ShowDrop();

  /// Whether the random shop has something new.
  static bool GetRandomShopRedState() { return false; }
  static inline auto& RandomShopRedFresh = base::PerWorld<base::Event<>>();
};

}  // namespace kx
