#pragma once

#include <vector>

#include "server/battle/commander.hpp"

/// Centres and supply ships hand out the supplies of their city to the troops within their reach. Centres also do so
/// unasked, now and then, for those that run low.
namespace server {

/// Those of its owner and of his friends: near it, or in a base of its city.
std::vector<Unit*> TroopsInReach(const Unit& source);
/// Fills them up in this order, as far as the stock goes. Refuses when that helps nobody.
void Supply(Commander& commander, const MapObjId& source, const kxio::List<MapObjId>& troops);
/// From the stock of one of his centres to the troops around any other.
void DropSupplies(Commander& commander, const MapObjId& source, const MapObjId& centre, bool withAllies);

}  // namespace server
