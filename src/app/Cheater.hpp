#pragma once

#include <string_view>

namespace kx {

/// The testers' switches. They last across starts and are off until somebody turns them on.
class Cheater {
 public:
  static constexpr const char* KEY_PASSGATEWAY = "PassGateway";              ///< asks no gateway
  static constexpr const char* KEY_IGNORESERVERSTOP = "IgnoreServerStop";    ///< signs in during a maintenance
  static constexpr const char* KEY_IGNOREASSETUPDATE = "IgnoreAssetUpdate";  ///< plays with the content that is here
  static constexpr const char* KEY_ShowDebugLogin = "ShowDebugPwsdLogin";
  static constexpr const char* KEY_ShowFPS = "ShowFPS";
  static constexpr const char* KEY_ShowLog = "ShowLog";
  static constexpr const char* KEY_UseMonitor = "UseMonitor";  ///< sends analytics; on from the first start

  static bool GetValue(std::string_view key);
  static void SetValue(std::string_view key, bool value);
  static bool HasValue(std::string_view key);

  /// At every start of the program.
  static void Init();
};

}  // namespace kx
