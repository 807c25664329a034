#pragma once

#include <optional>
#include <span>

#include "server/battle/unit.hpp"
#include "server/feature.hpp"

/// Moving a troop, whatever the reason.
namespace server {

/// It begins to move.
inline constinit Occasion<Unit&> TroopSetsOff;

/// The way points from one place to another for this troop, the last included; none when there is no way.
std::vector<Vector2D> FindWay(const Unit& troop, const Vector2D& from, const Vector2D& to);

/// The nearest place where all of a troop stands on land, or a whole ship floats.
Vector2D NearestFooting(const Unit& troop, const Vector2D& place);

// Troops of one owner keep apart where they stop, so that each can be seen and tapped. These count those that stand
// there, those on their way there and those about to go there. Whoever looks for a place gives up where all is taken.

/// Ships that sought as much room as in a harbour would be under fire for long before they answer it.
bool HasRoomToFight(const Unit& troop, const Vector2D& place);
/// Nearer to the edge of a building, its houses hide a troop, and so does its badge on the far map.
constexpr float OFF_ITS_GROUNDS = 33;

/// The nearest free place around this one, so far from the edge of any building.
Vector2D FindRoom(const Unit& troop, const Vector2D& place, float fromBuildings = 0);
/// The nearest one that is no farther than this from a middle; none when all is taken there.
std::optional<Vector2D> FindRoomWithin(const Unit& troop, const Vector2D& place, const Vector2D& middle, float radius);
/// Who has stopped too close to another steps aside as soon as he has nothing to do.
void KeepApart(Unit& troop, float fromBuildings = 0);
/// The nearest free place from which a troop that comes from `from` can fire at `target`.
Vector2D FindFiringPlace(const Unit& troop, const Vector2D& from, const Vector2D& target, float reach);

/// Whether it is on the march and has to go on a little, since another stands where it is.
bool IsPassingOther(const Unit& troop);

void March(Unit& troop, std::span<const Vector2D> way);
/// Ends its march where it is. Its orders stay.
void Stop(Unit& troop);
/// Takes it along its way for so many seconds.
void Walk(Unit& troop, double seconds);

}  // namespace server
