#pragma once

#include <string>
#include <string_view>

#include <nlohmann/json_fwd.hpp>

#include "net/record.hpp"

namespace kxio {

/// Fills a value from JSON as people write it. Throws std::invalid_argument with the place of whatever doesn't fit:
/// "[3].price: is no whole number".
///
/// A record is an object of its fields by name, of which those left out keep their defaults, or a list of all its
/// fields. A list, a set or a table is a list. A map is an object, {"7": …}, a list of pairs, [[7, …]], or a list of
/// its values, where these are records: their first field is the key then, or those fields that the key has too. Byte
/// strings are hexadecimal.
void ReadJson(const Type& type, void* value, const nlohmann::ordered_json& json);

/// The same from text, in which "//" opens a comment.
void ReadJson(const Type& type, void* value, std::string_view text);

/// A value as JSON that people can read, and ReadJson too.
std::string ToJson(const Type& type, const void* value);

template <Record R, class Json>
R FromJson(const Json& json) {
  R record;
  ReadJson(TypeOf<R>(), &record, json);
  return record;
}
template <Record R>
std::string ToJson(const R& record) {
  return ToJson(TypeOf<R>(), &record);
}

}  // namespace kxio
