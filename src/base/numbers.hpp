#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

namespace base {

// The four ways of rounding. Each screen and formula has its own, and players compare the results.
inline auto RoundHalfToEven(std::floating_point auto value) { return std::nearbyint(value); }
inline auto RoundHalfAway(std::floating_point auto value) { return std::round(value); }
/// Adds a half and drops the fraction: −1.2 becomes 0.
template <std::floating_point T>
T RoundByHalf(T value) {
  return std::trunc(value + T(0.5));
}
inline auto RoundUp(std::floating_point auto value) { return std::ceil(value); }

/// Drops the fraction. What does not fit becomes the nearest number that does, and NaN becomes 0.
template <std::integral Int = int32_t, std::floating_point Float>
Int ToInt(Float value) {
  using Limits = std::numeric_limits<Int>;
  if (std::isnan(value)) return 0;
  if (value <= static_cast<Float>(Limits::min())) return Limits::min();
  // The highest whole number itself may lie between two floats, the one above it never does.
  if (value >= std::ldexp(Float(1), Limits::digits)) return Limits::max();
  return static_cast<Int>(value);
}

[[noreturn]] void ThrowIndivisible(int64_t value, int64_t divisor);

/// Whole division as formulas use it on numbers from servers and tables: no divisor can end the program, it throws.
template <std::signed_integral A, std::signed_integral B>
std::common_type_t<A, B> idiv(A value, B divisor) {
  using Int = std::common_type_t<A, B>;
  if (divisor == 0 || (divisor == -1 && value == std::numeric_limits<Int>::min())) ThrowIndivisible(value, divisor);
  return static_cast<Int>(value) / static_cast<Int>(divisor);
}

/// What `idiv` leaves over.
template <std::signed_integral A, std::signed_integral B>
std::common_type_t<A, B> imod(A value, B divisor) {
  using Int = std::common_type_t<A, B>;
  if (divisor == 0) ThrowIndivisible(value, divisor);
  return divisor == -1 ? 0 : static_cast<Int>(value) % static_cast<Int>(divisor);
}

/// Equal but for the last digits that a calculation in single precision may cost.
inline bool IsNear(float a, float b) {
  const float tolerance = 0.000001f * std::max(std::fabs(a), std::fabs(b));
  return a == b || std::fabs(a - b) < std::max(tolerance, 8 * std::numeric_limits<float>::denorm_min());
}

/// What English puts behind the number of a place: "st" for 1, "th" for 11.
std::string_view OrdinalSuffix(int32_t number);

/// The number that a text holds, blanks around it and a sign allowed; none when there is more or it does not fit.
/// For int32_t, int64_t, float and double.
template <class T>
std::optional<T> TryParse(std::string_view text);

template <class T>
T ParseOr(std::string_view text, T otherwise) {
  return TryParse<T>(text).value_or(otherwise);
}

[[noreturn]] void ThrowNoNumber(std::string_view text);

/// Throws std::invalid_argument when the text is no such number.
template <class T = int32_t>
T Parse(std::string_view text) {
  const std::optional<T> value = TryParse<T>(text);
  if (!value) ThrowNoNumber(text);
  return *value;
}

}  // namespace base
