/*
 * Shows how far the points have come towards the next VIP level, whose table row gives the price;
 * without such a row the level counts as the last.
 */
#include "store/vip/VipProgress.hpp"

#include "app/GameUtils.hpp"
#include "config/store.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(VipProgress) {
  Bind<&Self::_lbCurLevel, &Self::_lbNextLevel, &Self::_lbProcess, &Self::_tip, &Self::_slider>(type);
}

void VipProgress::Show(int32_t level, double points) {
  // Keeps `level + 1` from overflowing.
  level = std::min(level, std::numeric_limits<int32_t>::max() - 1);
  const auto* next = ResourceLoader::ConfigSets().GetConfig<path::TVipLevel>().Get(level + 1);
  _lbCurLevel->SetText(Format("VIP {0}", level));
  _lbNextLevel->SetText(Format("VIP {0}", level + 1));
  GameUtils::SetActive(_lbNextLevel, next != nullptr);
  _lbProcess->SetText(next ? Format("{0}/{1}", points, next->payPrice) : "--");
  // 30 points of 120 put the slider at 0.25. It is full without a next level, and at a price of 0,
  // which can't be divided by.
  _slider->SetValue(next && next->payPrice > 0 ? static_cast<float>(points / next->payPrice) : 1);
  _tip->SetText(next ? Format(Localization::Get("Panel_Vip_Tip2"), next->payPrice - points)
                     : Localization::Get("LOBBY_REFIT_TECH_DETAIL_MAX_LEVEL"));
}

}  // namespace kx
