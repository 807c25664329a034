#include "battlefield/map/frontiers/outlines.hpp"

#include <algorithm>
#include <array>

#include "battlefield/map/Common.hpp"
#include "engine/space/ribbon.hpp"

namespace kx {
namespace {

using Corner = Outline::Corner;

// North, east, south and west: each is a right turn from the one before.
constexpr Corner STEPS[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
/// From a corner, the cell on the right of the edge that leaves it in each direction. That on its left is the one
/// before.
constexpr Corner CELLS_AROUND[] = {{0, 0}, {0, -1}, {-1, -1}, {-1, 0}};

class OutlineTracer {
 public:
  OutlineTracer(std::span<const int64_t> holders, int32_t side)
      : _holders(holders), _side(side), _walked(static_cast<size_t>(side + 1) * (side + 1) * 4) {}

  std::vector<Outline> Trace() {
    std::vector<Outline> outlines;
    // What is left after all lines that begin at a meeting are loops.
    for (const bool isOpen : {true, false}) {
      for (int32_t i = 0; i < (_side + 1) * (_side + 1); ++i) {
        const Corner corner{i % (_side + 1), i / (_side + 1)};
        const auto around = Around(corner);
        for (int way = 0; way < 4; ++way) {
          if (!IsEdge(around, way) || _walked[IndexOf(corner, way)] || IsMeeting(around) != isOpen) continue;
          outlines.push_back(Walk(corner, way));
        }
      }
    }
    return outlines;
  }

 private:
  using Holders = std::array<int64_t, 4>;

  size_t IndexOf(Corner corner, int way) const {
    return (static_cast<size_t>(corner.y) * (_side + 1) + corner.x) * 4 + way;
  }

  Holders Around(Corner corner) const {
    Holders around{};
    for (int way = 0; way < 4; ++way) {
      const int32_t x = corner.x + CELLS_AROUND[way].x, y = corner.y + CELLS_AROUND[way].y;
      if (x >= 0 && y >= 0 && x < _side && y < _side) around[way] = _holders[x + y * _side];
    }
    return around;
  }

  static bool IsEdge(const Holders& around, int way) {
    return around[way] != 0 && around[way] != around[(way + 3) % 4];
  }

  static bool IsMeeting(Holders around) {
    std::ranges::sort(around);
    return std::unique(around.begin(), around.end()) - around.begin() > 2;
  }

  Outline Walk(Corner corner, int way) {
    Outline outline{.holder = Around(corner)[way], .corners = {corner}};
    while (!_walked[IndexOf(corner, way)]) {
      _walked[IndexOf(corner, way)] = true;
      corner = outline.corners.emplace_back(corner.x + STEPS[way].x, corner.y + STEPS[way].y);
      const Holders around = Around(corner);
      if (IsMeeting(around)) return outline;
      // The tightest turn towards his own cells, which keeps apart those that only touch at a corner.
      way = (way + 1) % 4;
      while (around[way] != outline.holder || !IsEdge(around, way)) way = (way + 3) % 4;
    }
    outline.isClosed = true;
    return outline;
  }

  std::span<const int64_t> _holders;
  int32_t _side;
  std::vector<bool> _walked;  ///< by corner and direction
};

}  // namespace

std::vector<Outline> TraceOutlines(std::span<const int64_t> holders, int32_t side) {
  return OutlineTracer(holders, side).Trace();
}

std::vector<engine::Vec3> SmoothCourse(const Outline& outline) {
  using engine::Vec3;
  constexpr size_t MOST_ROUNDS = 3, NODES_PER_ROUND = 6;  // more would shrink a small loop to nothing
  constexpr int SEGMENTS_PER_NODE = 3;
  std::vector<Vec3> nodes;
  for (const Corner& corner : outline.corners) {
    nodes.push_back(Vec3{static_cast<float>(corner.x), 0, static_cast<float>(corner.y)} * Common::TERRITORY_SIDELEN);
  }
  if (outline.isClosed) nodes.pop_back();
  const size_t count = nodes.size(), fixed = outline.isClosed ? 0 : 1;
  for (size_t round = 0; round < std::min(MOST_ROUNDS, (count + fixed * 3) / NODES_PER_ROUND); ++round) {
    const std::vector<Vec3> before = nodes;
    for (size_t i = fixed; i + fixed < count; ++i) {
      nodes[i] = (before[(i + count - 1) % count] + before[i] * 2 + before[(i + 1) % count]) / 4;
    }
  }
  return CurveThrough(nodes, outline.isClosed ? engine::CurveEnds::Closed : engine::CurveEnds::Open,
                      SEGMENTS_PER_NODE * static_cast<int>(count));
}

}  // namespace kx
