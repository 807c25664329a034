#pragma once

#include <string>
#include <vector>

#include "config/mission.hpp"
#include "events/PanelEvents.hpp"
#include "store/boxes/ShowInfo.hpp"

namespace kx {

/// A task of an activity, and how far the role is with it.
struct DeadlineMissionInfo {
  enum State : int32_t { NotFinished, Finished, GetRewarded };

  int32_t _taskId = 0;
  int32_t _activeId = 0;
  int32_t _state = NotFinished;
  int32_t _progress = 0;

  // All empty for a task that the tables don't know.
  std::vector<ShowInfo> GetRewards() const;
  std::string GetStrRewards() const;
  /// What is to be done, with the count so far: "Win battles  (1/3)".
  std::string GetProgress() const;
};

/// An activity with its tasks. They count within the mission time; the activity lasts until its rewards are forfeited.
class DeadlineActiveInfo {
 public:
  enum class ActiveType {
    Common,
    SevenDayInCommomPanel,  ///< lasts the role's first seven days, and is a tab of the events window
    SevenDay,               ///< one of those days
  };
  /// Of the role's seven days, in milliseconds of the server's clock.
  struct FirstDay {
    int64_t start = 0, end = 0;
  };
  static constexpr const char* PANEL_NAME = "panelDeadlineMission";

  /// One that the tables don't know is never active.
  DeadlineActiveInfo(const lobby::protocol::role::ActivityData& msg, const FirstDay& firstDay);

  int32_t activityId = 0;
  std::vector<DeadlineMissionInfo> tasks;  ///< what can be claimed first, what was collected last

  ActiveType GetActiveType() const;
  std::string GetTabTitle() const { return _row.tabTitle; }
  std::string GetTitle() const;
  std::string GetContent() const;
  std::string GetTimeDesc() const;
  int32_t GetPrioprity() const { return _row.order; }
  PanelEvents::TabSuperscript GetSuperscript() const { return static_cast<PanelEvents::TabSuperscript>(_row.tabType); }
  PanelEvents::Tab MakeTab() const;

  bool GetIsActive() const;
  bool GetIsInMissionTime() const;
  bool GetMissionIsStart() const;
  /// It lasts so long that no countdown is shown.
  bool GetIsForeverMission() const;
  // Whole seconds, not below 0.
  int64_t GetMissionStartLeftTime() const;
  int64_t GetMissionEndLeftTime() const;
  int64_t GetGetRewardEndLeftTime() const;

  bool GetHaveActiveCanGet() const;
  bool AllIsComplete() const;
  /// The task keeps its place.
  void UpdateTask(const lobby::protocol::role::LobbyRoleActivityRewardRep::Data& msg);
  /// Shows its rewards as received.
  void ShowGetTask(int32_t taskId) const;
  std::string GetStrRewards(int32_t taskId) const;

 private:
  /// Dates on the server's wall clock.
  struct Span {
    int64_t begin = 0, end = 0;
  };

  void SortTasks();
  void SetTimes(const FirstDay& firstDay);

  path::ActivityInfo _row{.order = 1};
  Span _activeTime, _missionTime;
};

}  // namespace kx
