/*
 * Joins an activity from the server with its configuration row: the message gives the state and
 * progress of tasks, the row gives texts, dates and the order of tasks. The constructor reads the
 * tasks, finds the row, works out the times and then sorts; `UpdateTask` later patches single
 * tasks. Times are kept in ticks on the server's clock and compared with the present at each
 * question, so an activity can begin or end without a new list.
 */
#include "events/activities/DeadlineActiveInfo.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "config/mission_targets.hpp"
#include "events/rewards.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

constexpr int64_t TICKS_PER_DAY = 24 * 3600 * TICKS_PER_SECOND;

const path::ActivityTask* RowOfTask(int32_t taskId) {
  return ResourceLoader::ConfigSets().GetConfig<path::TActivityTask>().Get(taskId);
}

/// These texts of a row may be bare keys.
std::string KeyOrText(const std::string& text) { return Localization::Has(text) ? Localization::Get(text) : text; }

int64_t SecondsUntil(int64_t date) {
  // A date that has passed gives 0, never a negative time. Parts of a second are cut off, so 1.9
  // seconds become 1.
  return std::max<int64_t>(0, (date - GameLobbyManager::ServerDateTimeNow()) / TICKS_PER_SECOND);
}

bool IsNowWithin(int64_t begin, int64_t end) {
  const int64_t now = GameLobbyManager::ServerDateTimeNow();
  // The end itself is outside, so where one day ends and the next begins at the same tick, only
  // the next one is running.
  return begin <= now && now < end;
}

}  // namespace

// A task.

std::vector<ShowInfo> DeadlineMissionInfo::GetRewards() const { return ParseRewards(GetStrRewards()); }

std::string DeadlineMissionInfo::GetStrRewards() const {
  const auto* row = RowOfTask(_taskId);
  // A task without a row has an empty reward text.
  return row ? row->reward.Stored() : "";
}

std::string DeadlineMissionInfo::GetProgress() const {
  const auto* row = RowOfTask(_taskId);
  if (!row) return {};
  const int32_t target = path::TargetCount(row->tTaskLogicId, row->tValue1, row->tValue2);
  // With a target of 5, a progress of 3 reads "(3/5)" in the first colour and 5 reads "(5/5)" in
  // the second. The closing tag ends the colour.
  return fmt::format("{}{}  ({}/{})[-]", row->explain.Get(), _progress < target ? "[ffffff]" : "[f1c21e]", _progress,
                     target);
}

// The activity.

DeadlineActiveInfo::DeadlineActiveInfo(const lobby::protocol::role::ActivityData& msg, const FirstDay& firstDay)
    : activityId(msg.activityId) {
  for (const auto& [id, task] : msg.taskMap) tasks.push_back({task.taskId, activityId, task.state, task.progress});
  // Without a row the default `_row` and times stay, and the tasks are sorted by state alone.
  if (const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TActivityInfo>().Get(activityId)) {
    _row = *row;
    SetTimes(firstDay);
  }
  SortTasks();
}

/// By state, and within a state as the row lists them; those that it doesn't list come last.
void DeadlineActiveInfo::SortTasks() {
  // Has to be larger than any place in a row's list, or listed tasks would mix with the unlisted
  // ones.
  constexpr int UNLISTED = 1000;
  const std::vector<int32_t> listed = ParseNumbers(_row.taskId.Stored(), "|");
  std::ranges::stable_sort(tasks, {}, [&](const DeadlineMissionInfo& task) {
    const auto last = std::find(listed.rbegin(), listed.rend(), task._taskId);
    const int group = task._state == task.Finished ? 0 : task._state == task.NotFinished ? 1 : 2;
    // Places count from 1: with "7|9|4" task 7 gets 1 and task 4 gets 3. A finished task 4 is (0,
    // 3) and so stands above an unfinished task 7 with (1, 1). An id listed twice counts by its
    // last place, as the search runs from the back.
    return std::pair(group, last == listed.rend() ? UNLISTED : static_cast<int>(listed.rend() - last));
  });
}

void DeadlineActiveInfo::SetTimes(const FirstDay& firstDay) {
  // A date that can't be read becomes 0. With an end of 0 the activity never counts as running.
  const auto dateOf = [](const Text& date) { return TryParseDate(date.Stored()).value_or(0); };
  const auto endOfDay = [&](int32_t day) {
    // `firstDay.end` closes day 1, so day 1 adds nothing and day 7 adds six days.
    return UtilityTools::UtcToServerTime(firstDay.end) + (day - 1) * TICKS_PER_DAY;
  };
  const int64_t start = UtilityTools::UtcToServerTime(firstDay.start);
  switch (GetActiveType()) {
    case ActiveType::Common:
      _missionTime = {dateOf(_row.limitTimeStartTime), dateOf(_row.limitTimeEndTime)};
      _activeTime = {dateOf(_row.limitTimeOpenTime), dateOf(_row.limitTimeCloseTime)};
      break;
    case ActiveType::SevenDayInCommomPanel:
      _missionTime = {start, endOfDay(7)};
      // One day longer than the tasks run, which leaves day 8 for collecting rewards.
      _activeTime = {start, endOfDay(8)};
      break;
    case ActiveType::SevenDay:
      // Each day begins where the one before it ends: day 3 runs from the end of day 2 to the end
      // of day 3. Day 1 has none before it and takes the given start, so its length may differ
      // from 24 hours.
      _missionTime = _activeTime = {_row.order == 1 ? start : endOfDay(_row.order - 1), endOfDay(_row.order)};
      break;
  }
}

DeadlineActiveInfo::ActiveType DeadlineActiveInfo::GetActiveType() const {
  if (_row.type == path::ActivityInfo::FIRST_WEEK) return ActiveType::SevenDayInCommomPanel;
  // A type that isn't one of the two first-week kinds is treated as an ordinary activity with
  // dates of its own.
  return _row.type == path::ActivityInfo::DAY_OF_FIRST_WEEK ? ActiveType::SevenDay : ActiveType::Common;
}

std::string DeadlineActiveInfo::GetTitle() const { return KeyOrText(_row.title); }
std::string DeadlineActiveInfo::GetContent() const { return KeyOrText(_row.info); }
std::string DeadlineActiveInfo::GetTimeDesc() const { return KeyOrText(_row.timeTips); }

PanelEvents::Tab DeadlineActiveInfo::MakeTab() const {
  // The values follow the order of the fields in `PanelEvents::Tab`, so a field inserted among the
  // first six there must be added here as well.
  return {KeyOrText(GetTabTitle()),      PANEL_NAME, GetPrioprity(),
          PanelEvents::DeadlinmeMission, activityId, GetSuperscript()};
}

bool DeadlineActiveInfo::GetIsActive() const { return IsNowWithin(_activeTime.begin, _activeTime.end); }
bool DeadlineActiveInfo::GetIsInMissionTime() const { return IsNowWithin(_missionTime.begin, _missionTime.end); }
bool DeadlineActiveInfo::GetMissionIsStart() const {
  return GameLobbyManager::ServerDateTimeNow() > _missionTime.begin;
}
bool DeadlineActiveInfo::GetIsForeverMission() const {
  // A span of 99 days or more counts as having no end.
  return _activeTime.end - _activeTime.begin >= 99 * TICKS_PER_DAY;
}

int64_t DeadlineActiveInfo::GetMissionStartLeftTime() const { return SecondsUntil(_missionTime.begin); }
int64_t DeadlineActiveInfo::GetMissionEndLeftTime() const { return SecondsUntil(_missionTime.end); }
int64_t DeadlineActiveInfo::GetGetRewardEndLeftTime() const { return SecondsUntil(_activeTime.end); }

bool DeadlineActiveInfo::GetHaveActiveCanGet() const {
  // Asks for the active time, not the mission time: a task finished on day 7 of the week-long kind
  // can still be claimed on day 8.
  return GetMissionIsStart() && GetIsActive() &&
         std::ranges::any_of(tasks, [](auto& task) { return task._state == task.Finished; });
}

bool DeadlineActiveInfo::AllIsComplete() const {
  // Also true for an activity without tasks.
  return std::ranges::all_of(tasks, [](auto& task) { return task._state == task.GetRewarded; });
}

void DeadlineActiveInfo::UpdateTask(const lobby::protocol::role::LobbyRoleActivityRewardRep::Data& msg) {
  const auto task = std::ranges::find(tasks, msg.taskId, &DeadlineMissionInfo::_taskId);
  // An unknown task is ignored. A known one keeps its place in the list, since nothing is sorted
  // again here.
  if (task == tasks.end()) return;
  task->_state = msg.state;
  task->_progress = msg.progress;
}

void DeadlineActiveInfo::ShowGetTask(int32_t taskId) const {
  const auto task = std::ranges::find(tasks, taskId, &DeadlineMissionInfo::_taskId);
  // The goods shown come from the task's row, not from the server's reply; an unknown task shows
  // nothing.
  if (task != tasks.end()) PanelGoodsResultShow::ShowSinglePageGetGoods(task->GetRewards(), {}, "activityReward");
}

std::string DeadlineActiveInfo::GetStrRewards(int32_t taskId) const {
  const auto task = std::ranges::find(tasks, taskId, &DeadlineMissionInfo::_taskId);
  return task == tasks.end() ? "" : task->GetStrRewards();
}

}  // namespace kx
