#pragma once

#include "server/battle/commander.hpp"

/// The two queues in which a base works on the troops inside: one brings back their wounded, one raises their level.
namespace server {

/// The numbers are those of the requests.
enum class Training { FillUp = 1, LevelUp };

void OrderTraining(Commander& commander, const MapObjId& base, Training training, const MapObjId& troop);

}  // namespace server
