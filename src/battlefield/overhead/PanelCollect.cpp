/*
 * Shows a number at a fixed place, and derives both its rise and its fading from one decaying
 * exponential.
 */
#include "battlefield/overhead/PanelCollect.hpp"

namespace kx {

COMPONENT(PanelCollect) { Bind<&Self::_lbVal>(type); }

void PanelCollect::SetData(int32_t val, const Vec3& pos) {
  _lbVal->SetText(std::to_string(val));
  StandAt(pos);
}

void PanelCollect::Animate(float age) {
  constexpr float UP_DISTENCE = 30, FAINTEST = 0.1f;
  const float left = std::exp(-age);  // of its way
  // Doubled, so it stays opaque until half the way is left, at an age of about 0.7; it falls below
  // 0.1 at about 3.
  const float alpha = std::min(1.f, 2 * left);
  _lift = UP_DISTENCE * (1 - left);
  SetAlpha(alpha);
  if (alpha < FAINTEST) GetObject().Destroy();
}

}  // namespace kx
