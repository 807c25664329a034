#pragma once

#include "app/kx.hpp"

namespace kx {

/// Tells which of the map's camera trips is being flown. So far none ever is.
class CameraTripManage : public SceneSingleton<CameraTripManage> {
 public:
  /// False also where the scene has no trips.
  static bool IsAnyPlaying() { return Instance() && Instance()->IsPlayingTrip(); }
  bool IsPlayingTrip() const { return AnimId >= 0; }

  int32_t AnimId = -1;  ///< -1 while none plays
  float AnimTime = 0;   ///< seconds since it began
};

}  // namespace kx
