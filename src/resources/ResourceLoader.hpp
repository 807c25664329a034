#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "app/kx.hpp"
#include "config/ConfigSets.hpp"
#include "protocol/lobby/login.hpp"
#include "resources/Bundle.hpp"
#include "resources/LoadingProgressBar.hpp"
#include "resources/ResourceIndex.hpp"
#include "web/http.hpp"

namespace kx::path {
struct BattlefieldLegacy;
struct MapDataSet;
}  // namespace kx::path

namespace kx {

/// A package held by a panel that needs several of its assets. It goes on working when the packages are replaced.
class IExtenBundle {
 public:
  explicit IExtenBundle(std::string bundleName) : _bundleName(std::move(bundleName)) {}

  Asset Load(std::string_view assetName) const;
  TexturePtr LoadTexture(std::string_view assetName) const;

 private:
  std::string _bundleName;
};

/// Brings everything that the game needs to the server's versions, and hands it out: texts, tables, packages of assets
/// and the maps of battles. What is here already is not downloaded again, and what can't be replaced stays.
class ResourceLoader : public KeptSingleton<ResourceLoader> {
  COMPONENT_CLASS(ResourceLoader);

 public:
  using DataURLRep = lobby::protocol::login::DataURLRep;

  // The data.
  /// Brings texts, tables and packages up to date, behind the loading screen. `IsReady` tells when all is there. What
  /// fails is told to the player, who can start it again.
  static void LoadConfigAndBundles(const DataURLRep::Data& data);
  static bool IsReady() { return Instance()->_isReady; }

  /// The tables. Throws before there are any.
  static kx::ConfigSets& ConfigSets();
  static bool HasConfigSets() { return Instance()->_config != nullptr; }
  /// Others than the downloaded ones, for previews and tests.
  static void SetConfigSets(std::shared_ptr<kx::ConfigSets> config) { Instance()->_config = std::move(config); }

  /// Where the packages are: an address, or "version@anything@address".
  static void InitAssetRoot(const std::string& root);
  static const std::string& AssetRoot() { return Instance()->_urlAssetroot; }
  static bool IsHD() { return true; }

  // Assets, by package and name. The ending may be left out.
  /// None when there is no such asset.
  static Asset LoadFromKernelBundle(std::string_view bundleName, std::string_view assetName);
  /// Or the icon of the interface with this name, or the missing picture.
  static TexturePtr LoadTexture(std::string_view bundleName, std::string_view assetName);
  /// From whatever package has it. A missing one is logged.
  static Asset GetSharedBattleAsset(std::string_view assetName);
  /// Calls `onLoad` at once.
  static void LoadExtenBundle(const std::string& bundleName,
                              const std::function<void(std::shared_ptr<IExtenBundle>)>& onLoad) {
    onLoad(std::make_shared<IExtenBundle>(bundleName));
  }
  static void UnloadExtenBundle(const std::shared_ptr<IExtenBundle>&) {}

  // Battles.
  /// Makes a battlefield's map the current one, with its names. `urlMap` is the folder of its files and ends with their
  /// version: "http://host/maps/river/1024/". Tells whether it worked; the player knows then why not. He can also play
  /// without the names.
  static void LoadBattleAssets(const std::string& urlMap, int32_t battleFieldId, std::function<void(bool)> onFinished);

  /// Deletes all that was downloaded, and tells the player.
  static void ClearCache();

  /// Set while another program has the screen: coming back from it doesn't restart the client. Waking from the
  /// machine's sleep does all the same.
  static inline auto& IsForceNoPause = PerWorld<bool>();

 private:
  using ResourceIndex = resouceloader::ResourceIndex;
  using ResourcePackageInfo = resouceloader::ResourcePackageInfo;

  void Wake() override;
  void OnPause(bool isPaused);
  /// Settings that could not be written are tried again, and the player hears of it once.
  void RescueSettings();

  // The way to the data, step by step.
  Task ProcessLoadConfigAndBundles(DataURLRep::Data data);
  Task LoadLanguageData(std::string folder, std::string archive);
  Task LoadConfigData(std::string folder, std::string archive);
  std::shared_ptr<kx::ConfigSets> LoadCachedConfig() const;
  bool SaveConfig(const kx::ConfigSets& config) const;
  /// Downloads an archive whose name begins with its MD5 digest and hands it to `take`, which gives the key of what
  /// went wrong, or an empty one. Tries twice; then the player has to.
  struct Archive;
  Task LoadArchive(Archive archive);
  /// Tells what went wrong; the player's only way on is to try again.
  void ShowErrorBox(const std::string& error, std::function<void()> tryAgain);
  /// This one stays: its button starts everything anew.
  Task ShowLoadBundleErrorBox(std::string error);
  Task ShowDeviceUnsurpportedErrorBox(std::string error);

  Task LoadAllBundles();
  Task LoadServerVersion();
  Task LoadIndex();
  /// The package at this position of the queue, from the disk or else from the server.
  Task LoadBundle(ResourcePackageInfo package, size_t position);
  Task DownloadBundle(ResourcePackageInfo package, size_t position);
  /// Tells, behind a text, how many of all packages are here.
  void ShowShare(const std::string& text, double packages);
  void LoadCachedIndex();
  void SaveIndex() const;
  bool AddBundle(const ResourcePackageInfo& package, std::string_view archive);
  void LoadAllPanels();
  void ClearAllBundles();

  Task ProcessLoadBattleAssets(std::string urlMap, int32_t battleFieldId);
  Task EnterMap();
  Task LoadMapData(std::string urlRoot, std::string mapName);
  Task ShowLoadBattleErrorBox(std::string error);
  void FinishBattle(bool isLoaded);

  /// Begins a download, which ends when the next one begins.
  const web::Client::Handle& Fetch(const std::string& url);

  std::string _urlAssetroot;
  std::string _assetVerInUrl;
  std::string _urlBundleRoot;

  std::shared_ptr<kx::ConfigSets> _config;
  std::map<std::string, std::shared_ptr<Bundle>, std::less<>> _allBundles;
  std::map<std::string, std::shared_ptr<Bundle>, std::less<>> _assetsMap;  ///< by asset

  web::Client::Handle _download;
  std::function<void(bool)> _loadBattleCallback;
  bool _isReady = false;
  bool _isRescueTold = false;
  LoadingProgressBar _progressBar;
  double _lastPauseTime;
  double _lastBreak = 0;  ///< when the picture was last let through between two packages

  // What the steps of a run hand on.
  ResourceIndex _index;                   ///< without a version when there is none
  std::map<std::string, int64_t> _sizes;  ///< of the packages' files
  std::string _serverVersion;
  int64_t _allDownloadNum = 0;
  int64_t _curDownloadNum = 0;
};

}  // namespace kx
