/*
 * Builds a battlefield's ground, either as plain open country or from map data, and answers what
 * can stand where, how fast it moves and which way it takes. The constructors fill the sites and
 * the speeds and covers by path type. Each later question about terrain goes through TerrainAt,
 * which checks the borders before it asks the grid. FindWay first tries to bend a recently
 * searched way to the new ends, and only then runs a full search, whose result it keeps for the
 * next call. Without a grid, whatever lies within the borders can be entered.
 */
#include "server/battle/map/ground.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "config/battlefield.hpp"
#include "protocol/coordinates.hpp"

namespace server {

using kx::path::KeyPoint;
using kx::path::TerrainType;

/// Where buildings stand around a centre whose map says nothing of it.
static std::vector<Vector2D> PlotsAround(const Vector2D& centre) {
  constexpr float STEP = 80;
  std::vector<Vector2D> plots;
  // The order counts, as callers fill the first plots first: (+80, 0), then (+80, +80), and so on
  // through eight places, the centre itself left out.
  for (const float right : {STEP, -STEP, 0.0f}) {
    for (const float up : {0.0f, STEP, -STEP}) {
      if (right != 0 || up != 0) plots.push_back({centre.x + right, centre.y + up});
    }
  }
  return plots;
}

Ground::Ground() : _side(96 * kx::CELL_SIDE) {
  constexpr int EACH_WAY = 8;
  const float step = _side / EACH_WAY;
  for (int i = 0; i < EACH_WAY * EACH_WAY; ++i) {
    // Adding the row number shifts each row by one, which makes a chequerboard: i = 8 gives 8 + 1
    // = 9, a village below the city of i = 0. As rows have an even length, i alone would give
    // columns of one kind.
    const bool isStart = (i + i / EACH_WAY) % 2 == 0;
    Site site{.territory = i + 1, .kind = isStart ? KeyPoint::TYPE_CITY : KeyPoint::TYPE_VILLAGE, .isStart = isStart};
    site.centre = {(i % EACH_WAY + 0.5f) * step, (i / EACH_WAY + 0.5f) * step};
    site.plots = PlotsAround(site.centre);
    _sites.push_back(site);
  }
}

Ground::Ground(const kx::path::MapDataSet& map, const kx::path::TerrainTileSet& tiles,
               const kx::path::TMapTerrainEffect& effects)
    : _side(static_cast<float>(map._map._width * kx::CELL_SIDE)) {
  for (const auto& effect : effects) {
    auto& speeds = _speeds.try_emplace(effect.pathType).first->second;
    // Percentages become shares: a defend of 25 is kept as 0.25, which CoverAt turns into 1.25.
    // Cover is noted even for terrain that can't be passed; only the speed depends on pass.
    _covers[effect.pathType].at(effect.terrainType) = static_cast<float>(effect.defend) / 100;
    if (effect.pass != 0) speeds.at(effect.terrainType) = static_cast<float>(effect.speed) / 100;
  }
  auto grid = std::make_shared<kx::path::TerrainGrid>(map, tiles);
  grid->AddRoads(map);
  _grid = std::move(grid);
  for (const int32_t territory : map._map._keyPoints) {
    Site site{.territory = territory, .kind = KeyPoint::FromCode(territory).kind, .centre = kx::CityPos(territory)};
    if (const kx::path::Slot* slot = map._map._slots.Find(territory)) {
      _facings.push_back({site.centre, {slot->centerBuildingAngle.x, slot->centerBuildingAngle.y}});
      for (const auto& [place, angle] : slot->affiliatedBuilding) {
        site.plots.push_back({static_cast<float>(place.x), static_cast<float>(place.y)});
        _facings.push_back({site.plots.back(), {angle.x, angle.y}});
      }
    }
    // This also catches a slot that lists no buildings, so that each site has plots: PlaceGarrison
    // takes plots[0] without a check.
    if (site.plots.empty()) site.plots = PlotsAround(site.centre);
    if (const auto* about = map._subarea.terDepictInfo.Find(territory)) {
      site.name = about->name;
      site.level = about->clevel;
      site.points = about->vPoint;
    }
    if (const uint8_t* area = map._subarea.subarea.Find(territory)) site.area = *area;
    if (const auto* yields = map._resdisClient.info.Find(territory)) {
      for (const auto& [works, total] : yields->growattrs) site.yields[works] = total;
    }
    site.isStart = map._subarea.terCampInfo.Contains(territory);
    _sites.push_back(std::move(site));
  }
  // The first commander of each area comes before the second ones.
  const auto turn = [&](const Site& site) {
    const auto* start = map._subarea.terCampInfo.Find(site.territory);
    return start ? start->number : INT32_MAX;
  };
  // Sites without a start get INT32_MAX and go last; equal numbers keep the map's order.
  // FindFreeStart takes the first match, so this order decides who begins where. It has to be
  // settled before pointers to sites are handed out.
  std::ranges::stable_sort(_sites, {}, turn);
}

const Site* Ground::FindSite(int32_t territory) const {
  const auto found = std::ranges::find(_sites, territory, &Site::territory);
  return found == _sites.end() ? nullptr : &*found;
}

const Site* Ground::NearestSite(const Vector2D& place) const {
  const auto nearest =
      std::ranges::min_element(_sites, {}, [&](const Site& site) { return SquaredDistance(site.centre, place); });
  return nearest == _sites.end() ? nullptr : &*nearest;
}

Vector2D Ground::FacingAt(const Vector2D& place) const {
  for (const auto& [site, direction] : _facings) {
    // The tolerance of 1 allows for rounding in the place asked for. A direction of (0.6, 0.8)
    // comes out as (60, 80).
    if (IsWithin(site, place, 1)) return {direction.x * FACING_LENGTH, direction.y * FACING_LENGTH};
  }
  return {};
}

uint8_t Ground::TerrainAt(const Vector2D& place) const {
  const bool isInside = place.x >= 0 && place.y >= 0 && place.x < _side && place.y < _side;
  if (!isInside) return TerrainType::OUTSIDE;
  return _grid ? _grid->Find(place.x, place.y) : TerrainType::OPEN;
}

float Ground::CoverAt(const Vector2D& place, int32_t pathType) const {
  const auto covers = _covers.find(pathType);
  return covers == _covers.end() ? 1 : 1 + covers->second.at(TerrainAt(place));
}

bool Ground::IsClear(const Vector2D& from, const Vector2D& to, int32_t pathType) const {
  // In open country this is the whole test, and `from` isn't looked at. With a grid it also turns
  // down path types that have no speeds.
  if (SpeedAt(to, pathType) <= 0) return false;
  const auto speeds = _speeds.find(pathType);
  return !_grid || (speeds != _speeds.end() &&
                    _grid->IsEachOnLine(from, to, [&](uint8_t type, float) { return speeds->second.at(type) > 0; }));
}

std::vector<Vector2D> Ground::FindWay(const Vector2D& from, const Vector2D& to, int32_t pathType, Perils perils) {
  if (SpeedAt(to, pathType) <= 0) return {};
  if (!_grid) return {to};
  // A bent way is returned but not stored, so later ones are bent from a searched way and don't
  // drift further with each troop.
  if (std::vector<Vector2D> way = FollowLastWay(from, to, pathType, perils); !way.empty()) return way;
  std::vector<Vector2D> way;
  for (const kx::path::Vec2& place : FinderFor(pathType).Find({from.x, from.y}, {to.x, to.y}, perils))
    way.push_back({place.x, place.y});
  // Failures aren't kept: Follow reads the last point of a stored way, which must exist.
  if (way.empty()) return way;
  constexpr size_t MOST_WAYS = 8;  // a crowd is wider than what one way is good for
  std::deque<Way>& lastWays = _lastWays[pathType];
  // The perils are copied, since the span only borrows them from the caller.
  lastWays.push_front({from, way, {perils.begin(), perils.end()}});
  if (lastWays.size() > MOST_WAYS) lastWays.pop_back();
  return way;
}

bool Ground::AreApart(const Vector2D& one, const Vector2D& other, int32_t pathType) const {
  return _grid && FinderFor(pathType).AreApart({one.x, one.y}, {other.x, other.y});
}

const kx::path::WayFinder& Ground::FinderFor(int32_t pathType) const {
  const auto finder = _wayFinders->find(pathType);
  if (finder != _wayFinders->end()) return finder->second;
  const auto speeds = _speeds.find(pathType);
  // The map is shared through a pointer, so even a const Ground can add to it. References into a
  // std::map stay valid when others are added, which lets callers hold on to the finder.
  return _wayFinders
      ->try_emplace(pathType, _grid, speeds == _speeds.end() ? kx::path::WayFinder::Speeds() : speeds->second)
      .first->second;
}

/// Troops that are sent somewhere together ask for nearly the same way, one after the other.
std::vector<Vector2D> Ground::FollowLastWay(const Vector2D& from, const Vector2D& to, int32_t pathType, Perils perils) {
  const auto isSame = [](const kx::path::Peril& one, const kx::path::Peril& other) {
    return one.middle.x == other.middle.x && one.middle.y == other.middle.y;
  };
  for (const Way& last : _lastWays[pathType]) {
    // Perils match by their middles alone, and must be as many and in the same order.
    if (!std::ranges::equal(last.perils, perils, isSame)) continue;
    std::vector<Vector2D> way = Follow(last, from, to, pathType);
    // The old way may itself cross a peril where going round took too long, so the new one may
    // cross as many, but not more. An empty way counts 0 perils, hence the separate test for it.
    const bool isAsSafe = CountPerils(perils, from, way) <= CountPerils(last.perils, last.from, last.points);
    if (!way.empty() && isAsSafe) return way;
  }
  return {};
}

std::vector<Vector2D> Ground::Follow(const Way& last, const Vector2D& from, const Vector2D& to,
                                     int32_t pathType) const {
  // Both ends may be off by a quarter of the distance, 200 at most: 100 for a way of 400, 200 for
  // one of 2000.
  const float near = std::min(200.0f, Distance(from, to) / 4);
  if (!IsWithin(from, last.from, near) || !IsWithin(to, last.points.back(), near)) return {};
  std::vector<Vector2D> places = last.points;
  // With the start in front there are at least two places, so first[-1] and *end below exist even
  // when no turn is left between them.
  places.insert(places.begin(), last.from);
  // Turns that are near are left out.
  auto first = places.begin() + 1, end = places.end() - 1;
  while (first < end && IsWithin(from, *first, near)) ++first;
  while (first < end && IsWithin(to, end[-1], near)) --end;

  // It leads straight to the first turn and from the last one, or else joins the old way soon and follows it for long.
  const auto towards = [&](const Vector2D& place, const Vector2D& next) {
    // Two equal places make the quotient infinite, or NaN when `near` is 0 too. With 1 as the
    // first argument, std::min gives 1 in both cases.
    return Between(place, next, std::min(1.0f, near / Distance(place, next)));
  };
  std::vector<Vector2D> straight(first, end), along = straight;
  // first[-1] is the last place dropped near the start, or the old start. The way is joined `near`
  // further on from there, and left at the same distance before its end.
  along.insert(along.begin(), towards(first[-1], *first));
  along.push_back(towards(*end, end[-1]));
  straight.push_back(to);
  along.push_back(to);
  const kx::path::WayFinder& finder = _wayFinders->at(pathType);
  const auto toil = [&](const std::vector<Vector2D>& way) {
    float sum = 0;
    for (Vector2D at = from; const Vector2D& place : way) {
      sum += finder.Toil({at.x, at.y}, {place.x, place.y});
      at = place;
    }
    return sum;
  };
  const float straightToil = toil(straight), alongToil = toil(along);
  // With no finite sum neither way can be used, and FollowLastWay goes on to the next stored one.
  if (!(std::min(straightToil, alongToil) < INFINITY)) return {};
  // On a tie the straight one wins, which has two way points fewer.
  return straightToil <= alongToil ? straight : along;
}

float Ground::SpeedAt(const Vector2D& place, int32_t pathType) const {
  const uint8_t terrain = TerrainAt(place);
  // The bool becomes 1 inside the borders and 0 outside, whatever the path type.
  if (!_grid) return terrain != TerrainType::OUTSIDE;
  const auto speeds = _speeds.find(pathType);
  return speeds == _speeds.end() ? 0 : speeds->second.at(terrain);
}

template <class Test>
std::optional<Vector2D> Ground::FindNear(const Vector2D& place, float farthest, const Test& test) {
  // Tries rings 16 apart with 16 directions each, so "nearest" is only as exact as that. At a
  // distance of 992 the tries lie about 390 apart, and a small spot between them is missed.
  constexpr float STEP = 16;
  if (test(place)) return place;
  for (float distance = STEP; distance < farthest; distance += STEP) {
    for (float turn = 0; turn < 2; turn += 0.125f) {
      const float angle = turn * std::numbers::pi_v<float>;
      const Vector2D other = {place.x + distance * std::cos(angle), place.y + distance * std::sin(angle)};
      if (test(other)) return other;
    }
  }
  return {};
}

Vector2D Ground::NearestOpen(const Vector2D& place, int32_t pathType) const {
  constexpr float FARTHEST = 1000;
  return FindNear(place, FARTHEST, [&](const Vector2D& at) { return SpeedAt(at, pathType) > 0; }).value_or(place);
}

Vector2D Ground::NearestRoom(const Vector2D& place, int32_t pathType, float radius) const {
  constexpr float FARTHEST = 100;
  const Vector2D nearest = NearestOpen(place, pathType);
  const auto hasRoom = [&](const Vector2D& at) {
    for (float turn = 0; turn < 2; turn += 0.25f) {
      const float angle = turn * std::numbers::pi_v<float>;
      const Vector2D edge = {at.x + radius * std::cos(angle), at.y + radius * std::sin(angle)};
      // IsClear tests its far end, here the middle, so the edge needs its own test. In open
      // country that is what keeps the circle inside: with a radius of 50, a middle at x = 30 has
      // an edge at -20 and fails.
      if (!IsClear(edge, at, pathType) || SpeedAt(edge, pathType) <= 0) return false;
    }
    return true;
  };
  return FindNear(nearest, FARTHEST, hasRoom).value_or(nearest);
}

int64_t CountPerils(Ground::Perils perils, const Vector2D& from, std::span<const Vector2D> way) {
  return std::ranges::count_if(perils, [&](const kx::path::Peril& peril) {
    // Each peril walks the way afresh from the start and counts once, however many legs touch it.
    Vector2D at = from;
    return std::ranges::any_of(way, [&](const Vector2D& next) {
      const Vector2D before = std::exchange(at, next);
      return peril.IsOnWay({before.x, before.y}, {next.x, next.y});
    });
  });
}

}  // namespace server
