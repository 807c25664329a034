#include "engine/space/mesh.hpp"

#include <algorithm>

namespace engine {

void Mesh::ComputeNormals() {
  normals.assign(vertices.size(), {});
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
    const Vec3 normal = Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);  // larger ones count for more
    for (uint32_t corner : {a, b, c}) normals[corner] += normal;
  }
  for (Vec3& normal : normals) normal = normal.Normalized();
}

float Mesh::Radius() const {
  float radius = 0;
  for (const Vec3& vertex : vertices) radius = std::max(radius, vertex.Length());
  return radius;
}

}  // namespace engine
