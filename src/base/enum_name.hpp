#pragma once

#include <array>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace base {

/// The name of an enumeration's value as its declaration has it: `EnumName<Color::Red>()` is "Red".
template <auto value>
constexpr std::string_view EnumName() {
  // "… [with auto value = kx::Color::Red; …]"
  const std::string_view text = __PRETTY_FUNCTION__;
  const size_t end = text.find_first_of(";]", text.find("value = "));
  const size_t start = text.find_last_of(":)= ", end - 1) + 1;
  return text.substr(start, end - start);
}

/// The same for a value from 0 up to below `count` that is known only when the program runs; the number where it has
/// no name.
template <class E, size_t count = 32>
std::string EnumName(E value) {
  static constexpr auto names = []<size_t... i>(std::index_sequence<i...>) {
    return std::array{EnumName<static_cast<E>(i)>()...};
  }
  (std::make_index_sequence<count>());
  const auto number = static_cast<std::underlying_type_t<E>>(value);
  const auto index = static_cast<size_t>(number);  // of a negative number far too large
  return index < count ? std::string(names[index]) : std::to_string(number);
}

}  // namespace base
