#pragma once

#include <array>
#include <cstdint>
#include <random>

namespace base {

/// Chance, the same on every machine for the same seed.
class Random {
 public:
  explicit Random(uint64_t seed) : _source(seed) {}

  /// The game's own, seeded anew at every start. Main thread only.
  static Random& Main();

  void Seed(uint64_t seed) { _source.seed(seed); }

  /// From 0 to 1, both possible.
  float Value() { return static_cast<float>(_source() >> 40) / 0xFFFFFF; }
  float Between(float low, float high) { return low + (high - low) * Value(); }

  /// A whole number from `first` to `last`, both possible.
  int32_t Whole(int32_t first, int32_t last);

  /// A point no farther than 1 from the middle, evenly spread over the disc or the ball.
  std::array<float, 2> InDisc() { return InRound<2>(); }
  std::array<float, 3> InBall() { return InRound<3>(); }

 private:
  template <size_t N>
  std::array<float, N> InRound();

  std::mt19937_64 _source;
};

}  // namespace base
