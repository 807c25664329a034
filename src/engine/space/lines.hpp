#pragma once

#include "engine/core/math.hpp"

namespace engine {

class Camera;
class Canvas;

/// Draws lines through the world as a camera sees them, over all that it has drawn before. For developers.
class Lines {
 public:
  Lines(const Camera& camera, Canvas& canvas) : _camera(camera), _canvas(canvas) {}

  void Draw(Vec3 from, Vec3 to, const Color& color);

 private:
  Vec2 ToCanvas(const Vec3& world) const;

  const Camera& _camera;
  Canvas& _canvas;
};

}  // namespace engine
