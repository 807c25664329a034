/*
 * Takes a battle's scene from its first connections to the return to the lobby. Connect adds the
 * listeners, opens the connections and starts the regular lobby check. Entering the world then
 * waits for three flags: the role, the relations, and the view with its terrain loaded. They may
 * be set in any order, and TryEnterWorld is called after each; once all are set and the screen is
 * wide enough, it puts up the panels and sends EnterWorld. Later messages bring the battle's
 * result, or lead back through ReturnLobby.
 */
#include "app/scenes/Game.hpp"

#include "analytics/Monitor.hpp"
#include "app/pools/PLGPoolManager.hpp"
#include "app/scenes/Logo.hpp"
#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameDataManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "battlefield/result/PanelNewBattlefieldResult.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "battlefield/session/GameManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/ChatManager.hpp"
#include "engine/device/device.hpp"
#include "engine/input/gestures.hpp"
#include "engine/ui/screen.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "protocol/lobby/gang.hpp"
#include "pushes/PanelPushNotify.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(Game) {}

void Game::Wake() {
  FrameUpdateManager::Instance().Reset();
  GetObject().Add<GameManager>();
}

// The way in.

Task Game::Connect() {
  InitPerformanceSettings();
  // Comes before any connection is opened, so that the first messages, such as the Challenge that
  // OnChallenge must answer, find their handlers.
  AddListener();
  const auto& entry = GameLobbyManager::EnterBattleData;
  const auto hub = SocketWorker::Instance();
  // A tutorial battle connects neither to the lobby here nor to a battle server below.
  if (!GameLobbyManager::IsTeachBattle) {
    const std::string roleId = std::to_string(entry.roleId);
    hub->ConnectLobby(roleId);
    hub->ConnectLobbySync(GameDataManager::LoopServerIp, GameDataManager::LoopServerPort, roleId);
  }
  UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, {}, "panelLoading");
  co_await NextFrame();

  if (!GameLobbyManager::IsTeachBattle) {
    ChatManager::Instance()->OnEnterBattle();
    hub->ConnectBattleField(entry.ip.Stored());
    Log::Info("Connecting battle server at {}", entry.ip.Stored());
    Run(LobbySync());
  }
  PLGPoolManager::InitPools();
  Monitor::UpdateServer();
  Monitor::EnterGameScene();
}

void Game::InitPerformanceSettings() {
  const DeviceInfo& device = World::Current().Service<Device>().info;
  // Only a handheld whose model contains "ipad2" in any case loses the layer, so "iPad2,1" does,
  // while a desktop never does.
  _showTopLayer = device.type != "Handheld" || ToLower(device.model).find("ipad2") == std::string::npos;
}

void Game::AddListener() {
  SocketWorker::AddProtListener<Challenge>(this, &Self::OnChallenge);
  SocketWorker::AddProtListener<SynRoleView>(this, &Self::OnSynRoleView);
  SocketWorker::AddProtListener<NotifyBattlefieldClose>(this, &Self::OnNotifyBattlefieldClose);
  SocketWorker::AddProtListener<NotifyURKicked>(this, &Self::OnNotifyURKicked);
  SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
  SocketWorker::AddProtListener<LobbyRequestRes>(this, &Self::OnLobbyRequestRes);
  SocketWorker::AddProtListener<AreaCheckAndJoinRep>(this, &Self::OnAreaCheckAndJoinRep);
  PlayerManager::Instance()->OnInitialized.Add(this, &Self::OnRoleInitialized);
  DiplomacyManager::Instance()->OnInitialized.Add(this, &Self::OnRelationsInitialized);
  World::Current().Service<Device>().onPause.Add(this, &Self::OnPause);
  World::Current().Service<Device>().onQuit.Add(this, &Self::OnQuit);
}

void Game::OnChallenge(const Challenge::Data&) {
  SocketWorker::Send<ls::protocol::role::EnterBattleFromLobbyReq>(GameLobbyManager::EnterBattleData);
}

void Game::OnRoleInitialized() {
  _synRoleInfoOk = true;
  TryEnterWorld();
}

void Game::OnRelationsInitialized() {
  _synRelationsOk = true;
  TryEnterWorld();
}

void Game::OnSynRoleView(const SynRoleView::Data& view) {
  _mapId = view.mapId;
  // TryEnterWorld reads this view back from the camera to tell the server what is in sight.
  TerrainCamera::Instance()->SetViewParam(view.view);
  Run(WaitForTerrain());
}

Task Game::WaitForTerrain() {
  co_await NextFrame();
  co_await Until([] { return TerrainLoader::IsIdle(); });
  _synRoleViewOk = true;
  // It keeps trying, for a screen that is still upright.
  for (TryEnterWorld(); !_entered; TryEnterWorld()) co_await NextFrame();
}

void Game::TryEnterWorld() {
  World& world = World::Current();
  const bool isKnown = _synRoleInfoOk && _synRoleViewOk && _synRelationsOk;
  // A screen that is turned calls no handler here, so the loop in WaitForTerrain asks for the
  // width again in each frame.
  if (_entered || !isKnown || world.Service<Screen>().Width() <= Screen::HEIGHT) return;
  // Set before the work below, so that any further call returns at once and the world is entered
  // only once per scene.
  _entered = true;
  world.Service<Gestures>().isOn = true;
  CreateMainUI();

  ViewParam view = TerrainCamera::Instance()->GetViewParam();
  if (GameLobbyManager::IsTeachBattle) {
    // The tutorial asks for the whole map instead of the camera's view: a square from the origin,
    // whose side is the number of blocks times the length of one.
    const float side = static_cast<float>(Common::BASICBLOCK_SIDECOUNT()) * Common::BASICBLOCK_SIDELEN;
    view.bottomLeft = {0, 0};
    view.viewSize = {side, side};
  }
  SocketWorker::Send<ls::protocol::login::EnterWorld>({.view = view});
  // Listeners run while IsEnterWorld is still false, but after the server has been sent the view.
  OnEnterWorld();
  RequestAllActorExeQueue();
  IsEnterWorld = true;
  GameDataManager::TryEnterTime = 0;
  GameDataManager::SetIsInBattle(!GameLobbyManager::IsTeachBattle);  // the next start would lead to his last battle
  GameDataManager::IsIWaitEnterBattle = false;
}

// Needs the main player's id, so it mustn't be called before the role is initialized.
void Game::RequestAllActorExeQueue() {
  SocketWorker::Send<client::protocol::QueryAllEventListReq>({.roleId = PlayerManager::Instance()->MainPlayer()._id});
}

void Game::OnAreaCheckAndJoinRep(const AreaCheckAndJoinRep::Data& area) {
  TerrainCamera::Instance()->LookAtLogicPos(area.pos);
}

// The panels over the map.

void Game::CreateMainUI() {
  const UIManager& ui = *UIManager::Instance();
  const auto add = [this](const Ref<Object>& anchor, std::string_view panel) {
    _uiObjs.push_back(UIManager::AddFlatPanel(anchor, "Panels", panel));
  };
  _uiObjs.clear();
  add(ui._anchorTop, "panelActorSelectInfo");
  if (!GameLobbyManager::IsTeachBattle) {
    add(ui._anchorRightBottom, "panelBattleFlatChat");
    add(ui._anchorLeft, "panelCityAndTroopList");
    add(ui._anchorTop, "panelPushNotify");
  }
  add(ui._anchorCenter, "panelCharacterHead");
  // A trip that began before the panels existed couldn't hide them, so they start hidden.
  if (CameraTripManage::IsAnyPlaying()) ToggleMainUI(false);
}

void Game::ToggleMainUI(bool isShow) {
  constexpr float OFF_SCREEN = 10000;
  // Hiding the panels also ends the command in progress.
  if (const auto commands = CommandManager::Instance(); commands && !isShow) commands->StopCurrentCommand();
  for (const Ref<Object>& root : _uiObjs) {
    // A panel may have been destroyed since CreateMainUI listed it.
    if (!root) continue;
    const auto panels = root->AllBelow<Panel>(true);
    // Without a Panel there is no alpha to set, so the root is moved away instead. Coming back
    // puts it at zero, so it must have stood there before.
    if (panels.empty()) root->SetPosition({0, isShow ? 0 : OFF_SCREEN, 0});
    for (const auto& panel : panels) {
      // One that lies on another fades with that, and may have an alpha of its own.
      const auto under = panel->GetObject().Parent()->Above<Panel>(true);
      // Only the outermost panels change. If A holds B, what lies under A isn't in the list, so A
      // gets 0 or 1, while B lies on A and keeps its alpha.
      if (std::ranges::find(panels, under) == panels.end()) panel->alpha = isShow ? 1 : 0;
    }
  }
}

// The lobby meanwhile.

Task Game::LobbySync() {
  constexpr float PERIOD = 15;
  while (true) {
    Tell<lobby::protocol::common::LobbySynPoolReq>({});
    co_await Seconds(PERIOD);
  }
}

void Game::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply) {
  // A reply for another session means that this one no longer holds, so the player is signed in
  // anew.
  if (reply.IsOfSession(GameLobbyManager::SessionId)) return;
  GameLobbyManager::ReLoginForError(ConnectErrorCode::LobbySessionErr);
}

/// The battle's server doesn't hear of an invitation that was answered in the lobby.
void Game::OnLobbyRequestRes(const LobbyRequestRes::Data& result) {
  // The reply carries the type of the request that it answers, which tells invitations from other
  // requests.
  if (result.ret == 0 && result.reqType == lobby::protocol::gang::LobbyHandleGangInviteReq::PROTOCOL_TYPE) {
    SocketWorker::Send<ls::protocol::gang::UpdateGangInfoReq>({});
  }
}

// The ways out.

void Game::OnPause(bool isPaused) {
  // Leaving the app may be the last that is heard of it, so the monitor ends here and begins again
  // with a new login on return.
  if (isPaused) return Monitor::End();
  Monitor::Start();
  Monitor::Login();
}

void Game::OnQuit() { Monitor::End(); }

void Game::OnNotifyBattlefieldClose(const NotifyBattlefieldClose::Data& result) {
  PanelPushNotify::WithdrawBattle(result.id);
  Run(ShowResult(result));
}

// Takes the result by value, because the wait for a camera trip can outlast the message that the
// handler was given by reference.
Task Game::ShowResult(NotifyBattlefieldClose::Data result) {
  co_await NextFrame();
  co_await Until([] { return !CameraTripManage::IsAnyPlaying(); });
  // Stopped only after the wait, so that a command begun meanwhile doesn't stay active under the
  // result.
  if (const auto commands = CommandManager::Instance()) commands->StopCurrentCommand();
  PanelNewBattlefieldResult::Open()->Init(result);
}

void Game::ReturnLobby() {
  // All flags are set before the reload, which ends this scene. A tutorial sets only
  // BackFromeBattle, since it never connected to the lobby from here.
  if (!GameLobbyManager::IsTeachBattle) GameLobbyManager::IsBackFromLobby = true;
  GameLobbyManager::BackFromeBattle = true;
  GameDataManager::SetIsInBattle(false);
  Logo::Reload();
}

}  // namespace kx
