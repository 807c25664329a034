#pragma once

#include <cstdint>
#include <string>

#include "base/per_world.hpp"
#include "engine/data/json.hpp"

namespace kx {

/// Opens the help pages and the support's contact form. Each call tells the `SupportDesk` who asks.
struct HelpManager {
  static void ShowFAQs();
  /// A question by its number, or below 100 a chapter.
  static void ShowSingleFAQ(int32_t id);
  /// Sends the log along.
  static void ShowContactUs();
  static bool IsShowing() { return _isShowing; }

  static void RegisterDeviceToken(const std::string& token);
  /// What the staff sees beside a player's question. With `updateLog` the log is uploaded, and its address is in it.
  static engine::Json GetCustomMetaData(bool updateLog);

  // From the desk.
  static void SupportSessionBegan(const std::string& message);
  static void SupportSessionEnded(const std::string& message);

 private:
  static void SetUserInfo();

  static inline auto& _isShowing = base::PerWorld<bool>();
};

}  // namespace kx
