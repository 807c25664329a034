#pragma once

#include "app/kx.hpp"

namespace kx {

/// Keeps the ground in place around what the camera sees. It is the first stage of the `FrameUpdateManager`.
class TerrainLoader : public SceneSingleton<TerrainLoader> {
  COMPONENT_CLASS(TerrainLoader);

 public:
  /// Whether all ground in view is there.
  static bool IsIdle() { return Instance() && Instance()->_isIdle; }

 private:
  void Frame() override;

  bool _isIdle = false;
};

}  // namespace kx
