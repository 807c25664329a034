/*
 * Lets an object glide towards a point ahead of it and below the ground, and swaps it for its
 * effect once it is under height 0.
 */
#include "battlefield/shots/DropDown.hpp"

#include <algorithm>

namespace kx {

COMPONENT(DropDown) { BindOptional<&Self::_hitEffect>(type); }

void DropDown::StartDropdown(Vec3 posStart, const Quaternion& rotation) {
  _posEnd = posStart + rotation * Vec3{0, 0, FRONT_PARAM};
  _posEnd.y = Y_PARAM;
  GetObject().SetWorldPosition(posStart);
}

void DropDown::Frame() {
  // A frame of 0.02 seconds covers 2% of what is left. From a height of 30 the ground is reached
  // after about 2.4 seconds. The cap keeps a very long frame from overshooting the end.
  const float part = std::min(World::Current().FrameTime() * DROP_PARAM, 1.0f);
  const Vec3 place = Lerp(GetObject().WorldPosition(), _posEnd, part);
  GetObject().SetWorldPosition(place);
  if (place.y >= 0) return;
  EffectPool::Spawn(_hitEffect, place);
  EffectPool::Release(GetObject());
}

}  // namespace kx
