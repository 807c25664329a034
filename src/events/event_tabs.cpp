// Which tabs the events window has, and what their pages are given.

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "events/DeadlineMissionManager.hpp"
#include "events/PanelEvents.hpp"
#include "events/SeenMarks.hpp"
#include "events/activities/DeadlineActiveInfo.hpp"
#include "events/activities/panelDeadlineMission.hpp"
#include "events/announcements/PanelEventsAnnouncement.hpp"
#include "events/gifts/PanelEventsGiftStore.hpp"
#include "resources/Localization.hpp"
#include "store/battle/PanelDailyRewardEntry.hpp"
#include "store/gifts/gift_bags.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "tech/sale/panelSaleActivity.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

// A tab carries a single mark, so the first flag that is set wins: a bag that is both new and
// limited in time shows New.
PanelEvents::TabSuperscript SuperscriptOf(const path::LobbyGiftbag& bag) {
  using enum PanelEvents::TabSuperscript;
  return bag.isHot == 1 ? Hot : bag.isNew == 1 ? New : bag.isLimitTime == 1 ? DeadLine : None;
}

bool HasBattlePackage() {
  // The capital is checked first, so the gift list isn't asked for without one.
  return PlayerManager::Instance()->HasCapital() &&
         !PanelDailyRewardEntry::GetBattleGiftList(GameLobbyManager::CurrentBattlefield()).empty();
}

}  // namespace

void PanelEvents::AddTab(Tab tab) {
  // A tab whose panel has no template is dropped silently, so callers can't take it that the tab
  // exists afterwards.
  if (UIManager::GetPanelTemplate("Panels", tab.panelName)) _tabList.push_back(std::move(tab));
}

void PanelEvents::Init() {
  constexpr int32_t PRIOPRITY = 100;
  // The exchange sets the flag and yields its former value, so a second call returns here and adds
  // no tab twice.
  if (std::exchange(_isInit, true)) return;
  if (GameUtils::IsInBattle()) {
    // The fixed tabs get neighbouring sort values: 98 for the day's result, 99 for the check-in
    // and 100 for the battle package. Gift tabs take theirs from the table.
    AddTab(
        {Localization::Get("PanelEvents_Tab_BattleDailyResult"), "panelDayResult", PRIOPRITY - 2, BattleDailyResult});
  }
  AddGiftTabs();
  AddTab({Localization::Get("PanelDailyCheckIn_TabCheckIn"), "panelDailyCheckIn", PRIOPRITY - 1, DailyCheckIn});
  if (GameUtils::IsInBattle() && HasBattlePackage()) {
    AddTab({Localization::Get("PanelEvents_Tab_BattlePackage"), "panelBattlePackage", PRIOPRITY, BattlePackage});
  }
  AddSaleTab();
}

void PanelEvents::AddSaleTab() {
  // Looking for the tab first lets this run again without adding a second one, and without any
  // sale there is no tab at all.
  if (FindTab(SaleTechAndPolicy) || TechAndPolicyManager::GetSaleActiveInfos().empty()) return;
  AddTab({Localization::Get("Activity_sale_tabtitle"), panelSaleActivity::PANEL_NAME,
          TechAndPolicyManager::GetSaleActivityTabSort(), SaleTechAndPolicy, 0,
          static_cast<TabSuperscript>(TechAndPolicyManager::GetSaleActivityTabJiaobiao()),
          [](const Ref<Object>& page) { page->Below<panelSaleActivity>()->SetData(); }});
}

void PanelEvents::AddGiftTabs() {
  for (const auto& [group, bags] : GetGiftBagProtoMap(_giftInfos)) {
    // The first bag of a group speaks for the whole tab: its row gives the title, the sort value
    // and the mark.
    const auto& first = *GiftBagOf(bags.front());
    Tab tab{first.typeName, "panelEventsGiftStore", first.order, GiftStore, 0, SuperscriptOf(first)};
    // This runs after the loop has ended, so group, bags and name are copied into it. The name
    // goes back to OneTabClosed once the group has no bag left.
    tab.prepare = [this, group, bags, name = tab.name](const Ref<Object>& page) {
      const auto store = page->Get<PanelEventsGiftStore>();
      store->Init(_giftInfos, bags, {}, false);
      store->SetCloseTabFunc({this, &Self::OneTabClosed}, name);
      ReadGiftStore(group);
    };
    tab.isRed = [group] { return !SeenMarks::GetLobbyGiftReaded(group); };
    AddTab(std::move(tab));
  }
}

// The group is marked as read before the others are counted, or it would still count as unread
// itself. With groups 3 and 7 unread, reading 3 leaves 7, so the red mark on the main UI stays;
// reading 7 as well clears it.
void PanelEvents::ReadGiftStore(int32_t giftStoreType) {
  SeenMarks::SetLobbyGiftReaded(giftStoreType);
  const bool hasUnread = std::ranges::any_of(
      GetGiftBagProtoMap(_giftInfos), [](const auto& group) { return !SeenMarks::GetLobbyGiftReaded(group.first); });
  hasUnread ? SeenMarks::SetAllLobbyGiftUnRead() : SeenMarks::SetAllLobbyGiftReaded();
  TryUpdateRedOnMainUI(GiftStore, hasUnread);
}

void PanelEvents::AddAnnouncementTabs() {
  for (const auto& [id, notice] : _announcementDic->versionNotices) {
    Tab tab{PanelEventsAnnouncement::GetTitle(notice), "panelEventsAnnouncement", notice.order, Announcement};
    tab.superscript = PanelEventsAnnouncement::GetSuperscript(notice);
    // The notice is captured by value, so the page doesn't depend on the entry in
    // _announcementDic.
    tab.prepare = [this, notice](const Ref<Object>& page) {
      page->Below<PanelEventsAnnouncement>()->Init(notice);
      ChangeAnnounceRed(notice.id);
    };
    // "Changed" stands for seen here: the tab is red until ChangeAnnounceRed has set it for this
    // id.
    tab.isRed = [id = notice.id] { return !SeenMarks::GetAnnouncementChanged(id); };
    AddTab(std::move(tab));
  }
}

void PanelEvents::ChangeAnnounceRed(int64_t annoId) {
  // Set before HasUnseen looks, so that the notice just opened no longer counts.
  SeenMarks::SetAnnouncementChanged(annoId);
  TryUpdateRedOnMainUI(Announcement, HasUnseen(*_announcementDic));
}

/// Tabs of activities that have ended stay while the window is open.
void PanelEvents::InsertDeadlineMssionPanel() {
  for (const DeadlineActiveInfo& activity : DeadlineMissionManager::GetActiveMissions()) {
    const int32_t id = activity.activityId;
    // Both type and id are compared, so a tab of another type can't pass for this activity's.
    // Activities that already have a tab are skipped, which lets this run repeatedly and add just
    // the new ones.
    const auto isItsTab = [id](const Tab& tab) { return tab.type == DeadlinmeMission && tab.deadlinemission_id == id; };
    if (std::ranges::any_of(_tabList, isItsTab)) continue;
    Tab tab = activity.MakeTab();
    tab.prepare = [activity](const Ref<Object>& page) {  // which is listed no longer if it has ended meanwhile
      // The activity is looked up when the page is prepared, so it shows the manager's present
      // data; the copy taken with the tab serves as the fallback.
      const auto* latest = DeadlineMissionManager::GetActiveInfoById(activity.activityId);
      page->Below<panelDeadlineMission>()->SetData(latest ? latest : &activity, true);
    };
    tab.isRed = [id] { return DeadlineMissionManager::GetActiveCanGetById(id); };
    AddTab(std::move(tab));
  }
}

}  // namespace kx
