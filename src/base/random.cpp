/*
 * Draws whole numbers and points in a disc or ball from the object's one source, so the seed and
 * the order of calls fix the results.
 */
#include "base/random.hpp"

#include <stdexcept>

namespace base {

Random& Random::Main() {
  static Random random(static_cast<uint64_t>(std::random_device()()) << 32 | std::random_device()());
  return random;
}

int32_t Random::Whole(int32_t first, int32_t last) {
  if (last < first) throw std::invalid_argument("a random range that ends before it begins");
  // Counted in 64 bits, as all of int32_t makes 2^32 numbers. From 3 to 5 the count is 3, and 0 to
  // 2 is added to 3.
  const uint64_t count = static_cast<uint64_t>(int64_t(last) - first) + 1;
  // So many numbers come from the source that the remainder prefers none.
  return static_cast<int32_t>(first + static_cast<int64_t>(_source() % count));
}

template <size_t N>
std::array<float, N> Random::InRound() {
  // Draws from the square or cube until a point lies inside, which takes a varying number of
  // draws.
  for (;;) {
    std::array<float, N> point;
    float square = 0;
    for (float& part : point) {
      part = Between(-1, 1);
      square += part * part;
    }
    if (square <= 1) return point;
  }
}

template std::array<float, 2> Random::InRound();
template std::array<float, 3> Random::InRound();

}  // namespace base
