/*
 * Sends the input's text to the lobby as a command whenever OnValueChange is called, without
 * handling an answer, and closes on request.
 */
#include "lobby/PanelLobbyDebug.hpp"

#include "protocol/lobby/gametest.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(PanelLobbyDebug) { Bind<&Self::_input, &Self::OnValueChange, &Self::OnClearClicl, &Self::OnClose>(type); }

void PanelLobbyDebug::OnValueChange() {
  Tell<lobby::protocol::gametest::LobbyTestCommand>({.command = _input->Text()});
}

void PanelLobbyDebug::OnClose() { ClosePopup(this); }

}  // namespace kx
