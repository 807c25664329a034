#pragma once

#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "config/DayRewardBand.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/battlefield.hpp"

namespace kx {

class UIPageScroll;

/// How the last day of a battle went for the player, and what it pays, on a page for each band of ranks. It is a page
/// of the events window, and a popup of its own while a reward waits.
class PanelDayResult : public Component {
  COMPONENT_CLASS(PanelDayResult);

 public:
  using Result = ls::protocol::battlefield::BattlefiledDayRewardRes::Data;

  void SetData(const Result& data) { _data = data; }

 private:
  void Start() override;
  void RequestResult();
  void ShowTimeLeft();
  void OnRecvDayResultInfo(const Result& data);
  void Refresh();
  void ShowFigures();
  void UpdateRewardPanel();
  void OnFillData(const Ref<Object>& slot, int dataIndex) const;
  void OnPageIndexChange(int page);
  void ResetRewardTips();
  void OnRewardReceiveRes(const ls::protocol::battlefield::BattlefieldDayRewardReceiveRes::Data& reply);
  void ShowGetRewardsTip() const;
  void TryRefreshDayResultRedUI() const;

  void OnGetRewardBtnClick();
  void OnClickBtnViewL();
  void OnClickBtnViewR();
  void OnRankBtnClick();
  void OnClose();

  std::optional<Result> _data;
  std::vector<path::DayRewardBand> _rewardListConf;
  int _rewardIndex = 0;     ///< the band that is shown
  int _myRewardIndex = -1;  ///< the player's

  Ref<Label> _rankValueLabel, _rankChangedLabel, _scoreValueLabel, _scoreChangedLabel, _dateLabel, _lblRewardRank;
  Ref<SpriteWidget> _rankArrow, _scoreArrow;
  Ref<UIPageScroll> _scrollView;
  Ref<Object> _frame, _rewardItem, _rewards, _noRewards, _objAcceptedRoot, _objUnacceptedRoot, _objCurrentTip;
  Ref<Button> _objBtnViewL, _objBtnViewR;
};

/// On the battle's screen: asks once for the day's result, and opens it when its reward waits, after the loading screen
/// and the windows that follow it, unless it was collected there. Later ones get a mark.
class PanelDayResultFlag : public Component {
  COMPONENT_CLASS(PanelDayResultFlag);

 private:
  void Start() override;
  void OnDayRewardRes(const PanelDayResult::Result& data);
  void OnRewardReceiveRes(const ls::protocol::battlefield::BattlefieldDayRewardReceiveRes::Data& reply);
  Task Open(PanelDayResult::Result data);

  bool _isAnswered = false;
  Task _opening;
};

}  // namespace kx
