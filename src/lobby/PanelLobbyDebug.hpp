#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Sends testers' commands to the lobby.
class PanelLobbyDebug : public Component {
  COMPONENT_CLASS(PanelLobbyDebug);

 private:
  void OnValueChange();
  void OnClearClicl() { _input->SetText(""); }
  void OnClose();

  Ref<TextInput> _input;
};

}  // namespace kx
