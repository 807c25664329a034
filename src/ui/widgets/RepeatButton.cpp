/*
 * Steps once on a press and then from a coroutine, which a release or `Allow(false)` ends.
 */
#include "ui/widgets/RepeatButton.hpp"

namespace kx {

COMPONENT(RepeatButton) { Bind<&Self::_framesApart, &Self::OnPress>(type); }

void RepeatButton::Allow(bool isAllowed) {
  GetObject().Get<Button>()->SetEnabled(isAllowed);
  if (!isAllowed) StopTasks();
}

void RepeatButton::OnPress(bool isDown) {
  StopTasks();
  if (!isDown) return;
  // Started before the first step, so that a listener calling `Allow(false)` stops it too.
  Run(Repeat());
  onStep();
}

Task RepeatButton::Repeat() {
  co_await Seconds(1);
  while (true) {
    for (int frame = 0; frame < _framesApart; ++frame) co_await NextFrame();
    onStep();
  }
}

}  // namespace kx
