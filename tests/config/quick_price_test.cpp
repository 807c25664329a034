/*
 * Checks how a price is read from four bands and the seconds left.
 */
#include "config/quick_price.hpp"

#include <gtest/gtest.h>

namespace kx::path {

TEST(QuickPrice, FollowsTheBandOfTheTimeLeft) {
  // The prices fit started minutes times both factors plus the last number, rounded up: 1201 s is
  // 21 minutes, 21 * 0.5 * 1 + 6 = 16.5, so 17.
  constexpr std::pair<int64_t, int32_t> PRICES[] = {{-5, 2}, {300, 2}, {301, 8}, {1200, 22}, {1201, 17}, {2401, 25}};
  for (const auto& [seconds, price] : PRICES) {
    EXPECT_EQ(price, QuickPrice("1.5|9|9,1|1|2,0.5|1|6,0.5|0.5|14", seconds)) << seconds;
  }
  EXPECT_EQ(21, QuickPrice("1|0|0,1|1|0,0.4|2.5|0,1|1|0", 1201)) << "0.4 times 2.5 is 1";
  // Three bands, or a band of two numbers, give 0.
  EXPECT_EQ(0, QuickPrice("1|1|1,1|1|1,1|1|1", 10));
  EXPECT_EQ(0, QuickPrice("1|1,1|1|1,1|1|1,1|1|1", 10));
}

}  // namespace kx::path
