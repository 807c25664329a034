#pragma once

#include <cstdint>

#include "app/Callback.hpp"

namespace kx {

/// The ways to another alliance: in a battle to one of the battle, otherwise to one of the lobby.
struct GangEntryManager {
  static void LookOverGangInfo(int64_t gangId, bool isForceUseLobbyPanel);
  static void ApplyToGang(int64_t gangId);
  /// Also from a battle. When the alliance takes the role at once its window opens; otherwise the player is told that
  /// he has to wait. `onApplied` is called in both cases.
  static void ApplyInLobby(int64_t gangId, Callback<> onApplied = {});
};

}  // namespace kx
