#pragma once

#include "server/battle/unit.hpp"

namespace server {

/// The crystals that end the entry at this place of a building's queue.
int32_t PriceOfEntry(const Unit& building, int32_t kind, size_t index);

}  // namespace server
