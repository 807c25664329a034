/*
 * Advances an angle that is shared within the world, wraps it at 360 degrees and writes it negated
 * as the object's z rotation.
 */
#include "ui/effects/WaitingAnimation.hpp"

#include <cmath>

namespace kx {

COMPONENT(WaitingAnimation) { Bind<&Self::speed>(type); }

void WaitingAnimation::Frame() {
  _angle = std::fmod(_angle + World::Current().FrameTime() * static_cast<float>(speed), 360.0f);
  GetObject().SetEulerAngles({0, 0, -_angle});
}

}  // namespace kx
