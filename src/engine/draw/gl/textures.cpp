/*
 * Puts pictures on the graphics card and settles how shaders read them. OnCard uploads a bitmap
 * when it is first asked for, through MakeFor and MakeTexture, and keeps the result with the
 * bitmap. Samplers holds a sampler object for each pair of filter and wrap, and Bind puts a
 * texture and a sampler on a unit together. Atlas packs small pictures into shelves of one texture
 * and marks their places with an edition, so that emptying it makes old places void.
 */
#include "engine/draw/gl/textures.hpp"

#include <algorithm>

#include "base/log.hpp"
#include "engine/draw/texture.hpp"

namespace engine::gl {

struct OwnTexture {
  Name name;
  bool hasSmallerCopies = false;
};

namespace {

/// Every `step`th pixel of every `step`th row.
Name MakeThinned(const Bitmap& bitmap, int step) {
  std::vector<Pixel> pixels;
  for (int y = 0; y < bitmap.height; y += step) {
    for (int x = 0; x < bitmap.width; x += step) pixels.push_back(bitmap.pixels[size_t(y) * bitmap.width + x]);
  }
  // Both sizes round up, as the loops do: 5 pixels with a step of 2 give columns 0, 2 and 4, and
  // (5 + 1) / 2 = 3.
  return MakeTexture((bitmap.width + step - 1) / step, (bitmap.height + step - 1) / step, GL_RGBA, pixels.data());
}

Name MakeFor(const Texture& texture) {
  const Bitmap& bitmap = *texture.GetBitmap();
  const int largest = Context::Current().largestTexture, side = std::max(bitmap.width, bitmap.height);
  if (side <= largest) return MakeTexture(bitmap.width, bitmap.height, GL_RGBA, bitmap.pixels.data());
  base::Log::Error(
      "The picture \"{}\" has {} × {} pixels, but the graphics card takes no more than {} a side, so it is shown "
      "coarser. Make it smaller, or cut it into parts.",
      texture.name, bitmap.width, bitmap.height, largest);
  // The step rounds up so that the longer side fits: 10000 pixels with a limit of 4096 give a step
  // of 3 and 3334 pixels. Both axes share it, which keeps the proportions.
  return MakeThinned(bitmap, (side + largest - 1) / largest);
}

}  // namespace

Name MakeTexture(int width, int height, GLenum format, const void* pixels) {
  Name texture(Name::Texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexImage2D(GL_TEXTURE_2D, 0, format == GL_RED ? GL_R8 : GL_RGBA8, width, height, 0, format, GL_UNSIGNED_BYTE,
               pixels);
  return texture;
}

GLuint OnCard(const Texture& texture, Filter filter) {
  auto& own = texture.GetBitmap()->onCard;
  if (!own || !own->name) own = std::make_shared<OwnTexture>(MakeFor(texture));
  // The flag is set and its old value tested in one go, so the smaller copies are made once per
  // upload, and not before a reducing filter asks.
  if (filter == Filter::Reducing && !std::exchange(own->hasSmallerCopies, true)) {
    glBindTexture(GL_TEXTURE_2D, own->name);
    glGenerateMipmap(GL_TEXTURE_2D);
  }
  return own->name;
}

Samplers::Samplers() {
  const GLint reducing = Context::Current().isSoftware ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
  const GLint filters[] = {GL_NEAREST, GL_LINEAR, reducing}, wraps[] = {GL_CLAMP_TO_EDGE, GL_REPEAT};
  // The order of both arrays must match the enums, since Bind uses their values as indices.
  for (size_t filter = 0; filter < std::size(filters); ++filter) {
    for (size_t wrap = 0; wrap < std::size(wraps); ++wrap) {
      const GLuint sampler = _samplers[filter][wrap] = Name(Name::Sampler);
      glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, filters[filter]);
      // GL takes no mipmap filter for enlarging, so the reducing one becomes linear here.
      glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, filters[filter] == GL_NEAREST ? GL_NEAREST : GL_LINEAR);
      glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, wraps[wrap]);
      glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, wraps[wrap]);
    }
  }
}

void Samplers::Bind(int unit, GLuint texture, Filter filter, Wrap wrap) const {
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, texture);
  glBindSampler(unit, _samplers[size_t(filter)][size_t(wrap)]);
  // Textures are made and filled on a unit that no shader reads.
  glActiveTexture(GL_TEXTURE2);
}

Atlas::Atlas()
    : _side(std::min(Context::Current().isSoftware ? 2048 : 4096, Context::Current().largestTexture)),
      _texture(MakeTexture(_side, _side, GL_RGBA, nullptr)) {
  Empty();
}

bool Atlas::Takes(int width, int height) const {
  // With a side of 4096, 512 × 512 and 2048 × 128 both just pass, at 262144 pixels.
  return std::max(width, height) <= _side / 2 && width * height <= _side * _side / 64;
}

bool Atlas::Add(int width, int height, const Pixel* pixels, AtlasPlace& place) {
  constexpr int STEP = 8;  // pictures of about the same height share a shelf
  const int shelfHeight = (height + STEP - 1) / STEP * STEP;
  auto shelf = std::find_if(_shelves.begin(), _shelves.end(),
                            [&](const Shelf& s) { return s.height == shelfHeight && s.used + width <= _side; });
  if (shelf == _shelves.end()) {
    const int y = _shelves.empty() ? 0 : _shelves.back().y + _shelves.back().height;
    // Tested before the shelf is added, so a refused picture leaves the shelves as they were.
    if (y + shelfHeight > _side || width > _side) return false;
    shelf = _shelves.insert(shelf, {y, shelfHeight, 0});
  }
  place = {_edition, uint16_t(shelf->used), uint16_t(shelf->y)};
  shelf->used += width;
  glBindTexture(GL_TEXTURE_2D, _texture);
  glTexSubImage2D(GL_TEXTURE_2D, 0, place.x, place.y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  return true;
}

void Atlas::Empty() {
  static uint32_t editions = 0;  // of all atlases, so that a place in an earlier context's is none in this one
  _edition = ++editions;
  _shelves.clear();
  constexpr Pixel WHITE{255, 255, 255, 255};
  AtlasPlace corner;
  // Must be the first picture added, since that one lands at 0, 0.
  Add(1, 1, &WHITE, corner);
}

}  // namespace engine::gl
