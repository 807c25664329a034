/*
 * Turns a styled string into placed glyphs and tells where a caret, a touch or a selection lies
 * among them. A `LayoutBuilder` lives for one constructor call: it reads the bytes into letters,
 * gives them faces and directions, and shapes them once at size 1. Breaking into lines then works
 * on those widths alone, so it can be repeated at other sizes and widths before the glyphs are
 * placed. Inside the builder letters go by index, while the finished layout speaks in bytes of the
 * given text, marks included.
 */
#include "engine/draw/text.hpp"

#include <fribidi/fribidi.h>

#include "base/utf.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/font.hpp"
#include "engine/draw/style.hpp"

namespace engine {
namespace {

/// A colour mark at the start of `text`: its length, or 0. `color` is set by an opening one.
size_t ReadMark(std::string_view text, std::optional<Color>& color) {
  // A closing mark leaves `color` empty but has a length, which is how the caller tells it from
  // plain text.
  if (text.starts_with("[-]")) {
    color.reset();
    return 3;
  }
  // In "[ff8800]" the brackets stand at 0 and 7 with six digits between them, hence 8 bytes. Where
  // `ParseColor` finds no colour, the result is 0 and the bracket is printed like other text.
  if (text.size() < 8 || text[0] != '[' || text[7] != ']' || text[1] == '#') return 0;
  color = ParseColor(text.substr(1, 6));
  return color ? 8 : 0;
}

constexpr char32_t WORD_JOINER = 0x2060;  // takes no room, in any font

struct Letter {
  char32_t code = 0;
  size_t begin = 0, end = 0;  ///< bytes of the text as given
  Color color;
};

// A no-break space isn't among these, so between Latin letters it offers no place for a break.
bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

/// Letters between which a line may end anywhere.
bool IsIdeograph(char32_t c) {
  // U+3000 lies within the first range but counts as a space, so it is taken out here.
  return (c >= 0x2e80 && c < 0xa000 && c != 0x3000) || (c >= 0xac00 && c < 0xd7b0) || (c >= 0xf900 && c < 0xfb00) ||
         (c >= 0xff00 && c < 0xfff0) || (c >= 0x20000 && c < 0x40000);
}

/// Marks that never start a line, and those that never end one.
bool BelongsToLeft(char32_t c) {
  constexpr std::u32string_view MARKS =
      U"!%),.:;?]}¢°·’”†‡›℃∶、。〃〆〕〗〞﹚﹜！＂％＇），．：；？］｝～」』】〉》々ー・…—";
  return MARKS.find(c) != MARKS.npos;
}
bool BelongsToRight(char32_t c) {
  constexpr std::u32string_view MARKS = U"([{£¥‘“‹〈《「『【〔〖〝﹙﹛＄（．［｛￡￥$";
  return MARKS.find(c) != MARKS.npos;
}

// The order of the tests matters. In a row of spaces only the place after the last one is a break,
// and a space outweighs the marks: "a (b" may part before the bracket, while an ideograph followed
// by a full stop may not part.
bool MayBreakBetween(char32_t before, char32_t after) {
  if (IsSpace(after)) return false;
  if (IsSpace(before)) return true;
  if (BelongsToLeft(after) || BelongsToRight(before)) return false;
  return before == '-' || IsIdeograph(before) || IsIdeograph(after);
}

/// How a letter takes part in the order of a line. Arabic in its joined forms has been put in the order of drawing
/// already, so it runs forward. The signs from U+FDF0 stand for whole words, which people type among other Arabic.
FriBidiCharType TypeOf(char32_t c) {
  const FriBidiCharType type = fribidi_get_bidi_type(c);
  const bool isJoined = (c >= 0xfb50 && c < 0xfdf0) || (c >= 0xfe70 && c < 0xff00);
  return isJoined && type == FRIBIDI_TYPE_AL ? FRIBIDI_TYPE_LTR : type;
}

}  // namespace

// Fills one `TextLayout`. `_faces`, `_levels` and `_widths` run parallel to `_letters`, so
// whatever adds or drops letters must do so in `Read`, before the others are made.
class LayoutBuilder {
 public:
  // Each step needs those before it: `Shape` cuts its runs where the face or the level changes.
  // None of them depends on the box.
  LayoutBuilder(TextLayout& layout, std::string_view text, const TextBox& box) : _layout(layout), _box(box) {
    Read(text);
    ChooseFaces();
    ChooseLevels();
    Shape();
  }

  void Build() {
    const float size = _layout._style.size;
    // Each attempt takes 3% of the first size away, not of the last one: 22 becomes 21.34, then
    // 20.68. Attempt 20 ends at 40% of the size, 8.8 here, and its lines are kept even if they are
    // still too large.
    for (int attempt = 0;; attempt++) {
      BreakLines();
      const bool isTooLarge = (_box.width > 0 && _widest > _box.width + 0.01f) ||
                              (_box.height > 0 && _lines.size() * LineHeight() > _box.height + 0.01f);
      if (_box.overflow != Overflow::Shrink || !isTooLarge || attempt == 20) break;
      _layout._style.size = size * (1 - 0.03f * (attempt + 1));
    }
    // Balancing breaks the lines anew, so it has to come before the cut below, which it would
    // undo.
    if (_box.align == Align::Center) BalanceLines();
    if (_box.overflow == Overflow::Wrap && _box.height > 0) {
      // A height of 60 with lines of 25 gives 2.41 and so two lines. At least one line stays,
      // however low the box is. The small addition keeps a rounding error from costing a line that
      // just fits.
      const size_t fitting = std::max<size_t>(1, size_t(_box.height / LineHeight() + 0.01f));
      _layout._isCut = _lines.size() > fitting;
      if (_layout._isCut) _lines.resize(fitting);
    }
    PlaceGlyphs();
  }

 private:
  struct Range {
    size_t begin = 0, end = 0;  // letters
  };

  // Neighbouring letters with the same face and level, shaped together. A run knows nothing of
  // lines and may reach over several of them.
  struct Run : Range {
    FriBidiLevel level = 0;
    std::vector<ShapedGlyph> glyphs;  // from left to right; offsets count letters

    bool IsBackwards() const { return FRIBIDI_LEVEL_IS_RTL(level); }
  };

  void Read(std::string_view text) {
    // A stack of the open colours. The style's own lies at the bottom and is never popped, so a
    // "[-]" too many does nothing.
    std::vector<Color> colors = {Style::Toned(_layout._style.color)};
    for (size_t at = 0; at < text.size();) {
      std::optional<Color> color;
      if (const size_t length = _layout._style.markup && text[at] == '[' ? ReadMark(text.substr(at), color) : 0) {
        if (color) {
          // A mark names no alpha, so it takes that of the style's colour: a half transparent text
          // stays so throughout.
          colors.push_back(WithAlpha(Style::Toned(*color), colors[0].a));
        } else if (colors.size() > 1) {
          colors.pop_back();
        }
        at += length;
        continue;
      }
      const size_t begin = at;
      const char32_t code = base::NextCharacter(text, at);
      // Dropped characters and marks leave gaps between the byte ranges of the letters, but the
      // offsets still fit the given text.
      if (code != '\r' && code != WORD_JOINER) _letters.push_back({code, begin, at, colors.back()});
    }
    _length = text.size();
  }

  void ChooseFaces() {
    // The list must hold at least one face: the first gives the line its measures and stands in
    // for letters that no face has.
    const std::vector<int>& faces = Fonts::Faces(_layout._style.font, _layout._style.bold);
    _mainFace = faces[0];
    int last = _mainFace;
    for (const Letter& letter : _letters) {
      // Spaces and joiners stay with the letters before them, so that they don't part a word.
      if (!(letter.code <= ' ' || letter.code == 0x200d || letter.code == 0x200c ||
            (letter.code >= 0xfe00 && letter.code < 0xfe10))) {
        const auto found =
            std::find_if(faces.begin(), faces.end(), [&](int face) { return Fonts::Has(face, letter.code); });
        last = found == faces.end() ? _mainFace : *found;
      }
      _faces.push_back(last);
    }
  }

  /// Letters of an odd level run from the right, and each level lies within the one below: in an English sentence a
  /// Hebrew name has 1, and a number in that name 2.
  void ChooseLevels() {
    _levels.assign(_letters.size(), 0);
    _paragraphLevels = _levels;
    constexpr char32_t FIRST_BACKWARD_LETTER = 0x590;
    // Text without letters that run from the right keeps level 0 throughout and spares itself the
    // work below.
    if (std::ranges::none_of(_letters, [](const Letter& letter) {
          return letter.code >= FIRST_BACKWARD_LETTER && FRIBIDI_IS_RTL(TypeOf(letter.code));
        }))
      return;

    std::vector<FriBidiChar> codes;
    std::vector<FriBidiCharType> types;
    for (const Letter& letter : _letters) {
      codes.push_back(letter.code);
      types.push_back(TypeOf(letter.code));
    }
    std::vector<FriBidiBracketType> brackets(codes.size());
    // Every paragraph gets its own direction, so a Hebrew one may follow an English one. The line
    // breaks between them are passed over and keep level 0.
    for (size_t begin = 0; begin < codes.size();) {
      const size_t end = std::find(codes.begin() + begin, codes.end(), '\n') - codes.begin();
      const auto length = FriBidiStrIndex(end - begin);
      FriBidiParType direction = FRIBIDI_PAR_ON;  // that of the first letter that has one
      fribidi_get_bracket_types(&codes[begin], length, &types[begin], &brackets[begin]);
      if (fribidi_get_par_embedding_levels_ex(&types[begin], &brackets[begin], length, &direction, &_levels[begin]))
        std::fill_n(_paragraphLevels.begin() + begin, length, FRIBIDI_DIR_TO_LEVEL(direction));
      begin = end + 1;
    }
  }

  // Shapes whole runs and sums the advances by letter. Letters that share one glyph have its width
  // on the letter the glyph points to, and the others stay at 0.
  void Shape() {
    std::string plain;
    std::vector<size_t> letterAt;
    for (size_t i = 0; i < _letters.size(); i++) {
      // Control characters such as tabs are shaped as spaces. The line breaks keep their code in
      // `_letters`, where the loop below looks for them.
      base::AppendCharacter(plain, _letters[i].code < ' ' ? U' ' : _letters[i].code);
      // Gives each new byte the number of its letter: "aé" makes 0, 1, 1, as the second letter
      // takes two bytes.
      letterAt.resize(plain.size(), i);
    }
    _widths.assign(_letters.size(), 0);
    size_t byte = 0;
    for (size_t begin = 0; begin < _letters.size();) {
      size_t end = begin, endByte = byte;
      while (end < _letters.size() && _faces[end] == _faces[begin] && _levels[end] == _levels[begin] &&
             (_letters[end].code == '\n') == (_letters[begin].code == '\n')) {
        end++;
        while (endByte < plain.size() && letterAt[endByte] < end) endByte++;
      }
      if (_letters[begin].code != '\n') {
        Run run{{begin, end}, _levels[begin], {}};
        // The shaper gets the whole text along with the range, and answers with byte offsets into
        // `plain`, which are turned into letters right after.
        Fonts::Shape(_faces[begin], plain, byte, endByte, run.IsBackwards(), run.glyphs);
        for (ShapedGlyph& glyph : run.glyphs) {
          glyph.offset = letterAt[glyph.offset];
          _widths[glyph.offset] += glyph.advance;
        }
        _runs.push_back(std::move(run));
      }
      begin = end;
      byte = endByte;
    }
  }

  // Spacing goes only to letters with a width of their own, so that accents and the rest of a
  // ligature don't widen the text.
  float WidthOf(size_t letter) const {
    const float width = _widths[letter] * _layout._style.size;
    return width > 0 ? width + _layout._style.spacing : width;
  }

  float LineHeight() const {
    const TextStyle& style = _layout._style;
    // A given line height shrinks along with the text: 30 at size 20 becomes 21 at size 14.
    if (style.lineHeight > 0) return style.lineHeight * style.size / _givenSize;
    return (Fonts::Ascent(_mainFace) + Fonts::Descent(_mainFace)) * style.size;
  }

  /// Makes the lines of a short text about equally long, so that no single word is left for the last one.
  void BalanceLines() {
    constexpr size_t MOST_LINES = 6;
    const size_t count = _lines.size();
    // A single line has nothing to balance, and a word that is already parted would only be parted
    // elsewhere.
    if (_box.overflow == Overflow::Free || _box.width <= 0 || count < 2 || count > MOST_LINES || _hasPartedWord) return;
    const float width = _box.width;
    // Halves the span between a width taken as too small and one known to do. For 400 it tries 300
    // first; if that needs no more lines and parts no word, 250 is next, else 350. `enough` holds
    // a width that worked, so the break after the loop keeps the line count.
    float least = width / 2, enough = width;
    while (enough - least > width / 50) {
      _box.width = (least + enough) / 2;
      BreakLines();
      (_lines.size() > count || _hasPartedWord ? least : enough) = _box.width;
    }
    _box.width = enough;
    BreakLines();
    // The given width comes back, since `AlignLines` centres within the box and not within the
    // narrower trial.
    _box.width = width;
  }

  // Fills each line as far as it goes and steps back to the last possible break when a letter is
  // too much. With letters 10 wide and a box of 50, "aaa bb" overflows at the second b; the line
  // closes before the first b, loses its space, and the next one starts with a width of 10.
  void BreakLines() {
    _lines.clear();
    _widest = 0;
    _hasPartedWord = false;
    const float limit =
        _box.overflow != Overflow::Free && _box.width > 0 ? _box.width + 0.01f : std::numeric_limits<float>::max();
    size_t begin = 0, lastBreak = 0;
    float width = 0, widthAtBreak = 0;
    auto close = [&](size_t end, size_t next) {
      // Spaces at a wrap go to neither line. Those before a line break or at the end of the text
      // stay, so that the caret moves on while somebody types them.
      while (end > begin && next < _letters.size() && IsSpace(_letters[end - 1].code) &&
             _letters[next - 1].code != '\n')
        end--;
      _lines.push_back({begin, end});
      float total = 0;
      for (size_t i = begin; i < end; i++) total += WidthOf(i);
      _widest = std::max(_widest, total);
      begin = lastBreak = next;
    };
    for (size_t i = 0; i < _letters.size(); i++) {
      if (_letters[i].code == '\n') {
        close(i, i + 1);
        width = widthAtBreak = 0;
        continue;
      }
      if (i > begin && MayBreakBetween(_letters[i - 1].code, _letters[i].code)) {
        lastBreak = i;
        widthAtBreak = width;
      }
      const float own = WidthOf(i);
      // Spaces may hang over the edge, as they are cut off at the wrap. Letters without width stay
      // with the one before, and the first letter of a line is taken even if it is too wide.
      if (width + own > limit && i > begin && !IsSpace(_letters[i].code) && own > 0) {
        if (lastBreak > begin) {
          // `widthAtBreak` counts from the start of the line, so what is left is the width of the
          // letters that move down.
          width -= widthAtBreak;
          close(lastBreak, lastBreak);
        } else {
          width = 0;
          _hasPartedWord = true;
          close(i, i);
        }
        widthAtBreak = 0;
      }
      width += own;
    }
    // Closes the last line even when it is empty: a text that ends in a line break has one more
    // line, and an empty text has one.
    close(_letters.size(), _letters.size());
  }

  void PlaceGlyphs() {
    const TextStyle& style = _layout._style;
    const float lineHeight = LineHeight();
    // The font's own height is centred in the line: with 30 for the line, an ascent of 16 and a
    // descent of 4, the baseline lies 5 + 16 = 21 below the top.
    const float ascent = Fonts::Ascent(_mainFace) * style.size, own = ascent + Fonts::Descent(_mainFace) * style.size;
    _layout._lineHeight = lineHeight;
    float y = 0;
    for (const Range& line : _lines) {
      const size_t first = _layout._glyphs.size();
      float x = 0;
      for (const Run* run : RunsOf(line)) {
        for (const ShapedGlyph& glyph : run->glyphs) {
          // A run that wraps is met once for each of its lines, and only the glyphs of this line
          // are taken.
          if (glyph.offset < line.begin || glyph.offset >= line.end) continue;
          const float advance = glyph.advance * style.size + (glyph.advance > 0 ? style.spacing : 0);
          const Letter& letter = _letters[glyph.offset];
          _layout._glyphs.push_back({glyph.face, glyph.index, x + glyph.x * style.size,
                                     y + (lineHeight - own) / 2 + ascent + glyph.y * style.size, advance, letter.color,
                                     letter.begin, run->IsBackwards()});
          x += advance;
        }
      }

      // The spacing after the last glyph isn't part of the line, or centred text would stand too
      // far left.
      const float width = std::max(0.f, x - (x > 0 ? style.spacing : 0));
      _layout._lines.push_back({OffsetOf(line.begin),
                                line.end > line.begin ? _letters[line.end - 1].end : OffsetOf(line.begin), 0, y, width,
                                line.end > line.begin && FRIBIDI_LEVEL_IS_RTL(_paragraphLevels[line.begin])});
      _layout._size.x = std::max(_layout._size.x, width);
      _firstGlyphs.push_back(first);
      y += lineHeight;
    }
    _layout._size.y = _letters.empty() ? 0 : y;
    AlignLines();
  }

  /// Runs in the order in which they stand from left to right.
  std::vector<const Run*> RunsOf(const Range& line) const {
    std::vector<const Run*> runs;
    std::vector<FriBidiLevel> levels;
    for (const Run& run : _runs) {
      // The pointers lead into `_runs`, which must not grow while they are in use.
      if (run.begin >= line.end || run.end <= line.begin) continue;
      runs.push_back(&run);
      levels.push_back(run.level);
    }
    if (std::ranges::all_of(levels, [](FriBidiLevel level) { return level == 0; })) return runs;

    std::vector<FriBidiStrIndex> order(runs.size());
    std::iota(order.begin(), order.end(), 0);
    // Each run is treated as a single neutral character. Runs A to D with levels 0, 1, 2, 1 come
    // out as A, D, C, B.
    const std::vector<FriBidiCharType> types(runs.size(), FRIBIDI_TYPE_ON);
    if (!fribidi_reorder_line(0, types.data(), FriBidiStrIndex(runs.size()), 0, FRIBIDI_PAR_ON, levels.data(), nullptr,
                              order.data()))
      return runs;
    std::vector<const Run*> ordered;
    for (const FriBidiStrIndex i : order) ordered.push_back(runs[i]);
    return ordered;
  }

  void AlignLines() {
    // Without a width to fill, the lines align to the longest one, so this has to wait until all
    // are placed.
    const float width = _box.width > 0 && _box.overflow != Overflow::Free ? _box.width : _layout._size.x;
    const float part = _box.align == Align::Left ? 0 : _box.align == Align::Center ? 0.5f : 1;
    for (size_t i = 0; i < _layout._lines.size(); i++) {
      auto& line = _layout._lines[i];
      line.x = (width - line.width) * part;
      // The glyphs lie line after line, so a line's glyphs end where those of the next begin.
      const size_t end = i + 1 < _firstGlyphs.size() ? _firstGlyphs[i + 1] : _layout._glyphs.size();
      for (size_t g = _firstGlyphs[i]; g < end; g++) _layout._glyphs[g].x += line.x;
    }
  }

  size_t OffsetOf(size_t letter) const { return letter < _letters.size() ? _letters[letter].begin : _length; }

  TextLayout& _layout;
  TextBox _box;
  // Taken before `Build` shrinks the style, and above zero because `LineHeight` divides by it.
  const float _givenSize = std::max(_layout._style.size, 0.01f);
  size_t _length = 0;
  int _mainFace = 0;
  std::vector<Letter> _letters;
  std::vector<int> _faces;
  std::vector<FriBidiLevel> _levels, _paragraphLevels;  // by letter
  std::vector<Run> _runs;
  std::vector<float> _widths;  // for size 1, by letter
  std::vector<Range> _lines;
  std::vector<size_t> _firstGlyphs;
  float _widest = 0;
  bool _hasPartedWord = false;  // one was longer than a line
};

TextLayout::TextLayout(std::string_view text, const TextStyle& style, const TextBox& box) : _style(style) {
  LayoutBuilder(*this, text, box).Build();
}

Vec2 TextLayout::CaretAt(size_t offset) const {
  if (_lines.empty()) return {};
  size_t number = 0;
  while (number + 1 < _lines.size() && _lines[number + 1].begin <= offset) number++;
  const Line& line = _lines[number];
  // Covers the spaces dropped at a wrap as well: the caret waits at the end of the line until the
  // next one begins.
  if (offset >= line.end) return {line.isBackwards ? line.x : line.x + line.width, line.y};
  const Glyph* best = nullptr;
  for (const Glyph& glyph : _glyphs) {
    // An offset within a letter or a ligature falls back to the glyph that begins before it.
    if (glyph.offset >= line.begin && glyph.offset <= offset && (!best || glyph.offset >= best->offset)) best = &glyph;
  }
  // Happens before the first letter: in "[ff0000]Hi" the line begins at byte 8, so offset 3 finds
  // no glyph.
  if (!best) return {line.x, line.y};
  return {best->isBackwards ? best->x + best->advance : best->x, line.y};
}

size_t TextLayout::OffsetAt(Vec2 place) const {
  if (_lines.empty()) return 0;
  size_t number = 0;
  while (number + 1 < _lines.size() && _lines[number + 1].y <= place.y) number++;
  const Line& line = _lines[number];
  // Beside a line is its end, also where a letter inside runs towards it.
  const bool isPast = line.isBackwards ? place.x < line.x : place.x > line.x + line.width;
  // Where a line wraps without a space, its end is the same byte as the start of the next line,
  // and `CaretAt` would put the caret down there.
  const bool hasOwnEnd = number + 1 == _lines.size() || _lines[number + 1].begin > line.end;
  if (isPast && hasOwnEnd) return line.end;
  size_t best = line.begin;
  float nearest = std::numeric_limits<float>::max();
  auto tryOffset = [&](size_t offset) {
    const float distance = std::abs(CaretAt(offset).x - place.x);
    if (distance < nearest) {
      nearest = distance;
      best = offset;
    }
  };
  tryOffset(line.begin);
  for (const Glyph& glyph : _glyphs) {
    if (glyph.offset >= line.begin && glyph.offset < line.end) tryOffset(glyph.offset);
  }
  if (hasOwnEnd) tryOffset(line.end);
  return best;
}

std::vector<Rect> TextLayout::PlacesOf(size_t begin, size_t end) const {
  std::vector<Rect> places;
  size_t number = 0;
  bool goesOn = false;
  for (const Glyph& glyph : _glyphs) {
    if (glyph.advance <= 0) continue;
    // Relies on glyphs stored line by line. A new line ends the current part, even if the
    // selection goes on.
    for (; glyph.offset >= _lines[number].end; number++) goesOn = false;
    const bool isWanted = glyph.offset >= begin && glyph.offset < end;
    if (isWanted && !goesOn) places.push_back({glyph.x, _lines[number].y, 0, _lineHeight});
    // Stretches the open part to the right edge of this glyph. Letters 1 and 2 of four that are 10
    // wide give one part at 10 with a width of 20.
    if (isWanted) places.back().width = glyph.x + glyph.advance - places.back().x;
    goesOn = isWanted;
  }
  return places;
}

std::string StripMarkup(std::string_view text) {
  std::string result;
  for (size_t at = 0; at < text.size();) {
    std::optional<Color> color;
    const size_t length = text[at] == '[' ? ReadMark(text.substr(at), color) : 0;
    // Bytes are copied singly, which keeps UTF-8 whole, as '[' never occurs inside a longer
    // character.
    if (!length) result += text[at++];
    at += length;
  }
  return result;
}

}  // namespace engine
