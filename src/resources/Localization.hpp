#pragma once

#include <functional>
#include <optional>
#include <set>
#include <unordered_map>
#include <vector>

#include "app/kx.hpp"
#include "base/translations.hpp"
#include "protocol/lobby/login.hpp"

namespace kx {

/// The languages, under the names that files and the lobby know them by.
enum class Language : int32_t {
  none = 0,
  cn = 6,
  en = 10,
  fr = 14,
  ge = 15,
  ru = 30,
  it = 21,
  po = 27,
  por = 28,
  sp = 34,
  ar = 1,
  tu = 37,
  tc = 41,
  unkown = 40,
  debug = 9999  ///< shows the keys themselves
};
std::string_view NameOf(Language language);
std::optional<Language> LanguageNamed(std::string_view name);

/// Where texts come from, each over the one before.
enum class TranslateType { core, client, data, map };

/// Keys with their texts, as files have them.
using KeyedTexts = std::vector<std::pair<std::string, std::string>>;

/// The words of the client: from text keys, result codes and stored texts to what the player reads.
///
/// Keys are looked up in one table, made of the texts that come with the program, of the downloaded archive and of
/// the battlefields' own. A cache file keeps what a start needs.
class Localization : public KeptSingleton<Localization> {
  COMPONENT_CLASS(Localization);

 public:
  static Ref<Localization> instance() { return Instance(); }

  // Looking up.
  /// The key itself where there is no text, which is a fault: where there may be none, ask `Has` first.
  static std::string Get(std::string_view key);
  static bool Has(std::string_view key) { return instance()->Find(key); }
  /// The items in one line: "Arsenal, City".
  static std::string List(const std::vector<std::string>& items);
  /// What a server's result code means.
  static std::string GetErrMsg(int32_t errCode);
  /// What a text of a record stands for: "##KEY", or "@@" and a template with its values in JSON. Any other is plain.
  /// Every text of a record that is read passes through here, so texts that players write are better read as stored.
  static std::string TryParse(const std::string& key);
  /// While set, texts that name a city are given whole and not as the city's name alone.
  static void SetTryParseConfigNoOne(bool noOne) { instance()->_noOne = noOne; }

  // The language.
  static Language CurLanguage() { return instance()->_curLanguage; }
  /// Lasts across starts. The texts follow with the next `Load`.
  static void SetCurLanguage(Language language);
  /// In place of the player's choice, for this run; to be set before anything is read.
  static inline auto& LanguageOfThisRun = PerWorld<std::optional<Language>>();

  // Filling the table.
  /// The version of the texts; empty before there are any.
  static const std::string& Version() { return instance()->_version; }
  static bool IsReady() { return instance()->_isReady; }
  /// Brings the table to this version and the current language, from the files of the archive where need be.
  static Task Load(std::string serverVersion);
  /// Whether `Load` finds what it needs without a download.
  static bool CanLoad(const std::string& serverVersion);
  /// Takes over the files of a downloaded archive. What is no language file is left out.
  static void SaveFiles(const std::string& version, const std::vector<std::pair<std::string, std::string>>& files);
  /// Before the client starts over in another language: at least its first words are in it.
  static void DoBeforeRelogin() { instance()->LoadCoreTranslate(); }
  /// "txt_client_en".
  static std::string GetFileName(TranslateType type, Language language);
  /// The lines "key,text" of a language file.
  static KeyedTexts ParseLanguageCSV(std::string_view text);

  // The battlefields' own texts.
  using MapUrl = lobby::protocol::login::MapUrl;
  /// By battlefield.
  static void SetAllMapVersion(Map<int32_t, MapUrl> versions) { instance()->_allMapUrl = std::move(versions); }
  static const Map<int32_t, MapUrl>& AllMapUrl() { return instance()->_allMapUrl; }
  static bool IsMapLoaded(int32_t battleId) { return instance()->_loadedMaps.contains(battleId); }
  /// Adds the texts of a battlefield. `error` tells what went wrong.
  static Task LoadMapLanguage(int32_t battleId);
  static const std::string& error() { return instance()->_error; }
  /// Adds those of several, and calls `onFinished` whatever became of them.
  static void LoadMaps(std::vector<int32_t> battleIds, std::function<void()> onFinished = {});

 private:
  struct HashText {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
  };

  void Wake() override;
  void Gone() override;

  void InitLanguage();
  bool IsOffered(Language language) const;
  Language GetDeviceLanguage() const;

  void ReadCore();
  void LoadCoreTranslate();
  void LoadCachedTranslate();
  /// Adds what a file has to `texts`. False when it can't be read.
  bool ReadLanguageFile(TranslateType type, KeyedTexts& texts) const;
  /// Each text takes the place of an earlier one with its key.
  void Add(KeyedTexts texts);
  void Show();

  const std::string* Find(std::string_view key) const;
  bool HasLookups() const;

  std::optional<std::string> GetWithParams(std::string_view json) const;

  Task ProcessLoadMaps(std::vector<int32_t> battleIds, std::function<void()> onFinished);

  std::unordered_map<std::string, std::string, HashText, std::equal_to<>> _strDic;
  Language _curLanguage = Language::none;
  Language _cachedLanguage = Language::none;
  std::string _version;
  std::vector<Translation> _core;  ///< what comes with the program
  bool _isReady = false;
  bool _noOne = false;

  Map<int32_t, MapUrl> _allMapUrl;
  std::set<int32_t> _loadedMaps;
  std::set<int32_t> _isLoadingMapSet;
  std::string _error;
};

}  // namespace kx
