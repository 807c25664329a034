#pragma once

#include "battlefield/shots/Projectile.hpp"

namespace kx {

/// A shell of a staged skirmish: it flies in an arc over the ground, and comes down silently on its target.
class SimBullet : public Projectile {
  COMPONENT_CLASS(SimBullet);

 public:
  /// Places in the world.
  void Fly(const Vec3& startPos, const Vec3& targetPos, bool targetInSea);

 private:
  void Wake() override { SetEnabled(false); }
  void Late() override;
  void Land();

  float _heightRate = 0.15f;  ///< the top of its arc, as a part of the distance
  float _speed = 64;
  Ref<Object> _groundLight;  ///< goes along on the ground; may be none

  Vec3 _startPos, _targetPos;
  bool _targetInSea = false;
  float _flyTime = 0;
};

}  // namespace kx
