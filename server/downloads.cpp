#include "server/downloads.hpp"

#include <fmt/format.h>

#include <filesystem>

#include "base/numbers.hpp"
#include "engine/data/archive.hpp"
#include "engine/data/files.hpp"

namespace server {

namespace fs = std::filesystem;

std::string Downloads::NewestData(const std::string& ending) const {
  std::string newest;
  fs::file_time_type newestTime = fs::file_time_type::min();
  std::error_code missing;
  for (const auto& entry : fs::directory_iterator(_folder + "/data", missing)) {
    const std::string name = entry.path().filename();
    const fs::file_time_type time = entry.last_write_time(missing);
    if (!name.ends_with(ending) || missing || time < newestTime) continue;
    newest = name;
    newestTime = time;
  }
  return newest;
}

Downloads::Map Downloads::NewestMap(const std::string& mapFile) const {
  Map newest;
  std::error_code missing;
  for (const auto& entry : fs::directory_iterator(_folder + "/maps/" + mapFile, missing)) {
    const int64_t version = base::ParseOr<int64_t>(entry.path().filename().string(), 0);
    if (version <= newest.version) continue;
    newest = {_root + "maps/" + mapFile + "/" + std::to_string(version) + "/", version};
  }
  return newest;
}

void Downloads::ReadTables(const Take& take) const {
  const std::string archive = NewestData("_tables.zip");
  if (!archive.empty()) engine::Unpack(engine::ReadFile(_folder + "/data/" + archive), take);
}

std::string Downloads::ReadMap(const std::string& mapFile) const {
  std::string data;
  const Map map = NewestMap(mapFile);
  if (map.version == 0) return data;
  const std::string archive = fmt::format("{}/maps/{}/{}/{}.zip", _folder, mapFile, map.version, mapFile);
  engine::Unpack(engine::ReadFile(archive), [&](const std::string& name, std::string bytes) {
    if (name.find(".bytes") != name.npos) data = std::move(bytes);
  });
  return data;
}

}  // namespace server
