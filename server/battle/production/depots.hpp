#pragma once

#include "server/battle/commander.hpp"

/// Depots make food, fuel and ammunition for money, into their city's stock.
namespace server {

void OrderSupplies(Commander& commander, const MapObjId& depot, int32_t goods, int32_t count);

/// Sends him its catalogue, stock and queue.
void TellDepot(const Commander& commander, const MapObjId& depot);

}  // namespace server
