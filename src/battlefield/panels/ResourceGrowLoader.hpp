#pragma once

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"

namespace kx {

/// Shows over the map what places yield. So far it knows only what the player wants to see, and passes its turn
/// in the `FrameUpdateManager` on.
class ResourceGrowLoader : public Component {
  COMPONENT_CLASS(ResourceGrowLoader);

 public:
  static inline const Preference<bool> ResGrow{"TOLVEN_SHOW_RESGROW", true};
  static inline const Preference<bool> ShowHudPanel{"TOLVEN_SHOW_HUDPANEL", true};                ///< names over units
  static inline const Preference<bool> ShowMiscellaneous{"TOLVEN_SHOW_SHOWMISCELLANEOUS", true};  ///< trees

  /// Never in the tutorial's battle.
  static bool ShowResGrow() { return ResGrow && !GameLobbyManager::IsTeachBattle; }

 private:
  void Frame() override;
};

}  // namespace kx
