/*
 * Checks Octets, a growable byte buffer, and OctetsStream, which appends values to such a buffer
 * and reads them back from a moving position. Numbers are big-endian, while strings and octets
 * carry their size in bytes in front as a compact number. A read that fails throws a
 * MarshalException that names the reading method.
 */
#include "net/octets_stream.hpp"

#include <gtest/gtest.h>

namespace {

using namespace kxio;
using Hex = std::vector<uint8_t>;

TEST(Octets, CapacityDoublesFromSixteen) {
  EXPECT_EQ(Octets().Capacity(), 128u);
  // Built from bytes, the capacity is the smallest power of two from 16 up that holds them: 0
  // bytes give 16, 17 give 32.
  EXPECT_EQ(Octets(Hex{}).Capacity(), 16u);
  EXPECT_EQ(Octets(Hex(17)).Capacity(), 32u);
  Octets octets(Hex(128, 7));
  octets.Reserve(129);
  EXPECT_EQ(octets.Capacity(), 256u);
  EXPECT_EQ(octets.GetBytes(), Hex(128, 7));
  // Clear keeps the capacity, and a smaller Reserve does not shrink it.
  octets.Clear().Reserve(5);
  EXPECT_EQ(octets.Capacity(), 256u);
}

TEST(Octets, Edits) {
  Octets octets(Hex{1, 2, 3});
  // The source lies in the very buffer that is shifted to make room, and must still arrive as 1,
  // 2, 3.
  octets.Insert(1, octets.Used());
  EXPECT_EQ(octets.GetBytes(), (Hex{1, 1, 2, 3, 2, 3}));
  // Push_back is evaluated before the argument of Replace, so Used(5, 2) sees seven bytes and
  // picks the last two, 3 and 9.
  octets.Push_back(9).Replace(octets.Used(5, 2));
  EXPECT_EQ(octets.GetBytes(), (Hex{3, 9}));
  EXPECT_THROW(octets.Insert(3, {}), std::out_of_range);
  EXPECT_THROW(octets.GetByte(2), std::out_of_range);
  // 1 + SIZE_MAX wraps to 0, so a range check that merely adds the two would let this pass.
  EXPECT_THROW(Octets(octets, 1, SIZE_MAX), std::out_of_range);
  Octets full(Hex(16));
  // Sixteen bytes fill the capacity exactly, and Push_back does not grow the buffer by itself.
  EXPECT_THROW(full.Push_back(1), std::out_of_range);
}

TEST(Octets, ComparesSizeFirst) {
  const auto compare = [](Hex a, Hex b) { return Octets(a).CompareTo(Octets(b)); };
  // A single 0xFF comes before two zeros, because the size decides first. Bytes then compare as
  // unsigned, so 0x80 is above 0x7F.
  EXPECT_EQ(compare({0xFF}, {0, 0}), -1);
  EXPECT_EQ(compare({0x80}, {0x7F}), 1);
  EXPECT_EQ(compare({}, {}), 0);
  EXPECT_EQ(Octets().GetHashCode(), 1);
  EXPECT_EQ(Octets(Hex{1}).GetHashCode(), 32);
  EXPECT_EQ(Octets(Hex(3)).ToString(), "octets.size=3");
}

TEST(OctetsStream, Values) {
  const auto bytes = [](auto... values) {
    OctetsStream stream;
    (stream.Marshal(values), ...);
    return stream.GetBytes();
  };
  EXPECT_EQ(bytes(int32_t(1), int16_t(-2), int64_t(1)), (Hex{0, 0, 0, 1, 0xFF, 0xFE, 0, 0, 0, 0, 0, 0, 0, 1}));
  EXPECT_EQ(bytes(1.0f, 1.0, true), (Hex{0x3F, 0x80, 0, 0, 0x3F, 0xF0, 0, 0, 0, 0, 0, 0, 1}));
  // Strings are UTF-16 with the low byte first, so "ab" takes four bytes after its size.
  EXPECT_EQ(bytes("ab", ""), (Hex{4, 0x61, 0, 0x62, 0, 0}));
  // 40 characters make 80 bytes, and a size above 63 needs two bytes itself: 82.
  EXPECT_EQ(bytes(std::string(40, 'x')).size(), 82u);

  // Only the byte 1 reads as true; the 2 after it gives false.
  OctetsStream stream(Hex{1, 2, 0xFF, 0xFE, 0x3F, 0x80, 0, 0, 2, 7, 8, 4, 0x61, 0, 0x62, 0});
  EXPECT_TRUE(stream.Unmarshal_bool());
  EXPECT_FALSE(stream.Unmarshal_bool());
  EXPECT_EQ(stream.Unmarshal_short(), -2);
  EXPECT_EQ(stream.Unmarshal_float(), 1);
  EXPECT_EQ(stream.Unmarshal_Octets().GetBytes(), (Hex{7, 8}));
  EXPECT_EQ(stream.Unmarshal_string(), "ab");
  EXPECT_EQ(stream.Pos(), stream.Size());
}

TEST(OctetsStream, CompactNumbers) {
  struct Case {
    Hex bytes;
    int32_t number;
    bool written = true;  // the writer's own form
  };
  // The writer uses one byte up to 63, two up to 16383, four up to 536870911 and five beyond. The
  // reader also takes longer or unusual forms: 0x7F gives 127, and the low bits of 0xE7 are
  // ignored.
  const Case cases[] = {
      {{0}, 0},
      {{0x3F}, 63},
      {{0x7F}, 127, false},
      {{0x80, 0x40}, 64},
      {{0xBF, 0xFF}, 16383},
      {{0xC0, 0, 0x40, 0}, 16384},
      {{0xDF, 0xFF, 0xFF, 0xFF}, 536870911},
      {{0xE0, 0x20, 0, 0, 0}, 536870912},
      {{0xE7, 0, 0, 0, 5}, 5, false},
  };
  for (const Case& each : cases) {
    EXPECT_EQ(OctetsStream(each.bytes).Uncompact_uint32(), each.number);
    EXPECT_EQ(OctetsStream().Compact_uint32(each.number).GetBytes() == each.bytes, each.written);
  }
}

TEST(OctetsStream, AFailedReadNamesItselfAndStays) {
  struct Case {
    Hex bytes;
    void (*read)(OctetsStream&);
    const char* name;
    size_t pos = 0;
  };
  // The name is that of the innermost read that failed. The position stays at 0 except in the
  // five-byte form, where the leading 0xE0 is already consumed; a failed Unmarshal_Octets or
  // Unmarshal_string goes back to before its size.
  const Case cases[] = {
      {{}, [](auto& s) { s.Unmarshal_byte(); }, "Unmarshal_byte"},
      {{}, [](auto& s) { s.Unmarshal_bool(); }, "Unmarshal_byte"},
      {{1}, [](auto& s) { s.Unmarshal_short(); }, "Unmarshal_short"},
      {{1, 2, 3}, [](auto& s) { s.Unmarshal_int(); }, "Unmarshal_int"},
      {{1, 2, 3}, [](auto& s) { s.Unmarshal_float(); }, "Unmarshal_int"},
      {{1, 2, 3, 4, 5, 6, 7}, [](auto& s) { s.Unmarshal_double(); }, "Unmarshal_long"},
      {{}, [](auto& s) { s.Uncompact_uint32(); }, "Uncompact_uint32"},
      {{0x80}, [](auto& s) { s.Uncompact_uint32(); }, "Unmarshal_short"},
      {{0xC0, 1, 2}, [](auto& s) { s.Uncompact_uint32(); }, "Unmarshal_int"},
      {{0xE0, 1, 2, 3}, [](auto& s) { s.Uncompact_uint32(); }, "Unmarshal_int", 1},
      {{3, 1, 2}, [](auto& s) { s.Unmarshal_Octets(); }, "Unmarshal_Octets"},
      {{0xE0, 0x7F, 0xFF, 0xFF, 0xFF}, [](auto& s) { s.Unmarshal_Octets(); }, "Unmarshal_Octets"},
      {{0xE0, 0xFF, 0xFF, 0xFF, 0xFE, 1}, [](auto& s) { s.Unmarshal_string(); }, "Unmarshal_string"},
  };
  for (const Case& each : cases) {
    OctetsStream stream(each.bytes);
    try {
      each.read(stream);
      ADD_FAILURE() << each.name << " went through";
    } catch (const MarshalException& error) {
      EXPECT_STREQ(error.what(), each.name);
    }
    EXPECT_EQ(stream.Pos(), each.pos) << each.name;
  }
}

}  // namespace
