/*
 * Seeks ways on two levels, so that a long way needn't be searched square by square over the whole
 * map. The constructor splits the grid's cells into regions of connected squares and gives regions
 * that reach each other a common land number. Find compares these numbers first, then has
 * FindChain look for a chain of regions, and again for a chain of squares in the cells around it.
 * Straighten finally drops the turns that aren't needed. Regions, lands and toils are written only
 * during construction; the searches keep their state in local variables.
 */
#include "battlefield/map/data/WayFinder.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <queue>

#include "base/numbers.hpp"

namespace kx::path {
namespace {

// Infinity swallows what is added to it, so one closed square makes a whole sum infinite, and a
// comparison is enough to tell.
constexpr float NEVER = std::numeric_limits<float>::infinity();
constexpr float SQUARE = TerrainGrid::SQUARE;
constexpr int32_t IN_CELL = TerrainGrid::SQUARES_IN_CELL;
constexpr float CELL = SQUARE * IN_CELL;
constexpr uint32_t NONE = UINT32_MAX;
constexpr float DIAGONAL = 1.4142f;  ///< from a corner of a square to the other

struct Step {
  int32_t x, y;
};
// Each step is a quarter turn from the one before. Entries i and (i + 1) % 4 thus add up to a
// diagonal, 0 and 1 to {1, 1}, which ForEachBeside and FindSquares rely on.
constexpr std::array<Step, 4> STRAIGHT = {{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}};

/// The quickest chain of numbers below `count` from one to another; empty when there is none. `left(number)` guesses
/// how far it still is, `expand(number, reach)` calls `reach(next, toil)` for every neighbour.
template <class Left, class Expand>
std::vector<uint32_t> FindChain(size_t count, uint32_t from, uint32_t to, Left left, Expand expand) {
  struct Node {
    float toil = NEVER;
    uint32_t before = NONE;
    bool isDone = false;
  };
  // One node for each possible number, so a search costs memory by `count` and not by the length
  // of the way. That is why FindSquares numbers only the squares near the regions.
  std::vector<Node> nodes(count);
  using Guess = std::pair<float, uint32_t>;
  // A priority queue puts the largest on top; comparing the other way round brings up the smallest
  // guess.
  const auto isLater = [](const Guess& one, const Guess& other) { return one.first > other.first; };
  std::priority_queue<Guess, std::vector<Guess>, decltype(isLater)> queue(isLater);
  nodes[from].toil = 0;
  queue.push({left(from), from});
  // It ends when the target is taken from the queue, not when it is first reached, since a quicker
  // chain to it may still be waiting.
  while (!queue.empty() && !nodes[to].isDone) {
    const uint32_t here = queue.top().second;
    queue.pop();
    // Roads are quicker than any guess, but looking at places again would take much longer than it saves.
    if (std::exchange(nodes[here].isDone, true)) continue;
    expand(here, [&](uint32_t next, float toil) {
      const float total = nodes[here].toil + toil;
      // An infinite total stops here as well, because it is not below the infinity that a fresh
      // node starts with.
      if (nodes[next].isDone || total >= nodes[next].toil) return;
      nodes[next] = {total, here, false};
      // An older entry for the same number stays in the queue. It comes up later than this one and
      // is then skipped as done.
      queue.push({total + left(next), next});
    });
  }
  std::vector<uint32_t> chain;
  // Still infinite means that the queue ran dry before the target was reached. When `from` is
  // `to`, the chain is that one number.
  if (nodes[to].toil == NEVER) return chain;
  for (uint32_t at = to; at != NONE; at = nodes[at].before) chain.push_back(at);
  std::ranges::reverse(chain);
  return chain;
}

/// What it takes to cross a part of a cell.
class Crossing {
 public:
  void Add(float toil) {
    _sum += toil;
    _least = std::min(_least, toil);
    ++_count;
  }
  bool IsOpen() const { return _sum < NEVER; }
  /// Between the mean and the least, since one takes the road where there is one.
  float Toil() const { return (_sum / static_cast<float>(_count) + _least) / 2; }

 private:
  // Three squares of toil 1 and one of 0.5 have a mean of 0.875 and a least of 0.5, which makes a
  // toil of 0.6875.
  float _sum = 0, _least = NEVER;
  // Toil() divides by it, so at least one square has to be added before.
  int32_t _count = 0;
};

/// The way over squares in eight directions, where there is nothing in between.
float Guess(int32_t x, int32_t y) {
  // For 5 to the right and 2 up it is 5 + 0.4142 * 2 = 5.83: two diagonal steps and three straight
  // ones.
  const int32_t right = std::abs(x), up = std::abs(y);
  return static_cast<float>(std::max(right, up)) + (DIAGONAL - 1) * static_cast<float>(std::min(right, up));
}

/// How much longer a place seems to take than it does.
float Dread(const Vec2& place, std::span<const Peril> perils) {
  // Overlapping perils don't add up: a place in two of them counts four times as much, just like a
  // place in one.
  constexpr float PERILOUS = 4;
  return std::ranges::any_of(perils, [&](const Peril& peril) { return peril.IsOnWay(place, place); }) ? PERILOUS : 1;
}

/// Whether the straight way between two safe places leads through a peril, and not only along its edge.
bool CutsThrough(const Vec2& from, const Vec2& to, const Peril& peril) {
  // With a radius of 100, a line that passes 95 from the middle is let through and one that passes
  // at 80 is not. If an end lies within the core itself, the peril is no objection, or a way that
  // has to start or end there could not be straightened.
  constexpr float CORE = 0.9f;
  return peril.IsOnWay(from, to, CORE) && !peril.IsOnWay(from, from, CORE) && !peril.IsOnWay(to, to, CORE);
}

}  // namespace

bool Peril::IsOnWay(const Vec2& from, const Vec2& to, float share) const {
  const Vec2 way = {to.x - from.x, to.y - from.y}, aside = {middle.x - from.x, middle.y - from.y};
  const float length = way.x * way.x + way.y * way.y;
  // The share of the way at which it comes closest to the middle; `length` is squared, as the
  // projection needs it. From (0, 0) to (10, 0) with the middle at (4, 3) it is 40 / 100 = 0.4,
  // and the distance 3. A way without length would divide by zero, so its start is taken, which
  // lets callers test a single place.
  const float nearest = length > 0 ? std::clamp((way.x * aside.x + way.y * aside.y) / length, 0.0f, 1.0f) : 0;
  return std::hypot(aside.x - way.x * nearest, aside.y - way.y * nearest) < radius * share;
}

WayFinder::WayFinder(std::shared_ptr<const TerrainGrid> grid, const Speeds& speeds)
    : _grid(std::move(grid)),
      _side(_grid->Side() / IN_CELL),
      _parts(static_cast<size_t>(_grid->Side()) * _grid->Side()) {
  // A speed of 2 becomes a toil of 0.5; zero and negative speeds close the ground.
  std::ranges::transform(speeds, _toils.begin(), [](float speed) { return speed > 0 ? 1 / speed : NEVER; });
  // This has to follow the transform, so that the outside stays closed whatever the speeds say of
  // it.
  _toils[TerrainType::OUTSIDE] = NEVER;
  for (size_t cell = 0; cell < static_cast<size_t>(_side) * _side; ++cell) AddRegions(cell);
  // Lands spread over the borders of cells, so the regions of all cells must be there first.
  for (uint32_t region = 0; region < _regions.size(); ++region) NameLand(region);
}

WayFinder::Square WayFinder::SquareOf(const Vec2& place) {
  // Rounding down matters left of and below the map: half a square before the edge gives -1, which
  // RegionOf turns away, where cutting off the fraction would give square 0.
  return {base::ToInt(std::floor(place.x / SQUARE)), base::ToInt(std::floor(place.y / SQUARE))};
}

Vec2 WayFinder::MiddleOf(const Square& square) {
  return {(static_cast<float>(square.x) + 0.5f) * SQUARE, (static_cast<float>(square.y) + 0.5f) * SQUARE};
}

size_t WayFinder::IndexOf(const Square& square) const {
  return static_cast<size_t>(square.y) * _grid->Side() + square.x;
}

size_t WayFinder::CellOf(const Square& square) const {
  return static_cast<size_t>(square.y / IN_CELL) * _side + square.x / IN_CELL;
}

uint32_t WayFinder::RegionOf(const Square& square) const {
  const int32_t side = _grid->Side();
  // ForEachBeside asks for squares beyond the edge of the map and counts on NONE. The check also
  // has to come before the two lookups, which take only squares on the map.
  if (square.x < 0 || square.y < 0 || square.x >= side || square.y >= side) return NONE;
  const uint8_t part = _parts[IndexOf(square)];
  // Parts count from 1, so part 3 of a cell whose first region is 40 is region 42.
  return part == 0 ? NONE : _first[CellOf(square)] + part - 1;
}

float WayFinder::Toil(const Vec2& from, const Vec2& to) const {
  float toil = 0;
  const bool isOpen = _grid->IsEachOnLine(from, to, [&](uint8_t type, float length) {
    // The callback returns false as soon as the sum is infinite, as nothing further along could
    // open the way again.
    toil += _toils[type] * length;
    return toil < NEVER;
  });
  return isOpen ? toil : NEVER;
}

/// Finds the regions of a cell.
void WayFinder::AddRegions(size_t cell) {
  // Pushed even if the cell turns out to have no open square, because RegionOf looks it up by the
  // cell's number. Such a cell's parts all stay 0, so its entry isn't used.
  _first.push_back(static_cast<uint32_t>(_regions.size()));
  const Square corner = {static_cast<int32_t>(cell) % _side * IN_CELL, static_cast<int32_t>(cell) / _side * IN_CELL};
  const auto part = [&](const Square& square) -> uint8_t& { return _parts[IndexOf(square)]; };
  // Most cells are open everywhere.
  Crossing whole;
  for (int32_t i = 0; i < IN_CELL * IN_CELL; ++i) whole.Add(Toil({corner.x + i % IN_CELL, corner.y + i / IN_CELL}));
  if (whole.IsOpen()) {
    for (int32_t row = 0; row < IN_CELL; ++row) std::fill_n(&part({corner.x, corner.y + row}), IN_CELL, 1);
    // Being whole, it may be linked to whole neighbours without a look at the squares on the
    // border, and diagonally too.
    _regions.push_back({static_cast<uint32_t>(cell), whole.Toil(), true});
    return;
  }
  std::vector<Square> waiting;
  uint8_t number = 0;
  for (int32_t i = 0; i < IN_CELL * IN_CELL; ++i) {
    const Square first = {corner.x + i % IN_CELL, corner.y + i / IN_CELL};
    if (part(first) != 0 || Toil(first) == NEVER) continue;
    Crossing crossing;
    // Squares are marked when they are put in the list, not when they are taken out. Otherwise one
    // with two neighbours could be listed twice and counted twice in the crossing.
    part(first) = ++number;
    for (waiting = {first}; !waiting.empty();) {
      const Square here = waiting.back();
      waiting.pop_back();
      crossing.Add(Toil(here));
      // Squares that touch only at a corner end up in different regions. This agrees with
      // FindSquares, which doesn't squeeze between two closed corners.
      for (const Step& way : STRAIGHT) {
        const Square next = {here.x + way.x, here.y + way.y};
        const int32_t right = next.x - corner.x, up = next.y - corner.y;
        // Stays within the cell even if the ground goes on beyond it; ForEachBeside makes the
        // links across borders.
        if (std::min(right, up) < 0 || std::max(right, up) >= IN_CELL) continue;
        if (part(next) != 0 || Toil(next) == NEVER) continue;
        part(next) = number;
        waiting.push_back(next);
      }
    }
    _regions.push_back({static_cast<uint32_t>(cell), crossing.Toil()});
  }
}

/// Gives the region's number to all that one gets to from it, unless it has one already.
void WayFinder::NameLand(uint32_t region) {
  if (_regions[region].land != NONE) return;
  // The constructor goes through the regions upwards, so a land bears the number of its lowest
  // region.
  _regions[region].land = region;
  for (std::vector<uint32_t> waiting = {region}; !waiting.empty();) {
    const uint32_t here = waiting.back();
    waiting.pop_back();
    ForEachBeside(here, [&](uint32_t next, float) {
      // Links work both ways, so a neighbour has either no number yet or this very one. Only the
      // former still has to be spread from.
      if (std::exchange(_regions[next].land, region) == NONE) waiting.push_back(next);
    });
  }
}

WayFinder::Square WayFinder::PlaceOf(uint32_t region) const {
  const auto cell = static_cast<int32_t>(_regions[region].cell);
  return {cell % _side, cell / _side};
}

Vec2 WayFinder::MiddleOf(uint32_t region) const {
  const Square cell = PlaceOf(region);
  // The middle of the whole cell, even for a region that fills a corner of it. Perils are
  // therefore weighed only roughly on this level.
  return {(static_cast<float>(cell.x) + 0.5f) * CELL, (static_cast<float>(cell.y) + 0.5f) * CELL};
}

/// Those that matter to a way through these regions and around them.
std::vector<Peril> WayFinder::PerilsNear(const std::vector<uint32_t>& regions, std::span<const Peril> perils) const {
  std::vector<Peril> near;
  std::ranges::copy_if(perils, std::back_inserter(near), [&](const Peril& peril) {
    // FindSquares also looks at the cells around a region's own. Their far corners are 1.5 cells
    // off in both directions, some 2.12 cells from the middle, so a margin of 3 leaves out no
    // peril that touches them.
    const Peril around{peril.middle, peril.radius + 3 * CELL};
    return std::ranges::any_of(regions,
                               [&](uint32_t region) { return around.IsOnWay(MiddleOf(region), MiddleOf(region)); });
  });
  return near;
}

/// Calls `reach(next, toil)` for the regions that one gets to from here.
template <class Reach>
void WayFinder::ForEachBeside(uint32_t region, const Reach& reach) const {
  const Square cell = PlaceOf(region);
  const auto reachFrom = [&](uint32_t next, float length) {
    // Half the way lies in each region: toils of 1 and 0.5 make 0.75 for a straight step and 1.06
    // for a diagonal one.
    reach(next, (_regions[region].toil + _regions[next].toil) / 2 * length);
  };
  const auto findWhole = [&](int32_t right, int32_t up) {
    // One square, the cell's lowest corner, is enough to ask about, since in a whole cell they all
    // belong to the same region.
    const uint32_t beside = RegionOf({(cell.x + right) * IN_CELL, (cell.y + up) * IN_CELL});
    return beside != NONE && _regions[beside].isWhole ? beside : NONE;
  };
  std::array<uint32_t, STRAIGHT.size()> wholes;
  for (size_t i = 0; i < STRAIGHT.size(); ++i) {
    wholes[i] = _regions[region].isWhole ? findWhole(STRAIGHT[i].x, STRAIGHT[i].y) : NONE;
    if (wholes[i] != NONE) {
      reachFrom(wholes[i], 1);
      continue;
    }
    // A neighbour is reported once for each open pair of squares on the border. Both users bear
    // that: FindChain drops a total that is no better, and NameLand a region that has its number.
    for (int32_t along = 0; along < IN_CELL; ++along) {
      // Two squares on both sides of the border.
      const auto inside = [&](int32_t way) { return way > 0 ? IN_CELL - 1 : way < 0 ? 0 : along; };
      const Square here = {cell.x * IN_CELL + inside(STRAIGHT[i].x), cell.y * IN_CELL + inside(STRAIGHT[i].y)};
      if (RegionOf(here) != region) continue;
      const uint32_t next = RegionOf({here.x + STRAIGHT[i].x, here.y + STRAIGHT[i].y});
      if (next != NONE) reachFrom(next, 1);
    }
  }
  for (size_t i = 0; i < STRAIGHT.size(); ++i) {
    const size_t other = (i + 1) % STRAIGHT.size();
    // Diagonal links need all four cells around the corner to be whole. With a part missing,
    // regions alone don't tell whether the corner itself is open.
    if (wholes[i] == NONE || wholes[other] == NONE) continue;
    const uint32_t next = findWhole(STRAIGHT[i].x + STRAIGHT[other].x, STRAIGHT[i].y + STRAIGHT[other].y);
    if (next != NONE) reachFrom(next, DIAGONAL);
  }
}

std::vector<uint32_t> WayFinder::FindRegions(uint32_t from, uint32_t to, std::span<const Peril> perils) const {
  const Square end = PlaceOf(to);
  const auto left = [&](uint32_t region) {
    const Square here = PlaceOf(region);
    return Guess(here.x - end.x, here.y - end.y);
  };
  return FindChain(_regions.size(), from, to, left, [&](uint32_t region, const auto& reach) {
    // A peril that misses the middle of the cell has no effect here; FindSquares goes round it
    // later.
    ForEachBeside(region, [&](uint32_t next, float toil) { reach(next, toil * Dread(MiddleOf(next), perils)); });
  });
}

/// The exact way, in the cells of the regions and around them.
std::vector<WayFinder::Square> WayFinder::FindSquares(const Square& from, const Square& to,
                                                      const std::vector<uint32_t>& regions,
                                                      std::span<const Peril> perils) const {
  std::vector<uint32_t> blocks(static_cast<size_t>(_side) * _side, NONE);  // the cells' numbers among those looked at
  std::vector<Square> corners;
  for (const uint32_t region : regions) {
    const auto cell = static_cast<int32_t>(_regions[region].cell);
    for (int32_t i = 0; i < 9; ++i) {
      const Square near = {cell % _side + i % 3 - 1, cell / _side + i / 3 - 1};
      if (near.x < 0 || near.y < 0 || near.x >= _side || near.y >= _side) continue;
      uint32_t& block = blocks[static_cast<size_t>(near.y) * _side + near.x];
      // The surroundings of successive regions overlap. Numbering a cell twice would give its
      // squares two numbers each.
      if (block != NONE) continue;
      block = static_cast<uint32_t>(corners.size());
      corners.push_back({near.x * IN_CELL, near.y * IN_CELL});
    }
  }
  const auto numberOf = [&](const Square& square) {
    const uint32_t block = blocks[CellOf(square)];
    return block == NONE ? NONE : block * IN_CELL * IN_CELL + square.y % IN_CELL * IN_CELL + square.x % IN_CELL;
  };
  // The reverse of `numberOf`. Blocks follow each other without gaps, so block 2 begins at number
  // 2 * IN_CELL * IN_CELL.
  const auto squareOf = [&](uint32_t number) {
    const Square& corner = corners[number / (IN_CELL * IN_CELL)];
    const auto inside = static_cast<int32_t>(number % (IN_CELL * IN_CELL));
    return Square{corner.x + inside % IN_CELL, corner.y + inside / IN_CELL};
  };
  // What ground costs in the mean. With 1, marches take some 2% less time, but twice as long to find.
  constexpr float GROUND = 1.2f;
  const auto left = [&](uint32_t number) {
    const Square here = squareOf(number);
    return GROUND * Guess(here.x - to.x, here.y - to.y);
  };
  const auto expand = [&](uint32_t number, const auto& reach) {
    const Square here = squareOf(number);
    const auto go = [&](const Square& next, float toil) {
      // Ground of type OUTSIDE is sorted out here too, before `numberOf`, which takes only squares
      // on the map.
      if (toil == NEVER) return;
      const uint32_t there = numberOf(next);
      if (there != NONE) reach(there, toil * Dread(MiddleOf(next), perils));
    };
    std::array<float, STRAIGHT.size()> toils;
    for (size_t i = 0; i < STRAIGHT.size(); ++i) {
      const Square next = {here.x + STRAIGHT[i].x, here.y + STRAIGHT[i].y};
      // The toil is kept without dread, because below it only tells whether the two sides of a
      // corner are open.
      go(next, toils[i] = Toil(next));
    }
    for (size_t i = 0; i < STRAIGHT.size(); ++i) {
      const size_t other = (i + 1) % STRAIGHT.size();
      if (std::max(toils[i], toils[other]) == NEVER) continue;  // not between two corners
      const Square next = {here.x + STRAIGHT[i].x + STRAIGHT[other].x, here.y + STRAIGHT[i].y + STRAIGHT[other].y};
      go(next, Toil(next) * DIAGONAL);
    }
  };
  const size_t count = corners.size() * IN_CELL * IN_CELL;
  std::vector<Square> squares;
  // Both ends have numbers, as the chain of regions begins with the region of `from` and ends with
  // that of `to`.
  for (const uint32_t number : FindChain(count, numberOf(from), numberOf(to), left, expand)) {
    squares.push_back(squareOf(number));
  }
  return squares;
}

/// Leaves out turns as long as the straight way takes hardly longer.
std::vector<Vec2> WayFinder::Straighten(const std::vector<Vec2>& places, std::span<const Peril> perils) const {
  std::vector<float> toils = {0};  // from the beginning
  for (size_t i = 1; i < places.size(); ++i) toils.push_back(toils.back() + Toil(places[i - 1], places[i]));
  const auto isStraight = [&](size_t from, size_t to) {
    // If the turns between two places take 20, the straight way may take up to 20.7. One over
    // closed ground is infinite and fails.
    return Toil(places[from], places[to]) <= (toils[to] - toils[from]) * 1.03f + 0.1f &&
           std::ranges::none_of(perils,
                                [&](const Peril& peril) { return CutsThrough(places[from], places[to], peril); });
  };
  std::vector<Vec2> way;
  for (size_t at = 0, next = 0; at + 1 < places.size(); at = next) {
    next = at + 1;
    // Leaps get twice as long while they succeed and half as long when they fail, down to nothing.
    // If all is straight as far as at + 6 and not beyond, it tries +2, +4, +8, +6, +10, +8 and +7,
    // and stays at +6. The next place is taken without a test, so the outer loop moves on in any
    // case.
    for (size_t step = 1; step > 0;) {
      if (next + step < places.size() && isStraight(at, next + step)) {
        next += step;
        step *= 2;
      } else {
        step /= 2;
      }
    }
    way.push_back(places[next]);
  }
  return way;
}

bool WayFinder::AreApart(const Vec2& one, const Vec2& other) const {
  // Closed ground has no region. With either place on it the answer is false, though Find has no
  // way either.
  const uint32_t first = RegionOf(SquareOf(one)), last = RegionOf(SquareOf(other));
  return first != NONE && last != NONE && _regions[first].land != _regions[last].land;
}

std::vector<Vec2> WayFinder::Find(const Vec2& from, const Vec2& to, std::span<const Peril> perils) const {
  const Square start = SquareOf(from), end = SquareOf(to);
  const uint32_t first = RegionOf(start), last = RegionOf(end);
  // Without the comparison of lands, a search for a place out of reach would go through the whole
  // land of the start before giving up.
  if (first == NONE || last == NONE || _regions[first].land != _regions[last].land) return {};
  const std::vector<uint32_t> regions = FindRegions(first, last, perils);
  const std::vector<Peril> near = PerilsNear(regions, perils);
  const std::vector<Square> squares = FindSquares(start, end, regions, near);
  std::vector<Vec2> places = {from};
  // The middles of the first and last square are left out, since the exact positions stand for
  // them; otherwise the way could begin with a step back.
  for (size_t i = 1; i + 1 < squares.size(); ++i) places.push_back(MiddleOf(squares[i]));
  places.push_back(to);
  return Straighten(places, perils);
}

}  // namespace kx::path
