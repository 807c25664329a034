/*
 * Keeps pictures as shared bitmaps whose colours are multiplied by their alpha, and turns them
 * back into plain images on request. A texture only points to its bitmap, so a change swaps the
 * pointer and leaves earlier holders with the old pixels.
 */
#include "engine/draw/texture.hpp"

#include "base/log.hpp"
#include "engine/draw/bitmap.hpp"

namespace engine {
namespace {

std::shared_ptr<const Bitmap> ToBitmap(const Image& image) {
  auto bitmap = std::make_shared<Bitmap>();
  bitmap->width = image.Width();
  bitmap->height = image.Height();
  bitmap->pixels.assign(image.Pixels().begin(), image.Pixels().end());
  bitmap->isOpaque = true;
  for (Pixel& p : bitmap->pixels) {
    if (p.a == 255) continue;
    // Rounds to the nearest: 200 at alpha 128 becomes 100. `ToImage` makes 199 of that, so the way
    // there and back isn't exact.
    auto part = [&](uint32_t value) { return uint8_t((value * p.a + 127) / 255); };
    p = {part(p.r), part(p.g), part(p.b), p.a};
    bitmap->isOpaque = false;
  }
  return bitmap;
}

Image Chequered() {
  Image image(32, 32, {30, 30, 30, 255});
  for (int y = 0; y < 32; y++) {
    for (int x = 0; x < 32; x++) {
      if ((x / 8 + y / 8) % 2) image.At(x, y) = {255, 0, 220, 255};
    }
  }
  return image;
}

}  // namespace

Texture::Texture(const Image& image) : _bitmap(ToBitmap(image)) {}

TexturePtr Texture::Load(const std::filesystem::path& file) {
  try {
    const TexturePtr texture = Make(Image::Load(file));
    texture->name = file.string();
    return texture;
  } catch (const std::exception& error) {
    base::Log::Error("A picture can't be read: {}", error.what());
    // All failed loads share this one texture, so an `Update` on it would show everywhere.
    return Missing();
  }
}

const TexturePtr& Texture::Missing() {
  static const TexturePtr missing = Make(Chequered());
  return missing;
}

void Texture::Update(const Image& image) { _bitmap = ToBitmap(image); }

int Texture::Width() const { return _bitmap->width; }
int Texture::Height() const { return _bitmap->height; }

Image Texture::ToImage() const {
  Image image(Width(), Height());
  auto pixel = image.Pixels().begin();
  for (const Pixel& p : _bitmap->pixels) {
    const uint32_t alpha = p.a;
    // At alpha 0 the colour was lost in `ToBitmap`, so black comes back, without a division by
    // zero.
    auto part = [&](uint32_t value) { return uint8_t(alpha ? std::min(255u, (value * 255 + alpha / 2) / alpha) : 0); };
    *pixel++ = {part(p.r), part(p.g), part(p.b), p.a};
  }
  return image;
}

}  // namespace engine
