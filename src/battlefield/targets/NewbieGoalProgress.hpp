#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The foot of both pages for newcomers: how many missions are finished, and the button that ends the battle once all
/// of them are.
class NewbieGoalProgress : public Component {
  COMPONENT_CLASS(NewbieGoalProgress);

 public:
  void Show(int32_t finished, int32_t total);

 private:
  void OnGetClick();

  Ref<Label> _curTargetNumLabel;
  Ref<Slider> _bar;
  Ref<Button> _getButton;
};

}  // namespace kx
