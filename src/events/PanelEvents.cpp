#include "events/PanelEvents.hpp"

#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "protocol/lobby/battle.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

/// Whether the window hasn't opened by itself here today. From now on it has.
bool TakeTodaysOpening() {
  constexpr int64_t MILLISECONDS_A_DAY = 24 * 3600 * 1000;
  using Day = Preference<int32_t>;
  const auto& entry = GameLobbyManager::EnterBattleData;
  const Day last = GameUtils::IsInLobby() ? Day("panelEvents_lobby_{0}").For(entry.roleId)
                                          : Day("panelEvents_battle_{0}_{1}").For(entry.roleId, entry.id);
  const auto today = static_cast<int32_t>(ToUnixMilliseconds(Clock::UtcNow()) / MILLISECONDS_A_DAY);
  if (last == today) return false;
  last = today;
  return true;
}

}  // namespace

COMPONENT(PanelEvents) { Bind<&Self::OnBtnClose>(type); }

Ref<PanelEvents> PanelEvents::Open() { return OpenPopup<PanelEvents>({.isDimming = false}); }

void PanelEvents::OpenOnceADay(Callback<> closeFunc) {
  const bool isDue = !LobbyGuideManager::IsBeginner() && !LobbyGuideManager::CanSituationGuide() &&
                     UIManager::GetPanelTemplate("Panels", "panelEvents") && TakeTodaysOpening();
  if (!isDue) return closeFunc();
  const auto window = Open();
  window->Jump(DailyCheckIn);
  window->SetCloseFunc(std::move(closeFunc));
}

int32_t PanelEvents::GetTabTypeByKey(int32_t key) {
  constexpr TabType BY_KEY[] = {DailyCheckIn, BattleDailyResult, BattlePackage};
  const int32_t keys = GameUtils::IsInBattle() ? 3 : GameUtils::IsInLobby() ? 1 : 0;
  return key >= 0 && key < keys ? BY_KEY[key] : -1;
}

void PanelEvents::SendLobbyVersionNoticeReq(bool isShow) {
  if (isShow) UIManager::BeginWaiting();
  Tell<lobby::protocol::battle::LobbyVersionNoticeReq>({.language = std::string(NameOf(Localization::CurLanguage()))});
}

void PanelEvents::OnBtnClose() {
  ClosePopup(this);
  std::exchange(_closeFunc, {})();
}

}  // namespace kx
