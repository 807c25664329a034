#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/numbers.hpp"

/// The settings of the table "tclient_config", which the operators change without a new client.
namespace kx {

/// None when the table doesn't have it.
std::optional<std::string> ClientSetting(std::string_view key);

/// `otherwise` stands for a setting that is missing or no number.
template <class Number>
Number ClientNumber(std::string_view key, Number otherwise) {
  return ParseOr(ClientSetting(key).value_or(""), otherwise);
}

}  // namespace kx
