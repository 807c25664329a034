/*
 * Trims, replaces, splits and compares text, and breaks the marks in what players wrote. Whatever
 * depends on letters goes character by character through one shared locale, while trimming,
 * replacing and splitting work on bytes. Views that come back point into the caller's text;
 * strings are new.
 */
#include "base/text.hpp"

#include <locale.h>
#include <cctype>
#include <clocale>
#include <cwctype>

#include "base/utf.hpp"

namespace base {
namespace {

/// Knows the letters of all scripts and no country's own rules. Without it only ASCII has cases.
locale_t Letters() {
  // Null where the system has no such locale, which is why each use tests it and falls back to
  // ASCII.
  static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return letters;
}

template <class Change>
std::string ChangeEach(std::string_view text, Change change) {
  std::string changed;
  changed.reserve(text.size());
  // NextCharacter moves `at` on, so the loop has no step of its own.
  for (size_t at = 0; at < text.size();) AppendCharacter(changed, change(NextCharacter(text, at)));
  return changed;
}

char32_t Lower(char32_t character) {
  if (character < 0x80) return character >= 'A' && character <= 'Z' ? character + 32 : character;
  return Letters() ? towlower_l(character, Letters()) : character;
}

char32_t Upper(char32_t character) {
  if (character < 0x80) return character >= 'a' && character <= 'z' ? character - 32 : character;
  return Letters() ? towupper_l(character, Letters()) : character;
}

}  // namespace

std::string_view Trim(std::string_view text) {
  constexpr std::string_view BLANKS = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(BLANKS);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(BLANKS) - first + 1);
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  size_t at = 0;
  // An empty `from` would be found at the same place for ever, so the text then stays as it is.
  // What was put in isn't searched again: "aa" to "a" turns "aaaa" into "aa".
  for (size_t found; !from.empty() && (found = text.find(from, at)) != text.npos; at = found + from.size()) {
    result.append(text, at, found - at).append(to);
  }
  return result.append(text, at);
}

std::string Verbatim(std::string_view written) {
  // Its beginning may complete a mark that the text before it has begun, as the tag does in "[{0}]".
  const std::string_view first = written.substr(0, written.find(']'));
  // Without a "]" `first` is the whole text, so both "ff0000" and "ff0000]..." count as a colour
  // that a "[" before them would complete.
  const bool isColor = first.size() == 6 && first.find_first_not_of("0123456789abcdefABCDEF") == first.npos;
  const bool beginsWithMark = isColor || first == "-" || written.starts_with("##") || written.starts_with("@@");
  const std::string mark(VERBATIM_MARK);
  return (beginsWithMark ? mark : "") + Replace(written, "[", "[" + mark);
}

std::string ToLower(std::string_view text) { return ChangeEach(text, Lower); }
std::string ToUpper(std::string_view text) { return ChangeEach(text, Upper); }

// The sizes in bytes can't be compared up front, because the two cases of a letter may differ in
// length in UTF-8. Each text therefore has its own index, and both must be used up at the end, or
// "ab" would equal "abc".
bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  size_t i = 0, j = 0;
  while (i < a.size() && j < b.size()) {
    if (Lower(NextCharacter(a, i)) != Lower(NextCharacter(b, j))) return false;
  }
  return i == a.size() && j == b.size();
}

bool IsWordCharacter(char32_t character) {
  if (character == '_') return true;
  return Letters() ? iswalnum_l(character, Letters()) : character < 0x80 && std::isalnum(static_cast<int>(character));
}

// There is one piece more than there are separators, so an empty text gives one empty piece, and
// "a|" gives "a" and "".
std::vector<std::string> Split(std::string_view text, std::string_view separators) {
  std::vector<std::string> pieces;
  for (size_t at = 0;;) {
    const size_t end = text.find_first_of(separators, at);
    // At the last piece `end` is npos, and substr cuts the oversized length to what is left.
    pieces.emplace_back(text.substr(at, end - at));
    if (end == text.npos) return pieces;
    at = end + 1;
  }
}

std::vector<std::string> SplitFilled(std::string_view text, std::string_view separators) {
  std::vector<std::string> pieces = Split(text, separators);
  std::erase(pieces, "");
  return pieces;
}

}  // namespace base
