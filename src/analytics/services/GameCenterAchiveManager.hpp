#pragma once

#include <vector>

#include "app/kx.hpp"
#include "protocol/lobby/common.hpp"

namespace kx {

/// Collects achievements for a platform's own list of them. No platform has one here, so they are only remembered.
class GameCenterAchiveManager : public KeptSingleton<GameCenterAchiveManager> {
  COMPONENT_CLASS(GameCenterAchiveManager);

 public:
  using State = lobby::protocol::common::AchievementState;
  static constexpr int32_t CODE_SUCCESS = 0, CODE_ACHIVEMENTS = 1, CODE_ERROR_REPORTING = 10,
                           CODE_ERROR_LOADACHIVEMENTS = 11;

  /// Those that are known already stay as they are.
  void ReportProgress(const std::vector<State>& states);
  const std::vector<State>& States() const { return _states; }

 private:
  std::vector<State> _states;
};

}  // namespace kx
