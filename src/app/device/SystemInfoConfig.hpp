#pragma once

#include <string>

#include "engine/core/math.hpp"

namespace kx {

/// What the game wants to know of the device, and tells servers about it.
struct SystemInfoConfig {
  // What servers are told.
  static std::string GetPlatform() { return "ANDROID_MOBILE"; }
  static std::string GetDeviceModel();
  static std::string GetOperatingSystem();  ///< "ANDROID"
  static std::string UserLocale();          ///< "zh_CN", "en_GB"
  /// How far the device's clock is ahead of UTC, to the nearest hour: "+0800". `ticks` is what lies between them.
  static std::string TimezoneOffset(int64_t ticks);
  /// How the player has signed in: by device 1, by the game's own account 6 to 8, and so on.
  static int32_t GetLoginType();

  /// Whether the screen stays on while the game runs. It lasts across starts.
  static bool AutoLock();
  static void SetAutoLock(bool staysOn);

  /// Whether the screen has a notch.
  static bool IsiPhoneX();
  /// The room that the notch takes from the screen, in pixels, and that of the bar at its lower edge; nothing without
  /// a notch.
  static engine::Vec2 GetiPhoneXBangsSize();
  static engine::Vec2 GetiPhoneXHomeSize();
};

}  // namespace kx
