/*
 * Loops a picture of a hand that presses, holds and then drags out a box. ProcessFill plays four
 * phases through Animate, and each phase sets its look from the share it is given alone, so a
 * single call puts it at its beginning.
 */
#include "mission/guide/GuideBoxPick.hpp"

namespace kx {

COMPONENT(GuideBoxPick) { Bind<&Self::_spCircle, &Self::_spBox, &Self::_hand>(type); }

void GuideBoxPick::Shown() {
  _sizeBox = {200, 200};
  Run(ProcessFill());
}

Task GuideBoxPick::ProcessFill() {
  while (true) {
    // Takes back what the last round left: the drawn box, the faded and widened circle, and its
    // filling.
    Pull(0);
    Release(0);
    Press(0);
    co_await Animate(0.3f, &Self::Lower);
    co_await Animate(1, &Self::Press);
    co_await Animate(0.3f, &Self::Release);
    co_await Animate(1, &Self::Pull);
  }
}

Task GuideBoxPick::Animate(float seconds, void (GuideBoxPick::*show)(float)) {
  // The loop ends before the share reaches 1, so the call after it sets the exact end. With 0.3
  // seconds and frames of 0.2, the shares are 0, 0.67 and 1.
  for (float passed = 0; passed < seconds; passed += World::Current().FrameTime()) {
    (this->*show)(passed / seconds);
    co_await NextFrame();
  }
  (this->*show)(1);
}

void GuideBoxPick::Lower(float part) { _hand->SetEulerAngles({0, 0, -15 * (1 - part)}); }

void GuideBoxPick::Release(float part) {
  _spCircle->GetObject().SetScale({1 + part, 1 + part, 1});
  _spCircle->SetAlpha(1 - part);
}

void GuideBoxPick::Pull(float part) {
  const Vec2 size = _sizeBox * part;
  // The box grows to the right and down from its corner, and y points up. Half of 200 by 200 puts
  // the hand at 100, -100 and the middle of the box at 50, -50.
  _hand->SetPosition({size.x, -size.y, 0});
  _spBox->SetAlpha(part > 0 ? 1 : 0);
  _spBox->SetSize(size);
  _spBox->GetObject().SetPosition({size.x / 2, -size.y / 2, 0});
}

}  // namespace kx
