#pragma once

#include <memory>

#include "app/kx.hpp"

namespace kx {

/// The player's role in the running battle.
struct PlayerInfo {
  int64_t _id = 0;
  int64_t _ganId = 0;  ///< the alliance; 0 for none
  int32_t _diamond = 0;
  int32_t _gold = 0;
  int32_t _crystal = 0;
};

/// Keeps the player's role in a battle. It is there exactly as long as a battle runs.
class PlayerManager : public SceneSingleton<PlayerManager> {
  COMPONENT_CLASS(PlayerManager);

 public:
  PlayerInfo& MainPlayer() { return _mainPlayer; }

  /// Whether the player is asked before an attack that ends his own protection. True again with every sign-in.
  static inline bool _showAttackRemoveProtect = true;

 private:
  PlayerInfo _mainPlayer;
};

}  // namespace kx
