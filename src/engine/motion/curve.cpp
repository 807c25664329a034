/*
 * Turns the part of the time that has passed into the part of the way, by one formula for each
 * curve.
 */
#include "engine/motion/curve.hpp"

#include <cmath>

namespace engine {

float Ease(Curve curve, float t) {
  switch (curve) {
    case Curve::Linear:
      return t;
    case Curve::QuadIn:
      return t * t;
    case Curve::QuadOut:
      return t * (2 - t);
    case Curve::QuadInOut:
      return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
    case Curve::QuartInOut:
      return t < 0.5f ? 8 * std::pow(t, 4.0f) : 1 - 8 * std::pow(1 - t, 4.0f);
    case Curve::BackOut: {
      constexpr float OVERSHOOT = 1.70158f;
      const float left = t - 1;
      // With left going from -1 to 0 this goes from 0 to 1, by way of about 1.1.
      return 1 + left * left * ((OVERSHOOT + 1) * left + OVERSHOOT);
    }
  }
  return t;
}

}  // namespace engine
