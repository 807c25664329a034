/*
 * Shows a price with a text and waits for one of two answers. SetData stores both callbacks and
 * fills the labels; OnConfirm and OnCancel then meet in Close, which runs the chosen callback and
 * closes the popup. The money box builds on the same path and adds a title and a currency.
 */
#include "ui/boxes/PanelCostDiamond.hpp"

#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelCostDiamond) { Bind<&Self::_lbContent, &Self::_lbCost, &Self::OnConfirm, &Self::OnCancel>(type); }

COMPONENT(PanelCostMoneyBox) {
  type.Extends<PanelCostDiamond>();
  Bind<&Self::_lblTitle, &Self::_lblCurrency>(type);
}

void UIManager::ShowDiamondCostBox(const std::string& content, int32_t cost, Callback<> aConfirm, Callback<> aCancel) {
  // The panel is named here because its name differs from that of the class.
  OpenPopup<PanelCostDiamond>({.panel = "panelCostDiamonBox", .isDimming = false})
      ->SetData(content, cost, std::move(aConfirm), std::move(aCancel));
}

void UIManager::ShowMoneyCostBox(const std::string& title, const std::string& content, double cost,
                                 const std::string& currency, Callback<> aConfirm, Callback<> aCancel) {
  OpenPopup<PanelCostMoneyBox>({.isDimming = false})
      ->SetData(title, content, cost, currency, std::move(aConfirm), std::move(aCancel));
}

void PanelCostDiamond::SetData(const std::string& content, const FormatValue& cost, Callback<> aConfirm,
                               Callback<> aCancel) {
  _actionConfirm = std::move(aConfirm);
  _actionCancel = std::move(aCancel);
  _lbContent->SetText(content);
  ShowCost(cost);
}

// It compares the finished text, not the number, so whole and fractional prices take the same
// path. A cost of 12 gives "x12", and whatever is written as "0" gives the word for free.
std::string PanelCostDiamond::CostText(const FormatValue& cost) {
  const std::string price = ToText(cost);
  return price == "0" ? Localization::Get("LobbyOfficerRecruit_Free") : "x" + price;
}

void PanelCostMoneyBox::SetData(const std::string& title, const std::string& content, double cost,
                                const std::string& currency, Callback<> aConfirm, Callback<> aCancel) {
  PanelCostDiamond::SetData(content, cost, std::move(aConfirm), std::move(aCancel));
  _lblTitle->SetText(title);
  _lblCurrency->SetText(currency);
}

void PanelCostDiamond::Close(const Callback<>& action) {
  // The handle is taken first, because the action may do away with this box before ClosePopup
  // needs it. An empty callback just closes the box.
  const Ref<Component> self = this;
  if (action) Guard("cost box", action);
  ClosePopup(self);
}

}  // namespace kx
