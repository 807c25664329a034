// The part of the panel manager that opens windows which many others lead to. What such a window does is its own
// matter: it is told by the names of its methods.

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "base/format.hpp"
#include "engine/data/storage.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/boxes/PanelWebView.hpp"
#include "ui/manager/StoreTab.hpp"

namespace kx {

void UIManager::ShowPayStore(StoreTab tab, bool create) {
  UIManager& self = *Instance();
  if (!self._store || create) self._store = AddPopupPanel(self._anchorCenter, "Panels", "PanelGameStore", true);
  if (self._store) self._store->Send("JumpToTab", {{}, tab});
}

void UIManager::ShowGang() {
  const bool isBeginner = GameLobbyManager::IsTeachBattle || (GuideStep && GuideStep() < GUIDE_STEP_OF_FEATURES);
  if (isBeginner || !GameUtils::IsInBattle() || GameLobbyManager::EnterBattleData.gangId > 0) return;
  AddPopupPanel(Instance()->_anchorCenter, "Panels", "panelJoinGangMessageBox", false);
}

void UIManager::ShowEvents(Callback<> closeFunc) {
  const auto goOn = [&] {
    if (closeFunc) closeFunc();
  };
  const bool isBeginner = GameLobbyManager::IsTeachBattle || (GuideStep && GuideStep() < GUIDE_STEP_OF_FEATURES);
  if (isBeginner || (IsGuideDue && IsGuideDue())) return goOn();

  const auto& entry = GameLobbyManager::EnterBattleData;
  const std::string key = GameUtils::IsInLobby() ? Format("panelEvents_lobby_{0}", entry.roleId)
                                                 : Format("panelEvents_battle_{0}_{1}", entry.roleId, entry.id);
  const auto today = static_cast<int32_t>(ToUnixMilliseconds(Clock::UtcNow()) / (24 * 3600 * 1000));
  if (GetPreferences().GetInt(key) == today || !GetPanelTemplate("Panels", "panelEvents")) return goOn();
  GetPreferences().SetInt(key, today);
  const auto events = AddPopupPanel(Instance()->_anchorCenter, "Panels", "panelEvents", false);
  if (!events) return goOn();
  events->Send("Jump", {{}, std::string("DailyCheckIn")});
  events->Send("SetCloseFunc", {{}, closeFunc});
}

void UIManager::ShowWebView(const std::string& url) { OpenPopup<PanelWebView>()->Open(url); }

}  // namespace kx
