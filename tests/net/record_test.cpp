#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "net/registry.hpp"

namespace {

using namespace kxio;
using testing::ElementsAre;

struct Place {
  float x = 0;
  float y = 0;
};
struct Nothing {};
struct Everything {
  int32_t number = 7;
  int64_t big = 0;
  uint8_t byte = 0;
  bool yes = true;
  float single = 0;
  double fine = 0;
  Text template_ = "0";
  Octets raw;
  Bytes bytes;
  Place place;
  List<Place> path;
  List<bool> flags;
  List<Text> texts;
  Set<int32_t> ids;
  Map<int32_t, Place> places;
  Map<Text, bool> words;
  Nothing nothing;
};

TEST(Record, Fields) {
  const Type& type = TypeOf<Everything>();
  EXPECT_EQ(type.partCount, 17u);
  EXPECT_STREQ(type.names, "number,big,byte,yes,single,fine,template,raw,bytes,place,path,flags,texts,ids,places,words,nothing,");
}

TEST(Record, RoundTrip) {
  Everything all{.big = -5, .byte = 200, .single = 1.5f, .fine = -2.25, .template_ = "añ漢😀",
                 .raw = Octets(std::vector<uint8_t>{1, 2, 3}), .bytes = {4, 5}, .place = {1, 2}, .path = {{3, 4}, {5, 6}},
                 .flags = {true, false}, .texts = {"x", ""}, .ids = {9, 3}, .places = {{2, {7, 8}}, {1, {9, 9}}},
                 .words = {{"b", true}, {"a", false}}};
  const Octets bytes = Encode(all);
  const auto again = Decode<Everything>(bytes.Used());
  EXPECT_EQ(Encode(again), bytes);
  EXPECT_EQ(again.template_, "añ漢😀");
  EXPECT_THAT(again.ids, ElementsAre(9, 3));
  EXPECT_EQ(again.places.At(1).x, 9);
  EXPECT_EQ(ToString(again.place), "(1,2)");
}

}  // namespace
