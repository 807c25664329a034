#pragma once

#include "app/kx.hpp"
#include "base/delegate.hpp"

namespace kx {

/// Knows which technology and policy cards are free or on sale. So far there are none.
struct TechAndPolicyManager {
  // Hints that the player hasn't followed today.
  static inline bool blueFreeTech = false;
  static inline bool blueFreePolicy = false;
  static inline bool blueBattleFreePolicy = false;
  static inline bool blueSaleActivity = false;
  static inline Event<> SaleOrFreeChangeFunc;

  /// The player has seen today's sale.
  static void ClicedSaleActivity() {
    if (std::exchange(blueSaleActivity, false)) SaleOrFreeChangeFunc();
  }
};

}  // namespace kx
