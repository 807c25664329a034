#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

/// The window of events, gifts and announcements. So far its pages are empty.
///
///     PanelEvents::Open()->SetRedData(_lobbyGiftRedState);
class PanelEvents : public Component {
  COMPONENT_CLASS(PanelEvents);

 public:
  /// Its pages.
  enum TabType : int32_t {
    None = 0,
    BattleDailyResult = 1,
    DailyCheckIn = 2,
    BattlePackage = 3,
    GiftStore = 101,
    Announcement = 102,
    DeadlinmeMission = 103,
    SaleTechAndPolicy = 104
  };
  using RedData = Map<int32_t, bool>;  ///< red points by pages; the window shares them with who opened it

  /// The open window, if any.
  static Ref<PanelEvents> Instance() { return _instance; }
  static Ref<PanelEvents> Open();
  /// Opens it on the check-in, once a day in the lobby and in each battle; beginners are left alone. Calls `closeFunc`
  /// when the window was closed, or at once.
  static void OpenOnceADay(Callback<> closeFunc);
  /// The page that a key of the server's red points belongs to, or -1.
  static int32_t GetTabTypeByKey(int32_t key);

  /// Asks for the announcements. Whoever shows red points for them listens for the answer.
  static void SendLobbyVersionNoticeReq(bool isShow);

  /// The page to begin with.
  void Jump(TabType type) { _jumpTab = type; }
  void SetRedData(const RedData& redData) { _redData = redData; }
  void SetCloseFunc(Callback<> closeFunc) { _closeFunc = std::move(closeFunc); }
  void OnBtnClose();

 private:
  void Wake() override { _instance = this; }

  static inline Ref<PanelEvents> _instance;
  TabType _jumpTab = None;
  RedData _redData;
  Callback<> _closeFunc;
};

}  // namespace kx
