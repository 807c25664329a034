#pragma once

#include "ui/UIManager.hpp"

namespace kx {

/// The role's technology and policy cards.
struct PanelTechAndPolicy {
  enum TabType { btTech, btPolicy };

  static void OpenUI(TabType tab) {
    const auto window = UIManager::AddPopupPanel(UIManager::Instance()->_anchorCenter, "Panels", "PanelTechAndPolicy", true);
    if (window) window->Send("SelectTab", {{}, tab});
  }
};

}  // namespace kx
