/*
 * Signs players in by the device or by the platform's service, and passes on a name and an id
 * whose prefix tells the kind of account. The device answers at once. The service may answer late
 * or not at all, so its answer races a timer; whichever comes first takes _callback and settles
 * the sign-in.
 */
#include "account/AccountChannels.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "app/scenes/Logo.hpp"
#include "app/testers/Cheater.hpp"
#include "base/format.hpp"
#include "engine/data/digest.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// Seconds that the platform's service may take.
static constexpr float PLATFORM_PATIENCE = 30;

COMPONENT(DeviceAccountChannel) {}
COMPONENT(DebugAccountChannel) {}
COMPONENT(AppstoreAccountChannel) {}

void IAccountChannel::LoginOut(const DoneCallback&) { Logo::Reload(); }

std::string DeviceAccountChannel::DeviceSecret() {
  // The digest stays the same while the key and the device's identifier do, so the device finds
  // its account again.
  return Md5(GameUtils::AesKey() + Utility::GetDeviceUniqueIdentifier());
}

void DeviceAccountChannel::Login(const SignInCallback& callback) {
  Monitor::BeginLogin("Device");
  callback(true, "Device", "D@" + DeviceSecret());
}

void DebugAccountChannel::Init(const DoneCallback& callback) {
  Cheater::SetValue(Cheater::KEY_ShowDebugLogin, true);
  callback(true, "");
}

void AppstoreAccountChannel::Login(const SignInCallback& callback) {
  Monitor::BeginLogin("GameCenter");
  _callback = callback;
  const auto& authenticate = World::Current().Service<PlatformPlayers>().authenticate;
  // OnPlayer takes the callback from the member, so that has to be set even for this immediate
  // failure.
  if (!authenticate) return OnPlayer({});
  // A timer left over from an earlier try would cut this one short.
  CancelCalls(&AppstoreAccountChannel::CheckCallback);
  CallLater(&AppstoreAccountChannel::CheckCallback, PLATFORM_PATIENCE);
  Monitor::BeginGetGameCenterAccount();
  authenticate({this, &AppstoreAccountChannel::OnPlayer});
}

void AppstoreAccountChannel::OnPlayer(const PlatformPlayers::Player& player) {
  // Taken out before it is called: a late answer or the timer then finds nothing, and the callback
  // itself may start another sign-in.
  const SignInCallback callback = std::exchange(_callback, {});
  if (!callback) return;
  if (player.id.empty()) {
    UIManager::ShowMessageBox({.title = Localization::Get("WARNING"),
                               .text = Format(Localization::Get("LOGIN_FAIL_TIP"), "GameCenter"),
                               .buttons = {Localization::Get("MESSAGEBOX_YES")}});
    return callback(false, "", "");
  }
  Monitor::EndGetGameCenterAccount();
  callback(true, player.name, "GC@" + player.id);
}

}  // namespace kx
