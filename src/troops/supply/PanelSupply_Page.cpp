/*
 * Keeps a list of troops with a selection, and derives the counter, the summed needs and the
 * confirmation popup from that selection. New data is drawn at once on an active page and
 * otherwise waits for `Frame`. Clicks change the selection first and then call `ShowSelection`,
 * which redraws rows and totals together. A confirmed order goes up to the `PanelSupply` above
 * this page.
 */
#include "troops/supply/PanelSupply_Page.hpp"

#include "resources/Localization.hpp"
#include "troops/TroopRow.hpp"
#include "troops/production.hpp"
#include "troops/supply/PanelSupply.hpp"
#include "troops/supply/PanelSupplyMessageBox.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

COMPONENT(PanelSupply_Page) {
  Bind<&Self::_scrollView, &Self::_nothing, &Self::_selectLabel, &Self::_lbFoodCost, &Self::_lbAmmoCost,
       &Self::_lbFuelCost, &Self::OnItemSelected, &Self::OnSelectAll, &Self::OnConfirm>(type);
}

void PanelSupply_Page::SetData(const List<ArmySupplyBean>& armyList, const Supplies& stores) {
  List<ArmySupplyBean> ordered = armyList.Copy();
  // The partition is stable, so troops keep the order they came in within both groups. It works on
  // a copy, which leaves the caller's list as it was.
  std::ranges::stable_partition(ordered, &ArmySupplyBean::IsShort);
  _troops.Update(ordered);
  _stores = stores;
  // Cleared before the check below, so a hidden page remembers that it owes a redraw.
  _hasRefreshed = false;
  if (GetObject().IsActive()) Refresh();
}

void PanelSupply_Page::Frame() {
  if (!_hasRefreshed) Refresh();
}

void PanelSupply_Page::Refresh() {
  // Set first, so `Frame` doesn't fill the list again on the next frame.
  _hasRefreshed = true;
  const auto fill = [this](Ref<Object> row, int index) {
    StandFor(*row, IdentityOf(_troops.All()[index]), _troops.IsSelected(index));  // for double clicks
    row->Get<TroopRow>()->Show(_troops.All()[index]);
    row->Get<TroopRow>()->SetSelectedState(_troops.IsSelected(index));
  };
  _scrollView->Init({}, static_cast<int>(_troops.All().Size()), fill, false);
  _nothing->SetActive(_troops.All().IsEmpty());
  ShowSelection();
}

void PanelSupply_Page::ShowSelection() {
  const List<ArmySupplyBean> selected = _troops.Selected();
  const Supplies needs = NeedsOfTroops(selected);
  _scrollView->Refresh();
  _selectLabel->SetText(Format("{0}/{1}", int32_t(selected.Size()), int32_t(_troops.All().Size())));
  _lbFoodCost->SetText(NeedText(needs.food, _stores.food));
  _lbAmmoCost->SetText(NeedText(needs.bullet, _stores.bullet));
  _lbFuelCost->SetText(NeedText(needs.fuel, _stores.fuel));
}

void PanelSupply_Page::OnItemSelected(Ref<Object> row) {
  // The row must have an index, because `value()` throws on an empty optional.
  _troops.Flip(RowOf(row).value());
  ShowSelection();
}

void PanelSupply_Page::OnSelectAll() {
  _troops.SelectAll(true);
  ShowSelection();
}

void PanelSupply_Page::OnConfirm() {
  const List<ArmySupplyBean> selected = _troops.Selected();
  if (selected.IsEmpty()) return UIManager::ShowErrorMessage(Localization::Get("SUPPLY_NOT_SELECTED"));
  // The ids are taken when the popup opens. If `SetData` brings other troops meanwhile, the order
  // still names the ones whose needs were shown.
  const auto supply = [this, ids = IdsOfTroops(selected)] { GetObject().Above<PanelSupply>(true)->Supply(ids); };
  OpenPopup<PanelSupplyMessageBox>({.isDimming = false})->Init(NeedsOfTroops(selected), _stores, {this, supply});
}

}  // namespace kx
