#include "config/content.hpp"

#include <fstream>

#include <nlohmann/json.hpp>

#include "base/numbers.hpp"
#include "net/json.hpp"
#include "net/plan.hpp"

namespace kx {
namespace {

using Json = nlohmann::ordered_json;

/// The type of a record's field; null when there is none of this name.
const Type* FieldOf(const Type& record, std::string_view name) {
  for (const Plan::Field& field : PlanOf(record).fields) {
    if (field.name == name) return field.type;
  }
  return nullptr;
}

bool IsSingle(const Type* field) {
  return field && field->kind != Type::List && field->kind != Type::Set && field->kind != Type::Map;
}

/// Adds a row, or one for each value where a list stands in place of a single one.
void AddRow(Json row, const Type& type, Json& out) {
  for (auto& [name, value] : row.items()) {
    if (value.is_array() && IsSingle(FieldOf(type, name))) {
      for (const Json& one : Json(value)) {
        value = one;
        AddRow(row, type, out);
      }
      return;
    }
    const bool isText = value.is_object() && value.size() == 1 && value.begin().key().starts_with("##");
    if (isText) value = "@@" + Json{{"mainKey", value.begin().key()}, {"parameters", value.front()}}.dump();
  }
  out.push_back(std::move(row));
}

/// Adds rows, with those of groups in place of the groups.
void AddRows(const Json& rows, const Json& common, const Type& type, Json& out) {
  for (const Json& row : rows) {
    if (!row.is_object()) {
      out.push_back(row);
      continue;
    }
    Json all = common;
    all.update(row);
    if (!row.contains("rows")) {
      AddRow(std::move(all), type, out);
      continue;
    }
    all.erase("rows");
    AddRows(row["rows"], all, type, out);
  }
}

Json SpreadRows(const Json& rows, const Type& type) {
  Json all = Json::array();
  AddRows(rows, Json::object(), type, all);
  return all;
}

/// The file's content with nothing shortened; null when there is no such file.
Json ReadFile(const std::filesystem::path& path, const Type& table) {
  std::ifstream file(path);
  if (!file) return nullptr;
  Json json = Json::parse(file, nullptr, true, true);
  if (table.kind == Type::Table) return SpreadRows(json, *table.parts[0]->parts[0]);
  for (auto& [name, map] : json.items()) {
    const Type* type = FieldOf(table, name);
    if (type && map.is_array()) map = SpreadRows(map, *type->parts[1]);
  }
  return json;
}

/// Puts under the rows of a table what another says of the same ids, as far as both know the fields.
void TakeOver(const Json& from, const Type& type, Json& rows) {
  Json all = Json::array();
  for (const Json& source : from) {
    Json& taken = all.emplace_back(Json::object());
    for (const auto& [name, value] : source.items()) {
      if (FieldOf(type, name)) taken[name] = value;
    }
    for (const Json& own : rows) {
      if (own.value("id", 0) == source.value("id", 0)) taken.update(own);
    }
  }
  rows = std::move(all);
}

/// The row that a place such as ".weapons[3].name" lies in, for people who look for it in the file.
std::string RowAt(const Json& table, const std::string& place) {
  const size_t from = place.find('['), to = place.find(']', from);
  const std::string map = from == 0 || from == place.npos ? "" : place.substr(1, from - 1);
  const Json& rows = table.is_object() && table.contains(map) ? table[map] : table;
  const auto index = base::TryParse<int32_t>(from == place.npos ? "" : place.substr(from + 1, to - from - 1));
  if (!rows.is_array() || !index || static_cast<size_t>(*index) >= rows.size()) return "";
  const std::string row = rows[*index].dump();
  return " in " + (row.size() < 100 ? row : row.substr(0, 100) + "…");
}

}  // namespace

void ReadTables(const std::filesystem::path& folder, ConfigSets& sets) {
  base::OrderedMap<std::string, Json> files;
  const auto forEachFile = [&](auto call) {
    for (auto& [name, table] : sets._mapTable) {
      Json& file = files.GetOrAdd(name);
      try {
        call(name, table, file);
      } catch (const std::exception& error) {
        throw std::invalid_argument(name + ".json: " + error.what() + RowAt(file, error.what()));
      }
    }
  };
  forEachFile([&](const std::string& name, const SharedRecord& table, Json& file) {
    file = ReadFile(folder / (name + ".json"), table.GetType());
  });
  if (const Json& units = files.At("weaponinfo"); !units.is_null()) {
    const Type& table = sets._mapTable.At("tcombat_weapon_info").GetType();
    TakeOver(units.at("weapons"), *table.parts[0]->parts[0], files.At("tcombat_weapon_info"));
  }
  forEachFile([&](const std::string&, const SharedRecord& table, const Json& file) {
    if (!file.is_null()) ReadJson(table.GetType(), table.Get(), file);
  });
}

}  // namespace kx
