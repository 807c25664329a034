#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/pay.hpp"

namespace kx {

/// The free gift of crystals and horns that a role can claim once a day.
class PanelDailyReward : public Component {
  COMPONENT_CLASS(PanelDailyReward);

 private:
  using GetDailyBoonUIRep = lobby::protocol::pay::GetDailyBoonUIRep;

  void Start() override;
  void BeginNextDay();
  void RefreshPanel();
  void OnGetDailyBoonUIRep(const GetDailyBoonUIRep::Data& reply);
  void OnGet();
  void PlayGemEffect();
  void OnClose();

  Ref<Label> _lbl_freeGemNum, _lbl_freeHornNum;
  Ref<Object> _btn_freeGet, _go_freeGot;
  Ref<Object> _go_gem;  ///< a copy of it flies up from the button
  std::optional<GetDailyBoonUIRep::Data> _data;
};

}  // namespace kx
