// A damaged building is repaired bit by bit, until it is whole or hit again. That takes no build queue, and costs
// nothing: clients show no price for it.

#include "protocol/ls/army.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::RepairRes;
using kx::ls::protocol::army::StartRepairReq;

constexpr int64_t WHOLE_REPAIR = 3 * MINUTE;  ///< from no strength to all of it

void BeginRepair(Unit& building) {
  if (!building.IsBuilding() || building.IsBeaten()) throw Refusal(NotPossible);
  if (building.Is(MapObjState::Buiding) || building.Is(MapObjState::Destroying)) throw Refusal(Busy);
  const int32_t full = building.seen.objAttr.maxHp;
  if (building.Strength() >= full) throw Refusal(NotDamaged);
  StartProcess(building,
               {.kind = MapObjState::Repairing, .duration = WHOLE_REPAIR * (full - building.Strength()) / full});
}

RepairRes::Data Repair(Commander& commander, const StartRepairReq::Data& ask) {
  return {ResultOf([&] { BeginRepair(InChargeOf(commander, ask.targetId)); }), ask.targetId};
}

void Mend(Unit& building, int64_t timeLeft) {
  const int32_t full = building.seen.objAttr.maxHp;
  building.SetStrength(std::max<int32_t>(building.Strength(), full - full * timeLeft / WHOLE_REPAIR));
  building.NoteChange();
}

void MendBuildings(Battle& battle) {
  battle.ForEachUnit([](Unit& unit) {
    if (const Process* repair = FindProcess(unit, MapObjState::Repairing)) Mend(unit, TimeLeft(unit, *repair));
  });
}

void CompleteRepair(Unit& building, const Process&) {
  Mend(building, 0);
  AnnounceDone(building, BuildNews::Repaired);
}

const Feature repairs = {
    On<StartRepairReq, RepairRes>(Repair),
    When(SecondPasses, MendBuildings),
    WhenDone(MapObjState::Repairing, CompleteRepair),
    When(UnitHit, [](Unit&, Unit& defender, int32_t) { CancelProcess(defender, MapObjState::Repairing); }),
};

}  // namespace
}  // namespace server
