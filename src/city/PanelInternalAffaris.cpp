/*
 * Opens the window on a given tab and notes that tab in PanelCharacterHead too. A place passed in
 * is stored under the battle's id first; without one, the earlier entry stays.
 */
#include "city/PanelInternalAffaris.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelInternalAffaris) {}

Ref<PanelInternalAffaris> PanelInternalAffaris::OpenUI(UIType type, bool needAuto,
                                                       const std::optional<AutoSaveInfo>& info) {
  if (info) _gAutoSaveInfo.Set(GameLobbyManager::EnterBattleData.battleId, *info);
  const auto window = OpenPopup<PanelInternalAffaris>({.panel = "panelInternalAffaris"});
  window->_curUItype = PanelCharacterHead::curAffarisType = type;
  window->_needAuto = needAuto;
  return window;
}

}  // namespace kx
