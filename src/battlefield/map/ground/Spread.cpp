/*
 * Fills, blurs and reads a square of 16-bit samples. Stamp and Soften work on the samples
 * themselves, At and SmoothAt mix the nearest ones for a place and scale them to 0 to 1. All four
 * clamp their indices with Inside, which repeats the outermost samples beyond the edges.
 */
#include "battlefield/map/ground/Spread.hpp"

#include "base/noise.hpp"

namespace kx {

using namespace base::noise;
using engine::Vec2;

void Spread::Stamp(Vec2 middle, float radius) {
  const auto index = [this](float length) { return Inside(Floor(length / _spacing)); };
  for (int row = index(middle.y - radius); row <= index(middle.y + radius); ++row) {
    for (int column = index(middle.x - radius); column <= index(middle.x + radius); ++column) {
      // Clamped indices can name an edge sample far from a circle outside the map; the distance
      // rules it out.
      if ((PlaceOf(column, row) - middle).Length() <= radius) _values[Index(column, row)] = 0xFFFF;
    }
  }
}

Spread& Spread::Soften(int reach, int times) {
  // Two passes soften rows and then columns, and turn the square back as it was.
  for (int pass = 0; pass < 2 * times; ++pass) SoftenRowsAndTurn(reach);
  return *this;
}

/// Rows become columns, so that the next pass softens those.
void Spread::SoftenRowsAndTurn(int reach) {
  std::vector<uint16_t> turned(_values.size());
  const float share = 1 / static_cast<float>(2 * reach + 1);
  for (int row = 0; row < _side; ++row) {
    const uint16_t* line = &_values[Index(0, row)];
    int sum = 0;
    for (int i = -reach; i <= reach; ++i) sum += line[Inside(i)];
    for (int i = 0; i < _side; ++i) {
      turned[Index(row, i)] = static_cast<uint16_t>(static_cast<float>(sum) * share);
      sum += line[Inside(i + reach + 1)] - line[Inside(i - reach)];
    }
  }
  _values = std::move(turned);
}

float Spread::At(Vec2 place) const {
  // Samples lie in the middles of their cells: at a spacing of 10, place 15 is exactly sample 1,
  // and 17 is a fifth of the way to sample 2.
  const float x = place.x / _spacing - 0.5f, y = place.y / _spacing - 0.5f;
  const int column = Floor(x), row = Floor(y), left = Inside(column), right = Inside(column + 1);
  const uint16_t *low = &_values[Index(0, Inside(row))], *high = &_values[Index(0, Inside(row + 1))];
  const float u = x - static_cast<float>(column);
  return Mix(Mix(low[left], low[right], u), Mix(high[left], high[right], u), y - static_cast<float>(row)) / FULL;
}

float Spread::SmoothAt(Vec2 place) const {
  const float x = place.x / _spacing - 0.5f, y = place.y / _spacing - 0.5f;
  const int column = Floor(x), row = Floor(y);
  // Mixes 4 by 4 samples where At takes 2 by 2.
  const int a = Inside(column - 1), b = Inside(column), c = Inside(column + 1), d = Inside(column + 2);
  const auto right = SplineWeights(x - static_cast<float>(column)), up = SplineWeights(y - static_cast<float>(row));
  float sum = 0;
  for (int i = 0; i < 4; ++i) {
    const uint16_t* line = &_values[Index(0, Inside(row - 1 + i))];
    sum += up[i] * (line[a] * right[0] + line[b] * right[1] + line[c] * right[2] + line[d] * right[3]);
  }
  return sum / FULL;
}

}  // namespace kx
