/*
 * Gets the texts of one battlefield from the cache file or, when that is of another version, from
 * the archive on the server. Load puts cached texts into strDic before it asks for newer ones, so
 * a failed download or a broken archive still leaves the older texts beside the error.
 */
#include "resources/MapLocalization.hpp"

#include "resources/Downloads.hpp"
#include "resources/Utils.hpp"
#include "resources/text_cache.hpp"

namespace kx {

Task MapLocalization::Load() {
  // Read once, because the choice could change during the download; the archive and the cache then
  // get the same language.
  const Language language = Localization::CurLanguage();
  // The file name carries no language, so the one stored inside decides. Texts in another language
  // are passed over and later overwritten.
  if (auto cached = TextCache<int64_t>::Load(GetCacheFileName()); cached && cached->language == language) {
    strDic = std::move(cached->texts);
    if (cached->version == _lastestVersion) co_return;
  }

  const auto download = Downloads::Client().Get(JoinUrl(_url, "localization.zip"));
  co_await Until([&] { return download->IsDone(); });
  if (!download->Error().empty()) {
    error = Localization::Get("ResourceLoader_Download_Map_Language_Error");
    Log::Error("{},url:{},{}", error, _url, download->Error());
    co_return;
  }
  KeyedTexts texts;
  // Read into a local list, so that strDic stays as it was when the archive is broken.
  if (!Guard("MapLocalization", [&] { texts = ReadArchive(download->Bytes(), language); })) {
    error = Localization::Get("ResourceLoader_Unzip_Map_Language_Error");
    co_return;
  }
  strDic = std::move(texts);
  if (_lastestVersion <= 0 || strDic.empty()) co_return;  // nothing to recognise or to keep
  TextCache<int64_t>::Save(GetCacheFileName(), strDic, language, _lastestVersion);
}

KeyedTexts MapLocalization::ReadArchive(std::string_view bytes, Language language) const {
  // Of several languages the player's counts, or else the first.
  const std::string wanted = "txt_" + _mapFile + "_" + std::string(NameOf(language)) + ".csv";
  std::optional<KeyedTexts> texts;
  const bool isWhole = Utils::Unzip(bytes, [&](const std::string& name, const std::string& file) {
    // The first file is taken whatever its name, and later ones only if they are the wanted one.
    // With fr, en and ge in this order and a player of en, fr is parsed, en replaces it and ge is
    // skipped.
    if (texts && name != wanted) return;
    texts = Localization::ParseLanguageCSV(file);
    for (auto& [key, text] : *texts) {
      if (key.starts_with("##")) key.erase(0, 2);
    }
  });
  // A file without lines still counts as texts here; Load then ends with an empty strDic and
  // caches nothing.
  if (!isWhole || !texts) throw std::runtime_error("the archive at " + _url + " holds no texts");
  return *texts;
}

std::string MapLocalization::GetCacheFileName() const { return fmt::format("translate_map_{}.dat", _battleId); }

}  // namespace kx
