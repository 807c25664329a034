#include "app/session/GameLobbyManager.hpp"

#include "analytics/Monitor.hpp"
#include "app/testers/Cheater.hpp"
#include "base/clock.hpp"
#include "chat/ChatManager.hpp"

namespace kx {

COMPONENT(GameLobbyManager) {}

bool GameLobbyManager::ShowDebugLogin() { return Cheater::GetValue(Cheater::KEY_ShowDebugLogin); }

void GameLobbyManager::ChangeRoleName(const std::string& name) {
  if (RoleData.roleName == name && EnterBattleData.userName == name) return;
  RoleData.roleName = name;
  ChatManager::OnRoleNameChanged(name);  // which signs with the name of `EnterBattleData`
  OnChangeRoleName();
  Monitor::ChangeName();
  Monitor::UpdateAccount(true);
}

void GameLobbyManager::SetServerTime(int64_t milliseconds) {
  _loginTime = milliseconds;
  _timeSyncServer = Clock::RealTime();
}

// It counts on by the time that has really passed, so that setting the device's clock doesn't change it.
int64_t GameLobbyManager::ServerTime() {
  return _loginTime + static_cast<int64_t>((Clock::RealTime() - _timeSyncServer) * 1000);
}

int64_t GameLobbyManager::ServerDateTimeNow() {
  return ServerDateUTCTime() + ServerTimeOffsetHours * 3600 * TICKS_PER_SECOND;
}

int64_t GameLobbyManager::ServerDateUTCTime() { return FromUnixMilliseconds(ServerTime()); }

}  // namespace kx
