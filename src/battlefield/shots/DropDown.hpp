#pragma once

#include "battlefield/effects/EffectPool.hpp"

namespace kx {

/// A load on a parachute. It drifts ahead and sinks, ever more slowly, from where it appears.
class DropDown : public EffectStarter {
  COMPONENT_CLASS(DropDown);

 public:
  void Play() override { StartDropdown(GetObject().WorldPosition(), GetObject().WorldRotation()); }
  void StartDropdown(Vec3 posStart, const Quaternion& rotation);

 private:
  static constexpr float DROP_PARAM = 1;    ///< the part of its way that a frame makes, for each second it lasts
  static constexpr float FRONT_PARAM = 20;  ///< how far it drifts
  static constexpr float Y_PARAM = -3;      ///< it heads below the ground, so as to reach it

  void Frame() override;

  Ref<Object> _hitEffect;
  Vec3 _posEnd;
};

}  // namespace kx
