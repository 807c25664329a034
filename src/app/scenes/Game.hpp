#pragma once

#include <vector>

#include "app/kx.hpp"
#include "protocol/gate.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/ls/area.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/login.hpp"

namespace kx {

/// The root of a battle's scene: signs the role in to the battle's server, enters the world when all is known that it
/// needs, puts up the panels over the map, and leads back to the lobby.
class Game : public SceneSingleton<Game> {
  COMPONENT_CLASS(Game);

 public:
  /// Leaves for the lobby. The battle goes on.
  static void ReturnLobby();

  bool IsEnterWorld = false;  ///< the server has been asked for what is in view
  static inline auto& OnEnterWorld = PerWorld<Event<>>();

  const MapId& CurrentMapId() const { return _mapId; }
  /// False on devices that are too weak for the farthest zoom layer.
  bool ShowTopLayer() const { return _showTopLayer; }

  /// Hides the panels over the map, or brings them back.
  void ToggleMainUI(bool isShow);
  /// Asks what all units of the player have been told to do.
  void RequestAllActorExeQueue();

  // The place that a message shows, when the player has followed it into a battle.
  static inline auto& _locationBattleInstanceId = PerWorld<int32_t>();
  static inline auto& _locationWhenEnterBattle = PerWorld<Vector2D>();

 private:
  using AreaCheckAndJoinRep = ls::protocol::area::AreaCheckAndJoinRep;
  using Challenge = gate::protocol::gate::Challenge;
  using LobbyRequestRes = lobby::protocol::common::LobbyRequestRes;
  using LobbySynPoolRep = lobby::protocol::common::LobbySynPoolRep;
  using NotifyBattlefieldClose = ls::protocol::battlefield::NotifyBattlefieldClose;
  using NotifyURKicked = ls::protocol::area::NotifyURKicked;
  using SynRoleView = ls::protocol::login::SynRoleView;

  void Wake() override;
  void Start() override { Run(Connect()); }
  void InitPerformanceSettings();
  void AddListener();
  Task Connect();
  Task LobbySync();

  void OnChallenge(const Challenge::Data&);
  void OnSynRoleView(const SynRoleView::Data& view);
  void OnAreaCheckAndJoinRep(const AreaCheckAndJoinRep::Data& area);
  void OnNotifyBattlefieldClose(const NotifyBattlefieldClose::Data& result);
  void OnNotifyURKicked(const NotifyURKicked::Data&) { ReturnLobby(); }
  void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
  void OnLobbyRequestRes(const LobbyRequestRes::Data& result);

  void OnRoleInitialized();
  void OnRelationsInitialized();
  Task WaitForTerrain();
  void TryEnterWorld();
  void CreateMainUI();
  Task ShowResult(NotifyBattlefieldClose::Data result);
  void OnPause(bool isPaused);
  void OnQuit();

  bool _synRoleInfoOk = false, _synRoleViewOk = false, _synRelationsOk = false;
  bool _entered = false;
  bool _showTopLayer = true;
  MapId _mapId;
  std::vector<Ref<Object>> _uiObjs;
};

}  // namespace kx
