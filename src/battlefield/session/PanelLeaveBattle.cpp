/*
 * Binds a click handler that asks Game to return to the lobby.
 */
#include "battlefield/session/PanelLeaveBattle.hpp"

#include "app/scenes/Game.hpp"

namespace kx {

COMPONENT(PanelLeaveBattle) { Bind<&Self::OnReturnClick>(type); }

void PanelLeaveBattle::OnReturnClick() { Game::ReturnLobby(); }

}  // namespace kx
