#pragma once

#include "events/DeadlineMissionManager.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// The page of one activity: what it is about, a countdown through its phases, and its tasks.
class panelDeadlineMission : public Component {
  COMPONENT_CLASS(panelDeadlineMission);

 public:
  /// With `resePos` the tasks are shown from their top. Null leaves the page as it is.
  void SetData(const DeadlineActiveInfo* info, bool resePos);

 private:
  void Wake() override;
  void OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t id);
  void OnSevenDayDetailClicked() { DeadlineMissionManager::OpenSevenDayActive(); }
  void FreshTasks(bool resetPos);

  // The phases, each leading to the next.
  void countDownOpenTime();
  void countDownMissionTime();
  void countDownGetRewardTime();
  void CountDown(const std::string& caption, int64_t seconds, Callback<> onOver);

  Ref<Label> _titleLabel, _timeLabel, _timeDescLabel, _contentLabel;
  Ref<Object> _detailBtn;
  Ref<PanelScrollView> _listView;
  std::optional<DeadlineActiveInfo> _info;
};

}  // namespace kx
