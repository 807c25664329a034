/*
 * Holds the text helpers, the number formatting and the Any container to exact results. The text
 * helpers are tried on empty, repeated and non-Latin input, where a slip shows first. Formatting
 * is checked by tables that pair a value with its expected text, once with a format string and
 * once without, and then by whole patterns with placeholders.
 */
#include "base/text.hpp"

#include <gmock/gmock.h>

#include "base/any.hpp"
#include "base/format.hpp"

namespace base {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(TextTest, SplitsAndReplaces) {
  // Split gives one piece more than there are separators, empty ones included: three here make
  // four pieces. SplitFilled drops the empty ones.
  EXPECT_THAT(Split("a||b;", "|;"), ElementsAre("a", "", "b", ""));
  EXPECT_THAT(Split("", "|"), ElementsAre(""));
  EXPECT_THAT(SplitFilled("|a||b;", "|;"), ElementsAre("a", "b"));
  EXPECT_EQ(Replace("host/map//1024/", "/", "_"), "host_map__1024_");
  // What was put in is not searched again: the first "aa" becomes "a", the last "a" is copied, and
  // the two are not joined into another match.
  EXPECT_EQ(Replace("aaa", "aa", "a"), "aa");
  EXPECT_EQ(Trim("\r\n 3 4\t"), "3 4");
  EXPECT_EQ(Trim("  "), "");
}

TEST(TextTest, ChangesCaseInAnyScript) {
  EXPECT_EQ(ToLower("PanelÉvénements ДОМ 坦克"), "panelévénements дом 坦克");
  EXPECT_EQ(ToUpper("straße i"), "STRAßE I");
  EXPECT_TRUE(EqualsIgnoringCase("PanelEvents", "panelEvents"));
  EXPECT_FALSE(EqualsIgnoringCase("PanelEvent", "panelEvents"));
}

TEST(TextTest, KnowsWhatWordsAreMadeOf) {
  // The loop over a literal also meets its closing zero, the one element here that is no word
  // character.
  for (const char32_t letter : U"a9_éДع坦가") EXPECT_EQ(IsWordCharacter(letter), letter != 0);
  for (const char32_t other : U" *-…，😀") EXPECT_FALSE(IsWordCharacter(other));
}

TEST(TextTest, ReadsListsOfNumbersLeniently) {
  EXPECT_THAT(ParseNumbers("3|x|| 15 ;2", "|;"), ElementsAre(3, 15, 2));
  // The fallback stands in for pieces that are no number, such as x, but empty pieces are still
  // dropped, so four pieces give three numbers.
  EXPECT_THAT(ParseNumbers("3|x||15", "|", {0}), ElementsAre(3, 0, 15));
  EXPECT_THAT(ParseNumbers<float>("1.5,2", ","), ElementsAre(1.5f, 2.f));
  EXPECT_THAT(ParseRows("13_50_2##22_a_1#", "#", "_", {0}), ElementsAre(ElementsAre(13, 50, 2), ElementsAre(22, 0, 1)));
  EXPECT_THAT(ParseRows("", "#", "_"), IsEmpty());
}

TEST(FormatTest, PrintsNumbersByFormat) {
  struct Case {
    FormatValue value;
    const char* format;
    const char* text;
  };
  // Rounding follows the decimal digits: 1.005 is stored slightly below that value and still gives
  // 1.01. A negative number that rounds to zero loses its sign. In the picture formats each 0
  // forces a digit, so "0,0" turns 5 into 05, while # leaves a zero out.
  const Case cases[] = {
      {7, "D2", "07"},
      {-5, "D2", "-05"},
      {123, "D2", "123"},
      {1.005, "F2", "1.01"},
      {2, "f1", "2.0"},
      {9.996f, "F2", "10.00"},
      {-0.001, "F2", "0.00"},
      {1234567.891, "N", "1,234,567.89"},
      {999.5f, "N0", "1,000"},
      {-1234, "N0", "-1,234"},
      {0, "N0", "0"},
      {5, "0,0", "05"},
      {1234567, "0,0", "1,234,567"},
      {8.5f, "#0.0", "8.5"},
      {0.04, "#0.0", "0.0"},
      {0.25, "0.0", "0.3"},
      {10.0f, "#0", "10"},
      {0.456, "0%", "46%"},
      {1.5f, "0%", "150%"},
      {3, "00", "03"},
      {3, "00_", "03_"},
      {0, "#", ""},
      {1.5, "#.##", "1.5"},
      {"text", "D2", "text"},
      {2.5, "?", "2.5"},
  };
  for (const Case& c : cases) EXPECT_EQ(c.value.Print(c.format), c.text) << c.format;
}

TEST(FormatTest, PrintsValuesShort) {
  // A float shows at most seven significant digits and a double fifteen, which is why 0.1 + 0.2
  // reads 0.3 and the float 16777216 needs an exponent.
  const std::pair<FormatValue, const char*> cases[] = {
      {0.1f, "0.1"},
      {1 / 3.f, "0.3333333"},
      {0.1 + 0.2, "0.3"},
      {1 / 3., "0.333333333333333"},
      {16777216.f, "1.677722E+07"},
      {1234567.f, "1234567"},
      {1e15, "1E+15"},
      {0.0001, "0.0001"},
      {0.00001, "1E-05"},
      {-0.0, "0"},
      {100.0, "100"},
      {true, "True"},
      {false, "False"},
      {INT64_MIN, "-9223372036854775808"},
      {uint8_t{200}, "200"},
      {-1 / 0., "-Infinity"},
      {std::string("坦克"), "坦克"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(ToText(value), text);
}

TEST(FormatTest, FillsPatternsAndLeavesWhatMakesNoSense) {
  EXPECT_EQ(Format("{0} {1:N}%", "Loading", 12.5), "Loading 12.50%");
  EXPECT_EQ(Format("{1}/{0}/{1}", 1, true), "True/1/True");
  // A placeholder without an argument, without a number or without its closing brace stays as
  // written.
  EXPECT_EQ(Format("{0} {2} {name} {", 1, 2), "1 {2} {name} {");
  EXPECT_EQ(Format("{{0}} {0}", 1), "{0} 1");
  // Filled-in text is not scanned for placeholders again.
  EXPECT_EQ(Format("{0}", "{1}"), "{1}");
  EXPECT_EQ(Format("none"), "none");
}

TEST(AnyTest, GivesOnlyWhatWasPutIn) {
  const Any number = 5;
  EXPECT_EQ(number.As<int>(), 5);
  EXPECT_EQ(number.Or<std::string>("else"), "else");
  EXPECT_EQ(Any("text").As<std::string>(), "text");
  EXPECT_TRUE(Any(nullptr).IsEmpty());
  // The type has to match exactly; an int is not widened.
  EXPECT_THROW(number.As<int64_t>(), WrongType);
  EXPECT_THROW(Any().As<int>(), WrongType);
  const Any copy = number;
  EXPECT_TRUE(copy.Is<int>());
}

}  // namespace
}  // namespace base
