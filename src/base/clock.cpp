/*
 * Tells the time from the system's clocks or, while `taken.areTaken` is set, from the numbers in
 * `taken`. `Clock` tests that flag at each call, so a switch takes effect at once. `ClockHands`
 * writes those numbers, and its `Move` also runs, on the calling thread, the tickers that were
 * made during a takeover; the others have threads of their own. The calendar half keeps no state:
 * `FormatDate` and `TryParseDate` both go through `Date`, which turns ticks into calendar fields
 * and back.
 */
#include "base/clock.hpp"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <ctime>
#include <mutex>
#include <stdexcept>
#include <utility>

#include <fmt/format.h>

#include "base/clock_hands.hpp"
#include "base/numbers.hpp"
#include "base/text.hpp"

namespace base {
namespace {

using namespace std::chrono;

using TickSpan = duration<int64_t, std::ratio<1, TICKS_PER_SECOND>>;

/// Counts on while the device sleeps, which the standard's steady clock doesn't.
double SecondsSinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

const double START = SecondsSinceBoot();

/// The clocks that were taken over.
struct {
  std::atomic<bool> areTaken = false;
  std::atomic<int64_t> start = 0;   ///< the moment, in UTC, from which they were moved
  std::atomic<int64_t> passed = 0;  ///< ticks; never goes back
  std::atomic<double> stoodStill = 0;
  // Not owned. Each ticker enters itself when it is made and leaves in its destructor. No lock
  // guards the list.
  std::vector<const Ticker*> tickers;
} taken;

/// Looks at the clock each second, however busy the others are. When much more has passed, the program stood still.
class Watch {
 public:
  double StoodStill() {
    constexpr double LONGEST_DELAY = 15;  // seconds
    std::lock_guard hold(_lock);
    // The gap runs from the latest look, whether the ticker's or a caller's. Looks at 100 and 101
    // add nothing; the next one at 161 adds the whole 60.
    const double now = SecondsSinceBoot(), passed = now - std::exchange(_last, now);
    if (passed > LONGEST_DELAY) _stoodStill += passed;
    return _stoodStill;
  }

 private:
  std::mutex _lock;
  double _last = SecondsSinceBoot();
  double _stoodStill = 0;
  // Must stay the last member: its thread uses the others, so it has to start after them and end
  // before them.
  const Ticker _ticker{seconds(1), [this] { StoodStill(); }};
};

constexpr const char* MONTHS[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

/// "9:45" or "09:45:02" into the time of day of `date`.
bool ReadTimeOfDay(std::string_view text, Date& date) {
  const std::vector<std::string> parts = Split(text, ":");
  if (parts.size() < 2 || parts.size() > 3) return false;
  // A fallback of -1 fails the range check below, while 0 would pass for a real time.
  date.hour = ParseOr(parts[0], -1);
  date.minute = ParseOr(parts[1], -1);
  date.second = parts.size() == 3 ? ParseOr(parts[2], -1) : 0;
  const auto isBelow = [](int value, int limit) { return value >= 0 && value < limit; };
  return isBelow(date.hour, 24) && isBelow(date.minute, 60) && isBelow(date.second, 60);
}

}  // namespace

int64_t Clock::UtcNow() {
  if (taken.areTaken) return taken.start + taken.passed;
  return TICKS_OF_1970 + duration_cast<TickSpan>(system_clock::now().time_since_epoch()).count();
}
int64_t Clock::LocalNow() { return ToLocal(UtcNow()); }

int64_t Clock::ToLocal(int64_t utc) {
  // `floor` and not a cast, which would round moments before 1970 up to the next second.
  const time_t seconds = floor<std::chrono::seconds>(TickSpan(utc - TICKS_OF_1970)).count();
  tm local{};
  // The offset is the one in force at that moment, so summer time is included. It is added to
  // `utc` itself, which keeps the fraction of the second.
  return localtime_r(&seconds, &local) ? utc + local.tm_gmtoff * TICKS_PER_SECOND : utc;
}

double Clock::RealTime() {
  if (taken.areTaken) return static_cast<double>(taken.passed) / TICKS_PER_SECOND;
  return SecondsSinceBoot() - START;
}

double Clock::StoodStill() {
  if (taken.areTaken) return taken.stoodStill;
  // Made by the first call that finds the clocks not taken over; standstills before that are not
  // counted.
  static Watch watch;
  return watch.StoodStill();
}

void ClockHands::TakeOver(int64_t utc) {
  // `passed` is kept from earlier takeovers, so the start is set back by it: with 50 ticks passed
  // and `utc` 1000 it becomes 950, and `UtcNow` gives 1000. The flag comes last, so that another
  // thread that sees it finds the start already set.
  taken.start = utc - taken.passed;
  taken.areTaken = true;
}

void ClockHands::Move(double seconds) {
  taken.passed += static_cast<int64_t>(seconds * TICKS_PER_SECOND);
  // Time has advanced before the work runs. Each ticker works once per `Move`, however many of its
  // periods fit in. The loop takes a copy, because work that makes a ticker changes the list.
  for (const Ticker* ticker : std::vector(taken.tickers)) ticker->_work();
}

void ClockHands::StandStill(double seconds) {
  // Counted before `Move`, so that tickers already see it. `Watch`'s limit doesn't apply here: two
  // seconds count as well.
  taken.stoodStill += seconds;
  Move(seconds);
}

void ClockHands::GiveBack() { taken.areTaken = false; }

Ticker::Ticker(std::chrono::milliseconds period, std::function<void()> work) : _work(std::move(work)) {
  if (taken.areTaken) {
    taken.tickers.push_back(this);
    return;
  }
  _thread = std::jthread([this, period](const std::stop_token& stop) {
    std::mutex lock;
    std::condition_variable_any end;
    // The lock guards nothing and is there because the wait needs one. A wait that times out gives
    // false and leads to the work, so the first run comes after one full period; a stop request
    // ends the wait early and the loop with it.
    std::unique_lock hold(lock);
    while (!end.wait_for(hold, stop, period, [&] { return stop.stop_requested(); })) _work();
  });
}

// `_thread` is declared after `_work` and so is destroyed first: it is told to stop and joined
// while the function still exists.
Ticker::~Ticker() { std::erase(taken.tickers, this); }

Date::Date(int64_t ticks) {
  const sys_time<TickSpan> moment(TickSpan(ticks - TICKS_OF_1970));
  // Rounds down, so the time of day is never negative: one second before 1970 is 1969-12-31
  // 23:59:59.
  const sys_days midnight = floor<days>(moment);
  const year_month_day date(midnight);
  const hh_mm_ss time(floor<std::chrono::seconds>(moment - midnight));
  year = static_cast<int>(date.year());
  month = static_cast<int>(static_cast<unsigned>(date.month()));
  day = static_cast<int>(static_cast<unsigned>(date.day()));
  hour = static_cast<int>(time.hours().count());
  minute = static_cast<int>(time.minutes().count());
  second = static_cast<int>(time.seconds().count());
}

int64_t Date::Ticks() const {
  // Nothing is checked here; `TryParseDate` does that before it calls. A minute of 90 would simply
  // run on into the next hour.
  const sys_days date = std::chrono::year(year) / month / day;
  const seconds sinceThen = date.time_since_epoch() + hours(hour) + minutes(minute) + seconds(second);
  return TICKS_OF_1970 + sinceThen.count() * TICKS_PER_SECOND;
}

std::string FormatDate(int64_t ticks, std::string_view picture) {
  const Date date(ticks);
  std::string text;
  for (size_t at = 0; at < picture.size();) {
    const char sign = picture[at];
    // A run of equal signs is one field, and its length is the least number of digits: 9 is "9"
    // for "H" and "09" for "HH".
    const size_t width = std::min(picture.find_first_not_of(sign, at), picture.size()) - at;
    const auto number = [&](int value) { text += fmt::format("{:0{}}", value, width); };
    switch (sign) {
      case 'y':
        number(width == 2 ? date.year % 100 : date.year);
        break;
      case 'M':
        width == 3 ? (void)(text += MONTHS[date.month - 1]) : number(date.month);
        break;
      case 'd':
        number(date.day);
        break;
      case 'H':
        number(date.hour);
        break;
      case 'm':
        number(date.minute);
        break;
      case 's':
        number(date.second);
        break;
      default:
        text.append(width, sign);
    }
    at += width;
  }
  return text;
}

std::optional<int64_t> TryParseDate(std::string_view text) {
  text = Trim(text);
  const size_t blank = std::min(text.find(' '), text.size());
  const std::vector<std::string> parts = Split(text.substr(0, blank), "/-");
  if (parts.size() != 3) return {};
  Date date(ParseOr(parts[0], 0), ParseOr(parts[1], 0), ParseOr(parts[2], 0));
  // The fallback 0 is refused here for year, month and day alike. `ok` also knows the lengths of
  // months: 2019/2/29 is no date.
  if (date.year < 1 || date.year > 9999 || !(year(date.year) / date.month / date.day).ok()) return {};
  if (blank < text.size() && !ReadTimeOfDay(Trim(text.substr(blank)), date)) return {};
  return date.Ticks();
}

int64_t ParseDate(std::string_view text) {
  const std::optional<int64_t> date = TryParseDate(text);
  if (!date) throw std::invalid_argument(fmt::format("\"{}\" is not a date", text));
  return *date;
}

}  // namespace base
