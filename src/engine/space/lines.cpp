#include "engine/space/lines.hpp"

#include "engine/draw/canvas.hpp"
#include "engine/space/camera.hpp"

namespace engine {

void Lines::Draw(Vec3 from, Vec3 to, const Color& color) {
  constexpr float WIDTH = 2;  // pixels
  const float a = _camera.ToView(from).z - _camera.nearest, b = _camera.ToView(to).z - _camera.nearest;
  if (a < 0 && b < 0) return;
  // What reaches behind the camera is cut off just in front of it.
  if (a < 0) from = Lerp(from, to, a / (a - b));
  if (b < 0) to = Lerp(to, from, b / (b - a));
  _canvas.Line(ToCanvas(from), ToCanvas(to), WIDTH, color);
}

Vec2 Lines::ToCanvas(const Vec3& world) const {
  const Vec3 screen = _camera.WorldToScreen(world);
  return {screen.x, static_cast<float>(_canvas.Height()) - screen.y};
}

}  // namespace engine
