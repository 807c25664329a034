/*
 * Writes remaining times, versions and bits as text, and passes small requests on to the device.
 * Both time texts turn seconds into a Duration first and share HoursAndMore from one hour on; they
 * differ only below that and in how they round.
 */
#include "app/Utility.hpp"

#include "app/CommonConfig.hpp"
#include "app/Duration.hpp"
#include "app/kx.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"

namespace kx {
namespace {

std::string Days(int64_t days) { return std::to_string(days) + Localization::Get("CN_TIME_D"); }
std::string Hours(int64_t hours) { return std::to_string(hours) + Localization::Get("CN_TIME_H"); }
std::string Minutes(int64_t minutes) { return std::to_string(minutes) + Localization::Get("CN_TIME_M"); }
std::string Seconds(int64_t seconds) { return std::to_string(seconds) + Localization::Get("CN_TIME_S"); }

/// To the nearest millisecond; none when the time is longer than any that is counted.
std::optional<Duration> ToDuration(double seconds) {
  // Also keeps the multiplication by 1000 far inside 64 bits. Infinity fails the comparison and
  // gives none.
  constexpr double Longest = 922'337'203'685;
  if (seconds <= Longest) return Duration{std::llround(seconds * 1000)};
  Log::Error("{} seconds are no time", seconds);
  return {};
}

/// What both texts have in common: times of an hour and more.
std::string HoursAndMore(const Duration& time) {
  const auto [d, h, m, s] = time.Parts();
  // A second unit of zero is left out, and smaller ones are dropped: 93784 seconds give one day
  // and two hours, without the 3 minutes and 4 seconds.
  if (d >= 1) return Days(d) + (h >= 1 ? Hours(h) : "");
  return Hours(h) + (m >= 1 ? Minutes(m) : "");
}

const Device& TheDevice() { return World::Current().Service<Device>(); }

}  // namespace

std::string Utility::SecondsToTimeLeftString(double seconds, bool) {
  // Written as a negation so that NaN is caught too; zero goes on and gives zero seconds.
  if (!(seconds >= 0)) return "--";
  const auto time = ToDuration(seconds);
  if (!time) return "NA";
  if (time->TotalHours() >= 1) return HoursAndMore(*time);
  return (time->Minutes() >= 1 ? Minutes(time->Minutes()) : "") + Seconds(time->Seconds());
}

std::string Utility::SecondsToTimeLeftMinuteString(double seconds) {
  // Here zero is already over, unlike in SecondsToTimeLeftString.
  if (!(seconds > 0)) return "";
  // A wait is never told shorter than it is.
  const auto time = ToDuration(std::ceil(seconds));
  if (!time) return "NA";
  if (time->TotalHours() >= 1) return HoursAndMore(*time);
  // 30.2 seconds were rounded up to 31, hence the "<" before seconds that stand alone.
  return (time->Minutes() >= 1 ? Minutes(time->Minutes()) : "<") + Seconds(time->Seconds());
}

std::string Utility::GetBundleVersion() { return "V" + CommonConfig::Instance().Version() + " HD"; }
std::string Utility::GetDisplayVersion() { return "V" + CommonConfig::Instance().DisplayVersion() + " HD"; }

// Grows from the lowest digit to the left and stops when no set bit remains above: 18 becomes "1
// 0010". The first group is not filled up with zeros.
std::string Utility::BitsToString(uint32_t bits) {
  std::string text = bits & 1 ? "1" : "0";
  for (int place = 1; bits >> place; ++place) {
    if (place % 4 == 0) text.insert(0, "  ");
    text.insert(0, 1, bits >> place & 1 ? '1' : '0');
    // Shifting 32 bits by 32 is undefined, so the loop must end before its condition is tested
    // again.
    if (place == 31) break;
  }
  return text;
}

std::string Utility::GetDeviceUniqueIdentifier() { return TheDevice().info.id; }
std::string Utility::GetCurrentContry() { return TheDevice().info.country; }
void Utility::CopyToClipborad(const std::string& text) { World::Current().Service<Device>().Copy(text); }

}  // namespace kx
