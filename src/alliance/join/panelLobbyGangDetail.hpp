#pragma once

#include "alliance/membership.hpp"
#include "protocol/lobby/login.hpp"

namespace kx {

class PanelLobbyGangMember;
class panelLobbyGangDetail_myGroup;

/// Any alliance of the lobby with its members, and the button to apply to it.
class panelLobbyGangDetail : public Component {
  COMPONENT_CLASS(panelLobbyGangDetail);

 public:
  void Init(int64_t gangId);
  void ShowApplied();
  /// For callers that don't know whether the role has applied already.
  void LookForApplication();
  void OnClose();

 private:
  void Wake() override;
  void OnLobbySelfGangInfoRep(const GangRecord& record);
  void OnLobbyGangRankRep(const lobby::protocol::gang::LobbyGangRankRep::Data& reply);
  void OnLobbySynRoleInfoRep(const lobby::protocol::login::LobbySynRoleInfoRep::Data& role);
  void ApplyToGangid();

  Ref<panelLobbyGangDetail_myGroup> _panelLobbyGangDetail_myGroup;
  Ref<PanelLobbyGangMember> _gangMember;
  Ref<Object> _apply;
  int64_t _gangId = 0;
};

}  // namespace kx
