// What commanders do in a battle counts for their roles' missions and achievements.

#include "server/lobby/deeds.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/work/processes.hpp"

namespace server {
namespace {

/// For the owner of `doer`, if that is a commander.
void CountFor(const Unit& doer, Deed deed, const Unit& subject, int32_t amount = 1) {
  if (Commander* owner = doer.Owner())
    Count(doer.battle.world, owner->role, deed, {amount, subject.kind.id, doer.battle.id});
}

void CountKills(Unit& attacker, Unit& defender, int32_t loss) {
  if (defender.IsBuilding() || loss == 0) return;
  CountFor(attacker, Deed::KillArmy, defender, loss);
  CountFor(defender, Deed::LostArmy, defender, loss);
}

void CountRuin(Unit& beaten, Unit* winner) {
  if (winner && beaten.IsBuilding()) CountFor(*winner, Deed::DestroyBuilding, beaten);
}

void CountCapture(Unit& unit, const MapObjId&) {
  if (unit.IsCentre()) CountFor(unit, Deed::Occupy, unit);
}

/// Each of these deeds has a twin for targets that name a battlefield.
void CountBattle(Commander& commander, Deed ofAny, Deed ofThis) {
  const Battle& battle = commander.battle;
  for (const Deed deed : {ofAny, ofThis}) Count(battle.world, commander.role, deed, {1, battle.prototype, battle.id});
}

void CountJoining(Commander& commander) {
  CountBattle(commander, Deed::JoinBattleTimes, Deed::JoinSpecifiedBattleTimes);
}

/// A battle can last for days: who comes back to it takes part in one on that day, too.
void CountReturn(Commander& commander) { CountForToday(commander.battle.world, commander.role, Deed::JoinBattleTimes); }

/// Who has given up has not finished.
void CountEnd(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    if (commander.hasGivenUp) continue;
    CountBattle(commander, Deed::FinishBattleTimes, Deed::FinishSpecifiedBattleTimes);
    if (HasWon(commander)) CountBattle(commander, Deed::WinBattleTimes, Deed::WinSpecifiedBattleTimes);
  }
}

const Feature deeds = {
    When(CommanderJoins, CountJoining),
    When(CommanderEnters, CountReturn),
    When(BattleEnds, CountEnd),
    When(UnitHit, CountKills),
    When(UnitBeaten, CountRuin),
    When(OwnerChanged, CountCapture),
    WhenDone(MapObjState::Pacifying, [](Unit& ruin, const Process&) { CountFor(ruin, Deed::Rebuild, ruin); }),
};

}  // namespace
}  // namespace server
