#include "mission/guide/PanelMissionGuide.hpp"

#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelMissionGuide) {}

Ref<PanelMissionGuide> PanelMissionGuide::Open() {
  const auto root = UIManager::AddFlatPanel(UIManager::Instance()->_anchorLeftBottom, "Panels", "panelMissionGuide");
  return root ? root->GetOrAdd<PanelMissionGuide>() : Ref<PanelMissionGuide>();
}

}  // namespace kx
