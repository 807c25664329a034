#pragma once

#include "ui/OpenPopup.hpp"

namespace kx {

/// The role's technology and policy cards.
struct PanelTechAndPolicy {
  enum TabType { btTech, btPolicy };

  static void OpenUI(TabType tab) {
    const auto window = OpenPopup("PanelTechAndPolicy");
    if (window) window->Send("SelectTab", {{}, tab});
  }
};

}  // namespace kx
