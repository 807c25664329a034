/*
 * Checks how text is broken into lines, fitted to a box, coloured by markup and ordered when
 * Hebrew and Latin letters mix. Most tests build a TextLayout and ask it for lines, sizes, carets
 * or places; those on colour and on drawing order also draw it on a canvas and read the pixels
 * back. Offsets into a text count bytes of UTF-8 throughout, markup included. The fixture loads
 * the real style first.
 */
#include "engine/draw/text.hpp"

#include <gmock/gmock.h>

#include "base/utf.hpp"
#include "engine/draw/canvas.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/style.hpp"

namespace engine {
namespace {

struct TextTest : testing::Test {
  TextTest() { Style::Load("assets"); }

  // Cuts each line out of the source by its byte range. Markup inside a range would show in the
  // result, so "one" for "[ff0000]one[-]" tells that the range begins after the colour and ends
  // before the closing mark.
  static std::vector<std::string> Lines(const std::string& text, const TextLayout& layout) {
    std::vector<std::string> lines;
    for (auto& line : layout.Lines()) lines.push_back(text.substr(line.begin, line.end - line.begin));
    return lines;
  }

  TextStyle style{.size = 20};
};

TEST_F(TextTest, WrapsWordsWhereTheyEndAndChineseAnywhere) {
  // At size 20 a width of 81 holds four Chinese characters and no fifth. In "第二裝甲，前進" the comma
  // would be the fifth and open the second line, so 甲 moves down with it and only three stay
  // above. A line break at the very end still gives an empty last line.
  const struct {
    std::string text;
    float width;
    std::vector<std::string> lines;
  } cases[] = {
      {"one two", 1000, {"one two"}},
      {"one two three", 80, {"one two", "three"}},
      {"one\ntwo", 1000, {"one", "two"}},
      {"a\n\nb\n", 1000, {"a", "", "b", ""}},
      {"unbreakable", 70, {"unbrea", "kable"}},
      {"第二裝甲師前進", 81, {"第二裝甲", "師前進"}},
      {"第二裝甲，前進", 81, {"第二裝", "甲，前進"}},  // no line starts with a comma
      {"第二裝「前進」", 81, {"第二裝", "「前進」"}},  // or ends with an opening mark
      {"[ff0000]one[-] two", 45, {"one", "two"}},
      {"", 100, {""}},
  };
  for (auto& [text, width, lines] : cases) {
    EXPECT_EQ(Lines(text, TextLayout(text, style, {width, 0, Overflow::Grow})), lines) << text;
  }
}

TEST_F(TextTest, KeepsToItsBox) {
  const std::string text = "one two three four five six";
  const Vec2 whole = TextLayout(text, style).GetSize();
  const float line = whole.y;
  // Without an Overflow the box limits nothing: the size is that of the text laid out with no box.
  EXPECT_EQ(TextLayout(text, style, {50, 10}).GetSize(), whole);

  // Two whole lines fit into a height of 2.5, the third would stick out, so the layout stops there
  // and says that it is cut.
  const TextLayout wrapped(text, style, {100, 2.5f * line, Overflow::Wrap});
  EXPECT_EQ(wrapped.Lines().size(), 2u);
  EXPECT_TRUE(wrapped.IsCut());
  const TextLayout grown(text, style, {100, line, Overflow::Grow});
  EXPECT_GT(grown.GetSize().y, 2 * line);
  EXPECT_LE(grown.GetSize().x, 100);
  // Shrink makes the letters smaller rather than breaking the line; the 0.1 leaves room for
  // rounding.
  const TextLayout shrunk(text, style, {whole.x * 0.8f, line, Overflow::Shrink});
  EXPECT_EQ(shrunk.Lines().size(), 1u);
  EXPECT_LE(shrunk.GetSize().x, whole.x * 0.8f + 0.1f);

  const TextLayout right("a\nlonger", style, {100, 0, Overflow::Wrap, Align::Right});
  EXPECT_NEAR(right.Lines()[0].x + right.Lines()[0].width, 100, 0.1f);
}

TEST_F(TextTest, LeavesNoSingleWordForTheLastLineOfACentredText) {
  const std::string text = "one two three four";
  // One less than the whole line needs, so just the last word has to move down.
  const float width = TextLayout(text, style).GetSize().x - 1;
  const TextBox left{width, 0, Overflow::Wrap}, centred{width, 0, Overflow::Wrap, Align::Center};
  EXPECT_THAT(Lines(text, TextLayout(text, style, left)), testing::ElementsAre("one two three", "four"));
  // Centred, the break comes a word earlier, although "one two three" would fit.
  EXPECT_THAT(Lines(text, TextLayout(text, style, centred)), testing::ElementsAre("one two", "three four"));
}

TEST_F(TextTest, ColoursNestAndAreNoPartOfTheText) {
  // The last [-] has no colour left to close and is dropped all the same, while [zz] is no markup
  // and stays as text.
  const std::string text = "[00ff00]■[0000FF]■[-]■[-]■ [zz] [-]";
  EXPECT_EQ(StripMarkup(text), "■■■■ [zz] ");
  EXPECT_EQ(StripMarkup("[12345] [ffffff"), "[12345] [ffffff");
  EXPECT_EQ(TextLayout(text, style).GetSize(), TextLayout("■■■■ [zz] ", style).GetSize());

  style.color = Rgb(0xfe0000);
  const TextLayout layout("[00fe00]■[0000FE]■[-]■[-]■", style);
  Canvas canvas(200, 40);
  canvas.Draw(layout, {0, 0});
  const Image image = canvas.ToImage();
  const float square = layout.GetSize().x / 4;
  // Green opens, blue opens within it, and each [-] goes back one step: to green, then to the red
  // of the style. Each square is sampled at its middle, (i + 0.5) * square, away from the soft
  // edges.
  const Pixel colors[] = {{0, 254, 0, 255}, {0, 0, 254, 255}, {0, 254, 0, 255}, {254, 0, 0, 255}};
  for (int i = 0; i < 4; i++)
    EXPECT_EQ(image.At(int((i + 0.5f) * square), int(layout.GetSize().y * 0.55f)), colors[i]) << i;
}

TEST_F(TextTest, ColoursWithAToneOfTheStyleAreWrittenInIt) {
  // The greens 22da0a and 00ff00 come out as the same tone, and the alpha asked for is kept.
  // 123456 has no tone and comes back unchanged.
  const Color tone = Style::Toned(Rgb(0x22da0a, 0.5f));
  EXPECT_EQ(tone, WithAlpha(Style::Toned(Rgb(0x00ff00)), 0.5f));
  EXPECT_NE(tone, Rgb(0x22da0a, 0.5f));
  EXPECT_EQ(Style::Toned(Rgb(0x123456)), Rgb(0x123456));
}

TEST_F(TextTest, FindsThePlaceOfTheCaret) {
  const std::string text = "ab 裝甲 [ff0000]c[-]d\nלום x";
  const TextLayout layout(text, style);
  // Each Chinese character takes three bytes, at 3 and 6. The markup fills 10 to 17 and 19 to 21,
  // so "c" is at 18 and "d" at 22. The line break is at 23, and the Hebrew letters begin at 24, 26
  // and 28. Offset 10 is left out, since the place before the markup is also that of 18.
  for (size_t offset : {0, 1, 2, 3, 6, 9, 18, 22, 23, 24, 26, 28, 31}) {
    const Vec2 caret = layout.CaretAt(offset);
    EXPECT_EQ(layout.OffsetAt({caret.x + 0.1f, caret.y + 5}), offset);
  }
  EXPECT_GT(layout.CaretAt(24).x, layout.CaretAt(28).x);  // Hebrew runs to the left
  EXPECT_EQ(TextLayout("", style).CaretAt(0), Vec2());
  style.markup = false;  // as players type it
  const TextLayout typed("[ff0000]", style);
  // With markup off, the eight characters count as text, so a point far to the right gives the
  // end, 8.
  EXPECT_EQ(typed.OffsetAt({1000, 0}), 8u);
  EXPECT_GT(typed.CaretAt(8).x, 60);
}

TEST_F(TextTest, PutsNumbersAndBracketsInTheirPlaceAmongBackwardLetters) {
  // Hebrew letters, two bytes each. What comes later stands further left, but for the digits of a number.
  const TextLayout text("\u05d0(1,3)\u05d1", {});
  const auto x = [&](size_t offset) { return text.CaretAt(offset).x; };
  // The first letter fills bytes 0 and 1, so "(1,3)" stands at 2 to 6 and the last letter at 7.
  // Seen from the right come the first letter, the opening bracket, the number as one block that
  // itself runs left to right, the closing bracket and the last letter.
  const size_t first = 0, open = 2, one = 3, three = 5, close = 6, last = 7;
  EXPECT_GT(x(first), x(open));
  EXPECT_GT(x(open), x(three));
  EXPECT_LT(x(one), x(three));
  EXPECT_GE(x(one), x(close));  // before a backward sign the caret stands at its right
  EXPECT_GT(x(close), x(last));
}

/// Capitals stand for Hebrew letters, so that the cases read the same in every editor.
std::string Hebrew(std::string_view text) {
  std::string result;
  for (const char c : text) {
    if (c >= 'A' && c <= 'Z') {
      // 'A' becomes U+05D0 and 'Z' U+05E9, the same range that AsSeen turns back into capitals. A
      // case can therefore hold no Latin capitals.
      base::AppendCharacter(result, U'\u05d0' + (c - 'A'));
    } else {
      result += c;
    }
  }
  return result;
}

/// Whether the bracket drawn in `box` opens to the right, as "(" does: its middle lies further left than its top.
bool OpensToTheRight(const Image& image, const Rect& box) {
  std::vector<float> middles;  // of the ink, row by row
  for (int y = int(box.y); y < int(box.y + box.height); y++) {
    float ink = 0, sum = 0;
    for (int x = int(box.x); x < int(box.x + box.width); x++) {
      // Red serves as the weight of a pixel, so the text has to be light on black, as AsSeen and
      // its caller arrange. Equal ink at x 4 and 5 gives a middle of 4.5.
      ink += image.At(x, y).r;
      sum += image.At(x, y).r * float(x);
    }
    if (ink > 0) middles.push_back(sum / ink);
  }
  // The top row of "(" or "[" reaches to the right while its middle row is only the bulge or the
  // stem at the left. A box without ink counts as not opening to the right.
  return !middles.empty() && middles[middles.size() / 2] < middles[0];
}

/// The letters as they are seen from left to right, line by line.
std::string AsSeen(const std::string& written, const TextStyle& style, float width) {
  const std::string text = Hebrew(written);
  const TextLayout layout(text, style, {width, 0, Overflow::Grow});
  // Has to be large enough for every case, since the brackets are read back from its pixels.
  Canvas canvas(1000, 200);
  canvas.Clear(Rgb(0));
  canvas.Draw(layout, {0, 0});
  const Image image = canvas.ToImage();
  // The map sorts by line first and then from left to right, which turns the order of writing into
  // the order of seeing.
  std::map<std::pair<float, float>, std::string> letters;  // by y and x
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    // Moves `at` past the character, so begin to `at` are its bytes.
    const char32_t letter = base::NextCharacter(text, at);
    const std::vector<Rect> places = layout.PlacesOf(begin, at);
    // Markup and line breaks have no place of their own and are left out of the result.
    if (places.empty()) continue;
    std::string& seen = letters[{places[0].y, places[0].x}];
    const size_t bracket = std::string_view("()[]").find(char(letter));
    // The cast above keeps only the low byte, so U+0528 would pass for "(" without the test for
    // ASCII.
    if (letter < 0x80 && bracket != std::string::npos) {
      // Tells the bracket by its drawn shape, not by the written character, so a missing mirror
      // image would show. For "]", index 3, the division gives 2, the start of its pair; drawn
      // open to the right it stays 2 and is seen as "[", otherwise it is 3.
      seen = "()[]"[bracket / 2 * 2 + !OpensToTheRight(image, places[0])];
    } else {
      seen = letter >= 0x5d0 && letter < 0x5ea ? std::string(1, char('A' + (letter - 0x5d0)))
                                               : text.substr(begin, at - begin);
    }
  }
  std::string all;
  float y = 0;
  for (auto& [place, seen] : letters) {
    // A new y means a new line. The first line stands at 0, where `y` starts, so no bar comes
    // before it.
    if (std::exchange(y, place.first) != place.first) all += '|';
    all += seen;
  }
  return all;
}

TEST_F(TextTest, PutsBackwardLettersInOrder) {
  style = {.size = 40, .color = Rgb(0xffffff)};
  const struct {
    std::string text, seen;
    // 0 sets no limit, so only the case with a width of its own is wrapped.
    float width = 0;
  } cases[] = {
      {"ab (cd) [1]", "ab (cd) [1]"},
      {"ABCD (xyz) 12-34", "12-34 (xyz) DCBA"},
      {"xyz ABCD, EFG! 5:30", "xyz 5:30 !GFE ,DCBA"},
      {"AB (30%) [CD] 1,234.5", "1,234.5 [DC] (30%) BA"},
      {"ab (CD) EF", "ab (DC) FE"},
      {"AB [ff0000]CD[-] (E)", "(E) DC BA"},
      {"AB\nab CD\n12 AB", "BA|ab DC|BA 12"},
      {"AB cd ef GH", "cd BA|HG ef", 130},               // the second line goes on from the right
      {"\ufeb1(1) \ufeb2 [a]", "\ufeb1(1) \ufeb2 [a]"},  // joined Arabic comes in the order of drawing
  };
  for (auto& [text, seen, width] : cases) EXPECT_EQ(AsSeen(text, style, width), seen) << text;
}

TEST_F(TextTest, CaretsAndSelectionsFollowTheDirection) {
  const std::string backward = Hebrew("ABC");
  const TextLayout alone(backward, style);
  const float width = alone.GetSize().x;
  // A line that runs to the left begins at its right edge: the caret for offset 0 stands at the
  // full width and the one for the end at 0. Points beyond either edge give the nearer end.
  EXPECT_FLOAT_EQ(alone.CaretAt(0).x, width);
  EXPECT_FLOAT_EQ(alone.CaretAt(backward.size()).x, 0);
  EXPECT_EQ(alone.OffsetAt({width + 50, 0}), 0u);
  EXPECT_EQ(alone.OffsetAt({-50, 0}), backward.size());

  const std::string mixed = Hebrew("ab CDE");  // seen as "ab EDC"
  const TextLayout layout(mixed, style);
  // This line as a whole runs to the right, so a point beyond it gives the end of the text,
  // although the letter drawn there is "C", the first of the Hebrew ones.
  EXPECT_EQ(layout.OffsetAt({1000, 0}), mixed.size());
  // "b" is byte 1, the space 2 and "C" 3 to 4. "C" is seen at the far right, with "E" and "D"
  // between, so one range of bytes needs two boxes with a gap.
  const std::vector<Rect> all = layout.PlacesOf(0, mixed.size()), some = layout.PlacesOf(1, 5);
  ASSERT_EQ(all.size(), 1u);
  EXPECT_FLOAT_EQ(all[0].width, layout.GetSize().x);
  ASSERT_EQ(some.size(), 2u);  // "b " and "C"
  EXPECT_FLOAT_EQ(some[0].x, layout.CaretAt(1).x);
  EXPECT_FLOAT_EQ(some[1].x + some[1].width, layout.GetSize().x);
  EXPECT_GT(some[1].x, some[0].x + some[0].width + 5);
}

TEST_F(TextTest, ReadsWhateverComes) {
  style.font = "no such font";
  for (const std::string text :
       {"\xff\xfe broken \xe8\xa3", "\xed\xa0\x80 half a pair", "[", "[[[ff", "\t\r\n", "\U0001F600 e\u0301"}) {
    for (const Overflow overflow : {Overflow::Free, Overflow::Wrap, Overflow::Grow, Overflow::Shrink}) {
      // A box of 1 by 1 is narrower than any letter, so wrapping and shrinking have to come to an
      // end without ever reaching a fit.
      const TextLayout layout(text, style, {1, 1, overflow});
      EXPECT_GE(layout.GetSize().x, 0);
      EXPECT_LE(layout.OffsetAt({1000, 1000}), text.size());
    }
  }
}

}  // namespace
}  // namespace engine
