/*
 * Turns a sketch into a finished map: places, their territories, roads with bridges, and the
 * models for the cells. The constructor settles the places, smooths the ground, shares out the
 * cells, builds roads between neighbours and smooths again, because levelling and road building
 * both change corners. Each step reads what the earlier ones left in `_ground`, `_siteOf`,
 * `_owners` and `_hasRoad`, so their order matters. `LayTiles` then only reads this state.
 */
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

/// Along rows and columns at once.
int Spacing(const Point& a, const Point& b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

/// How far a corner of a place is from the one side of it that lies at the water.
int Inland(Side water, const Point& corner) {
  // Indexed by the side. For north a corner with y = SITE gives 0, the shore itself, and y = SITE
  // + 1 gives -1, which is out in the water.
  const int distances[] = {SITE - corner.y, SITE - corner.x, corner.y, corner.x};
  return distances[static_cast<int>(water)];
}

/// Places still to be looked at, the nearest first.
using Queue = std::priority_queue<std::pair<float, size_t>, std::vector<std::pair<float, size_t>>, std::greater<>>;

}  // namespace

Land::Land(const Sketch& sketch)
    : _sketch(sketch),
      _cells(sketch.cells),
      _ground(sketch),
      _siteOf(_cells * _cells, -1),
      _owners(_cells * _cells, -1),
      _hasRoad(_cells * _cells) {
  // A site gets the same index as its place in the sketch; `LayTiles` and the roads of the sketch
  // count on that.
  for (const Sketch::Place& place : sketch.places) Settle(place);
  _ground.Smooth();
  ShareOut();
  BuildRoads();
  _ground.Smooth();
}

std::optional<size_t> Land::OwnerOf(const Point& cell) const {
  const int16_t owner = _owners[IndexOf(cell)];
  return owner < 0 ? std::nullopt : std::optional<size_t>(owner);
}

/// How little the ground suits a place; none when it doesn't at all.
std::optional<float> Land::Judge(const Site& site, int32_t kind) const {
  // Asks for a ring of one cell around the place within the map, which also keeps the corners read
  // below in range.
  if (!_ground.IsInside(site.anchor + Point{-1, -1}) || !_ground.IsInside(site.anchor + Point{SITE, SITE})) return {};
  for (const Site& other : _sites) {
    if (Spacing(other.anchor, site.anchor) < SITE_SPACING) return {};
  }
  const bool isHarbour = kind == KeyPoint::TYPE_HARBOR;
  float toil = 0;
  for (int y = -1; y <= SITE + 1; ++y) {
    for (int x = -1; x <= SITE + 1; ++x) {
      const uint8_t type = _ground.At(site.anchor.x + x, site.anchor.y + y);
      const bool isWater = TerrainType::IsWater(type), isBeside = std::min(x, y) < 0 || std::max(x, y) > SITE;
      const int inland = isHarbour ? Inland(site.water, {x, y}) : SITE;
      // Beyond the shore of a harbour there must be sea all along. Inside a place water rules the
      // spot out, except that a harbour accepts sea there, at a price. Water beside it does no
      // harm.
      if (inland < 0 && type != TerrainType::SEA) return {};
      if (inland > 0 && !isBeside && isWater && (!isHarbour || type == TerrainType::RIVER)) return {};
      // Each corner that has to change between land and water costs 2. Dry ground costs a quarter
      // of its extra toil, so hills add 0.25 and mountains 1.5, also in the ring around the place.
      if (!isBeside && isWater != (inland == 0)) toil += 2;
      if (!isWater) toil += (Ground::ToilOf(type) - 1) / 4;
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
    // The middle of the character in cells, less half a place, since an anchor is a low corner.
    // Character 3 at a scale of 10 has its middle at 35.
    return (static_cast<float>(character) + 0.5f) * static_cast<float>(scale) - SITE / 2.0f + aside;
  };
  const float wantedX = find(place.at.x, 1), wantedY = find(place.at.y, 2);
  const bool isHarbour = place.kind == KeyPoint::TYPE_HARBOR;
  // The search goes this far each way from the wanted spot: 8 cells at a scale of 10.
  const int reach = scale / 2 + 3, left = static_cast<int>(wantedX), down = static_cast<int>(wantedY);
  std::optional<Site> best;
  float least = FAR;
  for (int y = down - reach; y <= down + reach; ++y) {
    for (int x = left - reach; x <= left + reach; ++x) {
      const float away = std::hypot(static_cast<float>(x) - wantedX, static_cast<float>(y) - wantedY);
      for (const Side water : {Side::NORTH, Side::EAST, Side::SOUTH, Side::WEST}) {
        // The side of the water means nothing to other places, so they are tried with just one.
        if (!isHarbour && water != Side::NORTH) continue;
        const Site site = {{x, y}, water};
        const std::optional<float> toil = Judge(site, place.kind);
        // Distance counts squared against the ground: being 2 cells off costs 4, as much as two
        // corners between land and water. Among equals the first one found stays.
        if (!toil || *toil + away * away >= least) continue;
        least = *toil + away * away;
        best = site;
      }
    }
  }
  // The lines below read `best`, so `Fail` must not return.
  if (!best) {
    _sketch.Fail(place.line, fmt::format("there is no {} for {} near {},{}", isHarbour ? "coast" : "room",
                                         place.name.In("en"), place.at.x, place.at.y));
  }
  const auto number = static_cast<int16_t>(_sites.size());
  _sites.push_back(*best);
  // Levels one more corner than cells each way, and enters only the cells in `_siteOf`.
  for (int y = 0; y <= SITE; ++y) {
    for (int x = 0; x <= SITE; ++x) {
      const bool isWater = isHarbour && Inland(best->water, {x, y}) == 0;
      _ground.At(best->anchor.x + x, best->anchor.y + y) = isWater ? TerrainType::SEA : TerrainType::OPEN;
      if (x < SITE && y < SITE) _siteOf[IndexOf(best->anchor + Point{x, y})] = number;
    }
  }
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
    // Left over from before a cheaper way was found.
    if (effort > efforts[at]) continue;
    const Point here = {static_cast<int>(at % _cells), static_cast<int>(at / _cells)};
    for (const Point& way : AROUND) {
      const Point there = here + way;
      if (!_ground.IsInside(there)) continue;
      const size_t next = IndexOf(there);
      // Noise makes some cells easier and others harder, which keeps borders from running straight
      // over even ground.
      const float chance = 0.6f + 0.8f * Waves(there.x / 6.0f, there.y / 6.0f, BORDERS);
      const float total = effort + Distance({0, 0}, way) * _ground.Toil(there) * chance;
      if (total >= efforts[next]) continue;
      efforts[next] = total;
      _owners[next] = _owners[at];
      queue.push({total, next});
    }
  }
  // Open sea loses its owner only after the spreading, so territories can still reach islands
  // across it.
  for (int y = 0; y < _cells; ++y) {
    for (int x = 0; x < _cells; ++x) {
      if (std::ranges::count(_ground.CornersOf({x, y}), TerrainType::SEA) == 4) _owners[IndexOf({x, y})] = -1;
    }
  }
}

bool Land::IsInOtherTown(const Point& cell, size_t from, size_t to) const {
  const int16_t site = _siteOf[IndexOf(cell)];
  return site >= 0 && site != static_cast<int16_t>(from) && site != static_cast<int16_t>(to);
}

// Looks for a straight bridge from a dry cell. The result has the cells over the river and, last,
// the one where the road lands; it is empty if no bridge fits. With open, river and open ground at
// successive pairs of corners, it has two bridge cells and the landing.
std::vector<Point> Land::Cross(const Point& bank, const Point& direction) const {
  constexpr size_t LONGEST = 6;
  std::vector<Point> bridge;
  const bool isEastOrWest = direction.x != 0, isForward = direction.x + direction.y > 0;
  for (Point cell = bank + direction; _ground.IsInside(cell) && bridge.size() < LONGEST; cell = cell + direction) {
    const Corners corners = _ground.CornersOf(cell);
    // The two corners on a side of the cell, if they are the same.
    const auto side = [&](bool isLow) {
      // Going east or west, the low side has the corners 0 and 2 and the high side 1 and 3.
      // Otherwise they are 0 and 1, and 2 and 3.
      const uint8_t one = corners[isLow ? 0 : 3], other = corners[isLow == isEastOrWest ? 2 : 1];
      return one == other ? one : uint8_t(0);
    };
    const uint8_t near = side(isForward), far = side(!isForward);
    // The first cell must begin on open ground, each later one on the river. The far side of the
    // first cell must be river too, so a bridge has at least two cells before the landing.
    if (near != (bridge.empty() ? TerrainType::OPEN : TerrainType::RIVER)) return {};
    if (far != TerrainType::RIVER && (bridge.empty() || far != TerrainType::OPEN)) return {};
    bridge.push_back(cell);
    if (far == TerrainType::OPEN) {
      bridge.push_back(cell + direction);
      return _ground.IsDry(bridge.back()) ? bridge : std::vector<Point>();
    }
  }
  return {};
}

/// The easiest way for a road; existing ones are used where they help.
std::vector<Point> Land::FindRoad(size_t from, size_t to) const {
  // `ON_ROAD` has to remain the cheapest rate per cell, because the guess in `left` uses it; a
  // cheaper step could make the search end with a worse road.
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
    // The small margin keeps rounding from discarding an entry that is still valid.
    if (guess > efforts[at] + left(here) + 0.001f) continue;
    for (int way = 0; way < 8; ++way) {
      const Point there = here + AROUND[way];
      if (!_ground.IsInside(there)) continue;
      if (_ground.CanStep(here, there)) {
        float toil = _ground.Toil(there) + 1.2f * Waves(there.x / 2.5f, there.y / 2.5f, BENDS);
        if (_hasRoad[IndexOf(there)]) toil = ON_ROAD;
        // Comes after the check for a road, so that going through another town stays dear even
        // where a road exists.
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
  // Goes back from the end; the start has no cell before it and stops the loop. A bridge already
  // contains its landing, so it stands in for the cell itself and goes in backwards, like the
  // rest, until the final reversal.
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
    // A road gets onto wet cells only by a bridge, and bridges are straight, so the cell before
    // tells the direction: the same row means east or west. The first cell is the middle of a
    // place, so a wet one has a cell before it.
    if (!_ground.IsDry(cell)) _bridges[IndexOf(cell)] = cells[i - 1].y == cell.y;
    // Roads make their way through mountains and marshes.
    for (int corner = 0; corner < 4; ++corner) {
      uint8_t& type = _ground.At(cell.x + corner % 2, cell.y + corner / 2);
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
      // Looking only at the higher neighbours covers each border once. The smaller index goes
      // first, so that a pair has one form in the set.
      for (const Point& way : {Point{1, 0}, {0, 1}}) {
        const Point next = Point{x, y} + way;
        const auto other = _ground.IsInside(next) ? OwnerOf(next) : std::nullopt;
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
  // The nearest pairs come first, so that longer links can be measured against the roads that
  // already exist.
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
        // Lengths are counted in cells, with both ends.
        const float total = way + static_cast<float>(road.cells.size());
        if (total < ways[next]) queue.push({ways[next] = total, next});
      }
    }
    return FAR;
  };
  for (const auto& [from, to] : pairs) {
    const float known = measure(from, to);
    // Spares the search where the known way is short even against the straight line: for places 20
    // apart, a way of 28 is below 30.
    if (known < DETOUR * apart(std::pair(from, to))) continue;
    std::vector<Point> cells = FindRoad(from, to);
    // The same test against the road that was really found. A known way of 36 rules out a new road
    // of 25 cells, as 36 is below 37.5, but not one of 22.
    if (cells.empty() || known < DETOUR * static_cast<float>(cells.size())) continue;
    const bool isThroughTown = std::ranges::any_of(
        cells, [&, from = from, to = to](const Point& cell) { return IsInOtherTown(cell, from, to); });
    // A road through a third town is built only if the two had no connection before.
    if (!isThroughTown || known == FAR) Build(from, to, std::move(cells));
  }
  // Roads that the sketch asks for skip these tests. Coming last, they can make use of the others.
  for (const auto& [from, to] : _sketch.roads) {
    std::vector<Point> cells = FindRoad(from, to);
    if (!cells.empty()) Build(from, to, std::move(cells));
  }
}

// Gives each cell a model and its index within that model. Places and bridges go first; blocks and
// single models then take only cells that are still free.
std::vector<std::pair<uint8_t, uint8_t>> Land::LayTiles() const {
  const Tiles& tiles = Tiles::All();
  std::vector<std::pair<uint8_t, uint8_t>> cells(_owners.size());  // no model has the id 0
  const auto lay = [&](const Point& anchor, uint8_t model, int size) {
    // Cells of a model count along x first: with a size of 2, index 3 is the one at 1,1.
    for (uint8_t i = 0; i < size * size; ++i) cells[IndexOf(anchor + Point{i % size, i / size})] = {model, i};
  };
  for (size_t i = 0; i < _sites.size(); ++i) {
    lay(_sites[i].anchor, tiles.FindSite(_sketch.places[i].kind, _sites[i].water), SITE);
  }
  for (const auto& [cell, isEastward] : _bridges) {
    const Point at = {static_cast<int>(cell % _cells), static_cast<int>(cell / _cells)};
    const Corners corners = _ground.CornersOf(at);
    // Corner 0 has the lowest coordinates, so the beginning is the west or south end, whichever
    // way the road was built.
    const Tiles::Bridge part = corners[0] != TerrainType::RIVER   ? Tiles::Bridge::BEGIN
                               : corners[3] != TerrainType::RIVER ? Tiles::Bridge::END
                                                                  : Tiles::Bridge::MIDDLE;
    lay(at, tiles.FindBridge(isEastward, part), 1);
  }
  // Wide country takes few large models.
  for (const int size : Tiles::BLOCKS) {
    for (int y = 0; y + size <= _cells; ++y) {
      for (int x = 0; x + size <= _cells; ++x) {
        const uint8_t model = tiles.FindBlock(_ground.At(x, y), size);
        bool isFree = model != 0;
        // A block needs the same ground at all its corners, including the outer edge, and no cell
        // already taken.
        for (int i = 0; isFree && i < (size + 1) * (size + 1); ++i) {
          isFree = _ground.At(x + i % (size + 1), y + i / (size + 1)) == _ground.At(x, y);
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
      // Depends on the last `Smooth`, which fits the corners to the models there are. The chance
      // picks among the models for the same corners.
      lay({x, y}, tiles.Find(_ground.CornersOf({x, y}), static_cast<uint32_t>(Chance(x, y, TILES) * 1000)), 1);
    }
  }
  return cells;
}

}  // namespace pack
