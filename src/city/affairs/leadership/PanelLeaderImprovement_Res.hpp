#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelLeaderImprovement;
class RepeatButton;

/// Where the player says how much of one resource goes into the study: by slider, by keys or by typing. It is the piece
/// `StudyResource`.
class PanelLeaderImprovement_Res : public Component {
  COMPONENT_CLASS(PanelLeaderImprovement_Res);

 public:
  int32_t _resId = 0;

  /// Begins anew with nothing chosen.
  void SetData(int32_t ownNum);

 private:
  void Wake() override;
  Ref<PanelLeaderImprovement> Window() const;
  void SetValue(int32_t selectNum);
  void OnSliderValueChange();
  void OnFocus(bool hasFocus);
  void OnInputBtnClick();
  void OnAdd();
  void OnSub();

  Ref<SpriteWidget> _resIcon;
  Ref<Label> _resValueLabel;
  Ref<Slider> _resSlider;
  Ref<TextInput> _input;
  Ref<RepeatButton> _plus, _minus;
  int32_t _ownNum = 0;
};

}  // namespace kx
