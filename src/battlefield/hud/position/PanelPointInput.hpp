#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

enum class InputKeyboardKey { Key1, Key2, Key3, Key4, Key5, Key6, Key7, Key8, Key9, Key0, Delete, Switch };

/// A key pad for the coordinates of a place to go to.
///
///     OpenPopup<PanelPointInput>({.panel = "panelPointInput"})->SetAction(&PanelPosition::OnGoto);
class PanelPointInput : public Component {
  COMPONENT_CLASS(PanelPointInput);

 public:
  /// It gets logic units.
  void SetAction(Callback<int32_t, int32_t> gotoAction) { _gotoAction = std::move(gotoAction); }
  void OnKeyboardClick(InputKeyboardKey key);
  void SwitchInputTarget() { (_xToggle->IsOn() ? _yToggle : _xToggle)->Set(true); }
  /// What the keys type into, if anything.
  Ref<Label> CurInput() const { return _xToggle->IsOn() ? _xLabel : _yToggle->IsOn() ? _yLabel : nullptr; }

 private:
  void OnGoBtnClick();
  void OnClose();

  Ref<Label> _xLabel, _yLabel;
  Ref<Toggle> _xToggle, _yToggle;
  Callback<int32_t, int32_t> _gotoAction;
};

/// One key of the pad.
class PanelPointInput_Key : public Component {
  COMPONENT_CLASS(PanelPointInput_Key);

 private:
  void OnClick() { GetObject().Above<PanelPointInput>()->OnKeyboardClick(static_cast<InputKeyboardKey>(_key)); }

  int32_t _key = 0;  ///< an `InputKeyboardKey`
};

}  // namespace kx
