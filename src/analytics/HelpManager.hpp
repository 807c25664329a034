#pragma once

#include "base/log.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// The way to those who help players. There is no support service on this machine, and the player reads so.
struct HelpManager {
  static void ShowFAQs() { Tell("HELP_NO_FAQ"); }
  /// A question by its number, or below 100 a chapter.
  static void ShowSingleFAQ(int32_t) { Tell("HELP_NO_FAQ"); }
  static void ShowContactUs() { Tell("HELP_NO_CONTACT"); }

 private:
  static void Tell(const char* text) {
    UIManager::ShowMessageBox({.title = Localization::Get("HELP_TITLE"), .text = Localization::Get(text)});
  }
};

}  // namespace kx
