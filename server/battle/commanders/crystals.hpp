#pragma once

#include "server/battle/battle.hpp"
#include "server/lobby/goods.hpp"

namespace server {

/// Takes them from his role, and a diamond for each that it lacks. False, and nothing is taken, when that isn't enough.
[[nodiscard]] inline bool SpendCrystals(Commander& commander, int32_t price) {
  const GoodsCounts crystals = CrystalsOrDiamonds(commander.role, price);
  if (!CanSpend(commander.role, crystals)) return false;
  Spend(commander.battle.world, commander.role, crystals);
  commander.NoteChange();
  return true;
}

}  // namespace server
