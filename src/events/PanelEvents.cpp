/*
 * Runs the events window from the request for its page to its close. The page's parts go through
 * the same handlers as single replies, then the tabs are built and drawn. `ShowTabs` sorts and
 * redraws the rows, and `UpdatePanel` also decides which tab to select. `Select` makes a page when
 * its tab is first chosen and afterwards only shows or hides it. `_isInit` holds back redraws and
 * jumps that come from outside before the tabs are ready.
 */
#include "events/PanelEvents.hpp"

#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "base/clock.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "events/DeadlineMissionManager.hpp"
#include "events/EventTab.hpp"
#include "events/SeenMarks.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "resources/Localization.hpp"
#include "store/pay/PayManager.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

using lobby::protocol::battle::LobbyVersionNoticeReq;
using lobby::protocol::battle::LobbyVersionNoticeRes;
using lobby::protocol::role::LobbyActivityPageInfoReq;

/// By the keys of the server's red points. The lobby knows only the first.
constexpr PanelEvents::TabType TAB_BY_KEY[] = {PanelEvents::DailyCheckIn, PanelEvents::BattleDailyResult,
                                               PanelEvents::BattlePackage};

/// Whether the window hasn't opened by itself here today. From now on it has.
bool TakeTodaysOpening() {
  using Day = Preference<int32_t>;
  const auto& entry = GameLobbyManager::EnterBattleData;
  // In the lobby the key is made of the role alone, in a battle of the role and the battle's id,
  // so each new battle may open the window again on the same day.
  const Day last = GameUtils::IsInLobby() ? Day("panelEvents_lobby_{0}").For(entry.roleId)
                                          : Day("panelEvents_battle_{0}_{1}").For(entry.roleId, entry.id);
  const int32_t today = Date(Clock::UtcNow()).day;
  if (last == today) return false;
  // Stored at the moment of asking, so a second call on the same UTC day gives false.
  last = today;
  return true;
}

/// The parts of the page are written exactly like the replies that bring each of them alone.
template <class Reply, class Part>
Reply SmartConvert(const Part& part) {
  // This goes through bytes, so the compiler can't tell when a part and its reply drift apart. A
  // change to the fields of one must be made in the other too.
  return kxio::Decode<Reply>(kxio::Encode(part).Used());
}

}  // namespace

COMPONENT(PanelEvents) { Bind<&Self::_go_item, &Self::_go_right, &Self::OnBtnTab, &Self::OnBtnClose>(type); }

Ref<PanelEvents> PanelEvents::Open() { return OpenPopup<PanelEvents>({.isDimming = false}); }

void PanelEvents::OpenOnceADay(Callback<> closeFunc) {
  // `TakeTodaysOpening` must stay last: it uses up the day's opening, and a beginner or a player
  // in a guide shouldn't lose it while the window stays shut.
  const bool isDue = !LobbyGuideManager::IsBeginner() && !LobbyGuideManager::CanSituationGuide() && TakeTodaysOpening();
  if (!isDue) return closeFunc();
  const auto window = Open();
  // The tabs don't exist yet, so the jump is only noted; `UpdatePanel` carries it out when the
  // page has come.
  window->Jump(DailyCheckIn);
  window->SetCloseFunc(std::move(closeFunc));
}

void PanelEvents::OnBtnClose() {
  // Taken out before closing, so the call below doesn't need the window's members any more, and a
  // second close finds nothing left to run.
  const Callback<> closeFunc = std::exchange(_closeFunc, {});
  ClosePopup(this);
  closeFunc();
}

// What the lobby tells.

void PanelEvents::Wake() {
  SocketWorker::AddProtListener<LobbyVersionNoticeRes>(this, &Self::OnLobbyVersionNoticeRes);
  SocketWorker::AddProtListener<LobbyDailySignRes>(this, &Self::OnLobbyDailySignRes);
  SocketWorker::AddProtListener<LobbyGiftInfoListRep>(this, &Self::OnLobbyGiftInfoListRep);
  SocketWorker::AddProtListener<LobbyActivityPageInfoRes>(this, &Self::OnLobbyActivityPageInfoRes);
  DeadlineMissionManager::UpdateFunc.Add(this, &Self::OnDeadlineMissionUpdate);
  TechAndPolicyManager::OnOffersChange.Add(this, &Self::OnOffersChange);
}

void PanelEvents::Start() {
  constexpr int32_t WHOLE_PAGE = 3;
  Request<LobbyActivityPageInfoReq, LobbyActivityPageInfoRes>(
      this, {.type = WHOLE_PAGE, .language = NameOf(Localization::CurLanguage())}, {.isRepeated = true});
}

void PanelEvents::SendLobbyVersionNoticeReq(bool wait) {
  // The request belongs to the UI manager because this is static and may be sent while no events
  // window exists.
  Request<LobbyVersionNoticeReq, LobbyVersionNoticeRes>(UIManager::Instance().Get(),
                                                        {.language = NameOf(Localization::CurLanguage())},
                                                        {.isMasked = wait, .isRepeated = true});
}

void PanelEvents::OnLobbyActivityPageInfoRes(const LobbyActivityPageInfoRes::Data& page) {
  PayManager::Instance()->OnGetGemShopRep(SmartConvert<lobby::protocol::pay::GetGemShopRep::Data>(page.gemShop));
  OnLobbyGiftInfoListRep(SmartConvert<LobbyGiftInfoListRep::Data>(page.gift));
  // Unless the list is late, this raises `GetInfos`, which comes straight back to
  // `OnDeadlineMissionUpdate` of this window and puts in the activity tabs before `Init` runs.
  DeadlineMissionManager::Instance()->OnLobbyRoleActivityListRep(
      SmartConvert<lobby::protocol::role::LobbyRoleActivityListRep::Data>(page.activity));
  OnLobbyVersionNoticeRes(SmartConvert<Notices>(page.notice));
  Init();
  UpdatePanel();
}

void PanelEvents::OnLobbyGiftInfoListRep(const LobbyGiftInfoListRep::Data& reply) {
  _giftInfos = LobbyGiftInfo::ById(reply.gifts);
  // With no gifts on offer, an unread mark would keep a red point that the player can't clear, so
  // the mark and the point are taken away. If gifts exist or the mark is already set, nothing
  // changes.
  if (!reply.gifts.IsEmpty() || SeenMarks::GetAllLobbyGiftReaded()) return;
  SeenMarks::SetAllLobbyGiftReaded();
  TryUpdateRedOnMainUI(GiftStore, false);
}

/// Only the first reply makes tabs; other screens ask for the same.
void PanelEvents::OnLobbyVersionNoticeRes(const Notices& notices) {
  if (_announcementDic) return;
  _announcementDic = notices;
  AddAnnouncementTabs();
}

void PanelEvents::OnLobbyDailySignRes(const LobbyDailySignRes::Data& reply) {
  // Only the first reply after a jump to the check-in counts. If the player had already signed,
  // the window moves on to the daily result; later replies leave the chosen tab alone.
  if (std::exchange(_needCheckDailyGeted, false) && reply.isSign) GoTab(BattleDailyResult);
}

// A changed task can only change red points, while a new list can change the tabs themselves. The
// other notices don't concern this window.
void PanelEvents::OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t) {
  if (type == DeadlineMissionMsgType::UpdateInfo) TryRefreshAllReds();
  if (type != DeadlineMissionMsgType::GetInfos) return;
  InsertDeadlineMssionPanel();
  if (_isInit) UpdatePanel();
}

/// Right after a start the window may open before the sales are known.
void PanelEvents::OnOffersChange(SaleOrFreeLimiteMsgType) {
  if (!_isInit) return;
  AddSaleTab();
  ShowTabs();
}

// The tabs.

void PanelEvents::UpdatePanel() {
  // Sorting comes first, because the indices used below count in the sorted list.
  ShowTabs();
  // A noted jump is used once and wins over the first tab. If its tab is missing, the topmost one
  // is taken, but only while `_first` is set; later updates keep the page the player is on.
  if (const auto target = FindTab(std::exchange(_jumpTab, None))) {
    Select(*target);
  } else if (_first && !_tabList.empty()) {
    Select(0);
  }
  _first = false;
}

void PanelEvents::ShowTabs() {
  // Tabs of equal priority keep the order in which they were added. The rows are filled in this
  // same order, which is why `OnBtnTab` can use a row's number as an index.
  std::ranges::stable_sort(_tabList, {}, &Tab::priority);
  FillRows<EventTab>(_go_item->Parent(), _go_item, _tabList, [this](EventTab& row, const Tab& tab) {
    row.Show(tab.name, tab.superscript);
    row.SetRed(IsRed(tab));
    // The check for a page is needed because before the first choice both sides are null and every
    // row would look chosen.
    row.SetChosen(tab.page && tab.page == _curPanel);
  });
}

std::optional<size_t> PanelEvents::FindTab(TabType type) const {
  // Counts down without going below zero: with three tabs it looks at 2, 1 and 0, and with none
  // the loop ends at once.
  for (size_t i = _tabList.size(); i-- > 0;) {
    if (_tabList[i].type == type) return i;
  }
  return {};
}

void PanelEvents::Jump(TabType type) {
  _jumpTab = type;
  if (type == DailyCheckIn) _needCheckDailyGeted = true;
}

void PanelEvents::GoTab(TabType tab) {
  // Does nothing before the tabs are ready or when there is no such tab.
  if (const auto index = FindTab(tab); index && _isInit) Select(*index);
}

void PanelEvents::OnBtnTab(Ref<Object> row) {
  const size_t index = RowOf(row).value();
  Select(index);
  // What is done on the other pages may count for its tasks.
  if (_tabList.at(index).type == DeadlinmeMission) DeadlineMissionManager::sendLobbyRoleActivityListReq();
}

void PanelEvents::Select(size_t index) {
  Tab& tab = _tabList.at(index);
  const bool isNew = !tab.page;
  if (isNew) {
    tab.page = UIManager::AddFlatPanel(_go_right, "Panels", tab.panelName);
    // One above the window's own panel, so that the page is drawn over it.
    UIManager::SetDepth(tab.page, GetObject().Get<Panel>()->depth + 1);
  }
  // Choosing the current tab again mustn't hide its page.
  if (_curPanel && _curPanel != tab.page) _curPanel->SetActive(false);
  _curPanel = tab.page;
  _curPanel->SetActive(true);
  // Runs once per page, after the page is active. The function is copied first, so it stays alive
  // even if the page changes `_tabList` while it runs; for the same reason `tab` isn't used after
  // this.
  if (const auto prepare = tab.prepare; prepare && isNew) prepare(_curPanel);
  ShowTabs();
}

void PanelEvents::OneTabClosed(const std::string& tabName) {
  if (const auto tab = std::ranges::find(_tabList, tabName, &Tab::name); tab != _tabList.end()) {
    UIManager::RemoveFlatPanel(tab->page);
    _tabList.erase(tab);
    // The page on show may be the one just removed, so `UpdatePanel` has to choose a tab again. An
    // unknown name leads to a redraw only.
    _first = true;
  }
  UpdatePanel();
}

// Red points.

int32_t PanelEvents::GetTabTypeByKey(int32_t key) {
  // A battle knows three keys, the lobby one, and other places none. Key 1 gives
  // `BattleDailyResult` in a battle but -1 in the lobby.
  const int32_t keys = GameUtils::IsInBattle() ? 3 : GameUtils::IsInLobby() ? 1 : 0;
  return key >= 0 && key < keys ? TAB_BY_KEY[key] : -1;
}

int32_t PanelEvents::GetKeyByTabType(TabType tt) {
  // Searches the same table backwards: `BattlePackage` gives 2 in a battle and -1 elsewhere, since
  // outside a battle only the first entry is looked at.
  for (int32_t key = 0; key < (GameUtils::IsInBattle() ? 3 : 1); ++key) {
    if (TAB_BY_KEY[key] == tt) return key;
  }
  return -1;
}

void PanelEvents::TryUpdateRedOnMainUI(TabType tt, bool state) {
  if (!GameUtils::IsInBattle()) return PanelGameLobby::RefreshGiftRedUI(tt, state);
  // The top bar may not be there, and then the change is passed over.
  if (const auto head = PanelCharacterHead::Instance()) head->RefreshGiftRedUI(tt, state);
}

bool PanelEvents::HasUnseen(const Notices& notices) {
  return std::ranges::any_of(notices.versionNotices,
                             [](const auto& notice) { return !SeenMarks::GetAnnouncementChanged(notice.first); });
}

void PanelEvents::SetRedData(const RedData& redData) {
  _redData = redData;
  TryRefreshAllReds();
}

void PanelEvents::UpdateRed(TabType tt, bool redState) {
  // Activity tabs share one type, so a single value by type couldn't tell them apart. Before
  // `SetRedData` there is nothing to write to.
  if (tt == DeadlinmeMission || !_redData) return;
  _redData->Set(tt, redState);
  TryRefreshAllReds();
}

void PanelEvents::TryRefreshAllReds() {
  if (_isInit) ShowTabs();
}

bool PanelEvents::IsRed(const Tab& tab) const {
  // A tab's own answer wins over the red data. A type that the data don't contain has no red
  // point.
  if (tab.isRed) return tab.isRed();
  const bool* isOn = _redData ? _redData->Find(tab.type) : nullptr;
  return isOn && *isOn;
}

}  // namespace kx
