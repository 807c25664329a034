/*
 * Shows one activity and follows it through its phases. SetData copies the activity, starts the
 * countdown that fits the present phase and fills the task list. When a countdown runs out, its
 * callback starts the next one or refills the list without waiting for new data. Messages from
 * DeadlineMissionManager lead back to SetData with the activity looked up afresh. Countdowns and
 * rows read the copy in _info, so the caller's pointer isn't needed after SetData.
 */
#include "events/activities/panelDeadlineMission.hpp"

#include "app/Utility.hpp"
#include "events/activities/DeadlineMissionItem.hpp"
#include "resources/Localization.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

COMPONENT(panelDeadlineMission) {
  Bind<&Self::_titleLabel, &Self::_timeLabel, &Self::_timeDescLabel, &Self::_contentLabel, &Self::_detailBtn,
       &Self::_listView, &Self::OnSevenDayDetailClicked>(type);
}

void panelDeadlineMission::Wake() { DeadlineMissionManager::UpdateFunc.Add(this, &Self::OnDeadlineMissionUpdate); }

void panelDeadlineMission::SetData(const DeadlineActiveInfo* info, bool resePos) {
  if (!info) return;
  // Must precede the countdowns and FreshTasks, which read _info and not the argument.
  _info = *info;
  // An activity without a countdown goes to the mission branch once it has started, even outside
  // its mission time, and gets the fixed text there.
  if (!info->GetMissionIsStart()) {
    countDownOpenTime();
  } else if (info->GetIsInMissionTime() || info->GetIsForeverMission()) {
    countDownMissionTime();
  } else {
    countDownGetRewardTime();
  }
  _titleLabel->SetText(info->GetTitle());
  _timeDescLabel->SetText(info->GetTimeDesc());
  _contentLabel->SetText(info->GetContent());
  _detailBtn->SetActive(info->GetActiveType() == DeadlineActiveInfo::ActiveType::SevenDayInCommomPanel &&
                        info->GetIsInMissionTime());  // afterwards no day has tasks
  FreshTasks(resePos);
}

// The row is filled from whatever _info holds when the list asks for it, so a new copy needs a new
// Init to bring the number of rows into line.
void panelDeadlineMission::FreshTasks(bool resetPos) {
  const auto fill = [this](Ref<Object> line, int index) {
    line->Get<DeadlineMissionItem>()->SetData(_info->tasks.at(static_cast<size_t>(index)), *_info);
  };
  _listView->Init({}, static_cast<int>(_info->tasks.size()), fill, resetPos);
}

// A message about a whole list concerns the page whatever its id, one about a single activity only
// if the id is its own. The lookup may yield null, and SetData then leaves the page alone. The
// list keeps its scroll position.
void panelDeadlineMission::OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t id) {
  using enum DeadlineMissionMsgType;
  if (!_info) return;
  const int32_t own = _info->activityId;
  if (type == GetInfos || (type == UpdateInfo && id == own))
    return SetData(DeadlineMissionManager::GetActiveInfoById(own), false);
  if (type == GetSevenDayInfos || (type == UpdateSevenDayInfo && id == own))
    SetData(DeadlineMissionManager::GetSevenDayActiveInfoById(own), false);
}

void panelDeadlineMission::countDownOpenTime() {
  CountDown(Localization::Get("Act_info_time1"), _info->GetMissionStartLeftTime(), {this, &Self::countDownMissionTime});
}

void panelDeadlineMission::countDownMissionTime() {
  if (_info->GetIsForeverMission()) {
    // A countdown still running on this label would write over the fixed text.
    Countdown::Stop(_timeLabel);
    return _timeLabel->SetText(Localization::Get("Act_info_time4"));
  }
  // Captions and buttons of the rows depend on the phase, so they are filled again once mission
  // time is over, without moving the list.
  CountDown(Localization::Get("Act_info_time2"), _info->GetMissionEndLeftTime(), {this, [this] {
                                                                                    countDownGetRewardTime();
                                                                                    _detailBtn->SetActive(false);
                                                                                    FreshTasks(false);
                                                                                  }});
}

void panelDeadlineMission::countDownGetRewardTime() {
  CountDown(Localization::Get("Act_info_time3"), _info->GetGetRewardEndLeftTime(),
            {this, [this] { FreshTasks(false); }});  // what wasn't collected is lost
}

/// Shows 0 for one more second, within which the phase really ends.
void panelDeadlineMission::CountDown(const std::string& caption, int64_t seconds, Callback<> onOver) {
  // For 5 seconds the countdown runs 6: it starts at 6000 ms, shown as 6 - 1 = 5, and below 1000
  // ms the result of -1 is raised to 0. The extra second matters because the callbacks refill rows
  // that ask for the phase again; run too early, they would still find the old one.
  Countdown::Start(_timeLabel, static_cast<double>(seconds + 1), std::move(onOver), [caption](int64_t left) {
    return caption + Utility::SecondsToTimeLeftString(static_cast<double>(std::max<int64_t>(0, left / 1000 - 1)));
  });
}

}  // namespace kx
