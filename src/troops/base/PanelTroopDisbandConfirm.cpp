/*
 * Shows the number of troops to disband and a refund that the caller has already summed up, and
 * reports back only when the player agrees.
 */
#include "troops/base/PanelTroopDisbandConfirm.hpp"

#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelTroopDisbandConfirm) {
  Bind<&Self::_desc1Label, &Self::_moneyLabel, &Self::_peopleLabel, &Self::_steelLabel, &Self::OnOK, &Self::OnClose>(
      type);
}

void PanelTroopDisbandConfirm::SetData(int32_t count, const path::DisbandRefund& refund, Callback<> onConfirm) {
  _onConfirm = std::move(onConfirm);
  _desc1Label->SetText(Format(Localization::Get("TROOP_DISBAND_DESC1"), count));
  _moneyLabel->SetText(ToText(refund.money));
  _peopleLabel->SetText(ToText(refund.people));
  _steelLabel->SetText(ToText(refund.steel));
}

void PanelTroopDisbandConfirm::OnOK() {
  // The callback is a member of this popup, so it runs before the popup is closed.
  _onConfirm();
  OnClose();
}

void PanelTroopDisbandConfirm::OnClose() { ClosePopup(this); }

}  // namespace kx
