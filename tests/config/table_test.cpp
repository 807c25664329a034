/*
 * Tests with small tables of its own how rows are written, found by key and refused when a key
 * repeats.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "config/table.hpp"
#include "net/reflection.hpp"

namespace {

using namespace kx;
using Hex = std::vector<uint8_t>;

struct Phrase {
  int32_t id = 0;
  Text phrase;
};
struct TPhrase : Table<Phrase> {};

struct StepKey {
  int32_t id = 0;
  int32_t step = 0;
};
struct Step {
  int32_t id = 0;
  int32_t step = 0;
  bool last = false;
  // Both numbers together are the key, so a hundred ids can each have a step 1 and a step 2.
  StepKey key() const { return {id, step}; }
};
struct TStep : Table<Step> {};

struct TDuty {
  Map<int32_t, Text> duties;
};

TEST(Table, IsWrittenAsCountAndRows) {
  EXPECT_EQ(Encode(TPhrase()).GetBytes(), (Hex{0, 0, 0, 0}));
  EXPECT_EQ(Encode(TDuty()).GetBytes(), (Hex{0}));
  TPhrase phrases;
  phrases.Append({{1, "ab"}});
  // Count and id take four bytes each, while the empty Map above is a single byte. The 4 is the
  // length of "ab" in UTF-16 bytes.
  EXPECT_EQ(Encode(phrases).GetBytes(), (Hex{0, 0, 0, 1, 0, 0, 0, 1, 4, 0x61, 0, 0x62, 0}));
}

TEST(Table, FindsRowsByKey) {
  TStep steps;
  for (int32_t id = 0; id < 100; ++id) steps.Append({{id, 1}, {id, 2, true}});
  const TStep again = Decode<TStep>(Encode(steps).Used());
  ASSERT_EQ(again.size(), 200u);
  ASSERT_TRUE(again.Get(7, 2));
  EXPECT_TRUE(again.Get(7, 2)->last);
  // Each id adds two rows, so step 2 of id 7 stands at 7 * 2 + 1 = 15.
  EXPECT_EQ(again.Get(7, 2), &again[15]);
  EXPECT_EQ(again.Get(7, 3), nullptr);
  EXPECT_EQ(TStep().Get(7, 2), nullptr);
}

TEST(Table, RefusesAKeyThatComesTwice) {
  TPhrase phrases;
  phrases.Append({{1, "a"}, {2, "b"}});
  const Octets bytes = Encode(phrases);
  // The table still holds rows 1 and 2 when the same bytes are read into it; the refusal leaves it
  // at two.
  EXPECT_THROW(Read(TypeOf<TPhrase>(), &phrases, bytes.Used()), base::KeyError);
  EXPECT_EQ(phrases.size(), 2u);
}

}  // namespace
