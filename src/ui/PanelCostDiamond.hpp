#pragma once

#include <functional>
#include <string>

#include "app/kx.hpp"
#include "base/format.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks before the player pays in diamonds. `UIManager::ShowDiamondCostBox` opens one.
class PanelCostDiamond : public Component {
  COMPONENT_CLASS(PanelCostDiamond);

 public:
  void SetData(const std::string& content, const FormatValue& cost, std::function<void()> aConfirm,
               std::function<void()> aCancel);

  void OnConfirm() { Close(_actionConfirm); }
  void OnCancel() { Close(_actionCancel); }

 private:
  void Close(const std::function<void()>& action);

  Ref<Label> _lbContent, _lbCost;
  std::function<void()> _actionConfirm, _actionCancel;
};

/// The same for crystals. `UIManager::ShowCrystalCostBox` opens one.
class PanelCostCrystalBox : public PanelCostDiamond {
  COMPONENT_CLASS(PanelCostCrystalBox);
};

/// The same for any currency. `UIManager::ShowMoneyCostBox` opens one.
class PanelCostMoneyBox : public PanelCostDiamond {
  COMPONENT_CLASS(PanelCostMoneyBox);

 public:
  void SetData(const std::string& title, const std::string& content, double cost, const std::string& currency,
               std::function<void()> aConfirm, std::function<void()> aCancel);

 private:
  Ref<Label> _lblTitle, _lblCurrency;
};

}  // namespace kx
