/*
 * Joins a mission's table row, held by pointer so that the row must outlive it, with the state and
 * progress that Update copies from server records.
 */
#include "mission/ExtMission.hpp"

#include "config/mission_targets.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

int32_t ExtMissionTarget::Total() const { return path::TargetCount(static_cast<int32_t>(Type), Param1, Param2); }

ExtMission::ExtMission(const path::Mission& proto)
    : _proto(&proto),
      _targets{{{MissionTargetType{proto.tOne}, proto.tOnePOne, proto.tOnePTwo},
                {MissionTargetType{proto.tTwo}, proto.tTwoPOne, proto.tTwoPTwo},
                {MissionTargetType{proto.tThree}, proto.tThreePOne, proto.tThreePTwo}}},
      _sortId(proto.sortId) {}

std::optional<ExtMission> ExtMission::WithId(int32_t id) {
  if (const path::Mission* row = ResourceLoader::ConfigSets()._configMission.Get(id)) return ExtMission(*row);
  Log::Error("mission error {}", id);
  return {};
}

std::string ExtMission::GetPercent() const {
  const ExtMissionTarget& first = _targets[0];
  // A submitted mission shows its full total whatever progress was last sent: 3 of 5 reads "5/5"
  // once Completed, but "3/5" before.
  return fmt::format("{}/{}", _state == MissionState::Completed ? first.Total() : first.Progress, first.Total());
}

}  // namespace kx
