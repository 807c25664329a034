#include "server/battle/unit.hpp"

#include <algorithm>

namespace server {

float Unit::Attack(int32_t defenceType) const {
  const float factors[] = {kind.infantryFactor, kind.vehicleFactor, kind.armorFactor, kind.buildFactor,
                           kind.airFactor,      kind.shipFactor,    kind.subFactor};
  return defenceType >= 1 && defenceType <= 7 ? factors[defenceType - 1] : 0;
}

int32_t Unit::Weaken(int32_t damage) {
  const int32_t before = seen.objAttr.sumHp;
  SetStrength(std::max(0, before - damage));
  return before - seen.objAttr.sumHp;
}

void Unit::SetStrength(int32_t strength) {
  auto& attr = seen.objAttr;
  attr.sumHp = strength;
  if (IsBuilding()) {
    attr.curHp = strength;
    return;
  }
  // Every soldier has the same share of it.
  seen.curNum = (strength + attr.maxHp - 1) / attr.maxHp;
  attr.curHp = seen.curNum > 0 ? strength / seen.curNum : 0;
}

}  // namespace server
