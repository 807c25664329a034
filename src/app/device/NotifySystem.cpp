/*
 * Reports the push token of this device to the analytics and then to the server. Register replaces
 * the one sending task, which waits until there are a socket worker, a server address and a token.
 */
#include "app/device/NotifySystem.hpp"

#include "analytics/HelpManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "engine/device/device.hpp"
#include "protocol/lobby/push.hpp"

namespace kx {

using lobby::protocol::push::DeviceIsReceiveOfflinePush;

COMPONENT(NotifySystem) {}

std::string NotifySystem::DeviceToken() { return World::Current().Service<Device>().pushToken; }

void NotifySystem::Register() {
  _sending.Stop();  // the role may be another one by now
  _sending = Run(SendDeviceToken());
}

Task NotifySystem::SendDeviceToken() {
  constexpr double PERIOD = 5;
  // Checked again every 5 seconds, since nothing here signals when either arrives.
  while (!SocketWorker::Instance() || SocketWorker::_ServerIP.empty() || DeviceToken().empty())
    co_await Seconds(PERIOD);
  HelpManager::RegisterDeviceToken(DeviceToken());
  SocketWorker::Send<DeviceIsReceiveOfflinePush>(
      {.roleId = GameLobbyManager::EnterBattleData.roleId, .token = DeviceToken(), .channel = MobileSystem});
}

}  // namespace kx
