#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks for two coordinates, to be typed on a keyboard.
class PanelPositionInput : public Component {
  COMPONENT_CLASS(PanelPositionInput);

 public:
  /// It gets the numbers as they were typed: `UIManager::UIPosToLogicPos` makes logic units of them.
  void SetAction(Callback<int32_t, int32_t> gotoAction) { _gotoAction = std::move(gotoAction); }

 private:
  void OnGotoClick();
  void OnClose();

  Ref<TextInput> _lbX, _lbY;
  Callback<int32_t, int32_t> _gotoAction;
};

}  // namespace kx
