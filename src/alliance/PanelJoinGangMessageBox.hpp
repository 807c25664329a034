#pragma once

#include "app/kx.hpp"

namespace kx {

/// Offers to join an alliance or to found one.
struct PanelJoinGangMessageBox {
  static void Open();
  /// Opens it unasked, in a battle, for a player without an alliance; beginners are left alone.
  static void OfferInBattle();

  static inline auto& showJoinGang = PerWorld<bool>(true);  ///< false while the role has to wait after it left one
};

}  // namespace kx
