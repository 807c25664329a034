/*
 * Lets the player pick how many of one kind of goods to load, by slider, text or step buttons.
 * Each input ends in SliderValueChange, which limits the count, reports its weight to the window
 * and brings the controls in line. SetData has to come first, as it hands over the window and the
 * limits.
 */
#include "city/transport/PanelTransportAddGoodsItem.hpp"

#include "config/goods.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(PanelTransportAddGoodsItem) {
  Bind<&Self::_picture, &Self::_lbName, &Self::_lbValueMax, &Self::_sdValue, &Self::_input, &Self::_plus, &Self::_minus,
       &Self::_btnAdd, &Self::OnSliderChange, &Self::OnSubmit, &Self::OnFocus, &Self::OnConfirm>(type);
}

void PanelTransportAddGoodsItem::Wake() {
  _plus->onStep.Add(this, &Self::OnAdd);
  _minus->onStep.Add(this, &Self::OnSub);
}

void PanelTransportAddGoodsItem::SetData(const path::Goods& goods, int32_t offered, ITransportAddHelper& helper) {
  _helper = &helper;
  _loadFactor = goods.loadFactor;
  _valueMax = offered;
  _picture->SetData(goods, 1, false);
  _lbName->SetText(goods.name);
  _lbValueMax->SetText("/" + UIManager::ChangeNumToFormatText(offered));
  SliderValueChange(0);
}

void PanelTransportAddGoodsItem::Select(double weight) {
  // Rounded, because a weight of 7 pieces may divide to 6.9999, which a plain cast would make 6.
  if (weight > 0) SliderValueChange(static_cast<int32_t>(std::lround(weight / _loadFactor)));
}

size_t PanelTransportAddGoodsItem::Index() const { return RowOf(&GetObject()).value(); }

void PanelTransportAddGoodsItem::SliderValueChange(int32_t value) {
  if (!_helper) return;
  const int32_t most = std::min(_valueMax, _helper->GetSelectMaxValue(_loadFactor, Index()));
  // With 50 offered and room for 30, an input of 80 becomes 30.
  _value = std::clamp(value, 0, most);
  _helper->AddSelectWeight(Index(), _value * _loadFactor);

  // The slider spans all that is offered, not just what fits, so it may stop short of its end.
  _sdValue->SetSilently(ShareOf(_value, _valueMax));
  _input->SetText(std::to_string(_value));
  _plus->Allow(_value < most);
  _minus->Allow(_value > 0);
  _btnAdd->SetEnabled(most > 0);
}

void PanelTransportAddGoodsItem::OnSliderChange() {
  SliderValueChange(static_cast<int32_t>(double{_sdValue->Value()} * _valueMax));
}

void PanelTransportAddGoodsItem::OnFocus(bool hasFocus) {
  if (hasFocus) return _input->SetText("");
  OnSubmit();
}

// Text that is no number, or a field left empty, falls back to the current count.
void PanelTransportAddGoodsItem::OnSubmit() { SliderValueChange(ParseOr<int32_t>(_input->Text(), _value)); }

void PanelTransportAddGoodsItem::OnConfirm() {
  // Comes before `_value` is read, since losing the focus takes over what was typed.
  _input->SetFocus(false);
  if (_value < 1) return;
  if (!_helper->ValidateWeight(_value * _loadFactor))
    return UIManager::ShowErrorMessage(Localization::Get("TRANS_ADD_ERROR_OVERFLOW"));
  _helper->AddItem(Index(), _value);
}

}  // namespace kx
