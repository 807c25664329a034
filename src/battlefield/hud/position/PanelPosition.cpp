/*
 * Shows the camera's target as coordinates and moves the camera to a given place.
 */
#include "battlefield/hud/position/PanelPosition.hpp"

#include "base/format.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelPosition) { Bind<&Self::_lbX, &Self::OnGotoClick>(type); }

void PanelPosition::Late() {
  constexpr int32_t CHECK_RATE = 20;
  const auto camera = TerrainCamera::Instance();
  if (!camera || camera->Swiping()) return;
  const Vec3 target = camera->TargetLogicPos();
  // The counter rises only when the target equals the last one, as || stops at a difference.
  // Counts 1 to 20 return; the 21st writes the label and starts over.
  if (std::exchange(_tempPos, target) != target || ++_samePosTime <= CHECK_RATE) return;
  _samePosTime = 0;
  _lbX->SetText(Format("X{0} Y{1}", UIManager::LogicPosToUIPos(target.x), UIManager::LogicPosToUIPos(target.z)));
}

void PanelPosition::OnGotoClick() { SitutationManager::ShowPanel(); }

void PanelPosition::OnGoto(int32_t x, int32_t y) {
  TerrainCamera::Instance()->LookAtLogicPos({static_cast<float>(x), 0, static_cast<float>(y)});
}

}  // namespace kx
