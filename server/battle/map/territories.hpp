#pragma once

#include "server/battle/map/ground.hpp"

namespace server {

class Battle;

/// Who holds the land: the owner of each centre holds its territory.
struct Territories {
  kxio::Map<int32_t, int64_t> owners;  ///< by territory
};

/// The next place where a commander can begin; null when all are taken.
const Site* FindFreeStart(const Battle& battle);

}  // namespace server
