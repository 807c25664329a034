#include "server/battle/supply/wounded.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/occasions.hpp"

namespace server {
namespace {

/// Every other man, counted through the troop, so that single losses add up as large ones do.
void TendWounded(Unit&, Unit& defender, int32_t loss) {
  if (defender.IsBuilding() || !defender.Owner() || loss == 0) return;
  const int32_t left = defender.Count();
  int32_t& wounded = defender.seen.objAttr.woundedNum;
  wounded = left > 0 ? wounded + (left + loss) / 2 - left / 2 : 0;
}

const Feature woundedMen = {When(UnitHit, TendWounded)};

}  // namespace

void Heal(Unit& troop) {
  troop.SetStrength(FullStrength(troop));
  troop.seen.objAttr.woundedNum = 0;
  troop.NoteChange();
}

void DischargeWounded(Unit& troop) {
  int32_t& wounded = troop.seen.objAttr.woundedNum;
  wounded = std::clamp(SizeLimit(*troop.Owner(), troop.kind) - troop.Count(), 0, wounded);
}

}  // namespace server
