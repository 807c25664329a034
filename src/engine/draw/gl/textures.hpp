#pragma once

#include <array>

#include "engine/draw/bitmap.hpp"
#include "engine/draw/gl/context.hpp"

namespace engine {
class Texture;
}

namespace engine::gl {

/// How a texture is read between its pixels. Each is dearer than the one before, which counts in software.
enum class Filter : uint8_t {
  Nearest,
  Linear,
  Reducing  ///< from smaller copies where it is drawn small, so that it stays calm
};

enum class Wrap : uint8_t { Clamp, Repeat };

/// An empty texture, or one with the given pixels, which is left bound. `format` is GL_RGBA or GL_RED.
Name MakeTexture(int width, int height, GLenum format, const void* pixels);

/// The texture on the card, where it goes when first asked for. One that is too large for it is logged and reduced.
GLuint OnCard(const Texture& texture, Filter filter);

/// The ways of reading textures. Shared in the context.
class Samplers {
 public:
  Samplers();
  void Bind(int unit, GLuint texture, Filter filter, Wrap wrap) const;

 private:
  std::array<std::array<Name, 2>, 3> _samplers;
};

/// One large texture that letters and small pictures share, so that a window is drawn in a few calls.
/// It is filled shelf by shelf and emptied as a whole.
class Atlas {
 public:
  Atlas();

  GLuint Texture() const { return _texture; }
  int Side() const { return _side; }
  /// Whether a picture is small enough to belong here.
  bool Takes(int width, int height) const;
  bool Has(const AtlasPlace& place) const { return place.edition == _edition; }
  /// Returns false when there is no room.
  bool Add(int width, int height, const Pixel* pixels, AtlasPlace& place);
  /// Leaves only a white pixel at 0, 0.
  void Empty();

 private:
  struct Shelf {
    int y, height, used;
  };

  int _side;
  Name _texture;
  uint32_t _edition = 0;
  std::vector<Shelf> _shelves;
};

}  // namespace engine::gl
