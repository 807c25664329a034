#pragma once

#include "server/battle/unit.hpp"
#include "server/feature.hpp"

namespace server {

/// It begins an attack.
inline constinit Occasion<Unit&> UnitOpensFire;

/// Whether its weapons do anything to the other, as things stand; whose it is does not count here.
bool CanHarm(const Unit& attacker, const Unit& defender);
/// Whether it can be made its target: an enemy, or what one has left behind, that is in sight and can be harmed.
bool MayAttack(const Unit& attacker, const Unit& defender);
/// How near it has to come.
inline float ReachOf(const Unit& attacker, const Unit& defender) {
  return attacker.seen.objAttr.range + defender.kind.collisionRadius;
}
bool IsInReach(const Unit& attacker, const Unit& defender);

/// Has it fire at a place until it gets another order.
void Shell(Unit& troop, const Vector2D& place);
/// Lets go of its target, or of the place that it shells.
void CeaseFire(Unit& unit);
/// Fires for so many seconds, as far as its target is in reach.
void Fight(Unit& unit, double seconds);

/// A troop dies, a building becomes a ruin. `winner` may be null.
void Beat(Unit& unit, Unit* winner);

}  // namespace server
