#pragma once

#include <cmath>
#include <cstdint>

namespace engine {

// y is up, +z is forward, and the system is left-handed: positive yaw turns +z to +x, positive pitch looks down.

constexpr float Pi = 3.14159265358979323846f;

struct Vec2 {
  float x = 0, y = 0;

  Vec2 operator+(Vec2 b) const { return {x + b.x, y + b.y}; }
  Vec2 operator-(Vec2 b) const { return {x - b.x, y - b.y}; }
  Vec2 operator-() const { return {-x, -y}; }
  Vec2 operator*(float f) const { return {x * f, y * f}; }
  Vec2 operator/(float f) const { return {x / f, y / f}; }
  Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  bool operator==(const Vec2&) const = default;

  float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;

  Vec3 operator+(Vec3 b) const { return {x + b.x, y + b.y, z + b.z}; }
  Vec3 operator-(Vec3 b) const { return {x - b.x, y - b.y, z - b.z}; }
  Vec3 operator-() const { return {-x, -y, -z}; }
  Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
  Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
  Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  bool operator==(const Vec3&) const = default;

  float Length() const { return std::sqrt(x * x + y * y + z * z); }
  /// The direction alone; nothing for a vector without length.
  Vec3 Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vec3{};
  }
};

inline float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
/// Field by field.
inline Vec3 Scale(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
inline float Lerp(float a, float b, float t) { return a + (b - a) * t; }
inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
inline Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }

/// A rotation.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  static Quaternion About(Vec3 axis, float degrees);
  /// From degrees: roll about z first, then pitch about x, then yaw about y.
  static Quaternion Euler(Vec3 degrees);
  /// Looks along `forward`, with `up` as far up as that leaves it.
  static Quaternion Look(Vec3 forward, Vec3 up = {0, 1, 0});

  Quaternion operator*(const Quaternion& b) const {
    return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y - x * b.z + y * b.w + z * b.x,
            w * b.z + x * b.y - y * b.x + z * b.w, w * b.w - x * b.x - y * b.y - z * b.z};
  }
  Vec3 operator*(Vec3 v) const {
    const Vec3 axis{x, y, z};
    const Vec3 t = Cross(axis, v) * 2;
    return v + t * w + Cross(axis, t);
  }
  Quaternion Inverse() const { return {-x, -y, -z, w}; }
  /// Degrees, each from 0 to 360.
  Vec3 ToEuler() const;
  bool operator==(const Quaternion&) const = default;
};

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);

/// Red, green, blue and alpha, each from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  bool operator==(const Color&) const = default;
};
inline Color Lerp(const Color& a, const Color& b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

/// A box along the axes; `x` and `y` are its lowest corner.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  bool Contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  Vec2 Size() const { return {width, height}; }
  bool operator==(const Rect&) const = default;
};

}  // namespace engine
