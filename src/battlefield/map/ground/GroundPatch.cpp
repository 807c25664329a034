/*
 * Turns a key into what is drawn of one square of ground: a picture and up to three meshes. Make
 * gathers the trees once, from beyond the edges too, and lets them darken the painted ground; the
 * two nearest levels then get them as a mesh, farther ones as crowns in the picture. Ground and
 * water both start as a flat Sheet in the patch's own coordinates. The ground is raised to the
 * landscape's heights and gets a skirt, while the water loses its dry triangles.
 */
#include "battlefield/map/ground/GroundPatch.hpp"

#include <algorithm>

#include "battlefield/map/ground/GroundPainter.hpp"
#include "battlefield/map/ground/woods.hpp"

namespace kx {

using namespace engine;

namespace {

constexpr int32_t LAST_LEVEL_WITH_WOODS = 1, LAST_LEVEL_WITH_WAVES = 1, LAST_LEVEL_WITH_TREES = 3;

/// A level grid over what lies on the map of a patch.
Mesh Sheet(const Rect& area, float mapSide, uint32_t quads) {
  constexpr float TEXELS = GroundPatch::TEXELS;
  // The edges of the patch fall on the middles of the outermost texels, so that neighbours meet in
  // the same colour: 0 becomes 0.5 / 129 and the full width 128.5 / 129.
  const auto toTexture = [&](float length) { return (length / area.width * TEXELS + 0.5f) / (TEXELS + 1); };
  const float step = area.width / static_cast<float>(quads);
  Mesh mesh;
  for (uint32_t row = 0; row <= quads; ++row) {
    for (uint32_t column = 0; column <= quads; ++column) {
      // Vertices beyond the map are pulled back to its edge, which leaves quads without area there
      // but keeps the numbering regular.
      const float x = std::min(static_cast<float>(column) * step, mapSide - area.x);
      const float z = std::min(static_cast<float>(row) * step, mapSide - area.y);
      mesh.vertices.push_back({x, 0, z});
      mesh.uv.push_back({toTexture(x), toTexture(z)});
      if (row == quads || column == quads) continue;
      const uint32_t here = row * (quads + 1) + column, above = here + quads + 1;
      mesh.triangles.insert(mesh.triangles.end(), {here, above, above + 1, here, above + 1, here + 1});
    }
  }
  return mesh;
}

/// Hangs a strip from the edges of a sheet, which hides the cracks to a neighbour of another level.
void AddSkirt(Mesh& mesh, uint32_t quads, float depth) {
  const int32_t last = static_cast<int32_t>(quads), line = last + 1;
  int32_t at = 0;
  // Walks once around the rim and ends where it began: with 8 quads the corners are 0, 8, 80, 72
  // and 0 again.
  for (const int32_t step : {1, line, -1, -line}) {
    for (int32_t i = 0; i < last; ++i, at += step) {
      const auto from = static_cast<uint32_t>(at), to = static_cast<uint32_t>(at + step);
      const auto below = static_cast<uint32_t>(mesh.vertices.size());
      for (const uint32_t top : {from, to}) {
        const Vec3 corner = mesh.vertices[top];
        mesh.vertices.push_back({corner.x, std::max(corner.y - depth, 0.0f), corner.z});
        mesh.uv.push_back(Vec2(mesh.uv[top]));
      }
      mesh.triangles.insert(mesh.triangles.end(), {from, to, below + 1, from, below + 1, below});
    }
  }
}

Mesh ShapeGround(const Landscape& land, const PatchKey& key) {
  const Rect area = key.Area();
  const uint32_t quads = key.level == 0 ? 8 : 12;
  const float step = area.width / static_cast<float>(quads);
  Mesh mesh = Sheet(area, land.Side(), quads);
  for (Vec3& vertex : mesh.vertices) {
    const Vec2 place{area.x + vertex.x, area.y + vertex.z};
    // The grid's own step is the grain, so crests too narrow for its quads are left out. Levels
    // therefore differ in height along a shared edge, which is why the skirt is needed.
    vertex.y = land.HeightAt(place, step);
  }
  if (std::ranges::all_of(mesh.vertices, [](const Vec3& vertex) { return vertex.y == 0; })) {
    constexpr float CLOUD_STEP = 64;  // fine enough for the shadows of clouds
    // Flat ground needs no skirt, as AddSkirt stops at height 0 anyway. A patch of level 0 becomes
    // a single quad, one of level 3 has 8 on each side, and larger ones stay at 12.
    return Sheet(area, land.Side(), std::min(static_cast<uint32_t>(area.width / CLOUD_STEP), quads));
  }
  AddSkirt(mesh, quads, step);
  return mesh;
}

/// A sheet without what is far from all water.
Mesh ShapeWater(const Landscape& land, const Rect& area) {
  constexpr uint32_t QUADS = 8;
  constexpr float NEAR_WATER = 0.3f;
  Mesh mesh = Sheet(area, land.Side(), QUADS);
  std::vector<float> shares;
  for (const Vec3& vertex : mesh.vertices) shares.push_back(land.CoverAt({area.x + vertex.x, area.y + vertex.z}).water);
  // Water at every vertex: nothing has to be cut away, so one quad will do.
  if (std::ranges::min(shares) > NEAR_WATER) return Sheet(area, land.Side(), 1);
  const auto isDry = [&](uint32_t index) { return shares[index] < NEAR_WATER; };
  const auto all = std::exchange(mesh.triangles, {});
  for (auto corner = all.begin(); corner != all.end(); corner += 3) {
    // A triangle goes only if all three corners are dry, so the sheet reaches a little past the
    // shore. If none is left, Make takes the patch for dry and keeps no depths.
    if (!std::all_of(corner, corner + 3, isDry)) mesh.triangles.insert(mesh.triangles.end(), corner, corner + 3);
  }
  return mesh;
}

}  // namespace

GroundPatch GroundPatch::Make(const Landscape& land, const PatchKey& key, bool hasTrees) {
  constexpr float SHADOW_REACH = 18;  // trees beyond the edges still darken it
  const Rect area = key.Area();
  const Rect around = Inset(area, -SHADOW_REACH);
  std::vector<Tree> trees;
  if (hasTrees && key.level <= LAST_LEVEL_WITH_TREES) trees = FindTrees(land, around);
  if (hasTrees && key.level <= LAST_LEVEL_WITH_WOODS) {
    const auto hedges = FindHedges(land, around);
    trees.insert(trees.end(), hedges.begin(), hedges.end());
  }

  GroundPatch patch;
  GroundPainter painter(land, area);
  painter.PaintShadows(trees);
  if (key.level <= LAST_LEVEL_WITH_WOODS) {
    patch.woods = ShapeWoods(trees, area, key.level == 0 ? TreeDetail::Fine : TreeDetail::Plain);
  } else {
    painter.PaintCrowns(trees);
  }
  patch.picture = painter.Picture();
  patch.ground = ShapeGround(land, key);
  if (key.level <= LAST_LEVEL_WITH_WAVES) patch.water = ShapeWater(land, area);
  if (!patch.water.triangles.empty()) patch.depths = painter.Depths();
  return patch;
}

}  // namespace kx
