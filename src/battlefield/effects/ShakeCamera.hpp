#pragma once

#include "battlefield/effects/EffectPool.hpp"

namespace kx {

/// Shakes the camera as an effect appears close in front of it.
class ShakeCamera : public EffectStarter {
  COMPONENT_CLASS(ShakeCamera);

 public:
  /// From 1 at the camera down to 0 at `reach`; 0 behind it.
  static float WeightOf(const Vec3& fromCamera, float reach);
  void Play() override;
};

}  // namespace kx
