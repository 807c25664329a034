#pragma once

#include "protocol/common.hpp"

namespace kx {

class Actor;

/// Sends the troop now, for the capture command and its dialog. Where this would end the player's own protection, he is
/// asked first.
void OrderCapture(const MapObjId& troop, Actor& centre);

}  // namespace kx
