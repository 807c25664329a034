#pragma once

#include "server/battle/battle.hpp"
#include "server/lobby/goods.hpp"

namespace server {

/// Takes them from his role. False, and nothing is taken, when it has too few.
[[nodiscard]] inline bool SpendCrystals(Commander& commander, int32_t price) {
  const GoodsCounts crystals = {{Good::Crystals, price}};
  if (!CanSpend(commander.role, crystals)) return false;
  Spend(commander.battle.world, commander.role, crystals);
  commander.NoteChange();
  return true;
}

}  // namespace server
