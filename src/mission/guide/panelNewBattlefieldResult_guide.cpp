/*
 * Hands over to PanelGuide when the component starts, but only in a teaching battle and while a
 * terrain camera exists.
 */
#include "mission/guide/panelNewBattlefieldResult_guide.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "mission/guide/PanelGuide.hpp"

namespace kx {

COMPONENT(panelNewBattlefieldResult_guide) {}

void panelNewBattlefieldResult_guide::Start() {
  if (GameLobbyManager::IsTeachBattle && TerrainCamera::Instance()) PanelGuide::PlayBattleFieldResult();
}

}  // namespace kx
