#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/numbers.hpp"

namespace base {

std::string_view Trim(std::string_view text);

/// Every `from` turned into `to`, from left to right.
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

/// What a player wrote, made fit to be shown, alone or within a text of the game: it reads the same, but no "[rrggbb]"
/// in it is a colour and no "##" or "@@" a key. For the screen only; what is sent, kept or compared stays as written.
std::string Verbatim(std::string_view written);
/// What `Verbatim` breaks those marks with: the word joiner, which takes no room.
constexpr std::string_view VERBATIM_MARK = "\u2060";

// Upper and lower case of any script, the same on every device.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);
/// Whether it is a part of words: a letter or digit of any script, or "_".
bool IsWordCharacter(char32_t character);

/// The pieces between any of the separating characters, empty ones included: "a||b" has three.
std::vector<std::string> Split(std::string_view text, std::string_view separators);
/// The same without the empty ones: "a||b" has two.
std::vector<std::string> SplitFilled(std::string_view text, std::string_view separators);

/// The numbers of a list such as "3|14|15". Empty pieces are skipped, and so is what is no number, unless `bad` takes
/// its place.
template <class T = int32_t>
std::vector<T> ParseNumbers(std::string_view text, std::string_view separators, std::optional<T> bad = {}) {
  std::vector<T> numbers;
  for (const std::string& piece : SplitFilled(text, separators)) {
    if (const std::optional<T> number = TryParse<T>(piece); number || bad) numbers.push_back(number ? *number : *bad);
  }
  return numbers;
}

/// The rows of a list of lists such as "13_50_2#22_50_1". Empty rows are skipped.
template <class T = int32_t>
std::vector<std::vector<T>> ParseRows(std::string_view text, std::string_view rowSeparators,
                                      std::string_view separators, std::optional<T> bad = {}) {
  std::vector<std::vector<T>> rows;
  for (const std::string& row : SplitFilled(text, rowSeparators)) rows.push_back(ParseNumbers<T>(row, separators, bad));
  return rows;
}

}  // namespace base
