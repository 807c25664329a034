/*
 * Draws three coloured circles around each actor on top of the finished picture of one camera.
 * Wake hooks DrawActorCircle to the scenery's camera event, and the switches kept by Cheater
 * decide on each call whether anything is drawn and for which actors. The actors come from
 * functions that the battlefield puts into Selected and Exposed.
 */
#include "app/testers/GLDraw.hpp"

#include "app/testers/Cheater.hpp"
#include "engine/space/camera.hpp"
#include "engine/space/lines.hpp"
#include "engine/space/scenery.hpp"

namespace kx {
namespace {

/// Lies a unit above the actor. A spoke leads there from the actor, at another angle for each of its circles.
void DrawCircle(Lines& lines, const GLDraw::Actor& actor, int index, float radius, const Color& color) {
  constexpr int PRECISION = 120;
  // The circles start at 90, 210 and 330 degrees, so their spokes don't cover each other.
  const float start = Pi / 2 + static_cast<float>(index) * 2 * Pi / 3;
  Vec3 previous = actor.position;
  // The last step repeats the first angle, which closes the circle.
  for (int i = 0; i <= PRECISION; ++i) {
    const float angle = start + static_cast<float>(i) * 2 * Pi / PRECISION;
    const Vec3 local{radius * std::cos(angle), 1, radius * std::sin(angle)};
    const Vec3 point = actor.position + actor.rotation * Scale(actor.scale, local);
    lines.Draw(previous, point, color);
    previous = point;
  }
}

}  // namespace

void GLDraw::Wake() { World::Current().Service<Scenery>().OnCameraDrawn.Add(this, &GLDraw::DrawActorCircle); }

void GLDraw::DrawActorCircle(const Camera& camera, Lines& lines) {
  if (!IsRunning() || &camera.GetObject() != &GetObject()) return;
  const bool ofSelected = Cheater::GetValue(KEY_ShowCircle_Select);
  if (!ofSelected && !Cheater::GetValue(KEY_ShowCircle_All)) return;
  // With both switches on, the selected actors win.
  const auto actors = ofSelected ? Selected : Exposed;
  if (!actors) return;
  for (const Actor& actor : actors()) {
    DrawCircle(lines, actor, 0, actor.range, {1, 0, 0, 1});
    DrawCircle(lines, actor, 1, actor.viewRadius, {1, 1, 0, 1});
    DrawCircle(lines, actor, 2, actor.awareRadius, {1, 0, 1, 1});
  }
}

}  // namespace kx
