/*
 * Writes small maps of holders as strings of digits, traces the borders between them and compares
 * the corners, then checks that smoothing turns a staircase into a slanting line.
 */
#include "battlefield/map/frontiers/outlines.hpp"

#include <gmock/gmock.h>

namespace kx {
namespace {

/// Each border as "holder: xy xy …", for rows of digits with the southern one first.
std::vector<std::string> Traced(std::string_view cells, int32_t side) {
  std::vector<int64_t> holders;
  for (const char cell : cells) holders.push_back(cell - '0');
  std::vector<std::string> lines;
  for (const Outline& outline : TraceOutlines(holders, side)) {
    std::string& line = lines.emplace_back(std::to_string(outline.holder) + (outline.isClosed ? " loop:" : ":"));
    for (const auto& corner : outline.corners) line += " " + std::to_string(corner.x) + std::to_string(corner.y);
  }
  return lines;
}

TEST(Outlines, RunClockwiseAndBreakWhereThreeMeet) {
  using testing::UnorderedElementsAre;
  EXPECT_THAT(Traced("0000", 2), testing::IsEmpty());
  // The two cells touch only at corner 11, and each keeps a loop of its own.
  EXPECT_THAT(Traced("1001", 2), UnorderedElementsAre("1 loop: 00 01 11 10 00", "1 loop: 11 12 22 21 11"));
  // At 10 and 11 the border between 1 and 2 meets empty land or the map's edge, so the borders end
  // there instead of closing.
  EXPECT_THAT(Traced("1200", 2), UnorderedElementsAre("1: 10 00 01 11", "1: 11 10", "2: 10 11", "2: 11 21 20 10"));
  // A holder's land lies to the right of its border, so the one round the hole in 1 runs the other
  // way.
  EXPECT_THAT(Traced("111121111", 3), UnorderedElementsAre("1 loop: 00 01 02 03 13 23 33 32 31 30 20 10 00",
                                                           "1 loop: 11 21 22 12 11", "2 loop: 11 12 22 21 11"));
}

TEST(Outlines, LoseTheirStepsAndKeepTheirEnds) {
  Outline stairs;
  for (int32_t i = 0; i <= 20; ++i) stairs.corners.push_back({(i + 1) / 2, i / 2});
  const auto course = SmoothCourse(stairs);
  EXPECT_EQ(course.front(), (engine::Vec3{0, 0, 0}));
  EXPECT_EQ(course.back(), (engine::Vec3{640, 0, 640}));
  // Raw corners alternate between x - z = 0 and 64, and smoothed ones should settle at 32. The
  // ends stay at 0, so only the middle half is compared.
  for (size_t i = course.size() / 4; i < course.size() * 3 / 4; ++i) EXPECT_NEAR(course[i].x - course[i].z, 32, 2);
}

}  // namespace
}  // namespace kx
