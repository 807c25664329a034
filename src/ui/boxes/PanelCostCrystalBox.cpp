/*
 * Fills a cost box with a price in crystals and compares that price with what the player owns.
 * Both UIManager functions open the box and pass their callbacks on to the base class, which keeps
 * them and runs them on confirm or cancel. Each change of price goes through ShowPrice, so the
 * cost, the title and the missing amount stay in step. With a time limit, a countdown works out
 * the price again as the time runs down.
 */
#include "ui/boxes/PanelCostCrystalBox.hpp"

#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

COMPONENT(PanelCostCrystalBox) {
  type.Extends<PanelCostDiamond>();
  Bind<&Self::_lblTitle, &Self::_goExchange, &Self::_lbl_gem, &Self::_lbl_crystal, &Self::_leftTimeLabel>(type);
}

void UIManager::ShowCrystalCostBox(const std::string& content, int32_t cost, Callback<> aConfirm, Callback<> aCancel) {
  OpenPopup<PanelCostCrystalBox>({.isDimming = false})->SetData(content, cost, std::move(aConfirm), std::move(aCancel));
}

void UIManager::ShowCrystalCostBoxWithLeftTime(const std::string& content, int32_t cost, Callback<> aConfirm,
                                               Callback<> aCancel, int64_t endtime, CrystalPriceType type) {
  OpenPopup<PanelCostCrystalBox>({.isDimming = false})
      ->SetDataWithLeftTime(content, cost, std::move(aConfirm), std::move(aCancel), endtime, type);
}

void PanelCostCrystalBox::SetData(const std::string& title, int32_t cost, Callback<> aConfirm, Callback<> aCancel) {
  PanelCostDiamond::SetData(title, cost, std::move(aConfirm), std::move(aCancel));
  ShowPrice(cost);
}

// A time below one second, or the Common type, leaves a plain box without a countdown. The
// division drops fractions: 90500 ms count as 90 seconds.
void PanelCostCrystalBox::SetDataWithLeftTime(const std::string& title, int32_t cost, Callback<> aConfirm,
                                              Callback<> aCancel, int64_t leftTime, UIType type) {
  SetData(title, cost, std::move(aConfirm), std::move(aCancel));
  const int64_t seconds = leftTime / 1000;
  if (seconds <= 0 || type == UIType::Common) return;
  const auto reprice = [this, rule = LeftTimeChangeCrystalInfo::Of(type)](int64_t milliseconds) {
    // Without a rule for the type, the price stays the one that SetData showed.
    if (rule) ShowPrice(rule->GetCost(milliseconds / 1000));
    return Format(Localization::Get("FreeLeftTime"), Utility::SecondsToTimeLeftString(milliseconds / 1000));
  };
  _leftTimeLabel->GetObject().SetActive(true);
  Countdown::Start(_leftTimeLabel, seconds, {this, [this] { OnCancel(); }}, reprice);
}

void PanelCostCrystalBox::ShowPrice(int32_t price) {
  ShowCost(price);
  _lblTitle->SetKey(price > 0 ? "COST_CRYSTALS_TITLE" : "COST_NOTHING_TITLE");
  // With a price of 50 and 30 crystals in hand, 20 are missing, and both labels show 20. With 50
  // or more in hand the difference is zero or less, and the exchange part is hidden.
  const int32_t shortfall = price - GameUtils::CrystalNum();
  _goExchange->SetActive(shortfall > 0);
  _lbl_gem->SetText(ToText(shortfall));
  _lbl_crystal->SetText(ToText(shortfall));
}

}  // namespace kx
