/*
 * Puts the battlefield's name on the cover and starts two tasks side by side. One destroys the
 * cover once the world is entered. The other waits up to 30 seconds and then reports a connection
 * error.
 */
#include "lobby/battle/PanelStartGame.hpp"

#include "app/scenes/Game.hpp"
#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "config/battlefield.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelStartGame) { Bind<&Self::_name>(type); }

void PanelStartGame::Start() {
  constexpr int DEPTH = 20;  // popups lie over it
  GetObject().GetOrAdd<Panel>()->depth = DEPTH;
  const auto& battlefields = ResourceLoader::ConfigSets()._configBattles.battlefieldMap;
  // An unknown battle id leaves the label as it is.
  if (const auto* battlefield = battlefields.Find(GameLobbyManager::EnterBattleData.battleId)) {
    _name->SetText(battlefield->name);
  }
  Run(CheckSynRoleView());
  Run(GiveUp());
}

Task PanelStartGame::CheckSynRoleView() {
  co_await Until([] { return Game::Instance()->IsEnterWorld; });
  GetObject().Destroy();
}

Task PanelStartGame::GiveUp() {
  constexpr int MOST_SECONDS = 30;
  bool isLost = false;
  // Looks once a second, so a lost battle ends the wait early. In the teaching battle a loss is
  // ignored, and only the 30 rounds count.
  for (int i = 0; i < MOST_SECONDS && !isLost; ++i) {
    co_await Seconds(1);
    isLost = SocketWorker::Instance()->IsBattleLost() && !GameLobbyManager::IsTeachBattle;
  }
  co_await Until([] { return !UIManager::Popuping(); });  // as long as a box is open, the player decides
  UIManager::ShowConnectionError(isLost ? ConnectErrorCode::NoConnection : ConnectErrorCode::WaitingTimeOut);
}

}  // namespace kx
