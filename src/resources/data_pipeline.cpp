// How the loader brings the data of the game up to date, from the addresses that the lobby names to a ready client.

#include <fmt/format.h>

#include "analytics/LogHandler.hpp"
#include "analytics/Monitor.hpp"
#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/scenes/Logo.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "engine/data/storage.hpp"
#include "engine/device/device.hpp"
#include "engine/program/milestones.hpp"
#include "resources/Downloads.hpp"
#include "resources/Localization.hpp"
#include "resources/LocalizationAssistant.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/Utils.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr const char* CONFIG_FILE_CACHE = "configsets.dat";
/// The layout of the tables that the cache was written with: it holds no names, so any other would read nonsense.
constexpr const char* CONFIG_LAYOUT_PREF = "ConfigLayout";
constexpr const char* UNSUPPORTED_PREF = "UnSupportNotified";

/// Archives are named by their version, an underscore and anything.
std::string VersionOf(const std::string& archive) { return archive.substr(0, archive.find('_')); }

}  // namespace

struct ResourceLoader::Archive {
  std::string url;
  std::string version;
  float from, to;          ///< where the bar stands meanwhile
  std::string label = {};  ///< with places for the bytes so far and for all
  const char *downloadError, *digestError;
  std::function<std::string(std::string_view bytes)> take;
};

void ResourceLoader::LoadConfigAndBundles(const DataURLRep::Data& data) {
  const auto self = Instance();
  self->StopTasks();
  self->Run(self->ProcessLoadConfigAndBundles(data));
}

Task ResourceLoader::ProcessLoadConfigAndBundles(DataURLRep::Data data) {
  const std::string folder = data.urlPrefix.Stored();
  const std::string texts = data.translateFolder.Stored(), tables = data.dataFolder.Stored();
  const std::string textVersion = VersionOf(texts);
  if (_isReady && Localization::CanLoad(textVersion) && Localization::Version() == textVersion && _config &&
      _config->_version == VersionOf(tables)) {
    co_await Localization::Load(textVersion);
    co_return;
  }
  _isReady = false;  // nobody may sign in while the data are replaced
  _progressBar.Show();
  co_await NextFrame();

  Log::Info("Start loading config and bundles, config version: {}", tables);
  co_await LoadLanguageData(folder, texts);
  co_await LoadConfigData(folder, tables);

  const DeviceInfo& device = World::Current().Service<Device>().info;
  const bool isSupported =
      device.operatingSystem.find("Android OS 8") != std::string::npos || device.memoryMegabytes > 1750;
  if (!isSupported && !GetPreferences().GetInt(UNSUPPORTED_PREF)) {
    GetPreferences().SetInt(UNSUPPORTED_PREF, 1);
    co_await ShowDeviceUnsurpportedErrorBox(Localization::Get("Error_Device_Unsurpported_android"));
  }

  _progressBar.SetPercent(0.2f);
  co_await LocalizationAssistant::LoadAllMapVersions();
  if (!LocalizationAssistant::Instance()->_errLoadAllMap.empty()) {
    co_await ShowLoadBundleErrorBox(Localization::Get("ConnectError_DownloadMapTransErr"));
  }
  Monitor::CheckAllMapVersionOK();

  _progressBar.SetPercent(0.25f);
  _progressBar.SetPercentLimit(0.9f);
  co_await LoadAllBundles();
  LoadAllPanels();

  _progressBar.SetPercent(1);
  co_await Frames(2);
  _isReady = true;
  _progressBar.Hide();
  Log::Info("Finish loading config and bundles");
  World::Current().Service<Milestones>().Reach("data");
}

Task ResourceLoader::LoadArchive(Archive archive) {
  std::string error;
  for (int attempt = 0; attempt < 2; ++attempt) {
    Log::Info("Downloading {}, attempt {}", archive.url, attempt);
    const auto download = Fetch(archive.url);
    while (!download->IsDone()) {
      const float progress = download->Progress();
      _progressBar.SetPercent(archive.from + (archive.to - archive.from) * progress);
      if (!archive.label.empty() && progress > 0) {
        const auto total = static_cast<int64_t>(static_cast<float>(download->BytesSoFar()) / progress);
        _progressBar.Label(
            Format(archive.label, GameUtils::GetComputeSize(download->BytesSoFar()), GameUtils::GetComputeSize(total)));
      }
      co_await NextFrame();
    }
    if (!download->Error().empty()) {
      Log::Error("download {}: {}", archive.url, download->Error());
      error = archive.downloadError;
    } else if (const std::string digest = ToLower(Utils::MD5Hash(download->Bytes())); digest != archive.version) {
      Log::Error("{} has the digest {}, not {}", archive.url, digest, archive.version);
      error = archive.digestError;
    } else {
      error = archive.take(download->Bytes());
    }
    if (error.empty()) co_return;
  }
  if (CommonConfig::Instance().BRelease()) LogHandler::Instance()->UploadLastLog(LogHandleType::dwn);
  co_await ShowLoadBundleErrorBox(Localization::Get(error));
}

Task ResourceLoader::LoadLanguageData(std::string folder, std::string archive) {
  _progressBar.SetPercent(0);
  _progressBar.Label(Localization::Get("ResourceLoader_Loading"));
  const std::string version = VersionOf(archive);
  if (!Localization::CanLoad(version)) {
    const auto save = [version](std::string_view bytes) {
      std::vector<std::pair<std::string, std::string>> files;
      const auto keep = [&](const std::string& name, std::string file) { files.emplace_back(name, std::move(file)); };
      const bool isSaved =
          Utils::Unzip(bytes, keep) && Guard("LoadLanguageData", [&] { Localization::SaveFiles(version, files); });
      return isSaved ? "" : "ConnectError_UnzipTranslateErr";
    };
    Archive texts{.url = JoinUrl(folder, archive),
                  .version = version,
                  .from = 0.02f,
                  .to = 0.1f,
                  .downloadError = "ConnectError_DownloadTranslateErr",
                  .digestError = "ConnectError_TranslateMd5Err",
                  .take = save};
    co_await LoadArchive(std::move(texts));
  }
  co_await Localization::Load(version);
}

Task ResourceLoader::LoadConfigData(std::string folder, std::string archive) {
  if (!_config) _config = LoadCachedConfig();
  _progressBar.SetPercent(0.1f);
  _progressBar.Label(Localization::Get("ResourceLoader_Check_Resource"));
  const std::string version = VersionOf(archive);
  if (_config && _config->_version == version) co_return;

  // Each attempt fills tables of its own; those in use stay until others are whole.
  const auto config = std::make_shared<std::shared_ptr<kx::ConfigSets>>();
  const auto read = [version, config](std::string_view bytes) {
    *config = std::make_shared<kx::ConfigSets>();
    (*config)->_version = version;
    std::string badTable;
    const bool isWhole = Utils::Unzip(bytes, [&](const std::string& name, const std::string& rows) {
      const SharedRecord* table = (*config)->_mapTable.Find(name);
      if (!table) {
        Log::Warning("table:{} do not exsit in client", name);
      } else if (!kx::ConfigSets::ParseConfig(*table, AsBytes(rows))) {
        badTable = name;
      }
    });
    if (!badTable.empty()) Log::Error("table:{} parse error!", badTable);
    return !isWhole ? "ConnectError_UnzipConfigErr" : !badTable.empty() ? "ConnectError_ConfigParseErr" : "";
  };
  Monitor::BeginDownloadConfig(!_config);
  Archive tables{.url = JoinUrl(folder, archive),
                 .version = version,
                 .from = 0.1f,
                 .to = 0.2f,
                 .label = Localization::Get("ResourceLoader_UpdatingCfg") + " ({0}/{1})",
                 .downloadError = "ConnectError_DownloadConfigErr",
                 .digestError = "ConnectError_ConfigMd5Err",
                 .take = read};
  co_await LoadArchive(std::move(tables));
  if (!SaveConfig(**config)) co_await ShowLoadBundleErrorBox(Localization::Get("ResourceLoader_cache_Config_Error"));
  _config = *config;
  Monitor::EndDownloadConfig();
}

std::shared_ptr<kx::ConfigSets> ResourceLoader::LoadCachedConfig() const {
  const bool isOurs = GetPreferences().GetInt(CONFIG_LAYOUT_PREF) == static_cast<int32_t>(kx::ConfigSets::Layout());
  if (!GetFiles().Has(CONFIG_FILE_CACHE) || !isOurs) return nullptr;
  auto config = std::make_shared<kx::ConfigSets>();
  if (Guard("LoadCachedConfig", [&] { config->Unmarshal(AsBytes(GetFiles().Read(CONFIG_FILE_CACHE))); })) return config;
  Log::Warning("failed loading cached config, download from server...");
  return nullptr;
}

bool ResourceLoader::SaveConfig(const kx::ConfigSets& config) const {
  return Guard("SaveConfig", [&] {
    GetFiles().Write(CONFIG_FILE_CACHE, AsText(config.Marshal().Used()));
    GetPreferences().SetInt(CONFIG_LAYOUT_PREF, static_cast<int32_t>(kx::ConfigSets::Layout()));
  });
}

void ResourceLoader::ShowErrorBox(const std::string& error, std::function<void()> tryAgain) {
  const MessageBoxText box{.title = Localization::Get("ERROR"),
                           .text = error.empty() ? "Unknown error occured." : error,
                           .buttons = {Localization::Get("CONNECTING_AGAIN")}};
  UIManager::ShowMessageBox(box, {this, [tryAgain](int) { tryAgain(); }});
}

Task ResourceLoader::ShowLoadBundleErrorBox(std::string error) {
  ShowErrorBox(error, [] { Logo::Reload(); });
  co_await Until([] { return false; });
}

Task ResourceLoader::ShowDeviceUnsurpportedErrorBox(std::string error) {
  const auto box = UIManager::ShowMessageBox({.title = Localization::Get("WARNING"), .text = error});
  co_await Until([&] { return !box; });
}

}  // namespace kx
