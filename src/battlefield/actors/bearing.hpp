#pragma once

#include <algorithm>

#include "app/kx.hpp"

// Distances and turns of units.
namespace kx {

inline float SqrLength(const Vec3& v) { return Dot(v, v); }
/// As seen from above.
inline Vec3 Flat(const Vec3& v) { return {v.x, 0, v.z}; }

/// 1 or -1 for the same rotation, 0 for opposite ones.
inline float Likeness(const Quaternion& a, const Quaternion& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

/// In degrees, the short way.
inline float AngleBetween(const Quaternion& a, const Quaternion& b) {
  return 2 * std::acos(std::min(std::fabs(Likeness(a, b)), 1.0f)) * 180 / Pi;
}

/// A straight blend, the short way; `t` ends at 1. Cheaper than Slerp, and not quite even in its speed.
inline Quaternion Nlerp(const Quaternion& a, const Quaternion& b, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  const float s = 1 - t, u = Likeness(a, b) < 0 ? -t : t;
  const Quaternion q{a.x * s + b.x * u, a.y * s + b.y * u, a.z * s + b.z * u, a.w * s + b.w * u};
  const float scale = 1 / std::sqrt(Likeness(q, q));
  return {q.x * scale, q.y * scale, q.z * scale, q.w * scale};
}

inline Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees) {
  const float angle = AngleBetween(from, to);
  return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}

}  // namespace kx
