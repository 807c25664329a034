#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/role.hpp"

namespace kx {

/// How many of the role's officers take part in the battle, and when it is updated next.
class PanelBattleUpdateOptions : public Component {
  COMPONENT_CLASS(PanelBattleUpdateOptions);

 public:
  void SetData(Callback<> onClose) { _onClose = std::move(onClose); }

 private:
  using AdjustBattleInfoRep = ls::protocol::role::AdjustBattleInfoRep;

  void Wake() override;
  void Start() override { RequestInfo(); }
  void RequestInfo();
  void OnAdjustBattleInfoRep(const AdjustBattleInfoRep::Data& reply);
  void OnAdjustOfficer(int32_t newCount);
  Task CountDown(int64_t seconds);
  void OnOfficerBtnClick();
  void OnClose();

  Ref<Label> _officerNumLabel, _nextUpdateTimeLabel;
  int32_t _maxOfficerCount = 0;
  Callback<> _onClose;
};

}  // namespace kx
