#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/math.hpp"

namespace engine {

/// A corner of a regular polygon of radius 1 that has a side, not a corner, across the second axis.
Vec2 OnCircle(int side, int sides);

/// A place with three axes, which may be turned, stretched and mirrored.
struct Axes {
  Vec3 origin, x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};

  static Axes Of(Vec3 at, const Quaternion& turn = {}, Vec3 scale = {1, 1, 1});
  Vec3 Along(Vec3 way) const { return x * way.x + y * way.y + z * way.z; }
  Vec3 At(Vec3 point) const { return origin + Along(point); }
  /// Axes that are given within these.
  Axes operator*(const Axes& inner) const { return {At(inner.origin), Along(inner.x), Along(inner.y), Along(inner.z)}; }
};

/// A skin over rings of points, closed at both ends: what all solid shapes come down to.
struct Solid {
  std::vector<std::vector<Vec3>> rings;  ///< at least two, of one length; a ring may shrink to a line or a point
  bool isSmooth = false;                 ///< around the rings, and along them where the skin bends gently

  /// An outline on the ground (x, z), pulled up to a copy that is scaled by `top` and moved by `shift`.
  static Solid Pulled(const std::vector<Vec2>& outline, float height, Vec2 top = {1, 1}, Vec2 shift = {});
  /// An outline seen from the side (z, y), which is `width` wide at its lowest point and `top` at its highest.
  static Solid Profile(const std::vector<Vec2>& outline, float width, float top);
  /// An outline (radius, y), turned about the y axis.
  static Solid Turned(const std::vector<Vec2>& outline, int sides);
  /// Ovals along the z axis, as a fuselage has them.
  struct Section {
    float z, width, height, y;
  };
  static Solid Body(const std::vector<Section>& sections, int sides);

  void MoveInto(const Axes& axes);
};

/// Corners and the triangles between them, whose fronts look outwards.
struct Facets {
  struct Corner {
    Vec3 place, normal;
  };
  std::vector<Corner> corners;
  std::vector<uint32_t> triangles;
};

/// Leaves out faces without area, and those that lie on the ground and look down.
Facets Cover(const Solid& solid);

}  // namespace engine
