#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/supply.hpp"
#include "troops/TroopChoice.hpp"

namespace kx {

class PanelScrollView;

/// A page of `PanelSupply` that lists troops, and shows what the selected ones need.
class PanelSupply_Page : public Component {
  COMPONENT_CLASS(PanelSupply_Page);

 public:
  using ArmySupplyBean = ls::protocol::supply::ArmySupplyBean;

  /// Troops that run short of supplies come first. Those that were selected still are.
  void SetData(const List<ArmySupplyBean>& armyList, const Supplies& stores);

 private:
  void Frame() override;
  void Refresh();
  void ShowSelection();
  void OnItemSelected(Ref<Object> row);
  void OnSelectAll();
  void OnConfirm();

  Ref<PanelScrollView> _scrollView;
  Ref<Object> _nothing;
  Ref<Label> _selectLabel, _lbFoodCost, _lbAmmoCost, _lbFuelCost;

  TroopChoice<ArmySupplyBean> _troops;
  Supplies _stores;
  bool _hasRefreshed = true;  ///< false while it has new troops that aren't shown yet
};

}  // namespace kx
