#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace base {

/// What a place in a pattern can show: a text, a truth value or a number.
class FormatValue {
 public:
  FormatValue(std::same_as<bool> auto value) : _value(value) {}
  FormatValue(float value) : _value(value) {}
  FormatValue(double value) : _value(value) {}
  template <std::integral T>
  requires(!std::same_as<T, bool>) FormatValue(T value) : _value(static_cast<int64_t>(value)) {}
  FormatValue(std::string value) : _value(std::move(value)) {}
  FormatValue(std::string_view value) : _value(std::string(value)) {}
  FormatValue(const char* value) : _value(std::string(value)) {}
  /// Texts of other kinds, such as those of records.
  template <class T>
  requires(std::is_class_v<T>&& std::convertible_to<const T&, std::string>) FormatValue(const T& value)
      : _value(static_cast<std::string>(value)) {}

  /// Written by a number format: "D2", "F1", "N0" or a picture such as "0,0", "#0.0" and "0%". Texts and truth values
  /// need none, and numbers without one print as short as they can.
  std::string Print(std::string_view format = {}) const;

 private:
  std::variant<std::string, bool, int64_t, float, double> _value;
};

/// Fills the places of a pattern: "{0}/{1:D2}". Patterns come from downloaded texts, so whatever makes no sense in one,
/// and a place without a value, prints as it stands.
std::string Format(std::string_view pattern, std::span<const FormatValue> values);

template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
  const std::initializer_list<FormatValue> list = {FormatValue(values)...};
  return Format(pattern, std::span<const FormatValue>(list.begin(), list.size()));
}

/// A single value as people read it: "1.5", "True".
inline std::string ToText(const FormatValue& value) { return value.Print(); }

}  // namespace base
