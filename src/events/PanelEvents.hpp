#pragma once

#include <map>

#include "app/GameUtils.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// The window of events, gifts and announcements.
struct PanelEvents {
  /// Its pages.
  enum TabType : int32_t {
    None = -1,
    BattleDailyResult = 1,
    DailyCheckIn = 2,
    BattlePackage = 3,
    GiftStore = 101,
    Announcement = 102,
    DeadlinmeMission = 103,
    SaleTechAndPolicy = 104
  };
  using RedData = std::map<int32_t, bool>;  ///< red points by pages

  /// The page that a key of the server's red points belongs to.
  static TabType GetTabTypeByKey(int32_t key) {
    if (key == 0) return DailyCheckIn;
    if (!GameUtils::IsInBattle()) return None;
    return key == 1 ? BattleDailyResult : key == 2 ? BattlePackage : None;
  }

  /// Opens it on a page, or where it opens by itself.
  static void Show(const RedData& red, TabType tab = None) {
    _window = OpenPopup("PanelEvents", false);
    Tell(red);
    if (_window && tab != None) _window->Send("Jump", {{}, tab});
  }
  /// Tells the red points to the window, if it is open.
  static void Tell(const RedData& red) {
    if (_window) _window->Send("SetRedData", {{}, red});
  }

 private:
  static inline Ref<Object> _window;
};

}  // namespace kx
