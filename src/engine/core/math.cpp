/*
 * Builds rotations from an axis, from angles or from a direction, turns them back into angles and
 * blends between them. Degrees are used outside and radians inside. `ToEuler` undoes the order of
 * turns that `Euler` sets, so a change to one needs the same change in the other.
 */
#include "engine/core/math.hpp"

namespace engine {
namespace {

constexpr float RADIANS = Pi / 180;

float Turn(float degrees) {
  // `fmod` keeps the sign: -450 leaves -90, which becomes 270.
  const float turn = std::fmod(degrees, 360.0f);
  return turn < 0 ? turn + 360.0f : turn;
}

}  // namespace

Quaternion Quaternion::About(Vec3 axis, float degrees) {
  const float half = degrees * RADIANS / 2;
  const Vec3 part = axis.Normalized() * std::sin(half);
  return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::Euler(Vec3 degrees) {
  // The right factor acts first, hence roll, pitch, yaw from right to left.
  return About({0, 1, 0}, degrees.y) * About({1, 0, 0}, degrees.x) * About({0, 0, 1}, degrees.z);
}

Quaternion Quaternion::Look(Vec3 forward, Vec3 up) {
  const Vec3 z = forward.Normalized();
  if (z == Vec3{}) return {};
  Vec3 x = Cross(up, z).Normalized();
  // When `up` runs along the view there is no sideways direction to take from it. Looking straight
  // up then takes -z as up and straight down +z, which keeps x pointing to +x.
  if (x == Vec3{})
    x = Cross(std::fabs(z.y) > 0.9f ? Vec3{0, 0, z.y > 0 ? -1.0f : 1.0f} : Vec3{0, 1, 0}, z).Normalized();
  const Vec3 y = Cross(z, x);
  // The rotation whose matrix has x, y and z as its columns; the largest part first, for precision.
  const float trace = x.x + y.y + z.z;
  if (trace > 0) {
    // Here s is four times w: without any rotation the trace is 3, so s is 4 and w is 1. The other
    // branches do the same with x, y or z.
    const float s = std::sqrt(trace + 1) * 2;
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  if (x.x > y.y && x.x > z.z) {
    const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
  }
  if (y.y > z.z) {
    const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
  }
  const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

Vec3 Quaternion::ToEuler() const {
  const Vec3 forward = *this * Vec3{0, 0, 1};
  const float pitch = std::atan2(-forward.y, std::hypot(forward.x, forward.z));
  float yaw, roll;
  if (std::fabs(forward.y) < 0.99999f) {
    yaw = std::atan2(forward.x, forward.z);
    // Both heights carry the cosine of the pitch as a factor, which cancels out in their ratio.
    roll = std::atan2((*this * Vec3{1, 0, 0}).y, (*this * Vec3{0, 1, 0}).y);
  } else {  // straight up or down: yaw and roll turn about the same axis, all goes to yaw
    const Vec3 right = *this * Vec3{1, 0, 0};
    yaw = std::atan2(-right.z, right.x);
    roll = 0;
  }
  return {Turn(pitch / RADIANS), Turn(yaw / RADIANS), Turn(roll / RADIANS)};
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) {
  float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  const float sign = cosine < 0 ? -1.0f : 1.0f;  // the shorter way round
  cosine *= sign;
  float fromA = 1 - t, fromB = t;
  // For nearly equal rotations the sine comes close to 0, so the plain weights stay and the
  // scaling to length 1 below makes up for the difference.
  if (cosine < 0.9995f) {
    const float angle = std::acos(cosine), sine = std::sin(angle);
    fromA = std::sin((1 - t) * angle) / sine;
    fromB = std::sin(t * angle) / sine;
  }
  // A quaternion and its negative are the same rotation, so turning the sign of b's share changes
  // the way taken but not the end.
  fromB *= sign;
  Quaternion q{a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB,
               a.w * fromA + b.w * fromB};
  const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
  return {q.x / length, q.y / length, q.z / length, q.w / length};
}

}  // namespace engine
