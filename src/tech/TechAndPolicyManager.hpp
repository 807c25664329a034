#pragma once

#include "app/kx.hpp"
#include "base/delegate.hpp"

namespace kx {

/// Knows which technology and policy cards are free or on sale. So far there are none.
struct TechAndPolicyManager {
  // Hints that the player hasn't followed today.
  static inline auto& blueFreeTech = PerWorld<bool>();
  static inline auto& blueFreePolicy = PerWorld<bool>();
  static inline auto& blueBattleFreePolicy = PerWorld<bool>();
  static inline auto& blueSaleActivity = PerWorld<bool>();
  static inline auto& SaleOrFreeChangeFunc = PerWorld<Event<>>();

  /// The player has seen today's sale.
  static void ClicedSaleActivity() {
    if (std::exchange(blueSaleActivity, false)) SaleOrFreeChangeFunc();
  }
};

}  // namespace kx
