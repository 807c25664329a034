#pragma once

#include <cmath>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/translations.hpp"

namespace pack {

struct Point {
  int x = 0, y = 0;
  bool operator==(const Point&) const = default;
};

inline Point operator+(const Point& a, const Point& b) { return {a.x + b.x, a.y + b.y}; }
inline float Distance(const Point& a, const Point& b) {
  return std::hypot(static_cast<float>(a.x - b.x), static_cast<float>(a.y - b.y));
}

/// The ways to the eight neighbours, the straight ones first.
constexpr Point AROUND[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};

/// A map as people write it, see assets/maps/README.md. Its characters count from the south-western corner.
struct Sketch {
  /// A territory and what stands in its middle.
  struct Place {
    int32_t kind = 0;  ///< a type of `KeyPoint`
    Point at;
    base::Translation name;
    size_t area = 0;
    bool isStart = false;    ///< a commander begins here
    bool isSpecial = false;  ///< a city of the computer that everybody wants
    int32_t level = 1;
    int32_t points = 0;                               ///< of victory, for each minute
    std::vector<std::pair<int32_t, int32_t>> yields;  ///< works and what they make here
    int line = 0;
  };
  struct River {
    std::vector<Point> course;
    bool isWide = false;
  };
  /// A flight of the camera over places, with lines to read on the way.
  struct Trip {
    struct View {
      Point at;
      float distance = 400, pitch = 50, turn = 0, seconds = 2;
    };
    int32_t id = 0;
    base::Translation caption, lines;  ///< without a key when nothing is written
    std::vector<View> views;
    std::vector<Point> otherEnds;  ///< for players whose goals lie there
  };

  std::string file;
  int cells = 0;                ///< on each side of the map
  int side = 0;                 ///< characters on each side of the drawing
  std::vector<uint8_t> ground;  ///< a `TerrainType` for each character, row by row
  std::vector<base::Translation> areas;
  std::vector<Place> places;
  std::vector<River> rivers;
  std::vector<std::pair<size_t, size_t>> roads;  ///< beyond those that neighbours build anyway
  std::vector<Trip> trips;

  int Scale() const { return cells / side; }  ///< cells on each side of a character
  std::vector<base::Translation> Texts() const;
  /// Throws a PackError that names file and line.
  [[noreturn]] void Fail(int line, const std::string& fault) const;
};

/// `name` is that of the map; the keys of its texts begin with it. Throws a PackError for what makes no sense.
Sketch ReadSketch(const std::string& file, const std::string& name, std::string_view text);

}  // namespace pack
