#pragma once

#include "events/activities/panelDeadlineMission.hpp"

namespace kx {

/// The window of a new player's first seven days: a tab for today and for each day to come, and the chosen day's page.
/// `DeadlineMissionManager::OpenSevenDayActive` opens it.
class PanelSevenDayActive : public Component {
  COMPONENT_CLASS(PanelSevenDayActive);

 private:
  void Start() override;
  void Frame() override;
  void ShowTabs();
  void OnDeadlineChanged(DeadlineMissionMsgType type, int32_t id);
  void OnBtnTab(Ref<Object> row);
  void OnTabClicked(int32_t missionId);
  void OnDeatilCliced();
  void FreshDetail();
  void OnCloseClicked();

  Ref<Object> _go_item;  ///< the sample of a tab
  Ref<panelDeadlineMission> _missionScript;
  Ref<Object> _dayPanel, _detailContentObj;
  Ref<Label> _detailBtnLabel, _detailTitleLabel;

  std::vector<PanelEvents::Tab> _tabList;
  int32_t _curMissionId = -1;
  bool _isDeatail = false;  ///< the rules are shown in place of the day
  int32_t _today = -1;      ///< the activity whose tasks count
};

}  // namespace kx
