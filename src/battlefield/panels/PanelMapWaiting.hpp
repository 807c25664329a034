#pragma once

#include "app/kx.hpp"

namespace kx {

/// The circle that turns while the objects of a new view are late. No scene has one yet.
class PanelMapWaiting : public SceneSingleton<PanelMapWaiting> {
 public:
  /// The view has come, and so many actors are still to be set up.
  void BeginSpawning(int32_t count) { _spawning = count > 0; }
  void EndSpawning() { _spawning = false; }

 private:
  bool _spawning = false;
};

}  // namespace kx
