#include "lobby/PanelLobbyDebug.hpp"

#include "protocol/lobby/gametest.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(PanelLobbyDebug) {
  type.Field("_input", &Self::_input);
  type.Handler("OnValueChange", &Self::OnValueChange);
  type.Handler("OnClearClicl", &Self::OnClearClicl);
}

void PanelLobbyDebug::OnValueChange() {
  Tell<lobby::protocol::gametest::LobbyTestCommand>({.command = _input->Text()});
}

}  // namespace kx
