/*
 * Orders missions for display, and leads to where a mission is done by way of its first target, so
 * a mission needs at least one.
 */
#include "mission/PanelBaseMission.hpp"

#include "mission/lobby/mission_shortcuts.hpp"

namespace kx {

void PanelBaseMission::Sort(std::vector<ExtMission>& missions) {
  std::ranges::stable_sort(missions, {}, [](const ExtMission& mission) {
    // false sorts before true, hence the negation.
    return std::tuple(!mission.IsFinished(), mission.State() == MissionState::Completed, mission.GetSort());
  });
}

bool PanelBaseMission::HasWayTo(const ExtMission& mission) const { return HasShortcut(mission.Targets()[0].Type); }

void PanelBaseMission::GoTo(const ExtMission& mission) {
  OnClose();
  FollowShortcut(mission.Targets()[0]);
}

}  // namespace kx
