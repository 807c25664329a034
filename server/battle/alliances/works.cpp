#include "server/battle/alliances/works.hpp"

#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"

namespace server {

Unit& OwnOrShared(const Commander& commander, const MapObjId& id) {
  const Alliance* alliance = GangOf(commander);
  Unit* shared = alliance && alliance->id == id.owner ? commander.battle.Find(id) : nullptr;
  return shared && !commander.battle.IsOver() ? *shared : commander.Own(id);
}

Unit& InChargeOf(const Commander& commander, const MapObjId& id) {
  Unit& unit = OwnOrShared(commander, id);
  if (!unit.Owner()) CheckCommand(commander, Right::FoundCity);
  return unit;
}

std::vector<Commander*> KeepersOf(const Unit& building) {
  if (Commander* owner = building.Owner()) return {owner};
  return MembersIn(building.battle, building.OwnerId());
}

}  // namespace server
