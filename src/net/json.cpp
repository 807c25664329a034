#include "net/json.hpp"

#include <algorithm>
#include <charconv>
#include <limits>
#include <memory>
#include <stdexcept>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "net/plan.hpp"

namespace kxio {
namespace {

using Json = nlohmann::ordered_json;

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
    misfit.place = place + misfit.place;
    throw;
  }
}

template <class N>
N WholeNumber(const Json& json) {
  const bool isTooBig = json.is_number_unsigned() && json.get<uint64_t>() > uint64_t(std::numeric_limits<int64_t>::max());
  if (!json.is_number_integer() || isTooBig) throw Misfit{"is no whole number", ""};
  const auto number = json.get<int64_t>();
  if (number < std::numeric_limits<N>::min() || number > std::numeric_limits<N>::max()) {
    throw Misfit{fmt::format("{} is beyond what fits", number), ""};
  }
  return static_cast<N>(number);
}

double Number(const Json& json) {
  if (!json.is_number()) throw Misfit{"is no number", ""};
  return json.get<double>();
}

const std::string& TextOf(const Json& json) {
  if (!json.is_string()) throw Misfit{"is no text", ""};
  return json.get_ref<const std::string&>();
}

std::vector<uint8_t> Hexadecimal(std::string_view text) {
  std::vector<uint8_t> bytes(text.size() / 2);
  for (size_t i = 0; i < bytes.size(); ++i) {
    const char* at = text.data() + 2 * i;
    if (std::from_chars(at, at + 2, bytes[i], 16).ptr != at + 2) throw Misfit{"is not hexadecimal", ""};
  }
  if (text.size() % 2) throw Misfit{"has half a byte", ""};
  return bytes;
}

void Require(bool isMet, const char* text) {
  if (!isMet) throw Misfit{text, ""};
}

std::vector<std::string_view> NamesOf(const Type& record) {
  std::vector<std::string_view> names;
  for (std::string_view left = record.names ? record.names : ""; names.size() < record.partCount;) {
    names.push_back(left.substr(0, left.find(',')));
    left.remove_prefix(names.back().size() + 1);
  }
  return names;
}

void ReadValue(const Type& type, void* value, const Json& json);

void ReadRecord(const Type& type, void* value, const Json& json) {
  const auto& fields = PlanOf(type).fields;
  const auto readField = [&](size_t i, const std::string& place, const Json& part) {
    In(place, [&] { ReadValue(*fields[i].type, static_cast<char*>(value) + fields[i].offset, part); });
  };
  if (json.is_array()) {
    if (json.size() != fields.size()) throw Misfit{fmt::format("has {} values for {} fields", json.size(), fields.size()), ""};
    for (size_t i = 0; i < fields.size(); ++i) readField(i, fmt::format("[{}]", i), json[i]);
    return;
  }
  Require(json.is_object(), "is no record");
  const auto names = NamesOf(type);
  for (const auto& [name, part] : json.items()) {
    const auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) throw Misfit{fmt::format("there is no field \"{}\"", name), ""};
    readField(found - names.begin(), "." + name, part);
  }
}

void ReadItems(const Type& list, void* value, const Json& json) {
  Require(json.is_array(), "is no list");
  list.destroy(value, 1);
  list.create(value, 1);
  if (json.empty()) return;
  const Type& item = *list.parts[0];
  ListBody* body = ListBody::New(json.size(), item.size);
  *static_cast<ListBody**>(value) = body;
  item.create(body->items, json.size());
  body->size = static_cast<uint32_t>(json.size());
  for (size_t i = 0; i < json.size(); ++i) {
    In(fmt::format("[{}]", i), [&] { ReadValue(item, static_cast<char*>(body->items) + i * item.size, json[i]); });
  }
}

void ReadTable(const Type& table, void* value, const Json& json) {
  const Type& list = *table.parts[0];
  const std::unique_ptr<char[]> place(new char[list.size]);
  list.create(place.get(), 1);
  const auto end = [&](void* rows) { list.destroy(rows, 1); };
  const std::unique_ptr<void, decltype(end)> rows(place.get(), end);
  ReadItems(list, rows.get(), json);
  table.append(value, rows.get());
}

/// The key that a record of a map brings with it.
Json KeyIn(const Type& key, const Type& record, const Json& json) {
  Require(json.is_object() && record.kind == Type::Record, "needs a key");
  if (key.kind != Type::Record) return json.value(std::string(NamesOf(record).at(0)), Json(0));
  Json fields = Json::object();
  for (const std::string_view name : NamesOf(key)) {
    if (const auto found = json.find(name); found != json.end()) fields[std::string(name)] = *found;
  }
  return fields;
}

void AddEntry(const Type& type, void* collection, const Json& key, const Json& mapped) {
  std::unique_ptr<EntryType::Node, void (*)(EntryType::Node*)> node(type.entry->make(), type.entry->drop);
  const EntryType::Parts parts = type.entry->parts(node.get());
  if (parts.value) ReadValue(*type.parts[1], const_cast<void*>(parts.value), mapped);
  ReadValue(*type.parts[0], const_cast<void*>(parts.key), key);
  Require(type.entry->link(collection, node.get()), "comes twice");
  node.release();
}

void ReadEntries(const Type& type, void* value, const Json& json) {
  if (json.is_object()) {
    Require(type.kind == Type::Map, "is no list");
    const bool isByText = type.parts[0]->kind == Type::Text;
    for (const auto& [name, mapped] : json.items()) {
      In("." + name, [&, &name = name, &mapped = mapped] {
        const Json key = isByText ? Json(name) : Json::parse(name, nullptr, false);
        AddEntry(type, value, key, mapped);
      });
    }
    return;
  }
  Require(json.is_array(), "is no list");
  for (size_t i = 0; i < json.size(); ++i) {
    In(fmt::format("[{}]", i), [&] {
      AddEntry(type, value, type.kind == Type::Set ? json[i] : KeyIn(*type.parts[0], *type.parts[1], json[i]), json[i]);
    });
  }
}

void ReadValue(const Type& type, void* value, const Json& json) {
  switch (type.kind) {
    case Type::Bool:
      Require(json.is_boolean(), "is neither true nor false");
      *static_cast<bool*>(value) = json.get<bool>();
      return;
    case Type::Byte: *static_cast<uint8_t*>(value) = WholeNumber<uint8_t>(json); return;
    case Type::Int16: *static_cast<int16_t*>(value) = WholeNumber<int16_t>(json); return;
    case Type::Int32: *static_cast<int32_t*>(value) = WholeNumber<int32_t>(json); return;
    case Type::Int64: *static_cast<int64_t*>(value) = WholeNumber<int64_t>(json); return;
    case Type::Float: *static_cast<float*>(value) = static_cast<float>(Number(json)); return;
    case Type::Double: *static_cast<double*>(value) = Number(json); return;
    case Type::Text: *static_cast<Text*>(value) = TextOf(json); return;
    case Type::Octets: static_cast<Octets*>(value)->Replace(Hexadecimal(TextOf(json))); return;
    case Type::Record: return ReadRecord(type, value, json);
    case Type::List: return ReadItems(type, value, json);
    case Type::Table: return ReadTable(type, value, json);
    case Type::Set:
    case Type::Map: return ReadEntries(type, value, json);
  }
}

}  // namespace

void ReadJson(const Type& type, void* value, const Json& json) {
  try {
    ReadValue(type, value, json);
  } catch (const Misfit& misfit) {
    throw std::invalid_argument(misfit.place.empty() ? misfit.text : misfit.place + ": " + misfit.text);
  }
}

void ReadJson(const Type& type, void* value, std::string_view text) {
  Json json;
  try {
    json = Json::parse(text, nullptr, true, true);
  } catch (const Json::exception& error) {
    throw std::invalid_argument(error.what());
  }
  ReadJson(type, value, json);
}

}  // namespace kxio
