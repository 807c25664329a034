// Messages that are made to cost time or memory.

#include <gtest/gtest.h>
#include <malloc.h>

#include <unordered_set>

#include "net/hub/frame.hpp"
#include "net/reflection.hpp"
#include "net/wire.hpp"

namespace kxio {

struct HostileKey {
  int32_t high = 0;
  int32_t low = 0;
};

/// One byte on the wire, many in memory, and it counts how often it is made.
struct BulkyItem {
  static inline size_t made = 0;
  static Text Make() {
    ++made;
    return {};
  }
  Text text = Make();
};
struct BulkyList {
  List<BulkyItem> items;
};

namespace {

constexpr size_t KEY_COUNT = 5000;

template <class Make>
size_t DifferentHashes(Make make) {
  std::unordered_set<uint32_t> hashes;
  for (uint32_t i = 0; i < KEY_COUNT; ++i) hashes.insert(base::KeyOf<decltype(make(i))>::Hash(make(i)));
  return hashes.size();
}

TEST(HostileInput, KeysThatFoolAPlainHashDoNotCollide) {
  // The inverse of the golden ratio's multiplier, times numbers whose halves cancel out.
  EXPECT_GT(DifferentHashes([](uint32_t i) { return int64_t((uint64_t(i) << 32 | i) * 0xF1DE83E19937733Du); }),
            KEY_COUNT - 5);
  EXPECT_GT(DifferentHashes([](uint32_t i) { return HostileKey{int32_t(i), -31 * int32_t(i)}; }), KEY_COUNT - 5);
}

TEST(HostileInput, ACountThatLiesMakesNoItems) {
  constexpr int32_t COUNT = 100'000;
  Octets bytes;
  AppendCompact(bytes, COUNT);
  uint8_t* items = bytes.Extend(COUNT);
  std::fill_n(items, COUNT, 0);
  EXPECT_EQ(size_t(COUNT), Decode<BulkyList>(bytes.Used()).items.Size());

  items[COUNT - 1] = 2;  // the last text ends behind the message
  BulkyItem::made = 0;
  EXPECT_THROW(Decode<BulkyList>(bytes.Used()), MarshalException);
  EXPECT_EQ(0u, BulkyItem::made);
}

TEST(HostileInput, AFramesHeaderReservesNothing) {
  const auto taken = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
  FrameReader reader;
  const uint8_t header[] = {0, 0xFF, 0xFF, 0xFF, 0, 0, 0, 1};
  std::ranges::copy(header, reader.Space().begin());
  const size_t before = taken();
  reader.Take(sizeof header, [](Frame) { ADD_FAILURE(); });
  EXPECT_LT(taken(), before + (1 << 20));
}

}  // namespace
}  // namespace kxio
