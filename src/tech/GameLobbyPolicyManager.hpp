#pragma once

#include "app/kx.hpp"
#include "base/delegate.hpp"

namespace kx {

/// Tells the home screen when the role has reached a level at which a policy opens that the player hasn't been shown.
class GameLobbyPolicyManager : public SceneSingleton<GameLobbyPolicyManager> {
  COMPONENT_CLASS(GameLobbyPolicyManager);

 public:
  /// Once a second, until he looks.
  static inline auto& OnPolicyUnLock = PerWorld<Event<>>();

  /// He has seen what the last check told of.
  static void OnClickPolicyBtn();

 private:
  void Start() override { CallEvery(&Self::Check, 1, 1); }
  void Check();

  int32_t _lastLevel = 0;  ///< up to which policies count as seen; 0 before the first check
};

}  // namespace kx
