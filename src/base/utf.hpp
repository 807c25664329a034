#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace base {

// Texts are UTF-8. Lengths, cuts and character codes that people or servers see count UTF-16 units; half of a surrogate
// pair, which a cut may leave behind, is kept as three bytes of its own and survives the way there and back.

std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view units);

/// What some editors put before a text. It is no part of it.
constexpr std::string_view BYTE_ORDER_MARK = "\xEF\xBB\xBF";
inline std::string_view WithoutByteOrderMark(std::string_view text) {
  return text.substr(text.starts_with(BYTE_ORDER_MARK) ? BYTE_ORDER_MARK.size() : 0);
}

/// How many UTF-16 units a text has.
size_t LengthInUnits(std::string_view text);

/// `count` UTF-16 units from unit `start` on, or as many as there are.
std::string CutUnits(std::string_view text, size_t start, size_t count = std::string_view::npos);

/// The character at byte `at`, which moves behind it. A byte that starts none reads as U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& at);
void AppendCharacter(std::string& text, char32_t character);

}  // namespace base
