/*
 * Brings battles back from their folder at the start and later writes the changed ones in the
 * background. Loading tries a battle's file, then its copy. Saving encodes on the caller's thread
 * and hands the finished bytes to a task, whose future also carries a failure back to a later
 * call. The hashes of what was last handed over tell which battles have changed.
 */
#include "server/battle/saving/saved_battles.hpp"

#include <vector>

#include "base/log.hpp"
#include "engine/data/files.hpp"
#include "server/battle/battle.hpp"
#include "server/world.hpp"

namespace server {

namespace fs = std::filesystem;

constexpr const char* BATTLE_EXTENSION = ".battle";

static fs::path CopyOf(fs::path file) { return file.replace_extension(".copy"); }

/// Null for a file that can't be used; the log says why.
static std::unique_ptr<Battle> TryReading(World& world, const fs::path& file) {
  const std::string bytes = engine::ReadFile(file);
  try {
    return ReadBattle(world, bytes);
  } catch (const std::invalid_argument& error) {
    base::Log::Warning("practice server: the battle in {} can't go on: {}", file.string(), error.what());
    return nullptr;
  }
}

void SavedBattles::Load(World& world) {
  if (_folder.empty() || !fs::exists(_folder)) return;
  bool isAnyRestored = false, isAnyLost = false;
  // The paths are collected first, because the loop itself adds and removes files in this folder.
  for (const fs::path& file : std::vector<fs::path>(fs::directory_iterator(_folder), {})) {
    if (file.extension() != BATTLE_EXTENSION) continue;
    std::unique_ptr<Battle> battle = TryReading(world, file);
    if (!battle) {
      fs::copy_file(file, fs::path(file).replace_extension(".damaged"), fs::copy_options::overwrite_existing);
      if (fs::exists(CopyOf(file))) battle = TryReading(world, CopyOf(file));
      // The next start looks for it there.
      battle ? engine::WriteFile(file, engine::ReadFile(CopyOf(file))) : void(fs::remove(file));
      (battle ? isAnyRestored : isAnyLost) = true;
    }
    if (battle) world.battles[battle->id] = std::move(battle);
  }
  // Who has lost everything knows it already.
  if (isAnyLost && world.saveNotice != "##PRACTICE_SAVE_LOST") world.saveNotice = "##PRACTICE_BATTLE_LOST";
  // A loss matters more: this notice appears only when no other stands.
  if (isAnyRestored && world.saveNotice.empty()) world.saveNotice = "##PRACTICE_BATTLE_RESTORED";
}

void SavedBattles::Save(const World& world) {
  if (_folder.empty()) return;
  // Asks without waiting. What has changed meanwhile goes out with a later call.
  if (_writing.valid() && _writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  std::exception_ptr failure;
  try {
    Wait();
  } catch (const std::exception&) {
    // Held back until the next writing has begun, so that an earlier failure doesn't stop this
    // save.
    failure = std::current_exception();
  }
  Begin(world);
  if (failure) std::rethrow_exception(failure);
}

void SavedBattles::Begin(const World& world) {
  std::map<fs::path, std::string> files;
  for (const auto& [id, battle] : world.battles) {
    std::string bytes = WriteBattle(*battle);
    const size_t hash = std::hash<std::string>()(bytes);
    // The new hash is noted before anything is on the disk; Wait forgets it if the writing fails.
    if (std::exchange(_written[id], hash) != hash)
      files[_folder / (std::to_string(id) + BATTLE_EXTENSION)] = std::move(bytes);
  }
  if (files.empty()) return;
  // The task owns its folder name and bytes, so the battles may change while it runs.
  _writing = std::async(std::launch::async, [folder = _folder, files = std::move(files)] {
    fs::create_directories(folder);
    for (const auto& [file, bytes] : files) {
      // One after the other: if the first is cut short, the copy still holds the battle as it was
      // before.
      engine::WriteFile(file, bytes);
      engine::WriteFile(CopyOf(file), bytes);
    }
  });
}

void SavedBattles::SaveAndWait(const World& world) {
  // Save would do nothing while a writing is under way.
  if (_writing.valid()) _writing.wait();
  Save(world);
  Wait();
}

void SavedBattles::Wait() {
  if (!_writing.valid()) return;
  auto written = std::exchange(_written, {});  // after a failure all are written again
  // Rethrows what the task threw and leaves the future invalid, so a failure is reported once.
  _writing.get();
  _written = std::move(written);
}

}  // namespace server
