#pragma once

#include <cstdint>

namespace kx {

/// The ways to another alliance: in a battle to one of the battle, otherwise to one of the lobby.
struct GangEntryManager {
  static void LookOverGangInfo(int64_t gangId, bool isForceUseLobbyPanel);
  static void ApplyToGang(int64_t gangId);
};

}  // namespace kx
