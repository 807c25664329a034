/*
 * Passes every change of the count through Show, which sets the slider, text and buttons and
 * raises onChange. Slider, typing and buttons get there by way of Choose, which clamps the count;
 * Offer replaces the range and takes its count as given.
 */
#include "troops/CountPicker.hpp"

#include "base/numbers.hpp"
#include "ui/widgets/RepeatButton.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(CountPicker) {
  Bind<&Self::_slider, &Self::_input, &Self::_plus, &Self::_minus, &Self::OnSliderDrag, &Self::OnTyping,
       &Self::OnFocus>(type);
}

void CountPicker::Wake() {
  _plus->onStep.Add(this, &Self::OnAdd);
  _minus->onStep.Add(this, &Self::OnSub);
}

void CountPicker::Offer(const Range& range) {
  _range = range;
  _slider->SetEnabled(range.most > 0);
  _input->SetEnabled(range.most > 0);
  Show();
}

void CountPicker::Choose(int32_t count) {
  // std::clamp needs an upper bound of at least 1 here.
  if (_range.most > 0) _range.count = std::clamp(count, 1, _range.most);
  Show();
}

/// Doesn't touch the text while the player is typing.
void CountPicker::Show() {
  _slider->SetSilently(_range.most > 0 ? ShareOf(Count(), _range.scale) : 0);
  if (!_input->HasFocus()) _input->SetText(std::to_string(Count()));
  _plus->Allow(Count() < _range.most);
  _minus->Allow(Count() > 1);
  onChange();
}

void CountPicker::OnSliderDrag() {
  const float count = _slider->Value() * static_cast<float>(_range.scale);
  // Focus goes first, since Show leaves a focused field's text alone.
  _input->SetFocus(false);
  // Half of a scale of 5 is 2.5, which becomes 3 with takesHalfUp and 2 without.
  Choose(static_cast<int32_t>(_range.takesHalfUp ? RoundByHalf(count) : RoundHalfToEven(count)));
}

void CountPicker::OnTyping() {
  if (_input->HasFocus() && !_input->Text().empty()) Choose(std::atoi(_input->Text().c_str()));
}

void CountPicker::OnFocus(bool hasFocus) { _input->SetText(hasFocus ? "" : std::to_string(Count())); }

void CountPicker::Step(int32_t step) {
  _input->SetFocus(false);
  Choose(Count() + step);
}

}  // namespace kx
