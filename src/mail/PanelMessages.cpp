#include "mail/PanelMessages.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "mail/MailManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/RedPoint.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using lobby::protocol::common::RemindKey;

COMPONENT(PanelMessages) {
  Bind<&Self::_tabs, &Self::_pushRedPoint, &Self::_mailRedPoint, &Self::_historyRedPoint, &Self::_announcements,
       &Self::OnClose>(type);
}

Ref<PanelMessages> PanelMessages::Open() { return OpenPopup<PanelMessages>({.panel = "panelMessages"}); }

void PanelMessages::Wake() {
  MailManager::OnMailRedPoint.Add(this, &Self::SetMailPoint);
  // Now, so that it gets its depth with the window's. It starts when its tab is first chosen.
  Object::Copy(UIManager::GetPanelTemplate("Panels", "panelAnnouncement"), _announcements);
}

void PanelMessages::Start() {
  SetPushPoint(RedPoint::IsOn(RemindKey::Push));
  SetMailPoint(RedPoint::IsOn(RemindKey::Mail));
  SetHistoryPoint(RedPoint::IsOn(RemindKey::BattleHistory));
}

void PanelMessages::SelectTab(Tab tab) { _tabs->Select(static_cast<int>(tab)); }

void PanelMessages::SetHistoryPoint(bool enabled) {
  _historyRedPoint->SetActive(enabled);
  if (!enabled) GameLobbyManager::RemindMap.Remove(RemindKey::BattleHistory);
}

void PanelMessages::OnClose() { ClosePopup(this); }

}  // namespace kx
