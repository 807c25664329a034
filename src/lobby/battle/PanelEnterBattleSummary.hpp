#pragma once

#include "app/Callback.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The last step before a battle: what the role takes along. It goes on by itself, behind the waiting mask. A second
/// one closes itself.
class PanelEnterBattleSummary : public SceneSingleton<PanelEnterBattleSummary> {
  COMPONENT_CLASS(PanelEnterBattleSummary);

 public:
  /// Enters the copy at some moment in the next `time` seconds, so that not all players of a room come at once.
  void SetData(const GameLobbyManager::LobbyBattlecopyBean& copy, Callback<> onClose, float time);

 private:
  using LobbyPolicyAndOfficerCntRep = lobby::protocol::battle::LobbyPolicyAndOfficerCntRep;

  void Wake() override;
  void OnLobbyPolicyAndOfficerCntRep(const LobbyPolicyAndOfficerCntRep::Data& reply);
  void OnConfirm();
  void OnCancel();
  Task AutoEnter(float time);
  void Enter();
  std::string ServerId() const;

  Ref<Label> _policyNumLb, _officerNumLb;
  LobbyPolicyAndOfficerCntRep::Data _counts;
  GameLobbyManager::LobbyBattlecopyBean _lobbyBattleCopy;
  Callback<> _onClose;
};

}  // namespace kx
