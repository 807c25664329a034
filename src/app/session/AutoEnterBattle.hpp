#pragma once

#include <optional>

#include "app/session/GameLobbyManager.hpp"

namespace kx {

/// Takes a new role into its first battle: queues for it, waits until the lobby has found a place, and enters.
class AutoEnterBattle : public Component {
  COMPONENT_CLASS(AutoEnterBattle);

 public:
  /// Begins to look for a place. With `notInQueue` the role has yet to queue.
  void Init(int32_t battleId, bool notInQueue);
  /// Enters as soon as there is one.
  void EnterBattle() { Run(ProcessEnterBattle()); }

 private:
  using RoleDoingBattlecopyListRep = lobby::protocol::battle::RoleDoingBattlecopyListRep;

  void Wake() override;
  void EnterQueueRequest();
  void RequestRoleDoingBattlecopyList();
  void OnRoleDoingBattlecopyListRep(const RoleDoingBattlecopyListRep::Data& reply);
  Task ProcessEnterBattle();

  int32_t _battleId = 0;
  bool _isRefused = false;
  std::optional<GameLobbyManager::LobbyBattlecopyBean> _bean;
};

}  // namespace kx
