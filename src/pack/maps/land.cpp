#include "pack/maps/land.hpp"

#include <algorithm>
#include <limits>
#include <queue>
#include <set>

#include <fmt/format.h>

#include "base/noise.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/TerrainType.hpp"

namespace pack {

using namespace base::noise;

namespace {

using kx::path::KeyPoint;
using kx::path::TerrainType;

constexpr float FAR = std::numeric_limits<float>::max();
constexpr int SITE = Tiles::SITE;
constexpr int SITE_SPACING = 5;  ///< cells from one place to the next, at least

// Each kind of chance has its own numbers.
constexpr uint32_t WANDER_X = 100, WANDER_Y = 200, COPSES = 300, CLEARINGS = 400, BENDS = 500, BORDERS = 600,
                   TILES = 700;

constexpr Point AROUND[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};

Point operator+(const Point& a, const Point& b) { return {a.x + b.x, a.y + b.y}; }

float Distance(const Point& a, const Point& b) {
  return std::hypot(static_cast<float>(a.x - b.x), static_cast<float>(a.y - b.y));
}
/// Along rows and columns at once.
int Spacing(const Point& a, const Point& b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

/// How far a corner of a place is from the one side of it that lies at the water.
int Inland(Side water, const Point& corner) {
  const int distances[] = {SITE - corner.y, SITE - corner.x, corner.y, corner.x};
  return distances[static_cast<int>(water)];
}

/// How hard it is to go over each kind of ground, compared with open one.
constexpr auto TOILS = [] {
  std::array<float, 16> toils = {};
  toils[TerrainType::OPEN] = toils[TerrainType::SNOW] = 1;
  toils[TerrainType::FOREST] = 1.4f;
  toils[TerrainType::HILLS] = 2;
  toils[TerrainType::MARSH] = 3;
  toils[TerrainType::RIVER] = 6;
  toils[TerrainType::MOUNTAINS] = 7;
  toils[TerrainType::SEA] = 8;
  return toils;
}();

/// Places still to be looked at, the nearest first.
using Queue = std::priority_queue<std::pair<float, size_t>, std::vector<std::pair<float, size_t>>, std::greater<>>;

}  // namespace

Land::Land(const Sketch& sketch)
    : _sketch(sketch),
      _cells(sketch.cells),
      _corners((_cells + 1) * (_cells + 1)),
      _siteOf(_cells * _cells, -1),
      _owners(_cells * _cells, -1),
      _hasRoad(_cells * _cells) {
  Shape();
  for (const auto& river : sketch.rivers) Flow(river);
  RaiseFoothills();
  for (const Sketch::Place& place : sketch.places) Settle(place);
  Smooth();
  ShareOut();
  BuildRoads();
  Smooth();
}

Corners Land::CornersOf(const Point& cell) const {
  return {At(cell.x, cell.y), At(cell.x + 1, cell.y), At(cell.x, cell.y + 1), At(cell.x + 1, cell.y + 1)};
}

std::optional<size_t> Land::OwnerOf(const Point& cell) const {
  const int16_t owner = _owners[IndexOf(cell)];
  return owner < 0 ? std::nullopt : std::optional<size_t>(owner);
}

/// Turns the sketch's characters into country: their borders wander, and there are copses and clearings.
void Land::Shape() {
  const float scale = static_cast<float>(_sketch.Scale());
  const auto wander = [&](float x, float y, uint32_t seed) {
    const float wide = 3 + 2 * scale, narrow = 2.3f;
    return (1 + 1.6f * scale) * (Rough(x / wide, y / wide, seed, 2) - 0.5f) +
           3 * (Waves(x / narrow, y / narrow, seed + 10) - 0.5f);
  };
  for (int row = 0; row <= _cells; ++row) {
    for (int column = 0; column <= _cells; ++column) {
      const float x = static_cast<float>(column), y = static_cast<float>(row);
      uint8_t type = Sample((x + wander(x, y, WANDER_X)) / scale, (y + wander(x, y, WANDER_Y)) / scale);
      if (type == TerrainType::OPEN && Rough(x / 4, y / 4, COPSES, 2) > 0.74f) {
        type = TerrainType::FOREST;
      } else if (type == TerrainType::FOREST && Rough(x / 4, y / 4, CLEARINGS, 2) > 0.76f) {
        type = TerrainType::OPEN;
      }
      At(column, row) = type;
    }
  }
}

/// What the characters around a place in the sketch have most of.
uint8_t Land::Sample(float x, float y) const {
  const float left = std::floor(x - 0.5f), down = std::floor(y - 0.5f);
  float weights[16] = {};
  for (int i = 0; i < 4; ++i) {
    const float right = left + static_cast<float>(i % 2), up = down + static_cast<float>(i / 2);
    const float weight = (1 - std::abs(x - 0.5f - right)) * (1 - std::abs(y - 0.5f - up));
    const int last = _sketch.side - 1, column = std::clamp(static_cast<int>(right), 0, last);
    weights[_sketch.ground[column + std::clamp(static_cast<int>(up), 0, last) * _sketch.side]] += weight;
  }
  return static_cast<uint8_t>(std::ranges::max_element(weights) - weights);
}

/// A river winds from point to point, and ends in the sea or in another one.
void Land::Flow(const Sketch::River& river) {
  const float scale = static_cast<float>(_sketch.Scale()), reach = 3 + 2.5f * scale, period = 4 + 2.5f * scale;
  std::vector<Point> course;
  for (size_t i = 1; i < river.course.size(); ++i) {
    const Point &from = river.course[i - 1], &to = river.course[i];
    const int steps = static_cast<int>(Distance(from, to) * scale * 4) + 1;
    for (int step = 0; step <= steps; ++step) {
      const float part = static_cast<float>(step) / static_cast<float>(steps);
      const float x = (std::lerp(static_cast<float>(from.x), static_cast<float>(to.x), part) + 0.5f) * scale;
      const float y = (std::lerp(static_cast<float>(from.y), static_cast<float>(to.y), part) + 0.5f) * scale;
      const auto bend = [&](uint32_t seed) { return reach * (Rough(x / period, y / period, seed, 2) - 0.5f); };
      const Point next = {static_cast<int>(std::lround(x + bend(BENDS))),
                          static_cast<int>(std::lround(y + bend(BENDS + 10)))};
      const Point last = course.empty() ? next : course.back();
      // Water runs along the sides of cells, never across.
      if (next.x != last.x && next.y != last.y) course.push_back({next.x, last.y});
      if (course.empty() || next != last) course.push_back(next);
    }
  }
  const auto isInside = [&](const Point& at) { return std::min(at.x, at.y) >= 0 && std::max(at.x, at.y) <= _cells; };
  const auto isWater = [&](const Point& at) { return isInside(at) && TerrainType::IsWater(At(at.x, at.y)); };
  // It may begin where another one ends.
  const auto begin = std::ranges::find_if_not(course, isWater), end = std::find_if(begin, course.end(), isWater);
  for (auto at = begin; at != end; ++at) {
    for (const Point& way : {Point{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
      const Point corner = *at + way;
      if ((river.isWide || way == Point{}) && isInside(corner) && At(corner.x, corner.y) != TerrainType::SEA) {
        At(corner.x, corner.y) = TerrainType::RIVER;
      }
    }
  }
}

void Land::RaiseFoothills() {
  const std::vector<uint8_t> before = _corners;
  for (int y = 0; y <= _cells; ++y) {
    for (int x = 0; x <= _cells; ++x) {
      if (before[x + y * (_cells + 1)] != TerrainType::MOUNTAINS) continue;
      for (const Point& way : AROUND) {
        const Point at = Point{x, y} + way;
        if (std::min(at.x, at.y) < 0 || std::max(at.x, at.y) > _cells) continue;
        uint8_t& type = At(at.x, at.y);
        if (type != TerrainType::MOUNTAINS && !TerrainType::IsWater(type)) type = TerrainType::HILLS;
      }
    }
  }
}

/// How little the ground suits a place; none when it doesn't at all.
std::optional<float> Land::Judge(const Site& site, int32_t kind) const {
  if (!IsInside(site.anchor + Point{-1, -1}) || !IsInside(site.anchor + Point{SITE, SITE})) return {};
  for (const Site& other : _sites) {
    if (Spacing(other.anchor, site.anchor) < SITE_SPACING) return {};
  }
  const bool isHarbour = kind == KeyPoint::TYPE_HARBOR;
  float toil = 0;
  for (int y = -1; y <= SITE + 1; ++y) {
    for (int x = -1; x <= SITE + 1; ++x) {
      const uint8_t type = At(site.anchor.x + x, site.anchor.y + y);
      const bool isWater = TerrainType::IsWater(type), isBeside = std::min(x, y) < 0 || std::max(x, y) > SITE;
      const int inland = isHarbour ? Inland(site.water, {x, y}) : SITE;
      if (inland < 0 && type != TerrainType::SEA) return {};
      if (inland > 0 && !isBeside && isWater && (!isHarbour || type == TerrainType::RIVER)) return {};
      if (!isBeside && isWater != (inland == 0)) toil += 2;
      if (!isWater) toil += (TOILS[type] - 1) / 4;
    }
  }
  return toil;
}

/// Finds good ground for a place near where the sketch has it, and levels it.
void Land::Settle(const Sketch::Place& place) {
  const int scale = _sketch.Scale();
  // Not quite in the middle of its character, so that places don't stand in rows.
  const auto find = [&](int character, uint32_t seed) {
    const float aside = static_cast<float>(scale - 2) * 0.8f * (Chance(place.at.x, place.at.y, seed) - 0.5f);
    return (static_cast<float>(character) + 0.5f) * static_cast<float>(scale) - SITE / 2.0f + aside;
  };
  const float wantedX = find(place.at.x, 1), wantedY = find(place.at.y, 2);
  const bool isHarbour = place.kind == KeyPoint::TYPE_HARBOR;
  const int reach = scale / 2 + 3, left = static_cast<int>(wantedX), down = static_cast<int>(wantedY);
  std::optional<Site> best;
  float least = FAR;
  for (int y = down - reach; y <= down + reach; ++y) {
    for (int x = left - reach; x <= left + reach; ++x) {
      const float away = std::hypot(static_cast<float>(x) - wantedX, static_cast<float>(y) - wantedY);
      for (const Side water : {Side::NORTH, Side::EAST, Side::SOUTH, Side::WEST}) {
        if (!isHarbour && water != Side::NORTH) continue;
        const Site site = {{x, y}, water};
        const std::optional<float> toil = Judge(site, place.kind);
        if (!toil || *toil + away * away >= least) continue;
        least = *toil + away * away;
        best = site;
      }
    }
  }
  if (!best) {
    _sketch.Fail(place.line, fmt::format("there is no {} for {} near {},{}", isHarbour ? "coast" : "room",
                                         place.name.In("en"), place.at.x, place.at.y));
  }
  const auto number = static_cast<int16_t>(_sites.size());
  _sites.push_back(*best);
  for (int y = 0; y <= SITE; ++y) {
    for (int x = 0; x <= SITE; ++x) {
      const bool isWater = isHarbour && Inland(best->water, {x, y}) == 0;
      At(best->anchor.x + x, best->anchor.y + y) = isWater ? TerrainType::SEA : TerrainType::OPEN;
      if (x < SITE && y < SITE) _siteOf[IndexOf(best->anchor + Point{x, y})] = number;
    }
  }
}

/// Changes corners until there is a terrain model for every cell.
void Land::Smooth() {
  for (bool isChanged = true; isChanged;) {
    isChanged = false;
    for (int y = 0; y < _cells; ++y) {
      for (int x = 0; x < _cells; ++x) isChanged |= Mend({x, y});
    }
  }
}

/// Each change leads to ground that gets along with more, so this comes to an end.
bool Land::Mend(const Point& cell) {
  const Corners corners = CornersOf(cell);
  if (Tiles::All().Has(corners)) return false;
  const auto has = [&](uint8_t type) { return std::ranges::count(corners, type) > 0; };
  const auto turn = [&](auto isMeant, uint8_t type) {
    bool isChanged = false;
    for (int i = 0; i < 4; ++i) {
      uint8_t& corner = At(cell.x + i % 2, cell.y + i / 2);
      if (corner == type || !isMeant(corner)) continue;
      corner = type;
      isChanged = true;
    }
    return isChanged;
  };
  const auto is = [](uint8_t type) { return [type](uint8_t corner) { return corner == type; }; };
  if (has(TerrainType::MOUNTAINS)) return turn(is(TerrainType::MOUNTAINS), TerrainType::HILLS);
  if (has(TerrainType::SEA) || has(TerrainType::RIVER)) {
    return turn([](uint8_t corner) { return !TerrainType::IsWater(corner); }, TerrainType::OPEN);
  }
  return turn(is(TerrainType::FOREST), TerrainType::OPEN) || turn(is(TerrainType::MARSH), TerrainType::OPEN) ||
         turn(is(TerrainType::HILLS), TerrainType::OPEN);
}

float Land::Toil(const Point& cell) const {
  float toil = 0;
  for (const uint8_t corner : CornersOf(cell)) toil += TOILS[corner];
  return toil / 4;
}

/// Every cell goes to the place from which it is reached first, so that borders follow rivers and ridges.
void Land::ShareOut() {
  std::vector<float> efforts(_owners.size(), FAR);
  Queue queue;
  for (size_t i = 0; i < _sites.size(); ++i) {
    const size_t middle = IndexOf(_sites[i].anchor + Point{1, 1});
    _owners[middle] = static_cast<int16_t>(i);
    queue.push({efforts[middle] = 0, middle});
  }
  while (!queue.empty()) {
    const auto [effort, at] = queue.top();
    queue.pop();
    if (effort > efforts[at]) continue;
    const Point here = {static_cast<int>(at % _cells), static_cast<int>(at / _cells)};
    for (const Point& way : AROUND) {
      const Point there = here + way;
      if (!IsInside(there)) continue;
      const size_t next = IndexOf(there);
      const float chance = 0.6f + 0.8f * Waves(there.x / 6.0f, there.y / 6.0f, BORDERS);
      const float total = effort + Distance({0, 0}, way) * Toil(there) * chance;
      if (total >= efforts[next]) continue;
      efforts[next] = total;
      _owners[next] = _owners[at];
      queue.push({total, next});
    }
  }
  for (int y = 0; y < _cells; ++y) {
    for (int x = 0; x < _cells; ++x) {
      if (std::ranges::count(CornersOf({x, y}), TerrainType::SEA) == 4) _owners[IndexOf({x, y})] = -1;
    }
  }
}

bool Land::IsDry(const Point& cell) const {
  return IsInside(cell) && std::ranges::count_if(CornersOf(cell), TerrainType::IsWater) <= 1;
}

/// Whether dry ground connects two neighbouring cells.
bool Land::CanStep(const Point& from, const Point& to) const {
  if (!IsDry(to)) return false;
  const int x = std::max(from.x, to.x), y = std::max(from.y, to.y);
  const auto isWet = [&](int column, int row) { return TerrainType::IsWater(At(column, row)); };
  if (from.x == to.x) return !isWet(x, y) || !isWet(x + 1, y);
  if (from.y == to.y) return !isWet(x, y) || !isWet(x, y + 1);
  return !isWet(x, y);
}

bool Land::IsInOtherTown(const Point& cell, size_t from, size_t to) const {
  const int16_t site = _siteOf[IndexOf(cell)];
  return site >= 0 && site != static_cast<int16_t>(from) && site != static_cast<int16_t>(to);
}

std::vector<Point> Land::Cross(const Point& bank, const Point& direction) const {
  constexpr size_t LONGEST = 6;
  std::vector<Point> bridge;
  const bool isEastOrWest = direction.x != 0, isForward = direction.x + direction.y > 0;
  for (Point cell = bank + direction; IsInside(cell) && bridge.size() < LONGEST; cell = cell + direction) {
    const Corners corners = CornersOf(cell);
    // The two corners on a side of the cell, if they are the same.
    const auto side = [&](bool isLow) {
      const uint8_t one = corners[isLow ? 0 : 3], other = corners[isLow == isEastOrWest ? 2 : 1];
      return one == other ? one : uint8_t(0);
    };
    const uint8_t near = side(isForward), far = side(!isForward);
    if (near != (bridge.empty() ? TerrainType::OPEN : TerrainType::RIVER)) return {};
    if (far != TerrainType::RIVER && (bridge.empty() || far != TerrainType::OPEN)) return {};
    bridge.push_back(cell);
    if (far == TerrainType::OPEN) {
      bridge.push_back(cell + direction);
      return IsDry(bridge.back()) ? bridge : std::vector<Point>();
    }
  }
  return {};
}

/// The easiest way for a road; existing ones are used where they help.
std::vector<Point> Land::FindRoad(size_t from, size_t to) const {
  constexpr float ON_ROAD = 0.5f, THROUGH_TOWN = 6, BRIDGE = 12;
  const Point start = _sites[from].anchor + Point{1, 1}, end = _sites[to].anchor + Point{1, 1};
  std::vector<float> efforts(_owners.size(), FAR);
  std::vector<std::vector<Point>> bridges;
  // For each cell the one before, and the bridge between them.
  std::vector<std::pair<int32_t, int32_t>> before(_owners.size(), {-1, -1});
  Queue queue;
  const auto left = [&](const Point& cell) { return ON_ROAD * Distance(cell, end); };
  efforts[IndexOf(start)] = 0;
  queue.push({left(start), IndexOf(start)});
  const auto reach = [&](size_t at, const Point& there, float effort, int32_t bridge) {
    const size_t next = IndexOf(there);
    if (effort >= efforts[next]) return;
    efforts[next] = effort;
    before[next] = {static_cast<int32_t>(at), bridge};
    queue.push({effort + left(there), next});
  };
  while (!queue.empty() && queue.top().second != IndexOf(end)) {
    const auto [guess, at] = queue.top();
    queue.pop();
    const Point here = {static_cast<int>(at % _cells), static_cast<int>(at / _cells)};
    if (guess > efforts[at] + left(here) + 0.001f) continue;
    for (int way = 0; way < 8; ++way) {
      const Point there = here + AROUND[way];
      if (!IsInside(there)) continue;
      if (CanStep(here, there)) {
        float toil = Toil(there) + 1.2f * Waves(there.x / 2.5f, there.y / 2.5f, BENDS);
        if (_hasRoad[IndexOf(there)]) toil = ON_ROAD;
        if (IsInOtherTown(there, from, to)) toil = THROUGH_TOWN;
        reach(at, there, efforts[at] + toil * Distance({0, 0}, AROUND[way]), -1);
      } else if (way < 4) {
        std::vector<Point> bridge = Cross(here, AROUND[way]);
        if (bridge.empty()) continue;
        const float toil = _hasRoad[IndexOf(bridge[0])] ? ON_ROAD * static_cast<float>(bridge.size()) : BRIDGE;
        bridges.push_back(bridge);
        reach(at, bridge.back(), efforts[at] + toil, static_cast<int32_t>(bridges.size() - 1));
      }
    }
  }
  std::vector<Point> road;
  if (queue.empty()) return road;
  for (auto at = static_cast<int32_t>(IndexOf(end)); at >= 0; at = before[at].first) {
    if (before[at].second >= 0) {
      const auto& bridge = bridges[before[at].second];
      road.insert(road.end(), bridge.rbegin(), bridge.rend());
    } else {
      road.push_back({at % _cells, at / _cells});
    }
  }
  std::ranges::reverse(road);
  return road;
}

void Land::Build(size_t from, size_t to, std::vector<Point> cells) {
  for (size_t i = 0; i < cells.size(); ++i) {
    const Point& cell = cells[i];
    _hasRoad[IndexOf(cell)] = true;
    if (!IsDry(cell)) _bridges[IndexOf(cell)] = cells[i - 1].y == cell.y;
    // Roads make their way through mountains and marshes.
    for (int corner = 0; corner < 4; ++corner) {
      uint8_t& type = At(cell.x + corner % 2, cell.y + corner / 2);
      if (type == TerrainType::MOUNTAINS) type = TerrainType::HILLS;
      if (type == TerrainType::MARSH) type = TerrainType::OPEN;
    }
  }
  _roads.push_back({from, to, std::move(cells)});
}

std::set<std::pair<size_t, size_t>> Land::Neighbours() const {
  std::set<std::pair<size_t, size_t>> neighbours;
  for (int y = 0; y < _cells; ++y) {
    for (int x = 0; x < _cells; ++x) {
      const auto owner = OwnerOf({x, y});
      for (const Point& way : {Point{1, 0}, {0, 1}}) {
        const Point next = Point{x, y} + way;
        const auto other = IsInside(next) ? OwnerOf(next) : std::nullopt;
        if (owner && other && owner != other) neighbours.insert(std::minmax(*owner, *other));
      }
    }
  }
  return neighbours;
}

/// Neighbours have a road, unless the way over others is hardly longer.
void Land::BuildRoads() {
  constexpr float DETOUR = 1.5f;
  const auto neighbours = Neighbours();
  std::vector<std::pair<size_t, size_t>> pairs(neighbours.begin(), neighbours.end());
  const auto apart = [&](const auto& pair) { return Distance(_sites[pair.first].anchor, _sites[pair.second].anchor); };
  std::ranges::stable_sort(pairs, {}, apart);

  // How far it is from a place to another by road.
  const auto measure = [&](size_t from, size_t to) {
    std::vector<float> ways(_sites.size(), FAR);
    Queue queue;
    queue.push({ways[from] = 0, from});
    while (!queue.empty()) {
      const auto [way, at] = queue.top();
      queue.pop();
      if (at == to) return way;
      for (const Road& road : _roads) {
        if (road.from != at && road.to != at) continue;
        const size_t next = road.from == at ? road.to : road.from;
        const float total = way + static_cast<float>(road.cells.size());
        if (total < ways[next]) queue.push({ways[next] = total, next});
      }
    }
    return FAR;
  };
  for (const auto& [from, to] : pairs) {
    const float known = measure(from, to);
    if (known < DETOUR * apart(std::pair(from, to))) continue;
    std::vector<Point> cells = FindRoad(from, to);
    if (cells.empty() || known < DETOUR * static_cast<float>(cells.size())) continue;
    const bool isThroughTown = std::ranges::any_of(
        cells, [&, from = from, to = to](const Point& cell) { return IsInOtherTown(cell, from, to); });
    if (!isThroughTown || known == FAR) Build(from, to, std::move(cells));
  }
  for (const auto& [from, to] : _sketch.roads) {
    std::vector<Point> cells = FindRoad(from, to);
    if (!cells.empty()) Build(from, to, std::move(cells));
  }
}

std::vector<std::pair<uint8_t, uint8_t>> Land::LayTiles() const {
  const Tiles& tiles = Tiles::All();
  std::vector<std::pair<uint8_t, uint8_t>> cells(_owners.size());  // no model has the id 0
  const auto lay = [&](const Point& anchor, uint8_t model, int size) {
    for (uint8_t i = 0; i < size * size; ++i) cells[IndexOf(anchor + Point{i % size, i / size})] = {model, i};
  };
  for (size_t i = 0; i < _sites.size(); ++i) {
    lay(_sites[i].anchor, tiles.FindSite(_sketch.places[i].kind, _sites[i].water), SITE);
  }
  for (const auto& [cell, isEastward] : _bridges) {
    const Point at = {static_cast<int>(cell % _cells), static_cast<int>(cell / _cells)};
    const Corners corners = CornersOf(at);
    const Tiles::Bridge part = corners[0] != TerrainType::RIVER   ? Tiles::Bridge::BEGIN
                               : corners[3] != TerrainType::RIVER ? Tiles::Bridge::END
                                                                  : Tiles::Bridge::MIDDLE;
    lay(at, tiles.FindBridge(isEastward, part), 1);
  }
  // Wide country takes few large models.
  for (const int size : Tiles::BLOCKS) {
    for (int y = 0; y + size <= _cells; ++y) {
      for (int x = 0; x + size <= _cells; ++x) {
        const uint8_t model = tiles.FindBlock(At(x, y), size);
        bool isFree = model != 0;
        for (int i = 0; isFree && i < (size + 1) * (size + 1); ++i) {
          isFree = At(x + i % (size + 1), y + i / (size + 1)) == At(x, y);
        }
        for (int i = 0; isFree && i < size * size; ++i) {
          isFree = cells[IndexOf({x + i % size, y + i / size})].first == 0;
        }
        if (isFree) lay({x, y}, model, size);
      }
    }
  }
  for (int y = 0; y < _cells; ++y) {
    for (int x = 0; x < _cells; ++x) {
      if (cells[IndexOf({x, y})].first != 0) continue;
      lay({x, y}, tiles.Find(CornersOf({x, y}), static_cast<uint32_t>(Chance(x, y, TILES) * 1000)), 1);
    }
  }
  return cells;
}

}  // namespace pack
