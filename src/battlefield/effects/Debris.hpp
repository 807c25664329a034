#pragma once

#include "app/kx.hpp"

namespace kx {

/// A loose piece of a wreck. It lies still until a blast throws it, and again where it comes down.
class Debris : public Component {
  COMPONENT_CLASS(Debris);

 public:
  /// The push falls off evenly to nothing at `radius`, and points away from a place `upModifier` below the centre.
  void AddExplosionForce(float force, const Vec3& centre, float radius, float upModifier);

 private:
  void Wake() override { SetEnabled(false); }
  void Frame() override;

  float _mass = 1;
  Vec3 _velocity;
  float _groundHeight = 0;
};

}  // namespace kx
