/*
 * Keeps one busy flag for each building stage, and nudges a per-frame workload up or down by the
 * measured frame rate.
 */
#include "battlefield/session/FrameUpdateManager.hpp"

#include <algorithm>

#include "app/testers/Cheater.hpp"

namespace kx {

FrameUpdateManager& FrameUpdateManager::Instance() {
  static auto& instance = PerWorld<FrameUpdateManager>();
  return instance;
}

void FrameUpdateManager::SetState(UpdaterLevel level, bool working) {
  const auto stage = _mapUpdater.begin() + static_cast<size_t>(level);
  // Marking level2 busy also marks level3 to level5; marking it idle clears level2 alone.
  std::fill(stage, working ? _mapUpdater.end() : stage + 1, working);
}

int32_t FrameUpdateManager::GetSmartPerFrameCount(int32_t curPerFrame, int32_t maxPerFrame, int32_t minPerFrame) {
  constexpr float SMOOTH = 25;  // frames a second
  return std::clamp(curPerFrame + (Cheater::FPS() >= SMOOTH ? 1 : -1), minPerFrame, maxPerFrame);
}

}  // namespace kx
