#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A figure of a weapon as three bars over each other: the most that it can reach, what the next level brings, and what
/// it is.
class vok_slider : public Component {
  COMPONENT_CLASS(vok_slider);

 public:
  /// `maxPower` fills the whole length.
  void Init(int32_t maxPower, int32_t maxNum, int32_t currentNum, int32_t del);
  /// Grows by what it has promised, and then promises `del` more.
  void GrowLevel(int32_t del);
  void hidedeltaSlider() { _delta->GetObject().SetActive(false); }

 private:
  void Draw();
  Task Grow();

  Ref<Slider> _Background, _delta, _Foreground;
  int32_t _MaxPower = 1000, _MaxNum = 0, _CurrentNum = 0, _Del = 0;
};

}  // namespace kx
