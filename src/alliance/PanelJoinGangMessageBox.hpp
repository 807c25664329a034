#pragma once

namespace kx {

/// Offers to join an alliance or to found one.
struct PanelJoinGangMessageBox {
  static inline bool showJoinGang = true;  ///< false while the role has to wait after it left one
};

}  // namespace kx
