/*
 * Draws the vote from one record and keeps that record fresh. `InitData` stores it, and the
 * display methods derive the stage, the leader, the counts and the player's ballot from it. When a
 * countdown ends, a new record is requested, and its arrival through `InitData` sets the
 * countdowns again. A ballot is shown before the server confirms it, and taken back if the request
 * fails.
 */
#include "battlefield/targets/VictoryVote.hpp"

#include "alliance/UIGangFlag.hpp"
#include "app/Utility.hpp"
#include "base/format.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "engine/ui/meaning.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

using namespace ls::protocol::battlefield;

COMPONENT(VictoryVote) {
  Bind<&Self::_isFast, &Self::_gangItem, &Self::_voteNotOpenObj, &Self::_gangVoteNotOpenObj, &Self::_voteOpenObj,
       &Self::_commonVoteDes, &Self::_notCompleteObj, &Self::_buttons, &Self::_gangFlag, &Self::_gangName,
       &Self::_gangdescLabel, &Self::_voteNotOpenTime, &Self::_voteExpandTime, &Self::_completeDesc, &Self::_desc1,
       &Self::_leftVoteNum, &Self::_leftVoteNumPercent, &Self::_rightVoteNum, &Self::_rightVoteNumPercent,
       &Self::_voteSpliderLabel, &Self::_voteNumLabel, &Self::_voteFreshVoteTimeLabel, &Self::_voteLeftSlider,
       &Self::_voteRightSlider, &Self::_winLine, &Self::_voteLeftButton, &Self::_voteRightButton, &Self::_startVoteObj,
       &Self::OnYesButton, &Self::OnNoButton, &Self::OnStartVoteClicked, &Self::OnVoteDesClicked>(type);
}

void VictoryVote::Wake() { SocketWorker::AddProtListener<NotifyCanDeclareWin>(this, &Self::OnNotifyCanDeclareWin); }

/// Another leads, has declared victory, or has won it.
void VictoryVote::OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data&) {
  // The notice only prompts a request for a full record, and a hidden vote doesn't make one.
  if (GetObject().IsActive()) Tell<DeclareWinInfoReq>({});
}

void VictoryVote::InitData(const Record& data) {
  // Comes first, because all the steps below read the stored record.
  _data = data;
  ShowStage();
  ShowLeader();
  ShowCounts();
  // While a ballot is under way, a record may still hold the former one and would undo what the
  // player just pressed. Before the vote runs, no ballot is shown.
  if (!_isVoting) SetSelfVoteState(IsRunning() ? _data.selfVoteState : None);
  StartCountdowns();
}

void VictoryVote::ShowStage() {
  // Neither running nor ready to start. A vote of alliances that is ready still waits for the
  // leader's declaration, so the two flags below can differ.
  const bool isTooEarly = !IsRunning() && !IsDeclarable();
  const bool awaitsDeclaration = IsOfAlliances() && !IsRunning();
  _voteNotOpenObj->SetActive(isTooEarly);
  _gangVoteNotOpenObj->SetActive(awaitsDeclaration);
  _desc1->GetObject().SetActive(!isTooEarly && !IsRunning());
  // Narrower than `IsRunning`, which takes each state other than 0 as running.
  _voteOpenObj->SetActive(_data.voteState == 1);
  _commonVoteDes->SetActive(!IsOfAlliances() && !IsDecided());
  _notCompleteObj->SetActive(!IsDecided());
  _completeDesc->GetObject().SetActive(IsDecided());

  // The ballot buttons are hidden until an alliance has declared. In the other kind of vote they
  // show from the start, but stay disabled while it is too early.
  _buttons->SetActive(!awaitsDeclaration && !IsDecided());
  _voteLeftButton->SetEnabled(!isTooEarly);
  _voteRightButton->SetEnabled(!isTooEarly);
  const auto players = PlayerManager::Instance();
  // A leader id of 0 or less means that nobody leads. Without this test, a player whose own id is
  // 0 would match it and could declare.
  const bool leads = _data.firstGangId > 0 && players && _data.firstGangId == players->MainPlayer()._ganId;
  _startVoteObj->SetEnabled(leads && !isTooEarly);

  // Times in the record are milliseconds, and the whole division drops the rest: 90500 becomes 90
  // seconds.
  const std::string extension = Utility::SecondsToTimeLeftString(static_cast<double>(_data.voteExtendTime / 1000));
  _voteExpandTime->SetText(Localization::Get("panelsituation_voteExtendTime") + " +" + extension);
  _completeDesc->SetText(IsOfAlliances() ? Localization::Get("panelSituation_labeltishi")
                                         : Format(Localization::Get("panelSituation_toupiaoyijieshu"), extension));
}

void VictoryVote::ShowLeader() {
  const bool hasLeader = _data.firstGangId > 0;
  const bool isTooEarly = !IsRunning() && !IsDeclarable();
  // While it is too early, only a fast battle shows the leader; after that, only a vote of
  // alliances does.
  _gangItem->SetActive(isTooEarly ? _isFast : IsOfAlliances());
  StandFor(*_buttons, _data.firstGangId);
  _gangFlag->UpdateView(_data.firstGangFlag, false);
  _gangName->SetText(hasLeader ? _data.firstGangName.Verbatim() : "--");
  _gangdescLabel->SetKey(hasLeader ? "panelSituation_battlegangfirst" : "panelSituation_battlegangfirstnone");
}

void VictoryVote::ShowCounts() {
  const auto show = [this](int32_t count, Label& number, Label& percent, Slider& bar) {
    number.SetText(std::to_string(count));
    percent.SetText(Format("({0}%)", _data.Percent(count)));
    // 3 of 12 voters fill a quarter of the bar. The lower limit of 1 avoids a division by zero
    // while there are no voters.
    bar.SetValue(static_cast<float>(count) / static_cast<float>(std::max(1, _data.totalVoterCnt)));
  };
  show(_data.yesVoterCnt, *_leftVoteNum, *_leftVoteNumPercent, *_voteLeftSlider);
  show(_data.noVoterCnt, *_rightVoteNum, *_rightVoteNumPercent, *_voteRightSlider);
  // The mark lies on the same scale as the bars, from 0 to 1: a need of 60 percent puts it at 0.6.
  _winLine->SetValue(static_cast<float>(_data.winNeedPercent) / 100);
  _voteSpliderLabel->SetText(Format("{0}%", _data.winNeedPercent));
  _voteSpliderLabel->SetColor(Style::GetColor(IsDecided() ? "good" : "text"));
  _voteNumLabel->SetText(Format("{0}({1}%)", _data.myVoterCnt, _data.Percent(_data.myVoterCnt)));
}

void VictoryVote::StartCountdowns() {
  // At least a second: a server that has nothing new yet is not asked without a pause.
  const auto askAfter = [this](const Ref<Label>& label, int64_t time) {
    Countdown::Start(label, static_cast<double>(std::max<int64_t>(1, time / 1000)), {this, &Self::SendVoteDetail});
  };
  if (!IsRunning() && !IsDeclarable()) {
    askAfter(_voteNotOpenTime, _data.canDeclareTimeRemain);
  } else {
    // A countdown left from an earlier record would otherwise go on and ask again.
    Countdown::Stop(_voteNotOpenTime);
  }
  // Asking at intervals ends once the vote is decided, or when the record names no next refresh.
  if (IsRunning() && !IsDecided() && _data.nextRefreshTime > 0) {
    askAfter(_voteFreshVoteTimeLabel, _data.nextRefreshTime);
  } else {
    Countdown::Stop(_voteFreshVoteTimeLabel);
  }
}

void VictoryVote::SetSelfVoteState(int32_t votestate) {
  _selfVoteState = votestate;
  const auto skin = [votestate](Ballot ballot, const std::string& name) {
    // Without a ballot both buttons look plain. After Approve the left one is "button.good" and
    // the right one "button.danger.off".
    return votestate == None ? "button" : votestate == ballot ? name : name + ".off";
  };
  _voteLeftButton->SetSkin(skin(Approve, "button.good"));
  _voteRightButton->SetSkin(skin(Oppose, "button.danger"));
  _voteNumLabel->SetColor(Style::GetColor(votestate == Approve ? "good" : votestate == Oppose ? "danger" : "text"));
}

void VictoryVote::SendDeclareWinVoteReq(Ballot ballot) {
  // Kept for the way back if the request fails. Pressing the same ballot again sends nothing, but
  // a change to the other one is sent.
  const int32_t former = _selfVoteState;
  if (ballot == former) return;
  SetSelfVoteState(ballot);
  _isVoting = true;
  // The ballot names the leader of the record on display, so the server can tell whom the player
  // meant.
  Request<DeclareWinVoteReq, DeclareWinVoteRep>(this, {.voteType = ballot, .voteGangId = _data.firstGangId})
      .Always([this](const DeclareWinVoteRep::Data& reply) {  // the window tells of a refusal
        _isVoting = false;
        // Fetches the new counts, which the ballot has changed. The failure branch asks for
        // itself.
        if (reply.retCode == 0) SendVoteDetail();
      })
      .Else([this, former](int32_t) {
        _isVoting = false;
        // Takes back the ballot that was shown early; the record asked for next then sets what the
        // server holds.
        SetSelfVoteState(former);
        SendVoteDetail();  // another may lead now
      });
}

void VictoryVote::OnStartVoteClicked() {
  Request<DeclareWinReq, DeclareWinRep>(this, {})
      .Always([this](const DeclareWinRep::Data& reply) {  // the window tells of a refusal
        // Blocks a second declaration until the next record, when `ShowStage` decides on the
        // button anew.
        if (reply.retCode == 0) _startVoteObj->SetEnabled(false);
      })
      .Else([this](int32_t) { SendVoteDetail(); });
}

/// Every few seconds while the vote runs, when the player may be pressing something.
void VictoryVote::SendVoteDetail() {
  Request<DeclareWinInfoReq, DeclareWinInfoRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

void VictoryVote::OnVoteDesClicked() {
  using enum SituationInfoType;
  // A fast battle comes first, whichever kind of vote it has.
  NewbieBattlefieldManager::OnHelp(_isFast ? FastLeftTime : IsOfAlliances() ? VoteGang : Vote);
}

}  // namespace kx
