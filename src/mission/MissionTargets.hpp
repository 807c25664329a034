#pragma once

#include <string>

#include "mission/ExtMission.hpp"

namespace kx {

/// Puts the targets of missions into words, for the lobby and for battles. Names that the tables don't have are logged
/// and read "??".
struct MissionTargets {
  static int32_t GetTargetNum(int32_t nType, int32_t param1, int32_t param2);
  /// "Form troops of Riflemen"; empty for kinds that have no words.
  static std::string GetTargetText(int32_t missionId, int32_t nType, int32_t param1, int32_t param2,
                                   int32_t targetIndex);
  /// The same followed by "1/2", or by the time that is left.
  static std::string GetTargetText(int32_t missionId, int32_t nType, int32_t param1, int32_t param2,
                                   int32_t targetIndex, int32_t progress);
  static std::string GetTargetText(const ExtMission& mission, size_t targetIndex, int32_t progress);
  /// Of a timed target.
  static std::string GetTimeLeft(const ExtMissionTarget& target);

  static std::string GetQualityText(int32_t quality);
  static std::string GetServiceTypeText(int32_t serviceType);
};

}  // namespace kx
