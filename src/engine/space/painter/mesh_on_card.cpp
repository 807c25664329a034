/*
 * Readies a mesh for drawing: it is checked and measured once, its vertices are uploaded when
 * first bound, and its shadows are baked into small blurred textures seen from above. The
 * constructor needs no OpenGL, but `Bind` and both shadow methods make objects there on first use
 * and so need a current context. All of it is kept, so each call must pass the same unchanged
 * mesh; only a cast shadow is baked anew, when the sun has moved.
 */
#include "engine/space/painter/mesh_on_card.hpp"

#include <algorithm>
#include <cstddef>

#include "engine/draw/gl/textures.hpp"

namespace engine {
namespace {

// `Bind` describes these fields to the shaders by type, count and offset, so a change here needs
// one there.
struct PackedVertex {
  Vec3 place;
  std::array<int8_t, 4> normalAndOwned;
  Pixel color;
  Vec2 uv;
};

PackedVertex Pack(const Mesh& mesh, size_t i) {
  // An empty list gives the default value for each vertex; any other must be as long as the
  // vertices, which `IsSound` checks.
  const auto either = [&]<class T>(const std::vector<T>& values) { return values.empty() ? T() : values[i]; };
  const auto byte = [](float value) { return uint8_t(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); };
  const auto withSign = [](float value) { return int8_t(std::lround(std::clamp(value, -1.0f, 1.0f) * 127)); };
  const Vec3 n = either(mesh.normals);
  const Color c = either(mesh.colors);
  return {mesh.vertices[i],
          {withSign(n.x), withSign(n.y), withSign(n.z), withSign(either(mesh.owned))},
          {byte(c.r), byte(c.g), byte(c.b), byte(c.a)},
          either(mesh.uv)};
}

bool IsSound(const Mesh& mesh) {
  const size_t count = mesh.vertices.size();
  const auto fits = [&](const auto& values) { return values.empty() || values.size() == count; };
  if (fits(mesh.normals) && fits(mesh.colors) && fits(mesh.uv) && fits(mesh.owned) &&
      std::all_of(mesh.triangles.begin(), mesh.triangles.end(), [&](uint32_t index) { return index < count; })) {
    // Having no whole triangle also keeps a mesh from being drawn, but it is not reported as an
    // error.
    return mesh.triangles.size() >= 3;
  }
  Log::Error(
      "A mesh of {} vertices is not drawn: give it one normal, colour, uv and owner's mark for each or none, "
      "and only triangles of these vertices",
      count);
  return false;
}

/// How high a mesh is at each point of a grid over x and z; 0 where there is nothing.
struct HeightGrid {
  /// Raises the points within a triangle, and the one nearest to its middle, so that thin things aren't lost.
  void Cover(Vec2 a, Vec2 b, Vec2 c, float height) {
    const auto side = [](Vec2 from, Vec2 to, Vec2 p) {
      return (to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x);
    };
    const auto raise = [&](int x, int y) { At(x, y) = std::max(At(x, y), height); };
    // The points are in texels and, thanks to the margin, never negative, so cutting off the
    // fraction finds the texel they lie in.
    raise(int((a.x + b.x + c.x) / 3), int((a.y + b.y + c.y) / 3));
    const float sense = side(a, b, c);
    for (int y = int(std::min({a.y, b.y, c.y})); y <= int(std::max({a.y, b.y, c.y})); ++y) {
      for (int x = int(std::min({a.x, b.x, c.x})); x <= int(std::max({a.x, b.x, c.x})); ++x) {
        const Vec2 p{x + 0.5f, y + 0.5f};
        // Multiplying by `sense` makes the test work for corners in either direction. A triangle
        // seen edge-on has a `sense` of 0 and raises only its middle.
        if (sense != 0 && std::min({side(a, b, p) * sense, side(b, c, p) * sense, side(c, a, p) * sense}) >= 0)
          raise(x, y);
      }
    }
  }
  float& At(int x, int y) { return heights[size_t(y) * width + x]; }

  int width, depth;
  // Made from `width` and `depth`, so it must be declared after them.
  std::vector<float> heights = std::vector<float>(size_t(width) * depth);
};

/// One pass of 1, 2, 1 over values that are `step` apart. The margin of the grid keeps its rows from mixing.
void Blur(std::vector<uint8_t>& values, size_t step) {
  // Reads from a copy, or each value would be blurred with a neighbour already done. A lone 255
  // becomes 127 with 63 on either side.
  const std::vector<uint8_t> before = values;
  for (size_t i = step; i + step < values.size(); ++i) {
    values[i] = uint8_t((before[i - step] + 2 * before[i] + before[i + step]) / 4);
  }
}

Rect AreaAround(const std::vector<Vec2>& points) {
  // There must be at least one point; a sound mesh has vertices.
  const auto [left, right] = std::ranges::minmax(points, {}, &Vec2::x);
  const auto [near, far] = std::ranges::minmax(points, {}, &Vec2::y);
  return {left.x, near.y, right.x - left.x, far.y - near.y};
}

MeshOnCard::Silhouette MakeSilhouette(const Mesh& mesh, Shadow shadow, Vec2 lean) {
  // Each blur spreads the shade by one texel, so one more than their number leaves an empty rim
  // around the texture.
  constexpr int BLURS = 2, MARGIN = BLURS + 1;
  constexpr float FEWEST_TEXELS = 28, MOST_TEXELS = 200;
  constexpr float FLAT = 0.03f;  // of the height: yards and plinths up to there cast nothing
  const Bounds3 bounds = mesh.Bounds();
  std::vector<Vec2> points;
  // Slides each point along the sun's rays to the ground: at height 4 a lean of {0.5, 0} moves it
  // by 2 in x. What is below 0 stays in place.
  for (const Vec3& v : mesh.vertices) points.push_back(Vec2{v.x, v.z} + lean * std::max(v.y, 0.0f));
  const Rect covers = AreaAround(points);
  const float longest = std::max({covers.width, covers.height, 1e-3f});
  const float texelsPerHeight = lean == Vec2() ? 12 : 32;  // a true shadow can afford to be crisper
  // Finer for low meshes, within limits set by the longest side. A mesh 20 long and 6 high without
  // lean gets 6 / 12 = 0.5, between 0.1 and 0.71, which makes 40 + 1 + 6 = 47 texels.
  const float texel = std::clamp(bounds.Size().y / texelsPerHeight, longest / MOST_TEXELS, longest / FEWEST_TEXELS);
  HeightGrid grid{int(covers.width / texel) + 1 + 2 * MARGIN, int(covers.height / texel) + 1 + 2 * MARGIN};
  const Rect area{covers.x - MARGIN * texel, covers.y - MARGIN * texel, grid.width * texel, grid.depth * texel};

  for (Vec2& point : points) point = (point - Vec2{area.x, area.y}) / texel;
  for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    const uint32_t a = mesh.triangles[i], b = mesh.triangles[i + 1], c = mesh.triangles[i + 2];
    const float height = std::max({mesh.vertices[a].y, mesh.vertices[b].y, mesh.vertices[c].y});
    if (shadow == Shadow::Standing && height < bounds.high.y * FLAT) continue;
    // The small minimum lets a triangle at or below height 0 still count as covered, since 0 marks
    // an empty texel.
    grid.Cover(points[a], points[b], points[c], std::max(height, 1e-3f));
  }

  std::vector<uint8_t> shade;
  float sum = 0, covered = 0;
  for (const float height : grid.heights) {
    shade.push_back(height > 0 ? 255 : 0);
    sum += height;
    covered += height > 0;
  }
  for (int i = 0; i < BLURS; ++i) {
    Blur(shade, 1);
    // A step of a whole row blurs across the rows, as a step of 1 does along them.
    Blur(shade, grid.width);
  }
  return {gl::MakeTexture(grid.width, grid.depth, GL_RED, shade.data()), area,
          lean == Vec2() ? sum / std::max(covered, 1.0f) : 0, lean};
}

}  // namespace

MeshOnCard::MeshOnCard(const Mesh& mesh) : isSound(IsSound(mesh)) {
  const Bounds3 bounds = mesh.Bounds();
  center = bounds.Center();
  top = bounds.high.y;
  for (const Vec3& vertex : mesh.vertices) {
    // One coordinate that is infinite or not a number spoils the sum, so a single test covers all
    // three.
    isSound &= std::isfinite(vertex.x + vertex.y + vertex.z);
    radius = std::max(radius, (vertex - center).Length());
  }
}

void MeshOnCard::Bind(const Mesh& mesh) {
  if (_layout) return glBindVertexArray(_layout);
  std::vector<PackedVertex> packed;
  packed.reserve(mesh.vertices.size());
  for (size_t i = 0; i < mesh.vertices.size(); ++i) packed.push_back(Pack(mesh, i));

  // Comes first because the vertex array records the index buffer and the attributes that are set
  // while it is bound.
  glBindVertexArray(_layout = gl::Name(gl::Name::VertexArray));
  _indices = gl::MakeBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.triangles);
  _vertices = gl::MakeBuffer(GL_ARRAY_BUFFER, packed);
  gl::PointTo({{0, 3, GL_FLOAT, offsetof(PackedVertex, place)},
               {1, 4, GL_BYTE, offsetof(PackedVertex, normalAndOwned)},
               {2, 4, GL_UNSIGNED_BYTE, offsetof(PackedVertex, color)},
               {3, 2, GL_FLOAT, offsetof(PackedVertex, uv)}},
              sizeof(PackedVertex));
  // These advance once an instance instead of once a vertex. The vertex array remembers that, so
  // once is enough.
  for (GLuint i = 0; i < INSTANCE_ATTRIBUTES; ++i) glVertexAttribDivisor(FIRST_INSTANCE_ATTRIBUTE + i, 1);
}

const MeshOnCard::Silhouette& MeshOnCard::SilhouetteFor(const Mesh& mesh, Shadow shadow) {
  Silhouette& silhouette = _silhouettes[shadow == Shadow::Flying];
  if (!silhouette.texture) silhouette = MakeSilhouette(mesh, shadow, {});
  return silhouette;
}

const MeshOnCard::Silhouette& MeshOnCard::CastShadow(const Mesh& mesh, int quarterTurns, const Vec3& toSun) {
  // The silhouette is baked in the mesh's own frame, so the sun is turned back by as much as the
  // object was turned. `quarterTurns` goes from 0 to 3.
  const Vec3 sun = Quaternion::About({0, 1, 0}, -90.0f * quarterTurns) * toSun;
  // Away from the sun, for each unit of height: {0.6, 0.8, 0} gives {-0.75, 0}.
  const Vec2 lean = Vec2{-sun.x, -sun.z} / std::max(sun.y, 0.1f);
  Silhouette& silhouette = _castShadows[quarterTurns];
  // Compared exactly, so even a slight move of the sun bakes a new texture in place of the old.
  if (!silhouette.texture || silhouette.lean != lean) silhouette = MakeSilhouette(mesh, Shadow::Standing, lean);
  return silhouette;
}

}  // namespace engine
