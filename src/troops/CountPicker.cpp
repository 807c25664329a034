#include "troops/CountPicker.hpp"

#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(CountPicker) {
  Bind<&Self::_slider, &Self::_input, &Self::OnSliderDrag, &Self::OnTyping, &Self::OnFocus, &Self::OnAdd, &Self::OnSub,
       &Self::OnPressAdd, &Self::OnPressSub>(type);
}

void CountPicker::Offer(const Range& range) {
  _range = range;
  _slider->SetEnabled(range.most > 0);
  _input->SetEnabled(range.most > 0);
  for (const auto& button : GetObject().AllBelow<Button>(true)) button->SetEnabled(range.most > 0);
  Show();
}

void CountPicker::Choose(int32_t count) {
  if (_range.most > 0) _range.count = std::clamp(count, 1, _range.most);
  Show();
}

/// What is being typed stays as it is.
void CountPicker::Show() {
  _slider->SetSilently(_range.most > 0 ? ShareOf(Count(), _range.scale) : 0);
  if (!_input->HasFocus()) _input->SetText(std::to_string(Count()));
  onChange();
}

void CountPicker::OnSliderDrag() {
  const float count = _slider->Value() * static_cast<float>(_range.scale);
  _input->SetFocus(false);
  Choose(static_cast<int32_t>(std::nearbyint(count)));
}

void CountPicker::OnTyping() {
  if (_input->HasFocus() && !_input->Text().empty()) Choose(std::atoi(_input->Text().c_str()));
}

void CountPicker::OnFocus(bool hasFocus) { _input->SetText(hasFocus ? "" : std::to_string(Count())); }

void CountPicker::Hold(bool isDown, int32_t step) {
  _input->SetFocus(false);
  StopTasks();
  if (isDown) Run(Repeat(step));
}

Task CountPicker::Repeat(int32_t step) {
  co_await Seconds(1);
  while (true) {
    co_await NextFrame();
    Choose(Count() + step);
  }
}

}  // namespace kx
