/*
 * Grows the corner grid of a map from a coarse sketch and answers how easily its cells can be
 * crossed. The constructor shapes the country first, then draws the rivers over it and puts hills
 * around the mountains. `Smooth` is left to the caller, who has to run it again after changing
 * corners through `At`, so that each pattern of four corners can get a model. Movement is judged
 * per cell, but ground is stored per corner, with one more corner than cells along each side.
 */
#include "pack/maps/ground.hpp"

#include <algorithm>

#include "base/noise.hpp"
#include "battlefield/map/data/TerrainType.hpp"

namespace pack {

using namespace base::noise;

namespace {

using kx::path::TerrainType;

// Indexed by terrain type, with open ground as the measure of 1. A type that isn't set here costs
// 0, so a new one needs its own entry.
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

/// What the characters around a place in the sketch have most of.
uint8_t Sample(const Sketch& sketch, float x, float y) {
  // Weighs the four characters whose centres surround the place by their closeness. At x = 2.0 the
  // centres 1.5 and 2.5 are equally near, so columns 1 and 2 count half each. Clamping lets the
  // outermost characters reach beyond the sketch.
  const float left = std::floor(x - 0.5f), down = std::floor(y - 0.5f);
  float weights[16] = {};
  for (int i = 0; i < 4; ++i) {
    const float right = left + static_cast<float>(i % 2), up = down + static_cast<float>(i / 2);
    const float weight = (1 - std::abs(x - 0.5f - right)) * (1 - std::abs(y - 0.5f - up));
    const int last = sketch.side - 1, column = std::clamp(static_cast<int>(right), 0, last);
    weights[sketch.ground[column + std::clamp(static_cast<int>(up), 0, last) * sketch.side]] += weight;
  }
  // In a tie the lower type number wins, because the first maximum is taken.
  return static_cast<uint8_t>(std::ranges::max_element(weights) - weights);
}

}  // namespace

Ground::Ground(const Sketch& sketch) : _cells(sketch.cells), _corners((_cells + 1) * (_cells + 1)) {
  Shape(sketch);
  for (const auto& river : sketch.rivers) Flow(river, static_cast<float>(sketch.Scale()));
  RaiseFoothills();
}

Corners Ground::CornersOf(const Point& cell) const {
  // A corner's index is its step in x plus twice its step in y; 0 and 3 lie diagonally opposite.
  // `Land` relies on this order for bridges.
  return {At(cell.x, cell.y), At(cell.x + 1, cell.y), At(cell.x, cell.y + 1), At(cell.x + 1, cell.y + 1)};
}

/// Turns the sketch's characters into country: their borders wander, and there are copses and clearings.
void Ground::Shape(const Sketch& sketch) {
  const float scale = static_cast<float>(sketch.Scale());
  // Adds a slow, wide swing that grows with the scale and a fast one that doesn't. At a scale of 4
  // the wide noise has a period of 11 cells and a factor of 7.4. Subtracting a half lets both push
  // either way.
  const auto wander = [&](float x, float y, uint32_t seed) {
    const float wide = 3 + 2 * scale, narrow = 2.3f;
    return (1 + 1.6f * scale) * (Rough(x / wide, y / wide, seed, 2) - 0.5f) +
           3 * (Waves(x / narrow, y / narrow, seed + 10) - 0.5f);
  };
  for (int row = 0; row <= _cells; ++row) {
    for (int column = 0; column <= _cells; ++column) {
      const float x = static_cast<float>(column), y = static_cast<float>(row);
      uint8_t type = Sample(sketch, (x + wander(x, y, WANDER_X)) / scale, (y + wander(x, y, WANDER_Y)) / scale);
      if (type == TerrainType::OPEN && Rough(x / 4, y / 4, COPSES, 2) > 0.74f) {
        type = TerrainType::FOREST;
      } else if (type == TerrainType::FOREST && Rough(x / 4, y / 4, CLEARINGS, 2) > 0.76f) {
        type = TerrainType::OPEN;
      }
      At(column, row) = type;
    }
  }
}

/// A river winds from point to point, and ends in the sea or in another one.
void Ground::Flow(const Sketch::River& river, float scale) {
  const float reach = 3 + 2.5f * scale, period = 4 + 2.5f * scale;
  std::vector<Point> course;
  for (size_t i = 1; i < river.course.size(); ++i) {
    const Point &from = river.course[i - 1], &to = river.course[i];
    // About four samples for each cell of length, so that the course hardly skips a corner: 3
    // characters at a scale of 4 make 49 steps.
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
  const auto isWater = [&](const Point& at) { return HasCorner(at) && TerrainType::IsWater(At(at.x, at.y)); };
  // It may begin where another one ends.
  const auto begin = std::ranges::find_if_not(course, isWater), end = std::find_if(begin, course.end(), isWater);
  for (auto at = begin; at != end; ++at) {
    for (const Point& way : {Point{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
      const Point corner = *at + way;
      // A wide river takes a square of four corners at each point, a narrow one just the point.
      // Sea stays sea.
      if ((river.isWide || way == Point{}) && HasCorner(corner) && At(corner.x, corner.y) != TerrainType::SEA) {
        At(corner.x, corner.y) = TerrainType::RIVER;
      }
    }
  }
}

void Ground::RaiseFoothills() {
  const std::vector<uint8_t> before = _corners;
  for (int y = 0; y <= _cells; ++y) {
    for (int x = 0; x <= _cells; ++x) {
      if (before[x + y * (_cells + 1)] != TerrainType::MOUNTAINS) continue;
      for (const Point& way : AROUND) {
        const Point at = Point{x, y} + way;
        if (!HasCorner(at)) continue;
        uint8_t& type = At(at.x, at.y);
        // Mountains and water keep their type, so a mountain may still stand directly at a river.
        if (type != TerrainType::MOUNTAINS && !TerrainType::IsWater(type)) type = TerrainType::HILLS;
      }
    }
  }
}

void Ground::Smooth() {
  // A change also touches the neighbouring cells, including ones already passed, so passes go on
  // until one changes nothing.
  for (bool isChanged = true; isChanged;) {
    isChanged = false;
    for (int y = 0; y < _cells; ++y) {
      for (int x = 0; x < _cells; ++x) isChanged |= Mend({x, y});
    }
  }
}

/// Each change leads to ground that gets along with more, so this comes to an end.
bool Ground::Mend(const Point& cell) {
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
  // The order sets what gives way first: mountains sink to hills, then everything dry beside water
  // opens up, and only then do forest, marsh and hills go. A mountain by a river thus takes two
  // calls, to hills and then to open ground, unless a model fits in between.
  if (has(TerrainType::MOUNTAINS)) return turn(is(TerrainType::MOUNTAINS), TerrainType::HILLS);
  if (has(TerrainType::SEA) || has(TerrainType::RIVER)) {
    return turn([](uint8_t corner) { return !TerrainType::IsWater(corner); }, TerrainType::OPEN);
  }
  // Stops at the first kind that was there, so that the next pass can check whether this was
  // enough.
  return turn(is(TerrainType::FOREST), TerrainType::OPEN) || turn(is(TerrainType::MARSH), TerrainType::OPEN) ||
         turn(is(TerrainType::HILLS), TerrainType::OPEN);
}

float Ground::ToilOf(uint8_t type) { return TOILS[type]; }

float Ground::Toil(const Point& cell) const {
  float toil = 0;
  for (const uint8_t corner : CornersOf(cell)) toil += TOILS[corner];
  // The mean of the corners: two of hills and two open ones give (2 + 2 + 1 + 1) / 4 = 1.5.
  return toil / 4;
}

bool Ground::IsDry(const Point& cell) const {
  // One wet corner is allowed; two make a cell wet.
  return IsInside(cell) && std::ranges::count_if(CornersOf(cell), TerrainType::IsWater) <= 1;
}

bool Ground::CanStep(const Point& from, const Point& to) const {
  if (!IsDry(to)) return false;
  // The larger coordinates give the first corner that both cells share. From 2,3 to 3,3 the common
  // side has the corners 3,3 and 3,4, and one dry corner of the two is enough. A diagonal step has
  // only a single common corner, which must be dry.
  const int x = std::max(from.x, to.x), y = std::max(from.y, to.y);
  const auto isWet = [&](int column, int row) { return TerrainType::IsWater(At(column, row)); };
  if (from.x == to.x) return !isWet(x, y) || !isWet(x + 1, y);
  if (from.y == to.y) return !isWet(x, y) || !isWet(x, y + 1);
  return !isWet(x, y);
}

}  // namespace pack
