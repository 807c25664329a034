/*
 * Checks the conversion between UTF-8 and UTF-16 both ways, and the counting and cutting of UTF-8
 * text by UTF-16 units, including halves of surrogate pairs that stand alone.
 */
#include "base/utf.hpp"

#include <gtest/gtest.h>

namespace base {
namespace {

using namespace std::string_literals;

TEST(UtfTest, ConvertsThereAndBack) {
  // A lone half is written as three bytes of its own, which strict UTF-8 forbids, so that it
  // survives the way there and back.
  const std::pair<std::string, std::u16string> cases[] = {
      {"", u""},
      {"a\0b"s, u"a\0b"s},
      {"\u007F\u0080\u07FF\u0800\uFFFF", u"\u007F\u0080\u07FF\u0800\uFFFF"},
      {"坦克 🚀", u"坦克 🚀"},
      {"\xF4\x8F\xBF\xBF", u"\U0010FFFF"},
      {"x\xED\xA0\xBDy", u"x\xD83Dy"},                // a high half alone
      {"\xED\xBA\x80\xED\xA0\xBD", u"\xDE80\xD83D"},  // halves in the wrong order
  };
  for (const auto& [text, units] : cases) {
    EXPECT_EQ(ToUtf16(text), units) << text;
    EXPECT_EQ(ToUtf8(units), text);
    EXPECT_EQ(LengthInUnits(text), units.size()) << text;
  }
}

TEST(UtfTest, ReadsMalformedBytesAsReplacements) {
  // Each byte that fits no valid sequence becomes one replacement, and reading goes on at the
  // next: E5 before z costs one replacement and keeps the z.
  const std::pair<std::string, std::u16string> cases[] = {
      {"a\x80z", u"a\uFFFDz"},                            // nothing starts like this
      {"\xC0\xAF", u"\uFFFD\uFFFD"},                      // a slash, longer than needed
      {"\xE0\x80\xAF", u"\uFFFD\uFFFD\uFFFD"},            // the same
      {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last character
      {"a\xE5\x9D", u"a\uFFFD\uFFFD"},                    // cut off
      {"\xE5z", u"\uFFFDz"},
  };
  for (const auto& [text, units] : cases) EXPECT_EQ(ToUtf16(text), units);
}

TEST(UtfTest, CutsByUnitsAndKeepsTheHalves) {
  const std::string text = "a🚀b";
  EXPECT_EQ(CutUnits(text, 0, 1), "a");
  EXPECT_EQ(CutUnits(text, 3), "b");
  EXPECT_EQ(CutUnits(text, 9), "");
  // The rocket takes units 1 and 2, so this cut parts its halves. Joined again they are six bytes
  // instead of four, hence the comparison in UTF-16.
  const std::string head = CutUnits(text, 0, 2), tail = CutUnits(text, 2);
  EXPECT_EQ(LengthInUnits(head), 2u);
  EXPECT_EQ(ToUtf16(head + tail), ToUtf16(text));
}

}  // namespace
}  // namespace base
