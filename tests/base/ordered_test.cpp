/*
 * Checks that the ordered map and set iterate in the order their keys arrived, stay right after
 * thousands of removals, and tell of repeated, missing or mid-loop changed keys by exceptions.
 */
#include "base/ordered.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <ranges>

namespace {

using namespace base;
using testing::ElementsAre;
using testing::Pair;

TEST(Ordered, KeepsTheOrderOfArrival) {
  OrderedMap<std::string, int> map = {{"c", 1}, {"a", 2}, {"b", 3}};
  // Setting a key that exists keeps its place, so "c" stays first, while "a", removed and added
  // again, moves to the end.
  map.Set("c", 4);
  map.Remove("a");
  map.Add("a", 5);
  EXPECT_THAT(map, ElementsAre(Pair("c", 4), Pair("b", 3), Pair("a", 5)));
  EXPECT_THAT((OrderedSet<int>{5, 3, 5, 4}), ElementsAre(5, 3, 4));
}

TEST(Ordered, FindsAmongMany) {
  OrderedMap<int64_t, int> map;
  // These keys differ only above their low 32 bits, which are zero throughout, so a hash of the
  // low half alone would make them all collide.
  for (int i = 0; i < 20000; ++i) map.Add(int64_t(i) << 32, i);
  int* kept = map.Find(int64_t(7) << 32);
  EXPECT_EQ(map.RemoveIf([](auto& entry) { return entry.second % 2 == 0; }), 10000u);
  EXPECT_EQ(map.Find(int64_t(8) << 32), nullptr);
  // Removing the entries around it must not move a kept one: the pointer from before still holds.
  EXPECT_EQ(map.Find(int64_t(7) << 32), kept);
  int expected = 1;
  for (auto& [key, value] : map) {
    EXPECT_EQ(value, expected);
    expected += 2;
  }
  EXPECT_EQ(expected, 20001);
  const auto copy = map;
  map.Clear();
  EXPECT_TRUE(map.IsEmpty());
  EXPECT_EQ(copy.At(int64_t(19999) << 32), 19999);
}

TEST(Ordered, Errors) {
  OrderedMap<int, int> map = {{1, 1}, {2, 2}};
  const auto message = [](auto call) {
    try {
      call();
    } catch (const KeyError& error) {
      return std::string(error.what());
    }
    return std::string();
  };
  EXPECT_EQ(message([&] { map.Add(1, 5); }), "key 1 is there already");
  EXPECT_EQ(message([&] { map.At(3); }), "key 3 is missing");
  EXPECT_EQ(message([&] { OrderedMap<std::string, int>().At("x"); }), "key \"x\" is missing");
  EXPECT_THROW(for (auto& [key, value] : map) map.Remove(key), ChangedInLoop);
}

}  // namespace
