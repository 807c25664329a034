#pragma once

#include <cmath>
#include <cstdint>
#include <string>

namespace kx {

/// Texts for remaining times and versions, and small services of the device.
struct Utility {
  /// A remaining time in its two largest units: "1d2h", "59s". `showSeconds` changes nothing.
  static std::string SecondsToTimeLeftString(double seconds, bool showSeconds = true);
  /// The same for short waits: "1m31s", "<31s", and nothing when it is over.
  static std::string SecondsToTimeLeftMinuteString(double seconds);

  /// "V1.2.3 HD".
  static std::string GetBundleVersion();
  static std::string GetDisplayVersion();

  /// Binary digits in groups of four.
  static std::string BitsToString(uint32_t bits);
  static bool Approximately(float a, float b, float tolerance) { return std::fabs(a - b) < tolerance; }

  static std::string GetDeviceUniqueIdentifier();
  static std::string GetCurrentContry();
  /// Puts a text on the clipboard.
  static void CopyToClipborad(const std::string& text);
};

}  // namespace kx
