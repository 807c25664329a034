#pragma once

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {

/// The battle cards, and a lobby that answers what the test wants.
struct QuietLobbyTest : PanelTest {
  static constexpr int32_t PERSONAL = 101, OTHER_PERSONAL = 102, ALLIANCE = 201;  // battlefields

  QuietLobbyTest() {
    LoadTables();
    GameLobbyManager::IsTeachBattle = true;  // nothing goes over the network
    SocketWorker::CheckSendProtocol = [this](int32_t pid, const SharedRecord&) { sent.push_back(pid); };
    Object::Create("hub")->Add<SocketWorker>();
    GameLobbyManager::ShowGameMode();
    Frame();
    cards = PanelGameLobbyReturnBtn::Instance();
  }

  template <class Message>
  void Reply(typename Message::Data data) {
    SocketWorker::ProcessProtocol(Encode(data).Used(), Message::PROTOCOL_TYPE);
    Frame();
  }

  std::vector<int32_t> sent;
  Ref<PanelGameLobbyReturnBtn> cards;
};

}  // namespace kx
