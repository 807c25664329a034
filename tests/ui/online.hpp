#pragma once

#include <thread>

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "tests/server/player.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {

/// A player who is signed in to the lobby of a practice server of his own.
struct OnlineTest : PanelTest {
  OnlineTest() {
    PanelPreview::LoadTables();
    player.SignIn("D@1");
    const size_t colon = player.lobby.find(':');
    SocketWorker::_ServerIP = player.lobby.substr(0, colon);
    SocketWorker::_ServerPort = std::stoi(player.lobby.substr(colon + 1));
    GameLobbyManager::SessionId = player.role.sessionId;
    GameLobbyManager::EnterBattleData.roleId = player.roleId;
    Object::Create("hub")->Add<SocketWorker>();
  }

  /// Lets frames pass until the servers have answered.
  void WaitForAnswers() {
    do {
      Frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    } while (UIManager::IsWaiting());
  }

  server::PracticeServer server;
  server::Player player{server};
};

}  // namespace kx
