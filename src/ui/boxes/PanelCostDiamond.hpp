#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "base/format.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks before the player pays in diamonds. `UIManager::ShowDiamondCostBox` opens one.
class PanelCostDiamond : public Component {
  COMPONENT_CLASS(PanelCostDiamond);

 public:
  void SetData(const std::string& content, const FormatValue& cost, Callback<> aConfirm, Callback<> aCancel);

  /// "x12", or that it is free.
  static std::string CostText(const FormatValue& cost);

  void OnConfirm() { Close(_actionConfirm); }
  void OnCancel() { Close(_actionCancel); }

 protected:
  void ShowCost(const FormatValue& cost) { _lbCost->SetText(CostText(cost)); }

 private:
  void Close(const Callback<>& action);

  Ref<Label> _lbContent, _lbCost;
  Callback<> _actionConfirm, _actionCancel;
};

/// The same for any currency. `UIManager::ShowMoneyCostBox` opens one.
class PanelCostMoneyBox : public PanelCostDiamond {
  COMPONENT_CLASS(PanelCostMoneyBox);

 public:
  void SetData(const std::string& title, const std::string& content, double cost, const std::string& currency,
               Callback<> aConfirm, Callback<> aCancel);

 private:
  Ref<Label> _lblTitle, _lblCurrency;
};

}  // namespace kx
