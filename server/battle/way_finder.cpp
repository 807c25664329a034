/*
 * Searches a square grid for the quickest way with A* and then thins the result out to the squares
 * where it turns. `Find` takes squares from a queue ordered by time so far plus `LeastTime`, until
 * the goal is done. It then follows the `before` links back to the start and joins steps wherever
 * `StraightTime` shows that a straight line is about as quick. The result is right only while
 * `pace` stays at 1 or below and answers the same throughout a call.
 */
#include "server/battle/way_finder.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <queue>

namespace server {
namespace {

using Square = WayFinder::Square;

constexpr float DIAGONAL = 1.41421356f;
constexpr float NEVER = std::numeric_limits<float>::infinity();

/// The least time that a way can take: all of it at full pace.
float LeastTime(const Square& a, const Square& b) {
  // Diagonal steps cover the shorter distance and straight ones the rest: 3 right and 1 up make 2
  // + 1.41 = 3.41. Since no pace exceeds 1, this never overestimates, which A* needs to find the
  // quickest way.
  const int32_t right = std::abs(a.column - b.column), up = std::abs(a.row - b.row);
  return static_cast<float>(std::max(right, up) - std::min(right, up)) +
         DIAGONAL * static_cast<float>(std::min(right, up));
}

/// The time that the straight line takes.
float StraightTime(const Square& from, const Square& to, const WayFinder::Pace& pace) {
  const float right = static_cast<float>(to.column - from.column), up = static_cast<float>(to.row - from.row);
  const float length = std::hypot(right, up);
  // Two samples for each square of length: from (0, 0) to (3, 4) the length is 5, which makes 10
  // samples that stand for 0.5 each. The square at `from` itself isn't looked at before the first
  // sample, as `i` begins at 1.
  const int32_t steps = static_cast<int32_t>(std::ceil(length * 2));
  float time = 0;
  for (int32_t i = 1; i <= steps; ++i) {
    const float part = static_cast<float>(i) / static_cast<float>(steps);
    const float speed = pace({from.column + static_cast<int32_t>(std::lround(right * part)),
                              from.row + static_cast<int32_t>(std::lround(up * part))});
    // One closed square rules out the whole line, as infinity exceeds any time the caller compares
    // it with.
    if (speed <= 0) return NEVER;
    time += length / static_cast<float>(steps) / speed;
  }
  return time;
}

}  // namespace

std::vector<Square> WayFinder::Find(const Square& from, const Square& to, const Pace& pace) const {
  // The pace of `from` isn't asked for, so a unit can leave a closed square.
  if (!IsInside(from) || !IsInside(to) || pace(to) <= 0) return {};
  if (from == to) return {to};
  struct Node {
    float time = NEVER;  ///< from the start
    int32_t before = -1;
    bool isDone = false;
  };
  const auto index = [&](const Square& square) { return square.row * _side + square.column; };
  const auto square = [&](int32_t index) { return Square{index % _side, index / _side}; };
  std::vector<Node> nodes(static_cast<size_t>(_side) * _side);
  using Open = std::pair<float, int32_t>;  // the least time of a way through it, and its index
  // `std::greater` puts the smallest estimate on top; by default the queue would give the largest.
  std::priority_queue<Open, std::vector<Open>, std::greater<>> open;
  nodes[index(from)].time = 0;
  open.push({LeastTime(from, to), index(from)});
  while (!open.empty() && !nodes[index(to)].isDone) {
    const int32_t current = open.top().second;
    open.pop();
    // A square is pushed again whenever a quicker way to it turns up, and its older entries stay
    // in the queue. They surface later and are skipped here.
    if (std::exchange(nodes[current].isDone, true)) continue;
    const Square here = square(current);
    for (int32_t right = -1; right <= 1; ++right) {
      for (int32_t up = -1; up <= 1; ++up) {
        const Square next = {here.column + right, here.row + up};
        // This also skips `here` itself, which has just been marked as done.
        if (!IsInside(next) || nodes[index(next)].isDone) continue;
        const float speed = pace(next);
        // No way leads between two closed corners.
        if (speed <= 0 || (right && up && pace({next.column, here.row}) <= 0 && pace({here.column, next.row}) <= 0))
          continue;
        // The pace of the square that is entered counts for the whole step: a diagonal one at pace
        // 0.5 takes 2.83.
        const float time = nodes[current].time + (right && up ? DIAGONAL : 1) / speed;
        Node& node = nodes[index(next)];
        if (time >= node.time) continue;
        node.time = time;
        node.before = current;
        open.push({time + LeastTime(next, to), index(next)});
      }
    }
  }
  if (!nodes[index(to)].isDone) return {};

  std::vector<Square> steps;
  // The start keeps -1 in `before`, which ends the walk; `steps` therefore includes the start.
  for (int32_t i = index(to); i >= 0; i = nodes[i].before) steps.push_back(square(i));
  std::ranges::reverse(steps);
  // Straight lines in place of stairs, where they cost no time.
  std::vector<Square> way;
  for (size_t at = 0; at + 1 < steps.size();) {
    size_t next = at + 1;
    while (next + 1 < steps.size()) {
      // Times count from the start, so the difference is what the found way takes between the two
      // squares.
      const float onWay = nodes[index(steps[next + 1])].time - nodes[index(steps[at])].time;
      // The one percent absorbs rounding: where the steps take 10, a line of up to 10.1 still
      // replaces them.
      if (StraightTime(steps[at], steps[next + 1], pace) > onWay * 1.01f) break;
      ++next;
    }
    // The start is never added, since `next` is at least 1.
    way.push_back(steps[next]);
    at = next;
  }
  return way;
}

}  // namespace server
