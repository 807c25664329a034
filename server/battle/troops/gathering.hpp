#pragma once

#include "server/battle/unit.hpp"

namespace server {

/// Whether a troop on its way to storm a place had better wait there, just out of range: alone it would be lost, and
/// comrades who are to storm it, too, are still on their way. Its commander hears of it.
bool AwaitsComrades(const Unit& troop, Unit& target);

}  // namespace server
