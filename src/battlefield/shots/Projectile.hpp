#pragma once

#include "app/kx.hpp"

namespace kx {

/// What comes down somewhere and leaves a blast or a splash. Whether it seems to hit is chance: the server alone knows.
class Projectile : public Component {
  COMPONENT_CLASS(Projectile);

 public:
  static bool MissesByChance();
  /// Also off a coast and on a river, where no crater must be left.
  static bool IsOnWater(const Vec3& logicPos);

 protected:
  /// A template, or none. A miss that has no effect of its own looks like a hit.
  const Ref<Object>& ImpactEffect(bool isAtSea, bool isMiss) const;

 private:
  Ref<Object> _groundHit, _groundMiss, _seaHit, _seaMiss;
};

}  // namespace kx
