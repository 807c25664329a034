#include "mission/tutorial/TeachBattleManager.hpp"

#include "app/scenes/Game.hpp"

namespace kx {

void TeachBattleManager::OnQuitBattle() { Game::ReturnLobby(); }

}  // namespace kx
