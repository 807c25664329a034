#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/math.hpp"

namespace engine {

/// A surface of triangles. Its front is where the corners of a triangle go clockwise.
struct Mesh {
  std::vector<Vec3> vertices;
  std::vector<Vec3> normals;  ///< one a vertex; none leaves the surface unshaded
  std::vector<Color> colors;  ///< one a vertex, or none for white
  std::vector<Vec2> uv;       ///< one a vertex, or none
  std::vector<uint32_t> triangles;

  /// One normal for each corner, from the triangles around it.
  void ComputeNormals();
  /// How far the farthest vertex is from the origin.
  float Radius() const;
};
using MeshPtr = std::shared_ptr<const Mesh>;

}  // namespace engine
