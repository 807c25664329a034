#include "alliance/PanelJoinGangMessageBox.hpp"

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

void PanelJoinGangMessageBox::Open() { OpenPopup("panelJoinGangMessageBox", false); }

void PanelJoinGangMessageBox::OfferInBattle() {
  if (LobbyGuideManager::IsBeginner() || !GameUtils::IsInBattle()) return;
  if (GameLobbyManager::EnterBattleData.gangId < 1) Open();
}

}  // namespace kx
