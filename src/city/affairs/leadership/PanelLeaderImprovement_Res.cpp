/*
 * Lets the player set the amount of one resource. Slider, keys, text field and popup all end in
 * SetValue, which asks the window how much the study takes and shows that answer, not the request.
 * So the display can't drift from the study's choice.
 */
#include "city/affairs/leadership/PanelLeaderImprovement_Res.hpp"

#include "city/affairs/leadership/PanelLeaderImprovement.hpp"
#include "city/affairs/leadership/PanelLeaderImprovement_Input.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/RepeatButton.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(PanelLeaderImprovement_Res) {
  Bind<&Self::_resId, &Self::_resIcon, &Self::_resValueLabel, &Self::_resSlider, &Self::_input, &Self::_plus,
       &Self::_minus, &Self::OnSliderValueChange, &Self::OnFocus, &Self::OnInputBtnClick>(type);
}

void PanelLeaderImprovement_Res::Wake() {
  _plus->onStep.Add(this, &Self::OnAdd);
  _minus->onStep.Add(this, &Self::OnSub);
}

Ref<PanelLeaderImprovement> PanelLeaderImprovement_Res::Window() const {
  return GetObject().Above<PanelLeaderImprovement>(true);
}

void PanelLeaderImprovement_Res::SetData(int32_t ownNum) {
  if (const path::Goods* goods = GoodsManager::GetGoods(_resId)) _resIcon->SetSprite(goods->icon.Get() + "_s");
  _ownNum = std::max(0, ownNum);
  SetValue(0);
}

void PanelLeaderImprovement_Res::SetValue(int32_t selectNum) {
  // The result can be below the request, as when the study needs less to be complete.
  const int32_t chosen = Window()->Choose(_resId, std::clamp(selectNum, 0, _ownNum));
  // Set silently, since a reported change would come back through OnSliderValueChange and choose
  // again.
  _resSlider->SetSilently(ShareOf(chosen, _ownNum));
  _resValueLabel->SetText(
      Format("{0}/{1}", UIManager::ChangeNumToFormatText(chosen), UIManager::ChangeNumToFormatText(_ownNum)));
}

void PanelLeaderImprovement_Res::OnSliderValueChange() {
  SetValue(ToInt(static_cast<double>(_ownNum) * _resSlider->Value()));
}

/// By Enter, or by a tap on something else.
void PanelLeaderImprovement_Res::OnFocus(bool hasFocus) {
  // Clearing the field after use makes a further loss of focus do nothing, so an old entry can't
  // overwrite a later choice.
  if (hasFocus || _input->Text().empty()) return;
  SetValue(ParseOr<int32_t>(_input->Text(), 0));
  _input->SetText("");
}

void PanelLeaderImprovement_Res::OnInputBtnClick() {
  OpenPopup<PanelLeaderImprovement_Input>({.isDimming = false})->Show(_ownNum, {this, &Self::SetValue});
}

void PanelLeaderImprovement_Res::OnAdd() {
  // Adding a single unit could be worth no further point and be trimmed away again, so this goes
  // straight to the amount that is.
  if (const LeaderStudy* study = Window()->Study()) SetValue(study->NextStep(_resId));
}

void PanelLeaderImprovement_Res::OnSub() {
  if (const LeaderStudy* study = Window()->Study()) SetValue(study->Chosen(_resId) - 1);
}

}  // namespace kx
