#pragma once

#include "app/kx.hpp"
#include "base/delegate.hpp"
#include "engine/ui.hpp"

namespace kx {

class RepeatButton;

/// Keeps a slider, a number field and a plus and a minus button in step. It is the piece `CountPicker`.
///
///     _count->onChange.Add(this, &Self::ShowPrice);
///     _count->Offer({.count = affordable, .most = affordable, .scale = limit});
class CountPicker : public Component {
  COMPONENT_CLASS(CountPicker);

 public:
  struct Range {
    int32_t count = 0;         ///< selected at first; the player can choose 1 or more
    int32_t most = 0;          ///< below 1, the controls are disabled
    int32_t scale = 0;         ///< the count at the slider's end, which may lie beyond `most`
    bool takesHalfUp = false;  ///< rounds a half on the slider up, instead of to the even count
  };

  Event<> onChange;  ///< `Offer` raises it, too

  void Offer(const Range& range);
  int32_t Count() const { return _range.count; }

 private:
  void Wake() override;
  void OnSliderDrag();
  void OnTyping();
  void OnFocus(bool hasFocus);
  void OnAdd() { Step(1); }
  void OnSub() { Step(-1); }
  void Step(int32_t step);
  void Choose(int32_t count);
  void Show();

  Ref<Slider> _slider;
  Ref<TextInput> _input;
  Ref<RepeatButton> _plus, _minus;
  Range _range;
};

}  // namespace kx
