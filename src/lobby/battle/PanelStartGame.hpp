#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Covers the scene of a battle until the battlefield can be seen. A server that falls silent meanwhile leads the
/// player back to the start.
class PanelStartGame : public Component {
  COMPONENT_CLASS(PanelStartGame);

 private:
  void Start() override;
  Task CheckSynRoleView();
  Task GiveUp();

  Ref<Label> _name;
};

}  // namespace kx
