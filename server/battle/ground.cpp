/*
 * Lays out the sites of a battlefield, each with a city and building plots around it, either on a
 * regular grid or from a map's key points. Both constructors set `_side`, against which `FindWay`
 * later checks destinations.
 */
#include "server/battle/ground.hpp"

#include "battlefield/map/MapDataSet.hpp"
#include "protocol/coordinates.hpp"

namespace server {

/// Where buildings stand around a city whose map says nothing of it.
static std::vector<Vector2D> PlotsAround(const Vector2D& city) {
  constexpr float STEP = 128;
  return {{city.x + STEP, city.y},        {city.x - STEP, city.y},        {city.x, city.y + STEP},
          {city.x, city.y - STEP},        {city.x + STEP, city.y + STEP}, {city.x - STEP, city.y - STEP},
          {city.x + STEP, city.y - STEP}, {city.x - STEP, city.y + STEP}};
}

Ground::Ground() : _side(96 * kx::CELL_SIDE) {
  constexpr int EACH_WAY = 4;
  const float step = _side / EACH_WAY;
  for (int i = 0; i < EACH_WAY * EACH_WAY; ++i) {
    // The remainder gives the column and the whole division the row; the half puts the city amid
    // its square. With 96 cells a side, i = 6 is column 2, row 1: 60 and 36 cells from the origin.
    const Vector2D city = {(i % EACH_WAY + 0.5f) * step, (i / EACH_WAY + 0.5f) * step};
    _sites.push_back({i + 1, city, PlotsAround(city)});
  }
}

Ground::Ground(const kx::path::MapDataSet& map) : _side(static_cast<float>(map._map._width * kx::CELL_SIDE)) {
  for (const int32_t territory : map._map._keyPoints) {
    Site site{territory, kx::CityPos(territory), {}};
    if (const kx::path::Slot* slot = map._map._slots.Find(territory)) {
      for (const auto& [place, angle] : slot->affiliatedBuilding) {
        site.plots.push_back({static_cast<float>(place.x), static_cast<float>(place.y)});
      }
    }
    // Covers both a territory without a slot and a slot that lists no buildings.
    if (site.plots.empty()) site.plots = PlotsAround(site.city);
    _sites.push_back(std::move(site));
  }
}

std::vector<Vector2D> Ground::FindWay(const Vector2D&, const Vector2D& to) const {
  // Places on the edge itself still count as inside.
  if (to.x < 0 || to.y < 0 || to.x > _side || to.y > _side) return {};
  return {to};
}

}  // namespace server
