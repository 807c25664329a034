#pragma once

#include <span>

#include "server/battle/unit.hpp"
#include "server/feature.hpp"

/// Moving a troop, whatever the reason.
namespace server {

/// It begins to move.
inline constinit Occasion<Unit&> TroopSetsOff;

/// The way points from one place to another for this troop, the last included; none when there is no way.
std::vector<Vector2D> FindWay(const Unit& troop, const Vector2D& from, const Vector2D& to);

void March(Unit& troop, std::span<const Vector2D> way);
/// Ends its march where it is. Its orders stay.
void Stop(Unit& troop);
/// Takes it along its way for so many seconds.
void Walk(Unit& troop, double seconds);

}  // namespace server
