#pragma once

#include "app/kx.hpp"

namespace kx {

/// The button that leads from a battle back to the lobby.
class PanelLeaveBattle : public Component {
  COMPONENT_CLASS(PanelLeaveBattle);

 private:
  void OnReturnClick();
};

}  // namespace kx
