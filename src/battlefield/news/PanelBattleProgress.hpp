#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/mission.hpp"

namespace kx {

class ProgressSide;

/// The strip at the top of a battle's screen: the race for victory with the next stage's prize, and beside it the vote,
/// a newcomer's missions, and how many are left in a fast battle.
class PanelBattleProgress : public Component {
  COMPONENT_CLASS(PanelBattleProgress);

 public:
  // Of "Iron Guard(IG)". A name without such brackets stays as it is.
  static std::string RemoveShortName(const std::string& name);  ///< "Iron Guard"
  static std::string GetShortName(const std::string& name);     ///< "IG"

 private:
  using LogicDipHaveNew = ls::protocol::battlearrange::LogicDipHaveNew;
  using LogicNoobMissionNumRep = ls::protocol::mission::LogicNoobMissionNumRep;
  using CheckMyVoteBoxStateRep = ls::protocol::battlefield::CheckMyVoteBoxStateRep;
  using DeclareWinVoteRep = ls::protocol::battlefield::DeclareWinVoteRep;
  using NotifyCanDeclareWin = ls::protocol::battlefield::NotifyCanDeclareWin;
  using SynGangRelationship = ls::protocol::gang::SynGangRelationship;
  using UpdateBattlefieldSimpleInfo = ls::protocol::battlefield::UpdateBattlefieldSimpleInfo;

  /// What the player can do about the vote, in the server's numbers.
  enum VoteBoxState : int32_t { Nothing, MayDeclare, MayVote, HasVoted };

  void Start() override;
  void AddListener();
  Task AddGuide();

  void UpdatePanel();
  void ShowLeftTime(int64_t milliseconds);
  std::string NameOf(const Text& name, int64_t side, std::string_view prefix) const;
  void UpdatePanel_StageBox();

  void ShowVoteButton(int32_t state);
  void OnCheckMyVoteBoxStateRep(const CheckMyVoteBoxStateRep::Data& reply) { ShowVoteButton(reply.myVoteBoxState); }
  void OnDeclareWinVoteRep(const DeclareWinVoteRep::Data& reply);
  void OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& news);
  void OnSynGangRelationship(const SynGangRelationship::Data&);
  void UpdateNewbieButton();
  void ShowNewbieCount(int32_t finished);
  void UpdateFastButton(int32_t playerNum, int32_t gangNum);
  void OnNewbieMissonChange(const LogicNoobMissionNumRep::Data& news) { ShowNewbieCount(news.targetNum); }
  void OnUpdateBattlefieldSimpleInfo(const UpdateBattlefieldSimpleInfo::Data& left) {
    UpdateFastButton(left.playerNum, left.gangNum);
  }
  void OnLogicDipHaveNew(const LogicDipHaveNew::Data& news) { _spr_tip->SetActive(news.haveNew); }

  void ShowVotePanel();
  void OnNewbieTaskClicked();
  void OnProgressClick();

  Ref<Object> _progress;
  Ref<ProgressSide> _owner, _enemy;
  Ref<Label> _lbl_leftTime_d, _lbl_leftTime_h, _lbl_leftTime_unit_d, _lbl_leftTime_unit_h;
  Ref<Object> _go_stageBox, _go_stageBoxBg, _stageRoom, _spr_tip, _voteBtn;
  Ref<Label> _lbl_stageNeedVPoint;
  Ref<Object> _newbieObj, _newbieFinishObj, _newbieNotFinishObj, _fastBattleObj;
  Ref<Label> _newbiePercentLabel, _fastBattlePlayerNumLabel, _fastBattleGangNumLabel;
  bool isMainUI = true;  ///< tints the bars, and leaves out whose side each is
};

}  // namespace kx
