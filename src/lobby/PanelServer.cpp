/*
 * Takes a lobby address from a list entry or from typed text, checks it, and asks the lobby
 * manager for it once the panel has shrunk away. Both ways in meet in Connect, which splits and
 * checks the text, and then in serverConnect, which fixes the asset root, keeps host and port in
 * _ip and _port and plays the tween backwards. The end of that tween leads to OnShrunk, which
 * sends the request and removes the panel.
 */
#include "lobby/PanelServer.hpp"

#include "account/ChannelManager.hpp"
#include "app/CommonConfig.hpp"
#include "app/Preference.hpp"
#include "app/Utility.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

/// Of a server on this machine.
const Preference<std::string> lastServer{"LastServerIP", "127.0.0.1:8080"};
/// "version#address": another version of the program has other assets.
const Preference<std::string> lastAssets{"LastAssetsIP"};

std::string AssetRoot() {
  // The stored address counts only under the running version: at version 1.2, "1.2#host/a" gives
  // "host/a", while "1.1#host/a" falls back to the loader's own root.
  const auto parts = Split(lastAssets.Get(), "#");
  const bool isOurs = parts.size() == 2 && parts[0] == CommonConfig::Instance().Version();
  return isOurs ? parts[1] : ResourceLoader::AssetRoot();
}

}  // namespace

COMPONENT(PanelServer) {
  Bind<&Self::_ipString, &Self::_ipAssets, &Self::_lbVersion, &Self::_lbDeviceID, &Self::_lbBundleID, &Self::OnClick,
       &Self::OnManualIP, &Self::OnClearCache, &Self::OnResetAssets>(type);
}

void PanelServer::Wake() {
  _ipString->SetText(lastServer);
  _ipAssets->SetText(AssetRoot());
  _tween = GetObject().Get<TweenScale>();
  _tween->onFinished.Add(this, &Self::OnShrunk);
}

void PanelServer::Start() {
  _lbVersion->SetText(Utility::GetDisplayVersion());
  _lbDeviceID->SetText(Utility::GetDeviceUniqueIdentifier());
  _lbBundleID->SetText(ChannelManager::Instance().GetBundleIdentifier());
  // The exchange sets the flag and yields its former value, so the first showing in a run waits
  // for a choice even if an address is already known.
  if (std::exchange(_isShowed, true) && !SocketWorker::_ServerIP.empty()) {
    serverConnect(SocketWorker::_ServerIP, SocketWorker::_ServerPort);
  }
}

void PanelServer::OnClick(Ref<Object> sender) {
  const std::string text = sender->Below<Label>()->Text();
  // Without an '@', find gives npos, and npos + 1 wraps to 0, so the whole text is taken as the
  // address.
  Connect(text.substr(text.find('@') + 1));
}

void PanelServer::OnManualIP() {
  lastServer = _ipString->Text();
  Connect(_ipString->Text());
}

void PanelServer::Connect(const std::string& address) {
  const auto parts = Split(address, ":");
  const std::string host(Trim(parts[0]));
  const auto port = parts.size() == 2 ? TryParse<int32_t>(Trim(parts[1])) : std::nullopt;
  if (host.empty() || !port || *port < 1 || *port > 65535) {
    return UIManager::ShowErrorMessage(Localization::Get("SERVER_ADDRESS_WRONG"));
  }
  serverConnect(host, *port);
}

void PanelServer::serverConnect(const std::string& ip, int32_t port) {
  lastAssets = CommonConfig::Instance().Version() + "#" + _ipAssets->Text();
  ResourceLoader::InitAssetRoot(_ipAssets->Text());
  _ip = ip;
  _port = port;
  _tween->SetFactor(1);
  _tween->PlayReverse();
}

void PanelServer::OnShrunk() {
  // Connect lets through only ports from 1 to 65535, so 0 can mean that nothing is chosen yet.
  if (_port == 0) return;  // it has only grown so far
  GameLobbyManager::RequestDataUrl(_ip, _port);
  UIManager::RemoveFlatPanel(&GetObject());
}

void PanelServer::OnClearCache() { ResourceLoader::ClearCache(); }
void PanelServer::OnResetAssets() { _ipAssets->SetText(ResourceLoader::AssetRoot()); }

}  // namespace kx
