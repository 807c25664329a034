#pragma once

#include "ui/boxes/LeftTimeChangeCrystalInfo.hpp"
#include "ui/boxes/PanelCostDiamond.hpp"

namespace kx {

/// Asks before the player pays in crystals, and tells how many diamonds stand in for those that he lacks.
/// `UIManager::ShowCrystalCostBox` and `ShowCrystalCostBoxWithLeftTime` open one.
class PanelCostCrystalBox : public PanelCostDiamond {
  COMPONENT_CLASS(PanelCostCrystalBox);

 public:
  using UIType = CrystalPriceType;

  void SetData(const std::string& title, int32_t cost, Callback<> aConfirm, Callback<> aCancel);
  /// `leftTime` is in milliseconds. When it is over, the box closes as if it was cancelled.
  void SetDataWithLeftTime(const std::string& title, int32_t cost, Callback<> aConfirm, Callback<> aCancel,
                           int64_t leftTime, UIType type);

 private:
  void ShowPrice(int32_t price);

  Ref<Object> _goExchange;
  Ref<Label> _lblTitle, _lbl_gem, _lbl_crystal, _leftTimeLabel;
};

}  // namespace kx
