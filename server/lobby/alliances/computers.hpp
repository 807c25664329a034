#pragma once

#include "server/lobby/alliances/alliances.hpp"

namespace server {

/// The alliances that a world begins with, still without ids. They are the same in every world.
std::vector<Alliance> ComputerAlliances(World& world);

/// The computer commander of this number. Those below `FREE_COMPUTERS` may belong to these alliances.
int64_t ComputerId(int32_t number);
constexpr int32_t FREE_COMPUTERS = 10'000;

}  // namespace server
