// Ships put the troops aboard ashore; transport aircraft take infantry along and drop it.

#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/kinds.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/work/processes.hpp"

namespace server {
namespace {

using kx::path::TerrainType;

constexpr int64_t UNLOADING_TIME = 4000;  ///< milliseconds
constexpr float SURF = 120;               ///< the most that may lie between a ship and its beach
constexpr float AIRSTRIP = 150;           ///< from which aircraft pick infantry up

/// The ship goes to the water nearest to the chosen place.
void CheckLanding(Unit& ship, Vector2D& place) {
  if (ship.cargo.IsEmpty()) throw Refusal(NothingAboard);
  const Ground& ground = ship.battle.ground;
  const int32_t onLand = ship.battle.Find(ship.cargo.First())->type.pathType;
  const Vector2D beach = ground.NearestOpen(place, onLand);
  place = ground.NearestOpen(beach, ship.type.pathType);
  if (ground.SpeedAt(beach, onLand) <= 0 || !IsWithin(beach, place, SURF)) throw Refusal(NoShore);
}

/// Players can't send troops into aircraft: those come along that stand near, or wait in a base that does.
void BoardInfantry(Unit& aircraft) {
  for (Unit* troop : aircraft.battle.UnitsOf(aircraft.OwnerId())) {
    if (troop->kind.armyType != eArmyType::Infantry || troop->IsBeaten()) continue;
    const Unit* base = aircraft.battle.Find(troop->carrier);
    const bool isFree =
        base ? base->IsBuilding() : troop->orders.IsEmpty() && troop->processes.IsEmpty() && !troop->HasTarget();
    const bool isNear = IsWithin(aircraft.Place(), (base ? base : troop)->Place(), AIRSTRIP);
    if (isFree && isNear && HasRoomAboard(aircraft, *troop)) TakeIn(aircraft, *troop);
  }
}

void CheckAirDrop(Unit& aircraft, Vector2D& place) {
  const uint8_t terrain = aircraft.battle.ground.TerrainAt(place);
  if (terrain != TerrainType::OPEN && terrain != TerrainType::FOREST && terrain != TerrainType::ROAD)
    throw Refusal(NoWay);
  BoardInfantry(aircraft);
  if (aircraft.cargo.IsEmpty()) throw Refusal(NothingAboard);
}

void BeginUnloading(Unit& carrier) {
  StartProcess(carrier, {.kind = MapObjState::UnLoading, .duration = UNLOADING_TIME});
}

const Feature landings = {
    Behaves({.command = CommandId::Landing,
             .order = ExecuteListBean::Move,
             .check = CheckLanding,
             .arrive = BeginUnloading,
             .endsThere = true}),
    Behaves({.command = CommandId::AirDrop,
             .order = ExecuteListBean::Move,
             .check = CheckAirDrop,
             .arrive = BeginUnloading,
             .endsThere = true}),
    WhenDone(MapObjState::UnLoading, [](Unit& carrier, const Process&) { LetAllOut(carrier, carrier.Place()); }),
};

}  // namespace
}  // namespace server
