#include "mail/PanelMessages.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/hud/PanelOtherFunc.hpp"
#include "battlefield/logs/LogManager.hpp"
#include "battlefield/logs/PanelLog.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "mail/MailManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/RedPoint.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using lobby::protocol::common::RemindKey;

COMPONENT(PanelMessages) {
  Bind<&Self::_tabs, &Self::_pushRedPoint, &Self::_mailRedPoint, &Self::_historyRedPoint, &Self::_logRedPoint,
       &Self::_announcements, &Self::_log, &Self::_joinGang, &Self::OnGangLogClick, &Self::OnClose>(type);
}

/// Whether the battle's screen says that something new stands in the journal.
static bool HasNewLog() { return PanelOtherFunc::Instance() && PanelOtherFunc::Instance()->HasNewLog(); }

/// Shows the mail, unless none is unread and the point at the window's button stands for another page.
Ref<PanelMessages> PanelMessages::Open() {
  const auto window = OpenPopup<PanelMessages>({.panel = "panelMessages"});
  if (!window || RedPoint::IsOn(RemindKey::Mail)) return window;
  if (RedPoint::IsOn(RemindKey::Push)) {
    window->SelectTab(Tab::PushMsg);
  } else if (RedPoint::IsOn(RemindKey::BattleHistory)) {
    window->SelectTab(Tab::BattleHistory);
  } else if (HasNewLog()) {
    window->SelectTab(Tab::RoleLog);
  }
  return window;
}

void PanelMessages::Wake() {
  MailManager::OnMailRedPoint.Add(this, &Self::SetMailPoint);
  LogManager::updateBtLog.Add(this, &Self::SetLogPoint);
  // Now, so that it gets its depth with the window's. It starts when its tab is first chosen.
  Object::Copy(UIManager::GetPanelTemplate("Panels", "panelAnnouncement"), _announcements);
  _tabs->onSelect.Add(this, &Self::OnTab);
  UpdateTabState();
}

void PanelMessages::UpdateTabState() {
  const bool hasJournal = static_cast<bool>(LogManager::Instance());
  for (const Tab tab : {Tab::RoleLog, Tab::GangLog})
    _tabs->Tab(static_cast<int>(tab))->GetObject().SetActive(hasJournal);
  _joinGang->SetActive(hasJournal && PlayerManager::Instance()->MainPlayer()._ganId <= 0);
}

// Both journals share a page.
void PanelMessages::OnTab(int tab) {
  const Tab chosen = static_cast<Tab>(tab);
  _log->GetObject().SetActive(chosen >= Tab::RoleLog);
  if (chosen == Tab::RoleLog) _log->OnToggleCatalog(PanelLog::Catalog::Role);
  if (chosen == Tab::GangLog) _log->OnToggleCatalog(PanelLog::Catalog::Gang);
}

void PanelMessages::OnGangLogClick() {
  UpdateTabState();
  if (!_joinGang->IsActiveSelf()) return SelectTab(Tab::GangLog);  // he has been admitted meanwhile
  PanelJoinGangMessageBox::Open();
  OnClose();
}

void PanelMessages::Start() {
  SetPushPoint(RedPoint::IsOn(RemindKey::Push));
  SetMailPoint(RedPoint::IsOn(RemindKey::Mail));
  SetHistoryPoint(RedPoint::IsOn(RemindKey::BattleHistory));
  SetLogPoint(HasNewLog());
}

void PanelMessages::SelectTab(Tab tab) { _tabs->Select(static_cast<int>(tab)); }

void PanelMessages::SetHistoryPoint(bool enabled) {
  _historyRedPoint->SetActive(enabled);
  if (!enabled) GameLobbyManager::RemindMap.Remove(RemindKey::BattleHistory);
}

void PanelMessages::OnClose() { ClosePopup(this); }

}  // namespace kx
