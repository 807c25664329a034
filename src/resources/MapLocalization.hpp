#pragma once

#include <cstdint>
#include <string>

#include "resources/Localization.hpp"

namespace kx {

/// The texts of one battlefield: names of its cities, areas and objects. They come in an archive of their own and are
/// kept until the server has others.
class MapLocalization {
 public:
  /// `url` is the folder with the archive.
  MapLocalization(int32_t battleId, std::string mapFile, std::string url, int64_t version)
      : _battleId(battleId), _mapFile(std::move(mapFile)), _url(std::move(url)), _lastestVersion(version) {}

  /// Fills `strDic`, or says in `error` what went wrong. What was kept is there even then.
  Task Load();

  std::string error;
  KeyedTexts strDic;

 private:
  std::string GetCacheFileName() const;
  KeyedTexts ReadArchive(std::string_view bytes, Language language) const;

  int32_t _battleId;
  std::string _mapFile;
  std::string _url;
  int64_t _lastestVersion;
};

}  // namespace kx
