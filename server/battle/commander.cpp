/*
 * Finds the units that a commander may give orders to, turns refusals into messages and keeps his
 * client up to date. Changes are only noted at first; TellChanges later sends each sort once,
 * however often it was noted. While `link` is null nothing is sent, and Leave cuts the tie from
 * both ends.
 */
#include "server/battle/commander.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/map/view.hpp"
#include "server/handlers.hpp"

namespace server {

Commander::Commander(Battle& battle, Role& role) : battle(battle), role(role), id(role.id) {}

void Commander::Explain(int32_t request, Code code) const {
  if (link) link->send(MakeResult(request, code));
}

Code Commander::Try(int32_t request, const std::function<void()>& work) const {
  const Code code = ResultOf(work);
  if (code != Success) Explain(request, code);
  return code;
}

Unit& Commander::Own(const MapObjId& unitId) const {
  if (battle.IsOver()) throw Refusal(NoBattle);
  Unit* unit = battle.Find(unitId);
  if (!unit || unitId.owner != id) throw Refusal(NotYours);
  return *unit;
}

Unit& Commander::OwnTroop(const MapObjId& unitId) const {
  const Unit* troop = battle.Find(unitId);
  // Comes before Own, which would answer NotYours for a troop of his that no longer exists.
  if (unitId.owner == id && (!troop || troop->Is(MapObjState::DEAD))) throw Refusal(TroopIsGone);
  Unit& unit = Own(unitId);
  if (unit.IsBuilding() || unit.IsInside()) throw Refusal(CannotMove);
  return unit;
}

Unit* Commander::Capital() const { return battle.Find({id, capital}); }

void Commander::TellChanges() {
  // The note is cleared even when he is away, so old changes aren't sent after his return.
  if (std::exchange(_hasChanged, false) && link) TellRoleInfo(*this);
  if (std::exchange(_haveCitiesChanged, false) && link) TellCityList(*this);
}

void Commander::TakeName(const kxio::Text& former) {
  for (Unit* unit : battle.UnitsOf(id)) {
    unit->seen.pName = role.name;
    // A city that bears any other name keeps it.
    if (unit->IsCity() && unit->seen.name == former) unit->seen.name = role.name;
    unit->NoteChange();
  }
  NoteCityChange();
}

void Commander::Leave() {
  if (link) {
    link->commander = nullptr;
    link->isOver = true;
  }
  link = nullptr;
  CloseView(*this);
}

}  // namespace server
