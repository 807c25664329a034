#pragma once

#include "server/lobby/alliances/alliances.hpp"

/// On its proving ground an alliance refits whole groups of units, by "tlobbytechlevel", whose technologies bear the
/// groups' numbers. Members pay with materials, and the troops that they lead into battle are the stronger for each
/// level.
namespace server {

/// `armyGroup` is one of "tcombatarmytype". 0 for one that can't be refitted.
int32_t RefitLevelOf(const World& world, const Alliance& alliance, int32_t armyGroup);

/// A group has reached a new level.
inline constinit Occasion<World&, const Alliance&> GroupRefitted;

}  // namespace server
