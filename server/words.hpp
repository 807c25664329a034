#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "net/text.hpp"

namespace server {

kxio::Text WordsWith(std::string_view key, std::initializer_list<std::string> values);

/// A text that each client shows in its own language: `Words("PUSH_FRIEND_REQUEST", role.name)` is the text of that key
/// with the name at "{0}". Values are numbers or texts; those that begin with "##" are translated too.
template <class... Values>
kxio::Text Words(std::string_view key, const Values&... values) {
  [[maybe_unused]] const auto spell = [](const auto& value) -> std::string {
    if constexpr (requires { std::to_string(value); }) {
      return std::to_string(value);
    } else {
      return kxio::Text(value).Stored();
    }
  };
  return WordsWith(key, {spell(values)...});
}

}  // namespace server
