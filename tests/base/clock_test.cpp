/*
 * Checks calendar, clock, date texts and random numbers. Times are ticks counted from the start of
 * year 1, ten million to the second. ClockHands replaces the running clock until GiveBack, so a
 * test that takes it over must give it back for the others.
 */
#include "base/clock.hpp"
#include "base/clock_hands.hpp"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <set>
#include <stdexcept>

#include "base/random.hpp"

namespace base {
namespace {

TEST(ClockTest, KnowsTheCalendar) {
  EXPECT_EQ(Date(1, 1, 1).Ticks(), 0);
  EXPECT_EQ(Date(1970, 1, 1).Ticks(), TICKS_OF_1970);
  const Date leapDay(Date(2020, 2, 28, 23, 59, 59).Ticks() + TICKS_PER_SECOND);
  EXPECT_EQ(leapDay.day, 29);
  EXPECT_EQ(leapDay.hour, 0);
  // A moment before 1970 must come back unchanged. Moments beyond the calendar, as below, end at
  // year 9999 or at tick 0.
  EXPECT_EQ(ToUnixMilliseconds(FromUnixMilliseconds(-1)), -1);
  EXPECT_EQ(Date(FromUnixMilliseconds(std::numeric_limits<int64_t>::max())).year, 9999);
  EXPECT_EQ(FromUnixMilliseconds(std::numeric_limits<int64_t>::min()), 0);
  const int64_t now = ToUnixMilliseconds(Clock::UtcNow());
  // The system's time has whole seconds, hence the room of two seconds.
  EXPECT_NEAR(static_cast<double>(now), time(nullptr) * 1000.0, 2000);
}

TEST(ClockTest, IsMovedByWhoTakesItOver) {
  const int64_t start = Date(2028, 2, 29, 23, 59, 59).Ticks();
  // The second round shows that the clock can be taken over again after it was given back.
  for (int i = 0; i < 2; ++i) {
    ClockHands::TakeOver(start);
    const double before = Clock::RealTime();
    std::vector<int64_t> heard;
    {
      // A moved clock calls the ticker once for each Move, whatever its period: 1.5 seconds are
      // enough, and a whole day doesn't bring 24 calls.
      const Ticker ticker(std::chrono::hours(1), [&] { heard.push_back(Clock::UtcNow()); });
      EXPECT_EQ(Clock::UtcNow(), start);
      ClockHands::Move(1.5);
      ClockHands::Move(86400);
    }
    // The ticker is gone by now, so this second is missing from `heard`. The clock stands at
    // 00:00:01.5 on March 2nd.
    ClockHands::Move(1);
    EXPECT_EQ(Date(Clock::UtcNow()).day, 2);
    EXPECT_DOUBLE_EQ(Clock::RealTime() - before, 86402.5);
    EXPECT_EQ(heard, (std::vector{start + 15'000'000, start + 15'000'000 + 86400 * TICKS_PER_SECOND}));
    ClockHands::GiveBack();
    EXPECT_NEAR(static_cast<double>(ToUnixMilliseconds(Clock::UtcNow())), time(nullptr) * 1000.0, 2000);
  }
}

TEST(ClockTest, TellsLocalTimeWithItsSummer) {
  const char* before = getenv("TZ");
  // Copied, because setenv may overwrite the text that getenv points to.
  const std::string zone = before ? before : "";
  setenv("TZ", "TST-1TDT,M3.5.0,M10.5.0/3", 1);  // an hour ahead, two in summer
  tzset();
  const int64_t winter = Date(2020, 1, 1).Ticks(), summer = Date(2020, 7, 1).Ticks();
  EXPECT_EQ(Clock::ToLocal(winter) - winter, 3600 * TICKS_PER_SECOND);
  EXPECT_EQ(Clock::ToLocal(summer) - summer, 7200 * TICKS_PER_SECOND);
  // Later tests need the machine's own zone again, and a variable that was not set must be
  // removed, not left empty.
  before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
  tzset();
}

TEST(ClockTest, WritesDates) {
  const int64_t moment = Date(2019, 3, 4, 9, 5, 2).Ticks();
  const std::pair<const char*, const char*> cases[] = {
      {"yyyy-MM-dd HH:mm:ss", "2019-03-04 09:05:02"},
      {"yy-MM-dd", "19-03-04"},
      {"yyyyMMddHHmm", "201903040905"},
      {"_MMdd_HHmmss", "_0304_090502"},
      {"MMM.dd yyyy", "Mar.04 2019"},
      {"H:mm", "9:05"},
  };
  for (const auto& [picture, text] : cases) EXPECT_EQ(FormatDate(moment, picture), text);
}

TEST(ClockTest, ReadsDatesOfTables) {
  const int64_t moment = Date(2019, 3, 4, 9, 5).Ticks();
  EXPECT_EQ(TryParseDate("2019/3/4 9:05"), moment);
  EXPECT_EQ(TryParseDate(" 2019-03-04 09:05:00 "), moment);
  EXPECT_EQ(ParseDate("2019-03-04"), Date(2019, 3, 4).Ticks());
  // 2019 is no leap year, and an hour without minutes doesn't count as a time.
  for (const char* bad : {"", "0", "2019-02-29", "2019-3", "2019-3-4 25:00", "2019-3-4 9", "2019-3-4 x"}) {
    EXPECT_FALSE(TryParseDate(bad)) << bad;
  }
  EXPECT_THROW(ParseDate("soon"), std::invalid_argument);
}

TEST(RandomTest, StaysInItsRangesAndRepeatsWithItsSeed) {
  Random random(1), again(1);
  std::set<int> seen;
  for (int i = 0; i < 1000; ++i) {
    const float value = random.Between(-2, 3);
    EXPECT_EQ(value, again.Between(-2, 3));
    EXPECT_TRUE(value >= -2 && value <= 3);
    seen.insert(random.Whole(-1, 2));
    // The twin must draw the same kinds of numbers in the same order, or the two sequences part.
    again.Whole(-1, 2);
    const auto [x, y, z] = random.InBall();
    EXPECT_LE(x * x + y * y + z * z, 1);
    again.InBall();
  }
  EXPECT_EQ(seen, (std::set{-1, 0, 1, 2}));
  // The number of values in this range doesn't fit into an int32_t.
  EXPECT_NO_THROW(random.Whole(INT32_MIN, INT32_MAX));
  EXPECT_THROW(random.Whole(1, 0), std::invalid_argument);
}

}  // namespace
}  // namespace base
