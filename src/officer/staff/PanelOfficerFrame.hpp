#pragma once

#include "app/kx.hpp"

namespace kx {

class PanelOfficerModify;
class TabStrip;

/// The window of the officers for hire. In a battle a second tab chooses those in use; in the lobby the role's
/// commanders stand at its foot.
class PanelOfficerFrame : public Component {
  COMPONENT_CLASS(PanelOfficerFrame);

 public:
  static void Open();

 private:
  void Wake() override;
  void OnTabToggleChanged(int tab);
  void ToggleStore();
  void OnClose();

  Ref<TabStrip> _tabs;
  Ref<PanelOfficerModify> _modify;
  Ref<Object> _store, _commanders;
  static inline auto& _lastTabIndex = PerWorld<int>();
};

}  // namespace kx
