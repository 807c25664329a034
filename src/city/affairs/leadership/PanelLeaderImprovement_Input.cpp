/*
 * Takes a typed amount for one resource and hands it to the callback given to Show, then closes.
 */
#include "city/affairs/leadership/PanelLeaderImprovement_Input.hpp"

#include "base/text.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelLeaderImprovement_Input) {
  Bind<&Self::_input, &Self::_maxLabel, &Self::OnOkBtnClick, &Self::OnCancelBtnClick>(type);
}

void PanelLeaderImprovement_Input::Show(int32_t maxNum, Callback<int32_t> callback) {
  _maxNum = maxNum;
  _callback = std::move(callback);
  _maxLabel->SetText("/" + ToText(maxNum));
  _input->SetFocus(true);
}

void PanelLeaderImprovement_Input::OnOkBtnClick() {
  // Text that isn't a number counts as 0. Just the upper bound is applied here; the resource
  // control clamps negative amounts itself.
  _callback(std::min(ParseOr<int32_t>(_input->Text(), 0), _maxNum));
  ClosePopup(this);
}

void PanelLeaderImprovement_Input::OnCancelBtnClick() { ClosePopup(this); }

}  // namespace kx
