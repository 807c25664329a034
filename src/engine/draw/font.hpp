#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.hpp"

// Fonts and the shapes of their letters. Only the text layout and the canvas read this header.

namespace engine {

struct Coverage;

/// What a name like "title" stands for: font files, looked for by file name in the system's and the client's fonts.
/// The first one that has a letter draws it. "File.ttc#3" takes the fourth font of a collection.
struct FontFamily {
  std::vector<std::string> regular, bold;
};

/// One letter as the shaping placed it.
struct ShapedGlyph {
  int face = 0;
  uint32_t index = 0;
  float x = 0, y = 0, advance = 0;  ///< for size 1
  size_t offset = 0;                ///< first byte of what it stands for
};

/// All fonts of the program. Main thread only.
class Fonts {
 public:
  static void Define(const std::string& name, FontFamily family);

  /// The faces of a family in the order in which they are asked for a letter. An unknown name is logged once.
  static const std::vector<int>& Faces(const std::string& name, bool bold);
  static bool Has(int face, char32_t letter);

  /// From the baseline up and down, for size 1.
  static float Ascent(int face);
  static float Descent(int face);

  /// Turns bytes `begin` to `end` into glyphs from left to right.
  static void Shape(int face, std::string_view text, size_t begin, size_t end, bool isRightToLeft,
                    std::vector<ShapedGlyph>& out);

  /// How letters are turned, scaled and stroked, in 1/64 pixel.
  struct Pen {
    /// `axes` turn and scale from size 1; `outline` is a stroke's half width in pixels, 0 for the letter itself.
    Pen(const Affine& axes, float outline);

    int32_t a, b, c, d, outline;
  };
  /// The shape of a glyph as it falls on the pixels, moved by a part of one. Valid until `TrimShapes`.
  static const Coverage& Raster(int face, uint32_t index, const Pen& pen, Vec2 shift);
  /// Starts afresh when there are too many shapes.
  static void TrimShapes();
};

}  // namespace engine
