#pragma once

#include "app/kx.hpp"

namespace kx {

/// Quaternion functions for a smooth turn through a row of rotations.
struct MathUtils {
  static Quaternion GetQuatLog(const Quaternion& q);
  /// Of the vector part; `w` is ignored.
  static Quaternion GetQuatExp(const Quaternion& q);
  /// Unlike the engine's, it never negates `q` to take the shorter way: in the middle of a curve that would be a jump.
  static Quaternion Slerp(const Quaternion& p, const Quaternion& q, float t);
  /// From `q0` to `q1`, drawn towards their control points.
  static Quaternion GetQuatSquad(float t, const Quaternion& q0, const Quaternion& q1, const Quaternion& a0,
                                 const Quaternion& a1);
  /// The control point of `q1` between its neighbours.
  static Quaternion GetSquadIntermediate(const Quaternion& q0, const Quaternion& q1, const Quaternion& q2);
};

}  // namespace kx
