#pragma once

#include <vector>

#include "server/battle/commander.hpp"

/// What belongs together on the map. Annexes stand around a centre; centres that are no cities are districts of the
/// owner's city that was nearest when he got them. Ruins count until somebody captures them.
namespace server {

std::vector<Unit*> CentresOf(const Commander& commander);
std::vector<Unit*> CitiesOf(const Commander& commander);
std::vector<Unit*> DistrictsOf(const Unit& city);
std::vector<Unit*> AnnexesOf(const Unit& centre);
/// The centre itself, then its annexes.
std::vector<Unit*> BuildingsAt(const Unit& centre);

/// The centre of an annex, the city of a district; null for others.
Unit* HomeOf(const Unit& unit);
/// The centre of an annex, or the building itself.
Unit& CentreOf(Unit& building);
/// One of a commander's centres. Refuses all else.
Unit& OwnCentre(const Commander& commander, const MapObjId& id);
/// The city whose stock it uses: its own, for troops the capital. Null when there is none.
Unit* CityOf(const Unit& unit);

/// Gives a centre and its annexes to another owner, and with them its territory and stock.
void HandOver(Unit& centre, int64_t owner);

}  // namespace server
