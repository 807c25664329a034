#pragma once

#include "app/kx.hpp"
#include "protocol/gate.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/relation.hpp"

namespace kx {

/// The root of a battle's scene: signs the role in to the battle's server, opens the battlefield when all is known that
/// it needs, and leads back to the lobby.
class Game : public SceneSingleton<Game> {
  COMPONENT_CLASS(Game);

 public:
  using SynRoleInfo = ls::protocol::login::SynRoleInfo;
  using SynRoleView = ls::protocol::login::SynRoleView;

  /// Leaves the battle, which goes on without the player's eyes.
  static void ReturnLobby();

  bool IsEnterWorld = false;  ///< the battlefield is open
  static inline Event<> OnEnterWorld;

  const SynRoleInfo::Data& RoleInfo() const { return _roleInfo; }
  const SynRoleView::Data& RoleView() const { return _roleView; }
  protocol::common::MapId CurrentMapId() const { return _roleView.mapId; }

 private:
  using Challenge = gate::protocol::gate::Challenge;
  using LobbySynPoolRep = lobby::protocol::common::LobbySynPoolRep;
  using NotifyBattlefieldClose = ls::protocol::battlefield::NotifyBattlefieldClose;
  using SynGangRelationship = ls::protocol::gang::SynGangRelationship;
  using SynRelationship = ls::protocol::relation::SynRelationship;

  void Wake() override;
  void Start() override { Run(Connect()); }
  Task Connect();
  Task TryEnterWorld();
  Task LobbySync();

  void OnChallenge(const Challenge::Data&);
  void OnSynRoleInfo(const SynRoleInfo::Data& info);
  void OnSynRoleView(const SynRoleView::Data& view);
  void OnSynRelationship(const SynRelationship::Data&) { _synRelationsOk = true; }
  void OnSynGangRelationship(const SynGangRelationship::Data&) { _synGangRelationsOk = true; }
  void OnNotifyBattlefieldClose(const NotifyBattlefieldClose::Data&);
  void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);

  SynRoleInfo::Data _roleInfo;
  SynRoleView::Data _roleView;
  bool _synRoleInfoOk = false, _synRoleViewOk = false, _synRelationsOk = false, _synGangRelationsOk = false;
};

}  // namespace kx
