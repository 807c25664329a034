#include "engine/space/painter/patterns.hpp"

#include <algorithm>

#include "engine/core/math.hpp"

namespace engine {
namespace {

float Smooth(float t) { return t * t * (3 - 2 * t); }
uint8_t ToByte(float value) { return uint8_t(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); }

/// From -1 to 1, over a lattice with so many cells across and down the unit square.
float LatticeNoise(Vec2 at, uint32_t across, uint32_t down, uint32_t seed) {
  const auto corner = [&](uint32_t x, uint32_t y) {
    uint32_t hash = (x % across * 374761393u + y % down * 668265263u) ^ seed * 2246822519u;
    hash = (hash ^ hash >> 13) * 1274126177u;
    return float((hash ^ hash >> 16) & 0xffff) / 0x8000 - 1;
  };
  const float x = at.x * across, y = at.y * down;
  const auto left = uint32_t(x), top = uint32_t(y);
  return Lerp(Lerp(corner(left, top), corner(left + 1, top), Smooth(x - left)),
              Lerp(corner(left, top + 1), corner(left + 1, top + 1), Smooth(x - left)), Smooth(y - top));
}

template <class Paint>
Image MakePattern(int side, const Paint& paint) {
  Image image(side, side);
  for (int y = 0; y < side; ++y) {
    for (int x = 0; x < side; ++x) image.At(x, y) = paint(Vec2{x + 0.5f, y + 0.5f} / float(side));
  }
  return image;
}

}  // namespace

Image MakeNoise() {
  return MakePattern(256, [](Vec2 at) {
    const float grain = 0.014f * LatticeNoise(at, 9, 9, 1) + 0.016f * LatticeNoise(at, 37, 37, 2) +
                        0.022f * LatticeNoise(at, 110, 110, 3);
    const auto waves = [](Vec2 p, uint32_t seed) {
      return 0.3f * LatticeNoise(p, 5, 11, seed) + 0.2f * LatticeNoise(p, 13, 29, seed + 1);
    };
    // Sheared by whole turns, which hides the lattice and still repeats.
    return Pixel{ToByte(0.5f + grain), ToByte(0.5f + waves({at.x + at.y, at.y}, 4)),
                 ToByte(0.5f + waves({at.x + 1 - at.y, at.y}, 6)), 255};
  });
}

Image MakePuff() {
  return MakePattern(64, [](Vec2 at) {
    const Vec2 out = (at - Vec2{0.5f, 0.5f}) * 2;
    const float billows = 0.65f * LatticeNoise(at, 5, 5, 9) + 0.35f * LatticeNoise(at, 11, 11, 10);
    const float toEdge = 1 - out.Length(), cover = std::clamp((toEdge - 0.02f) * 3, 0.0f, 1.0f);
    const float alpha = cover * Smooth(std::clamp(toEdge * 1.5f + 0.2f * billows, 0.0f, 1.0f));
    // The light comes from the top left. The very middle is white, for lines and trails that have no picture.
    const uint8_t light = ToByte(1 - (0.2f * (out.x + out.y) + (0.3f - 0.4f * billows) * out.Length()) * out.Length());
    return Pixel{light, light, light, ToByte(alpha)};
  });
}

}  // namespace engine
