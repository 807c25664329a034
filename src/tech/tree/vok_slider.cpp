/*
 * Draws a figure as three overlaid bars and animates its growth. Init sets the numbers and draws
 * them at once, while GrowLevel starts from the numbers it has and lets the bars run up to the new
 * ones.
 */
#include "tech/tree/vok_slider.hpp"

#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(vok_slider) { Bind<&Self::_Background, &Self::_delta, &Self::_Foreground>(type); }

void vok_slider::Init(int32_t maxPower, int32_t maxNum, int32_t currentNum, int32_t del) {
  _MaxPower = maxPower;
  _MaxNum = maxNum;
  _CurrentNum = currentNum;
  _Del = del;
  Draw();
}

void vok_slider::Draw() {
  StopTasks();
  _Background->SetValue(ShareOf(_MaxNum, _MaxPower));
  _Foreground->SetValue(ShareOf(_CurrentNum, _MaxPower));
  _delta->SetValue(ShareOf(_CurrentNum + _Del, _MaxPower));
  _delta->GetObject().SetActive(_Del != 0);
}

void vok_slider::GrowLevel(int32_t del) {
  // Stops a growth still under way and puts the bars at the old numbers, so it must come before
  // they change.
  Draw();
  // With 50 shown and 5 promised, GrowLevel(6) makes it 55 with 6 promised.
  _CurrentNum += std::exchange(_Del, del);
  Run(Grow());
}

Task vok_slider::Grow() {
  constexpr float NEAR_ENOUGH = 0.002f, SHARE_A_SECOND = 1;
  const std::pair<Ref<Slider>, float> stages[] = {{_Foreground, ShareOf(_CurrentNum, _MaxPower)},
                                                  {_delta, ShareOf(_CurrentNum + _Del, _MaxPower)}};
  for (const auto& [bar, goal] : stages) {
    // Each frame covers only a share of what is left, so the loop stops close to the goal and the
    // bar is then set to it exactly. The second bar waits for the first.
    while (goal - bar->Value() > NEAR_ENOUGH) {
      co_await NextFrame();
      bar->SetValue(std::lerp(bar->Value(), goal, std::min(1.0f, World::Current().FrameTime() * SHARE_A_SECOND)));
    }
    bar->SetValue(goal);
  }
  if (_Del == 0) hidedeltaSlider();
}

}  // namespace kx
