#pragma once

#include <array>
#include <functional>
#include <vector>

#include "config/mission.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"

/// What the missions of the lobby and of battles share. None of them keeps progress of its own: it is read off what the
/// role has done and what it has, so nothing is lost that was done before a mission's turn.
namespace server {

class Commander;
using kx::path::Mission;

/// The texts stand in assets/texts/missions.txt.
enum MissionCode : int32_t {
  NoSuchMission = 1500,
  MissionUnfinished = 1501,
  MissionSubmitted = 1502,
  TooFewStars = 1503,
  ChestPicked = 1504,
  NoMissionRefreshLeft = 1505,
  NoOtherMissions = 1506,
};

// Values of `Mission::misType`; all others are of battles.
constexpr int32_t MAIN_MISSION = 1, DAY_MISSION = 3;
// The states that clients know.
constexpr uint8_t MISSION_UNFINISHED = 0, MISSION_FINISHED = 1, MISSION_SUBMITTED = 2;

/// Whose missions they are, and which of his deeds count for them.
struct Doer {
  const World& world;
  const Role& role;
  std::function<int64_t(Deed deed, int32_t subject)> countOf;
  const Commander* commander = nullptr;  ///< in a battle
};

struct MissionProgress {
  std::array<int32_t, 3> counts{};  ///< of its targets, never more than these ask for
  bool isFinished = true;

  /// As a `MissionData` or a `LogicMissionData`.
  template <class Data>
  Data Describe(int32_t id, bool isSubmitted) const {
    const uint8_t state = isSubmitted ? MISSION_SUBMITTED : isFinished ? MISSION_FINISHED : MISSION_UNFINISHED;
    return {id, state, counts[0], counts[1], counts[2]};
  }
};

MissionProgress ProgressOf(const Mission& mission, const Doer& doer);
/// With all of its targets reached.
MissionProgress FullProgress(const Mission& mission);
GoodsCounts RewardOf(const Mission& mission);
/// In the order of their `sortId`.
std::vector<const Mission*> MissionsWhere(const World& world, const std::function<bool(const Mission&)>& test);

}  // namespace server
