/*
 * Places a panel beside a point, towards the middle of the screen, and keeps it inside the edges.
 */
#include "ui/widgets/StandBeside.hpp"

namespace kx {

void StandBeside(const Ref<Widget>& panel, const Vec3& worldPosition) {
  constexpr float Distance = 36, Edge = 8;
  const Vec2 half = panel->Measure({Unlimited, Unlimited}) / 2;  // what it will have in the next picture
  const float width = World::Current().Service<Screen>().Width() / 2, height = Screen::HEIGHT / 2;
  Vec3 place = worldPosition;
  place.x += place.x > 0 ? -half.x - Distance : half.x + Distance;
  place.y += place.y > 0 ? -half.y : half.y;
  // For a panel wider than the screen both limits become 0, which centres it and keeps the lower
  // limit from exceeding the upper.
  place.x = std::clamp(place.x, std::min(0.0f, half.x + Edge - width), std::max(0.0f, width - half.x - Edge));
  place.y = std::clamp(place.y, std::min(0.0f, half.y + Edge - height), std::max(0.0f, height - half.y - Edge));
  panel->GetObject().SetWorldPosition(place);
}

}  // namespace kx
