#pragma once

#include <string>

#include "server/world.hpp"

namespace server {

/// Keeps the world's Memory in a file.
class SavedWorld {
 public:
  /// Without a file name nothing is kept.
  explicit SavedWorld(std::string file) : _file(std::move(file)) {}

  /// Throws when there is a file that makes no sense.
  void Load(World& world);
  /// Writes the file when something has changed. Only its owner can read it.
  void Save(const World& world);

 private:
  const std::string _file;
  std::string _last;  ///< the file's content
};

}  // namespace server
