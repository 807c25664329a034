#pragma once

#include "server/battle/unit.hpp"

/// Half of the men that a commander's troop loses are only wounded. They go along with it and don't fight, until a base
/// has filled it up.
namespace server {

/// The hit points that it has when all are well again.
inline int32_t FullStrength(const Unit& troop) {
  return (troop.Count() + troop.seen.objAttr.woundedNum) * troop.seen.objAttr.maxHp;
}

void Heal(Unit& troop);
/// For a troop that has grown: the wounded for whom it would have no room go home.
void DischargeWounded(Unit& troop);

}  // namespace server
