#pragma once

#include <filesystem>
#include <memory>

#include "engine/data/bundle_store.hpp"
#include "engine/data/files.hpp"
#include "engine/data/preferences.hpp"

namespace engine {

class World;

/// All that the program keeps on the disk, below one folder. A program that names no folder, such as a test, gets a
/// temporary one that goes away with its world.
class Storage {
 public:
  explicit Storage(World&) {}
  ~Storage();

  /// To be called before anything is read. Throws FileError when the folder cannot be made.
  void Open(const std::filesystem::path& folder);

  Preferences& GetPreferences() { return *Opened()._preferences; }
  DataFolder& GetFiles() { return *Opened()._files; }
  BundleStore& GetBundles() { return *Opened()._bundles; }

 private:
  Storage& Opened();

  std::filesystem::path _temporary;
  std::unique_ptr<Preferences> _preferences;
  std::unique_ptr<DataFolder> _files;
  std::unique_ptr<BundleStore> _bundles;
};

// Those of the current world.
Preferences& GetPreferences();
DataFolder& GetFiles();
BundleStore& GetBundles();

}  // namespace engine
