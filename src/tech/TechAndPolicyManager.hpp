#pragma once

#include "app/kx.hpp"
#include "base/delegate.hpp"
#include "engine/ui.hpp"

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
  /// And today's free policy of the battlefield.
  static void ClickedBattlePolicy() { blueBattleFreePolicy = false; }

  /// Shows a technology's level on the flag of its quality. Both are hidden without either, and in the tutorial.
  static void SetTechUI(int32_t techLevel, int32_t quality, const Ref<Label>& level,
                        const Ref<SpriteWidget>& spQuality);
  /// The same for the role's card of a weapon.
  static void SetTechUI(int32_t weaponId, const Ref<Label>& level, const Ref<SpriteWidget>& spQuality);
  static inline auto& techLevels = PerWorld<Map<int32_t, int32_t>>();  ///< of the role's cards, by weapon
};

}  // namespace kx
