/*
 * Signs a player in at the practice server and copies his lobby address, session and role into the
 * client's static state, so that requests from panels reach that server. The hub object made last
 * carries them.
 */
#include "tests/ui/online.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"

namespace kx {

OnlineTest::OnlineTest() {
  LoadTables();
  player.SignIn("D@1");
  // The lobby comes as "host:port".
  const size_t colon = player.lobby.find(':');
  SocketWorker::_ServerIP = player.lobby.substr(0, colon);
  SocketWorker::_ServerPort = std::stoi(player.lobby.substr(colon + 1));
  GameLobbyManager::SessionId = player.role.sessionId;
  GameLobbyManager::EnterBattleData.roleId = player.roleId;
  Object::Create("hub")->Add<SocketWorker>();
}

// Runs before the members are destroyed, so Quit still finds server and player alive.
OnlineTest::~OnlineTest() { Quit(); }

void OnlineTest::WaitForAnswers(Caller caller) {
  Frame();
  Wait([] { return !UIManager::IsWaiting(); }, caller);
}

}  // namespace kx
