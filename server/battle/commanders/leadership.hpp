#pragma once

#include "server/battle/commander.hpp"

/// The study of leadership: money and a city's resources become experience, whose levels bring leadership points.
namespace server {

int32_t LeadershipStudied(const Commander& commander);

}  // namespace server
