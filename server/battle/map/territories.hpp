#pragma once

#include "server/battle/map/ground.hpp"

namespace server {

/// Who holds the land: the owner of each centre holds its territory.
struct Territories {
  kxio::Map<int32_t, int64_t> owners;  ///< by territory
};

}  // namespace server
