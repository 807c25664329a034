/*
 * Once the resources are ready, sets the device's sleep timeout to a configured number of seconds,
 * waits that long, then applies the AutoLock setting.
 */
#include "app/device/AutoLockConfig.hpp"

#include "app/device/SystemInfoConfig.hpp"
#include "engine/device/device.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/client_settings.hpp"

namespace kx {

COMPONENT(AutoLockConfig) {}

void AutoLockConfig::Init() {
  // A repeated Init starts the wait afresh instead of running two.
  _waiting.Stop();
  _waiting = Run(WaitLoadConfig());
}

Task AutoLockConfig::WaitLoadConfig() {
  constexpr int OTHERWISE = 120;
  co_await Until([] { return ResourceLoader::IsReady(); });
  const int seconds = ClientNumber("eDontLockScreen", OTHERWISE);
  // Zero or less skips the wait.
  if (seconds > 0) {
    World::Current().Service<Device>().sleepTimeout = seconds;
    co_await Seconds(static_cast<float>(seconds));
  }
  SystemInfoConfig::SetAutoLock(SystemInfoConfig::AutoLock());
}

}  // namespace kx
