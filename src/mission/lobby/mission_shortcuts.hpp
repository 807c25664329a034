#pragma once

#include "mission/ExtMission.hpp"

/// The ways from a mission of the lobby to the window in which it is done.
namespace kx {

bool HasShortcut(MissionTargetType kind);
void FollowShortcut(const ExtMissionTarget& target);

}  // namespace kx
