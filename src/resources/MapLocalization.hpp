#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "app/kx.hpp"

namespace kx {

enum class Language : int32_t;

/// The texts of one battlefield: names of its cities, areas and objects. They come in an archive of their own and are
/// kept until the server has others.
class MapLocalization {
 public:
  using Texts = std::vector<std::pair<std::string, std::string>>;

  /// `url` is the folder with the archive.
  MapLocalization(int32_t battleId, std::string mapFile, std::string url, int64_t version)
      : _battleId(battleId), _mapFile(std::move(mapFile)), _url(std::move(url)), _lastestVersion(version) {}

  /// Fills `strDic`, or says in `error` what went wrong. What was kept is there even then.
  Task Load();

  std::string error;
  Texts strDic;

 private:
  /// Gives the version of what was kept, or -1.
  int64_t LoadFromCache(Language language);
  void Save(Language language) const;
  std::string GetCacheFileName() const;
  Texts ReadArchive(std::string_view bytes, Language language) const;

  int32_t _battleId;
  std::string _mapFile;
  std::string _url;
  int64_t _lastestVersion;
};

}  // namespace kx
