#include "battlefield/effects/Billboard3D.hpp"

#include "battlefield/camera/TerrainCamera.hpp"

namespace kx {

COMPONENT(Billboard3D) { Bind<&Self::_layerScale>(type); }

void Billboard3D::Start() {
  const auto camera = TerrainCamera::Instance();
  _cameraTrans = camera ? &camera->GetObject() : World::Current().FindTagged("MainCamera");
}

void Billboard3D::Frame() {
  constexpr float EASING = 6;  // the part of the gap that a frame closes, for each second it lasts
  if (!_cameraTrans) return SetEnabled(false);
  Object& self = GetObject();
  self.SetForward(-_cameraTrans->Forward());
  const size_t layer = TerrainCamera::Instance() ? TerrainCamera::Instance()->LayerIndex() : 0;
  if (layer >= _layerScale.size()) return;
  const float part = std::min(World::Current().FrameTime() * EASING, 1.0f);
  self.SetScale(Lerp(self.Scale(), Vec3{1, 1, 1} * _layerScale[layer], part));
}

}  // namespace kx
