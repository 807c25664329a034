/*
 * Turns a few nodes into a smooth line of points, and points into a flat textured band.
 * CurveThrough spreads its segments evenly over the spans between nodes, not by length. Ribbon
 * lays one row of vertices across each point, widened at bends by Mitre, and joins neighbouring
 * rows with triangles.
 */
#include "engine/space/ribbon.hpp"

#include <algorithm>

#include "engine/draw/color.hpp"

namespace engine {
namespace {

Vec3 CatmullRom(Vec3 before, Vec3 from, Vec3 to, Vec3 after, float t) {
  // Relative to `from`, which keeps the precision far out on a map.
  const Vec3 way = to - from, leaving = (to - before) / 2, arriving = (after - from) / 2;
  // At t = 0 this is `from`; at t = 1 the terms add up to `way`, which ends at `to`.
  return from + (leaving + (way * 3 - leaving * 2 - arriving + (leaving + arriving - way * 2) * t) * t) * t;
}

Vec3 RightOf(Vec3 from, Vec3 to) { return Cross({0, 1, 0}, to - from).Normalized(); }

/// To the right at a bend, and so much longer than 1 that the band keeps its width.
Vec3 Mitre(Vec3 rightBefore, Vec3 rightAfter) {
  constexpr float LONGEST = 2;
  const Vec3 middle = (rightBefore + rightAfter).Normalized();
  if (middle == Vec3{}) return rightAfter;
  // A right angle gives 1 / 0.71, about 1.41 times the width; the floor of 1 / 2 stops sharp bends
  // from growing spikes.
  return middle / std::max({Dot(middle, rightBefore), Dot(middle, rightAfter), 1 / LONGEST});
}

}  // namespace

std::vector<Vec3> CurveThrough(std::span<const Vec3> nodes, CurveEnds ends, int segments) {
  const int count = static_cast<int>(nodes.size());
  const int first = ends == CurveEnds::Guided ? 1 : 0;
  const int spans = ends == CurveEnds::Closed ? count : count - 1 - 2 * first;
  // Guided needs four nodes: 4 - 1 - 2 leaves one span, while three nodes leave none.
  if (count < 2 || spans < 1 || segments < 1) return {};
  const auto node = [&](int i) {
    return nodes[ends == CurveEnds::Closed ? (i + count) % count : std::clamp(i, 0, count - 1)];
  };
  std::vector<Vec3> points;
  for (int segment = 0; segment < segments; ++segment) {
    // With 3 spans and 24 segments, segment 10 gives 30: one whole span and 6 / 24 of the next.
    const int steps = segment * spans, i = first + steps / segments;
    const float part = static_cast<float>(steps % segments) / static_cast<float>(segments);
    points.push_back(CatmullRom(node(i - 1), node(i), node(i + 1), node(i + 2), part));
  }
  points.push_back(node(first + spans));
  return points;
}

Mesh Ribbon(std::span<const Vec3> given, const RibbonStyle& style) {
  std::vector<Vec3> points(given.begin(), given.end());
  // A point repeated at once would have no direction to the next. Only neighbours are dropped, so
  // a closing point stays.
  points.erase(std::unique(points.begin(), points.end()), points.end());
  if (points.size() < 2) return {};
  const size_t last = points.size() - 1;
  const bool isClosed = points.front() == points.back();

  struct Lane {
    float right, v;
    Color color;
  };
  const float left = style.shift - style.width / 2, right = left + style.width;
  std::vector<Lane> lanes = {{left, 0, style.left}, {right, 1, style.right}};
  if (style.featherWidth > 0) {
    lanes.insert(lanes.begin(), {left - style.featherWidth, 0, WithAlpha(style.left, 0)});
    lanes.push_back({right + style.featherWidth, 1, WithAlpha(style.right, 0)});
  }

  Mesh mesh;
  float length = 0;
  for (size_t i = 0; i <= last; ++i) {
    if (i > 0) length += (points[i] - points[i - 1]).Length();
    // On a closed way the last point is the first again, so its neighbour is the one before; both
    // ends get the same mitre.
    const Vec3 before = points[i > 0 ? i - 1 : isClosed ? last - 1 : 0];
    const Vec3 after = points[i < last ? i + 1 : isClosed ? 1 : last];
    const Vec3 across = Mitre(RightOf(before, points[i]), RightOf(points[i], after));
    for (const Lane& lane : lanes) {
      mesh.vertices.push_back(points[i] + across * lane.right);
      mesh.colors.push_back(lane.color);
      mesh.uv.push_back({length, lane.v});
    }
  }
  for (Vec2& uv : mesh.uv) uv.x /= style.repeatLength > 0 ? style.repeatLength : length;
  mesh.normals.assign(mesh.vertices.size(), {0, 1, 0});

  const auto row = static_cast<uint32_t>(lanes.size());
  for (uint32_t a = 0; a < last * row; ++a) {
    // The last vertex of a row has nothing to its right. In rows of 2, vertex 0 makes the
    // triangles 0, 2, 3 and 0, 3, 1.
    if (a % row != row - 1)
      mesh.triangles.insert(mesh.triangles.end(), {a, a + row, a + row + 1, a, a + row + 1, a + 1});
  }
  return mesh;
}

}  // namespace engine
