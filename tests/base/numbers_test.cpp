/*
 * Fixes the edge cases of rounding, float conversion, integer division, parsing and near
 * comparison. Each test lists inputs at the border of a rule, where neighbouring functions differ
 * or a result would no longer fit its type.
 */
#include "base/numbers.hpp"

#include <gtest/gtest.h>

#include <stdexcept>

namespace base {
namespace {

TEST(NumbersTest, RoundsInFourWays) {
  struct Case {
    double value, toEven, away, byHalf, up;
  };
  // The rows fit `byHalf` adding a half and cutting towards zero: -1.2 becomes -0.7 and then 0,
  // where the other three give -1.
  const Case cases[] = {
      {0.5, 0, 1, 1, 1}, {1.5, 2, 2, 2, 2}, {2.5, 2, 3, 3, 3}, {-1.2, -1, -1, 0, -1}, {-2.5, -2, -3, -2, -2}};
  for (const Case& c : cases) {
    EXPECT_EQ(RoundHalfToEven(c.value), c.toEven) << c.value;
    EXPECT_EQ(RoundHalfAway(c.value), c.away) << c.value;
    EXPECT_EQ(RoundByHalf(c.value), c.byHalf) << c.value;
    EXPECT_EQ(RoundUp(c.value), c.up) << c.value;
  }
}

// The fraction is cut towards zero, values out of range end at the nearest limit, and NaN gives 0.
TEST(NumbersTest, CutsAndSaturatesFloats) {
  EXPECT_EQ(ToInt(-1.9f), -1);
  EXPECT_EQ(ToInt(3e9f), 2147483647);
  EXPECT_EQ(ToInt(2147483647.0), 2147483647);
  EXPECT_EQ(ToInt(-1.0 / 0.0), -2147483647 - 1);
  EXPECT_EQ(ToInt(std::nan("")), 0);
  EXPECT_EQ(ToInt<int64_t>(9.3e18), std::numeric_limits<int64_t>::max());
  EXPECT_EQ(ToInt<uint8_t>(-3.f), 0);
}

TEST(NumbersTest, DividesOrThrows) {
  constexpr int32_t LOWEST = std::numeric_limits<int32_t>::min();
  EXPECT_EQ(idiv(-7, 2), -3);
  EXPECT_EQ(imod(-7, 2), -1);
  EXPECT_EQ(idiv(int64_t{1} << 40, 2), int64_t{1} << 39);
  // The remainder is 0 and fits, but the quotient 2147483648 doesn't, so idiv throws for the same
  // pair.
  EXPECT_EQ(imod(LOWEST, -1), 0);
  EXPECT_THROW(idiv(1, 0), std::domain_error);
  EXPECT_THROW(imod(1, 0), std::domain_error);
  EXPECT_THROW(idiv(LOWEST, -1), std::domain_error);
}

TEST(NumbersTest, ParsesWholeTextsOnly) {
  EXPECT_EQ(TryParse<int32_t>(" +12 "), 12);
  EXPECT_EQ(TryParse<int64_t>("-9223372036854775808"), std::numeric_limits<int64_t>::min());
  EXPECT_EQ(TryParse<float>("1.5e1"), 15.f);
  // Blanks around a number and one sign are allowed; 2147483648 is one too many for the type.
  for (const char* bad : {"", " ", "12x", "1 2", "1.5", "+-1", "++1", "2147483648", "0x10"}) {
    EXPECT_FALSE(TryParse<int32_t>(bad)) << bad;
  }
  for (const char* bad : {"nan", "inf", "1,5", "1e999"}) EXPECT_FALSE(TryParse<double>(bad)) << bad;
  EXPECT_EQ(ParseOr("?", 7), 7);
  EXPECT_THROW(Parse("12_1"), std::invalid_argument);
}

TEST(NumbersTest, KnowsNearFloats) {
  EXPECT_TRUE(IsNear(0.1f + 0.2f, 0.3f));
  // The margin grows with the size of the numbers: 0.06 is near at 100000, while 0.00001 is too
  // far at 1.
  EXPECT_TRUE(IsNear(100000.0f, 100000.06f));
  EXPECT_FALSE(IsNear(1.0f, 1.00001f));
  EXPECT_FALSE(IsNear(0.0f, 0.0001f));
}

}  // namespace
}  // namespace base
