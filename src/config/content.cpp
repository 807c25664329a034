#include "config/content.hpp"

#include <fstream>

#include <nlohmann/json.hpp>

#include "base/numbers.hpp"
#include "net/json.hpp"

namespace kx {
namespace {

using Json = nlohmann::ordered_json;

/// The file's rows, or the object with its maps; null when there is no such file.
Json ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path);
  return file ? Json::parse(file, nullptr, true, true) : Json();
}

/// Texts with values in them become what the text service makes them from.
void WriteOutTexts(Json& row) {
  for (auto& [name, value] : row.items()) {
    if (!value.is_object() || value.size() != 1 || !value.begin().key().starts_with("##")) continue;
    value = "@@" + Json{{"mainKey", value.begin().key()}, {"parameters", value.front()}}.dump();
  }
}

void AddRows(const Json& rows, const Json& common, Json& out);

/// Adds the rows of a group, once for each value of the lists in it.
void AddGroup(Json group, const Json& common, Json& out) {
  for (auto& [name, value] : group.items()) {
    if (name == "rows" || !value.is_array()) continue;
    for (const Json& one : Json(value)) {
      value = one;
      AddGroup(group, common, out);
    }
    return;
  }
  const Json rows = group["rows"];
  group.erase("rows");
  Json all = common;
  all.update(group);
  AddRows(rows, all, out);
}

void AddRows(const Json& rows, const Json& common, Json& out) {
  for (const Json& row : rows) {
    if (row.is_object() && row.contains("rows")) {
      AddGroup(row, common, out);
    } else if (row.is_object()) {
      out.push_back(common);
      out.back().update(row);
      WriteOutTexts(out.back());
    } else {
      out.push_back(row);
    }
  }
}

/// Puts single rows in place of all groups.
void SpreadGroups(Json& table) {
  if (table.is_array()) {
    Json rows = Json::array();
    AddRows(table, Json::object(), rows);
    table = std::move(rows);
  } else if (table.is_object()) {
    for (auto& [name, map] : table.items()) {
      if (map.is_array()) SpreadGroups(map);
    }
  }
}

/// Puts under the rows of one table what another says of the same ids, as far as both know the fields.
void TakeOver(const Json& from, const Type& row, Json& rows) {
  const std::string names = "," + std::string(row.names);
  Json all = Json::array();
  for (const Json& source : from) {
    Json& taken = all.emplace_back(Json::object());
    for (const auto& [name, value] : source.items()) {
      if (names.find("," + name + ",") != names.npos) taken[name] = value;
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
  const auto guarded = [](const std::string& name, const Json& table, auto call) {
    try {
      call();
    } catch (const std::exception& error) {
      throw std::invalid_argument(name + ".json: " + error.what() + RowAt(table, error.what()));
    }
  };
  for (auto& [name, table] : sets._mapTable) {
    Json& file = files.Add(name, Json());
    guarded(name, Json(), [&, &name = name] {
      file = ReadFile(folder / (name + ".json"));
      SpreadGroups(file);
    });
  }
  if (const Json& units = files.At("weaponinfo"); !units.is_null()) {
    const Type& table = sets._mapTable.At("tcombat_weapon_info").GetType();
    TakeOver(units.at("weapons"), *table.parts[0]->parts[0], files.At("tcombat_weapon_info"));
  }
  for (auto& [name, table] : sets._mapTable) {
    const Json& file = files.At(name);
    if (!file.is_null()) guarded(name, file, [&, &table = table] { ReadJson(table.GetType(), table.Get(), file); });
  }
}

}  // namespace kx
