#pragma once

#include "alliance/field/field_gang.hpp"
#include "alliance/membership.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/gang.hpp"

namespace kx {

class panelGangDetail_battle;
class panelLobbyGangDetail_myGroup;
class TabStrip;

/// Any alliance as a player in a battle sees it: how it stands here, and in the lobby.
class panelGangDetail : public Component {
  COMPONENT_CLASS(panelGangDetail);

 public:
  void Init(int64_t gangId) { _gangId = gangId; }

 private:
  void Wake() override;
  void OnToggleCatalog(int tab);
  void OnLogicGangMembersRep(const FieldGangRecord& record);
  void OnLobbySelfGangInfoRep(const GangRecord& record);
  void OnItemClick(const FieldMember& member, Ref<Object> row);

  void OnClickApplyButton();
  void OnApplied(const ls::protocol::gang::BattlefieldJoinGangApplyRes::Data& reply);
  void OnAdmitted(const ls::protocol::gang::BattlefiedlApproveGangRes::Data& reply);
  void OnRefused(const ls::protocol::common::RequestRes::Data& result);
  void OnClose();

  Ref<TabStrip> _tabs;
  Ref<panelGangDetail_battle> _panelGangDetail_battle;
  Ref<panelLobbyGangDetail_myGroup> _panelLobbyGangDetail_myGroup;
  Ref<Object> _apply;
  int64_t _gangId = 0;
};

}  // namespace kx
