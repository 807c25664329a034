#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/draw/image.hpp"

// What textures and letters are made of. Only the drawing itself reads this header.

namespace engine {

namespace gl {
struct OwnTexture;
}

/// Where a small picture lies in the atlas, as long as that has the same `edition`.
struct AtlasPlace {
  uint32_t edition = 0;
  uint16_t x = 0, y = 0;
};

/// The pixels of a texture, with alpha multiplied in. They never change.
struct Bitmap {
  int width = 0, height = 0;
  std::vector<Pixel> pixels;
  bool isOpaque = false;

  mutable AtlasPlace inAtlas;
  mutable std::shared_ptr<gl::OwnTexture> onCard;
};

/// The shape of a letter: how much of each pixel it covers.
struct Coverage {
  int left = 0, top = 0;  ///< from the pen to the first column, and up to the first row
  int width = 0, height = 0;
  std::vector<uint8_t> values;

  mutable AtlasPlace inAtlas;
};

}  // namespace engine
