#include "mission/guide/panelNewBattlefieldResult_guide.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "mission/guide/PanelGuide.hpp"

namespace kx {

COMPONENT(panelNewBattlefieldResult_guide) {}

void panelNewBattlefieldResult_guide::Start() {
  if (GameLobbyManager::IsTeachBattle) PanelGuide::PlayBattleFieldResult();
}

}  // namespace kx
