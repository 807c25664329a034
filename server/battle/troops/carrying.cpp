#include "server/battle/troops/carrying.hpp"

#include <cmath>
#include <map>
#include <numbers>

#include "protocol/ls/army.hpp"
#include "protocol/ls/build.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/commanders/card_levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/policies/effects.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/battle/work/processes.hpp"
#include "server/handlers.hpp"
#include "server/lobby/pushes.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::army;
using kx::ls::protocol::build::BuildAutoSortieChangeReq;

constexpr int64_t LOADING_TIME = 2000, SPAWN_TIME = 4000;  ///< milliseconds
constexpr float QUAY = 60;                                 ///< how near to a base's edge troops have to come

bool TakesKind(const Unit& carrier, const Unit& troop) {
  const bool needsRunway =
      troop.kind.armyType == eArmyType::Transport || troop.kind.armyType == eArmyType::HeavyTransport;
  switch (carrier.kind.armyType) {
    case eArmyType::ArmyBase:
    case eArmyType::GangArmyBase:
    case eArmyType::TransportShip:
      return troop.IsLandTroop();
    case eArmyType::AirBase:
    case eArmyType::GangAirBase:
      return !troop.IsShip();
    case eArmyType::NavalBase:
      return !needsRunway;
    case eArmyType::AircraftCarrier:
      return troop.IsAircraft() && !needsRunway;
    default:
      return false;
  }
}

/// Whether both are one commander's, or friends of one alliance. To others, bases don't offer to call their troops out.
bool AreOfOneSide(const Unit& troop, const Unit& carrier) {
  const int64_t alliance = GangIdOf(troop.battle, troop.OwnerId());
  const bool areComrades = alliance != NO_ALLIANCE && alliance == GangIdOf(troop.battle, carrier.OwnerId());
  return troop.OwnerId() == carrier.OwnerId() ||
         (areComrades && AreFriends(troop.battle, troop.OwnerId(), carrier.OwnerId()));
}

/// Whatever room there is.
Code CheckPassenger(const Unit& troop, const Unit& carrier) {
  if (!AreOfOneSide(troop, carrier)) return NotYours;
  // A lent troop would take along whoever is combined with it there.
  if (!TakesKind(carrier, troop) || IsLent(troop)) return CannotEnter;
  return carrier.IsAtWork() ? Success : carrier.IsBuilding() ? NotAtWork : NoSuchThing;
}

/// How many of the troop's men or vehicles find room beside such a load.
int32_t RoomBeside(int32_t load, const Unit& carrier, const Unit& troop) {
  return (CapacityOf(carrier) - load) / troop.kind.bodyType;
}

/// Bases take in all who come.
Code CheckRoom(int32_t load, const Unit& carrier, const Unit& troop) {
  if (carrier.IsBuilding()) return Success;
  const int32_t room = RoomBeside(load, carrier, troop);
  if (room >= troop.Count()) return Success;
  return room > 0 ? NoRoomAboard : CarrierFull;
}

Code CheckEntryBeside(int32_t load, const Unit& troop, const Unit& carrier) {
  const Code code = CheckPassenger(troop, carrier);
  return code == Success ? CheckRoom(load, carrier, troop) : code;
}

/// Who came aboard meanwhile would be put ashore with the others.
bool IsLandingOthersAt(const Unit& ship, const Vector2D& place) {
  const kxio::List<Vector2D>& way = ship.seen.destList;
  const bool isComing = BehaviourOf(ship) == CommandId::Landing && !way.IsEmpty() && IsWithin(way.Last(), place, SURF);
  return isComing || ship.Is(MapObjState::UnLoading);
}

/// What will still be aboard when the troop comes in.
int32_t LoadThatStays(const Unit& carrier, const Unit& troop) {
  return IsLandingOthersAt(carrier, BerthFor(troop, carrier)) ? 0 : LoadOf(carrier);
}

Code CheckEntry(const Unit& troop, const Unit& carrier) {
  return CheckEntryBeside(LoadThatStays(carrier, troop), troop, carrier);
}

/// Its owner's other troops that are to enter it.
int32_t LoadOnItsWay(const Unit& carrier, const Unit& troop) {
  int32_t load = 0;
  for (const Unit* other : troop.battle.UnitsOf(troop.OwnerId())) {
    const bool isComing = other != &troop && !other->IsInside() && other->Does(ExecuteListBean::Enter) &&
                          other->orders.First().targetId == carrier.Id();
    if (isComing) load += WeightOf(*other);
  }
  return load;
}

int32_t LoadExpected(const Unit& carrier, const Unit& troop) {
  return LoadThatStays(carrier, troop) + LoadOnItsWay(carrier, troop);
}

/// Who is aboard has left the map, and the ship looks as before. The last of those on their way is told of.
void TellOfBoarding(const Unit& carrier, const Unit& troop) {
  const bool canLandThem = carrier.kind.armyType == eArmyType::TransportShip && carrier.OwnerId() == troop.OwnerId();
  if (!canLandThem || LoadOnItsWay(carrier, troop) > 0) return;
  Notify(troop.Owner(), PushMsgType::ArmyUnderAttack, Words("PUSH_TROOPS_ABOARD", carrier.kind.name), carrier.Place());
}

void BeginEntry(Unit& troop, Unit* carrier) {
  const bool hasToWait = IsLandingOthersAt(*carrier, troop.Place()) || CheckRoom(LoadOf(*carrier), *carrier, troop);
  if (hasToWait) return;  // it is asked again in the next step
  StartProcess(troop, {.kind = MapObjState::Loading, .duration = LOADING_TIME, .target = carrier->Id()});
}

void CompleteEntry(Unit& troop, const Process& process) {
  Unit* carrier = troop.battle.Find(process.target);
  if (!carrier) return;
  const Code code = CheckEntryBeside(LoadOf(*carrier), troop, *carrier);
  if (code == Success) {
    TakeIn(*carrier, troop);
    return TellOfBoarding(*carrier, troop);
  }
  if (const Commander* owner = troop.Owner()) owner->Explain(EnterReq::PROTOCOL_TYPE, code);
}

/// In front of it, where no other building stands.
Vector2D FindExit(const Unit& carrier, const Unit& troop) {
  constexpr float HALF_TROOP = 24;
  const Vector2D place = carrier.Place(), facing = troop.battle.ground.FacingAt(place);
  const Vector2D ahead = facing.x == 0 && facing.y == 0 ? Vector2D(0, -FACING_LENGTH) : facing;
  const float distance = carrier.kind.collisionRadius + (carrier.IsBuilding() ? 2 : 1) * HALF_TROOP;
  const Vector2D gate = Between(place, {place.x + ahead.x, place.y + ahead.y}, distance / FACING_LENGTH);
  return troop.battle.ground.NearestOpen(gate, troop.type.pathType);
}

/// Ships and aircraft have to be at a shore.
bool HasExit(const Unit& carrier, const Unit& troop) {
  return carrier.IsBuilding() || IsWithin(FindExit(carrier, troop), carrier.Place(), SURF);
}

/// Whether the troop can come close enough to board a ship that lies there.
bool IsAtShore(const Vector2D& berth, const Unit& troop) {
  const Ground& ground = troop.battle.ground;
  const Vector2D quay = ground.NearestOpen(berth, troop.type.pathType);
  return IsWithin(quay, berth, SURF) && !ground.AreApart(troop.Place(), quay, troop.type.pathType);
}

bool CanBeReached(const Unit& carrier, const Unit& troop) {
  return carrier.IsBuilding() || IsAtShore(BerthFor(troop, carrier), troop);
}

/// An idle ship that lies off the shore comes in for its owner's troops.
bool ComesFor(const Unit& troop, Unit& ship) {
  const bool isIdle =
      !ship.IsInside() && ship.orders.IsEmpty() && ship.processes.IsEmpty() && ship.seen.destList.IsEmpty();
  if (!ship.IsShip() || !troop.IsLandTroop() || ship.OwnerId() != troop.OwnerId() || !isIdle) return false;
  const Ground& ground = troop.battle.ground;
  const Vector2D quay = ground.NearestOpen(ship.Place(), troop.type.pathType), berth = FindBerth(ship, quay);
  if (!IsWithin(berth, quay, SURF) || ground.AreApart(troop.Place(), quay, troop.type.pathType)) return false;
  return ResultOf([&] { GiveOrder(ship, {.eventType = ExecuteListBean::Move, .despos = berth}); }) == Success;
}

/// From afar a finger that is meant for a ship finds the naval base beside it; others hope to board the ship inside.
bool MayMeanShip(const Unit& troop, const Unit& base) {
  constexpr float HARBOUR = 250;
  if (base.kind.armyType != eArmyType::NavalBase || !troop.IsLandTroop()) return false;
  return std::ranges::any_of(troop.battle.UnitsOf(troop.OwnerId()), [&](const Unit* unit) {
    const bool isHere = unit->IsInside() ? unit->carrier == base.Id() : IsWithin(unit->Place(), base.Place(), HARBOUR);
    return isHere && unit->kind.armyType == eArmyType::TransportShip;
  });
}

EnterRep::Data OrderEntry(Commander& commander, const EnterReq::Data& ask) {
  Unit& troop = commander.OwnTroop(ask.srcid);
  Unit* carrier = troop.battle.Find(ask.dstid);
  if (carrier && CheckPassenger(troop, *carrier) == Success) {
    if (const Code code = CheckRoom(LoadExpected(*carrier, troop), *carrier, troop)) throw Refusal(code);
    if (!CanBeReached(*carrier, troop) && !ComesFor(troop, *carrier)) throw Refusal(ShipOffShore);
  }
  GiveOrder(troop, {.eventType = ExecuteListBean::Enter, .targetId = ask.dstid});
  if (MayMeanShip(troop, *carrier)) commander.Explain(EnterReq::PROTOCOL_TYPE, EntersNavalBase);
  return {Success, ask.srcid, ask.dstid};
}

/// Those go who can. Ships may be among the selected, also the one that is entered: they stay, and that one waits for
/// its troops, whatever it was told before.
void OrderEntries(Commander& commander, const MultiEnterReq::Data& ask) {
  const auto isShip = [&](const MapObjId& id) {
    const Unit* unit = commander.battle.Find(id);
    return unit && unit->IsShip();
  };
  const bool areAllShips = std::ranges::all_of(ask.srcid, isShip);
  const auto order = [&](const MapObjId& troop) {
    return ResultOf([&] { OrderEntry(commander, {troop, ask.dstid}); });
  };
  std::vector<MapObjId> refused;
  for (const MapObjId& troop : ask.srcid) {
    if (troop == ask.dstid || (isShip(troop) && !areAllShips)) continue;
    if (order(troop) != Success) refused.push_back(troop);
  }
  const Unit* carrier = commander.battle.Find(ask.dstid);
  const bool canAnyReachIt = std::ranges::any_of(ask.srcid, [&](const MapObjId& id) {
    const Unit* troop = commander.battle.Find(id);
    return troop && troop->Does(ExecuteListBean::Enter) && troop->orders.First().targetId == ask.dstid &&
           IsAtShore(carrier->Place(), *troop);
  });
  if (canAnyReachIt && ask.srcid.Contains(ask.dstid)) HaltByOrder(commander.OwnTroop(ask.dstid));
  // Only once the others are on their way is it known what room is left for these.
  std::map<Code, MapObjId> refusals;  // with the first troop that each is about
  for (const MapObjId& troop : refused) refusals.emplace(order(troop), troop);
  refusals.erase(Success);
  for (const auto& [code, troop] : refusals) {
    commander.Explain(MultiEnterReq::PROTOCOL_TYPE, code);
    if (code == NoRoomAboard) TellOfRoom(*commander.battle.Find(ask.dstid), *commander.battle.Find(troop));
  }
}

void LetOut(const Unit& carrier, Unit& troop) {
  const float fromBuildings = troop.IsLandTroop() ? OFF_ITS_GROUNDS : 0;
  const Vector2D exit = NearestFooting(troop, FindExit(carrier, troop));
  troop.battle.PutOutside(troop, FindRoom(troop, exit, fromBuildings));
  KeepApart(troop, fromBuildings);  // at a shore there is less room than it seemed
  Spawn(troop);
}

/// Guests leave whose owner is no longer on the host's side: the host's base tells them nothing, so they could never
/// be called out.
void SeeStrangersOff(Battle& battle) {
  battle.ForEachUnit([&](const Unit& carrier) {
    if (carrier.cargo.IsEmpty() || carrier.IsInside()) return;
    for (const MapObjId& id : carrier.cargo.Copy()) {
      Unit& guest = *battle.Find(id);
      if (!AreOfOneSide(guest, carrier) && HasExit(carrier, guest)) LetOut(carrier, guest);
    }
  });
}

UnloadRep::Data AnswerUnload(Commander& commander, const UnloadReq::Data& ask) {
  SendOut(commander, ask.depotId, ask.downList);
  const Unit& carrier = *commander.battle.Find(ask.depotId);
  SparePushes(commander.role, PushMsgType::ArmyTroopIsComplete, carrier.Place());
  return {Success, carrier.cargo.IsEmpty(), ask.downList, ask.depotId};
}

/// Troops leave a base that falls, and go down with a ship or an aircraft.
void LoseCargo(Unit& carrier) {
  if (carrier.IsBuilding()) return LetAllOut(carrier, carrier.Place());
  for (const MapObjId& id : std::exchange(carrier.cargo, {})) {
    Unit& troop = *carrier.battle.Find(id);
    if (Commander* owner = troop.Owner()) owner->losses += troop.Count();
    carrier.battle.Remove(troop);
  }
}

void SwitchSortie(Commander& commander, const BuildAutoSortieChangeReq::Data& ask) {
  Unit& base = commander.Own(ask.id);
  if (!base.IsBuilding()) throw Refusal(NotPossible);
  base.State<AutoSortie>().isOn = ask.flag;
}

void SallyOut(Unit&, Unit& base, int32_t) {
  if (!base.cargo.IsEmpty() && base.State<AutoSortie>().isOn) LetAllOut(base, base.Place());
}

const Feature carrying = {
    Saved<AutoSortie>("autoSortie"),
    Carries({.kind = ExecuteListBean::Enter, .check = CheckEntry, .reach = QUAY, .arrive = BeginEntry}),
    WhenDone(MapObjState::Loading, CompleteEntry),
    When(UnitBeaten, [](Unit& unit, Unit*) { LoseCargo(unit); }),
    When(UnitRemoved, LoseCargo),
    On<EnterReq, EnterRep>(OrderEntry),
    On<MultiEnterReq>(OrderEntries),
    On<UnloadReq, UnloadRep>(AnswerUnload),
    On<BuildAutoSortieChangeReq>(SwitchSortie),
    When(UnitHit, SallyOut),
    When(SecondPasses, SeeStrangersOff),
};

}  // namespace

Vector2D FindBerth(const Unit& ship, const Vector2D& beach) {
  constexpr float HALF_SHIP = 24, STEP = 8, TURN = std::numbers::pi_v<float> / 8;
  const auto floats = [&](const Vector2D& at) { return ship.battle.ground.SpeedAt(at, ship.type.pathType) > 0; };
  const auto around = [](const Vector2D& middle, float distance, int turn) {
    return Vector2D{middle.x + distance * std::cos(TURN * turn), middle.y + distance * std::sin(TURN * turn)};
  };
  for (float distance = HALF_SHIP; distance < SURF; distance += STEP) {
    for (int turn = 0; turn < 16; ++turn) {
      const Vector2D berth = around(beach, distance, turn);
      bool isFree = floats(berth);
      for (int side = 0; isFree && side < 16; side += 2) isFree = floats(around(berth, HALF_SHIP, side));
      if (isFree) return berth;
    }
  }
  return ship.battle.ground.NearestOpen(beach, ship.type.pathType);
}

Vector2D BerthFor(const Unit& troop, const Unit& ship) {
  if (ship.seen.destList.IsEmpty()) return ship.Place();
  const Vector2D goal = ship.seen.destList.Last();
  return IsAtShore(goal, troop) ? goal : ship.Place();
}

void CallShip(const Unit& troop, const MapObjId& id) {
  Unit* ship = troop.battle.Find(id);
  if (ship && CheckPassenger(troop, *ship) == Success && !CanBeReached(*ship, troop)) ComesFor(troop, *ship);
}

int32_t CapacityOf(const Unit& carrier) {
  const auto* added = CardLevelOf(carrier);
  const float room = carrier.kind.loadFactor + (added ? added->loadFactor : 0);
  return static_cast<int32_t>(room * static_cast<float>(carrier.Count()));
}

int32_t LoadOf(const Unit& carrier) {
  int32_t load = 0;
  for (const MapObjId& id : carrier.cargo) load += WeightOf(*carrier.battle.Find(id));
  return load;
}

bool HasRoomAboard(const Unit& carrier, const Unit& troop) {
  return LoadOf(carrier) + WeightOf(troop) <= CapacityOf(carrier);
}

void TellOfRoom(const Unit& carrier, const Unit& troop) {
  const int32_t room = RoomBeside(LoadExpected(carrier, troop), carrier, troop);
  Notify(troop.Owner(), PushMsgType::ArmyUnderAttack,
         room > 0 ? Words("PUSH_ROOM_ABOARD", carrier.kind.name, room, troop.kind.name)
                  : Words("PUSH_NO_ROOM_ABOARD", carrier.kind.name, troop.kind.name),
         carrier.Place());
}

void TakeIn(Unit& carrier, Unit& troop) {
  Halt(troop);
  EndBehaviour(troop);  // also one that lasts while it stands still: it comes out elsewhere
  if (Unit* base = troop.battle.Find(troop.carrier)) base->cargo.Remove(troop.Id());
  troop.battle.PutInside(troop, carrier);
}

void SendOut(Commander& commander, const MapObjId& carrierId, const kxio::List<MapObjId>& troops) {
  const Unit* carrier = commander.battle.Find(carrierId);
  if (!carrier || carrier->IsInside()) throw Refusal(NoSuchThing);
  for (const MapObjId& id : troops) {
    if (!carrier->cargo.Contains(id)) throw Refusal(NoSuchThing);
    if (id.owner != commander.id && carrier->OwnerId() != commander.id) throw Refusal(NotYours);
    if (!HasExit(*carrier, *commander.battle.Find(id))) throw Refusal(NoShore);
  }
  for (const MapObjId& id : troops) {
    Unit& troop = *commander.battle.Find(id);
    if (troop.IsInside()) LetOut(*carrier, troop);  // it may be named twice
  }
}

void LetAllOut(Unit& carrier, const Vector2D& place) {
  constexpr float CROWD_SPACING = 24;
  int32_t index = 0;
  for (const MapObjId& id : std::exchange(carrier.cargo, {})) {
    Unit& troop = *carrier.battle.Find(id);
    carrier.battle.PutOutside(troop, PlaceInCrowd(place, index++, CROWD_SPACING));
    KeepApart(troop);
  }
}

void Spawn(Unit& troop) {
  if (!FindProcess(troop, Process::SPAWNING)) StartProcess(troop, {.kind = Process::SPAWNING, .duration = SPAWN_TIME});
}

}  // namespace server
