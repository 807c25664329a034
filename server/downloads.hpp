#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace server {

/// The files that clients download, in a folder that may change while the server runs:
///
///   data/<version>_tables.zip, data/<version>_texts.zip   the newest of each counts
///   maps/<map file>/<version>/                            the map's archive and its texts; the highest version counts
///   android/hd/                                           the bundles
class Downloads {
 public:
  /// `root` is where the folder is served, with a slash at its end.
  Downloads(std::string folder, std::string root) : _folder(std::move(folder)), _root(std::move(root)) {}

  const std::string& Folder() const { return _folder; }
  const std::string& Root() const { return _root; }
  std::string DataRoot() const { return _root + "data/"; }

  /// The name of the newest archive whose name ends in `ending`; empty when there is none.
  std::string NewestData(const std::string& ending) const;

  struct Map {
    std::string url;      ///< of its folder, with a slash at the end
    int64_t version = 0;  ///< 0: there is no such map
  };
  Map NewestMap(const std::string& mapFile) const;
  using Take = std::function<void(const std::string& name, std::string bytes)>;
  /// Hands over the tables in the newest archive, if there is one.
  void ReadTables(const Take& take) const;
  /// The map data in its archive; empty when there is none.
  std::string ReadMap(const std::string& mapFile) const;
  /// The models that all maps are laid with.
  std::string ReadTiles() const;

 private:
  std::string _folder;
  std::string _root;
};

}  // namespace server
