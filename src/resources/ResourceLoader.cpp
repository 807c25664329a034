/*
 * Hands out tables, assets and textures, and watches over pauses and unsaved settings while the
 * client runs. Assets are found by package in _allBundles or, for battles, by asset name in
 * _assetsMap. LoadTexture and IExtenBundle both go through LoadFromKernelBundle. An asset that
 * isn't found comes back empty, while a texture falls back to an icon and then to a placeholder.
 */
#include "resources/ResourceLoader.hpp"

#include <limits>

#include "app/CommonConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "engine/data/storage.hpp"
#include "engine/device/device.hpp"
#include "engine/draw/style.hpp"
#include "engine/models/model_library.hpp"
#include "resources/Downloads.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// Seconds between attempts to write settings that could not be written.
static constexpr float RESCUE_PERIOD = 5;

/// Pixels for each unit of an icon of the interface that stands alone.
static constexpr float ICON_SCALE = 3;

COMPONENT(ResourceLoader) {}

void ResourceLoader::Wake() {
  // A return without an earlier pause then counts as an absence of minus infinity, which no time
  // limit can take for a long one.
  _lastPauseTime = std::numeric_limits<double>::infinity();
  World::Current().Service<Device>().onPause.Add(this, &ResourceLoader::OnPause);
  CallEvery(&ResourceLoader::RescueSettings, RESCUE_PERIOD, RESCUE_PERIOD);
  // A root that was set before stays.
  if (_urlAssetroot.empty()) InitAssetRoot(CommonConfig::Instance().URLAssets());
}

void ResourceLoader::InitAssetRoot(const std::string& root) {
  const auto self = Instance();
  self->_urlAssetroot = root;
  const auto parts = Split(root, "@");
  const bool hasVersion = parts.size() == 3;
  self->_assetVerInUrl = hasVersion ? Trim(parts[0]) : "";
  self->_urlBundleRoot = std::string(hasVersion ? Trim(parts[2]) : root) + "android/hd/";
}

kx::ConfigSets& ResourceLoader::ConfigSets() {
  const auto& config = Instance()->_config;
  if (!config) throw std::logic_error("the tables are not loaded yet");
  // The reference lasts no longer than these tables, and SetConfigSets may let go of them.
  return *config;
}

const web::Client::Handle& ResourceLoader::Fetch(const std::string& url) {
  if (_download) _download->Cancel();
  // The limit is 1 GiB. What is returned is _download itself, so a caller that goes on after
  // another Fetch sees the newer download unless it copied the handle.
  return _download = Downloads::Client().Get(url, {.maxBytes = 1 << 30});
}

void ResourceLoader::OnPause(bool isPaused) {
  if (isPaused) {
    _lastPauseTime = Clock::RealTime();
    return;
  }
  // Reading the flag also clears it, so it excuses a single return.
  if (std::exchange(IsForceNoPause, false)) return;
  GameLobbyManager::RestartAfterAbsence(Clock::RealTime() - _lastPauseTime);
}

void ResourceLoader::RescueSettings() {
  const auto warn = [](std::string_view key) {
    UIManager::ShowMessageBox(
        {.title = Localization::Get("WARNING"), .text = Localization::Get(key), .buttons = {Localization::Get("OK")}});
  };
  if (GetPreferences().TakeLoss()) warn("SETTINGS_LOST");
  // The order matters: saving is tried at every call, and the flag is touched only after a
  // failure. It isn't lowered here, so a later failure stays silent even if a save worked in
  // between.
  if (!GetPreferences().TrySaving() && !std::exchange(_isRescueTold, true)) warn("SETTINGS_NOT_KEPT");
}

void ResourceLoader::ClearCache() {
  const auto tell = [](const std::string& title, const std::string& text) {
    UIManager::ShowMessageBox({.title = title, .text = text, .buttons = {"Ok"}});
  };
  // What the file system throws ends up in a message box instead of reaching the caller; steps
  // behind the failing one are then left undone.
  try {
    if (GetFiles().IsEmpty()) return tell("Success", "Cache is empty.");
    GetFiles().Clear();
    GetBundles().Clear();
    tell("Success", "Delete [FFEE00]" + GetFiles().Root().string() + "[-] successful.");
  } catch (const std::exception& error) {
    tell("Error", error.what());
  }
}

// Assets.

Asset ResourceLoader::LoadFromKernelBundle(std::string_view bundleName, std::string_view assetName) {
  const auto& bundles = Instance()->_allBundles;
  const auto bundle = bundles.find(bundleName);
  if (assetName.empty() || bundle == bundles.end()) return {};
  const std::string* file = bundle->second->FindName(assetName);
  return file ? Asset(bundle->second, *file) : Asset();
}

TexturePtr ResourceLoader::LoadTexture(std::string_view bundleName, std::string_view assetName) {
  // The name comes without an ending: "sword" is sought as "sword.png" in the package, and as
  // "sword" among the icons.
  const Asset asset = LoadFromKernelBundle(bundleName, std::string(assetName) + ".png");
  // An asset that is there but yields no texture falls through to the icon too.
  if (const TexturePtr texture = asset ? asset.Texture() : nullptr) return texture;
  const Sprite* icon = Style::FindSprite(assetName);  // the icons of the interface serve everywhere
  return icon ? icon->RenderScaled(ICON_SCALE) : Texture::Missing();
}

Asset ResourceLoader::GetSharedBattleAsset(std::string_view assetName) {
  const auto& assets = Instance()->_assetsMap;
  auto found = assets.find(assetName);
  // Three keys are tried in turn: for "tank.xml" the full name, then "tank", then "tank" with the
  // ending of models. Without a dot rfind gives npos, and the stem is the whole name.
  const std::string stem(assetName.substr(0, assetName.rfind('.')));
  if (found == assets.end()) found = assets.find(stem);
  if (found == assets.end()) found = assets.find(stem + std::string(ModelLibrary::Ending));
  if (found == assets.end()) {
    Log::Error("Can't find asset '{}' in extensive assets.", assetName);
    return {};
  }
  // The map only told the package. The name as it was asked for is resolved inside it, so this can
  // miss although the stem was found.
  const std::string* file = found->second->FindName(assetName);
  if (file) return Asset(found->second, *file);
  Log::Error("Can't find asset '{}' in bundle {}", assetName, found->second->Name());
  return {};
}

Asset IExtenBundle::Load(std::string_view assetName) const {
  // Only the name is held and looked up at each call, so a replaced package is picked up by
  // itself.
  return ResourceLoader::LoadFromKernelBundle(_bundleName, assetName);
}

TexturePtr IExtenBundle::LoadTexture(std::string_view assetName) const {
  return ResourceLoader::LoadTexture(_bundleName, assetName);
}

}  // namespace kx
