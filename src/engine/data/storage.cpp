/*
 * Opens the game's stores below one folder and hands them out. Where Open wasn't called, the first
 * use of a store makes a temporary folder, which the destructor removes.
 */
#include "engine/data/storage.hpp"

#include <cstdlib>

#include "engine/core/world.hpp"

namespace engine {

namespace fs = std::filesystem;

Storage::~Storage() {
  std::error_code error;
  if (!_temporary.empty()) fs::remove_all(_temporary, error);
}

void Storage::Open(const fs::path& folder) {
  // Players can clear the files, which leaves their settings and bundles alone.
  _files = std::make_unique<DataFolder>(folder / "files");
  _bundles = std::make_unique<BundleStore>(folder / "bundles");
  // Comes last, since Opened takes it as the sign that all three are there.
  _preferences = std::make_unique<Preferences>(folder / "preferences");
}

Storage& Storage::Opened() {
  if (_preferences) return *this;
  std::string folder = (fs::temp_directory_path() / "client-XXXXXX").string();
  if (!mkdtemp(folder.data())) throw FileError("cannot make a folder in " + fs::temp_directory_path().string());
  // By now mkdtemp has put the real name in place of the X signs.
  _temporary = folder;
  Open(_temporary);
  return *this;
}

Preferences& GetPreferences() { return World::Current().Service<Storage>().GetPreferences(); }
DataFolder& GetFiles() { return World::Current().Service<Storage>().GetFiles(); }
BundleStore& GetBundles() { return World::Current().Service<Storage>().GetBundles(); }

}  // namespace engine
