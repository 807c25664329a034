#pragma once

#include <optional>

#include "protocol/common.hpp"

namespace kx {

class Actor;

/// Whether a troop can take a place itself. Ships and aircraft have the command only for the land troops that are
/// selected with them.
bool IsCaptor(int32_t armyType, int32_t state);

/// The leadership that holding a place takes; none when the tables don't know.
std::optional<int32_t> LeadershipCostOf(const Actor& centre);
/// Whether the player has less than that left.
bool LacksLeadershipFor(const Actor& centre);

/// Sends the troop now, for the capture command and its dialog. Where this would end the player's own protection, he is
/// asked first.
void OrderCapture(const MapObjId& troop, Actor& centre);

}  // namespace kx
