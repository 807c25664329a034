/*
 * Holds a screen mark above a map object in every frame that has a camera, staying at the object's
 * last known position once that is gone, until its own tween finishes and destroys it.
 */
#include "battlefield/news/PanelSceneWinPoint.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "engine/motion/tween.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelSceneWinPoint) {}

void PanelSceneWinPoint::Wake() { GetObject().Below<Tween>()->onFinished.Add(this, &Self::OnTweenFinished); }

void PanelSceneWinPoint::Frame() {
  constexpr float HEADUP = 30;  // pixels
  if (_target) _lastPos = _target->WorldPosition();
  const auto camera = TerrainCamera::Instance();
  if (!camera) return;
  const Vec3 pixels = camera->WorldPosToScreen(_lastPos);
  GetObject().SetPosition(Vec3{pixels.x, pixels.y + HEADUP, 0} * UIManager::VexoScale());
}

}  // namespace kx
