#pragma once

#include <vector>

#include "server/battle/commander.hpp"

/// An alliance's buildings are worked on like a commander's own, and its city pays. All members may look; orders come
/// from the leader, advisers, and those whom the lobby lets found cities.
namespace server {

/// The text stands in assets/texts/field_alliances.txt.
enum GangWorksCode : int32_t { GangQueuesBusy = 2100 };

/// One of his units, or a building of his alliance. Refuses all else.
Unit& OwnOrShared(const Commander& commander, const MapObjId& id);
/// The same for an order: also refuses a member who has no say in the alliance's buildings.
Unit& InChargeOf(const Commander& commander, const MapObjId& id);

/// The owner himself, or the members of the alliance that it is.
std::vector<Commander*> KeepersOf(Battle& battle, int64_t owner);
std::vector<Commander*> KeepersOf(const Unit& building);
/// They may have what is theirs on their screens, and ask anew then. None of them takes this for the answer to an order
/// of his own.
void TellKeepers(Battle& battle, int64_t owner);
void TellKeepers(const Unit& building);
bool IsKeeper(const Commander& commander, const Unit& unit);

}  // namespace server
