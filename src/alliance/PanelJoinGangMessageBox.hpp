#pragma once

#include "base/per_world.hpp"

namespace kx {

/// Offers to join an alliance or to found one.
struct PanelJoinGangMessageBox {
  static inline auto& showJoinGang =
      base::PerWorld<bool>(true);  ///< false while the role has to wait after it left one
};

}  // namespace kx
