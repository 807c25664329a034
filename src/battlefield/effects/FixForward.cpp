/*
 * Restores the set direction late in the frame, but only when the facing is off by more than about
 * 0.001.
 */
#include "battlefield/effects/FixForward.hpp"

#include "battlefield/actors/bearing.hpp"

namespace kx {

COMPONENT(FixForward) {}

void FixForward::Late() {
  constexpr float UNTURNED = 1e-6f;
  if (SqrLength(GetObject().Forward() - _forward) > UNTURNED) GetObject().SetForward(_forward);
}

}  // namespace kx
