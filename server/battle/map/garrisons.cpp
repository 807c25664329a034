// What the computer holds when a battle begins: every territory where no commander starts.

#include "config/kinds.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/fighting.hpp"

namespace server {
namespace {

using kx::path::KeyPoint;

/// What a kind of place has.
struct Garrison {
  int32_t site;
  int64_t owner;
  int32_t centre;
  int32_t guards;      ///< on foot
  int32_t escort = 0;  ///< a second troop, or none
};

constexpr Garrison GARRISONS[] = {
    {KeyPoint::TYPE_VILLAGE, VILLAGERS, Kind::VILLAGE, Kind::MILITIA},
    {KeyPoint::TYPE_MINE, VILLAGERS, Kind::RESOURCE_DISTRICT, Kind::RIFLEMEN},
    {KeyPoint::TYPE_HARBOR, RAIDERS, Kind::PORT, Kind::RIFLEMEN, Kind::CORVETTE},
    {KeyPoint::TYPE_ARMYBASE, RAIDERS, Kind::FORTRESS, Kind::RIFLEMEN, Kind::BF_109},
    {KeyPoint::TYPE_CITY, RAIDERS, Kind::CITY, Kind::RIFLEMEN, Kind::STUART},
};

/// Works at mines, a tower where there is more to defend; 0 for none.
int32_t AnnexOf(const Site& site) {
  if (site.kind == KeyPoint::TYPE_MINE && !site.yields.empty()) return site.yields.begin()->first;
  return site.kind == KeyPoint::TYPE_CITY || site.kind == KeyPoint::TYPE_ARMYBASE ? Kind::GUN_TOWER : 0;
}

void PlaceGarrison(Battle& battle, const Site& site) {
  constexpr int32_t GUARDS_PER_LEVEL = 60;
  constexpr float GATE = 110;  // from the centre
  const auto* found = std::ranges::find(GARRISONS, site.kind, &Garrison::site);
  const Garrison& garrison = found == std::end(GARRISONS) ? GARRISONS[0] : *found;
  const WeaponInfoBean* centreKind = battle.FindKind(garrison.centre);
  const int32_t level = std::max(1, centreKind ? std::min(site.level, centreKind->maxLevel) : 1);
  const int64_t owner = garrison.owner;

  if (const Unit* centre = battle.Place({owner, garrison.centre, site.centre, 1, level, 0, &site})) {
    battle.Place({.owner = owner, .kind = AnnexOf(site), .place = site.plots[0], .home = centre->Id().instance});
  }
  battle.Place({owner, garrison.guards, {site.centre.x, site.centre.y - GATE}, GUARDS_PER_LEVEL * (site.level + 1)});
  if (const WeaponInfoBean* escort = battle.FindKind(garrison.escort)) {
    const int32_t count = std::max(1, escort->maxBuildNum * level / 4);
    battle.Place({owner, escort->id, {site.centre.x + GATE, site.centre.y}, count});
  }
}

void PlaceGarrisons(Battle& battle) {
  for (const Site& site : battle.ground.Sites()) {
    if (!site.isStart) PlaceGarrison(battle, site);
  }
}

/// Land troops can't fight a port's ships, and would be shelled by them for ever in the port that they have taken.
void ScuttleShips(Unit& port, const MapObjId& former) {
  constexpr float ROADSTEAD = 400;
  if (port.kind.id != Kind::PORT || former.owner != RAIDERS) return;
  std::vector<Unit*> ships;
  port.battle.ForEachNear(port.Place(), ROADSTEAD, [&](Unit& unit) {
    if (unit.IsShip() && unit.OwnerId() == RAIDERS) ships.push_back(&unit);
  });
  for (Unit* ship : ships) Beat(*ship, nullptr);
}

const Feature garrisons = {When(BattleBegins, PlaceGarrisons), When(OwnerChanged, ScuttleShips)};

}  // namespace
}  // namespace server
