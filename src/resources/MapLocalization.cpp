#include "resources/MapLocalization.hpp"

#include "engine/data/storage.hpp"
#include "net/octets_stream.hpp"
#include "resources/Downloads.hpp"
#include "resources/Localization.hpp"
#include "resources/Utils.hpp"

namespace kx {

Task MapLocalization::Load() {
  const Language language = Localization::CurLanguage();
  if (LoadFromCache(language) == _lastestVersion) co_return;

  const auto download = Downloads::Client().Get(JoinUrl(_url, "localization.zip"));
  co_await Until([&] { return download->IsDone(); });
  if (!download->Error().empty()) {
    error = Localization::Get("ResourceLoader_Download_Map_Language_Error");
    Log::Error("{},url:{},{}", error, _url, download->Error());
    co_return;
  }
  Texts texts;
  if (!Guard("MapLocalization", [&] { texts = ReadArchive(download->Bytes(), language); })) {
    error = Localization::Get("ResourceLoader_Unzip_Map_Language_Error");
    co_return;
  }
  strDic = std::move(texts);
  Save(language);
}

MapLocalization::Texts MapLocalization::ReadArchive(std::string_view bytes, Language language) const {
  // Of several languages the player's counts, or else the first.
  const std::string wanted = "txt_" + _mapFile + "_" + std::string(NameOf(language)) + ".csv";
  std::optional<Texts> texts;
  const bool isWhole = Utils::Unzip(bytes, [&](const std::string& name, const std::string& file) {
    if (texts && name != wanted) return;
    texts = Localization::ParseLanguageCSV(file);
    for (auto& [key, text] : *texts) {
      if (key.starts_with("##")) key.erase(0, 2);
    }
  });
  if (!isWhole || !texts) throw std::runtime_error("the archive at " + _url + " holds no texts");
  return *texts;
}

std::string MapLocalization::GetCacheFileName() const { return fmt::format("translate_map_{}.dat", _battleId); }

int64_t MapLocalization::LoadFromCache(Language language) {
  if (!GetFiles().Has(GetCacheFileName())) return -1;
  int64_t version = -1;
  Texts texts;
  const bool isWhole = Guard("MapLocalization", [&] {
    const std::string bytes = GetFiles().Read(GetCacheFileName());
    Reader in(AsBytes(bytes));
    const auto text = [&] { return ParseUtf16(in.Bytes("Unmarshal_string")); };
    for (int32_t left = in.Int(); left > 0; --left) {
      std::string key = text();
      texts.emplace_back(std::move(key), text());
    }
    const bool isOurs = in.Int() == static_cast<int32_t>(language);
    version = in.Long();
    if (!isOurs) version = -1;
  });
  if (!isWhole) {
    Log::Warning("Error loading cache translation, battle = {}", _battleId);
    Guard("MapLocalization", [&] { GetFiles().Remove(GetCacheFileName()); });
    return -1;
  }
  if (version >= 0) strDic = std::move(texts);
  return version;
}

void MapLocalization::Save(Language language) const {
  if (_lastestVersion <= 0 || strDic.empty()) return;
  Guard("MapLocalization", [&] {
    OctetsStream out;
    out.Marshal(static_cast<int32_t>(strDic.size()));
    for (const auto& [key, text] : strDic) out.Marshal(key).Marshal(text);
    out.Marshal(static_cast<int32_t>(language)).Marshal(_lastestVersion);
    GetFiles().Write(GetCacheFileName(), AsText(out.Used()));
  });
}

}  // namespace kx
