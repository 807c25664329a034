#pragma once

#include "protocol/common.hpp"

// What the capture command and its dialog share.
namespace kx {

class Actor;

/// Whether the player has to be warned first: taking another player's ruin ends his own protection.
bool CaptureEndsProtection(Actor& centre);
/// Sends the troop now, after that warning where it is due.
void OrderCapture(const MapObjId& troop, Actor& centre);

}  // namespace kx
