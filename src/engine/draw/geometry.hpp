#pragma once

#include <algorithm>

#include "engine/core/math.hpp"

namespace engine {

// On the drawing surface y points down, so the lowest corner of a Rect is its top left one.

inline float Right(const Rect& r) { return r.x + r.width; }
inline float Bottom(const Rect& r) { return r.y + r.height; }
inline bool IsEmpty(const Rect& r) { return !(r.width > 0 && r.height > 0); }
inline Rect Inset(const Rect& r, float by) { return {r.x + by, r.y + by, r.width - 2 * by, r.height - 2 * by}; }
inline Rect Intersect(const Rect& a, const Rect& b) {
  const float left = std::max(a.x, b.x), top = std::max(a.y, b.y);
  return {left, top, std::max(0.f, std::min(Right(a), Right(b)) - left),
          std::max(0.f, std::min(Bottom(a), Bottom(b)) - top)};
}

/// The widths of a frame around a rectangle, as those of a nine-slice sprite.
struct Borders {
  float left = 0, top = 0, right = 0, bottom = 0;

  bool IsEmpty() const { return left <= 0 && top <= 0 && right <= 0 && bottom <= 0; }
  bool operator==(const Borders&) const = default;
};

inline Rect Outset(const Rect& r, const Borders& by) {
  return {r.x - by.left, r.y - by.top, r.width + by.left + by.right, r.height + by.top + by.bottom};
}

/// A move, turn and scale in the plane: x' = a·x + c·y + x0, y' = b·x + d·y + y0.
struct Affine {
  float a = 1, b = 0, c = 0, d = 1, x0 = 0, y0 = 0;

  static Affine Move(float x, float y) { return {1, 0, 0, 1, x, y}; }
  static Affine Scale(float x, float y) { return {x, 0, 0, y, 0, 0}; }
  /// Turns clockwise as seen on the screen.
  static Affine Turn(float degrees) {
    const float angle = degrees * Pi / 180;
    return {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0};
  }

  Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + x0, b * p.x + d * p.y + y0}; }

  /// First `inner`, then this one.
  Affine operator*(const Affine& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.x0 + c * inner.y0 + x0, b * inner.x0 + d * inner.y0 + y0};
  }

  float Determinant() const { return a * d - b * c; }
  bool operator==(const Affine&) const = default;
};

}  // namespace engine
