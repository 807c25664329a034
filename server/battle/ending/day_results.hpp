/*
 * Tells whether a commander's reward from midnight still waits.
 */
#pragma once

#include "server/battle/commander.hpp"

namespace server {

bool HasDayReward(const Commander& commander);

}  // namespace server
