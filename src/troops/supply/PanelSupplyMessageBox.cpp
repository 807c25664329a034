/*
 * Sets needs against stores for three goods and holds a callback until the player decides.
 * Confirming runs the callback and then closes the popup; closing by itself leaves the callback
 * uncalled. Stores aren't checked before confirming.
 */
#include "troops/supply/PanelSupplyMessageBox.hpp"

#include "troops/production.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelSupplyMessageBox) {
  Bind<&Self::_food, &Self::_bullet, &Self::_fuel, &Self::ConfirmSupply, &Self::OnClose>(type);
}

void PanelSupplyMessageBox::Init(const Supplies& needs, const Supplies& stores, Callback<> onConfirm) {
  _callback = std::move(onConfirm);
  _food->SetText(SpendingText(needs.food, stores.food));
  _bullet->SetText(SpendingText(needs.bullet, stores.bullet));
  _fuel->SetText(SpendingText(needs.fuel, stores.fuel));
}

void PanelSupplyMessageBox::ConfirmSupply() {
  _callback();
  OnClose();
}

void PanelSupplyMessageBox::OnClose() { ClosePopup(this); }

}  // namespace kx
