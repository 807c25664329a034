#pragma once

#include "config/MissionTargetType.hpp"

namespace kx::path {

/// The count that completes a target. With one parameter that is the count; with two, the first is what the target is
/// about and the second the count, except for the kinds where it is a level to reach once.
constexpr int32_t TargetCount(int32_t type, int32_t param1, int32_t param2) {
  if (param2 == 0) return param1;
  switch (static_cast<MissionTargetType>(type)) {
    case MissionTargetType::BuildingLevelUp:
    case MissionTargetType::LevelUpSpecifiedArmy:
    case MissionTargetType::HaveLevelBuild:
    case MissionTargetType::GanghaveBuildLevel:
    case MissionTargetType::KillArmySpecify:
    case MissionTargetType::TechLevelup:
      return 1;
    default:
      return param2;
  }
}

}  // namespace kx::path
