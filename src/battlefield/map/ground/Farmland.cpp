/*
 * Tells for a point on the map which field it lies in, how far the field's edge is and which way
 * the furrows run. Jittered grid points cut the land into districts; the nearest one owns the
 * point, and its angle and seed give the rows and fields. Everything follows from coordinates and
 * seeds, so only the latest nine districts and the verdict on the latest field are kept, which
 * pays off when successive points are neighbours.
 */
#include "battlefield/map/ground/Farmland.hpp"

#include <algorithm>

#include "base/noise.hpp"

namespace kx {

using namespace base::noise;
using engine::Vec2;

namespace {

constexpr float DISTRICT = 250, FIELD_DEPTH = 44;

float Along(Vec2 way, Vec2 direction) { return way.x * direction.x + way.y * direction.y; }

}  // namespace

void Farmland::FindDistricts(int32_t column, int32_t row) {
  if (column == _column && row == _row) return;
  _column = column;
  _row = row;
  for (int32_t i = 0; i < 9; ++i) {
    const int32_t x = column - 1 + i % 3, y = row - 1 + i / 3;
    // Each middle keeps between 0.15 and 0.85 of its cell, so no two of them can coincide.
    const Vec2 middle{static_cast<float>(x) + 0.15f + 0.7f * Chance(x, y, 51),
                      static_cast<float>(y) + 0.15f + 0.7f * Chance(x, y, 52)};
    const float angle = Chance(x, y, 53) * engine::Pi;
    _districts[i] = {middle * DISTRICT, {std::cos(angle), std::sin(angle)}, static_cast<uint32_t>(x * 977 + y * 31)};
  }
}

bool Farmland::IsTilled(Vec2 middle, float chance) {
  // Judged at the field's middle, so that all its points get the same answer.
  if (middle == _lastField) return _isLastTilled;
  _lastField = middle;
  const Landscape::Cover cover = _land.CoverAt(middle);
  const float unfit = cover.water + cover.marsh + cover.snow + cover.town + cover.forest + _land.UplandAt(middle);
  return _isLastTilled = unfit < 0.22f && _land.FarmingAt(middle) > 0.16f + 0.9f * chance * chance;
}

Farmland::Spot Farmland::At(Vec2 place) {
  FindDistricts(Floor(place.x / DISTRICT), Floor(place.y / DISTRICT));
  const District *own = &_districts[0], *next = own;
  float nearest = 1e12f, second = nearest;
  for (const District& district : _districts) {
    const Vec2 way = place - district.middle;
    const float distance = Along(way, way);
    if (distance < nearest) {
      next = std::exchange(own, &district);
      second = std::exchange(nearest, distance);
    } else if (distance < second) {
      next = &district;
      second = distance;
    }
  }

  const Vec2 way = place - own->middle, up{-own->along.y, own->along.x};
  const float v = Along(way, up) / FIELD_DEPTH;
  const int32_t row = Floor(v);
  const float width = 42 + 55 * Chance(row, 0, own->seed), shift = Chance(row, 1, own->seed);
  const float u = Along(way, own->along) / width + shift;
  const int32_t column = Floor(u);
  const Vec2 field{static_cast<float>(column) + 0.5f, static_cast<float>(row) + 0.5f};
  // Undoes the steps from place to u and v, which gives the same middle for every point of the
  // field.
  const Vec2 middle = own->middle + own->along * ((field.x - shift) * width) + up * (field.y * FIELD_DEPTH);
  if (!IsTilled(middle, Chance(column, row, own->seed + 1))) return {};

  const float toSide = (0.5f - std::abs(u - field.x)) * width, toRow = (0.5f - std::abs(v - field.y)) * FIELD_DEPTH;
  // Distance to the line halfway between both middles, from squared distances: 100 and 150 from
  // middles 250 apart give (22500 - 10000) / 500 = 25.
  const float toDistrict = (second - nearest) / (2 * (next->middle - own->middle).Length());
  const float toEdge = std::min({toSide, toRow, toDistrict}), crop = Chance(column, row, own->seed + 2);
  // Numbers the nearest line between rows, so both sides agree: v of 2.9 and 3.1 both give 3.
  const bool isHedgedRow = Chance(Floor(v + 0.5f), 2, own->seed) < 0.45f;
  return {.isTilled = true,
          .crop = crop,
          .toEdge = toEdge,
          .across = (column + row) % 3 == 0 ? u * width : v * FIELD_DEPTH,
          .hasHedge = toEdge == toDistrict || (toEdge == toRow && isHedgedRow)};
}

}  // namespace kx
