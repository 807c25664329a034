#pragma once

#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <string>

namespace server {

class Battle;
class World;

/// A battle with its commanders, its units and the `Saved` states of all three. One that is over keeps no units.
std::string WriteBattle(const Battle& battle);
/// Throws for bytes that are damaged or have another layout, and for roles or kinds of units that the world lacks.
/// A state whose record has changed since begins with its defaults.
std::unique_ptr<Battle> ReadBattle(World& world, const std::string& bytes);

/// Keeps the world's battles in a folder, ID.battle with its copy ID.copy. Only the encoding holds up the server: a
/// thread of its own writes them.
class SavedBattles {
 public:
  /// Without a folder nothing is kept.
  explicit SavedBattles(std::filesystem::path folder) : _folder(std::move(folder)) {}

  /// The roles have to be there. A file that can't be used is put aside as ID.damaged, and the log says why. The battle
  /// then comes from its copy, or is lost; its players read about it.
  void Load(World& world);
  /// Begins to write those that have changed, unless the last ones are still being written. Throws when those could not
  /// be written; they are then among the next.
  void Save(const World& world);
  /// Returns when all is on the disk.
  void SaveAndWait(const World& world);

 private:
  void Wait();
  void Begin(const World& world);

  const std::filesystem::path _folder;
  std::map<int32_t, size_t> _written;  ///< the hash of each battle's file
  std::future<void> _writing;
};

}  // namespace server
