#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Switches of developers over every screen, hidden until Left Alt and D.
class PanelDebugInfo : public SceneSingleton<PanelDebugInfo> {
  COMPONENT_CLASS(PanelDebugInfo);

 public:
  static void Create();

  /// Whether a switch is on. They last across starts.
  static bool GetValue(const std::string& key);
  void SwitchPanel();

  /// What a switch does in every frame while it is on: others put it in here by the switch's key. The result stands in
  /// the corner of the screen.
  static inline auto& Updates = PerWorld<std::map<std::string, std::function<std::string()>>>();

 private:
  void Wake() override;
  void Frame() override;
  void OnToggleChange(Ref<Object> toggle);
  void OnBtnClick(Ref<Object> button);

  Ref<Object> _goDebug;
  Ref<Object> btn_Switch;  ///< does the same as Left Alt and D, for those without a keyboard
  Ref<Label> _lbl_info;
  Ref<Object> _togItem, _btnItem;
  Ref<Grid> grid, grid1;
  std::vector<std::string> _options, _btnNames;
  std::map<std::string, bool> _values;
};

}  // namespace kx
