#pragma once

#include "engine/draw/gl/context.hpp"
#include "engine/draw/image.hpp"

namespace engine::gl {

/// Whole pixels; the right and bottom ones are outside.
struct PixelBox {
  int x0 = 0, y0 = 0, x1 = 0, y1 = 0;

  int Width() const { return x1 - x0; }
  int Height() const { return y1 - y0; }
  bool IsEmpty() const { return x0 >= x1 || y0 >= y1; }
  PixelBox Intersect(const PixelBox& o) const {
    return {std::max(x0, o.x0), std::max(y0, o.y0), std::min(x1, o.x1), std::min(y1, o.y1)};
  }
  bool operator==(const PixelBox&) const = default;
};

/// Pixels on the card to draw on, black at first. Row 0 is the top one: to OpenGL the picture is upside down.
class Target {
 public:
  Target(int width, int height) : _box{0, 0, width, height} {}

  const PixelBox& Box() const { return _box; }

  /// Makes it what is drawn on, all of it.
  void Bind();
  /// The same with a depth buffer.
  void BindDeep();
  /// Binds a black stand-in with depth and several samples a pixel, which `Resolve` then puts in its place.
  void BindSmooth();
  void Resolve();

  /// Copies it, right way up, to a place of the window as OpenGL counts them.
  void ShowAt(int x, int y);
  Image Read();

 private:
  Name Attach(GLenum attachment, GLenum format, int samples) const;
  void Bind(GLuint framebuffer) const;

  PixelBox _box;
  Name _flat, _deep, _smooth;  // framebuffers
  Name _color, _depth, _smoothColor, _smoothDepth;
};

}  // namespace engine::gl
