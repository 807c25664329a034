#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

#include <nlohmann/json.hpp>

namespace engine {

/// A JSON value. Keys keep their order; 15 and 15.0 stay apart, and whole numbers are exact.
using Json = nlohmann::ordered_json;

/// Throws std::invalid_argument with the place of the fault when the text is not JSON.
Json ParseJson(std::string_view text);
/// On one line.
std::string WriteJson(const Json& json);

/// The member `key` of an object, if it is there and exactly of this kind: bool, int64_t, double or std::string.
template <class T, class AnyJson>
std::optional<T> FindJson(const AnyJson& object, std::string_view key) {
  const auto found = object.is_object() ? object.find(key) : object.end();
  if (found == object.end()) return {};
  if constexpr (std::same_as<T, bool>) {
    if (found->is_boolean()) return found->template get<bool>();
  } else if constexpr (std::same_as<T, int64_t>) {
    const bool fits = !found->is_number_unsigned() || found->template get<uint64_t>() <= std::numeric_limits<T>::max();
    if (found->is_number_integer() && fits) return found->template get<T>();
  } else if constexpr (std::same_as<T, double>) {
    if (found->is_number_float()) return found->template get<double>();
  } else {
    static_assert(std::same_as<T, std::string>);
    if (found->is_string()) return found->template get<std::string>();
  }
  return {};
}

}  // namespace engine
