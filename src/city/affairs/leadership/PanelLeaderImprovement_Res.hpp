#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelLeaderImprovement;

/// Where the player says how much of one resource goes into the study: by slider, by keys or by typing. It is the piece
/// `StudyResource`.
class PanelLeaderImprovement_Res : public Component {
  COMPONENT_CLASS(PanelLeaderImprovement_Res);

 public:
  int32_t _resId = 0;

  /// Begins anew with nothing chosen.
  void SetData(int32_t ownNum);

 private:
  void Frame() override;
  Ref<PanelLeaderImprovement> Window() const;
  void SetValue(int32_t selectNum);
  void OnSliderValueChange();
  void OnSubmit();
  void OnSub(Ref<Object>, bool isDown) { Press(isDown, false); }
  void OnAdd(Ref<Object>, bool isDown) { Press(isDown, true); }
  void Press(bool isDown, bool isAdd);
  void Step();

  Ref<SpriteWidget> _resIcon;
  Ref<Label> _resValueLabel;
  Ref<Slider> _resSlider;
  Ref<TextInput> _input;
  int32_t _ownNum = 0;
  bool _isPressing = false, _isAdd = false;
  double _pressTime = 0;
};

}  // namespace kx
