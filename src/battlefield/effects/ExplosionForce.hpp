#pragma once

#include "battlefield/effects/EffectPool.hpp"

namespace kx {

/// Throws the `Debris` of its object's parent apart.
class ExplosionForce : public EffectStarter {
  COMPONENT_CLASS(ExplosionForce);

 public:
  void Play() override;

 private:
  float _randomRadius = 0;  ///< by which the centre may be off along x and z
  float _force = 0, _radius = 0, _upModifier = 0;
};

}  // namespace kx
