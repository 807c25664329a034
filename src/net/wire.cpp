#include "net/wire.hpp"

namespace kxio {

namespace {

constexpr uint32_t UNREADABLE = 0xFFFD;

/// Calls `use(character)` for every character of the text.
template <class Use>
void ForEachCharacter(std::string_view text, Use use) {
  const auto* at = reinterpret_cast<const uint8_t*>(text.data());
  const auto* end = at + text.size();
  while (at != end) {
    const uint8_t first = *at++;
    if (first < 0x80) {
      use(first);
      continue;
    }
    const int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 && first < 0xF0 ? 2 : first >= 0xC2 && first < 0xE0 ? 1 : 0;
    uint32_t character = first & (0x3F >> more);
    bool whole = more > 0 && end - at >= more;
    for (int i = 0; whole && i < more; ++i) {
      whole = (at[i] & 0xC0) == 0x80;
      character = character << 6 | (at[i] & 0x3F);
    }
    static constexpr uint32_t LEAST[] = {0, 0x80, 0x800, 0x10000};
    whole = whole && character >= LEAST[more] && character <= 0x10FFFF;
    if (whole) at += more;
    use(whole ? character : UNREADABLE);
  }
}

void AppendUtf8(std::string& out, uint32_t character) {
  if (character < 0x80) {
    out += static_cast<char>(character);
  } else if (character < 0x800) {
    out += {static_cast<char>(0xC0 | character >> 6), static_cast<char>(0x80 | (character & 0x3F))};
  } else if (character < 0x10000) {
    out += {static_cast<char>(0xE0 | character >> 12), static_cast<char>(0x80 | (character >> 6 & 0x3F)),
            static_cast<char>(0x80 | (character & 0x3F))};
  } else {
    out += {static_cast<char>(0xF0 | character >> 18), static_cast<char>(0x80 | (character >> 12 & 0x3F)),
            static_cast<char>(0x80 | (character >> 6 & 0x3F)), static_cast<char>(0x80 | (character & 0x3F))};
  }
}

bool IsHighSurrogate(uint32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool IsLowSurrogate(uint32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

}  // namespace

void Reader::Fail(const char* read) { throw MarshalException(read); }

void AppendCompact(Octets& out, int32_t number) {
  const auto x = static_cast<uint32_t>(number);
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

size_t Utf16Length(std::string_view text) {
  size_t length = 0;
  ForEachCharacter(text, [&](uint32_t character) { length += character < 0x10000 ? 1 : 2; });
  return length;
}

void AppendUtf16(Octets& out, std::string_view text) {
  const size_t size = Utf16Length(text) * 2;
  AppendCompact(out, static_cast<int32_t>(size));
  uint8_t* place = out.Extend(size);
  const auto put = [&](uint32_t unit) {
    *place++ = static_cast<uint8_t>(unit);
    *place++ = static_cast<uint8_t>(unit >> 8);
  };
  ForEachCharacter(text, [&](uint32_t character) {
    if (character < 0x10000) return put(character);
    put(0xD800 + ((character - 0x10000) >> 10));
    put(0xDC00 + ((character - 0x10000) & 0x3FF));
  });
}

std::string ParseUtf16(std::span<const uint8_t> bytes) {
  std::string text;
  text.reserve(bytes.size() / 2);
  const size_t units = bytes.size() / 2;
  const auto unit = [&](size_t i) -> uint32_t { return bytes[2 * i] | bytes[2 * i + 1] << 8; };
  for (size_t i = 0; i < units; ++i) {
    uint32_t character = unit(i);
    if (IsHighSurrogate(character) && i + 1 < units && IsLowSurrogate(unit(i + 1))) {
      character = 0x10000 + ((character - 0xD800) << 10) + (unit(++i) - 0xDC00);
    }
    AppendUtf8(text, character);
  }
  if (bytes.size() % 2) AppendUtf8(text, UNREADABLE);
  return text;
}

}  // namespace kxio
