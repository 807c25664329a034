#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/lobby/role.hpp"
#include "protocol/lobby/shop.hpp"
#include "store/gifts/LobbyGiftInfo.hpp"

namespace kx {

enum class DeadlineMissionMsgType;
enum class SaleOrFreeLimiteMsgType;

/// The window of events, gifts and announcements: a column of tabs, and beside it the page of the chosen one. A page is
/// a panel of its own, made when its tab is first chosen.
///
///     PanelEvents::Open()->SetRedData(_lobbyGiftRedState);
class PanelEvents : public LatestInstance<PanelEvents> {
  COMPONENT_CLASS(PanelEvents);

 public:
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
  /// The badge on a tab's corner.
  enum class TabSuperscript : int32_t { None, Hot, DeadLine, New, Count };

  struct Tab {
    std::string name;       ///< as the player reads it
    std::string panelName;  ///< the template of its page
    int32_t priority = 0;   ///< smaller ones stand above
    TabType type = None;
    int32_t deadlinemission_id = 0;
    TabSuperscript superscript = TabSuperscript::None;
    std::function<void(const Ref<Object>& page)> prepare = {};  ///< for a page that doesn't start by itself
    std::function<bool()> isRed = {};                           ///< without it, the red data decide by `type`
    Ref<Object> page = {};                                      ///< once it was chosen
  };
  using RedData = Map<int32_t, bool>;  ///< red points by `TabType`; the window shares them with who opened it
  using Notices = lobby::protocol::battle::LobbyVersionNoticeRes::Data;

  static Ref<PanelEvents> Open();
  /// Opens it on the check-in, once a day in the lobby and in each battle; beginners are left alone. Calls `closeFunc`
  /// when the window was closed, or at once.
  static void OpenOnceADay(Callback<> closeFunc);

  /// The tab that a key of the server's red points belongs to, and the other way round; -1 for none.
  static int32_t GetTabTypeByKey(int32_t key);
  static int32_t GetKeyByTabType(TabType tt);
  /// Tells the home screen or the battle's top bar, whose gift button gathers the red points of all tabs.
  static void TryUpdateRedOnMainUI(TabType tt, bool state);

  /// Asks for the announcements; whoever listens gets them.
  static void SendLobbyVersionNoticeReq(bool wait);
  static bool HasUnseen(const Notices& notices);

  /// The tab to begin with.
  void Jump(TabType type);
  void GoTab(TabType tab);
  void SetRedData(const RedData& redData);
  void UpdateRed(TabType tt, bool redState);
  void TryRefreshAllReds();
  void OneTabClosed(const std::string& tabName);
  void SetCloseFunc(Callback<> closeFunc) { _closeFunc = std::move(closeFunc); }
  void OnBtnClose();

 private:
  using LobbyActivityPageInfoRes = lobby::protocol::role::LobbyActivityPageInfoRes;
  using LobbyDailySignRes = lobby::protocol::login::LobbyDailySignRes;
  using LobbyGiftInfoListRep = lobby::protocol::shop::LobbyGiftInfoListRep;

  void Wake() override;
  void Start() override;
  void OnLobbyActivityPageInfoRes(const LobbyActivityPageInfoRes::Data& page);
  void OnLobbyGiftInfoListRep(const LobbyGiftInfoListRep::Data& reply);
  void OnLobbyVersionNoticeRes(const Notices& notices);
  void OnLobbyDailySignRes(const LobbyDailySignRes::Data& reply);
  void OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t id);
  void OnOffersChange(SaleOrFreeLimiteMsgType);

  // Which tabs there are: event_tabs.cpp.
  /// A tab whose page has no template is left out.
  void AddTab(Tab tab);
  void Init();
  void AddGiftTabs();
  void AddSaleTab();
  void AddAnnouncementTabs();
  void InsertDeadlineMssionPanel();
  void ReadGiftStore(int32_t giftStoreType);
  void ChangeAnnounceRed(int64_t annoId);

  void UpdatePanel();
  void ShowTabs();
  bool IsRed(const Tab& tab) const;
  /// The last one of that kind.
  std::optional<size_t> FindTab(TabType type) const;
  void OnBtnTab(Ref<Object> row);
  void Select(size_t index);

  Ref<Object> _go_item, _go_right;  ///< the sample of a tab, and the room for pages
  std::vector<Tab> _tabList;
  Ref<Object> _curPanel;
  TabType _jumpTab = None;
  bool _first = true;  ///< the next list of tabs chooses one
  bool _isInit = false;
  bool _needCheckDailyGeted = false;  ///< opened on the check-in, which may have been made already
  std::optional<Notices> _announcementDic;
  std::optional<RedData> _redData;
  LobbyGiftInfos _giftInfos;
  Callback<> _closeFunc;
};

}  // namespace kx
