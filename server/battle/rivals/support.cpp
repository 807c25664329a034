// A rival's aircraft and ships help his army where it fights. Otherwise the aircraft wait at their base, and the ships
// raid the ports of others.

#include "config/kinds.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/orders.hpp"

namespace server {
namespace {

bool IsSpent(const Unit& troop) {
  return RationOf(troop, Good::FUEL).IsLow() || RationOf(troop, Good::AMMUNITION).IsLow();
}

bool IsDamaged(const Unit& ship) { return ship.Strength() * 2 < ship.Count() * ship.seen.objAttr.maxHp; }

/// Troops before buildings, and of each the nearest that it can reach. False when there is none.
bool Engage(Unit& troop, std::vector<Unit*> enemies) {
  std::erase_if(enemies, [&](const Unit* enemy) { return !MayAttack(troop, *enemy); });
  std::ranges::stable_sort(enemies, {}, [&](const Unit* enemy) {
    return std::pair(enemy->IsBuilding(), SquaredDistance(enemy->Place(), troop.Place()));
  });
  return std::ranges::any_of(enemies, [&](const Unit* enemy) {
    return Attempt([&] { GiveOrder(troop, {.eventType = ExecuteListBean::Attack, .targetId = enemy->Id()}); });
  });
}

/// Those that have lost half of their aircraft are filled up inside.
void GoHome(Commander& rival, Unit& troop) {
  constexpr float HOME = 160;
  const Unit* base = FindWorks(rival, troop.IsShip() ? Kind::NAVAL_BASE : Kind::AIR_BASE);
  if (!base) return;
  const bool isWeak = troop.Count() * 2 < troop.kind.maxBuildNum && CanAffordTroop(rival);
  if (isWeak) {
    Attempt([&] { GiveOrder(troop, {.eventType = ExecuteListBean::Enter, .targetId = base->Id()}); });
  } else if (!IsWithin(troop.Place(), base->Place(), HOME)) {
    const Vector2D berth = troop.battle.ground.NearestOpen(base->Place(), troop.type.pathType);
    Attempt([&] { GiveOrder(troop, {.eventType = ExecuteListBean::Move, .despos = berth}); });
  }
}

/// He looks for a port now and then, and leaves alone what is too strong for all of his ships.
bool Raid(Commander& rival, Unit& ship) {
  constexpr int32_t TURNS_BETWEEN_LOOKS = 10;
  if (rival.battle.world.random.Whole(1, TURNS_BETWEEN_LOOKS) > 1) return false;
  std::vector<Unit*> fleet = rival.battle.UnitsOf(rival.id);
  std::erase_if(fleet, [](const Unit* unit) { return !unit->IsShip(); });
  std::vector<const Unit*> ports = PlacesToTake(rival);
  std::erase_if(ports, [](const Unit* centre) { return centre->kind.id != Kind::PORT; });
  std::ranges::stable_sort(ports, {}, [&](const Unit* port) { return SquaredDistance(port->Place(), ship.Place()); });
  return std::ranges::any_of(ports, [&](const Unit* port) {
    std::vector<Unit*> enemies = EnemiesAround(rival, *port);
    std::erase_if(enemies, [](const Unit* unit) { return unit->IsLandTroop(); });  // they can do little to a ship
    return PowerOfAll(enemies) < PowerOfAll(fleet) && Engage(ship, enemies);
  });
}

}  // namespace

void SupportArmy(Commander& rival) {
  const Unit* fight = FindFight(rival);
  for (Unit* troop : rival.battle.UnitsOf(rival.id)) {
    if (troop->IsLandTroop() || troop->IsBuilding() || troop->IsBeaten() || troop->IsInside()) continue;
    if (IsSpent(*troop) || (troop->IsAircraft() && !fight)) {
      if (troop->HasTarget() || IsIdle(*troop)) GoHome(rival, *troop);
      continue;
    }
    if (!IsIdle(*troop) || (fight && Engage(*troop, EnemiesAround(rival, *fight)))) continue;
    if (!troop->IsShip() || IsDamaged(*troop) || !Raid(rival, *troop)) GoHome(rival, *troop);
  }
}

}  // namespace server
