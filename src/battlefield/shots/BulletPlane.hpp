#pragma once

#include "app/kx.hpp"

namespace kx {

/// A burst of an aircraft's guns. It keeps the aircraft's heading, and sinks or climbs to the height of its target.
class BulletPlane : public Component {
  COMPONENT_CLASS(BulletPlane);

 public:
  /// From where it stands.
  void Fly(const Vec3& logicTargetPos);

 private:
  void Frame() override;

  float _speed = 64;
  float _lifeTime = 1;  ///< seconds, of one that misses
  Ref<Object> _HitEffect;

  Vec3 _currentLogicPos, _velocity;
  bool _hit = false;
  double _endTime = 0;
};

}  // namespace kx
