/*
 * Checks plain structs as records: their fields are found by reflection, and they can be encoded,
 * decoded, compared, hashed and written as JSON. A filled sample must survive both forms, while
 * short byte strings pin the wire format and its errors. Round trips are compared through Encode,
 * because Equals goes by the identity of collections and not by their content. The last tests
 * cover the lists and texts that records are made of.
 */
#include "net/record.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "net/json.hpp"
#include "net/reflection.hpp"
#include "net/wire.hpp"

namespace {

using namespace kxio;
using testing::ElementsAre;
using Hex = std::vector<uint8_t>;

struct Spot {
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
  Spot place;
  List<Spot> path;
  List<bool> flags;
  List<Text> texts;
  Set<int32_t> ids;
  Map<int32_t, Spot> places;
  Map<Text, bool> words;
  Map<Spot, int64_t> marks;
  Nothing nothing;
};

// Fields left out, such as number with its 7, keep their defaults. ids stands as 9, 3, so a set
// that sorted its elements would be noticed after decoding.
Everything Filled() {
  return {.big = -5,
          .byte = 200,
          .yes = false,
          .single = 1.5f,
          .fine = -2.25,
          .template_ = "añ漢😀",
          .raw = Octets(Hex{1, 254}),
          .bytes = {4, 5},
          .place = {1, 2},
          .path = {{3, 4}, {5, 6}},
          .flags = {true, false},
          .texts = {"x", ""},
          .ids = {9, 3},
          .places = {{2, {7, 8}}, {1, {9, 9}}},
          .words = {{"b", true}, {"a", false}},
          .marks = {{{1, 1}, 1}}};
}

TEST(Record, KnowsItsFields) {
  EXPECT_EQ(
      Layout(TypeOf<Everything>()),
      "(number:int32,big:int64,byte:byte,yes:bool,single:float32,fine:float64,template:text,raw:octets,"
      "bytes:list of byte,place:(x:float32,y:float32,),path:list of (x:float32,y:float32,),flags:list of bool,"
      "texts:list of text,ids:set of int32,places:map of int32 to (x:float32,y:float32,),words:map of text to bool,"
      "marks:map of (x:float32,y:float32,) to int64,nothing:(),)");
}

TEST(Record, SurvivesTheWire) {
  const Octets bytes = Encode(Filled());
  const auto again = Decode<Everything>(bytes.Used());
  EXPECT_EQ(Encode(again), bytes);
  EXPECT_EQ(again.template_, "añ漢😀");
  EXPECT_THAT(again.ids, ElementsAre(9, 3));
  EXPECT_EQ(again.places.At(1).x, 9);
  EXPECT_EQ(again.marks.At({1, 1}), 1);
}

struct Lists {
  List<int32_t> numbers;
  Map<int32_t, bool> flags;
  Set<int32_t> ids;
};

TEST(Record, CollectionsOnTheWire) {
  // The count comes first, in one byte when it is small: 2 and two big-endian int32 values, then 1
  // and the pair 7 and true, then 0 for the empty set.
  EXPECT_EQ(Encode(Lists{{1, 2}, {{7, true}}, {}}).GetBytes(), (Hex{2, 0, 0, 0, 1, 0, 0, 0, 2, 1, 0, 0, 0, 7, 1, 0}));
  // A set drops what comes twice; bytes behind the record are not looked at.
  EXPECT_EQ(Decode<Lists>(Hex{0, 0, 2, 0, 0, 0, 9, 0, 0, 0, 9, 55}).ids.Size(), 1u);
  // 0xE0 puts the count into the next four bytes, and all ones make it -1. The loop writes it
  // three times, once for each collection in Lists.
  const Hex below0 = {0xE0, 0xFF, 0xFF, 0xFF, 0xFF};
  Hex bytes;
  for (int i = 0; i < 3; ++i) bytes.insert(bytes.end(), below0.begin(), below0.end());
  EXPECT_EQ(Encode(Decode<Lists>(bytes)), Encode(Lists())) << "a count below 0 means that there are none";
}

TEST(Record, BrokenBytesNameTheReadThatFailed) {
  struct Case {
    Hex bytes;
    const char* error;
  };
  // A count is checked against the bytes left before any element is read: {1, 0, 0, 0} has three
  // bytes for an int32 of four, so reading the count fails, not reading the element. Unlike a set,
  // a map refuses a repeated key.
  const Case cases[] = {
      {{}, "Uncompact_uint32"},
      {{1, 0, 0, 0}, "Uncompact_uint32"},                                // a count of more than is left
      {{0xE0, 0x7F, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0}, "Uncompact_uint32"},  // near 2^31
      {{0, 1, 0, 0, 0, 7}, "Unmarshal_byte"},                            // a map's value is missing
      {{0, 2, 0, 0, 0, 7, 1, 0, 0, 0, 7, 1, 0}, "a key comes twice"},
  };
  for (const Case& each : cases) {
    try {
      Decode<Lists>(each.bytes);
      ADD_FAILURE() << each.error;
    } catch (const std::exception& error) {
      EXPECT_STREQ(error.what(), each.error);
    }
  }
}

TEST(Record, CollectionsHaveAnIdentity) {
  Lists empty;
  // Copying a record shares its collections, so the 5 added below shows up in both. Copy() gives a
  // list of its own.
  const Lists copy = empty;
  empty.numbers.Add(5);
  EXPECT_THAT(copy.numbers, ElementsAre(5));
  EXPECT_TRUE(copy.numbers.SameAs(empty.numbers));
  EXPECT_TRUE(Equals(copy, empty));
  EXPECT_EQ(GetHashCode(copy), GetHashCode(empty));

  Lists other = empty;
  other.numbers = empty.numbers.Copy();
  // Both lists still hold just 5, so identity alone makes the records differ.
  EXPECT_FALSE(Equals(other, empty));
  other.numbers[0] = 6;
  EXPECT_THAT(empty.numbers, ElementsAre(5));
  EXPECT_THROW(empty.numbers[1], std::out_of_range);
}

TEST(Record, FloatsAreEqualByTheirBits) {
  const float nan = std::numeric_limits<float>::quiet_NaN();
  // With ==, NaN would differ from itself and 0.0 would equal -0.0.
  EXPECT_TRUE(Equals(Spot{nan, 0}, Spot{nan, 0}));
  EXPECT_FALSE(Equals(Spot{0.0f, 0}, Spot{-0.0f, 0}));
}

TEST(List, Edits) {
  List<Text> list = {"a", "b", "c", "d"};
  list.Insert(1, "x");
  list.Remove("c");
  list.RemoveAt(0);
  EXPECT_THAT(list, ElementsAre("x", "b", "d"));
  for (int i = 0; i < 100; ++i) list.Add(list[0]);  // an element of its own, while it grows
  // The 100 copies and the "x" that was there already; b and d remain.
  EXPECT_EQ(list.RemoveIf([](const Text& text) { return text == "x"; }), 101u);
  EXPECT_EQ(list.IndexOf("d"), 1);
}

TEST(Text, KeepsWhatCameAndShowsWhatTheHookMakesOfIt) {
  Localization::instance().Init([](const std::string& key) { return key == "##HELLO" ? "Hello" : key; });
  const Text text = "##HELLO";
  EXPECT_EQ(text.Get(), "Hello");
  EXPECT_EQ(text, "##HELLO");
  EXPECT_EQ(ToString(Everything{.template_ = text}).find("Hello"), std::string::npos);
  // The hook sits in a singleton and would otherwise stay in place for later tests.
  Localization::instance().Init({});
  EXPECT_EQ(text.Get(), "##HELLO");
}

TEST(Text, CountsInUtf16) {
  const Text text = "a😀";
  EXPECT_EQ(text.Length(), 3u);
  // Each step multiplies by 31 and adds the next UTF-16 unit: 97, then 58364, then 1866116.
  EXPECT_EQ(text.GetHashCode(), ('a' * 31 + 0xD83D) * 31 + 0xDE00);
  struct Name {
    Text text;
  };
  // Halves of surrogate pairs go through as they came.
  for (const Hex& bytes : {Hex{4, 0x3D, 0xD8, 0x61, 0}, Hex{2, 0, 0xDE}, Hex{4, 0x3D, 0xD8, 0, 0xDE}}) {
    // The first byte is the length in bytes, not in units, and each unit has its low byte first.
    EXPECT_EQ(Encode(Decode<Name>(bytes)).GetBytes(), bytes);
  }
}

TEST(Json, ShowsWhatItReads) {
  const std::string json = ToJson(Filled());
  EXPECT_EQ(Encode(FromJson<Everything>(json)), Encode(Filled())) << json;
  EXPECT_EQ(ToJson(Lists{{1, 2}, {{7, true}}, {}}), R"({"numbers": [1, 2], "flags": {"7": true}, "ids": []})");
}

}  // namespace
