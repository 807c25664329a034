/*
 * Shows a hand that moves to and fro beside a target. The sprite stays off from Wake until `play`
 * has set the angles and the path, so it doesn't appear in a wrong place. Callers can get a
 * fitting side from SideFor first.
 */
#include "mission/trips/panel_HandMotion.hpp"

#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"

namespace kx {

COMPONENT(panel_HandMotion) {}

void panel_HandMotion::Wake() { GetObject().Get<SpriteWidget>()->SetEnabled(false); }

// The hand goes to the side with more room: a target at (0.9, 0.1), low and far right, gives
// TopLeft, and one in the middle gives BottomRight.
panel_HandMotion::EGuide_Motion panel_HandMotion::SideFor(Vec2 viewport) {
  using enum EGuide_Motion;
  const bool isAtRightEdge = viewport.x > 0.75f;
  if (viewport.y < 0.25f) return isAtRightEdge ? TopLeft : TopRight;
  return isAtRightEdge ? BottomLeft : BottomRight;
}

void panel_HandMotion::play(EGuide_Motion side) {
  struct Pose {
    Vec3 angles, from, to;
  };
  // In the order of EGuide_Motion, whose value is the index here; a new side needs its row at the
  // same place.
  constexpr Pose POSES[] = {{{0, 180, 0}, {-45, -45, 0}, {-85, -85, 0}},
                            {{0, 0, 0}, {45, -45, 0}, {80, -80, 0}},
                            {{0, 180, 90}, {-42, 42, 0}, {-88, 88, 0}},
                            {{0, 0, 90}, {42, 42, 0}, {88, 88, 0}}};
  const auto index = static_cast<size_t>(side);
  if (index >= std::size(POSES)) return Log::Error("please provide correct motion");
  GetObject().SetEulerAngles(POSES[index].angles);
  SetPosition(POSES[index].from, POSES[index].to);
  GetObject().Get<SpriteWidget>()->SetEnabled(true);
}

void panel_HandMotion::SetPosition(const Vec3& vfrom, const Vec3& vto) {
  // The same tween is used again for each side, so a second call changes its ends and adds no
  // rival tween.
  const auto tween = GetObject().GetOrAdd<TweenPosition>();
  tween->from = vfrom;
  tween->to = vto;
  tween->loop = Loop::Repeat;
  tween->duration = 1;
  // Away fast, a rest at the far end, and back slowly.
  tween->keys = {{0, 0},        {0.125f, 0.227f}, {0.25f, 0.563f}, {0.375f, 0.867f}, {0.5f, 1}, {0.625f, 0.844f},
                 {0.75f, 0.5f}, {0.875f, 0.156f}, {1, 0}};
}

}  // namespace kx
