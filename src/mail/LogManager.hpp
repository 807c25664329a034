#pragma once

#include "app/kx.hpp"

namespace kx {

/// The log of what has happened to the role in its battle. So far it keeps none.
struct LogManager {
  /// True when an entry has come, false when the player has seen them.
  static inline auto& updateBtLog = PerWorld<Event<bool>>();
};

}  // namespace kx
