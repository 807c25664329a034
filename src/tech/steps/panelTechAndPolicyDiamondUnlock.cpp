/*
 * Offers to unlock a card, with its sale price and a countdown while a sale applies, and reports
 * the purchase to analytics. The report takes several steps: OnConfirmed keeps a copy of the
 * card's state, OnAnswered drops it if the answer is bad, and UnlockSaveTD later takes it out and
 * sends it. That copy is static, so it doesn't depend on the dialog still being open.
 */
#include "tech/steps/panelTechAndPolicyDiamondUnlock.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

COMPONENT(panelTechAndPolicyDiamondUnlock) {
  type.Extends<CardStepDialog>();
  Bind<&Self::_saleItems, &Self::_saleTime, &Self::_salePrice, &Self::_slaeJiaobiao, &Self::_originalPrice,
       &Self::_saleBtnLabel>(type);
}

Ref<panelTechAndPolicyDiamondUnlock> panelTechAndPolicyDiamondUnlock::OpenUI(const CardState& info) {
  const auto dialog = OpenPopup<panelTechAndPolicyDiamondUnlock>({.isDimming = false});
  dialog->SetData(info);
  return dialog;
}

/// Once more when the sale ends.
void panelTechAndPolicyDiamondUnlock::Fresh() {
  ShowStep("Sale_Title");
  const Shortfall missing = _info.Missing();
  const bool isSale = _info.GetIsSale() && missing.IsAny();
  _saleBtnLabel->SetKey(_info.GetIsSale() ? "Sale_btnex" : "Sale_btn1");
  _saleItems->SetActive(isSale);
  // Without a sale the ordinary price object stays as it is; the lines below hide it in favour of
  // the sale's own labels.
  if (!isSale) return;
  _commonPriceObj->SetActive(false);
  _slaeJiaobiao->SetText(GameUtils::GetSaleJiaobiaoStr(_info.salePercent));
  _originalPrice->SetText(std::to_string(missing.Price()));
  _salePrice->SetText(std::to_string(missing.SalePrice(_info.salePercent)));
  Countdown::Until(_saleTime, _info.saleTime, {this, &Self::Fresh});
}

void panelTechAndPolicyDiamondUnlock::OnConfirmed() {
  // The remaining seconds are fixed now, because the sale may have ended by the time the report is
  // sent.
  _tdInfo = {_info, _info.GetIsSale(), SecondsUntil(_info.saleTime)};
}

void panelTechAndPolicyDiamondUnlock::OnAnswered(bool isDone) {
  if (!isDone) _tdInfo.reset();
}

void panelTechAndPolicyDiamondUnlock::UnlockSaveTD() {
  // Taking the deal out empties the store, so a second call finds nothing and reports nothing.
  const auto deal = std::exchange(_tdInfo, std::nullopt);
  if (!deal) return;
  const CardState& step = deal->step;
  const int32_t price = step.Missing().Price(), salePrice = step.Missing().SalePrice(step.salePercent);
  const bool wasCheaper = salePrice < price && deal->leftSaleTime > 0;
  if (wasCheaper) {
    Monitor::SaleDiamondUnlock(step.card.id, salePrice, static_cast<int32_t>(deal->leftSaleTime));
  } else {
    Monitor::DiamondUnlock(step.card.id, price);
  }
  ReportBought(wasCheaper ? "tp_sale_{0}" : "tp_unlock_{0}", step,
               deal->isSale ? step.salePercent * double{Shortfall::PER_SALE_UNIT} : 1);
}

}  // namespace kx
