/*
 * Waits for a battle to become ready while a second task counts the seconds and reports a
 * connection error if it takes too long. An ordinary battle waits for the ground, the list of
 * cities, the mission data and the entry into the world, in that order, and then closes the panel.
 * The tutorial prepares its data before the ground and stops at the start button, whose click
 * begins a second wait with a fresh count. Both ways end in Close.
 */
#include "battlefield/session/PanelStartGame.hpp"

#include "analytics/Monitor.hpp"
#include "app/scenes/Game.hpp"
#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/battlefield.hpp"
#include "engine/program/milestones.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/scripts/TeachBattleScirptManager.hpp"
#include "mission/tutorial/scripts/tutorial_saves.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelStartGame) { Bind<&Self::_name, &Self::_joining, &Self::_startBtn, &Self::OnStartGame>(type); }

void PanelStartGame::Start() {
  GetObject().GetOrAdd<Panel>()->depth = PanelDepths::DP_POP;  // popups lie over it
  const auto& battlefields = ResourceLoader::ConfigSets()._configBattles.battlefieldMap;
  if (const auto* battlefield = battlefields.Find(GameLobbyManager::CurrentBattlefield())) {
    _name->SetText(battlefield->name);
  }
  // The flag belongs to the world and not to this panel, so a value left by an earlier battle must
  // be cleared.
  IsStartGame = false;
  _startBtn->SetActive(false);
  _patience = Run(GiveUp());
  Run(CheckSynRoleView());
}

Task PanelStartGame::CheckSynRoleView() {
  co_await NextFrame();
  if (GameLobbyManager::IsTeachBattle) co_await PrepareTutorial();
  co_await Until([] { return TerrainLoader::IsSharp(); });
  if (GameLobbyManager::IsTeachBattle) {
    // From here on the player may take any time to press the button; a count still running would
    // end in a timeout error.
    _patience.Stop();
    _joining->SetActive(false);
    _startBtn->SetActive(true);
  } else {
    co_await CloseLoadingPanel2();
  }
}

/// Before the ground can be there, which waits for the first view.
Task PanelStartGame::PrepareTutorial() {
  const auto manager = TeachBattleManager::Create();
  co_await manager->Init();
  co_await manager->SynAllData();
  TeachBattleScirptManager::Instance()->UpdateScript();
  co_await manager->CheckLoadActorsOk();
}

Task PanelStartGame::CloseLoadingPanel2() {
  Log::Info(" Wait for SynCityList return");
  // PlayerManager clears this flag at the end of OnSynCityList, so by then it has also noted
  // whether Close should greet the player.
  co_await Until([] { return !PlayerManager::Instance()->IsFirstLogin; });
  Log::Info("SynCityList Success");
  Log::Info(" Wait for SynMissionDataRep return");
  co_await Until([] { return BattleMissionManager::Instance()->IsReqSucess; });
  co_await Until([] { return Game::Instance()->IsEnterWorld; });
  Close();
}

void PanelStartGame::OnStartGame() {
  Monitor::FreshmanClickStart();
  // Hidden at once, so that a second click can't run the start sequence twice.
  _startBtn->SetActive(false);
  _joining->SetActive(true);
  _patience = Run(GiveUp());
  Run(CloseLoadingPanel());
}

Task PanelStartGame::CloseLoadingPanel() {
  co_await Until([] { return Game::Instance()->IsEnterWorld; });
  if (tutorial::MissionIndex == 0) CameraTripManage::InitCameraPos();
  Log::Info("EnterWorld Success");
  co_await NextFrame();
  // The message, the script and the flag follow one another a frame apart, so IsStartGame turns
  // true only after the script has been started.
  TeachBattleManager::SendProtocol<ls::protocol::battlearrange::StartTeachBattleRes>({});
  co_await NextFrame();
  TeachBattleScirptManager::Instance()->StartRunScript();
  co_await NextFrame();
  IsStartGame = true;
  Close();
}

void PanelStartGame::Close() {
  World::Current().Service<Milestones>().Reach("battle");
  GetObject().Destroy();
  // PlayerManager runs the greeting, because it may have to wait for popups to close and this
  // panel's object has just been given up.
  const auto player = PlayerManager::Instance();
  player->Run(player->Greet());
}

Task PanelStartGame::GiveUp() {
  constexpr int MOST_SECONDS = 30;
  bool isLost = false;
  for (int waited = 0; waited < MOST_SECONDS && !isLost;) {
    co_await Seconds(1);
    // The time that a slow machine takes for the ground is no silence of the server.
    const bool isPainting = TerrainCamera::Instance()->IsPlaced() && TerrainLoader::IsPainting();
    // Seconds spent painting don't count: with 12 of them, the timeout comes after about 42
    // seconds instead of 30. A lost connection ends the loop at the next check, except in the
    // tutorial, which only times out.
    if (!isPainting) ++waited;
    isLost = SocketWorker::Instance()->IsBattleLost() && !GameLobbyManager::IsTeachBattle;
  }
  co_await Until([] { return !UIManager::Popuping(); });  // as long as a box is open, the player decides
  co_await NextFrame();                                   // and may have left with it
  UIManager::ShowConnectionError(isLost ? ConnectErrorCode::NoConnection : ConnectErrorCode::WaitingTimeOut);
}

}  // namespace kx
