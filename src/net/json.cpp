/*
 * Converts between JSON and values in memory that are described by a Type. Reading starts in
 * ReadJson and goes down through ReadValue, which picks a reader by kind; the readers for records,
 * lists and maps call it again for their parts. What doesn't fit is thrown as a Misfit, gathers
 * its place on the way up through In, and leaves ReadJson as std::invalid_argument. Writing goes
 * down the same kinds in ToJson, and Joined lays out the finished members from the inside out.
 * Both directions must agree on the forms of maps, bytes and numbers that aren't finite.
 */
#include "net/json.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <nlohmann/json.hpp>

#include "net/plan.hpp"
#include "net/shared_record.hpp"

namespace kxio {
namespace {

using Json = nlohmann::ordered_json;

// The limit for a joined list or object by itself; the indentation and the name before it don't
// count.
constexpr size_t LINE = 110;

// Escapes line breaks too, which Joined relies on. Bytes that aren't UTF-8 are replaced instead of
// throwing, so such text doesn't come back the same.
std::string Quoted(const std::string& text) { return Json(text).dump(-1, ' ', false, Json::error_handler_t::replace); }

template <class N>
std::string Number(N number) {
  // JSON has no numbers for these three, so they become words in quotes, which AnyNumber compares
  // with.
  if (std::isfinite(number)) return fmt::format("{}", number);
  return std::isnan(number) ? "\"NaN\"" : number > 0 ? "\"Infinity\"" : "\"-Infinity\"";
}

/// Members on one line where they fit, else one below the other.
std::string Joined(char open, const std::vector<std::string>& members, char close) {
  // Two for the brackets, and two for a separator after each member, also the last. Three members
  // of 10 letters count as 38 but take 36, so the longest line has 108.
  size_t length = 2;
  for (const std::string& member : members) length += member.size() + 2;
  // A member that is already broken into lines forces its parents to break as well.
  const bool oneLine = length <= LINE && std::none_of(members.begin(), members.end(), [](const std::string& member) {
                         return member.find('\n') != member.npos;
                       });
  std::string out(1, open);
  for (const std::string& member : members) {
    if (&member != members.data()) out += oneLine ? ", " : ",";
    if (oneLine) {
      out += member;
      continue;
    }
    out += "\n  ";
    // Each line break within a member gets two more spaces, so every level around it indents it
    // once more. Only layout is touched, since breaks within text are escaped by then.
    for (char letter : member) out += letter == '\n' ? std::string("\n  ") : std::string(1, letter);
  }
  if (!oneLine) out += '\n';
  return out + close;
}

// Keys that can be the names of a JSON object. Maps with other keys are written as lists of pairs.
bool IsName(const Type& key) { return key.kind == Type::Text || key.kind == Type::Int32 || key.kind == Type::Int64; }

/// Something that doesn't fit. Its place is put together on the way up.
struct Misfit {
  std::string text;
  std::string place;
};

template <class Call>
void In(const std::string& place, Call call) {
  try {
    call();
  } catch (Misfit& misfit) {
    // Caught by reference and thrown on, so each level puts its part in front: "" becomes
    // ".price", then "[3].price". Other exceptions pass without a place.
    misfit.place = place + misfit.place;
    throw;
  }
}

template <class N>
N WholeNumber(const Json& json) {
  // Above the largest int64_t the conversion below would wrap to a negative number, which could
  // then pass the range check.
  const bool isTooBig =
      json.is_number_unsigned() && json.get<uint64_t>() > uint64_t(std::numeric_limits<int64_t>::max());
  // A number written with a fraction, even 7.0, is refused.
  if (!json.is_number_integer() || isTooBig) throw Misfit{"is no whole number", ""};
  const auto number = json.get<int64_t>();
  if (number < std::numeric_limits<N>::min() || number > std::numeric_limits<N>::max()) {
    throw Misfit{fmt::format("{} is beyond what fits", number), ""};
  }
  return static_cast<N>(number);
}

double AnyNumber(const Json& json) {
  if (json.is_number()) return json.get<double>();
  for (const double number : {NAN, INFINITY, -INFINITY}) {
    // Goes through Number, so that reading accepts exactly the words that writing uses.
    if (json == Json::parse(Number(number))) return number;
  }
  throw Misfit{"is no number", ""};
}

// The reference points into `json` and lasts no longer than it.
const std::string& TextOf(const Json& json) {
  if (!json.is_string()) throw Misfit{"is no text", ""};
  return json.get_ref<const std::string&>();
}

std::vector<uint8_t> Hexadecimal(std::string_view text) {
  std::vector<uint8_t> bytes(text.size() / 2);
  for (size_t i = 0; i < bytes.size(); ++i) {
    const char* at = text.data() + 2 * i;
    // Both digits must be used up: "1g" stops after the first and is refused. "0aff" gives the
    // bytes 10 and 255, and "0af" fails below for its odd length.
    if (std::from_chars(at, at + 2, bytes[i], 16).ptr != at + 2) throw Misfit{"is not hexadecimal", ""};
  }
  if (text.size() % 2) throw Misfit{"has half a byte", ""};
  return bytes;
}

void Require(bool isMet, const char* text) {
  if (!isMet) throw Misfit{text, ""};
}

// Declared ahead because the readers of records, lists and maps call it for their parts, and it
// calls them.
void ReadValue(const Type& type, void* value, const Json& json);

// Writes straight into the value, so a misfit midway leaves the fields before it already filled.
void ReadRecord(const Type& type, void* value, const Json& json) {
  const auto& fields = PlanOf(type).fields;
  const auto readField = [&](size_t i, const std::string& place, const Json& part) {
    In(place, [&] { ReadValue(*fields[i].type, At(value, fields[i].offset), part); });
  };
  if (json.is_array()) {
    // In a list only the position tells the field, so none may be left out: two values for three
    // fields are refused.
    if (json.size() != fields.size())
      throw Misfit{fmt::format("has {} values for {} fields", json.size(), fields.size()), ""};
    for (size_t i = 0; i < fields.size(); ++i) readField(i, fmt::format("[{}]", i), json[i]);
    return;
  }
  Require(json.is_object(), "is no record");
  for (const auto& [name, part] : json.items()) {
    const auto found = std::find_if(fields.begin(), fields.end(), [&](auto& field) { return field.name == name; });
    // An unknown name is an error, so a misspelt field doesn't quietly keep its default.
    if (found == fields.end()) throw Misfit{fmt::format("there is no field \"{}\"", name), ""};
    readField(found - fields.begin(), "." + name, part);
  }
}

void ReadItems(const Type& list, void* value, const Json& json) {
  Require(json.is_array(), "is no list");
  const Type& item = *list.parts[0];
  // The items must lie one after the other, item.size bytes apart, with room for all of the
  // JSON's.
  void* items = Refill(list, value, json.size());
  for (size_t i = 0; i < json.size(); ++i) {
    In(fmt::format("[{}]", i), [&] { ReadValue(item, At(items, i * item.size), json[i]); });
  }
}

void ReadTable(const Type& table, void* value, const Json& json) {
  // A table's first part is its list type. The rows are read into a list of their own and handed
  // over at the end, so a misfit in a row leaves the table untouched.
  const SharedRecord rows(*table.parts[0]);
  ReadItems(*table.parts[0], rows.Get(), json);
  table.append(value, rows.Get());
}

/// The key that a record of a map brings with it.
Json KeyIn(const Type& key, const Type& record, const Json& json) {
  Require(json.is_object() && record.kind == Type::Record, "needs a key");
  // With `id` as the first field, {"id": 7, "price": 5} gives the key 7. A key left out counts as
  // 0, which ReadValue then refuses if the key is text.
  if (key.kind != Type::Record) return json.value(std::string(PlanOf(record).fields.at(0).name), Json(0));
  Json fields = Json::object();
  for (const Plan::Field& field : PlanOf(key).fields) {
    // Names the record lacks are skipped, so those fields of the key keep their defaults.
    if (const auto found = json.find(field.name); found != json.end()) fields[std::string(field.name)] = *found;
  }
  return fields;
}

void ReadEntry(const Type& type, void* collection, const Json& key, const Json& mapped) {
  const bool isNew = AddEntry(type, collection, [&](void* keyPlace, void* mappedPlace) {
    // A set has no mapped part, so its place may be null and parts[1] must not be touched then.
    if (mappedPlace) ReadValue(*type.parts[1], mappedPlace, mapped);
    ReadValue(*type.parts[0], keyPlace, key);
  });
  Require(isNew, "comes twice");
}

void ReadEntries(const Type& type, void* value, const Json& json) {
  if (json.is_object()) {
    Require(type.kind == Type::Map, "is no list");
    const bool isByText = type.parts[0]->kind == Type::Text;
    for (const auto& [name, mapped] : json.items()) {
      In("." + name, [&, &name = name, &mapped = mapped] {
        // A text key is the name itself, others are parsed from it: "7" becomes 7. A name that
        // can't be parsed gives a discarded value instead of an exception, and ReadValue refuses
        // that as a misfit with its place.
        ReadEntry(type, value, isByText ? Json(name) : Json::parse(name, nullptr, false), mapped);
      });
    }
    return;
  }
  Require(json.is_array(), "is no list");
  for (size_t i = 0; i < json.size(); ++i) {
    const Json& each = json[i];
    In(fmt::format("[{}]", i), [&] {
      if (type.kind == Type::Set) return ReadEntry(type, value, each, each);
      // In a map a list of two is taken as key and value before anything else. A record that
      // brings its own key must therefore be an object, which KeyIn demands.
      if (each.is_array() && each.size() == 2) return ReadEntry(type, value, each[0], each[1]);
      ReadEntry(type, value, KeyIn(*type.parts[0], *type.parts[1], each), each);
    });
  }
}

void ReadValue(const Type& type, void* value, const Json& json) {
  switch (type.kind) {
    case Type::Bool:
      Require(json.is_boolean(), "is neither true nor false");
      As<bool>(value) = json.get<bool>();
      return;
    case Type::Byte:
      As<uint8_t>(value) = WholeNumber<uint8_t>(json);
      return;
    case Type::Int16:
      As<int16_t>(value) = WholeNumber<int16_t>(json);
      return;
    case Type::Int32:
      As<int32_t>(value) = WholeNumber<int32_t>(json);
      return;
    case Type::Int64:
      As<int64_t>(value) = WholeNumber<int64_t>(json);
      return;
    case Type::Float:
      As<float>(value) = static_cast<float>(AnyNumber(json));
      return;
    case Type::Double:
      As<double>(value) = AnyNumber(json);
      return;
    case Type::Text:
      As<Text>(value) = TextOf(json);
      return;
    case Type::Octets:
      // Decoded in full before Replace, so a misfit keeps the former bytes.
      As<Octets>(value).Replace(Hexadecimal(TextOf(json)));
      return;
    case Type::Record:
      return ReadRecord(type, value, json);
    case Type::List:
      return ReadItems(type, value, json);
    case Type::Table:
      return ReadTable(type, value, json);
    case Type::Set:
    case Type::Map:
      return ReadEntries(type, value, json);
  }
}

}  // namespace

std::string ToJson(const Type& type, const void* value) {
  std::vector<std::string> members;
  switch (type.kind) {
    case Type::Bool:
      return As<bool>(value) ? "true" : "false";
    case Type::Float:
      return Number(As<float>(value));
    case Type::Double:
      return Number(As<double>(value));
    case Type::Text:
      return Quoted(As<Text>(value).Stored());
    case Type::Octets:
      // Two digits for each byte, with a leading zero where needed, because Hexadecimal reads them
      // in pairs.
      return fmt::format("\"{:02x}\"", fmt::join(As<Octets>(value).Used(), ""));
    case Type::Record:
      for (const Plan::Field& field : PlanOf(type).fields) {
        members.push_back(fmt::format("\"{}\": {}", field.name, ToJson(*field.type, At(value, field.offset))));
      }
      return Joined('{', members, '}');
    case Type::List:
    case Type::Table: {
      // The rows of a table lie in a list, so their type is one level deeper.
      const Type& item = type.kind == Type::List ? *type.parts[0] : *type.parts[0]->parts[0];
      for (size_t i = 0; i < SizeOf(type, value); ++i) members.push_back(ToJson(item, ItemAt(item, value, i)));
      return Joined('[', members, ']');
    }
    case Type::Set:
      ForEachEntry(type, value, [&](const void* key, const void*) { members.push_back(ToJson(*type.parts[0], key)); });
      return Joined('[', members, ']');
    case Type::Map: {
      const Type& keyType = *type.parts[0];
      ForEachEntry(type, value, [&](const void* key, const void* mapped) {
        const std::string name = ToJson(keyType, key);
        const std::string member = ToJson(*type.parts[1], mapped);
        // A text key already has its quotes from Quoted, while a whole number gets them here: 7
        // becomes "7". Other keys make a pair in brackets.
        members.push_back(!IsName(keyType)             ? Joined('[', {name, member}, ']')
                          : keyType.kind == Type::Text ? name + ": " + member
                                                       : "\"" + name + "\": " + member);
      });
      return IsName(keyType) ? Joined('{', members, '}') : Joined('[', members, ']');
    }
    // Of the kinds that ReadValue knows, the four whole numbers end up here.
    default:
      return Show(type, value);
  }
}

void ReadJson(const Type& type, void* value, const Json& json) {
  try {
    ReadValue(type, value, json);
  } catch (const Misfit& misfit) {
    // The place is empty when the outermost value itself doesn't fit.
    throw std::invalid_argument(misfit.place.empty() ? misfit.text : misfit.place + ": " + misfit.text);
  }
}

void ReadJson(const Type& type, void* value, std::string_view text) {
  Json json;
  try {
    // The last two arguments turn on exceptions and let comments pass. Syntax errors become the
    // same exception type as misfits, so callers catch one.
    json = Json::parse(text, nullptr, true, true);
  } catch (const Json::exception& error) {
    throw std::invalid_argument(error.what());
  }
  ReadJson(type, value, json);
}

}  // namespace kxio
