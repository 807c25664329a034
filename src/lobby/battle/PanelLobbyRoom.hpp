#pragma once

#include "app/kx.hpp"

namespace kx {

/// The room in which players gather for a battle. So far it only says so.
class PanelLobbyRoom : public SceneSingleton<PanelLobbyRoom> {
  COMPONENT_CLASS(PanelLobbyRoom);

 public:
  /// Opens it, unless the role is in a room already.
  static void Open(int32_t roomType, int32_t battleId, int64_t roomId);
  static bool IsInRoom() { return static_cast<bool>(Instance()); }
};

}  // namespace kx
