/*
 * Decides who may look at and command what an alliance owns, and who hears of its changes. An
 * owner id stands for a commander or an alliance, and is resolved here to that one person or to
 * the members present in the battle.
 */
#include "server/battle/alliances/works.hpp"

#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"

namespace server {

Unit& OwnOrShared(const Commander& commander, const MapObjId& id) {
  Unit* unit = commander.battle.Find(id);
  return unit && IsKeeper(commander, *unit) && !commander.battle.IsOver() ? *unit : commander.Own(id);
}

Unit& InChargeOf(const Commander& commander, const MapObjId& id) {
  Unit& unit = OwnOrShared(commander, id);
  // Only what no commander owns needs the right; his own units pass without it.
  if (!unit.Owner()) CheckCommand(commander, Right::FoundCity);
  return unit;
}

std::vector<Commander*> KeepersOf(Battle& battle, int64_t owner) {
  if (Commander* commander = battle.FindCommander(owner)) return {commander};
  // Any other owner has no keepers, so telling them does nothing.
  return MapObjId::isPlayerGang(owner) ? MembersIn(battle, owner) : std::vector<Commander*>();
}

std::vector<Commander*> KeepersOf(const Unit& building) { return KeepersOf(building.battle, building.OwnerId()); }

void TellKeepers(Battle& battle, int64_t owner) {
  for (Commander* keeper : KeepersOf(battle, owner)) keeper->NoteCityChange();
}

void TellKeepers(const Unit& building) { TellKeepers(building.battle, building.OwnerId()); }

bool IsKeeper(const Commander& commander, const Unit& unit) {
  if (unit.OwnerId() == commander.id) return true;
  const Alliance* alliance = GangOf(commander);
  return alliance && alliance->id == unit.OwnerId();
}

}  // namespace server
