/*
 * Works on meshes as parallel lists, with one value a vertex in each list that isn't empty and
 * three indices a triangle. `Append` keeps those lists equally long, which drawing relies on.
 */
#include "engine/space/mesh.hpp"

#include <algorithm>

namespace engine {
namespace {

/// Joins two lists with a value for each vertex, of which either may be left out.
template <class T>
void AppendValues(std::vector<T>& to, size_t before, const std::vector<T>& from, size_t added, const T& usual) {
  if (to.empty() && from.empty()) return;
  // With 4 vertices before and 3 added, an empty `to` first grows to 4 usual values and then takes
  // the 3; an empty `from` leaves the last resize to fill up to 7.
  to.resize(before, usual);
  to.insert(to.end(), from.begin(), from.end());
  to.resize(before + added, usual);
}

}  // namespace

void Mesh::ComputeNormals() {
  normals.assign(vertices.size(), {});
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
    const Vec3 normal = Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);  // larger ones count for more
    for (uint32_t corner : {a, b, c}) normals[corner] += normal;
  }
  for (Vec3& normal : normals) normal = normal.Normalized();
}

Bounds3 Mesh::Bounds() const {
  // The box grows from the first vertex and not from zero, so it stays tight for a mesh far from
  // the origin.
  if (vertices.empty()) return {};
  Vec3 low = vertices[0], high = low;
  for (const Vec3& v : vertices) {
    low = {std::min(low.x, v.x), std::min(low.y, v.y), std::min(low.z, v.z)};
    high = {std::max(high.x, v.x), std::max(high.y, v.y), std::max(high.z, v.z)};
  }
  return {low, high};
}

void Mesh::Append(const Mesh& other, const Vec3& position, const Quaternion& rotation, const Vec3& scale) {
  const size_t before = vertices.size(), added = other.vertices.size();
  for (const Vec3& vertex : other.vertices) vertices.push_back(position + rotation * Scale(vertex, scale));
  AppendValues(normals, before, other.normals, added, {});
  AppendValues(colors, before, other.colors, added, {});
  AppendValues(uv, before, other.uv, added, {});
  AppendValues(owned, before, other.owned, added, {});
  for (size_t i = before; i < normals.size(); ++i) {
    const Vec3& n = normals[i];
    // Dividing by the scale keeps a normal upright on a surface that is stretched unevenly; a
    // length of 0 is left alone rather than divided by.
    const Vec3 stretched = rotation * Vec3{n.x / scale.x, n.y / scale.y, n.z / scale.z};
    if (const float length = stretched.Length(); length > 0) normals[i] = stretched / length;
  }

  const bool isMirrored = scale.x * scale.y * scale.z < 0;
  for (size_t i = 0; i + 2 < other.triangles.size(); i += 3) {
    // An odd number of negative scales turns the front to the back, so two corners swap: 0, 1, 2
    // after 4 vertices becomes 4, 6, 5.
    for (const size_t corner : {0, isMirrored ? 2 : 1, isMirrored ? 1 : 2}) {
      triangles.push_back(static_cast<uint32_t>(before) + other.triangles[i + corner]);
    }
  }
}

const MeshPtr& Mesh::Square() {
  static const MeshPtr square =
      Share({.vertices = {{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}},
             .normals = std::vector<Vec3>(4, {0, 1, 0}),
             .uv = {{0, 1}, {0, 0}, {1, 0}, {1, 1}},
             .triangles = {0, 1, 2, 0, 2, 3}});
  return square;
}

}  // namespace engine
