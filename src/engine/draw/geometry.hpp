#pragma once

#include <algorithm>
#include <cmath>

namespace engine {

/// A place on the drawing surface; y points down.
struct Point {
  float x = 0, y = 0;

  constexpr Point operator+(Point o) const { return {x + o.x, y + o.y}; }
  constexpr Point operator-(Point o) const { return {x - o.x, y - o.y}; }
  constexpr Point operator*(float factor) const { return {x * factor, y * factor}; }
  constexpr bool operator==(const Point&) const = default;
};

struct Size {
  float width = 0, height = 0;

  constexpr bool operator==(const Size&) const = default;
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr float Right() const { return x + width; }
  constexpr float Bottom() const { return y + height; }
  constexpr bool IsEmpty() const { return !(width > 0 && height > 0); }
  constexpr bool Contains(Point p) const { return p.x >= x && p.y >= y && p.x < Right() && p.y < Bottom(); }
  constexpr Rect Inset(float by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
  constexpr Rect Moved(float dx, float dy) const { return {x + dx, y + dy, width, height}; }
  constexpr Rect Intersect(const Rect& o) const {
    const float left = std::max(x, o.x), top = std::max(y, o.y);
    return {left, top, std::max(0.f, std::min(Right(), o.Right()) - left),
            std::max(0.f, std::min(Bottom(), o.Bottom()) - top)};
  }
  constexpr bool operator==(const Rect&) const = default;
};

/// The widths of a frame around a rectangle, as those of a nine-slice sprite.
struct Borders {
  float left = 0, top = 0, right = 0, bottom = 0;

  constexpr bool IsEmpty() const { return left <= 0 && top <= 0 && right <= 0 && bottom <= 0; }
  constexpr bool operator==(const Borders&) const = default;
};

/// A move, turn and scale in the plane: x' = a·x + c·y + x0, y' = b·x + d·y + y0.
struct Affine {
  float a = 1, b = 0, c = 0, d = 1, x0 = 0, y0 = 0;

  static constexpr Affine Move(float x, float y) { return {1, 0, 0, 1, x, y}; }
  static constexpr Affine Scale(float x, float y) { return {x, 0, 0, y, 0, 0}; }
  /// Turns clockwise as seen on the screen.
  static Affine Turn(float degrees) {
    const float angle = degrees * 3.14159265f / 180;
    return {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0};
  }

  constexpr Point operator()(Point p) const { return {a * p.x + c * p.y + x0, b * p.x + d * p.y + y0}; }

  /// First `inner`, then this one.
  constexpr Affine operator*(const Affine& inner) const {
    return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
            a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
            a * inner.x0 + c * inner.y0 + x0, b * inner.x0 + d * inner.y0 + y0};
  }

  constexpr float Determinant() const { return a * d - b * c; }
  constexpr bool operator==(const Affine&) const = default;
};

}  // namespace engine
