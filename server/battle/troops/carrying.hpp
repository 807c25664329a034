#pragma once

#include "server/battle/unit.hpp"

/// Troops inside bases, ships and aircraft.
namespace server {

/// The most that may lie between a ship and the beach where troops go ashore or come aboard.
constexpr float SURF = 120;

/// Of a base.
struct AutoSortie {
  bool isOn = false;  ///< the troops in it come out by themselves when it is hit
};

/// The water nearest to a beach where the whole ship floats, or at least its middle.
Vector2D FindBerth(const Unit& ship, const Vector2D& beach);
/// Where the troop can go aboard: where the ship lies, or the shore that it is bound for.
Vector2D BerthFor(const Unit& troop, const Unit& ship);
/// Has a ship of its owner's that lies idle off the shore come in for the troop, where it couldn't board it.
void CallShip(const Unit& troop, const MapObjId& ship);

/// What a troop weighs as a load.
inline int32_t WeightOf(const Unit& troop) { return troop.kind.bodyType * troop.Count(); }
/// With what the level of its owner's card adds.
int32_t CapacityOf(const Unit& carrier);
/// What all who are inside weigh.
int32_t LoadOf(const Unit& carrier);
bool HasRoomAboard(const Unit& carrier, const Unit& troop);
/// Tells the owner of a troop that is too large how many of its men or vehicles would find room.
void TellOfRoom(const Unit& carrier, const Unit& troop);

/// Ends what the troop does and takes it in.
void TakeIn(Unit& carrier, Unit& troop);
/// Owners send their troops out, hosts their guests.
void SendOut(Commander& commander, const MapObjId& carrier, const kxio::List<MapObjId>& troops);
/// Puts all who are inside on the map around a place.
void LetAllOut(Unit& carrier, const Vector2D& place);

/// A troop that has just come onto the map takes a moment to form up: it can't be hit, and its orders wait.
void Spawn(Unit& troop);

}  // namespace server
