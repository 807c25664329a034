/*
 * Sets both sliders as shares of the largest troop size.
 */
#include "battlefield/detail/TroopSizeBar.hpp"

#include "troops/PanelTroopMain.hpp"

namespace kx {

COMPONENT(TroopSizeBar) { Bind<&Self::_green, &Self::_red>(type); }

void TroopSizeBar::UpdateLevelUpProgress(int32_t weaponId, int32_t num, int32_t woundNum) {
  static constexpr float LEAST = 0.05f;
  const auto most = static_cast<float>(std::max(1, PanelTroopMain::GetMaxBuildTroopValue(weaponId)));
  // Even 0 units fill 0.05 of the bar.
  const auto share = [most](int64_t units) { return std::clamp(static_cast<float>(units) / most, LEAST, 1.f); };
  _green->SetValue(share(num));
  // Added in 64 bits to avoid overflow. With 60 units, 20 wounded and a limit of 100, green is 0.6
  // and red 0.8.
  _red->SetValue(share(int64_t{num} + woundNum));
}

}  // namespace kx
