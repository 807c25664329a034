#pragma once

#include <vector>

#include "engine/draw/canvas.hpp"
#include "engine/draw/gl/target.hpp"

// The geometry of what the canvas draws.

namespace engine {

/// Beyond any surface, and safe to turn into whole numbers.
constexpr float FAR_OFF = 1e6f;

/// The nearest whole number; places that are none, or far off, become a safe one.
inline int WholePixel(float place) {
  const float safe = place > -FAR_OFF ? std::min(place, FAR_OFF) : -FAR_OFF;
  return int(safe + (safe < 0 ? -0.5f : 0.5f));
}

inline bool IsUpright(const Affine& m) { return m.b == 0 && m.c == 0; }
Affine Inverse(const Affine& m);

/// The pixels of an upright rectangle. Neighbours meet without a gap, and thin things keep at least one pixel.
gl::PixelBox PixelsOf(const Affine& m, const Rect& r);
/// The pixels that a turned rectangle may touch.
gl::PixelBox PixelsAround(const Affine& m, const Rect& r);

/// The part of `target` that a bar filled so far shows.
Rect Filled(const Rect& target, const Fill& fill);
/// The corners of what shows of `target`, for any fill. All others can be seen from the first.
std::vector<Vec2> OutlineOf(const Rect& target, const Fill& fill);

/// A polygon with smooth sides: its corners half a pixel further in, then the same half a pixel further out, where it
/// has faded away.
struct Feathered {
  explicit Feathered(const std::vector<Vec2>& outline);

  std::vector<Vec2> corners;
  std::vector<uint32_t> indices;
};

}  // namespace engine
