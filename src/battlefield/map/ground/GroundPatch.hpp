#pragma once

#include <compare>

#include "engine/draw/image.hpp"
#include "engine/space/mesh.hpp"

namespace kx {

class Landscape;

/// Names a square of the ground. One of level 0 is a block of the map, and each level has twice the side of the last;
/// all have pictures of the same size.
struct PatchKey {
  static constexpr int32_t TOP_LEVEL = 5;

  int32_t level = 0, column = 0, row = 0;

  float Side() const { return static_cast<float>(64 << level); }
  engine::Rect Area() const {
    return {static_cast<float>(column) * Side(), static_cast<float>(row) * Side(), Side(), Side()};
  }
  /// One of its four quarters.
  PatchKey Child(int32_t index) const { return {level - 1, column * 2 + index % 2, row * 2 + index / 2}; }

  auto operator<=>(const PatchKey&) const = default;
};

/// All that is seen of a square of the ground. Its meshes have the square's low corner as their origin.
struct GroundPatch {
  /// On each side. The picture has one more: the outermost lie on the edges, where the neighbours have the same.
  static constexpr int TEXELS = 128;

  engine::Image picture;  ///< with the light painted in
  engine::Image depths;   ///< for the waves: black on land, white in open water
  engine::Mesh ground;
  engine::Mesh woods;  ///< empty from afar, where the trees are in the picture
  engine::Mesh water;  ///< the waves over it; empty where it is dry

  /// Takes a few milliseconds, on any thread.
  static GroundPatch Make(const Landscape& land, const PatchKey& key, bool hasTrees);
};

}  // namespace kx
