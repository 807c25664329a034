/*
 * Fills the detail view of one card: its heading, values, price, button and running offers.
 * UpdateDetail stores the state and Fresh draws all of it, so that a countdown can call Fresh
 * again without new data. The parts read only _state and can be drawn in any order.
 */
#include "tech/window/CardDetail.hpp"

#include "app/GameUtils.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/card_values.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {
namespace {

std::vector<CardValue> ValuesOfCard(const CardState& state) {
  const int32_t level = state.GetShowLevel();
  if (state.card.kind == CardKind::Tech) return GetTechValues(state.card.id, level);
  // A policy at level 0 borrows the row of level 1, and the flag passed below tells
  // GetPolicyValues so. Without a row the list stays empty.
  const path::Policy* policy = ResourceLoader::ConfigSets()._configPolicy.Get(state.card.id, std::max(1, level));
  return policy ? GetPolicyValues(*policy, level == 0) : std::vector<CardValue>();
}

const char* CaptionOfStep(const CardState& state) {
  // The order matters: the highest level is ruled out first, then a card that is already unlocked,
  // so the last line deals only with locked ones.
  if (state.isMaxLevel) return "PanelTechAndPolicy_Max";
  if (!state.IsLock()) return "GAMEUNITFUNC_BUILDING_UPGRAD";
  return state.GetIsSale() && state.LackOfResource() ? "Sale_btnex" : "PanelTechAndPolicy_BTN_UnLock";
}

}  // namespace

COMPONENT(CardDetail) {
  Bind<&Self::_heading, &Self::_lbDes, &Self::_lbBuildingNeeds, &Self::_lbCardNum, &Self::_lbGoldNum,
       &Self::_saleJiaobiao, &Self::_saleTime, &Self::_freeTime, &Self::_lbItem, &Self::_costObj, &Self::_saleObj,
       &Self::_freeObj, &Self::_btUpdate>(type);
}

void CardDetail::UpdateDetail(const CardState& state) {
  _state = state;
  Fresh();
}

/// Once more when an offer ends.
void CardDetail::Fresh() {
  _heading->Show(_state, _state.GetShowLevel());
  _lbDes->SetText(_state.GetDesc());
  _lbBuildingNeeds->SetText(_state.GetBuildingNeeds());
  // Hidden when empty, so the label's object isn't left standing without text.
  GameUtils::SetActive(_lbBuildingNeeds, !_lbBuildingNeeds->Text().empty());
  ShowValues();
  ShowAction();
  ShowOffers();
}

void CardDetail::ShowValues() {
  FillRows(_lbItem->Parent(), _lbItem, ValuesOfCard(_state), [](const Ref<Object>& row, const CardValue& value) {
    row->Find("key")->Get<Label>()->SetText(value.caption);
    row->Find("value1")->Get<Label>()->SetText(value.now);
    row->Find("value2")->Get<Label>()->SetText(value.next);
  });
}

void CardDetail::ShowAction() {
  const int32_t price = _state.cost.Money();
  _costObj->SetActive(!_state.isMaxLevel);
  _lbCardNum->SetText(GetNumStr(_state.curNum, _state.cost.weaponCost));
  _lbGoldNum->GetObject().Parent()->SetActive(price > 0);
  // The price turns red when the money falls short, as with 300 against 500; an equal amount is
  // enough.
  _lbGoldNum->SetText(Format(_state.money < price ? "[ff0000]{0}[-]" : "{0}", price));

  // Diamonds stand in for what is missing, so the button changes its look only if something is
  // lacking and the card accepts them at this level.
  const bool takesDiamonds = _state.LackOfResource() && _state.card.TakesDiamonds(_state.level);
  _btUpdate->SetSkin(takesDiamonds ? "button.diamond" : "button.primary");
  _btUpdate->SetEnabled(!_state.isMaxLevel);
  _btUpdate->GetObject().Below<Label>()->SetKey(CaptionOfStep(_state));
}

void CardDetail::ShowOffers() {
  // A sale is shown only while something is missing, since it lowers the price of just that part.
  const bool isSale = _state.GetIsSale() && _state.LackOfResource(), isFree = _state.IsFree();
  _saleObj->SetActive(isSale);
  _freeObj->SetActive(isFree);
  _saleJiaobiao->SetText(GameUtils::GetSaleJiaobiaoStr(_state.salePercent));
  // When the time is up, Fresh works out both offers again along with the button's caption, which
  // also depends on the sale.
  if (isSale) Countdown::Until(_saleTime, _state.saleTime, {this, &Self::Fresh});
  if (isFree) Countdown::Until(_freeTime, _state.free.freeTime, {this, &Self::Fresh});
}

}  // namespace kx
