#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/math.hpp"

namespace engine {

struct Mesh;
struct MeshOnCard;
using MeshPtr = std::shared_ptr<const Mesh>;

/// A box along the axes.
struct Bounds3 {
  Vec3 low, high;

  Vec3 Center() const { return (low + high) / 2; }
  Vec3 Size() const { return high - low; }
};

/// A surface of triangles. Its front is where the corners of a triangle go clockwise.
///
/// It goes to the graphics card when it is first seen and stays there as long as it lives, so it must not change once a
/// renderer has it: make another. All renderers that share a mesh are drawn together.
struct Mesh {
  std::vector<Vec3> vertices;
  std::vector<Vec3> normals;  ///< one a vertex; none leaves the surface unshaded
  std::vector<Color> colors;  ///< one a vertex, or none for white
  std::vector<Vec2> uv;       ///< one a vertex, or none; 0, 0 is the top left corner of a texture
  std::vector<float> owned;   ///< one a vertex, or none: 1 where the owner's colour multiplies the vertex's, else 0
  std::vector<uint32_t> triangles;

  /// A simpler one that stands in while this one is less than `coarserBelow` of the screen's height across.
  MeshPtr coarser;
  float coarserBelow = 0.04f;

  /// One normal for each corner, from the triangles around it.
  void ComputeNormals();
  Bounds3 Bounds() const;
  /// Adds another's triangles, scaled, turned and moved. What only one of the two has is filled up for the other.
  void Append(const Mesh& other, const Vec3& position = {}, const Quaternion& rotation = {},
              const Vec3& scale = {1, 1, 1});

  /// A square of side 1 around the origin that faces up; the top of its texture is toward +z.
  static const MeshPtr& Square();

  /// The drawing's own. A copy of the mesh starts without.
  struct Kept {
    Kept() = default;
    Kept(const Kept&) {}
    Kept& operator=(const Kept&) { return onCard.reset(), *this; }

    std::shared_ptr<MeshOnCard> onCard;
  };
  mutable Kept kept;
};

inline MeshPtr Share(Mesh mesh) { return std::make_shared<const Mesh>(std::move(mesh)); }

}  // namespace engine
