#include "tech/PanelTechAndPolicy.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelTechAndPolicy) {}

Ref<PanelTechAndPolicy> PanelTechAndPolicy::OpenUI(TabType uitype, Callback<> callback, int32_t techid) {
  const auto panel = OpenPopup<PanelTechAndPolicy>();
  panel->_curTab = uitype;
  panel->_callback = std::move(callback);
  panel->_techId = techid;
  return panel;
}

}  // namespace kx
