/*
 * Opens the room's popup only while no instance of it exists.
 */
#include "lobby/battle/PanelLobbyRoom.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelLobbyRoom) {}

void PanelLobbyRoom::Open(int32_t, int32_t, int64_t) {
  if (!IsInRoom()) OpenPopup<PanelLobbyRoom>();
}

}  // namespace kx
