/*
 * Interpolates rotations along a smooth curve (squad). For each key GetSquadIntermediate derives a
 * control point from its two neighbours, by way of the logarithm and exponential. GetQuatSquad
 * then blends between two keys and their control points with three calls of Slerp. The formulas
 * expect unit quaternions, and nothing here normalises its input.
 */
#include "mission/trips/MathUtils.hpp"

namespace kx {
namespace {

// Below this sine the quotient of angle and sine is taken as its limit, 1, to avoid dividing by
// nearly zero.
constexpr float LEAST_SINE = 0.0001f;

Quaternion Blend(float k0, const Quaternion& p, float k1, const Quaternion& q) {
  return {k0 * p.x + k1 * q.x, k0 * p.y + k1 * q.y, k0 * p.z + k1 * q.z, k0 * p.w + k1 * q.w};
}

}  // namespace

Quaternion MathUtils::GetQuatLog(const Quaternion& q) {
  // Rounding can push `w` slightly past 1, where acos gives NaN; the angle is then 0.
  const float angle = std::abs(q.w) < 1 ? std::acos(q.w) : 0, sine = std::sin(angle);
  const float factor = std::abs(sine) > LEAST_SINE ? angle / sine : 1;
  return {q.x * factor, q.y * factor, q.z * factor, 0};
}

Quaternion MathUtils::GetQuatExp(const Quaternion& q) {
  const float angle = Vec3{q.x, q.y, q.z}.Length(), sine = std::sin(angle);
  const float factor = std::abs(sine) > LEAST_SINE ? sine / angle : 1;
  return {q.x * factor, q.y * factor, q.z * factor, std::cos(angle)};
}

Quaternion MathUtils::Slerp(const Quaternion& p, const Quaternion& q, float t) {
  constexpr double TOLERANCE = 0.00001;
  const float dot = p.x * q.x + p.y * q.y + p.z * q.z + p.w * q.w;
  if (1.0 + dot <= TOLERANCE) return Blend(std::sin((1 - t) * Pi / 2), p, std::sin(t * Pi / 2), {-p.y, p.x, -p.w, p.z});
  // Nearly equal rotations are blended linearly, since the sine below would be close to zero.
  if (1.0 - dot <= TOLERANCE) return Blend(1 - t, p, t, q);
  const float angle = std::acos(dot), sine = std::sin(angle);
  return Blend(std::sin((1 - t) * angle) / sine, p, std::sin(t * angle) / sine, q);
}

Quaternion MathUtils::GetQuatSquad(float t, const Quaternion& q0, const Quaternion& q1, const Quaternion& a0,
                                   const Quaternion& a1) {
  // The weight is 0 at both ends and 0.5 at t = 0.5, so the curve passes exactly through q0 and q1
  // and bends only between them.
  return Slerp(Slerp(q0, q1, t), Slerp(a0, a1, t), 2 * t * (1 - t));
}

Quaternion MathUtils::GetSquadIntermediate(const Quaternion& q0, const Quaternion& q1, const Quaternion& q2) {
  // Both neighbours are expressed relative to q1, so their logarithms can be added.
  const Quaternion back = q1.Inverse();
  return q1 * GetQuatExp(Blend(-0.25f, GetQuatLog(back * q0), -0.25f, GetQuatLog(back * q2)));
}

}  // namespace kx
