/*
 * Keeps track of which buildings belong together, through the home of each unit and the capital of
 * each commander. A home is only an instance number and is looked up under the unit's present
 * owner, so a link holds only while both have the same owner. Groups are searched anew among the
 * owner's units on each call, with no lists to keep in step. When a centre is placed, removed or
 * changes hands, Reorganize repairs the capital and the homes of districts, and the keepers are
 * told. Two requests let a player see and change the city of a district.
 */
#include "server/battle/economy/cities.hpp"

#include "protocol/coordinates.hpp"
#include "protocol/ls/army.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::army;

// Returns a list of its own, so callers can change owners or homes while walking it.
template <class Test>
std::vector<Unit*> SelectUnits(const Battle& battle, int64_t owner, Test test) {
  std::vector<Unit*> found;
  for (Unit* unit : battle.UnitsOf(owner)) {
    if (test(*unit)) found.push_back(unit);
  }
  return found;
}

/// After a centre was won or lost: he has a capital as long as he has a city, and every district belongs to one.
void Reorganize(Battle& battle, int64_t owner) {
  Commander* commander = battle.FindCommander(owner);
  // Owners that are no commanders, such as alliances, have no capital to mend.
  if (!commander) return;
  const std::vector<Unit*> cities = CitiesOf(*commander);
  if (!commander->Capital()) {
    // False sorts before true, so a beaten city is taken only if all are beaten. Of several that
    // stand, the first is taken.
    const auto next = std::ranges::min_element(cities, {}, &Unit::IsBeaten);  // one that stands, if he has any
    commander->capital = next == cities.end() ? 0 : (*next)->Id().instance;
  }
  for (Unit* centre : CentresOf(*commander)) {
    // A home that is still found is kept, including one the player chose. A captured district
    // normally finds none under its new owner, and gets one below.
    if (centre->IsCity() || HomeOf(*centre)) continue;
    const auto nearest = std::ranges::min_element(
        cities, {}, [&](const Unit* city) { return SquaredDistance(city->Place(), centre->Place()); });
    // With no city left the home is 0, and the search is repeated at the next change of a centre.
    centre->home = nearest == cities.end() ? 0 : (*nearest)->Id().instance;
  }
}

void NoteCentre(const Unit& unit, int64_t owner) {
  if (!unit.IsCentre()) return;
  Reorganize(unit.battle, owner);
  TellKeepers(unit.battle, owner);
}

void NoteRuin(Unit& unit, Unit*) {
  if (unit.IsBuilding()) TellKeepers(unit);
}

// Both sides need it: the former owner may have lost his capital, and the new one may have won his
// first city or a district without a home.
void NoteNewOwner(Unit& unit, const MapObjId& former) {
  NoteCentre(unit, former.owner);
  NoteCentre(unit, unit.OwnerId());
}

Unit& OwnDistrict(const Commander& commander, const MapObjId& id) {
  Unit& district = OwnCentre(commander, id);
  if (district.IsCity()) throw Refusal(NotPossible);
  return district;
}

VillageOwnerInfoRes::Data ListHomes(Commander& commander, const VillageOwnerInfoReq::Data& ask) {
  const Unit& district = OwnDistrict(commander, ask.id);
  VillageOwnerInfoRes::Data reply{.id = ask.id};
  if (const Unit* city = HomeOf(district)) reply.curCityId = city->Id();
  for (const Unit* city : CitiesOf(commander)) {
    reply.cities.Add({city->Id(), city->seen.name, city->seen.level,
                      kx::ShownCoordinate(Distance(city->Place(), district.Place())),
                      static_cast<int32_t>(DistrictsOf(*city).size())});
  }
  return reply;
}

VillageOwnerChangeRes::Data ChangeHome(Commander& commander, const VillageOwnerChangeReq::Data& ask) {
  Unit& district = OwnDistrict(commander, ask.id);
  // Any city of his will do, however far away; nearness only counts when Reorganize chooses.
  if (!commander.Own(ask.newCityId).IsCity()) throw Refusal(NotPossible);
  district.home = ask.newCityId.instance;
  TellKeepers(district);
  return {};
}

const Feature cities = {
    When(UnitPlaced, [](Unit& unit) { NoteCentre(unit, unit.OwnerId()); }),
    When(UnitRemoved, [](Unit& unit) { NoteCentre(unit, unit.OwnerId()); }),
    When(OwnerChanged, NoteNewOwner),
    When(UnitBeaten, NoteRuin),
    On<VillageOwnerInfoReq, VillageOwnerInfoRes>(ListHomes),
    On<VillageOwnerChangeReq, VillageOwnerChangeRes>(ChangeHome),
};

}  // namespace

std::vector<Unit*> CentresOf(const Commander& commander) {
  return SelectUnits(commander.battle, commander.id, [](const Unit& unit) { return unit.IsCentre(); });
}

std::vector<Unit*> CitiesOf(const Commander& commander) {
  return SelectUnits(commander.battle, commander.id, [](const Unit& unit) { return unit.IsCity(); });
}

std::vector<Unit*> DistrictsOf(const Unit& city) {
  return SelectUnits(city.battle, city.OwnerId(),
                     [&](const Unit& unit) { return unit.IsCentre() && unit.home == city.Id().instance; });
}

std::vector<Unit*> AnnexesOf(const Unit& centre) {
  return SelectUnits(centre.battle, centre.OwnerId(),
                     [&](const Unit& unit) { return unit.IsAnnex() && unit.home == centre.Id().instance; });
}

std::vector<Unit*> BuildingsAt(const Unit& centre) {
  std::vector<Unit*> buildings = AnnexesOf(centre);
  // Looked up by id because the list holds pointers to units that may be changed, while the centre
  // comes in as const.
  buildings.insert(buildings.begin(), centre.battle.Find(centre.Id()));
  return buildings;
}

Unit* HomeOf(const Unit& unit) { return unit.battle.Find({unit.OwnerId(), unit.home}); }

Unit& CentreOf(Unit& building) {
  // Only annexes are followed. A district has a home as well, but that is its city, not its
  // centre.
  Unit* home = building.IsAnnex() ? HomeOf(building) : nullptr;
  return home ? *home : building;
}

Unit& OwnCentre(const Commander& commander, const MapObjId& id) {
  Unit& centre = commander.Own(id);
  if (!centre.IsCentre()) throw Refusal(NotPossible);
  return centre;
}

Unit* CityOf(const Unit& unit) {
  if (unit.IsCity() || IsGangCentre(unit)) return unit.battle.Find(unit.Id());
  // Climbs step by step: an annex leads to its district, and the district to its city. Whatever
  // has no home falls through to its owner's capital.
  if (const Unit* home = HomeOf(unit)) return CityOf(*home);
  const Commander* owner = unit.Owner();
  return owner ? owner->Capital() : nullptr;
}

void HandOver(Unit& centre, int64_t owner) {
  // Collected before the centre changes hands, because AnnexesOf searches among the units of the
  // centre's present owner.
  const std::vector<Unit*> annexes = AnnexesOf(centre);
  centre.battle.ChangeOwner(centre, owner);
  for (Unit* annex : annexes) {
    // The id is read after the change of owner, so that the annex points to the centre as it is
    // known from then on.
    annex->home = centre.Id().instance;
    centre.battle.ChangeOwner(*annex, owner);
  }
}

}  // namespace server
