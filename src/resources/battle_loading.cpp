// How the loader makes a battlefield ready before its scene begins.

#include <filesystem>

#include "analytics/Monitor.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/situation/battle_map.hpp"
#include "config/battlefield.hpp"
#include "engine/data/storage.hpp"
#include "resources/Downloads.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/Utils.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

/// The last folder of an address, or 0 when that is no number; none when there is no folder.
std::optional<int64_t> GetMapVersion(const std::string& url) {
  const auto parts = SplitFilled(url, "/");
  return parts.size() < 2 ? std::nullopt : std::optional(ParseOr<int64_t>(parts.back(), 0));
}

/// "127.0.0.1:8600_maps_river_1024_" for "http://127.0.0.1:8600/maps/river/1024/".
std::string GetCacheMapPath(const std::string& url) {
  return Replace(std::string_view(url).substr(std::min<size_t>(7, url.size())), "/", "_");
}

std::shared_ptr<path::MapDataSet> ReadMap(std::string_view bytes) {
  return std::make_shared<path::MapDataSet>(Decode<path::MapDataSet>(AsBytes(bytes)));
}

std::shared_ptr<path::MapDataSet> LoadCachedMap(const std::string& url) {
  std::shared_ptr<path::MapDataSet> map;
  if (GetFiles().Has(GetCacheMapPath(url))) {
    Guard("LoadCachedMap", [&] { map = ReadMap(GetFiles().Read(GetCacheMapPath(url))); });
  }
  return map;
}

/// Keeps the map under its address, in place of its older versions.
void SaveCachedMap(const path::MapDataSet& map, const std::string& url) {
  const std::string name = GetCacheMapPath(url);
  const std::string start = name.substr(0, name.size() - std::to_string(map._version).size() - 1);
  for (const auto& file : std::filesystem::directory_iterator(GetFiles().Root())) {
    const std::string other = file.path().filename();
    const bool isOlder = other.starts_with(start) && TryParse<int64_t>(Replace(other.substr(start.size()), "_", ""));
    if (isOlder) GetFiles().Remove(other);
  }
  GetFiles().Write(name, AsText(Encode(map).Used()));
}

}  // namespace

void ResourceLoader::LoadBattleAssets(const std::string& urlMap, int32_t battleFieldId,
                                      std::function<void(bool)> onFinished) {
  const auto self = Instance();
  self->_loadBattleCallback = std::move(onFinished);
  self->Run(self->ProcessLoadBattleAssets(urlMap, battleFieldId));
}

Task ResourceLoader::ProcessLoadBattleAssets(std::string urlMap, int32_t battleFieldId) {
  _progressBar.Show();
  const auto* battlefield = ConfigSets()._configBattles.battlefieldMap.Find(battleFieldId);
  if (!battlefield) {
    co_await ShowLoadBattleErrorBox(Format(Localization::Get("ResourceLoader_Battle_Not_Exist"), battleFieldId));
    co_return;
  }
  co_await LoadMapData(urlMap, battlefield->map_file.Stored());

  _progressBar.Label(Localization::Get("ResourceLoader_Download_Map_Language"));
  co_await Localization::LoadMapLanguage(battleFieldId);
  if (!Localization::error().empty()) {
    // An address that never answers must keep nobody out of the battle.
    const MessageBoxText box{
        .title = Localization::Get("ERROR"),
        .text = Localization::error(),
        .buttons = {Localization::Get("CONNECTING_AGAIN"), Localization::Get("PLAY_WITHOUT_NAMES")}};
    UIManager::ShowMessageBox(box, {this, [=, this](int button) {
                                      Run(button == 0 ? ProcessLoadBattleAssets(urlMap, battleFieldId) : EnterMap());
                                    }});
    co_return;
  }
  co_await EnterMap();
}

Task ResourceLoader::EnterMap() {
  LoadBattleMap();  // so that the situation map opens without a hitch
  _progressBar.SetPercent(1);
  _progressBar.Label(Localization::Get("ResourceLoader_ResOk"));
  co_await Seconds(0.3f);
  FinishBattle(true);
}

Task ResourceLoader::LoadMapData(std::string urlRoot, std::string mapName) {
  _progressBar.Label(Localization::Get("ResourceLoader_Check_Map"));
  const auto version = GetMapVersion(urlRoot);
  if (!version) co_await ShowLoadBattleErrorBox(Localization::Get("ResourceLoader_Map_Version_File_Not_Exist"));
  if (const auto cached = LoadCachedMap(urlRoot); cached && cached->_version == *version && *version > 0) {
    Log::Info("Loading cached map ok");
    TerrainDatabase::ChangeMap(cached);
    co_return;
  }

  const std::string text = Localization::Get("ResourceLoader_Download_Map"), url = JoinUrl(urlRoot, mapName + ".zip");
  Log::Info("Downloading {}", url);
  const int32_t battleId = GameLobbyManager::CurrentBattlefield();
  Monitor::BeginDownloadBattle(battleId);
  const auto download = Fetch(url);
  while (!download->IsDone()) {
    _progressBar.SetPercent(0.9f * download->Progress());
    _progressBar.Label(Format("{0} {1:N}%", text, download->Progress() * 100));
    co_await NextFrame();
  }
  if (!download->Error().empty()) {
    Log::Error("{}: {}", url, download->Error());
    co_await ShowLoadBattleErrorBox(Localization::Get("ResourceLoader_Download_Map_Error"));
  }
  std::shared_ptr<path::MapDataSet> map;
  const bool isWhole = Utils::Unzip(download->Bytes(), [&](const std::string& name, const std::string& bytes) {
    if (!map && name.find(".bytes") != name.npos) map = ReadMap(bytes);
  });
  if (!isWhole) co_await ShowLoadBattleErrorBox(Localization::Get("ResourceLoader_Unzip_Map_Error"));
  if (!map) co_await ShowLoadBattleErrorBox(Localization::Get("ResourceLoader_Bad_Cached_Map_Data"));
  map->_version = *version;
  // Without room on the disk it serves this battle, and is downloaded again for the next.
  if (*version > 0) Guard("SaveCachedMap", [&] { SaveCachedMap(*map, urlRoot); });
  Monitor::EndDownloadBattle(battleId);
  TerrainDatabase::ChangeMap(map);
}

/// This box stays: its button ends the way into the battle.
Task ResourceLoader::ShowLoadBattleErrorBox(std::string error) {
  ShowErrorBox(error, [this] { FinishBattle(false); });
  co_await Until([] { return false; });
}

void ResourceLoader::FinishBattle(bool isLoaded) {
  _progressBar.Hide();
  if (const auto finished = std::exchange(_loadBattleCallback, {})) finished(isLoaded);
}

}  // namespace kx
