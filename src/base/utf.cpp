/*
 * Converts texts between UTF-8 and UTF-16, and measures and cuts UTF-8 by UTF-16 units.
 * NextCharacter does the decoding of UTF-8 and Put the encoding; the other functions loop over
 * these two. A lone surrogate half passes both as an ordinary three-byte character.
 */
#include "base/utf.hpp"

#include <algorithm>

namespace base {
namespace {

constexpr char32_t UNREADABLE = 0xFFFD;

bool IsHighHalf(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool IsLowHalf(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

/// Writes a character and returns the place behind it.
char* Put(char* at, char32_t character) {
  const auto add = [&](char32_t byte) { *at++ = static_cast<char>(byte); };
  if (character < 0x80) {
    add(character);
    return at;
  }
  if (character < 0x800) {
    add(0xC0 | character >> 6);
  } else {
    if (character < 0x10000) {
      add(0xE0 | character >> 12);
    } else {
      add(0xF0 | character >> 18);
      add(0x80 | (character >> 12 & 0x3F));
    }
    add(0x80 | (character >> 6 & 0x3F));
  }
  add(0x80 | (character & 0x3F));
  return at;
}

}  // namespace

// `at` must lie within the text. On a fault only the first byte is consumed, so reading goes on at
// the very next one.
char32_t NextCharacter(std::string_view text, size_t& at) {
  const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned char first = byte(at++);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4 || text.size() - at < static_cast<size_t>(more)) return UNREADABLE;
  // Keeps the payload of the first byte: the mask is 0x1F, 0x0F or 0x07 for one, two or three
  // bytes to follow.
  char32_t character = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    if ((byte(at + i) & 0xC0) != 0x80) return UNREADABLE;
    character = character << 6 | (byte(at + i) & 0x3F);
  }
  // Longer than needed, or beyond the last character there is.
  if (character < (more == 3 ? 0x10000 : more == 2 ? 0x800 : 0x80) || character > 0x10FFFF) return UNREADABLE;
  at += more;
  return character;
}

void AppendCharacter(std::string& text, char32_t character) {
  char bytes[4];
  text.append(bytes, Put(bytes, character));
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string units;
  // No character has more units than bytes, so this is enough room.
  units.reserve(text.size());
  for (size_t at = 0; at < text.size();) {
    const char32_t character = NextCharacter(text, at);
    if (character < 0x10000) {
      units += static_cast<char16_t>(character);
    } else {
      // 0xD7C0 is 0xD800 less 0x10000 >> 10. U+1F600 gives 0xD7C0 + 0x7D = 0xD83D, then 0xDC00 |
      // 0x200 = 0xDE00.
      units += static_cast<char16_t>(0xD7C0 + (character >> 10));
      units += static_cast<char16_t>(0xDC00 | (character & 0x3FF));
    }
  }
  return units;
}

std::string ToUtf8(std::u16string_view units) {
  std::string text;
  char piece[256];
  char* end = piece;
  for (size_t i = 0; i < units.size(); ++i) {
    // Put writes up to four bytes, so the piece is emptied as soon as fewer are free.
    if (end > std::end(piece) - 4) {
      text.append(piece, end);
      end = piece;
    }
    char32_t character = units[i];
    if (IsHighHalf(character) && i + 1 < units.size() && IsLowHalf(units[i + 1])) {
      character = 0x10000 + ((character & 0x3FF) << 10) + (units[++i] & 0x3FF);
    }
    end = Put(end, character);
  }
  text.append(piece, end);
  return text;
}

size_t LengthInUnits(std::string_view text) {
  size_t length = 0;
  for (size_t at = 0; at < text.size();) length += NextCharacter(text, at) < 0x10000 ? 1 : 2;
  return length;
}

std::string CutUnits(std::string_view text, size_t start, size_t count) {
  const std::u16string units = ToUtf16(text);
  // substr throws for a start beyond the end, so the start is capped and such a cut comes out
  // empty.
  return ToUtf8(std::u16string_view(units).substr(std::min(start, units.size()), count));
}

}  // namespace base
