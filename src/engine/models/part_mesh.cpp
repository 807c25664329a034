/*
 * Collects the shapes of a part as separate meshes and joins them at the end. Solids, discs and
 * plates are first brought into the part's space and given normals and colours, then Add marks the
 * owner's share and stores them in _shapes. Finish appends them in that order and decides which
 * ones a coarser mesh can do without. The shapes stay apart until then because their number sets
 * the tone and their surface decides what is dropped.
 */
#include "engine/models/part_mesh.hpp"

#include <algorithm>

namespace engine {
namespace {

constexpr float WALL_TOP = 1.14f, WALL_FOOT = 0.9f;  ///< how light a wall is
constexpr float OWNERS_SHARE = 0.82f;  ///< the rest is white, which takes the glare off the relations' pure colours
constexpr float TONE_SPREAD = 0.05f;   ///< between the lightest and the darkest shape of one colour
constexpr float SMALL_SHAPE = 0.16f;   ///< of the part's diagonal: the side of a square as large as the shape's surface

float SurfaceOf(const Mesh& mesh) {
  float surface = 0;
  for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
    const auto corner = [&](size_t which) { return mesh.vertices[mesh.triangles[i + which]]; };
    // The cross product is twice as long as the triangle's area is large.
    surface += Cross(corner(1) - corner(0), corner(2) - corner(0)).Length() / 2;
  }
  return surface;
}

/// Numbers from 0 to 1 of which neighbours lie far apart.
float Scatter(size_t index) {
  constexpr float GOLDEN_RATIO = 0.618034f;
  // Indices 0, 1, 2 and 3 give about 0, 0.62, 0.24 and 0.85.
  return std::fmod(static_cast<float>(index) * GOLDEN_RATIO, 1.0f);
}

}  // namespace

Color Shaded(const Color& color, float factor) {
  return {std::min(color.r * factor, 1.0f), std::min(color.g * factor, 1.0f), std::min(color.b * factor, 1.0f),
          color.a};
}

void PartMesh::AddSolid(Solid solid, const Axes& axes, const Coat& coat) {
  // Moved before it is covered, so that normals, heights and the test for faces on the ground all
  // refer to the part's space.
  solid.MoveInto(axes);
  Facets facets = Cover(solid);
  if (facets.triangles.empty()) return;
  Mesh shape;
  shape.triangles = std::move(facets.triangles);
  for (const auto& [place, normal] : facets.corners) {
    shape.vertices.push_back(place);
    shape.normals.push_back(normal);
  }
  const Bounds3 bounds = shape.Bounds();
  const float tone = 1 - TONE_SPREAD * Scatter(_shapes.size());
  for (const auto& [place, normal] : facets.corners) {
    // 0 at the shape's top and 1 at its foot; the lower bound keeps a flat shape from dividing by
    // zero.
    const float depth = (bounds.high.y - place.y) / std::max(bounds.Size().y, 1e-3f);
    // The squared normal.y is 0 for a wall, which gets 1.14 to 0.9, and 1 for a level face, which
    // keeps just the tone.
    const float light = _isLit ? tone * Lerp(Lerp(WALL_TOP, WALL_FOOT, depth), 1, normal.y * normal.y) : 1;
    shape.colors.push_back(Shaded(coat.color, light));
  }
  Add(std::move(shape), coat);
}

void PartMesh::AddDisc(const std::vector<Vec2>& rings, int sides, const Axes& axes, const Coat& coat) {
  const auto count = static_cast<uint32_t>(sides);
  Mesh shape;
  for (const auto [radius, opacity] : rings) {
    const auto first = static_cast<uint32_t>(shape.vertices.size());
    for (uint32_t side = 0; side < count; ++side) {
      const Vec2 way = OnCircle(static_cast<int>(side), sides);
      shape.vertices.push_back({way.x * radius, 0, way.y * radius});
      shape.colors.push_back(coat.color * Color{1, 1, 1, opacity});
      // The first ring has none before it to be joined to.
      if (first == 0) continue;
      const uint32_t here = first + side, next = first + (side + 1) % count;
      shape.triangles.insert(shape.triangles.end(), {here - count, here, next});
      // Where the inner ring has radius 0 its corners coincide, and the second triangle would have
      // no area.
      if (shape.vertices[here - count] == shape.vertices[next - count]) continue;
      shape.triangles.insert(shape.triangles.end(), {here - count, next, next - count});
    }
  }
  AddFlat(std::move(shape), axes, coat);
}

void PartMesh::AddPlate(Vec2 size, const Axes& axes, const Coat& coat) {
  Mesh shape = *Mesh::Square();
  shape.colors.assign(shape.vertices.size(), coat.color);
  // The size is applied inside the given axes; y keeps 1 because AddFlat takes its normal from
  // that axis.
  AddFlat(std::move(shape), axes * Axes::Of({}, {}, {size.x, 1, size.y}), coat);
}

void PartMesh::AddFlat(Mesh shape, const Axes& axes, const Coat& coat) {
  const Vec3 up = axes.y.Normalized();
  for (Vec3& vertex : shape.vertices) vertex = axes.At(vertex);
  shape.normals.assign(shape.vertices.size(), up);
  for (size_t i = 0; i < shape.triangles.size(); i += 3) {
    const auto corner = [&](size_t which) { return shape.vertices[shape.triangles[i + which]]; };
    const bool looksDown = Dot(Cross(corner(1) - corner(0), corner(2) - corner(0)), up) < 0;
    // Mirrored axes, or the order of the rings, can turn a triangle over; swapping two corners
    // turns it back.
    if (looksDown) std::swap(shape.triangles[i], shape.triangles[i + 1]);
  }
  Add(std::move(shape), coat);
}

void PartMesh::Add(Mesh shape, const Coat& coat) {
  if (coat.isOwners) shape.owned.assign(shape.vertices.size(), OWNERS_SHARE);
  _shapes.push_back(std::move(shape));
}

MeshPtr PartMesh::Finish() const {
  if (_shapes.empty()) return nullptr;
  Mesh whole, coarser;
  for (const Mesh& shape : _shapes) whole.Append(shape);
  // With a diagonal of 10 this is 1.6, so shapes with less than 2.56 of surface are left out,
  // unless they carry the owner's colour.
  const float small = SMALL_SHAPE * whole.Bounds().Size().Length();
  for (const Mesh& shape : _shapes) {
    if (!shape.owned.empty() || SurfaceOf(shape) >= small * small) coarser.Append(shape);
  }
  // The coarser mesh must save more than a quarter: of 1200 indices, 900 are too many and 897 will
  // do.
  const bool isWorthIt = !coarser.triangles.empty() && coarser.triangles.size() * 4 < whole.triangles.size() * 3;
  if (_isLit && isWorthIt) whole.coarser = Share(std::move(coarser));
  return Share(std::move(whole));
}

}  // namespace engine
