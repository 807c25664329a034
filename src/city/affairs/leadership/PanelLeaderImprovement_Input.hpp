#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks for the amount of a resource that goes into the study of leadership.
class PanelLeaderImprovement_Input : public Component {
  COMPONENT_CLASS(PanelLeaderImprovement_Input);

 public:
  /// `callback` gets `maxNum` at most, and 0 for an empty field. It isn't called when the player cancels.
  void Show(int32_t maxNum, Callback<int32_t> callback);

 private:
  void OnOkBtnClick();
  void OnCancelBtnClick();

  Ref<TextInput> _input;
  Ref<Label> _maxLabel;
  int32_t _maxNum = 0;
  Callback<int32_t> _callback;
};

}  // namespace kx
