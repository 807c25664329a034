#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Covers the scene of a battle until the battlefield can be seen; the tutorial's battle then waits for its start
/// button. A server that falls silent meanwhile leads the player back to the start.
class PanelStartGame : public Component {
  COMPONENT_CLASS(PanelStartGame);

 public:
  /// The player has started the tutorial's battle. False in all others.
  static inline auto& IsStartGame = PerWorld<bool>();

 private:
  void Start() override;
  void OnStartGame();
  Task CheckSynRoleView();
  static Task PrepareTutorial();
  Task CloseLoadingPanel();
  Task CloseLoadingPanel2();
  void Close();
  Task GiveUp();

  Ref<Label> _name;
  Ref<Object> _joining, _startBtn;
  Task _patience;
};

}  // namespace kx
