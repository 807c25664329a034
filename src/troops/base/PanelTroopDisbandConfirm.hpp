#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "config/disband_refund.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks whether to disband troops, and shows the refund.
class PanelTroopDisbandConfirm : public Component {
  COMPONENT_CLASS(PanelTroopDisbandConfirm);

 public:
  void SetData(int32_t count, const path::DisbandRefund& refund, Callback<> onConfirm);

 private:
  void OnOK();
  void OnClose();

  Ref<Label> _desc1Label, _moneyLabel, _peopleLabel, _steelLabel;
  Callback<> _onConfirm;
};

}  // namespace kx
