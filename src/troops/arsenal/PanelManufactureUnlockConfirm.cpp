/*
 * Sets a weapon's unlock price against the player's stock in a popup and hands the decision back:
 * confirming runs the callback given to `SetData` and then closes, while cancelling closes without
 * running it.
 */
#include "troops/arsenal/PanelManufactureUnlockConfirm.hpp"

#include "resources/Localization.hpp"
#include "troops/arsenal/weapon_prices.hpp"
#include "troops/production.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(PanelManufactureUnlockConfirm) {
  Bind<&Self::_contentLabel, &Self::_icon, &Self::_cost, &Self::OnConfirm, &Self::OnCancel>(type);
}

void PanelManufactureUnlockConfirm::SetData(int32_t weaponId, const Stocks& held, Callback<> onConfirm) {
  _actionConfirm = std::move(onConfirm);
  _contentLabel->SetText(Format(Localization::Get("MANUFACTURE_UNLOCK_CONTENT"), NameOfGoods(weaponId)));
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_weapon, IconNameOfGoods(weaponId)));
  std::vector<CostLine> lines;
  for (const auto& [goods, amount] : GetUnlockCost(weaponId)) {
    // A good is marked red when less is held than asked: with 300 in stock, a price of 500 gives a
    // red "x500".
    lines.push_back({SignOfGoods(goods), InRed(Format("x{0}", amount), AmountOf(held, goods) < amount)});
  }
  FillCosts(_cost->Parent(), _cost, lines);
}

void PanelManufactureUnlockConfirm::OnConfirm() {
  _actionConfirm();
  ClosePopup(this);
}

void PanelManufactureUnlockConfirm::OnCancel() { ClosePopup(this); }

}  // namespace kx
