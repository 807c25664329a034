#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "protocol/ls/login.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// Explains how many troops the player may have: for his level, his cities and his VIP level.
class PanelTroopLimit : public Component {
  COMPONENT_CLASS(PanelTroopLimit);

 public:
  /// `onCloseAction` closes the window below, after a jump to a city.
  void Init(Callback<> onCloseAction) { _onCloseAction = std::move(onCloseAction); }

 private:
  using TroopsCityInfo = ls::protocol::login::TroopsCityInfo;
  using TroopsMaxLimitRep = ls::protocol::login::TroopsMaxLimitRep;

  void Start() override;
  void OnTroopsMaxLimitRep(const TroopsMaxLimitRep::Data& reply);
  void OnFillData(const Ref<Object>& row, const TroopsCityInfo& city) const;
  void OnSelect(Ref<Object> row);
  void OnBtnJump();
  void Close();

  Ref<PanelScrollView> _scrollview;
  Ref<Label> _lbl_troopLimit, _lbl_level, _lbl_levelAddition, _lbl_cityCount, _lbl_cityAddition, _lbl_additionTip,
      _lbl_vip_label, _lbl_vip_value;
  Ref<Button> _btnJump;
  Ref<Object> _nothing;
  ShownList<TroopsCityInfo> _cities;
  TroopsMaxLimitRep::Data _data;
  std::optional<size_t> _select;
  Callback<> _onCloseAction;
};

}  // namespace kx
