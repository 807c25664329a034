#pragma once

#include "app/kx.hpp"
#include "net/shared_record.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/mission.hpp"
#include "protocol/ls/situation.hpp"

namespace kx {

class SituationMap;
class TabStrip;
class panelSituationCommonReward;
class panelSituationCommonTarget;
class panelSituationFastTarget;
class panelSituationNewbieReward;
class panelSituationNewbieTarget;

enum class PanelSituationTabState { Unknow, Target, Reward };

/// The situation window: the map at the left, and at the right the pages of targets and rewards that this kind of
/// battlefield has. It fetches all that they show.
class panelSituation : public LatestInstance<panelSituation> {
  COMPONENT_CLASS(panelSituation);

 public:
  enum class BattleFieldType { Common, NewBie, Fast };

  void SetTabState(PanelSituationTabState state);
  /// Asks how the vote stands. With `needFreshPanel` the answer also shows the tab's page.
  void SendVoteDetail(bool needFreshPanel);
  void SendDeclareWinReq();
  /// Does nothing until all missions of a newcomer are finished.
  void OnClickNewbieGetReward();
  /// Tells of the goods whose id is the object's name.
  void OnTipClick(Ref<Object> go);
  void OnClose();

 private:
  using SituationDiagramRes = ls::protocol::situation::SituationDiagramRes;
  using DeclareWinInfoRep = ls::protocol::battlefield::DeclareWinInfoRep;
  using DeclareWinRep = ls::protocol::battlefield::DeclareWinRep;
  using DeclareWinVoteRep = ls::protocol::battlefield::DeclareWinVoteRep;
  using CheckMyFutureIncomeRep = ls::protocol::battlefield::CheckMyFutureIncomeRep;
  using LogicSynMissionDataRep = ls::protocol::mission::LogicSynMissionDataRep;

  void Start() override;
  void AddListener();
  void InitRefreshTime();
  void OnTab(int tab);
  void FreshPanelVisible();
  void ShowPage(const Ref<Component>& page);

  void MissionRequest(bool needFreshPanel);
  void OnMissionRequest(const LogicSynMissionDataRep::Data& missions);
  Task SitutationRequest();
  void OnSituationDiagramRes(const SituationDiagramRes::Data& situation);
  void OnVoteDetail(const DeclareWinInfoRep::Data& vote);
  void OnStanding(const SharedRecord& news);
  void OnDeclareWinRep(const DeclareWinRep::Data& reply);
  void OnDeclareWinVoteRep(const DeclareWinVoteRep::Data& reply);
  void SendRewardMessage();
  void OnCheckMyFutureIncome(const CheckMyFutureIncomeRep::Data& income);

  void OnClickVoteWinButton() { SendDeclareWinReq(); }
  void OnJump();
  void OnInputManual();

  Ref<SituationMap> _map;
  Ref<TabStrip> _tabs;
  Ref<panelSituationCommonTarget> _commonTargetScript;
  Ref<panelSituationFastTarget> _fastTargetScript;
  Ref<panelSituationNewbieTarget> _newbieTargetScript;
  Ref<panelSituationCommonReward> _commonRewardScript;
  Ref<panelSituationNewbieReward> _newbieRewardScript;

  PanelSituationTabState _tabeState = PanelSituationTabState::Unknow;
  BattleFieldType _battleFieldType = BattleFieldType::Common;
  int32_t _selfRank = 0;
  std::string _selfJiFen;
  int32_t _completeNewbieNum = 0, _totalNewbieNum = 0;
  bool _bNeedSendSituationMsg = true;  ///< once the list of missions has come
  bool _needFreshPanelRecvGetMission = false, _needFreshPanelRecvGetDeclareWinInfo = false;
};

}  // namespace kx
