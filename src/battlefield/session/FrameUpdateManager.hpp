#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace kx {

/// The order in which the battlefield is built after the camera has moved.
enum class UpdaterLevel {
  level1,  ///< terrain
  level2,  ///< actors
  level3,  ///< roads
  level4,  ///< what places yield
  level5,  ///< borders
  count
};

/// Lets the loaders of the battlefield take turns, so that no frame has the work of all. A loader waits while the stage
/// before its own is busy, and clears its own stage in every frame in which it has nothing to do.
class FrameUpdateManager {
 public:
  static FrameUpdateManager& Instance();

  /// A busy stage makes all later ones busy; each becomes idle by itself.
  void SetState(UpdaterLevel level, bool working);
  bool GetLevelState(UpdaterLevel level) const { return _mapUpdater[static_cast<size_t>(level)]; }
  /// All idle, for a new battle.
  void Reset() { _mapUpdater = {}; }

  /// How many things to build in the next frame: one more than in the last while the game runs smoothly, else one less.
  static int32_t GetSmartPerFrameCount(int32_t curPerFrame, int32_t maxPerFrame, int32_t minPerFrame);

 private:
  std::array<bool, static_cast<size_t>(UpdaterLevel::count)> _mapUpdater = {};
};

}  // namespace kx
