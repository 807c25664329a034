/*
 * Lists the troops of a base or carrier, keeps the player's selection in `_troops`, and turns it
 * into orders to the server. `Init` settles what kind of window this is. After that, each stock
 * given to a visible page through `SetData` replaces the list, refills the rows and updates the
 * buttons through `ShowSelection`. Orders that stay in the base go through `OrderInBase`, which
 * clears the selection, sends the request and lets the parent wait for the new stock. `_data` is
 * empty until the first stock, so handlers test it or return on an empty selection.
 */
#include "troops/base/PanelTroopsInHouse.hpp"

#include "analytics/Monitor.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/detail/PanelActorDetail.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "mission/guide/UIGuide.hpp"
#include "officer/PanelDistributOfficer.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "protocol/ls/build.hpp"
#include "pushes/PanelPushNotify.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "troops/PanelSplitArmy.hpp"
#include "troops/PanelTroopMain.hpp"
#include "troops/base/PanelTroopDisbandConfirm.hpp"
#include "troops/base/PanelTroopsInHouseItem.hpp"
#include "troops/base/PanelTroopsInfo.hpp"
#include "troops/production.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {
namespace {

using namespace ls::protocol::army;

// Takes two or more troops, all with the `weapType` of the first. `First()` is reached only after
// the size test, so an empty list simply gives false.
bool CanCombine(const List<StockBean>& troops) {
  const auto isLikeFirst = [&](const StockBean& troop) { return troop.type.weapType == troops.First().type.weapType; };
  return troops.Size() > 1 && std::ranges::all_of(troops, isLikeFirst);
}

/// Whether two of them would become one troop.
bool IsWorthCombining(const List<StockBean>& troops) {
  if (!CanCombine(troops)) return false;
  std::vector<int64_t> sizes;
  for (const StockBean& troop : troops) sizes.push_back(troop.curNum);
  // If the two smallest don't fit into one troop, no pair does. With sizes 40, 90 and 30 and a
  // limit of 80, 30 + 40 = 70 fits. `CanCombine` has ensured the two elements that the partial
  // sort needs.
  std::ranges::partial_sort(sizes, sizes.begin() + 2);
  return sizes[0] + sizes[1] <= PanelTroopMain::GetMaxBuildTroopValue(troops.First().type.weapType);
}

}  // namespace

COMPONENT(PanelTroopsInHouse) {
  Bind<&Self::_isGangTroops, &Self::_scrollView, &Self::_capacityValueLabel, &Self::_selectNumValueLabel,
       &Self::_selectAllBtn, &Self::_tips, &Self::OnItemSelected, &Self::OnSelectAll, &Self::OnDismiss,
       &Self::OnConbine, &Self::OnDisconbine, &Self::OnLanchOut, &Self::OnExpelBtnClick,
       &Self::OnAutoLaunchToggleChanged, &Self::OnDisOfficer, &Self::OnDetailClick>(type);
  BindOptional<&Self::_btnRoot, &Self::_autoLaunchToggle, &Self::_officersBtn>(type);
}

void PanelTroopsInHouse::Init(PanelTroopsInfo& parent) {
  _parent = &parent;
  // A product at level 1 is taken as the sign that this type of base forms troops at all; its
  // actual level doesn't matter here.
  _isInHouse = parent.IsOwn() && FindBaseProduct(parent.WeaponType(), 1);
  if (_autoLaunchToggle)
    _autoLaunchToggle->GetObject().Parent()->SetActive(!parent.IsCarrier() && parent.HasServices());
  if (_officersBtn) _officersBtn->SetActive(parent.HasServices());
  if (!_isInHouse && !_isGangTroops)
    _tips->Below<Label>(true)->SetKey(parent.IsAircraft() ? "TROOP_LIST_NO_PASSENGERS" : "TROOP_LIST_NOBODY_ENTERED");
  ShowSelection();
}

void PanelTroopsInHouse::Shown() {
  // Without a first stock there is nothing to bring up to date yet. Later, the page may have
  // missed lists while it was hidden, so it asks for a new one.
  if (!_data) return;
  EndSelection();
  _parent->AwaitStock();
}

void PanelTroopsInHouse::SetData(const Stock& data) {
  if (_isGangTroops && _parent->IsOtherTroopBase()) return;
  // Stored before the test for visibility below, so that a hidden page holds the newest stock too.
  _data = data;
  const bool isHost = _parent->IsOwn() || _parent->IsGangCity();
  // Only the host's own page shows `loadList`. The allies' page, and a visitor on either page, get
  // `alliesLoadList`.
  List<StockBean> troops = (isHost && !_isGangTroops ? data.loadList : data.alliesLoadList).Copy();
  // The largest `time` comes first, and troops with equal times keep the order in which the server
  // sent them.
  std::ranges::stable_sort(troops, std::greater(), &StockBean::time);
  if (!GetObject().IsActive()) return;  // it asks the server again when it is shown

  // This must come before the scroll view is filled, since `OnFillData` looks the troops up in
  // `_troops` by row index.
  _troops.Update(troops);
  _tips->SetActive(troops.IsEmpty());
  _capacityValueLabel->SetText(Format("{0}/{1}", data.curLoad, data.maxLoad));
  _scrollView->Init(
      {}, static_cast<int>(troops.Size()), [this](Ref<Object> row, int i) { OnFillData(row, i); }, false);
  if (_autoLaunchToggle) _autoLaunchToggle->Set(data.autoSortie);
  ShowSelection();
  CheckNeedCombineGuide();
}

/// The second click of a double click doesn't take back what the first one has selected.
void PanelTroopsInHouse::OnFillData(Ref<Object> row, int index) {
  StandFor(*row, IdentityOf(_troops.All()[index]), _troops.IsSelected(index));
  const auto item = row->Get<PanelTroopsInHouseItem>();
  item->SetData(_troops.All()[index]);
  item->SetSelectedState(_troops.IsSelected(index));
}

void PanelTroopsInHouse::OnItemSelected(Ref<Object> row) {
  _troops.Flip(RowOf(row).value());
  ShowSelection();
}

void PanelTroopsInHouse::OnSelectAll() {
  // With 3 of 5 selected, a click selects all 5, and the next one selects none.
  _troops.SelectAll(!_troops.AreAllSelected());
  ShowSelection();
}

void PanelTroopsInHouse::EndSelection() {
  _troops.SelectAll(false);
  ShowSelection();
}

void PanelTroopsInHouse::ShowSelection() {
  const List<StockBean> selected = GetSelectTroops();
  _scrollView->Refresh();
  _selectNumValueLabel->SetText(Format("{0}/{1}", int32_t(selected.Size()), int32_t(_troops.All().Size())));
  _selectAllBtn->Get<Button>()->SetEnabled(!_troops.All().IsEmpty());  // they come after the window
  StandFor(*_selectAllBtn, _troops.AreAllSelected());
  _selectAllBtn->Below<Label>(true)->SetKey(_troops.AreAllSelected() ? "BTN_ALL_CANCEL" : "BTN_SELECT_ALL");
  // Outside a base of the player's that forms troops, an empty selection is passed on, which hides
  // all the buttons that `CheckBtnsState` handles.
  if (_btnRoot) CheckBtnsState(_isInHouse ? selected : List<StockBean>());
}

// One selected troop can be levelled up or split, but not combined. Two of the same kind can be
// combined, but not levelled up or split. Disbanding, supplying and launching take any number from
// one.
void PanelTroopsInHouse::CheckBtnsState(const List<StockBean>& selected) {
  for (const char* name : {"Dismiss", "Supply", "LanchOut"}) _btnRoot->Find(name)->SetActive(!selected.IsEmpty());
  for (const char* name : {"LevelUp", "Disconbine"}) _btnRoot->Find(name)->SetActive(selected.Size() == 1);
  _btnRoot->Find("Conbine")->SetActive(CanCombine(selected));
}

/// One that is under way goes on while there is something to combine: lists also come by themselves.
void PanelTroopsInHouse::CheckNeedCombineGuide() {
  const bool isWorthIt = _isInHouse && _btnRoot && IsWorthCombining(_troops.All());
  if (const auto guide = GetObject().Get<UIGuide>()) {
    // A guide that has lost its purpose is removed. Either way the method ends here, so a second
    // guide is never added to the same object.
    if (!isWorthIt) guide->Destroy();
    return;
  }
  const auto guides = LobbyGuideManager::Instance();
  // No guide starts once its step is done, nor while the window for forming troops is being shown
  // or about to open.
  if (!guides || guides->IsDone(GuideStepEnum::Step12) || PanelTroopMain::IsShowFormTroop) return;
  if (isWorthIt) LobbyGuideManager::CombineGuide(&GetObject());
}

template <class Req>
void PanelTroopsInHouse::OrderInBase(typename Req::Data data) {
  // Clearing the selection first does no harm to the order, because `data` was passed by value
  // with the ids already in it.
  EndSelection();
  Order<Req, StockInfoRep>(this, std::move(data), [](Self* self) { self->_parent->AwaitStock(); });
}

/// Troops that carry others can't be disbanded.
void PanelTroopsInHouse::OnDismiss() {
  constexpr int32_t CARRIES_TROOPS = 208;
  List<StockBean> troops = GetSelectTroops();
  if (troops.IsEmpty()) return;
  // Of a mixed selection, the troops without passengers go on to the confirmation. The error
  // appears only when none is left.
  troops.RemoveIf([](const StockBean& troop) { return troop.maxCapacity > 0 && troop.currCapacity > 0; });
  if (troops.IsEmpty()) return ErrCodeManager::ShowServerError(CARRIES_TROOPS, false);

  const path::DisbandShares shares = {_data->moneyFactor, _data->peopleFactor, _data->steelFactor};
  path::DisbandRefund total;
  for (const StockBean& troop : troops) {
    const auto refund = path::RefundOfDisbanding(ResourceLoader::ConfigSets(), shares, troop.type.weapType,
                                                 troop.curNum, troop.currHp, troop.maxHp);
    // The refund is worked out for each troop from its own size and health and then added up,
    // since the popup shows only the totals.
    total = {total.money + refund.money, total.people + refund.people, total.steel + refund.steel};
  }
  // The ids are fixed when the popup opens, so a list that arrives meanwhile can't change which
  // troops are disbanded.
  const auto disband = [this, ids = IdsOfTroops(troops)] {
    Monitor::DissolveTroop();
    OrderInBase<supplyArmy::SeveranceArmyReq>({_data->mapObjId, ids});
  };
  OpenPopup<PanelTroopDisbandConfirm>({.isDimming = false})->SetData(int32_t(troops.Size()), total, {this, disband});
}

void PanelTroopsInHouse::OnConbine() {
  const List<StockBean> troops = GetSelectTroops();
  // Only an empty selection is stopped here; it is `CheckBtnsState` that offers the button just
  // for troops of one kind.
  if (!troops.IsEmpty()) OrderInBase<QuickConsolidationArmy>({_data->mapObjId, IdsOfTroops(troops)});
}

void PanelTroopsInHouse::OnDisconbine() {
  const List<StockBean> troops = GetSelectTroops();
  if (troops.IsEmpty()) return;
  const StockBean& troop = troops.First();
  // Each part needs at least one unit, so 2 is the smallest size that can be split.
  if (troop.curNum < 2) return UIManager::ShowErrorMessage(Localization::Get("PanelSplitArmy_TooLittle"));
  // The id is copied because `troops` is local and gone by the time the player confirms a count.
  const auto split = [this, id = troop.id](int32_t count) {
    OrderInBase<QuickBreakUpArmy>({_data->mapObjId, count, id});
  };
  OpenPopup<PanelSplitArmy>({.isDimming = false})
      ->Init(troop.type.weapType, troop.curNum, TroopTitle(troop.name, troop.curNum, troop.type.weapType),
             {this, split}, troop.woundedNum);
}

void PanelTroopsInHouse::Unload(UnloadType type) {
  const List<StockBean> troops = GetSelectTroops();
  if (troops.IsEmpty()) return UIManager::ShowErrorMessage(Localization::Get("TROOP_LIST_NOT_SELECTED"));
  for (const StockBean& troop : troops) {
    (_parent->IsCarrier() ? Monitor::SetOutFromCarrier : Monitor::SetOutFromBase)(troop.type.weapType);
  }
  SocketWorker::Send<UnloadReq>({_data->mapObjId, IdsOfTroops(troops), type});
  if (const auto base = ActorManager::Instance()->TryGetActor(_data->mapObjId))
    PanelPushNotify::WithdrawFormed(base->ServerPosLogic());
  // Unlike the orders through `OrderInBase`, launching and expelling close the whole window, so
  // neither the selection nor the stock needs a refresh.
  _parent->OnClose();
}

void PanelTroopsInHouse::OnAutoLaunchToggleChanged(bool isOn) {
  // `std::exchange` stores the new state and returns the old one. `SetData` stores the stock
  // before it sets the toggle, so a change caused by that finds equal values here and sends
  // nothing back to the server.
  if (!_data || std::exchange(_data->autoSortie, isOn) == isOn) return;
  Tell<ls::protocol::build::BuildAutoSortieChangeReq>({.id = _data->mapObjId, .flag = isOn});
  _parent->SendStockReq();  // a stock that was asked for before would show it as it was
}

void PanelTroopsInHouse::OnDisOfficer() {
  const auto panel = OpenPopup<PanelDistributOfficer>();
  if (panel) panel->SetData(_parent->Id(), {this, [this] { _parent->SendStockReq(); }});
}

void PanelTroopsInHouse::OnDetailClick(Ref<Object> button) {
  OpenPopup<PanelActorDetail>()->Initialize(_troops.All()[RowOf(button).value()].id);
}

}  // namespace kx
