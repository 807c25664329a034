/*
 * Looks up the newest files in the download folder and unpacks what the server itself needs from
 * them. Each call searches the folder afresh and keeps nothing, so a file added while the server
 * runs counts from the next call. Tables are chosen by their time of change, maps by the number
 * that names their folder.
 */
#include "server/downloads.hpp"

#include <fmt/format.h>

#include <filesystem>

#include "base/numbers.hpp"
#include "engine/data/archive.hpp"
#include "engine/data/files.hpp"
#include "server/options.hpp"

namespace server {

namespace fs = std::filesystem;

std::string DataBesideProgram() {
  std::error_code missing;
  const fs::path data = fs::read_symlink("/proc/self/exe", missing).parent_path() / "data";
  return fs::exists(data, missing) ? data.string() : "";
}

std::string Downloads::NewestData(const std::string& ending) const {
  std::string newest;
  fs::file_time_type newestTime = fs::file_time_type::min();
  std::error_code missing;
  for (const auto& entry : fs::directory_iterator(_folder + "/data", missing)) {
    const std::string name = entry.path().filename();
    const fs::file_time_type time = entry.last_write_time(missing);
    // An entry whose time can't be read, say because it has just been deleted, is passed over. Of
    // two with equal times the one listed later wins.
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
    // Compared as numbers, so 10 beats 9. A name that doesn't parse gives 0, which never exceeds
    // the starting version.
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

/// The first entry whose name holds this; empty when there is none.
static std::string ReadEntry(const std::string& archive, const std::string& wanted) {
  std::string found;
  engine::Unpack(engine::ReadFile(archive), [&](const std::string& name, std::string bytes) {
    // Once a match has left bytes in found, later matches are dropped.
    if (found.empty() && name.find(wanted) != name.npos) found = std::move(bytes);
  });
  return found;
}

std::string Downloads::ReadMap(const std::string& mapFile) const {
  const Map map = NewestMap(mapFile);
  if (map.version == 0) return {};
  return ReadEntry(fmt::format("{}/maps/{}/{}/{}.zip", _folder, mapFile, map.version, mapFile), ".bytes");
}

std::string Downloads::ReadTiles() const { return ReadEntry(_folder + "/android/hd/Map.kelbrin", "tiles.bytes"); }

}  // namespace server
