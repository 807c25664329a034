#include "server/battle/way_finder.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace server {
namespace {

/// Finds the way from "a" to "b" and marks its turns. "#" is closed, "~" slow.
std::string Walk(const std::vector<std::string>& map) {
  const WayFinder finder(static_cast<int32_t>(map.size()));
  const auto find = [&](char sign) {
    for (int32_t row = 0;; ++row) {
      if (const size_t column = map.at(row).find(sign); column != std::string::npos) {
        return WayFinder::Square{static_cast<int32_t>(column), row};
      }
    }
  };
  std::string turns;
  const auto pace = [&](const WayFinder::Square& at) {
    const char sign = map[at.row][at.column];
    return sign == '#' ? 0.0f : sign == '~' ? 0.1f : 1.0f;
  };
  for (const auto& [column, row] : finder.Find(find('a'), find('b'), pace))
    turns += fmt::format("({},{})", column, row);
  return turns;
}

TEST(WayFinder, FindsTheQuickestWay) {
  EXPECT_EQ("(4,2)", Walk({".....", "a....", "....b", ".....", "....."}));
  EXPECT_EQ("(1,3)(2,4)(3,3)(4,0)", Walk({"a.#.b", "..#..", "..#..", "..#..", "....."}));
  EXPECT_EQ("", Walk({"a.#.b", "..#..", "..#..", "..#..", "..#.."}));
  EXPECT_EQ("", Walk({"a#...", "#b...", ".....", ".....", "....."}));
  // Around the marsh, not through it.
  EXPECT_EQ("(1,3)(2,4)(3,3)(4,0)", Walk({"a.~.b", "..~..", "..~..", "..~..", "....."}));
  // Through it, when that is shorter still.
  EXPECT_EQ("(4,0)", Walk({"a.~.b", "..~..", "..~..", "..~..", "..~.."}));
}

}  // namespace
}  // namespace server
