/*
 * Parses numbers, picks English ordinal endings and throws on behalf of the header's templates,
 * with TryParse linking only for the four types instantiated at the end.
 */
#include "base/numbers.hpp"

#include <charconv>
#include <stdexcept>

#include <fmt/format.h>

#include "base/text.hpp"

namespace base {

void ThrowIndivisible(int64_t value, int64_t divisor) {
  throw std::domain_error(fmt::format("{} cannot be divided by {}", value, divisor));
}

void ThrowNoNumber(std::string_view text) {
  throw std::invalid_argument(fmt::format("\"{}\" is not a number that fits here", text));
}

std::string_view OrdinalSuffix(int32_t number) {
  static constexpr std::string_view SUFFIXES[] = {"th", "st", "nd", "rd", "th", "th", "th", "th", "th", "th"};
  // The remainder comes first, since std::abs has no answer for the lowest int32_t. 111 leaves 11
  // and gets "th", 122 leaves 22 and gets "nd".
  const int32_t last = std::abs(number % 100);
  return last >= 11 && last <= 13 ? "th" : SUFFIXES[last % 10];
}

template <class T>
std::optional<T> TryParse(std::string_view text) {
  text = Trim(text);
  // std::from_chars takes a minus but no plus. "+-5" keeps its plus and so fails instead of
  // passing as -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value{};
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, value);
  if (error != std::errc() || stop != end) return {};
  if constexpr (std::floating_point<T>) {
    if (!std::isfinite(value)) return {};  // written out as "inf" or "nan"
  }
  return value;
}

template std::optional<int32_t> TryParse(std::string_view);
template std::optional<int64_t> TryParse(std::string_view);
template std::optional<float> TryParse(std::string_view);
template std::optional<double> TryParse(std::string_view);

}  // namespace base
