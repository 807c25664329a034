#pragma once

#include "server/battle/commander.hpp"

namespace server {

/// What a commander's result tells of him beyond kills and losses.
struct Statistics {
  struct Holding {
    int32_t most = 0;
    int32_t now = 0;
  };
  kxio::Map<int32_t, Holding> land;    ///< by the kind of centre
  kxio::Map<int32_t, Holding> stocks;  ///< by goods, in all his cities together
  int32_t troopsFormed = 0;
};

/// Brings his `Statistics` up to now.
void TakeStock(Commander& commander);
/// His living troops that have killed at least as many as they count.
int32_t CountAces(const Commander& commander);

}  // namespace server
