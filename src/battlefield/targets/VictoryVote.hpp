#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/battlefield.hpp"

namespace kx {

class UIGangFlag;

/// The vote on victory, as the targets pages show it: not open yet, waiting for the leading alliance to declare,
/// running, or decided. It asks and votes; the situation window hears the answers and hands it each new record.
class VictoryVote : public Component {
  COMPONENT_CLASS(VictoryVote);

 public:
  using Record = ls::protocol::battlefield::DeclareWinInfoRep::Data;

  void InitData(const Record& data);
  /// Whether an alliance declares its victory, as against a vote that opens by itself.
  bool IsOfAlliances() const { return _data.voteType == 1; }

 private:
  enum Ballot : int32_t { None, Approve, Oppose };

  bool IsRunning() const { return _data.voteState != 0; }
  bool IsDeclarable() const { return _data.canDeclareTimeRemain <= 0 || (_isFast && _data.canVoteByLessPeople == 1); }
  bool IsDecided() const { return _data.Percent(_data.yesVoterCnt) >= static_cast<float>(_data.winNeedPercent); }

  void Wake() override;
  void ShowStage();
  void ShowLeader();
  void ShowCounts();
  void StartCountdowns();
  void SetSelfVoteState(int32_t votestate);
  void SendDeclareWinVoteReq(Ballot ballot);
  void SendVoteDetail();
  void OnNotifyCanDeclareWin(const ls::protocol::battlefield::NotifyCanDeclareWin::Data&);

  void OnYesButton() { SendDeclareWinVoteReq(Approve); }
  void OnNoButton() { SendDeclareWinVoteReq(Oppose); }
  void OnStartVoteClicked();
  void OnVoteDesClicked();

  bool _isFast = false;  ///< the vote of a fast battle opens early when few are left
  Record _data;
  int32_t _selfVoteState = None;
  bool _isVoting = false;  ///< what comes now doesn't know of his ballot yet

  Ref<Object> _gangItem, _voteNotOpenObj, _gangVoteNotOpenObj, _voteOpenObj, _commonVoteDes, _notCompleteObj, _buttons;
  Ref<UIGangFlag> _gangFlag;
  Ref<Label> _gangName, _gangdescLabel, _voteNotOpenTime, _voteExpandTime, _completeDesc, _desc1;
  Ref<Label> _leftVoteNum, _leftVoteNumPercent, _rightVoteNum, _rightVoteNumPercent, _voteSpliderLabel;
  Ref<Label> _voteNumLabel, _voteFreshVoteTimeLabel;
  Ref<Slider> _voteLeftSlider, _voteRightSlider, _winLine;
  Ref<Button> _voteLeftButton, _voteRightButton, _startVoteObj;
};

}  // namespace kx
