#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.hpp"

namespace engine {

/// The looks of a text. Lengths are in the units of the canvas's transform.
struct TextStyle {
  std::string font = "text";  ///< a name from the style's fonts
  float size = 22;
  bool bold = false;
  Color color;
  float outline = 0;  ///< its width; 0 for none
  Color outlineColor = {0, 0, 0, 1};
  Vec2 shadow;  ///< how far it falls; 0, 0 for none
  Color shadowColor = {0, 0, 0, 0.6f};
  float spacing = 0;     ///< added after each letter
  float lineHeight = 0;  ///< from line to line; 0 takes the font's own
  bool markup = true;    ///< whether "[RRGGBB]" and "[-]" are colours; not so where players type

  bool operator==(const TextStyle&) const = default;
};

enum class Overflow {
  Free,    ///< as long as it is; only line breaks start a new line
  Wrap,    ///< wraps to the width; lines that don't fit the height are left out
  Grow,    ///< wraps to the width and takes the height it needs
  Shrink,  ///< made smaller until it fits width and height
};

enum class Align { Left, Center, Right };

/// The space a text may take. A side of 0 has no limit.
struct TextBox {
  float width = 0, height = 0;
  Overflow overflow = Overflow::Free;
  Align align = Align::Left;

  bool operator==(const TextBox&) const = default;
};

/// A text put into lines, ready to be measured and drawn as often as needed. "[RRGGBB]" opens a colour in it and "[-]"
/// returns to the one before. Letters that the font lacks come from others. Arabic in its joined forms counts as
/// already put in the order of drawing.
class TextLayout {
 public:
  /// Bytes `begin` to `end` of the text as given, without the line break or space that ended the line.
  struct Line {
    size_t begin = 0, end = 0;
    float x = 0, y = 0, width = 0;  ///< its top left corner
    bool isBackwards = false;       ///< starts at the right, as its paragraph does
  };

  TextLayout() = default;
  TextLayout(std::string_view text, const TextStyle& style, const TextBox& box = {});

  /// The size of what is printed.
  Vec2 GetSize() const { return _size; }
  std::span<const Line> Lines() const { return _lines; }
  float LineHeight() const { return _lineHeight; }
  /// Whether lines were left out for want of height.
  bool IsCut() const { return _isCut; }

  /// Where the caret stands before byte `offset`: the top of its line.
  Vec2 CaretAt(size_t offset) const;
  /// The byte before which a touch puts the caret.
  size_t OffsetAt(Vec2 place) const;
  /// What the letters from byte `begin` to `end` cover: on a line where directions mix, it may be in several parts.
  std::vector<Rect> PlacesOf(size_t begin, size_t end) const;

 private:
  friend class Canvas;
  friend class LayoutBuilder;

  struct Glyph {
    int face = 0;
    uint32_t index = 0;
    float x = 0, y = 0, advance = 0;
    Color color;
    size_t offset = 0;  ///< of its first byte
    bool isBackwards = false;
  };

  TextStyle _style;  ///< as drawn: shrunk texts have a smaller size
  std::vector<Glyph> _glyphs;
  std::vector<Line> _lines;
  Vec2 _size;
  float _lineHeight = 0;
  bool _isCut = false;
};

/// The text without its colour marks.
std::string StripMarkup(std::string_view text);

}  // namespace engine
