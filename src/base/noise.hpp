#pragma once

#include <array>
#include <cmath>
#include <cstdint>

namespace base::noise {

/// A number from 0 to 1 that looks like chance and is always the same for a place.
inline float Chance(int32_t x, int32_t y, uint32_t seed) {
  uint32_t mixed = static_cast<uint32_t>(x) * 0x8DA6B343u ^ static_cast<uint32_t>(y) * 0xD8163841u ^ seed * 0xCB1AB31Fu;
  mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6Du;
  mixed = (mixed ^ mixed >> 12) * 0x297A2D39u;
  return static_cast<float>((mixed ^ mixed >> 15) >> 8) / 0xFFFFFF;
}

inline float Mix(float a, float b, float part) { return a + (b - a) * part; }

/// The whole number below. Much quicker than std::floor, which matters for millions of pixels.
inline int32_t Floor(float value) {
  const auto whole = static_cast<int32_t>(value);
  return whole - (value < static_cast<float>(whole));
}

/// Chance that changes smoothly from one whole number to the next.
inline float Waves(float x, float y, uint32_t seed) {
  const int32_t column = Floor(x), row = Floor(y);
  const auto ease = [](float t) { return t * t * (3 - 2 * t); };
  const float u = ease(x - static_cast<float>(column)), v = ease(y - static_cast<float>(row));
  const float low = Mix(Chance(column, row, seed), Chance(column + 1, row, seed), u);
  const float high = Mix(Chance(column, row + 1, seed), Chance(column + 1, row + 1, seed), u);
  return Mix(low, high, v);
}

/// Large waves with smaller ones on top: coasts, hills.
inline float Rough(float x, float y, uint32_t seed, int octaves = 3) {
  float sum = 0, part = 1, whole = 0;
  for (int i = 0; i < octaves; ++i, part /= 2, x = x * 2 + 17.3f, y = y * 2 + 9.1f) {
    sum += part * Waves(x, y, seed + static_cast<uint32_t>(i));
    whole += part;
  }
  return sum / whole;
}

/// From about -1 to 1, and unlike `Waves` without any trace of its grid: for surfaces that light falls on.
inline float Swell(float x, float y, uint32_t seed) {
  const int32_t column = Floor(x), row = Floor(y);
  const float right = x - static_cast<float>(column), up = y - static_cast<float>(row);
  const auto slope = [&](int32_t i, int32_t k) {
    static constexpr float COSINES[] = {1.47f, 1.25f, 0.83f, 0.29f, -0.29f, -0.83f, -1.25f, -1.47f};
    const auto way = static_cast<uint32_t>(Chance(column + i, row + k, seed) * 15.99f);
    const float along = COSINES[way % 8] * (right - static_cast<float>(i));
    const float across = std::abs(COSINES[(way + 4) % 8]) * (up - static_cast<float>(k));
    return way < 8 ? along + across : along - across;
  };
  const auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
  const float u = ease(right);
  return Mix(Mix(slope(0, 0), slope(1, 0), u), Mix(slope(0, 1), slope(1, 1), u), ease(up));
}

/// Goes softly from 0 at `from` to 1 at `to`, which may also be the smaller one.
inline float Rise(float from, float to, float value) {
  const float part = (value - from) / (to - from);
  return part <= 0 ? 0 : part >= 1 ? 1 : part * part * (3 - 2 * part);
}

/// How much the four values around a place count for a soft line through them; `part` leads from the second to the
/// third.
inline std::array<float, 4> SplineWeights(float part) {
  const float t = part, u = 1 - part;
  return {u * u * u / 6, (3 * t * t * t - 6 * t * t + 4) / 6, (3 * u * u * u - 6 * u * u + 4) / 6, t * t * t / 6};
}

}  // namespace base::noise
