#include "server/battle/saving/saved_battles.hpp"

#include <vector>

#include "base/log.hpp"
#include "engine/data/files.hpp"
#include "server/battle/battle.hpp"
#include "server/world.hpp"

namespace server {

namespace fs = std::filesystem;

constexpr const char* BATTLE_EXTENSION = ".battle";

void SavedBattles::Load(World& world) {
  if (_folder.empty() || !fs::exists(_folder)) return;
  for (const fs::path& file : std::vector<fs::path>(fs::directory_iterator(_folder), {})) {
    if (file.extension() != BATTLE_EXTENSION) continue;
    const std::string bytes = engine::ReadFile(file);
    try {
      std::unique_ptr<Battle> battle = ReadBattle(world, bytes);
      world.battles[battle->id] = std::move(battle);
    } catch (const std::invalid_argument& error) {
      const fs::path aside = fs::path(file).replace_extension(".damaged");
      fs::rename(file, aside);
      base::Log::Warning("practice server: a battle can't go on and now lies in {}: {}", aside.string(), error.what());
    }
  }
}

void SavedBattles::Save(const World& world) {
  if (_folder.empty()) return;
  if (_writing.valid() && _writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  Wait();
  std::map<fs::path, std::string> files;
  for (const auto& [id, battle] : world.battles) {
    std::string bytes = WriteBattle(*battle);
    const size_t hash = std::hash<std::string>()(bytes);
    if (std::exchange(_written[id], hash) != hash)
      files[_folder / (std::to_string(id) + BATTLE_EXTENSION)] = std::move(bytes);
  }
  if (files.empty()) return;
  _writing = std::async(std::launch::async, [folder = _folder, files = std::move(files)] {
    fs::create_directories(folder);
    for (const auto& [file, bytes] : files) engine::WriteFile(file, bytes);
  });
}

void SavedBattles::SaveAndWait(const World& world) {
  if (_writing.valid()) _writing.wait();
  Save(world);
  Wait();
}

void SavedBattles::Wait() {
  if (!_writing.valid()) return;
  auto written = std::exchange(_written, {});  // after a failure all are written again
  _writing.get();
  _written = std::move(written);
}

}  // namespace server
