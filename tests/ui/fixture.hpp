#pragma once

#include "resources/Localization.hpp"
#include "tests/engine/ui/fixture.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// A scene with nothing but the panel manager, touched like the real one.
struct PanelTest : engine::UiTest {
  PanelTest() { Frame(); }

  /// The depths of all panels of a popup, in tree order.
  static std::vector<int> Depths(const Ref<Object>& popup) {
    std::vector<int> depths;
    for (auto& panel : popup->AllBelow<Panel>(true)) depths.push_back(panel->depth);
    return depths;
  }
  /// Makes a template from a text and opens it.
  Ref<Object> OpenText(const std::string& xml, bool isDimming, bool popup = true) {
    const auto panel = world.Service<Templates>().Read(xml, "panel");
    return UIManager::AddPopPanelInner(ui->_anchorCenter, panel, isDimming, popup);
  }
  /// The button with that text, wherever it is shown.
  Ref<Object> ButtonNamed(const std::string& text) {
    for (auto& label : world.All<Label>()) {
      if (label->Text() == text) {
        if (const auto button = label->GetObject().Above<Button>()) return &button->GetObject();
      }
    }
    ADD_FAILURE() << "no button says " << text;
    return {};
  }

  Ref<UIManager> ui = UIManager::Create();
};

}  // namespace kx
