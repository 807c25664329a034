#pragma once

#include <string>
#include <vector>

#include "engine/draw/geometry.hpp"
#include "engine/draw/texture.hpp"

namespace engine {

/// A picture that knows how to fill a space. Drawn from an SVG, it is made anew for every size and so always crisp;
/// a plain texture is scaled.
class Sprite {
 public:
  enum Kind {
    Simple,  ///< the whole picture stretched over the target
    Sliced,  ///< corners keep their size, sides stretch along
    Tiled,   ///< repeated at its own size
  };

  /// `svg` is the text of the picture, `size` its own size in units.
  Sprite(std::string svg, Vec2 size, Kind kind = Simple, Borders borders = {});
  explicit Sprite(TexturePtr texture, Kind kind = Simple, Borders borders = {});

  Kind GetKind() const { return _kind; }
  Vec2 GetSize() const { return _size; }
  const Borders& GetBorders() const { return _borders; }
  /// How far the picture reaches beyond its target, for shadows and glows.
  const Borders& GetOutset() const { return _outset; }
  void SetOutset(const Borders& outset) { _outset = outset; }

  /// The picture for so many pixels, or at its own size times `scale`. While the size keeps changing, a slightly larger
  /// one may stand in.
  TexturePtr Render(int width, int height) const;
  TexturePtr RenderScaled(float scale) const;

 private:
  struct Rendered {
    int width, height;
    TexturePtr texture;  ///< none while it was asked for only once
  };

  std::string _svg;
  Vec2 _size;
  Kind _kind;
  Borders _borders, _outset;
  mutable std::vector<Rendered> _rendered;  // the latest used one is the last
};

}  // namespace engine
