#include "server/downloads.hpp"

#include <filesystem>

#include "base/numbers.hpp"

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

}  // namespace server
