#pragma once

#include "server/battle/commander.hpp"

/// The troops that wait in a base: their list, and splitting, combining and disbanding them, which takes no time there.
/// An entry of a base's queues may be for one of them, its `target`; it is cancelled when the troop leaves.
namespace server {

/// Sends him the troops and the queue of a base or carrier, his own or a friend's.
void TellStock(const Commander& commander, const MapObjId& carrier);
/// For requests that the new stock answers: does `work`, explains its refusal, and sends the stock in either case.
Code TryInBase(const Commander& commander, int32_t request, const MapObjId& base, const std::function<void()>& work);

/// Refuses one that is elsewhere.
Unit& OwnTroopIn(const Commander& commander, const Unit& base, const MapObjId& troop);
/// Whether an entry of its base's queues is for this troop.
bool IsWorkedOn(const Unit& troop);
/// The same for one of the queues.
bool IsWorkedOn(const Unit& troop, int32_t queue);

void SplitInBase(Commander& commander, const MapObjId& base, const MapObjId& troop, int32_t count);
/// Fills the first from the others, then the next; those for whom there is no room stay as they are.
void CombineInBase(Commander& commander, const MapObjId& base, const kxio::List<MapObjId>& troops);
void DisbandInBase(Commander& commander, const MapObjId& base, const kxio::List<MapObjId>& troops);

}  // namespace server
