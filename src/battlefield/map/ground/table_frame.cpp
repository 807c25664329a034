/*
 * Builds one mesh for the border of the table and the floor around it. Bar sweeps the MOULDING
 * profile along one side, AddTableFrame repeats that bar by quarter turns, and Grain supplies the
 * one texture that the vertex colours tint.
 */
#include "battlefield/map/ground/table_frame.hpp"

#include "base/noise.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/texture.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {
namespace {

/// A face of the moulding, which reaches from the last one to here. The last is the floor of the room.
struct Face {
  float out, height;
  Color color;
};
constexpr Color BRASS = Rgb(0xD9B25E), WALNUT = Rgb(0x74492B), DARK_WALNUT = Rgb(0x4A2C1A), FLOOR = Rgb(0x2B2119);
// The order matters: each neighbouring pair becomes one face, coloured by the second of the two.
// Thirteen entries thus make twelve faces, and the first colour is not used.
constexpr Face MOULDING[] = {
    {0, -4, BRASS},           {0, 5, BRASS},      {3, 8, BRASS},      {9, 8, BRASS},     {10, 6, DARK_WALNUT},
    {22, 12, WALNUT},         {84, 12, WALNUT},   {87, 12, BRASS},    {102, 12, WALNUT}, {116, 2, DARK_WALNUT},
    {116, -150, DARK_WALNUT}, {116, -500, FLOOR}, {4000, -500, FLOOR}};
constexpr float GRAIN_LENGTH = 900, GRAIN_WIDTH = 120;

TexturePtr Grain() {
  constexpr int SIDE = 128;
  Image image(SIDE, SIDE);
  for (int y = 0; y < SIDE; ++y) {
    for (int x = 0; x < SIDE; ++x) {
      // Distance from the middle column mirrors the streaks: column 0 gives 64 and column 127
      // gives 63, so the pattern meets itself along the bar.
      const auto along = static_cast<float>(std::abs(x - SIDE / 2)), across = static_cast<float>(y);  // it repeats
      const float streak =
          base::noise::Rough(along / 22, across / 3 + 2 * base::noise::Waves(along / 14, across / 30, 1), 2);
      const auto grey = static_cast<uint8_t>(170 + 85 * streak);
      image.At(x, y) = {grey, grey, grey, 255};
    }
  }
  return Texture::Make(image);
}

/// The southern bar, around the middle of the table and mitred at both ends.
Mesh Bar(float side) {
  Mesh bar;
  for (size_t i = 1; i < std::size(MOULDING); ++i) {
    const Face &inner = MOULDING[i - 1], &outer = MOULDING[i];
    const auto first = static_cast<uint32_t>(bar.vertices.size());
    for (const Face* edge : {&inner, &outer}) {
      for (const float end : {-1.0f, 1.0f}) {
        // The ends lie as far out as the edge does, which makes the mitre. With a side of 1000,
        // the edge at 116 ends at x = -616 and 616 with z = -616, where the next bar's corner
        // falls too.
        const float reach = side / 2 + edge->out;
        bar.vertices.push_back({end * reach, edge->height, -reach});
        // This is the profile's direction turned by a right angle: a flat step outwards points up,
        // and a drop points away from the table.
        bar.normals.push_back(Vec3{0, outer.out - inner.out, outer.height - inner.height}.Normalized());
        bar.colors.push_back(outer.color);
        bar.uv.push_back({end * reach / GRAIN_LENGTH,
                          (edge->out - edge->height) / (outer.color == FLOOR ? GRAIN_LENGTH : GRAIN_WIDTH)});
      }
    }
    bar.triangles.insert(bar.triangles.end(), {first, first + 1, first + 3, first, first + 3, first + 2});
  }
  return bar;
}

}  // namespace

void AddTableFrame(const Ref<Object>& parent, float side) {
  const Mesh bar = Bar(side);
  Mesh frame;
  for (const float turn : {0.0f, 90.0f, 180.0f, 270.0f})
    frame.Append(bar, {side / 2, 0, side / 2}, Quaternion::Euler({0, turn, 0}));
  const auto renderer = Object::Create("Sandbox", parent)->Add<MeshRenderer>();
  renderer->SetMesh(Share(std::move(frame)));
  renderer->SetSharedMaterial(Share(Material{.name = "table", .texture = Grain()}));
}

}  // namespace kx
