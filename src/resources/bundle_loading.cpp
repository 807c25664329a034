// How the loader brings the packages of assets up to date.

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/testers/Cheater.hpp"
#include "base/clock.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/storage.hpp"
#include "engine/models/models.hpp"
#include "engine/template/templates.hpp"
#include "net/octets_stream.hpp"
#include "resources/Downloads.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

constexpr const char* BUNDLE_FILE_EXT = ".kelbrin";
constexpr const char* BUNDLE_SIZE = "size_txt.kelbrin";
constexpr const char* BUNDLE_SIZE_CACHE = "size.bat";
constexpr const char* BUNDLE_INDEX = "index.txt";
constexpr const char* BUNDLE_INDEX_VER = "index.ver";
constexpr const char* BUNDLE_INDEX_CACHE = "ResIndex.dat";

uint32_t VersionOf(const resouceloader::ResourcePackageInfo& package) { return static_cast<uint32_t>(package.version); }

}  // namespace

Task ResourceLoader::LoadAllBundles() {
  LoadCachedIndex();
  co_await LoadServerVersion();
  if (_index.version.Stored() != _serverVersion) co_await LoadIndex();

  const auto hasToCome = [this](const ResourcePackageInfo& package) {
    const std::string& name = package.packageName.Stored();
    return !_allBundles.contains(name) && !GetBundles().Has(name, VersionOf(package));
  };
  List<ResourcePackageInfo> queue = _index.packages.Copy();
  const auto firstHere = std::stable_partition(queue.begin(), queue.end(), hasToCome);
  const bool isDownloading = firstHere != queue.begin();
  _allDownloadNum = _curDownloadNum = 0;
  for (auto package = queue.begin(); package != firstHere; ++package) {
    _allDownloadNum += _sizes[package->packageName.Stored()];
  }

  _progressBar.Begin(queue.Size());
  if (isDownloading) Monitor::BeginDownloadBundles();
  for (size_t i = 0; i < queue.Size(); ++i) {
    if (!_allBundles.contains(queue[i].packageName.Stored())) co_await LoadBundle(queue[i], i);
    _progressBar.Next();
  }
  if (isDownloading) Monitor::EndDownloadBundles();
}

/// What the server has; without an answer it may be what is here.
Task ResourceLoader::LoadServerVersion() {
  const std::string cached = _index.version.Stored();
  _serverVersion = _assetVerInUrl;
  if (!cached.empty() && Cheater::GetValue(Cheater::KEY_IGNOREASSETUPDATE)) {
    Log::Info("Cheater ignoreAssetUpdate!!!");
    _serverVersion = cached;
  }
  if (!_serverVersion.empty()) co_return;

  _progressBar.Label(Localization::Get("ResourceLoader_CheckingResInx"));
  const auto download = Fetch(_urlBundleRoot + BUNDLE_INDEX_VER);
  co_await Until([&] { return download->IsDone(); });
  if (download->Error().empty()) {
    _serverVersion = Trim(download->Text());
    Monitor::CheckBundleVersionOK();
  } else {
    Log::Error("{}{}: {}", _urlBundleRoot, BUNDLE_INDEX_VER, download->Error());
  }
  if (_serverVersion.empty() && CommonConfig::Instance().AssetLocal()) _serverVersion = cached;
  if (_serverVersion.empty()) co_await ShowLoadBundleErrorBox(Localization::Get("ResourceLoader_CheckingResInxErr"));
}

Task ResourceLoader::LoadIndex() {
  _progressBar.Label(Localization::Get("ResourceLoader_UpdateResInx"));
  const auto index = Downloads::Client().Get(_urlBundleRoot + BUNDLE_INDEX);
  const auto sizes = Fetch(_urlBundleRoot + BUNDLE_SIZE);
  co_await Until([&] { return index->IsDone() && sizes->IsDone(); });
  for (const auto& download : {index, sizes}) {
    if (download->Error().empty()) continue;
    Log::Error("the index of the bundles: {}", download->Error());
    co_await ShowLoadBundleErrorBox(Localization::Get("ResourceLoader_Download_Bundle_Index_Error"));
  }
  ResourceIndex next;
  next.version = _serverVersion;
  std::map<std::string, int64_t> nextSizes;
  const bool isSound = Guard("LoadIndex", [&] {
    next.packages = resouceloader::ParseIndexData(index->Text());
    for (auto& package : resouceloader::ParseSizeData(sizes->Text())) nextSizes[package.packageName] = package.size;
  });
  if (!isSound) co_await ShowLoadBundleErrorBox(Localization::Get("ResourceLoader_Parse_Bundle_Index_Error"));
  _index = next;
  if (!nextSizes.empty()) _sizes = nextSizes;
  SaveIndex();
  ClearAllBundles();
}

Task ResourceLoader::LoadBundle(ResourcePackageInfo package, size_t position) {
  const auto kept = GetBundles().Load(package.packageName.Stored(), VersionOf(package));
  if (!kept || !AddBundle(package, *kept)) {
    co_await DownloadBundle(package, position);
    co_return;
  }
  ShowShare(Localization::Get("ResourceLoader_Loading"), static_cast<double>(position) + 1);
  // Only as many at a time as don't hold up the picture.
  if (Clock::RealTime() - _lastBreak > 1.0 / 30) {
    co_await NextFrame();
    _lastBreak = Clock::RealTime();
  }
}

void ResourceLoader::ShowShare(const std::string& text, double packages) {
  _progressBar.Label(Format("{0} {1:N}%", text, packages * 100 / static_cast<double>(_index.packages.Size())));
}

Task ResourceLoader::DownloadBundle(ResourcePackageInfo package, size_t position) {
  const std::string name = package.packageName.Stored();
  const std::string text = Localization::Get("ResourceLoader_Updating");
  const std::string url = _urlBundleRoot + name + BUNDLE_FILE_EXT;
  Log::Info("{} {}", text, url);
  const int64_t before = _curDownloadNum, size = _sizes[name];
  const auto download = Fetch(url);
  while (!download->IsDone()) {
    const float progress = download->Progress();
    _curDownloadNum = before + static_cast<int64_t>(static_cast<double>(size) * progress);
    if (_allDownloadNum > 0) {
      _progressBar.Label(Format("{0} ({1}/{2})", text,
                                GameUtils::GetComputeSize(std::min(_curDownloadNum, _allDownloadNum)),
                                GameUtils::GetComputeSize(_allDownloadNum)));
    } else {
      ShowShare(text, static_cast<double>(position) + progress);
    }
    co_await NextFrame();
  }
  _curDownloadNum = before + size;

  std::string error = download->Error();
  if (error.empty() && Crc32(download->Bytes()) != VersionOf(package)) error = "it is not the version of the index";
  if (error.empty() && !AddBundle(package, download->Bytes())) error = "it is damaged";
  if (!error.empty()) {
    Log::Error("Error loading {}, {}", name, error);
    // A damaged index asks for what isn't there: the next attempt has to begin with a new one.
    Guard("DownloadBundle", [] { GetFiles().Remove(BUNDLE_INDEX_CACHE); });
    co_await ShowLoadBundleErrorBox(Format(Localization::Get("ResourceLoader_Updating_Error"), name));
  }
  // Without room on the disk it serves this time, and is downloaded again the next.
  Guard("DownloadBundle", [&] { GetBundles().Keep(name, VersionOf(package), download->Bytes()); });
}

bool ResourceLoader::AddBundle(const ResourcePackageInfo& package, std::string_view archive) {
  const std::string& name = package.packageName.Stored();
  return Guard("AddBundle", [&] {
    const auto bundle = std::make_shared<Bundle>(name, archive);
    bundle->AddModels();
    _allBundles[name] = bundle;
    for (const Text& asset : package.assetsName) {
      const bool isNew = _assetsMap.emplace(asset.Stored(), bundle).second;
      if (!isNew) Log::Error("There is asset repeat.{} in {}", asset.Stored(), name);
    }
  });
}

void ResourceLoader::LoadAllPanels() {
  const auto panels = _allBundles.find("Panels");
  if (panels != _allBundles.end()) Templates::SetDownloaded(panels->second->AllFiles());
}

void ResourceLoader::ClearAllBundles() {
  _assetsMap.clear();
  World::Current().Service<Models>().Clear();
  for (auto& [name, bundle] : std::exchange(_allBundles, {})) bundle->Unload();
}

void ResourceLoader::LoadCachedIndex() {
  _index = {};
  _sizes.clear();
  if (!GetFiles().Has(BUNDLE_INDEX_CACHE) || !GetFiles().Has(BUNDLE_SIZE_CACHE)) return;
  Guard("LoadCachedIndex", [&] {
    const auto sizes = resouceloader::ParseSizeData(GetFiles().Read(BUNDLE_SIZE_CACHE));
    for (const auto& package : sizes) _sizes[package.packageName] = package.size;
    _index = Decode<ResourceIndex>(AsBytes(GetFiles().Read(BUNDLE_INDEX_CACHE)));
  });
}

void ResourceLoader::SaveIndex() const {
  Guard("SaveIndex", [&] {
    std::vector<resouceloader::PackageSizeInfo> sizes;
    for (const auto& [name, size] : _sizes) sizes.push_back({name, size});
    GetFiles().Write(BUNDLE_SIZE_CACHE, resouceloader::WriteSizeData(sizes));
    GetFiles().Write(BUNDLE_INDEX_CACHE, AsText(Encode(_index).Used()));  // last: it makes the sizes count
  });
}

}  // namespace kx
