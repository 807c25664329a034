/*
 * Hands out a sprite's texture for a wanted size and remembers up to eight sizes, the latest used
 * last. Sprites with SVG text are drawn on demand, while those made from a texture return that one
 * whatever the size.
 */
#include "engine/draw/sprite.hpp"

#include "base/log.hpp"

namespace engine {
namespace {

constexpr size_t MOST_SIZES = 8;
constexpr int LARGEST_SIDE = 4096;

}  // namespace

Sprite::Sprite(std::string svg, Vec2 size, Kind kind, Borders borders)
    : _svg(std::move(svg)), _size(size), _kind(kind), _borders(borders) {}

Sprite::Sprite(TexturePtr texture, Kind kind, Borders borders)
    : _size{float(texture->Width()), float(texture->Height())},
      _kind(kind),
      _borders(borders),
      _rendered{{texture->Width(), texture->Height(), texture}} {}

TexturePtr Sprite::Render(int width, int height) const {
  if (_svg.empty()) return _rendered.back().texture;
  width = std::clamp(width, 1, LARGEST_SIDE);
  height = std::clamp(height, 1, LARGEST_SIDE);
  auto found = std::find_if(_rendered.begin(), _rendered.end(),
                            [&](const Rendered& r) { return r.width == width && r.height == height; });
  if (found != _rendered.end()) {
    std::rotate(found, found + 1, _rendered.end());
  } else {
    if (_rendered.size() >= MOST_SIZES) _rendered.erase(_rendered.begin());
    const auto standIn = std::find_if(_rendered.begin(), _rendered.end(), [&](const Rendered& r) {
      return r.texture && r.width >= width && r.height >= height && r.width < width * 1.3f && r.height < height * 1.3f;
    });
    // A size that is new here borrows a texture less than 1.3 times as large, such as 120 for 100,
    // and gets its own when asked for again.
    if (standIn != _rendered.end()) {
      // An index, since push_back may move the entries and leave the iterator dangling.
      const size_t place = standIn - _rendered.begin();
      _rendered.push_back({width, height, nullptr});
      return _rendered[place].texture;
    }
    _rendered.push_back({width, height, nullptr});
  }
  TexturePtr& texture = _rendered.back().texture;
  if (!texture) {
    // Set first, so that it stays if the drawing throws. The size is then not tried again while
    // its entry lasts.
    texture = Texture::Missing();
    base::Guard("sprite", [&] { texture = Texture::Make(Image::FromSvg(_svg, width, height)); });
  }
  return texture;
}

TexturePtr Sprite::RenderScaled(float scale) const {
  if (_svg.empty()) return _rendered.back().texture;
  return Render(int(std::lround(_size.x * scale)), int(std::lround(_size.y * scale)));
}

}  // namespace engine
