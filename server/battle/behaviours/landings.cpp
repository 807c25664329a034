// Ships put the troops aboard ashore; transport aircraft take infantry along and drop it.

#include "config/kinds.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/work/processes.hpp"
#include "server/words.hpp"

namespace server {
namespace {

using kx::path::TerrainType;

constexpr int64_t UNLOADING_TIME = 4000;  ///< milliseconds
constexpr float AIRSTRIP = 150;           ///< how far aircraft pick infantry up

void CheckLanding(Unit& ship, Vector2D& place) {
  if (ship.cargo.IsEmpty()) throw Refusal(NothingAboard);
  const Ground& ground = ship.battle.ground;
  const int32_t onLand = ship.battle.Find(ship.cargo.First())->type.pathType;
  const Vector2D beach = ground.NearestOpen(place, onLand);
  place = FindBerth(ship, beach);
  if (ground.SpeedAt(beach, onLand) <= 0 || !IsWithin(beach, place, SURF)) throw Refusal(NoShore);
}

bool IsParatrooper(const Unit* troop) { return troop->kind.id == Kind::PARATROOPERS; }

/// Who keeps a stance, or waits in a barracks, is on guard there. Paratroopers are called out of any base.
bool IsFreeToFly(const Unit& troop) {
  if (const Unit* base = troop.battle.Find(troop.carrier)) {
    const bool isAirBase = base->kind.armyType == eArmyType::AirBase || base->kind.armyType == eArmyType::GangAirBase;
    return base->IsBuilding() && (isAirBase || IsParatrooper(&troop));
  }
  return troop.orders.IsEmpty() && troop.processes.IsEmpty() && !troop.HasTarget() && BehaviourOf(troop) == 0;
}

/// Players can't send troops into aircraft: infantry comes along that is near. Where there are paratroopers, they alone
/// do. Gives one who finds no room.
const Unit* BoardInfantry(Unit& aircraft) {
  std::vector<Unit*> passengers;
  for (Unit* troop : aircraft.battle.UnitsOf(aircraft.OwnerId())) {
    if (troop->kind.armyType != eArmyType::Infantry || troop->IsBeaten() || !IsFreeToFly(*troop)) continue;
    const Unit* base = aircraft.battle.Find(troop->carrier);
    if (IsWithin(aircraft.Place(), (base ? base : troop)->Place(), AIRSTRIP)) passengers.push_back(troop);
  }
  if (std::ranges::any_of(passengers, IsParatrooper)) std::erase_if(passengers, std::not_fn(IsParatrooper));
  const Unit* leftBehind = nullptr;
  for (Unit* troop : passengers) {
    HasRoomAboard(aircraft, *troop) ? TakeIn(aircraft, *troop) : void(leftBehind = troop);
  }
  return leftBehind;
}

void CheckAirDrop(Unit& aircraft, Vector2D& place) {
  const uint8_t terrain = aircraft.battle.ground.TerrainAt(place);
  if (terrain != TerrainType::OPEN && terrain != TerrainType::FOREST && terrain != TerrainType::ROAD)
    throw Refusal(NoWay);
  const Unit* leftBehind = BoardInfantry(aircraft);
  if (leftBehind) TellOfRoom(aircraft, *leftBehind);
  if (aircraft.cargo.IsEmpty()) throw Refusal(leftBehind ? NoRoomAboard : NothingAboard);
}

void BeginUnloading(Unit& carrier) {
  StartProcess(carrier, {.kind = MapObjState::UnLoading, .duration = UNLOADING_TIME});
}

/// A crossing takes minutes, in which its commander looks elsewhere.
void PutAshore(Unit& carrier, const Process&) {
  const bool isShip = carrier.IsShip() && !carrier.cargo.IsEmpty();
  LetAllOut(carrier, carrier.Place());
  if (isShip) Notify(carrier.Owner(), PushMsgType::ArmyUnderAttack, Words("PUSH_TROOPS_ASHORE"), carrier.Place());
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
    WhenDone(MapObjState::UnLoading, PutAshore),
};

}  // namespace
}  // namespace server
