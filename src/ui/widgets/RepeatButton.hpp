#pragma once

#include "app/kx.hpp"
#include "base/delegate.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A plus or minus button: one step when it is pressed, and after a second more of them for as long as it is held.
///
///     <IconButton icon="plus" class="RepeatButton" press="OnPress" field="_plus"/>
///
///     _plus->onStep.Add(this, &Self::OnAdd);
class RepeatButton : public Component {
  COMPONENT_CLASS(RepeatButton);

 public:
  Event<> onStep;

  /// A button that is switched off stops stepping.
  void Allow(bool isAllowed);

 private:
  void OnPress(bool isDown);
  Task Repeat();

  int _framesApart = 1;
};

}  // namespace kx
