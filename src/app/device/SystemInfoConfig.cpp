/*
 * Answers questions about the device and the sign-in, reading the Device service afresh on each
 * call. The notch sizes depend on IsiPhoneX, and both look into the game's JSON first and fall
 * back on built-in values. Only the sleep choice is stored, by SetAutoLock, which also applies it
 * to the device at once.
 */
#include "app/device/SystemInfoConfig.hpp"

#include "account/AccountManager.hpp"
#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "app/testers/Cheater.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "engine/device/device.hpp"

namespace kx {
namespace {

const Preference<int32_t> autoLock{"AutoLock", Device::NEVER_SLEEP};

Device& TheDevice() { return World::Current().Service<Device>(); }

Vec2 NotchSetting(const std::string& name, int64_t x, int64_t y) {
  if (!SystemInfoConfig::IsiPhoneX()) return {};
  // The axis completes the key, as in "iphoneXBangsSize_x". Each side falls back on its own, so
  // the JSON may override just one.
  const auto side = [&](const char* axis, int64_t usual) {
    return static_cast<float>(GameUtils::TryGetValueInGameJson<int64_t>(name + axis).value_or(usual));
  };
  return {side("_x", x), side("_y", y)};
}

}  // namespace

std::string SystemInfoConfig::GetDeviceModel() { return TheDevice().info.model; }

std::string SystemInfoConfig::GetOperatingSystem() {
  const std::string& system = TheDevice().info.operatingSystem;
  const std::string lower = ToLower(system);
  if (lower.find("ios") != std::string::npos) return "IOS";
  if (lower.find("android") != std::string::npos) return "ANDROID";
  return system.find("Window") != std::string::npos ? "WINDOWS" : "UNKNOWN";
}

std::string SystemInfoConfig::UserLocale() {
  const std::string country = ToUpper(TheDevice().info.country);
  return country.find("CN") != std::string::npos ? "zh_CN" : "en_" + country;
}

std::string SystemInfoConfig::TimezoneOffset(int64_t ticks) {
  // Ticks worth 28800 seconds give 8 hours and "+0800". Half hours round away from zero: 5.5
  // becomes "+0600", and -3.5 becomes "-0400".
  const double hours = static_cast<double>(ticks) / (3600.0 * TICKS_PER_SECOND);
  return fmt::format("{}{:02.0f}00", hours > 0 ? '+' : '-', RoundHalfAway(std::abs(hours)));
}

int32_t SystemInfoConfig::GetLoginType() {
  constexpr int32_t OTHER = 5;
  static constexpr std::pair<std::string_view, int32_t> TYPES[] = {
      {"GC@", 2}, {"FB@", 4}, {"GP@", 3}, {"D@", 1}, {"UC@", 9}};
  const std::string account = AccountManager::CurrentAccount();
  if (account.starts_with("QV@")) {
    const auto type = AccountManager::officialLoginType;
    // Any official sign-in that is neither by mail nor by phone counts as 6.
    return type == OfficialLoginType::Mail ? 7 : type == OfficialLoginType::Phone ? 8 : 6;
  }
  for (const auto& [prefix, type] : TYPES) {
    if (account.starts_with(prefix)) return type;
  }
  return OTHER;
}

bool SystemInfoConfig::AutoLock() { return autoLock != Device::SYSTEM_SLEEP; }

void SystemInfoConfig::SetAutoLock(bool staysOn) {
  autoLock = staysOn ? Device::NEVER_SLEEP : Device::SYSTEM_SLEEP;
  TheDevice().sleepTimeout = autoLock;
}

bool SystemInfoConfig::IsiPhoneX() {
  const std::string models =
      GameUtils::TryGetValueInGameJson<std::string>("iphoneXModel").value_or("iPhone10,3;iPhone10,6");
  // The models are one string, in which this device's is sought as a part: "iPhone10,6" is found
  // in the default list. The cheat value turns the notch on for other devices.
  return models.find(GetDeviceModel()) != std::string::npos || Cheater::GetValue("iPhoneX");
}

Vec2 SystemInfoConfig::GetiPhoneXBangsSize() { return NotchSetting("iphoneXBangsSize", 60, 430); }
Vec2 SystemInfoConfig::GetiPhoneXHomeSize() { return NotchSetting("iphoneXHomeSize", 430, 30); }

}  // namespace kx
