/*
 * Turns numbers, byte strings and texts into the wire's form, and texts back from it. The Append
 * functions grow the caller's Octets at its end, and byte strings and texts lead with a compact
 * length counted in bytes. Texts first take a fast path for plain ASCII; when that meets anything
 * else, its result is dropped and the conversions of base do the work.
 */
#include "net/wire.hpp"

#include "base/utf.hpp"

namespace kxio {

namespace {

template <class N>
N Load(const void* place) {
  N number;
  std::memcpy(&number, place, sizeof(N));
  return number;
}

// Nearly all texts are short and plain ASCII: four letters at a time. Both tell whether there was nothing else.

bool Widen(const char* text, size_t size, uint8_t* out) {
  uint32_t seen = 0;
  size_t i = 0;
  for (; i + 4 <= size; i += 4) {
    const uint32_t letters = Load<uint32_t>(text + i);
    seen |= letters;
    // Spreads four letters over four units: "abcd", loaded as 0x64636261, becomes
    // 0x0000646300006261 here and 0x0064006300620061 on the next line.
    uint64_t units = (letters | uint64_t(letters) << 16) & 0x0000FFFF0000FFFF;
    units = (units | units << 8) & 0x00FF00FF00FF00FF;
    std::memcpy(out + 2 * i, &units, 8);
  }
  for (; i < size; ++i) {
    seen |= static_cast<uint8_t>(text[i]);
    out[2 * i] = static_cast<uint8_t>(text[i]);
    out[2 * i + 1] = 0;
  }
  return !(seen & 0x80808080);
}

bool Narrow(const uint8_t* units, size_t size, char* out) {
  uint64_t seen = 0;
  size_t i = 0;
  for (; i + 4 <= size; i += 4) {
    uint64_t letters = Load<uint64_t>(units + 2 * i);
    seen |= letters;
    letters = (letters | letters >> 8) & 0x0000FFFF0000FFFF;
    const auto packed = static_cast<uint32_t>(letters | letters >> 16);
    std::memcpy(out + i, &packed, 4);
  }
  for (; i < size; ++i) {
    const auto unit = Load<uint16_t>(units + 2 * i);
    seen |= unit;
    out[i] = static_cast<char>(unit);
  }
  return !(seen & 0xFF80FF80FF80FF80);
}

}  // namespace

void Reader::Fail(const char* read) { throw MarshalException(read); }

void AppendCompact(Octets& out, int32_t number) {
  const auto x = static_cast<uint32_t>(number);
  // The top bits of the first byte tell Reader::Compact the length: 100 is written as 0x80 0x64. A
  // negative number is huge once unsigned, so it takes the five-byte form and comes back
  // unchanged.
  if (x < 0x40) {
    AppendBigEndian<uint8_t>(out, x);
  } else if (x < 0x4000) {
    AppendBigEndian<uint16_t>(out, x | 0x8000);
  } else if (x < 0x20000000) {
    AppendBigEndian<uint32_t>(out, x | 0xC0000000);
  } else {
    AppendBigEndian<uint8_t>(out, 0xE0);
    AppendBigEndian<uint32_t>(out, x);
  }
}

void AppendBytes(Octets& out, std::span<const uint8_t> bytes) {
  AppendCompact(out, static_cast<int32_t>(bytes.size()));
  std::copy(bytes.begin(), bytes.end(), out.Extend(bytes.size()));
}

void AppendUtf16(Octets& out, std::string_view text) {
  const size_t start = out.Size();
  // Two bytes a letter is right for ASCII only, so a failed Widen must take back this length as
  // well as the letters.
  AppendCompact(out, static_cast<int32_t>(text.size() * 2));
  if (Widen(text.data(), text.size(), out.Extend(text.size() * 2))) return;
  out.Truncate(start);
  const std::u16string units = base::ToUtf16(text);
  AppendBytes(out, {reinterpret_cast<const uint8_t*>(units.data()), units.size() * 2});
}

std::string ParseUtf16(std::span<const uint8_t> bytes) {
  std::u16string units(bytes.size() / 2, 0);
  std::copy_n(bytes.data(), units.size() * 2, reinterpret_cast<uint8_t*>(units.data()));
  // A leftover odd byte can't be a unit, so it becomes one replacement character.
  if (bytes.size() % 2) units += u'\uFFFD';
  return base::ToUtf8(units);
}

void ParseUtf16(std::span<const uint8_t> bytes, Text& text) {
  const size_t size = bytes.size() / 2;
  char letters[256];
  if (size <= sizeof(letters) && bytes.size() % 2 == 0 && Narrow(bytes.data(), size, letters)) {
    text.Assign({letters, size});
  } else {
    text = ParseUtf16(bytes);
  }
}

}  // namespace kxio
