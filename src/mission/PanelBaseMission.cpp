#include "mission/PanelBaseMission.hpp"

namespace kx {

void PanelBaseMission::Sort(std::vector<ExtMission>& missions) {
  std::ranges::stable_sort(missions, {}, [](const ExtMission& mission) {
    return std::tuple(!mission.IsFinished(), mission.State() == MissionState::Completed, mission.GetSort());
  });
}

}  // namespace kx
