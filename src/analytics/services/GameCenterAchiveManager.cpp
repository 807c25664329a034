/*
 * Appends an achievement only while its id isn't stored yet, so a repeat within one batch is
 * dropped too.
 */
#include "analytics/services/GameCenterAchiveManager.hpp"

namespace kx {

COMPONENT(GameCenterAchiveManager) {}

void GameCenterAchiveManager::ReportProgress(const std::vector<State>& states) {
  for (const State& state : states) {
    if (std::ranges::count(_states, state.achievementId, &State::achievementId) == 0) _states.push_back(state);
  }
}

}  // namespace kx
