#include "app/scenes/Game.hpp"

#include "analytics/Monitor.hpp"
#include "app/scenes/Logo.hpp"
#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameDataManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "engine/program/milestones.hpp"
#include "engine/ui/screen.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

using lobby::protocol::common::LobbySynPoolReq;
using ls::protocol::role::EnterBattleFromLobbyReq;

COMPONENT(Game) {}

void Game::Wake() {
  ErrCodeManager::ReturnLobby = &ReturnLobby;
  SocketWorker::AddProtListener<Challenge>(this, &Self::OnChallenge);
  SocketWorker::AddProtListener<SynRoleInfo>(this, &Self::OnSynRoleInfo);
  SocketWorker::AddProtListener<SynRoleView>(this, &Self::OnSynRoleView);
  SocketWorker::AddProtListener<SynRelationship>(this, &Self::OnSynRelationship);
  SocketWorker::AddProtListener<SynGangRelationship>(this, &Self::OnSynGangRelationship);
  SocketWorker::AddProtListener<NotifyBattlefieldClose>(this, &Self::OnNotifyBattlefieldClose);
  SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
}

// The way in.

Task Game::Connect() {
  const auto& entry = GameLobbyManager::EnterBattleData;
  const std::string roleId = std::to_string(entry.roleId);
  const auto hub = SocketWorker::Instance();
  if (!GameLobbyManager::IsTeachBattle) {
    hub->ConnectLobby(roleId);
    hub->ConnectLobbySync(GameDataManager::LoopServerIp, GameDataManager::LoopServerPort, roleId);
  }
  UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, {}, "panelLoading");
  Run(TryEnterWorld());
  co_await NextFrame();
  if (GameLobbyManager::IsTeachBattle) co_return;

  hub->ConnectBattleField(entry.ip.Stored());
  Log::Info("Connecting battle server at {}", entry.ip.Stored());
  Run(LobbySync());
  Monitor::UpdateServer();
  Monitor::EnterGameScene();
}

void Game::OnChallenge(const Challenge::Data&) {
  SocketWorker::Send<EnterBattleFromLobbyReq>(GameLobbyManager::EnterBattleData);
}

void Game::OnSynRoleInfo(const SynRoleInfo::Data& info) {
  _roleInfo = info;
  _synRoleInfoOk = true;
}

void Game::OnSynRoleView(const SynRoleView::Data& view) {
  _roleView = view;
  _synRoleViewOk = true;
}

/// The tutorial's battle has no server that could tell anything. Battlefields are seen on screens wider than high.
Task Game::TryEnterWorld() {
  co_await Until([this] {
    const bool isKnown = _synRoleInfoOk && _synRoleViewOk && _synRelationsOk && _synGangRelationsOk;
    return (isKnown || GameLobbyManager::IsTeachBattle) && World::Current().Service<Screen>().Width() > Screen::HEIGHT;
  });
  UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelBattlefieldPreview");
  OnEnterWorld();
  IsEnterWorld = true;
  GameDataManager::SetIsInBattle(true);
  GameDataManager::TryEnterTime = 0;
  GameDataManager::IsIWaitEnterBattle = false;
  World::Current().Service<Milestones>().Reach("battle");
}

// The lobby meanwhile.

Task Game::LobbySync() {
  constexpr float PERIOD = 15;
  while (true) {
    Tell<LobbySynPoolReq>({});
    co_await Seconds(PERIOD);
  }
}

void Game::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply) {
  if (reply.sessionId.Stored() != GameLobbyManager::SessionId) {
    GameLobbyManager::ReLoginForError(ConnectErrorCode::LobbySessionErr);
  }
}

// The way out.

void Game::OnNotifyBattlefieldClose(const NotifyBattlefieldClose::Data&) {
  UIManager::ShowMessageBox({.title = Localization::Get("BATTLE_IS_OVER"),
                             .text = Localization::Get("BATTLE_IS_OVER_TEXT"),
                             .buttons = {Localization::Get("SETTING_RETURN_LOBBY")}},
                            [](int) { ReturnLobby(); });
}

void Game::ReturnLobby() {
  GameLobbyManager::IsBackFromLobby = !GameLobbyManager::IsTeachBattle;
  GameLobbyManager::BackFromeBattle = true;
  GameDataManager::SetIsInBattle(false);
  Logo::Reload();
}

}  // namespace kx
