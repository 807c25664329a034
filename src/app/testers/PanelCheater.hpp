#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The testers' console: what this build and device are, the switches, and a line for commands.
class PanelCheater : public Component {
  COMPONENT_CLASS(PanelCheater);

 private:
  void Wake() override;
  static std::string DebugInfo();

  void OnToggleChange(Ref<Object> row);
  void OnBtnRelogin();
  void OnBtnCopyInfo();
  void OnBtnUpload();
  void OnBtnClose() { GetObject().Destroy(); }
  void OnBtnDebug();
  void OnCheatCodeSubmit();
  /// Shows where a notch would be.
  static void iPhoneX(bool isOn);

  Ref<Label> _lbl_debuginfo;
  Ref<Object> _togItem;
  Ref<Grid> grid;
  Ref<TextInput> _input;
  std::vector<std::string> _options;  ///< keys of the switches

  static inline Ref<Object> _go_iphoneX;
};

}  // namespace kx
