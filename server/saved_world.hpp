#pragma once

#include <string>

#include "server/world.hpp"

namespace server {

/// Keeps accounts, roles, and the saved states of roles and world in a JSON file, and a copy of it in FILE.copy. The
/// last line of each is its checksum: who edits one takes it away.
class SavedWorld {
 public:
  /// Without a file name nothing is kept.
  explicit SavedWorld(std::string file) : _file(std::move(file)) {}

  /// A damaged file is put aside as FILE.damaged-1 and so on. The world then comes from the copy, or begins
  /// anew, and its players read about it in the lobby. Throws when a file can't be read at all.
  void Load(World& world);
  /// Writes the files when something has changed. Only their owner can read them.
  void Save(const World& world);

 private:
  const std::string _file;
  std::string _last;  ///< what was written last
};

}  // namespace server
