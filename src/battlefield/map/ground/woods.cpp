/*
 * Decides where trees and bushes stand and shapes them into meshes. FindTrees and FindHedges walk
 * a jittered lattice and drop places by cover, farmland, roads and height; ShapeWoods then turns
 * the resulting list into crowns built of rings. Chance is fed with the lattice column and row and
 * a seed for each purpose, so a place gets the same tree whichever area is asked for. ShapeWoods
 * relies on the order of the list, north to south.
 */
#include "battlefield/map/ground/woods.hpp"

#include <algorithm>
#include <optional>

#include "base/noise.hpp"
#include "battlefield/map/ground/Farmland.hpp"
#include "engine/draw/color.hpp"

namespace kx {

using namespace base::noise;
using namespace engine;

namespace {

constexpr float TREE_SPACING = 10.5f, ROADSIDE = 12, TREE_LINE = 62;
constexpr Color PINE = Rgb(0x365A40), FIR = Rgb(0x4C7046), OAK = Rgb(0x557A40), BIRCH = Rgb(0x7E954E);
constexpr Color AUTUMN = Rgb(0x9C8C42), BARK = Rgb(0x5A4430), FROST = Rgb(0xC9D6D2);

/// How likely a tree is to grow at a place.
float Fertility(const Landscape& land, Farmland& farms, const Landscape::Cover& cover, Vec2 place) {
  // The first test that matches decides, so water and towns win over forest, and forest over
  // fields. A tilled field has no trees except within 2.2 of a hedged edge. Elsewhere the chance
  // is a sum: a full grove on full upland, away from a river, gives 0.002 + 0.1 + 0.3 = 0.402.
  if (cover.water > 0.25f || cover.town > 0.25f) return 0;
  if (cover.forest > 0.2f) return 0.94f * Rise(0.2f, 0.6f, cover.forest);
  if (cover.town > 0.06f) return 0.3f;  // a belt around every settlement
  if (land.FarmingAt(place) > 0) {
    if (const Farmland::Spot field = farms.At(place); field.isTilled)
      return field.hasHedge && field.toEdge < 2.2f ? 0.6f : 0;
  }
  // Some water nearby raises the chance, but not at the sea, where SeaAt reaches 0.05.
  const float riverside = cover.water > 0.04f && land.SeaAt(place) < 0.05f ? 0.16f : 0;
  const float grove = Rise(0.42f, 0.8f, Swell(place.x / 120, place.y / 120, 61));
  return 0.002f + riverside + grove * (0.1f + 0.3f * land.UplandAt(place));
}

Tree Grow(const Landscape& land, const Landscape::Cover& cover, Vec3 foot, int32_t column, int32_t row) {
  const float stand = Swell(foot.x / 170, foot.z / 170, 62), whim = Chance(column, row, 63);
  // Upland, snow and forest add up to favour conifers. Above 0.7 the tree is a conifer and below
  // 0.3 a broadleaf; in between, its own chance decides, which mixes the kinds at the borders. The
  // slow swell in `stand` makes whole parts of a forest lean one way.
  const float roughness = land.UplandAt({foot.x, foot.z}) + cover.snow + cover.forest * (0.35f + 0.9f * stand);
  Tree tree{
      .foot = foot, .isConifer = roughness > 0.3f + 0.4f * Chance(column, row, 64), .turn = Chance(column, row, 65)};
  // A conifer on bare ground starts at 4.2 * 0.72, about 3.0, and one in full forest can reach 4.2
  // * 1.42, about 6.0.
  tree.radius = (tree.isConifer ? 4.2f : 4.6f) * (0.72f + 0.28f * cover.forest + 0.42f * Chance(column, row, 66));
  // Squaring the whim keeps most broadleaves near OAK: 0.5 goes only a quarter of the way to
  // BIRCH. Above 0.98 the tree is AUTUMN instead.
  tree.color = tree.isConifer ? Lerp(PINE, FIR, whim) : whim > 0.98f ? AUTUMN : Lerp(OAK, BIRCH, whim * whim);
  tree.color = Lerp(tree.color, FROST, 0.45f * cover.snow);
  return tree;
}

/// A ring of a crown, in parts of its radius. One of no width is a tip, and begins a new piece.
struct Ring {
  float width, height, light;
};
// Rings run from the top down within a piece, and a list must begin with a tip, because AddCrown
// joins each wider ring to the vertices just before it. Here three tips make three stacked cones,
// which overlap in height.
constexpr Ring FINE_CONIFER[] = {{0, 3.7f, 1.5f},  {0.52f, 2.3f, 1.05f}, {0, 3, 0.9f},
                                 {0.8f, 1.35f, 1}, {0, 2.1f, 0.7f},      {1.05f, 0.35f, 0.85f}};
constexpr Ring PLAIN_CONIFER[] = {{0, 3.6f, 1.45f}, {1.05f, 0.3f, 0.75f}};
/// Balls of leaves, three of which make the crown of a broadleaf. Nobody sees them from below.
constexpr Ring FINE_LEAVES[] = {{0, 2, 1.22f}, {0.76f, 1.64f, 1.1f}, {1, 0.55f, 0.7f}};
constexpr Ring PLAIN_LEAVES[] = {{0, 2, 1.5f}, {1.25f, 0.7f, 0.88f}};
struct Clump {
  float out, height, size;  // in parts of the tree's radius
};
constexpr Clump CROWN[] = {{0.5f, 0.67f, 0.68f}, {0.46f, 0.86f, 0.74f}, {0.3f, 1.29f, 0.76f}};
constexpr Ring FINE_BUSH[] = {{0, 1.5f, 1.25f}, {0.95f, 0.9f, 1.05f}, {1.15f, 0, 0.7f}};
constexpr Ring PLAIN_BUSH[] = {{0, 1.7f, 1.3f}, {1.3f, 0, 0.8f}};
constexpr Ring TRUNK[] = {{0, 2, 1}, {0.2f, 0, 1}};

// Adds rings to the mesh in order: a tip is one vertex, a wider ring is `sides` vertices joined to
// the tip or ring above. Light scales the tree's colour.
void AddCrown(Mesh& mesh, const Tree& tree, const Vec3& foot, std::span<const Ring> rings, uint32_t sides) {
  const Vec3 heart = foot + Vec3{0, tree.radius, 0};
  const auto add = [&](Vec3 offset, Vec3 normal, float light) {
    mesh.vertices.push_back(foot + offset * tree.radius);
    // Anything but a conifer is lit as a ball around a point one radius above its foot. These
    // normals last only in plain detail, since Faceted computes new ones.
    mesh.normals.push_back(tree.isConifer ? normal : (mesh.vertices.back() - heart).Normalized());
    mesh.colors.push_back(tree.color * Color{light, light, light});
  };
  bool isBelowTip = false;
  for (const Ring& ring : rings) {
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    if (ring.width == 0) {
      add({0, ring.height, 0}, {0, 1, 0}, ring.light);
      isBelowTip = true;
      continue;
    }
    for (uint32_t side = 0; side < sides; ++side) {
      // Half the ring's height is added in steps of a side, so rings at different heights are
      // twisted against each other.
      const float angle =
          2 * Pi * (tree.turn + (static_cast<float>(side) + ring.height * 0.5f) / static_cast<float>(sides));
      // Pushes each corner in or out by up to 16 percent. It depends only on the turn, the height
      // and the side, so the shape stays the same when the mesh is built again.
      const float bulge = 0.84f + 0.32f * Chance(Floor(tree.turn * 999), Floor(ring.height * 9), side);
      const Vec3 out{std::sin(angle), 0, std::cos(angle)};
      add(out * (ring.width * bulge) + Vec3{0, ring.height, 0}, out * 0.85f + Vec3{0, 0.53f, 0}, ring.light * bulge);
      const uint32_t here = first + side, next = first + (side + 1) % sides;
      if (isBelowTip) {
        // The tip was the last vertex added before this ring, hence `first - 1`.
        mesh.triangles.insert(mesh.triangles.end(), {first - 1, here, next});
      } else {
        // The ring above has the same number of sides, so the vertex over `here` lies `sides`
        // places earlier.
        mesh.triangles.insert(mesh.triangles.end(), {here - sides, here, next, here - sides, next, next - sides});
      }
    }
    isBelowTip = false;
  }
}

// Sets three balls a third of a turn apart, each drawn by AddCrown as a small tree of its own.
// With a radius of 5, the first is 2.5 out and 3.35 up, with a radius of 3.4.
void AddLeaves(Mesh& mesh, const Tree& tree, const Vec3& foot, std::span<const Ring> rings) {
  for (size_t i = 0; i < std::size(CROWN); ++i) {
    const auto& [out, height, size] = CROWN[i];
    const float turn = tree.turn + static_cast<float>(i) / std::size(CROWN), angle = 2 * Pi * turn;
    const Vec3 offset = Vec3{std::sin(angle) * out, height, std::cos(angle) * out} * tree.radius;
    AddCrown(mesh, {.radius = size * tree.radius, .color = tree.color, .turn = turn}, foot + offset, rings, 5);
  }
}

/// Gives each triangle its own corners and light, so that a crown looks carved like the table's other pieces.
Mesh Faceted(const Mesh& smooth) {
  Mesh mesh;
  for (const uint32_t corner : smooth.triangles) {
    mesh.triangles.push_back(static_cast<uint32_t>(mesh.vertices.size()));
    mesh.vertices.push_back(smooth.vertices[corner]);
    mesh.colors.push_back(smooth.colors[corner]);
  }
  mesh.ComputeNormals();
  return mesh;
}

/// Visits the points of a lattice that lie in the area, each moved by up to `disorder` of the spacing, from north to
/// south.
template <class Visit>
void ForEachPlace(const Rect& area, float spacing, float disorder, uint32_t seed, Visit visit) {
  // Indices count from the origin of the map and not from the area, so neighbouring areas agree on
  // their points. The first and last cells are visited whole, so some places fall just outside: at
  // a spacing of 10.5, an area from x = 100 begins with column 9, at 94.5.
  const auto index = [spacing](float length) { return Floor(length / spacing); };
  for (int32_t row = index(area.y + area.height); row >= index(area.y); --row) {
    for (int32_t column = index(area.x); column <= index(area.x + area.width); ++column) {
      visit(Vec2{static_cast<float>(column) + disorder * Chance(column, row, seed),
                 static_cast<float>(row) + disorder * Chance(column, row, seed + 1)} *
                spacing,
            column, row);
    }
  }
}

bool IsBesideAny(const auto& roads, Vec2 place, float distance) {
  return std::ranges::any_of(roads, [&](const auto& road) { return road.DistanceTo(place) < distance; });
}

}  // namespace

std::vector<Tree> FindTrees(const Landscape& land, const Rect& area) {
  // The margin has one spacing more than the roadside because places can lie up to a cell outside
  // the area.
  const auto roads = land.RoadsNear(area, ROADSIDE + TREE_SPACING);
  const Rect map{0, 0, land.Side(), land.Side()};
  Farmland farms(land);
  std::vector<Tree> trees;
  ForEachPlace(area, TREE_SPACING, 0.9f, 67, [&](Vec2 place, int32_t column, int32_t row) {
    const Landscape::Cover cover = land.CoverAt(place);
    if (!map.Contains(place) || Chance(column, row, 69) >= Fertility(land, farms, cover, place)) return;
    if (IsBesideAny(roads, place, ROADSIDE)) return;
    const float height = land.HeightAt(place);
    if (height < TREE_LINE) trees.push_back(Grow(land, cover, {place.x, height, place.y}, column, row));
  });
  return trees;
}

std::vector<Tree> FindHedges(const Landscape& land, const Rect& area) {
  constexpr float SPACING = 4.2f, HALF_WIDTH = 1.7f, ROAD_MARGIN = 7;
  const auto roads = land.RoadsNear(area, ROAD_MARGIN + SPACING);
  Farmland farms(land);
  std::vector<Tree> bushes;
  ForEachPlace(area, SPACING, 0.8f, 91, [&](Vec2 place, int32_t column, int32_t row) {
    if (land.FarmingAt(place) == 0) return;
    const Farmland::Spot field = farms.At(place);
    if (!field.isTilled || !field.hasHedge || field.toEdge > HALF_WIDTH) return;
    const Landscape::Cover cover = land.CoverAt(place);
    // Bushes are set at height 0, so places where the land rises above that are left out.
    if (cover.water + cover.town > 0.06f || land.HeightAt(place) > 0 || IsBesideAny(roads, place, ROAD_MARGIN)) return;
    const float whim = Chance(column, row, 93);
    bushes.push_back({.foot = {place.x, 0, place.y},
                      .radius = 1.7f + 0.9f * whim,
                      .isBush = true,
                      .color = Lerp(OAK, BIRCH, 0.6f * Chance(column, row, 94)),
                      .turn = whim});
  });
  return bushes;
}

Mesh ShapeWoods(std::span<const Tree> trees, const Rect& area, TreeDetail detail) {
  using Rings = std::span<const Ring>;
  const bool isFine = detail == TreeDetail::Fine;
  // The arrays differ in length, so one side is made a span to give both choices a common type.
  const Rings needles = isFine ? Rings(FINE_CONIFER) : PLAIN_CONIFER;
  const Rings leaves = isFine ? Rings(FINE_LEAVES) : PLAIN_LEAVES, bush = isFine ? Rings(FINE_BUSH) : PLAIN_BUSH;
  Mesh mesh;
  // The nearest first, which spares drawing what they hide.
  for (auto tree = trees.rbegin(); tree != trees.rend(); ++tree) {
    // The lists reach a little beyond their area; this keeps a tree out of a patch whose ground it
    // does not stand on.
    if (!area.Contains({tree->foot.x, tree->foot.z})) continue;
    const Vec3 foot = tree->foot - Vec3{area.x, 0, area.y};
    if (tree->isConifer || tree->isBush) {
      AddCrown(mesh, *tree, foot, tree->isBush ? bush : needles, isFine ? 6 : 5);
      continue;
    }
    AddLeaves(mesh, *tree, foot, leaves);
    // The trunk is a spike of three sides, left out in plain detail.
    if (isFine) AddCrown(mesh, {.radius = tree->radius, .color = BARK}, foot, TRUNK, 3);
  }
  return isFine ? Faceted(mesh) : mesh;
}

}  // namespace kx
