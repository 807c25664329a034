/*
 * Keeps one table of texts by key for the current language and serves it to the labels. Wake fills
 * it from the built-in core texts and then from the cached download, where a later text replaces
 * an earlier one with the same key. When the server's version differs, SaveFiles stores the
 * downloaded files and Load builds the table again from them; LoadMaps adds the texts of
 * battlefields when they are needed. Versions and digests in the preferences let CanLoad decide
 * whether the stored files will do.
 */
#include "resources/Localization.hpp"

#include "base/text.hpp"
#include "base/utf.hpp"
#include "config/battlefield.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/storage.hpp"
#include "engine/device/device.hpp"
#include "engine/ui/texts.hpp"
#include "resources/BuiltIn.hpp"
#include "resources/MapLocalization.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/text_cache.hpp"

namespace kx {
namespace {

// Holds the number of the enumerator, so changing the numbers of Language would change what
// players have chosen.
constexpr const char* LANGUAGE_PREF = "Translate";
/// Which archive the language files in the data folder are from.
constexpr const char* FILES_PREF = "TranslateFiles";
constexpr const char* TRANSLATE_FILE_CACHE = "translations.dat";

// The names are part of the file names and also pick the column of the core texts, so renaming one
// here means renaming it there too.
constexpr std::pair<std::string_view, Language> LANGUAGES[] = {
    {"none", Language::none}, {"cn", Language::cn},         {"en", Language::en},      {"fr", Language::fr},
    {"ge", Language::ge},     {"ru", Language::ru},         {"it", Language::it},      {"po", Language::po},
    {"por", Language::por},   {"sp", Language::sp},         {"ar", Language::ar},      {"tu", Language::tu},
    {"tc", Language::tc},     {"unkown", Language::unkown}, {"debug", Language::debug}};

std::string DigestPref(const std::string& file) { return fmt::format("{}_{}", FILES_PREF, file); }

/// Players can clear the folder that the language files are in, and a file that was cut short still reads as a table.
bool IsAsDownloaded(const std::string& file) {
  if (!GetFiles().Has(file)) return false;
  std::string digest;
  // The digest is compared only if reading succeeded; a file that can't be read counts as not
  // downloaded.
  return Guard("Localization", [&] { digest = engine::Md5(GetFiles().Read(file)); }) &&
         digest == GetPreferences().GetText(DigestPref(file));
}

}  // namespace

std::string_view NameOf(Language language) {
  for (const auto& [name, known] : LANGUAGES) {
    if (known == language) return name;
  }
  return "unkown";
}

std::optional<Language> LanguageNamed(std::string_view name) {
  for (const auto& [known, language] : LANGUAGES) {
    if (known == name) return language;
  }
  return {};
}

COMPONENT(Localization) {}

void Localization::Wake() {
  // The order matters: InitLanguage looks into the core texts to see what is offered, both loads
  // need the language, and the cached texts come last so that they win over the core ones.
  ReadCore();
  InitLanguage();
  LoadCoreTranslate();
  LoadCachedTranslate();
  kxio::Localization::instance().Init(&Localization::TryParse);
  Show();
}

void Localization::Gone() {
  // Both callbacks reach for the instance, so they are taken back when it goes.
  kxio::Localization::instance().Init({});
  Texts::SetSource({});
}

/// Lets all labels read their texts anew.
void Localization::Show() {
  Texts::SetSource([](std::string_view key) -> std::optional<std::string> {
    // Without a real language the key itself is shown. With one, an unknown key gives no value,
    // which leaves the answer to Texts.
    if (!instance()->HasLookups()) return std::string(key);
    const std::string* text = instance()->Find(key);
    return text ? std::optional(*text) : std::nullopt;
  });
}

void Localization::InitLanguage() {
  const auto stored =
      static_cast<Language>(GetPreferences().GetInt(LANGUAGE_PREF, static_cast<int32_t>(Language::none)));
  // A language set for this run beats the stored one and isn't written to the preferences here.
  // Debug is let through by name, because the core texts needn't have a column for it.
  if (LanguageOfThisRun || stored == Language::debug || IsOffered(stored)) {
    _curLanguage = LanguageOfThisRun.value_or(stored);
    return;
  }
  Language language = GetDeviceLanguage();
  // A Chinese device gets the traditional texts if the simplified ones aren't offered. If those
  // are missing too, the next line ends at English.
  if (language == Language::cn && !IsOffered(language)) language = Language::tc;
  _curLanguage = IsOffered(language) ? language : Language::en;
}

/// The program can greet a player in it.
bool Localization::IsOffered(Language language) const {
  const std::string name(NameOf(language));
  // One core text in the language is enough.
  return std::ranges::any_of(_core, [&](const Translation& text) { return text.texts.Contains(name); });
}

Language Localization::GetDeviceLanguage() const {
  static constexpr std::pair<std::string_view, Language> CODES[] = {
      {"ar", Language::ar}, {"zh", Language::cn}, {"en", Language::en}, {"fr", Language::fr},
      {"de", Language::ge}, {"it", Language::it}, {"pl", Language::po}, {"pt", Language::por},
      {"ru", Language::ru}, {"es", Language::sp}, {"tr", Language::tu}};
  const DeviceInfo& device = World::Current().Service<Device>().info;
  // Decided by country before the table below, which would turn every "zh" into cn.
  if (device.language == "zh" && (device.country == "TW" || device.country == "HK" || device.country == "MO")) {
    return Language::tc;
  }
  for (const auto& [code, language] : CODES) {
    if (code == device.language) return language;
  }
  return Language::en;
}

void Localization::SetCurLanguage(Language language) {
  const auto self = instance();
  // Only the choice changes here. The table keeps its old texts until Load sees that
  // _cachedLanguage differs.
  if (language == self->_curLanguage) return;
  self->_curLanguage = language;
  GetPreferences().SetInt(LANGUAGE_PREF, static_cast<int32_t>(language));
}

std::string Localization::GetFileName(TranslateType type, Language language) {
  // Indexed by TranslateType, so the order must match its numbers. Client texts in English give
  // "txt_client_en"; callers add the ending.
  static constexpr const char* TYPES[] = {"core", "client", "data", "map"};
  return fmt::format("txt_{}_{}", TYPES[static_cast<int>(type)], NameOf(language));
}

// The table.

void Localization::ReadCore() {
  const auto file = BuiltIn::Read("texts.txt");
  if (!file) return;
  _core =
      ReadTranslations(*file, [](int line, const std::string& fault) { Log::Error("texts.txt:{}: {}", line, fault); });
}

void Localization::LoadCoreTranslate() {
  for (const Translation& translation : _core) _strDic[translation.key] = translation.In(NameOf(_curLanguage));
}

void Localization::Add(KeyedTexts texts) {
  for (auto& [key, text] : texts) _strDic[key] = std::move(text);
}

void Localization::LoadCachedTranslate() {
  auto cached = TextCache<std::string>::Load(TRANSLATE_FILE_CACHE);
  if (!cached) return;
  // Taken even if the language differs. That can't pass for a full match, since CanLoad and Load
  // compare the language as well.
  _version = cached->version;
  if (cached->language != _curLanguage) return;  // the texts follow with `Load`
  _cachedLanguage = cached->language;
  Add(std::move(cached->texts));
}

KeyedTexts Localization::ParseLanguageCSV(std::string_view text) {
  KeyedTexts lines;
  for (const std::string& line : SplitFilled(WithoutByteOrderMark(text), "\r\n")) {
    // Only the first comma divides, so the text may hold more: "greet,Hello, you" gives "greet"
    // and "Hello, you". Lines without a comma or without a key are skipped. A backslash followed
    // by n becomes a line break.
    const size_t comma = line.find(',');
    if (comma == 0 || comma == std::string::npos) continue;
    lines.emplace_back(line.substr(0, comma), Replace(std::string_view(line).substr(comma + 1), "\\n", "\n"));
  }
  return lines;
}

bool Localization::ReadLanguageFile(TranslateType type, KeyedTexts& texts) const {
  const std::string name = GetFileName(type, _curLanguage) + ".csv";
  Log::Info("loading language file:{}", name);
  return Guard("Localization",
               [&] { std::ranges::move(ParseLanguageCSV(GetFiles().Read(name)), std::back_inserter(texts)); });
}

bool Localization::CanLoad(const std::string& serverVersion) {
  const auto self = instance();
  if (serverVersion.empty()) return false;
  if (self->_curLanguage == Language::debug) return true;  // it has no words
  // The texts of this version are already in the table, so the files needn't be there.
  if (self->_version == serverVersion && self->_cachedLanguage == self->_curLanguage) return true;
  const auto has = [&](TranslateType type) { return IsAsDownloaded(GetFileName(type, self->_curLanguage) + ".csv"); };
  // The version is compared first, so the files are read and digested only when it fits. Both are
  // needed, as Load reads both.
  return GetPreferences().GetText(FILES_PREF) == serverVersion && has(TranslateType::client) &&
         has(TranslateType::data);
}

void Localization::SaveFiles(const std::string& version,
                             const std::vector<std::pair<std::string, std::string>>& files) {
  // Removed first and written last: if saving stops halfway, no version is on record and CanLoad
  // asks for the files again.
  GetPreferences().Remove(FILES_PREF);
  for (const auto& [name, bytes] : files) {
    // "txt_client_en.csv" falls into txt, client, en and csv. Only client and data files in a
    // known language pass; core and map texts don't come this way.
    const auto parts = Split(name, "_.");
    const bool isOurs = parts.size() == 4 && parts[0] == "txt" && (parts[1] == "client" || parts[1] == "data") &&
                        LanguageNamed(parts[2]) && parts[3] == "csv";
    if (!isOurs) {
      Log::Warning("\"{}\" is no language file and is left out", name);
      continue;
    }
    Log::Info("unzip {} ok! saving it ...", name);
    GetFiles().Write(name, bytes);
    GetPreferences().SetText(DigestPref(name), engine::Md5(bytes));
  }
  GetPreferences().SetText(FILES_PREF, version);
}

Task Localization::Load(std::string serverVersion) {
  const auto self = instance();
  self->_isReady = false;
  if (self->_curLanguage == Language::debug) {
    self->_strDic.clear();
    self->Show();
    co_return;
  }
  // Skipped if the cache has already filled the table with this version in this language.
  if (self->_curLanguage != self->_cachedLanguage || self->_version != serverVersion) {
    KeyedTexts downloaded;
    const bool isClientWhole = self->ReadLanguageFile(TranslateType::client, downloaded);
    // Read even if the first file failed, so that the texts that are there can still be shown.
    const bool isDataWhole = self->ReadLanguageFile(TranslateType::data, downloaded);
    if (isClientWhole && isDataWhole) {
      // Without the core texts: those of a newer program must count at its first start.
      TextCache<std::string>::Save(TRANSLATE_FILE_CACHE, downloaded, self->_curLanguage, serverVersion);
    } else {
      GetPreferences().Remove(FILES_PREF);  // so that the next start downloads them again
    }
    // Cleared so that no text of the former language stays behind. Core texts go in first, and
    // downloaded ones with the same key replace them.
    self->_strDic.clear();
    self->LoadCoreTranslate();
    self->Add(std::move(downloaded));
    // The battlefields' texts went with the table, so each has to be loaded again.
    self->_loadedMaps.clear();
    self->_cachedLanguage = self->_curLanguage;
    self->_version = serverVersion;
  }
  Log::Info("load language data ok!");
  self->_isReady = true;
  self->Show();
  co_await NextFrame();
}

// The battlefields' own texts.

Task Localization::LoadMapLanguage(int32_t battleId) {
  const auto self = instance();
  self->_error.clear();
  if (self->_curLanguage == Language::debug || IsMapLoaded(battleId)) co_return;
  const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(battleId);
  const MapUrl* url = self->_allMapUrl.Find(battleId);
  if (!battlefield || !url) {
    Log::Error("Cannot find map url data, battle = {}", battleId);
    co_return;
  }
  const auto map =
      std::make_shared<MapLocalization>(battleId, battlefield->map_file.Stored(), url->url.Stored(), url->version);
  // Remembered before the wait, because the language can change while the map loads, and its texts
  // would then end up in the wrong table.
  const Language language = self->_curLanguage;
  co_await map->Load();
  if (language != self->_curLanguage) co_return;  // the player has chosen another one meanwhile
  self->Add(std::move(map->strDic));
  self->_error = map->error;
  // After an error the map isn't marked, so a later request tries again, though whatever texts
  // came are already in.
  if (self->_error.empty()) self->_loadedMaps.insert(battleId);
  self->Show();
}

void Localization::LoadMaps(std::vector<int32_t> battleIds, std::function<void()> onFinished) {
  const auto self = instance();
  self->Run(self->ProcessLoadMaps(std::move(battleIds), std::move(onFinished)));
}

// The parameters are taken by value, since the task goes on after its caller has returned and
// references could dangle.
Task Localization::ProcessLoadMaps(std::vector<int32_t> battleIds, std::function<void()> onFinished) {
  for (const int32_t id : battleIds) {
    // Another request is loading this map, so this one waits for it instead of loading twice. It
    // doesn't try again if that load fails.
    if (_isLoadingMapSet.contains(id)) {
      co_await Until([&] { return !_isLoadingMapSet.contains(id); });
    } else if (!IsMapLoaded(id)) {
      _isLoadingMapSet.insert(id);
      co_await LoadMapLanguage(id);
      _isLoadingMapSet.erase(id);
    }
  }
  // Called also if a map failed, and at once if there was nothing to load.
  if (onFinished) onFinished();
}

// Looking up.

bool Localization::HasLookups() const {
  return _curLanguage != Language::none && _curLanguage != Language::unkown && _curLanguage != Language::debug;
}

const std::string* Localization::Find(std::string_view key) const {
  const auto found = _strDic.find(key);
  return found == _strDic.end() ? nullptr : &found->second;
}

std::string Localization::Get(std::string_view key) {
  instance();  // which gives the texts their source
  return Texts::Get(key);
}

std::string Localization::List(const std::vector<std::string>& items) {
  std::string line;
  // Joins from the left, two at a time: a and b become one text, which is then joined with c. A
  // single item stays as it is, and no items give an empty line.
  for (const std::string& item : items) line = line.empty() ? item : Format(Get("LIST_COMMA"), line, item);
  return line;
}

std::string Localization::GetErrMsg(int32_t errCode) {
  const std::string key = fmt::format("err_description_{}", errCode);
  // Without a text for the code the number is shown, such as "combat_result_code:12".
  return instance()->HasLookups() && Has(key) ? Get(key) : fmt::format("combat_result_code:{}", errCode);
}

}  // namespace kx
