#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace base {

/// Moments count in ticks of 100 ns since 0001-01-01 00:00, without a time zone of their own.
constexpr int64_t TICKS_PER_MILLISECOND = 10'000;
constexpr int64_t TICKS_PER_SECOND = 10'000'000;
/// 1970-01-01 00:00, from which servers count their milliseconds.
constexpr int64_t TICKS_OF_1970 = 621'355'968'000'000'000;

/// The device's clocks.
struct Clock {
  static int64_t UtcNow();
  static int64_t LocalNow();

  /// The device's local time at a moment given in UTC.
  static int64_t ToLocal(int64_t utc);

  /// Seconds since the program began. No change of the device's clock moves it.
  static double RealTime();

  /// How many of those seconds passed without the program: the machine slept, or somebody had stopped it. Standstills
  /// of a few seconds don't count, since a busy machine makes them, too.
  static double StoodStill();
};

/// What lies beyond the calendar, as servers write "for ever", is its last moment or its first.
constexpr int64_t FromUnixMilliseconds(int64_t milliseconds) {
  constexpr int64_t YEAR_1 = -62'135'596'800'000, YEAR_10000 = 253'402'300'800'000;
  return TICKS_OF_1970 + std::clamp(milliseconds, YEAR_1, YEAR_10000 - 1) * TICKS_PER_MILLISECOND;
}
constexpr int64_t ToUnixMilliseconds(int64_t ticks) { return (ticks - TICKS_OF_1970) / TICKS_PER_MILLISECOND; }

/// A moment by the calendar.
struct Date {
  int year = 1, month = 1, day = 1;
  int hour = 0, minute = 0, second = 0;

  explicit Date(int64_t ticks);
  Date(int year, int month, int day, int hour = 0, int minute = 0, int second = 0)
      : year(year), month(month), day(day), hour(hour), minute(minute), second(second) {}

  int64_t Ticks() const;
};

/// Writes a moment by a picture: "yyyy-MM-dd HH:mm:ss", "yy", "MMM.dd yyyy", "_MMdd_HHmmss", "H:mm".
/// Month names are English. Signs other than these letters stand for themselves.
std::string FormatDate(int64_t ticks, std::string_view picture);

/// A date as tables write it: "2019/3/14 09:45:02", also with "-", without seconds or without a time of day.
std::optional<int64_t> TryParseDate(std::string_view text);
/// Throws std::invalid_argument when the text is no date.
int64_t ParseDate(std::string_view text);

}  // namespace base
