#pragma once

#include "server/battle/commander.hpp"
#include "server/lobby/deeds.hpp"

namespace server {

/// Of a commander: what his role has done in this battle.
struct BattleDeeds {
  kxio::Map<int32_t, kxio::Map<int32_t, int64_t>> counts;  ///< by deed and subject; subject 0 is all of them
  int32_t secondsWithCity = 0;
};

int64_t CountInBattle(const Commander& commander, Deed deed, int32_t subject = 0);
/// His own and those of his allies.
int64_t CountAmongAllies(const Commander& commander, Deed deed, int32_t subject = 0);

}  // namespace server
