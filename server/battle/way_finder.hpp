#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace server {

/// Finds the quickest ways over a grid of squares.
class WayFinder {
 public:
  struct Square {
    int32_t column = 0, row = 0;
    bool operator==(const Square&) const = default;
  };
  /// How quickly a square is crossed, 1 at most; 0: not at all.
  using Pace = std::function<float(const Square& square)>;

  explicit WayFinder(int32_t side) : _side(side) {}

  /// The squares where the way turns, and the last one; none when there is no way. The first square may be closed.
  std::vector<Square> Find(const Square& from, const Square& to, const Pace& pace) const;

 private:
  bool IsInside(const Square& square) const {
    return square.column >= 0 && square.row >= 0 && square.column < _side && square.row < _side;
  }

  const int32_t _side;
};

}  // namespace server
