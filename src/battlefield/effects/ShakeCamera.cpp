/*
 * Weighs how near the effect is in front of the camera and shakes it by that much, but not in the
 * far layers.
 */
#include "battlefield/effects/ShakeCamera.hpp"

#include "battlefield/actors/zoom.hpp"

namespace kx {

COMPONENT(ShakeCamera) {}

float ShakeCamera::WeightOf(const Vec3& fromCamera, float reach) {
  constexpr float SIDEWAYS_SHARE = 0.3f;
  // Depth is measured along the world's z. At x 10 and z 20 the distance is 23, so a reach of 46
  // gives a weight of 0.5.
  const float distance = fromCamera.z + std::fabs(fromCamera.x) * SIDEWAYS_SHARE;
  return fromCamera.z > 0 && distance < reach ? 1 - distance / reach : 0;
}

void ShakeCamera::Play() {
  const auto camera = TerrainCamera::Instance();
  if (!camera || IsFarLayer()) return;
  const float weight = WeightOf(GetObject().WorldPosition() - camera->GetObject().WorldPosition(),
                                2 * camera->Layers().at(ZoomLayerIndex())._disMin);
  if (weight > 0) camera->Shake(weight);
}

}  // namespace kx
